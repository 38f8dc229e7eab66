/*
 * Hides bears under honey before the first fill, gives the reward for each one when the honey on
 * top of it reaches level 0, and can strike the honey that remains. Placement runs once from
 * readyBeforeInitChessBoard, while update looks for freed bears on every call.
 * strikeHoneyAutoMatch starts m_honeyWait, and handleComplete reports false until that wait is
 * over and no freed bear is left to collect.
 */
#include "level/elements/BearInHoneyControl.h"

#include "base/log.h"
#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

void BearInHoneyControl::readyBeforeInitChessBoard() {
    randomCreateHoneyBear();
}

void BearInHoneyControl::update(float dt) {
    m_honeyWait.update(dt);
    checkBearCollect();
}

bool BearInHoneyControl::handleComplete() {
    return m_honeyWait.isIdle() &&
           std::ranges::none_of(m_pool->getElementList(EleBearInHoney),
                                [this](const BlockBase* bear) { return isFreed(bear); });
}

// Works in two passes: first the bears that each window asks for, then a top-up to the mission
// target.
void BearInHoneyControl::randomCreateHoneyBear() {
    bool windowMoved = false;
    for (size_t window = 0; window < m_pool->multiRandomElements.size(); ++window) {
        int count = 0;
        // The weight is used here as a number of bears, not as a chance: entries of 2 and 1 ask
        // for 3 bears.
        for (const auto& entry : m_pool->multiRandomElements[window])
            if (entry.element == EleBearInHoney) count += entry.weight;
        if (count < 1) continue;
        m_pool->changeFocusPoint(static_cast<int>(window));
        windowMoved = true;
        randomCreateHoneyBearWithCount(count);
    }
    // The focus goes back to 0 only when a window has moved it, and before the mission pass runs.
    if (windowMoved) m_pool->changeFocusPoint(0);

    // Only the shortfall is placed: with a target of 5 and 3 bears already counted, 2 more are
    // made. A difference of zero or less places none, as the loop doesn't run.
    const auto target = m_pool->missionTargets.find(MissionBearInHoney);
    if (target != m_pool->missionTargets.end())
        randomCreateHoneyBearWithCount(target->second - m_pool->getElementCount(EleBearInHoney));
}

void BearInHoneyControl::randomCreateHoneyBearWithCount(int count) {
    const auto& honeys = m_pool->getElementList(EleHoney);
    for (int i = 0; i < count; ++i) {
        // An empty list counts as nothing found, without a draw over zero cells.
        const int found =
            honeys.empty() ? -1 : randomCyclicScan(static_cast<int>(honeys.size()), [&](int index) {
                return couldHideBear(honeys[static_cast<size_t>(index)]);
            });
        // The first failed search ends the whole placement. With a count of 5 and a failure at i =
        // 3, the log reports 2 bears without honey.
        if (found < 0) {
            engine::logLine("the level lacks honey for %d of its bears", count - i);
            return;
        }
        const auto [column, row] = honeys[static_cast<size_t>(found)]->getCell();
        m_pool->createElementAtColumnRow(column, row, EleBearInHoney, 1, 0, 0, 0, 0);
    }
}

// An obstacle under the honey needs the bear's place for itself.
bool BearInHoneyControl::couldHideBear(const BlockBase* honey) const {
    const auto [column, row] = honey->getCell();
    return m_pool->isMatchZoneColumnRow(column, row, false) &&
           !m_pool->getItems(column, row)->isHavePiecesOrderItem() &&
           !m_pool->isEmptyPiecesAtColumnRow(column, row) &&
           !MatchDataPool::isContainCoordinate(m_pool->presetPiecesCells, column, row);
}

// The honey over it is breaking for the last time.
bool BearInHoneyControl::isFreed(const BlockBase* bear) const {
    // Honey must still lie on top at level 0 when this looks. A cell with no top item, or with
    // something else on top, gives false.
    const ItemBase* cover = m_pool->getItems(bear->getColumn(), bear->getRow())->getTopOrderItem();
    return cover && cover->getElementType() == EleHoney && cover->getItemLevel() == 0;
}

void BearInHoneyControl::checkBearCollect() {
    // The callback takes bears off the very list that is being walked, so a plain range loop won't
    // do here.
    eachRemovable(m_pool->getElementList(EleBearInHoney), [this](BlockBase* bear) {
        if (!isFreed(bear)) return;
        rewardItem(static_cast<ItemBase*>(bear));
        bear->setMatchState(MatchStateOver);
        m_pool->removeElementRecord(bear);
    });
}

bool BearInHoneyControl::strikeHoneyAutoMatch() {
    if (!Cof_HoneyBearClearWhenComplete) return false;
    // The targets are gathered first and hit afterwards, so the walk over the pool's list is
    // finished before a hit can change that list.
    std::vector<ItemBase*> honeys;
    for (BlockBase* honey : m_pool->getElementList(EleHoney))
        if (honey->isMatchStateNone() &&
            m_pool->isMatchZoneColumnRow(honey->getColumn(), honey->getRow(), true))
            honeys.push_back(static_cast<ItemBase*>(honey));

    MatchInfoDef info;
    info.matchWay = MatchWayAuto;
    bool changed = false; // one that ignores the hit must not keep the level from ending
    for (ItemBase* honey : honeys) {
        // Comparing the level before and after tells whether the hit took effect: 2 to 1 counts, 2
        // to 2 doesn't.
        const int level = honey->getItemLevel();
        GameDirector::getInstance()->getMatchControl()->itemIntoMatchStart(honey, info);
        changed |= honey->getItemLevel() != level;
    }
    if (changed) m_honeyWait.set(Cof_Time_HoneyAutoMatchDelay);
    return changed;
}
