/*
 * Collects pieces that have reached a collection hole and orders replacements for them.
 * checkCollect marks and locks the pieces and puts them on m_toCollect; update moves that list to
 * m_collecting and collects it one update later. The level isn't complete while either list holds
 * a piece.
 */
#include "level/elements/CollectPiecesControl.h"

#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <utility>

void CollectPiecesControl::update(float /*dt*/) {
    handleCollect();
}

bool CollectPiecesControl::handleComplete() {
    return m_toCollect.empty() && m_collecting.empty();
}

// Several checks may come in one frame: what an earlier one marked stays on the list.
void CollectPiecesControl::checkCollect() {
    for (const MyElement element : {EleCollectA, EleCollectB})
        for (BlockBase* block : m_pool->getElementList(element)) {
            auto* piece = static_cast<Pieces*>(block);
            if (!isAtExit(piece)) continue;
            // The mark makes isAtExit refuse the piece, so a later check can't list it twice. The
            // locks keep it from dropping or being swapped while it waits.
            piece->setWillBeCollect(true);
            piece->increaseDropLock(1);
            piece->increaseSwapLock();
            m_toCollect.push_back(piece);
        }
}

bool CollectPiecesControl::isAtExit(const Pieces* piece) const {
    const auto [column, row] = piece->getCell();
    if (!m_pool->isCellInPlay(column, row)) return false;
    if (piece->getBeInSwapping() || !piece->isMatchStateNone() || piece->getWillBeCollect()) return false;
    // A piece whose drop state is still set qualifies once it has arrived at its target.
    if (!piece->getArriveTargetPos() && !piece->isDropStateNone()) return false;
    const MatchItem* stack = m_pool->getItems(column, row);
    return stack->isHaveCollectionHole() && !stack->isHaveForbidPiecesDrop() &&
           !m_pool->checkItemFenceExist(column, row, m_pool->getMoveDirection(column, row));
}

void CollectPiecesControl::handleCollect() {
    // Collects the batch of the previous update before taking over the new one, so a piece marked
    // now waits through one more update. Pieces marked meanwhile go to the other list and don't
    // disturb this loop.
    for (Pieces* piece : m_collecting)
        if (piece) collect(piece);
    m_collecting = std::exchange(m_toCollect, {});
}

void CollectPiecesControl::collect(Pieces* piece) {
    piece->setWillBeCollect(false);
    MatchInfoDef info;
    info.matchWay = MatchWayCollected;
    GameDirector::getInstance()->getMatchControl()->piecesIntoMatchStart(piece, info);

    MsgDropCollectOccur msg;
    msg.hole = m_pool->getItems(piece->getColumn(), piece->getRow())->getFixedTypeItem(EleCollectionHole);
    MsgDispatch::getInstance()->postMsg(msg);

    // The count goes down before the order is made, so the piece just taken isn't reckoned as
    // still on the board.
    --m_pool->collectOnBoard[MatchDataPool::getCollectMissionTypeOfPiecesType(piece->getPiecesType())];
    orderNewCollectables();
}

// Keeps the level's minimum on the board, but brings no more than the missions still ask for.
void CollectPiecesControl::orderNewCollectables() {
    const int onBoard = m_pool->getCollectMissionCurrentNum();
    const int missing = std::max(0, m_pool->getCollectMinNum() - onBoard);
    const int stillNeeded =
        m_pool->getCollectMissionTotalNeedNum() - onBoard - m_pool->getCollectMissionCollectedNum();
    // With a minimum of 3, 1 on the board, 10 needed, 4 collected and none on order, 2 are missing
    // and 5 still needed, so 2 are ordered. With 8 collected only 1 is still needed, and the order
    // is cut to 1.
    m_pool->setNeedCreateCollectNum(std::min(m_pool->getNeedCreateCollectNum() + missing, stillNeeded));
}
