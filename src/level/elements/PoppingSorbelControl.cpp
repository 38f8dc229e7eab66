/*
 * Works off the units waiting on each item. An item in ElePCReady gives up one unit through
 * countUnit, which reports it to the mission and starts a countdown in ElePCReleasing; update
 * brings the item back to ElePCReady when that ends. handleComplete is true once each item is
 * ready with nothing waiting.
 */
#include "level/elements/PoppingSorbelControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

void PoppingSorbelControl::update(float dt) {
    eachRemovable(m_pool->getElementList(ElePoppingSorbel), [&](BlockBase* block) {
        auto* item = static_cast<ItemPoppingSorbel*>(block);
        if (item->getPoppingSorbelState() == ElePCReady) {
            if (item->getCollectWaitCount() > 0) countUnit(item);
        } else if (!item->decreaseCDTime(dt)) {
            item->setPoppingSorbelState(ElePCReady);
            // An item with 2 units waiting and no level left goes through two countdowns; its
            // match starts only as the second one ends.
            if (item->getCollectWaitCount() <= 0 && item->getItemLevel() <= 0) {
                item->setMatchState(MatchStateMatching);
                item->setMatchProcessTime(item->itemMatchProcessTime());
            }
        }
        // Asked in either state, so an item whose match was started elsewhere leaves the record
        // too.
        if (!item->isMatchStateNone()) m_pool->removeElementRecord(item);
    });
}

void PoppingSorbelControl::countUnit(ItemPoppingSorbel* item) {
    item->setCollectWaitCount(item->getCollectWaitCount() - 1);
    GameDirector::getInstance()->getMissionControl()->completeFixedTypeMission(
        MissionPoppingSorbel, item->getColumn(), item->getRow());
    MsgPoppingSorbelCollect msg;
    msg.item = item;
    MsgDispatch::getInstance()->postMsg(msg);
    item->setPoppingSorbelState(ElePCReleasing);
    item->setCutDownTime(Cof_PoppingSorbelRecoverTime);
}

bool PoppingSorbelControl::handleComplete() {
    return std::ranges::all_of(m_pool->getElementList(ElePoppingSorbel), [](const BlockBase* block) {
        const auto* item = static_cast<const ItemPoppingSorbel*>(block);
        return item->getPoppingSorbelState() == ElePCReady && item->getCollectWaitCount() < 1;
    });
}
