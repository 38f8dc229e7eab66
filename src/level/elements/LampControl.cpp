/*
 * Counts down the lamps in play on each act and upgrades those whose count has run out, with one
 * message for the whole batch.
 */
#include "level/elements/LampControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

bool LampControl::act() {
    // Cleared before the attempt, so the decision is used up even when no lamp gains a level.
    m_upgradeDue = false;
    return tryLampAutoUpgrade();
}

bool LampControl::tryLampAutoUpgrade() {
    std::vector<ItemBase*> upgraded;
    for (BlockBase* block : m_pool->getElementList(EleLamp)) {
        auto* lamp = static_cast<ItemLamp*>(block);
        if (!m_pool->isCellInPlay(lamp->getColumn(), lamp->getRow())) continue;
        lamp->decreaseRecoverCountDown();
        if (lamp->getRecoverCountDown() >= 1) continue;
        // The count restarts even if tryUpgrade then refuses, so that lamp waits a full countdown
        // again.
        lamp->resetRecoverCountDown();
        if (!lamp->tryUpgrade()) continue;
        upgraded.push_back(lamp);
        holdUntilSettled(lamp, Cof_MatchTime_ItemLamp);
    }
    if (upgraded.empty()) return false;
    MsgLampAutoUpgrade msg;
    msg.lamps = &upgraded;
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}
