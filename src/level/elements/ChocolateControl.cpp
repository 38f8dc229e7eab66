/*
 * Lets chocolate grow when its colour was neither struck nor newly created since the records were
 * last cleared. decide turns the pool's records into one flag per colour, and act uses up those
 * flags and tries the growth. Black chocolate spreads from itself and its machines; white
 * chocolate thickens one piece to level 2 and spreads from pieces of that level. Whatever has
 * grown is marked as growing and held, and release takes the mark off again.
 */
#include "level/elements/ChocolateControl.h"

#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ElementTools.h"

#include <utility>

void ChocolateControl::decide() {
    checkBlackChocolateNeedDiffusion();
    checkWhiteChocolateNeedDiffusion();
}

void ChocolateControl::checkBlackChocolateNeedDiffusion() {
    // Only when both records are empty does the chocolate creep, and then there is nothing to
    // clear. Otherwise they are cleared below, so that one strike holds it back for one decision
    // only.
    if (!m_pool->getHadChocolateMatched() && m_pool->getCreateChocolateNum() < 1) {
        m_needBlackDiffusion = true;
        return;
    }
    m_pool->setHadChocolateMatched(false);
    m_pool->setCreateChocolateNum(0);
}

void ChocolateControl::checkWhiteChocolateNeedDiffusion() {
    // White chocolate has records of its own, so both colours can be due in the same turn.
    if (!m_pool->getHadWhiteChocMatched() && m_pool->getCreateWhiteChocNum() < 1) {
        m_needWhiteDiffusion = true;
        return;
    }
    m_pool->setHadWhiteChocMatched(false);
    m_pool->setCreateWhiteChocNum(0);
}

bool ChocolateControl::act() {
    bool started = false;
    // The flag is cleared as it is read, so a decision gives one attempt even when no piece can be
    // covered.
    if (std::exchange(m_needBlackDiffusion, false)) started |= tryBlackChocolateDiffusion();
    if (std::exchange(m_needWhiteDiffusion, false)) started |= tryWhiteChocolateDiffusion();
    return started;
}

void ChocolateControl::release(BlockBase* block) {
    static_cast<ItemSpreading*>(block)->setIsGrowing(false);
}

bool ChocolateControl::tryBlackChocolateDiffusion() {
    std::vector<CoordinateInt> sources;
    // Machines are sources as well, so black chocolate can come back after the last piece of it
    // has gone.
    addCellsInPlay(m_pool, EleChocolate, sources);
    addCellsInPlay(m_pool, EleChocMachine, sources);
    return spread(EleChocolate, sources);
}

// A chocolate that has just thickened may be the one that spreads.
bool ChocolateControl::tryWhiteChocolateDiffusion() {
    // Thickening must come first for its result to count as a source. Both results are stored
    // before they are joined, because a direct || would skip the spread after a successful growth.
    const bool hasGrown = tryLevelOneWhiteChocGrow();
    const bool hasSpread = tryLevelTwoWhiteChocDiffusion();
    return hasGrown || hasSpread;
}

bool ChocolateControl::tryLevelOneWhiteChocGrow() {
    std::vector<ItemWhiteChoc*> candidates;
    for (BlockBase* block : m_pool->getElementList(EleWhiteChoc)) {
        auto* chocolate = static_cast<ItemWhiteChoc*>(block);
        if (chocolate->getItemLevel() == 1 && !chocolate->getIsGrowing() &&
            m_pool->isCellInPlay(chocolate->getColumn(), chocolate->getRow()))
            candidates.push_back(chocolate);
    }
    if (candidates.empty()) return false;
    ItemWhiteChoc* chosen = candidates[static_cast<size_t>(drawStart(static_cast<int>(candidates.size())))];
    // The level changes at once, not when the hold ends; that is how the spread that follows finds
    // this piece at level 2.
    chosen->setItemLevel(2);
    chosen->setIsGrowing(true);
    holdUntilSettled(chosen, Cof_Time_ChocolateGrow);
    MsgChocolateGrow msg;
    msg.item = chosen;
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

bool ChocolateControl::tryLevelTwoWhiteChocDiffusion() {
    std::vector<CoordinateInt> sources;
    // Growing pieces aren't left out here, unlike in the search for level 1 pieces.
    for (const BlockBase* chocolate : m_pool->getElementList(EleWhiteChoc))
        if (chocolate->getItemLevel() == 2 &&
            m_pool->isCellInPlay(chocolate->getColumn(), chocolate->getRow()))
            sources.push_back(chocolate->getCell());
    return spread(EleWhiteChoc, sources);
}

bool ChocolateControl::spread(MyElement element, const std::vector<CoordinateInt>& sources) {
    std::vector<CoordinateInt> neighbours;
    m_pool->getMultipleRoundPos(sources, neighbours, m_pool->getExistFenceThisRound());
    std::vector<CoordinateInt> plain;
    std::vector<CoordinateInt> special;
    for (const CoordinateInt& cell : neighbours) {
        // This test has to stay ahead of the lines below, which use the piece without checking the
        // pointer.
        if (!chocolateCouldCoverAtColumnRow(cell.column, cell.row)) continue;
        const Pieces* piece = m_pool->getPiecesWithPos(cell.column, cell.row);
        (piece->couldSwapMatchDirectly() ? special : plain).push_back(cell);
    }
    // Specials are drawn from only when there is no plain piece at all: with 1 plain and 4
    // specials, the plain one is certain to be taken.
    const std::vector<CoordinateInt>& candidates = plain.empty() ? special : plain;
    if (candidates.empty()) return false;
    const CoordinateInt cell =
        candidates[static_cast<size_t>(drawStart(static_cast<int>(candidates.size())))];

    // The source serves only the message and doesn't affect which cell is covered. It stays null
    // when no source cell is found beside the chosen one.
    const CoordinateInt from = findSourceBeside(m_pool, cell, sources);
    ItemBase* source = nullptr;
    if (from != NoCell) {
        const MatchItem* stack = m_pool->getItems(from.column, from.row);
        source = stack->getFixedTypeItem(element);
        // A black source cell may hold a machine instead of chocolate.
        if (!source && element == EleChocolate) source = stack->getFixedTypeItem(EleChocMachine);
    }
    cover(element, cell, source);
    return true;
}

bool ChocolateControl::chocolateCouldCoverAtColumnRow(int column, int row) {
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    // The piece must be at rest and either of a base colour or directly swappable, and its cell
    // must not be the target of a strike under way.
    return isPiecesFree(m_pool, piece) && piece->isDropStateNone() &&
           (piece->isBaseColorTypePieces() || piece->couldSwapMatchDirectly()) &&
           !m_pool->getExistStateAtColumnRow(column, row, StateStrikeTarget);
}

void ChocolateControl::cover(MyElement element, const CoordinateInt& cell, ItemBase* source) {
    MsgChocolateSpread msg;
    msg.source = source;
    // The old piece is fetched before the chocolate is created in its cell, and deleted only after
    // the message is posted, so that listeners still find it alive.
    msg.covered = m_pool->getPiecesWithPos(cell.column, cell.row);
    msg.created = static_cast<ItemBase*>(
        m_pool->createElementAtColumnRow(cell.column, cell.row, element, 1, 0, 0, 0, 0));
    static_cast<ItemSpreading*>(msg.created)->setIsGrowing(true);
    holdUntilSettled(msg.created, Cof_Time_ChocolateSpread);
    // When all chocolate has to go, each new piece raises the mission target by one.
    if (m_pool->getNeedRemoveAllChocolate())
        GameDirector::getInstance()->addMissionTargetNum(MissionChocolate, 1);
    MsgDispatch::getInstance()->postMsg(msg);
    m_pool->deletePieces(msg.covered);
}
