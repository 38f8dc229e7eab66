#pragma once

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>

// Jelly cakes and jelly bombs go off in the same way; they differ in when they are ready, in their burst
// and in the message that tells of it.

inline constexpr float UntilBurstEnds = 99999; // seconds; the burst itself ends the match

template <class Item, class Burst, class Message>
void startJellyBurst(MatchDataPool* pool, Item* item) {
    pool->removeElementRecord(item);
    bool allOnJam = true;
    for (ItemMultiLink* part : item->getAllObject()) {
        part->setMatchState(MatchStateMatching);
        part->setMatchProcessTime(UntilBurstEnds);
        allOnJam &= pool->getItems(part->getColumn(), part->getRow())->isHaveFixedItem(EleJam);
    }
    auto* burst = GameDirector::getInstance()->getMatchControl()->template startEffect<Burst>(
        item->getColumn(), item->getRow(), item, Cof_JellyCakeBombMatchWaitTime);
    burst->getMatchInfo()->carryJam = allOnJam;
    pool->increaseGlobalSwapLock(); // until the burst is over

    Message msg;
    msg.item = item;
    msg.parts = &item->getLinkedObject();
    MsgDispatch::getInstance()->postMsg(msg);
}

// Starts the first ready item, or all of them where bursts don't wait for the board to rest.
template <class Item, class Burst, class Message, class IsReady>
bool triggerJellyItems(MatchDataPool* pool, MyElement element, IsReady isReady) {
    const auto& items = pool->getElementList(element);
    bool started = false;
    for (;;) {
        const auto ready = std::ranges::find_if(items, [&](const BlockBase* block) {
            const auto* item = static_cast<const Item*>(block);
            return item->isReality() && isReady(item);
        });
        if (ready == items.end()) return started;
        startJellyBurst<Item, Burst, Message>(pool, static_cast<Item*>(*ready));
        started = true;
        if (!Cof_JellyBombTriggerImmediately) return true;
    }
}

template <class Item>
void endJellyBurst(MatchDataPool* pool, Item* item) {
    if (item)
        for (ItemMultiLink* part : item->getAllObject())
            part->setMatchState(MatchStateOver);
    pool->decreaseGlobalSwapLock();
}
