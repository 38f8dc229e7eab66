#include "board/items/Covers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"

#include <algorithm>

namespace {

constexpr float shortestDelay = 0.0001f;
constexpr float settledDelay = 0.001f;
constexpr int slidesFromOneCell = 2; // a belt may bring a piece back once

template <class Item>
ItemBase* makeAttached(int level, Pieces* piece) {
    auto* item = new Item(level);
    item->setAttachPieces(piece);
    return item;
}

} // namespace

void RefillControl::happenConsumeStep() {
    slides.clear();
    coloursDrawn = 0;
}

bool RefillControl::isNeedFillColumnRow(int column, int row) const {
    return MatchDataPool::isValidColumnRow(column, row) && !m_pool->getPiecesWithPos(column, row) &&
           m_pool->getTile(column, row) && !m_pool->isUnderCurtain(column, row) &&
           !m_pool->getItems(column, row)->isHaveOccupyTerrain() &&
           !m_pool->getExistStateAtColumnRow(column, row, StateDropLocked);
}

bool RefillControl::isCouldPassPieces(int column, int row) const {
    if (!m_pool->isExistTile(column, row) || m_pool->isUnderCurtain(column, row)) return false;
    const MatchItem* items = m_pool->getItems(column, row);
    return !items->isHaveOccupyTerrain() && !items->isHaveForbidPiecesDrop();
}

// A piece that is being swapped stays: it may have to go back to where it came from.
bool RefillControl::piecesCouldDropDown(const Pieces* piece) const {
    if (!piece->isDropStateNone() || !piece->isMatchStateNone() || piece->getBeInCombining() ||
        piece->getBeInSwapping() || piece->isMoveLocked())
        return false;
    const auto [column, row] = piece->getCell();
    return !m_pool->getItems(column, row)->isHaveForbidPiecesDrop() && !m_pool->isUnderCurtain(column, row);
}

bool RefillControl::isSettled() const {
    if (m_pool->isGlobalDropLocked() || dropOverDelay > settledDelay) return false;
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row)
            if (const Pieces* piece = m_pool->getPiecesWithPos(column, row);
                piece && !piece->isDropStateNone())
                return false;
    return true;
}

bool RefillControl::hasStandingCover(const CoordinateInt& cell) const {
    const ItemBase* cover = m_pool->getItems(cell.column, cell.row)->getTopOrderItem();
    return cover && cover->isMatchStateNone() && !piecesUnder(cover);
}

// By the records, as what rides on a piece follows it only after the refill's update.
bool RefillControl::hasRoomFor(const Pieces* piece, const CoordinateInt& cell) const {
    if (!hasStandingCover(cell)) return true;
    const auto rides = [piece](const BlockBase* item) {
        return piecesUnder(static_cast<const ItemBase*>(item)) == piece;
    };
    return std::ranges::none_of(m_pool->getElementList(EleFly), rides) &&
           std::ranges::none_of(m_pool->getElementList(EleIceBox), rides);
}

bool RefillControl::isFenced(int column, int row, const CoordinateInt& side) const {
    return m_pool->getExistFenceThisRound() && m_pool->checkItemFenceExist(column, row, side);
}

// A diagonal step can go round either corner; it is refused when fences close both ways.
bool RefillControl::isSlantFenced(const CoordinateInt& source, const CoordinateInt& target) const {
    const CoordinateInt aside{source.column - target.column, 0};
    const CoordinateInt along{0, source.row - target.row};
    return (isFenced(target.column, target.row, aside) || isFenced(source.column, source.row, -along)) &&
           (isFenced(source.column, source.row, -aside) || isFenced(target.column, target.row, along));
}

// Slides and portals, or slides between tiles that lead past each other, can lead back to where they began.
// With a cell that nothing fills the board would never rest.
bool RefillControl::tryNoteSlide(const Pieces* piece) {
    const int code = MatchDataPool::getEncodeColumnRow(piece->getColumn(), piece->getRow());
    int& times = slides[{piece->getObjUUID(), code}];
    if (times >= slidesFromOneCell) return false;
    ++times;
    return true;
}

void RefillControl::movePiecesInGrid(Pieces* piece, int column, int row) {
    m_pool->setPiecesInGrid(piece->getColumn(), piece->getRow(), nullptr);
    m_pool->setPiecesInGrid(column, row, piece);
    piece->setCell(column, row);
}

void RefillControl::countDownDropOver(float dt) {
    if (dropOverDelay > shortestDelay) dropOverDelay -= dt;
}

void RefillControl::postPiecesDrop() {
    if (!movedPieces.empty() && MsgDispatch::getInstance()->isMsgWanted(MsgTypePiecesDrop)) {
        MsgPiecesDrop msg;
        msg.pieces.swap(movedPieces); // lent for the post, so that the list keeps its room
        MsgDispatch::getInstance()->postMsg(msg);
        msg.pieces.swap(movedPieces);
    }
    movedPieces.clear();
}

Pieces* RefillControl::copyForTransmit(const Pieces* piece, const CoordinateInt& cell,
                                       const MatchVec2& position) {
    auto* copy = new Pieces();
    copy->setCell(cell.column, cell.row);
    copy->setCurrentPos(position);
    copy->setPiecesType(piece->getPiecesType());
    copy->changePiecesEffect(piece->getPiecesEffectType());
    copy->changePiecesLevel(piece->getItemLevel());
    copy->setDropState(piece->getDropState());
    m_pool->transmitCopies.push_back(copy);
    return copy;
}

ItemBase* RefillControl::attachedItemOf(const CoordinateInt& cell, const Pieces* piece) const {
    ItemBase* top = m_pool->getItems(cell.column, cell.row)->getTopOrderItem();
    return top && top->isMatchStateNone() && piecesUnder(top) == piece ? top : nullptr;
}

ItemBase* RefillControl::copyAttachedItem(const ItemBase* attached, Pieces* copy) {
    const int level = attached->getItemLevel();
    ItemBase* item = attached->getItemType() == ItemTypeFly ? makeAttached<ItemFly>(level, copy)
                                                            : makeAttached<ItemIceBox>(level, copy);
    item->setCell(copy->getColumn(), copy->getRow());
    item->setCurrentPos(copy->getCurrentPos());
    m_pool->transmitCopies.push_back(item);
    return item;
}

void RefillControl::dropTransmitCopy(Pieces* copy) {
    std::vector<BlockBase*> gone{copy};
    for (BlockBase* block : m_pool->transmitCopies)
        if (block->getBlockType() == BlockTypeItem && piecesUnder(static_cast<ItemBase*>(block)) == copy)
            gone.push_back(block);
    for (BlockBase* block : gone) {
        ObjectId id = block->getObjUUID();
        MsgBase msg(MsgTypeTransmitCopyOver, &id);
        MsgDispatch::getInstance()->postMsg(msg);
        std::erase(m_pool->transmitCopies, block);
        delete block;
    }
}
