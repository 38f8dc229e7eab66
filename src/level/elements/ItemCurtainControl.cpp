/*
 * Counts matched pieces against the curtains and removes a curtain once its count is used up.
 * completePiecesCollect only lowers the count; update notices the zero, runs the matching time and
 * then deletes the curtain.
 */
#include "level/elements/ItemCurtainControl.h"

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

void ItemCurtainControl::update(float dt) {
    // Lowered before the loop, so a removal made below still keeps the control busy until the next
    // update.
    if (m_removalCounter > 0) --m_removalCounter;
    eachRemovable(m_pool->getElementList(EleCurtain), [&](BlockBase* block) {
        auto* curtain = static_cast<ItemCurtain*>(block);
        // The states are tested from last to first, so a curtain advances by at most one stage per
        // update.
        if (curtain->getMatchState() == MatchStateOver) {
            m_pool->deleteItem(curtain); // uncovers its cells
            m_removalCounter = 1;
        } else if (curtain->getMatchState() == MatchStateMatching) {
            curtain->setMatchProcessTime(curtain->getMatchProcessTime() - dt);
            if (curtain->getMatchProcessTime() <= 0) curtain->setMatchState(MatchStateOver);
        } else if (curtain->getCollectCount() < 1) {
            curtain->setMatchState(MatchStateMatching);
            curtain->setMatchProcessTime(Cof_MatchTime_ItemCurtain);
        }
    });
}

bool ItemCurtainControl::handleComplete() {
    return m_removalCounter < 1 &&
           std::ranges::all_of(
               m_pool->getElementList(EleCurtain),
               [](const BlockBase* curtain) {
                   // A curtain at zero is still in its resting state until the next update, hence
                   // the second test.
                   return curtain->isMatchStateNone() &&
                          static_cast<const ItemCurtain*>(curtain)->getCollectCount() > 0;
               });
}

// The piece may lie anywhere; it counts for one curtain only.
void ItemCurtainControl::completePiecesCollect(Pieces* piece) {
    if (piece->getPiecesEffectType() == EffectGift) return;
    for (BlockBase* block : m_pool->getElementList(EleCurtain)) {
        auto* curtain = static_cast<ItemCurtain*>(block);
        // With two curtains of one colour needing 1 and 4, the first piece finishes the first
        // curtain and the next piece brings the second to 3.
        if (curtain->getCollectCount() <= 0 || curtain->getCollectType() != piece->getPiecesType() ||
            !m_pool->isMatchZoneColumnRow(curtain->getColumn(), curtain->getRow(), true))
            continue;
        curtain->setCollectCount(curtain->getCollectCount() - 1);
        piece->setMatchCompleteCurtainCollectID(curtain->getObjUUID());
        return;
    }
}

void ItemCurtainControl::completePiecesCollectWithChain(MatchChain* chain) {
    for (Pieces* piece : chain->getPiecesList())
        if (!piece->getChainMatchBeResist()) completePiecesCollect(piece);
}
