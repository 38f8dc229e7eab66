/*
 * Moves pieces in single steps from cell centre to cell centre, each along its own direction. A
 * piece that reaches its cell is flagged as arrived. Later in the same update `checkPiecesMove`
 * may give it another cell, which clears the flag and keeps its speed; `checkPiecesOverMove` ends
 * the moves still flagged. That makes the order in `update` binding: motion, then new moves, then
 * endings. Cells left by resting pieces are locked for a short time, and the refill is complete
 * only once these locks have run out too.
 */
#include "board/config/Tuning.h"
#include "board/items/PiecesCreate.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"
#include "level/GameDirector.h"

#include <algorithm>

namespace {

constexpr float lockTime = 0.045f;
// A lock this close to its end is released at once instead of lasting another update. With updates
// of 0.0205 s, 0.004 s are left after the second one, and the lock goes then.
constexpr float lockTimeOver = 0.005f;
constexpr float diagonal = 1.41421356f;
constexpr float arrivalTolerance = 0.4f; // of the update's step

bool hasArrived(int direction, float position, float target, float tolerance) {
    // The sign makes the distance still to go positive whichever way the piece moves, and an
    // overshoot negative. Moving by -1 from 103 towards 100 leaves 3, which is arrived when the
    // step is 10 and the tolerance 4. An axis without motion must not count, since its distance is
    // zero from the start.
    return direction != 0 && static_cast<float>(direction) * (target - position) <= tolerance;
}

} // namespace

DropControlV2::DropControlV2(MatchDataPool* pool)
    : RefillControl(pool) {}

// Under the global lock moves end, but none begins.
void DropControlV2::update(float dt) {
    updateMovePosUnlock(dt);
    updatePiecesMove(dt);
    updateTransmitCopyPiecesMove();
    GameDirector::getInstance()->updatePiecesMoveComplete();
    checkElementCreateControl(EleNone, false);
    if (!m_pool->isGlobalDropLocked()) checkPiecesMove();
    // Clears the marks of the previous update before `checkPiecesOverMove` sets new ones, so a
    // mark is still there while the next update looks for moves.
    resumePiecesMovedOverJust();
    checkPiecesOverMove(dt);
}

bool DropControlV2::handleComplete() {
    return movePosLocks.empty() && movedOverJustPieces.empty() && isSettled();
}

void DropControlV2::increaseMovePosLock(const CoordinateInt& cell) {
    movePosLocks.push_back({cell, lockTime});
    // Each raise is matched by one decrease when this entry expires, so entries must leave
    // `movePosLocks` only through `updateMovePosUnlock`.
    m_pool->increaseStateAtColumnRow(cell.column, cell.row, StateDropLocked, 1);
}

void DropControlV2::updateMovePosUnlock(float dt) {
    std::erase_if(movePosLocks, [&](MovePosLock& lock) {
        lock.remainTime -= dt;
        if (lock.remainTime > lockTimeOver) return false;
        m_pool->decreaseStateAtColumnRow(lock.cell.column, lock.cell.row, StateDropLocked, 1);
        return true;
    });
}

void DropControlV2::piecesStartingMove(Pieces* piece, const CoordinateInt& direction) {
    piece->setDropState(DropStateMoving);
    piece->setMoveDirection(direction);
    // The speed is a positive amount, and the direction carries the sign.
    piece->setMoveSpeed(Cof_VerticalDropSpeedStart);
    movingPieces.push_back(piece);
}

// A piece that is struck on its way stops; those behind it in the list wait for the next update.
void DropControlV2::updatePiecesMove(float dt) {
    for (Pieces* piece : movingPieces) {
        if (!piece) continue;
        if (!piece->isMatchStateNone()) piece->setDropState(DropStateNone);
        // The stopped piece is taken off the list by `checkPiecesOverMove` later in this update.
        if (piece->isDropStateNone()) return;

        if (piece->getMoveSpeed() < Cof_VerticalDropMaxSpeed)
            piece->setMoveSpeed(
                std::min(piece->getMoveSpeed() + Cof_VerticalDropSpeedUp * dt, Cof_VerticalDropMaxSpeed));
        const auto [columnStep, rowStep] = piece->getMoveDirection();
        float step = dt * piece->getMoveSpeed();
        // Splits the way evenly over both axes so that a slant is no faster than a straight move:
        // a step of 10 becomes about 7.07 on each.
        if (columnStep != 0 && rowStep != 0) step /= diagonal;
        const MatchVec2 position = piece->getCurrentPos();
        piece->setCurrentPos({position.x + static_cast<float>(columnStep) * step,
                              position.y + static_cast<float>(rowStep) * step});
        if (!checkMovingPiecesArriveTargetPos(piece, step)) continue;
        piece->setArriveTargetPos(true);
        // Any overshoot is dropped here, so a following step starts from the centre even if it
        // turns.
        piece->setCurrentPos(m_pool->pointForColumnRow(piece->getColumn(), piece->getRow()));
    }
}

bool DropControlV2::checkMovingPiecesArriveTargetPos(const Pieces* piece, float step) const {
    const MatchVec2 target = m_pool->pointForColumnRow(piece->getColumn(), piece->getRow());
    const MatchVec2 position = piece->getCurrentPos();
    const auto [columnStep, rowStep] = piece->getMoveDirection();
    const float tolerance = arrivalTolerance * step;
    return hasArrived(columnStep, position.x, target.x, tolerance) ||
           hasArrived(rowStep, position.y, target.y, tolerance);
}

// Ends the moves that nothing has taken on, and tells the views.
void DropControlV2::checkPiecesOverMove(float dt) {
    // Counts down before the endings below, so a delay they set starts at its full length.
    countDownDropOver(dt);
    std::erase_if(movingPieces, [&](Pieces* piece) {
        if (!piece) return true;
        if (piece->isMatchStateNone()) movedPieces.push_back(piece);
        if (!piece->isDropStateNone() && !piece->getArriveTargetPos()) return false;
        endMove(piece);
        return true;
    });
    for (BlockBase* copy : m_pool->transmitCopies)
        if (copy->getBlockType() == BlockTypePieces) movedPieces.push_back(static_cast<Pieces*>(copy));
    postPiecesDrop();
}

void DropControlV2::endMove(Pieces* piece) {
    piece->setArriveTargetPos(false);
    piece->setCurrentPos(m_pool->pointForColumnRow(piece->getColumn(), piece->getRow()));
    piece->setDropState(DropStateNone);
    // Has to be saved before the next line clears the direction.
    piece->setLastMoveDirection(piece->getMoveDirection());
    piece->setMoveDirection({});
    piece->setMoveSpeed(0);
    piece->setMovedOverJust(true);
    movedOverJustPieces.push_back(piece);
    dropOverDelay = Cof_Time_DropOverDelay;
}

void DropControlV2::resumePiecesMovedOverJust() {
    for (Pieces* piece : movedOverJustPieces)
        if (piece) piece->setMovedOverJust(false);
    movedOverJustPieces.clear();
}

PiecesType DropControlV2::kindOfFixedDrop(int value) const {
    // Values count from 1: 1 takes the first entry of the order, while 0 or a value past its end
    // gives colourless.
    const bool named = value >= 1 && value <= static_cast<int>(NormalPiecesTypeOrder.size());
    return named ? NormalPiecesTypeOrder[static_cast<size_t>(value - 1)] : PiecesColourless;
}

void DropControlV2::startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) {
    const CoordinateInt direction = m_pool->getMoveDirection(creator->getColumn(), creator->getRow());
    // The piece enters from one cell upstream: with direction (0, -1), a creator at column 4, row
    // 9 sends it in from row 10.
    const CoordinateInt before = creator->getCell() - direction;
    piece->setCurrentPos(m_pool->pointForColumnRow(before.column, before.row));
    piecesStartingMove(piece, direction);
}
