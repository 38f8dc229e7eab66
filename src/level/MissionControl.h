#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

class ItemBase;
class MatchChain;
class Pieces;
struct RecordMission;

// Counts what the missions ask for, never past a target, and the level's statistics. Mission and
// statistic types are numbers of MissionTypeEnum and StatisticTypeEnum. After each credited step the
// board stays busy for a moment, so that the unit can fly to its target.
class MissionControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void readyBeforeInitChessBoard() override;
    void update(float dt) override { delay.update(dt); }
    bool handleComplete() override { return delay.isIdle(); }

    // 0 when nothing fits.
    int getMissionTypeWithPiecesType(int piecesType) const;
    int getStatisticTypeWithPiecesType(int piecesType) const;
    int getPiecesTypeWithMissionType(int mission) const;
    // The level still wants pieces of this kind.
    bool checkPiecesTypeInMission(int piecesType) const;

    // What left the board. With a record, the unit is added to it instead of making one of its own.
    bool completeNormalPiecesCollectMission(Pieces* piece, RecordMission* record, int matchWay);
    void completeNormalPiecesCollectMissionWithChain(MatchChain* chain);
    void completeEffectPiecesCollectMission(int effect, int column, int row);
    void completeItemMatchMission(ItemBase* item, int column, int row);
    // Combinations of two specials, new jam cells, popped units.
    void completeFixedTypeMission(int mission, int column, int row);

    void increaseFixedTypeStatistic(int statistic, int count);
    void completeMissionDelayTime(int mission);
    // Adds to the progress what the target still allows, and answers it.
    int tryCompleteMissionProgress(int mission, int count);

private:
    void initMissionCompleteNum(int mission, int count);
    bool creditAndRecord(int mission, int column, int row, int firstExtra = 0, int secondExtra = 0);

    HoldTimer delay{0.001f};
};
