/*
 * Matches the mushrooms in the zone as one batch, checked on update or after the board has
 * settled, depending on the tuning flag. m_wait is set to the match time, and handleComplete asks
 * whether it is idle.
 */
#include "level/elements/MushroomControl.h"

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

void MushroomControl::update(float dt) {
    m_wait.update(dt);
    if (Cof_MushroomCollectImmediately) checkMushroomWholeMatch();
}

bool MushroomControl::checkMushroomWholeMatch() {
    std::vector<ItemBase*> matched;
    for (BlockBase* mushroom : m_pool->getElementList(EleMushroom)) {
        if (!m_pool->isMatchZoneColumnRow(mushroom->getColumn(), mushroom->getRow(), true)) continue;
        // One mushroom in the zone at level 2, or still recovering, calls off the whole batch, so
        // no state is changed until this loop is through.
        if (mushroom->getItemLevel() >= 2 || !mushroom->isMatchRecoverStateNone()) return false;
        matched.push_back(static_cast<ItemBase*>(mushroom));
    }
    if (matched.empty()) return false;
    for (ItemBase* mushroom : matched) {
        mushroom->setMatchState(MatchStateMatching);
        mushroom->setMatchProcessTime(Cof_MatchTime_ItemMushroom);
        m_pool->removeElementRecord(mushroom);
    }
    MsgMushroomWholeMatch msg;
    msg.mushrooms = &matched;
    MsgDispatch::getInstance()->postMsg(msg);
    m_wait.set(Cof_MatchTime_ItemMushroom);
    return true;
}
