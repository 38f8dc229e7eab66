/*
 * Takes each charger through its cycle: when its time is up, a firing one calls the subclass's
 * fire and begins to recover, and a recovering one returns to full level and ready.
 */
#include "level/elements/ChargerControl.h"

#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>

void ChargerControl::update(float dt) {
    for (BlockBase* block : m_pool->getElementList(m_element)) {
        auto* item = static_cast<ItemCharger*>(block);
        if (item->getChargeState() == ChargeReady || item->decreaseCDTime(dt)) continue;
        if (item->getChargeState() == ChargeFiring) {
            // A refused strike skips fire, but the item still goes into recovery.
            if (GameDirector::getInstance()->getMatchControl()->takeObstacleStrike()) fire(item);
            item->setChargeState(ChargeRecovering);
            item->setCutDownTime(m_recoverTime);
        } else {
            item->setItemLevel(m_fullLevel);
            item->setChargeState(ChargeReady);
        }
    }
}

bool ChargerControl::handleComplete() {
    return std::ranges::all_of(m_pool->getElementList(m_element), [](const BlockBase* item) {
        return static_cast<const ItemCharger*>(item)->getChargeState() == ChargeReady;
    });
}
