/*
 * Keeps flies and ice boxes on the pieces that carry them, and lets flies jump or split.
 * setItemsBeforeStart ties each one to the piece in its cell; from then on every update moves the
 * items after their pieces. Jumps and splits are not part of update: they happen when checkFlyJump
 * or checkFlyBreakDown is called, and the result tells whether there was anything to do.
 */
#include "level/elements/ItemControl.h"

#include "board/items/Covers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

// Flies act from the top row down, and within a row from the left.
bool actsBefore(const BlockBase* a, const BlockBase* b) {
    // A higher row number is further up: row 7, column 4 acts before row 5, column 1, but after
    // row 7, column 2.
    return a->getRow() != b->getRow() ? a->getRow() > b->getRow() : a->getColumn() < b->getColumn();
}

} // namespace

void ItemControl::update(float /*dt*/) {
    handleItemsChangeAfterDrop();
}

void ItemControl::setItemsBeforeStart() {
    for (BlockBase* fly : m_pool->getElementList(EleFly))
        static_cast<ItemFly*>(fly)->setAttachPieces(
            m_pool->getPiecesWithPos(fly->getColumn(), fly->getRow()));
    for (BlockBase* box : m_pool->getElementList(EleIceBox))
        static_cast<ItemIceBox*>(box)->setAttachPieces(
            m_pool->getPiecesWithPos(box->getColumn(), box->getRow()));
    processTransBoard();
}

void ItemControl::handleItemsChangeAfterDrop() {
    MsgItemMove msg;
    const bool isWanted = MsgDispatch::getInstance()->isMsgWanted(MsgTypeItemMove);
    const auto follow = [&](BlockBase* block) {
        // The two element lists pass this anyway; the test is there for transmitCopies, which may
        // hold other blocks.
        if (block->getElementType() != EleFly && block->getElementType() != EleIceBox) return;
        auto* item = static_cast<ItemBase*>(block);
        updateItemAttachWithPieces(item);
        if (isWanted) msg.items.push_back(item);
    };
    std::ranges::for_each(m_pool->getElementList(EleFly), follow);
    std::ranges::for_each(m_pool->getElementList(EleIceBox), follow);
    std::ranges::for_each(m_pool->transmitCopies, follow);
    if (isWanted) MsgDispatch::getInstance()->postMsg(msg); // in every frame, also when nothing moved
}

void ItemControl::updateItemAttachWithPieces(ItemBase* item) {
    const Pieces* piece = piecesUnder(item);
    if (!piece) return;
    if (piece->getCell() != item->getCell()) {
        // The old stack is found through the item's own cell, so the removal has to come before
        // the item is added elsewhere.
        m_pool->getItems(item->getColumn(), item->getRow())->removeItem(item);
        m_pool->addItemAtColumnRow(item, piece->getColumn(), piece->getRow());
    }
    // Copied even when the cell is unchanged, so the item glides along while its piece is between
    // cells.
    item->setCurrentPos(piece->getCurrentPos());
}

bool ItemControl::checkFlyEnableAtColumnRow(int column, int row) {
    if (!m_pool->isCellInPlay(column, row)) return false;
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return piece && piece->isNormalOrColorPieces() && !m_pool->getItems(column, row)->isHaveTopOrderItem();
}

bool ItemControl::randomGetFlyEnbaleToPos(const ItemFly* fly, CoordinateInt& out) {
    std::vector<CoordinateInt> cells;
    for (const CoordinateInt& direction : RoundDirectionList) {
        const CoordinateInt cell = fly->getCell() + direction;
        if (checkFlyEnableAtColumnRow(cell.column, cell.row)) cells.push_back(cell);
    }
    // Without a free neighbour no random number is drawn and `out` stays as it was.
    if (cells.empty()) return false;
    out = cells[static_cast<size_t>(drawStart(static_cast<int>(cells.size())))];
    return true;
}

bool ItemControl::checkFlyJump() {
    // Each fly draws from the shared random stream and moves before the next one chooses, so the
    // order decides where they all end up.
    m_pool->sortElementList(EleFly, actsBefore);
    MsgItemFlyJump msg;
    for (BlockBase* block : m_pool->getElementList(EleFly)) {
        auto* fly = static_cast<ItemFly*>(block);
        CoordinateInt target;
        // The draw comes last in the condition: flies out of play, or struck and about to split,
        // neither draw nor move.
        if (!m_pool->isCellInPlay(fly->getColumn(), fly->getRow()) || fly->getNeedBreakDown() ||
            !randomGetFlyEnbaleToPos(fly, target))
            continue;
        m_pool->getItems(fly->getColumn(), fly->getRow())->removeItem(fly);
        m_pool->addItemAtColumnRow(fly, target.column, target.row);
        fly->setAttachPieces(m_pool->getPiecesWithPos(target.column, target.row));
        msg.flies.push_back(fly);
    }
    if (msg.flies.empty()) return false;
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

// A struck fly loses its level even when there is no room for the new one.
bool ItemControl::checkFlyBreakDown() {
    // Collected beforehand because the flies created below can enter the record, which must not
    // change while it is being walked.
    std::vector<ItemFly*> struck;
    for (BlockBase* fly : m_pool->getElementList(EleFly))
        if (static_cast<ItemFly*>(fly)->getNeedBreakDown()) struck.push_back(static_cast<ItemFly*>(fly));
    std::ranges::stable_sort(struck, actsBefore);
    for (ItemFly* fly : struck) {
        MsgItemFlyBreakDown msg;
        msg.fly = fly;
        if (CoordinateInt cell; randomGetFlyEnbaleToPos(fly, cell))
            msg.created = static_cast<ItemFly*>(
                m_pool->createElementAtColumnRow(cell.column, cell.row, EleFly, 1, 0, 0, 0, 0));
        // A struck fly of level 2 with room beside it becomes level 1 and gains a new neighbour of
        // level 1.
        fly->setItemLevel(fly->getItemLevel() - 1);
        fly->setNeedBreakDown(false);
        MsgDispatch::getInstance()->postMsg(msg);
    }
    return !struck.empty();
}
