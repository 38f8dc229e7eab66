/*
 * Moves falling pieces one update at a time and leads them from cell to cell. The grid already
 * places a falling piece in the cell it is heading for, so motion runs towards that cell's centre,
 * and arrival either claims the next cell below or ends the fall. Each update moves what is
 * falling first and looks for new falls afterwards, so a new fall takes its first step in the next
 * update. Pieces inside a portal stay out of `droppingPieces` until their passage ends. Under the
 * global lock nothing moves and nothing starts.
 */
#include "board/refill/DropControl.h"

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/items/PiecesCreate.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float arrivalTolerance = 1; // board units

// One update's step of a falling piece; true when it has reached `target`.
bool stepTowards(const MatchVec2& target, const Pieces* piece, MatchVec2& position) {
    bool arrivedAside = false;
    if (position.x != target.x) {
        const bool rightwards = position.x < target.x;
        position.x += piece->getSpeedX();
        arrivedAside = (rightwards ? position.x >= target.x : position.x <= target.x) ||
                       std::abs(target.x - position.x) < arrivalTolerance;
    }
    if (position.y <= target.y) return true;
    position.y += piece->getSpeedY();
    // For a slide, reaching the target's x is enough, even when y is not there yet. A fall towards
    // y 100 that steps from 103 by -2.5 lands on 100.5, which is inside the tolerance and counts
    // as arrived.
    return position.y - target.y < arrivalTolerance || arrivedAside;
}

// Downward speeds are negative, and `stepTowards` adds them as they are, so the slanted ones
// already contain `dt`. A slide's y step is its x step scaled by tile height over width, which
// keeps it on the line between two cell centres: with tiles 80 wide and 72 high, 8 across goes
// with 7.2 down.
void updateSpeed(Pieces* piece, float dt) {
    if (piece->getDropType() == DropTypeVertical) {
        piece->setSpeedX(0);
        if (piece->getSpeedY() > -Cof_VerticalDropMaxSpeed)
            piece->setSpeedY(
                std::max(piece->getSpeedY() - Cof_VerticalDropSpeedUp * dt, -Cof_VerticalDropMaxSpeed));
        return;
    }
    const float step = Cof_SlantDropSpeed * dt;
    piece->setSpeedX(piece->getDropType() == DropTypeSlantLeft ? -step : step);
    piece->setSpeedY(static_cast<float>(-double{step} * Cof_TileHeight / Cof_TileWidth));
}

void comeToRest(Pieces* piece) {
    piece->setDropType(DropTypeNone);
    piece->setSpeedX(0);
    piece->setSpeedY(0);
}

} // namespace

DropControl::DropControl(MatchDataPool* pool)
    : RefillControl(pool) {}

void DropControl::initData() {
    cellNotSlidFrom.assign(static_cast<size_t>(TotalNumColumns * TotalNumRows), 1);
}

void DropControl::update(float dt) {
    if (m_pool->isGlobalDropLocked()) return;
    updatePiecesDrop(dt);
    GameDirector::getInstance()->updatePiecesMoveComplete();
    checkElementCreateControl(EleNone, false);
    checkPiecesDrop();
    postPiecesDrop();
}

bool DropControl::handleComplete() {
    return isSettled();
}

void DropControl::updatePiecesDrop(float dt) {
    countDownDropOver(dt);
    updateTransmit(dt);
    for (Pieces* piece : droppingPieces) {
        if (!piece) continue;
        updateFixedPiecesDrop(piece, dt);
        if (piece->isMatchStateNone()) movedPieces.push_back(piece);
    }
    // The list holds plain pointers, portal copies among them, so it must be posted before
    // `checkTransmitEnd` drops any copy.
    postPiecesDrop();
    checkTransmitEnd();
    std::erase_if(droppingPieces, [](Pieces* piece) {
        if (piece && !piece->isDropStateNone()) return false;
        // The drop type outlasts the stop until here, so during the pass a piece above still sees
        // a straight faller below as vertical and keeps its distance.
        if (piece) comeToRest(piece);
        return true;
    });
}

void DropControl::updateFixedPiecesDrop(Pieces* piece, float dt) {
    // A piece caught up in a match stops where it is, without being set to its cell's centre.
    if (!piece->isMatchStateNone()) piece->setDropState(DropStateNone);
    if (piece->isDropStateNone()) return;

    updateSpeed(piece, dt);
    const MatchVec2 target = m_pool->pointForColumnRow(piece->getColumn(), piece->getRow());
    MatchVec2 position = piece->getCurrentPos();
    if (stepTowards(target, piece, position)) {
        // A piece that can go on keeps the position it has reached, even past the centre, so it
        // crosses cells without a halt; only one that stops is set exactly on the target.
        if (!fallToNextCell(piece)) {
            piece->setDropState(DropStateNone);
            piece->setCurrentPos(target);
            dropOverDelay = Cof_Time_DropOverDelay;
            return;
        }
        // A slide covers one cell and then turns into a straight fall. It keeps its y speed to
        // accelerate from, but x has to be set here because vertical motion no longer changes it.
        if (piece->getDropType() != DropTypeVertical) {
            piece->setDropType(DropTypeVertical);
            position.x = target.x;
        }
    }
    piece->setCurrentPos(position);
    fixedVecticalDropPosAndSpeed(piece);
}

bool DropControl::fallToNextCell(Pieces* piece) {
    const auto [column, row] = piece->getCell();
    if (!isNeedFillColumnRow(column, row - 1) || isFenced(column, row, DirectionDown) ||
        !hasRoomFor(piece, {column, row - 1}))
        return false;
    // The cell is claimed before the piece gets there. For a piece coming out of a portal, leaving
    // the exit's cell is also what ends the passage.
    movePiecesInGrid(piece, column, row - 1);
    return true;
}

// Keeps a piece from falling into the one below, which may be what a portal still shows of it.
void DropControl::fixedVecticalDropPosAndSpeed(Pieces* piece) {
    if (piece->getDropType() != DropTypeVertical) return;
    const auto [column, row] = piece->getCell();
    const auto* entrance =
        static_cast<ItemTransmit*>(m_pool->getItems(column, row)->getFixedTypeItem(EleTransmitIn));
    const Pieces* below = entrance && entrance->getIsTransmiting()
                              ? entrance->getTransmitingPieces().get()
                              : m_pool->getPiecesWithPos(column, row - 1);
    if (!below || below->getDropType() != DropTypeVertical) return;
    const MatchVec2 position = piece->getCurrentPos();
    const float lowest = below->getCurrentPos().y + Cof_TileHeight;
    // With tiles 80 high and the lower piece at y 75, the limit is 155: a piece at 150 is lifted
    // to it and takes over the lower one's speed, while one at 154.5 is left alone.
    if (lowest - position.y <= arrivalTolerance) return;
    piece->setCurrentPos({position.x, lowest});
    piece->setSpeedY(below->getSpeedY());
}

void DropControl::piecesIntoDropping(Pieces* piece, DropType dropType, bool fromPortal) {
    piece->setDropState(DropStateMoving);
    piece->setDropType(dropType);
    piece->setSpeedX(0);
    if (dropType != DropTypeVertical)
        piece->setSpeedY(0);
    else
        piece->setSpeedY(fromPortal ? -Cof_TransDropSpeedStart : -Cof_VerticalDropSpeedStart);
    // Listing a portal piece here as well would move it twice in each update.
    if (!fromPortal) droppingPieces.push_back(piece); // the portal moves it until it is through
    movedPieces.push_back(piece);
}

PiecesType DropControl::kindOfFixedDrop(int value) const {
    return PiecesType(value);
}

void DropControl::startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) {
    const auto [column, row] = creator->getCell();
    piece->setCurrentPos(m_pool->pointForColumnRow(column, row + 1));
    piecesIntoDropping(piece, DropTypeVertical, false);
    const Pieces* below = row > 1 ? m_pool->getPiecesWithPos(column, row - 1) : nullptr;
    if (!below || below->getDropType() != DropTypeVertical || below->isDropStateNone()) return;
    // Replaces the start speed just set, so the new piece joins the column exactly one tile above
    // the falling piece and neither runs into it nor leaves a gap.
    piece->setSpeedY(below->getSpeedY());
    piece->setCurrentPos({piece->getCurrentPos().x, below->getCurrentPos().y + Cof_TileHeight});
}
