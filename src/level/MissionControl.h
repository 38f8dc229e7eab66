#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

class ItemBase;
class MatchChain;
class Pieces;
struct RecordMission;
enum MatchWayEnum : int;
enum MissionTypeEnum : int;
enum PiecesEffectType : int;
enum PiecesType : int;
enum StatisticTypeEnum : int;

// Counts what the missions ask for, never past a target, and the level's statistics. After each credited step
// the board stays busy for a moment, so that the unit can fly to its target.
class MissionControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void readyBeforeInitChessBoard() override;
    void update(float dt) override { m_delay.update(dt); }
    bool handleComplete() override { return m_delay.isIdle(); }

    // 0 when nothing fits.
    MissionTypeEnum getMissionTypeWithPiecesType(PiecesType kind) const;
    StatisticTypeEnum getStatisticTypeWithPiecesType(PiecesType kind) const;
    PiecesType getPiecesTypeWithMissionType(MissionTypeEnum mission) const;
    // The level still wants pieces of this kind.
    bool checkPiecesTypeInMission(PiecesType kind) const;

    // What left the board. With a record, the unit is added to it instead of making one of its own.
    bool completeNormalPiecesCollectMission(Pieces* piece, RecordMission* record, MatchWayEnum matchWay);
    void completeNormalPiecesCollectMissionWithChain(MatchChain* chain);
    void completeEffectPiecesCollectMission(PiecesEffectType effect, int column, int row);
    void completeItemMatchMission(ItemBase* item, int column, int row);
    // Combinations of two specials, new jam cells, popped units.
    void completeFixedTypeMission(MissionTypeEnum mission, int column, int row);

    void increaseFixedTypeStatistic(StatisticTypeEnum statistic, int count);
    void completeMissionDelayTime(MissionTypeEnum mission);
    // Adds to the progress what the target still allows, and answers it.
    int tryCompleteMissionProgress(MissionTypeEnum mission, int count);

private:
    void initMissionCompleteNum(MissionTypeEnum mission, int count);
    bool creditAndRecord(MissionTypeEnum mission, int column, int row, int firstExtra = 0,
                         int secondExtra = 0);

    HoldTimer m_delay{0.001f};
};
