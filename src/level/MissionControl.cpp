/*
 * Credits what leaves the board to the level's missions and tallies statistics, both kept in the
 * shared data pool. Credits pass through tryCompleteMissionProgress, which answers how much the
 * target still took; an answer above zero leads to a mission record and a delay that keeps
 * handleComplete waiting. Statistics are raised before the credit and don't depend on it, so they
 * grow even for a mission that the level lacks or has finished.
 */
#include "level/MissionControl.h"

#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/items/TimedItems.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/MailBoxControl.h"

#include <algorithm>

namespace {

// Pairs a mission with its statistic, so that completeFixedTypeMission can count the combination
// as well as credit it.
struct CombinationRule {
    MissionTypeEnum mission;
    StatisticTypeEnum statistic;
};
constexpr CombinationRule CombinationRules[] = {
    {MissionLineWithLine, StatisticLineWithLine},   {MissionBombWithLine, StatisticBombWithLine},
    {MissionBombWithBomb, StatisticBombWithBomb},   {MissionColorWithLine, StatisticColorWithLine},
    {MissionColorWithBomb, StatisticColorWithBomb}, {MissionColorWithColor, StatisticColorWithColor},
    {MissionFishWithLine, StatisticFishWithLine},   {MissionFishWithBomb, StatisticFishWithBomb},
    {MissionFishWithFish, StatisticFishWithFish},   {MissionColorWithFish, StatisticColorWithFish},
};

// What the view needs to draw the object that flies to its target.
std::pair<int, int> extrasOfItem(const ItemBase* item) {
    // The casts rely on the item type naming the real class, so a new case must pair the two
    // correctly.
    switch (item->getItemType()) {
    case ItemTypeColourStone:
        return {static_cast<const ItemColourStone*>(item)->getMatchPiecesType(), 0};
    case ItemTypeBearBottomIce:
        return {item->getItemLevel(), static_cast<const ItemBearBottomIce*>(item)->getRotate()};
    case ItemTypeFruitDish:
        return {item->getItemLevel() + 1, 0};
    default:
        return {0, 0};
    }
}

} // namespace

void MissionControl::readyBeforeInitChessBoard() {
    // The jam that the level starts with counts.
    if (m_pool->getExistJamNum() >= 1) initMissionCompleteNum(MissionJam, m_pool->getExistJamNum());
}

void MissionControl::initMissionCompleteNum(MissionTypeEnum mission, int count) {
    // Progress is set, not added to, and a mission without a target gets no entry.
    if (m_pool->missionTargets.contains(mission)) m_pool->missionCollected[mission] = count;
}

MissionTypeEnum MissionControl::getMissionTypeWithPiecesType(PiecesType kind) const {
    return missionTypeOfPieces(kind);
}

StatisticTypeEnum MissionControl::getStatisticTypeWithPiecesType(PiecesType kind) const {
    return statisticTypeOfPieces(kind);
}

PiecesType MissionControl::getPiecesTypeWithMissionType(MissionTypeEnum mission) const {
    for (const PiecesType kind : NormalPiecesTypeOrder)
        if (missionTypeOfPieces(kind) == mission) return kind;
    return PiecesColourless;
}

bool MissionControl::checkPiecesTypeInMission(PiecesType kind) const {
    const auto target = m_pool->missionTargets.find(missionTypeOfPieces(kind));
    if (target == m_pool->missionTargets.end()) return false;
    const auto progress = m_pool->missionCollected.find(target->first);
    // No entry yet means no progress. It is looked up with find, so that asking doesn't create
    // one.
    return (progress == m_pool->missionCollected.end() ? 0 : progress->second) < target->second;
}

int MissionControl::tryCompleteMissionProgress(MissionTypeEnum mission, int count) {
    const auto target = m_pool->missionTargets.find(mission);
    if (target == m_pool->missionTargets.end()) return 0;
    int& progress = m_pool->missionCollected[mission];
    // With a target of 20 and progress of 19, a count of 2 gives a credit of 1. A full mission
    // gives 0. The count mustn't be negative, or the clamp's bounds would be reversed.
    const int credit = std::clamp(target->second - progress, 0, count);
    progress += credit;
    return credit;
}

void MissionControl::increaseFixedTypeStatistic(StatisticTypeEnum statistic, int count) {
    if (statistic != StatisticNone) m_pool->statistics[statistic] += count;
}

void MissionControl::completeMissionDelayTime(MissionTypeEnum mission) {
    const auto own = Cof_CompleteMissionDelayTimeInfo.find(mission);
    m_delay.raiseTo(own == Cof_CompleteMissionDelayTimeInfo.end() ? Cof_CompleteMissionDefault : own->second);
}

bool MissionControl::creditAndRecord(MissionTypeEnum mission, int column, int row, int firstExtra,
                                     int secondExtra) {
    const int credit = tryCompleteMissionProgress(mission, 1);
    // A mission that is absent or full leaves no record and adds no delay.
    if (credit == 0) return false;
    m_pool->missionRecords.push_back({false, {{mission, column, row, credit, firstExtra, secondExtra}}});
    completeMissionDelayTime(mission);
    return true;
}

bool MissionControl::completeNormalPiecesCollectMission(Pieces* piece, RecordMission* record,
                                                        MatchWayEnum matchWay) {
    if (piece->getPiecesEffectType() == EffectGift) return false; // what comes out of it may count
    const int column = piece->getColumn();
    const int row = piece->getRow();
    increaseFixedTypeStatistic(statisticTypeOfPieces(piece->getPiecesType()), 1);

    const MissionTypeEnum mission = missionTypeOfPieces(piece->getPiecesType());
    // A double box makes the piece worth two towards the mission, while the statistic above still
    // rises by one. The unit below carries the credit, which may be less than this worth.
    const int worth = m_pool->getItems(column, row)->isHaveFixedItem(EleDoubleBox) ? 2 : 1;
    const int credit = tryCompleteMissionProgress(mission, worth);
    if (credit > 0) {
        const MissionUnit unit{mission, column, row, credit, matchWay, 0};
        if (record)
            record->units.push_back(unit);
        else
            m_pool->missionRecords.push_back({false, {unit}});
        piece->setMatchCompleteMission(true);
        completeMissionDelayTime(mission);
    }
    // The effect can serve a mission of its own. That credit gets a separate record even when the
    // piece's unit joined a shared one, and the returned value doesn't reflect it.
    completeEffectPiecesCollectMission(piece->getPiecesEffectType(), column, row);
    return credit > 0;
}

void MissionControl::completeNormalPiecesCollectMissionWithChain(MatchChain* chain) {
    RecordMission record;
    for (Pieces* piece : chain->getPiecesList())
        if (!piece->getChainMatchBeResist()) completeNormalPiecesCollectMission(piece, &record, MatchWayNone);
    if (record.units.empty()) return;
    // When the chain makes a special piece, its units all take that piece's cell. This has to
    // follow the collecting, which needs the pieces' own cells to find double boxes.
    if (const Pieces* special = chain->getCombineEffectPieces()) {
        record.fromSpecial = true;
        for (MissionUnit& unit : record.units) {
            unit.column = special->getColumn();
            unit.row = special->getRow();
        }
    }
    m_pool->missionRecords.push_back(std::move(record));
}

void MissionControl::completeEffectPiecesCollectMission(PiecesEffectType effect, int column, int row) {
    const MissionTypeEnum mission = missionTypeOfEffect(effect);
    if (mission != MissionNone) creditAndRecord(mission, column, row);
}

void MissionControl::completeItemMatchMission(ItemBase* item, int column, int row) {
    const auto kinds = allMissionKinds();
    const auto rule = std::ranges::find_if(kinds, [&](const MissionKind& kind) {
        return kind.element == item->getElementType() &&
               (kind.ways & (MissionKind::Hit | MissionKind::LastHit));
    });
    // A LastHit item counts once its level is down to 0; at level 2 it leaves here with neither
    // statistic nor credit. A Hit item counts at any level.
    if (rule == kinds.end() || ((rule->ways & MissionKind::LastHit) && item->getItemLevel() > 0)) return;
    increaseFixedTypeStatistic(rule->statistic, 1);
    MissionTypeEnum mission = rule->mission;
    // Just the mission changes with the level; the statistic was already counted under the rule's
    // own type.
    if (mission == MissionFly && item->getItemLevel() == 2) mission = MissionFlyLevel2;
    const auto [firstExtra, secondExtra] = extrasOfItem(item);
    if (!creditAndRecord(mission, column, row, firstExtra, secondExtra)) return;
    MailBoxControl* mailBoxes = GameDirector::getInstance()->getMailBoxControl();
    // The check comes after the credit, so it sees the progress with this mailbox included.
    if (mission == MissionMailBox && mailBoxes) mailBoxes->checkMailBoxClose();
}

void MissionControl::completeFixedTypeMission(MissionTypeEnum mission, int column, int row) {
    if (mission == MissionNone) return;
    // Missions outside the table, such as jam, match no rule and get the credit alone.
    for (const CombinationRule& rule : CombinationRules)
        if (rule.mission == mission) increaseFixedTypeStatistic(rule.statistic, 1);
    creditAndRecord(mission, column, row);
}
