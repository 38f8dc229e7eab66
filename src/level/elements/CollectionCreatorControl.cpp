/*
 * Turns marked cells into collectables for creators that have come down to level 1. Each update
 * first ages the hold timer, then the pieces still flying in, and only then serves the ready
 * creators, so a new collectable starts to age one update after its creation. A piece is reserved
 * when it is made and handed back through m_changingPieces, and the control reports itself
 * complete once that list is empty and the timer has run out.
 */
#include "level/elements/CollectionCreatorControl.h"

#include "board/config/Tuning.h"
#include "board/items/MultiCellItems.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

void CollectionCreatorControl::update(float dt) {
    m_wait.update(dt);
    updatePiecesChange(dt);
    checkCollectionCreate();
}

bool CollectionCreatorControl::handleComplete() {
    return m_changingPieces.isEmpty() && m_wait.isIdle();
}

// Keeps the board busy for one more frame, in which a collectable at an exit is taken.
void CollectionCreatorControl::updatePiecesChange(float dt) {
    if (m_changingPieces.isEmpty()) return;
    // With a dt of 0.016, the 0.01 set here drops to -0.006 at the next update, so the hold lasts
    // just past the frame that empties the list.
    m_wait.set(0.01f);
    m_changingPieces.update(dt, releasePiece);
}

bool CollectionCreatorControl::isFree(const CoordinateInt& cell) const {
    const auto [column, row] = cell;
    if (!m_pool->isCellInPlay(column, row) || !m_pool->getTile(column, row)) return false;
    const MatchItem* stack = m_pool->getItems(column, row);
    if (stack->isHaveTopOrderItem() || stack->isHavePiecesOrderItem()) return false;
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return !piece || (isPiecesFree(m_pool, piece) && piece->isBaseColorTypePieces() && piece->isEffectNone());
}

void CollectionCreatorControl::findPosForCollectionCreate(std::vector<CoordinateInt>& cells) {
    for (const CoordinateInt& cell : m_pool->collectionCreatorCells)
        if (isFree(cell)) cells.push_back(cell);
}

// Creators that find no cell wait for a later frame.
void CollectionCreatorControl::checkCollectionCreate() {
    // This is the live record, not a copy: create() takes a used-up creator out of it during the
    // loop.
    const auto& creators = m_pool->getElementList(EleCollectionCreator);
    std::vector<CoordinateInt> candidates;
    std::vector<CoordinateInt> taken;
    for (size_t i = 0; i < creators.size();) {
        auto* creator = static_cast<ItemCollectionCreator*>(creators[i]);
        const size_t count = creators.size();
        if (creator->getItemLevel() == 1 && creator->isMatchStateNone() &&
            creator->isMatchRecoverStateNone()) {
            // Runs for the first ready creator only. The candidates are not thinned out
            // afterwards, so `taken` is what keeps two creators off the same cell.
            if (taken.empty()) findPosForCollectionCreate(candidates);
            if (candidates.empty()) return;
            const int chosen = randomCyclicScan(static_cast<int>(candidates.size()), [&](int index) {
                return !MatchDataPool::isContainCoordinate(taken, candidates[static_cast<size_t>(index)]);
            });
            if (chosen < 0) return;
            taken.push_back(candidates[static_cast<size_t>(chosen)]);
            create(creator, taken.back());
        }
        // With three creators, if the one at index 0 is used up, the size drops to 2 and index 0
        // is visited again, now holding the former second one.
        if (creators.size() == count) ++i; // else this one is used up and the next one moved up
    }
}

void CollectionCreatorControl::create(ItemCollectionCreator* creator, const CoordinateInt& cell) {
    MsgCollectionCreate msg;
    msg.creator = creator;
    msg.pieces = makeCollectable(cell, msg.created);
    m_changingPieces.add(msg.pieces, Cof_Time_CollectionCreateFly);

    creator->setItemLevel(ItemCollectionCreator::getMaxLevel());
    creator->setRemainCollectionCreateNum(creator->getRemainCollectionCreateNum() - 1);
    // A creator with 2 left goes to 1 and recovers for another round; one with 1 left goes to 0
    // and leaves the record.
    if (creator->getRemainCollectionCreateNum() < 1) {
        m_pool->removeElementRecord(creator);
        creator->allIntoMatching();
    } else {
        creator->itemIntoMatchRecover();
    }
    MsgDispatch::getInstance()->postMsg(msg);
}

// Nothing may touch the piece while its new look flies in.
Pieces* CollectionCreatorControl::makeCollectable(const CoordinateInt& cell, bool& created) {
    Pieces* piece = m_pool->getPiecesWithPos(cell.column, cell.row);
    created = !piece;
    if (piece) {
        // Records are kept per element, so the piece must leave under its old type before the
        // change and enter under the new one after it.
        m_pool->removeElementRecord(piece);
        piece->setPiecesType(PiecesCollectA);
        m_pool->recordElement(piece);
    } else {
        piece = m_pool->createPiecesAtColumnRow(cell.column, cell.row, PiecesCollectA, EffectNone, 1);
    }
    reservePiece(piece);
    ++m_pool->collectOnBoard[MissionCollectA];
    return piece;
}
