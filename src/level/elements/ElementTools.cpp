/*
 * Stateless helpers for the element controls: tests and locks on pieces, a search for the source
 * of a spread, rewards for items, and the draw behind randomCyclicScan. Reserving and releasing
 * are a pair, and each reservation needs exactly one release.
 */
#include "level/elements/ElementTools.h"

#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"
#include "level/ScoreControl.h"

void addCellsInPlay(MatchDataPool* pool, MyElement element, std::vector<CoordinateInt>& out) {
    for (const BlockBase* block : pool->getElementList(element))
        if (pool->isCellInPlay(block->getColumn(), block->getRow())) out.push_back(block->getCell());
}

// Null gives false, so a board lookup can be passed in unchecked.
bool isPiecesFree(MatchDataPool* pool, const Pieces* piece) {
    return piece && piece->isMatchStateNone() && !piece->getBeInSwapping() && !piece->getBeInCombining() &&
           !piece->isBeEffectMatchLocked() &&
           !pool->getItems(piece->getColumn(), piece->getRow())->isHaveTopOrderItem();
}

// The locks are counted but the match flag is not: after two reservations, a single release would
// already switch normal matching on again. A piece should therefore have one holder at a time.
void reservePiece(Pieces* piece) {
    piece->increaseDropLock(1);
    piece->increaseSwapLock();
    piece->increaseBeEffectMatchLock();
    piece->setNormalMatchEnable(false);
}

void releasePiece(BlockBase* block) {
    auto* piece = static_cast<Pieces*>(block);
    piece->decreaseDropLock(1);
    piece->decreaseSwapLock();
    piece->decreaseBeEffectMatchLock();
    piece->setNormalMatchEnable(true);
}

CoordinateInt findSourceBeside(MatchDataPool* pool, const CoordinateInt& cell,
                               const std::vector<CoordinateInt>& sources) {
    std::vector<CoordinateInt> neighbours;
    pool->getSingleRoundPos(cell, neighbours, false);
    for (const CoordinateInt& neighbour : neighbours)
        if (MatchDataPool::isContainCoordinate(sources, neighbour)) return neighbour;
    return NoCell;
}

void rewardItem(ItemBase* item) {
    GameDirector* director = GameDirector::getInstance();
    const auto [column, row] = item->getCell();
    director->getScoreControl()->itemMatchGetScore(MatchInfoDef{}, item, column, row, 1);
    director->getMissionControl()->completeItemMatchMission(item, column, row);
    MsgItemMatch msg;
    msg.item = item;
    MsgDispatch::getInstance()->postMsg(msg);
}

// A count of 4 draws from 0 to 3. For a count of 0 the result is meaningless, and randomCyclicScan
// returns -1 without using it.
int drawStart(int count) {
    return MatchDataPool::RandomInt(0, count - 1);
}
