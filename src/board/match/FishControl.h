#pragma once

#include "board/config/MissionTypes.h"
#include "board/effects/EffectTargets.h"
#include "board/model/BoardTypes.h"

#include <map>
#include <vector>

class MatchDataPool;
class Pieces;

// Chooses where a fish lands: first what an open mission needs, then curtains, obstacles, any cell.
// FishControl.cpp holds the search, FishAims.cpp the single aims.
class FishControl {
public:
    explicit FishControl(MatchDataPool* pool)
        : pool(pool) {}

    void readyAfterInitChessBoard();

    // Writes the flight's target, (-1, -1) when the board has none, and the mission that it serves.
    void findTargetPos(FishFlyInfo& flight, const std::vector<CoordinateInt>& exclusions);
    // Reserves the target until the fish lands.
    void strikeTargetPos(int column, int row, float flightTime);

private:
    // The search: FishControl.cpp
    void prepareForFind(const FishFlyInfo& flight, const std::vector<CoordinateInt>& exclusions);
    CoordinateInt takeFixedTarget(const FishFlyInfo& flight);
    CoordinateInt findTargetPosWithMission(FishFlyInfo& flight);
    CoordinateInt findTargetPosWithMission(MissionTypeEnum mission);
    int getMissionPriority(MissionTypeEnum mission) const;
    void exclude(const CoordinateInt& cell);
    bool isExcluded(const CoordinateInt& cell) const;
    bool isReserved(const CoordinateInt& cell) const; // another fish is on its way there
    bool isFree(const CoordinateInt& cell) const { return !isReserved(cell) && !isExcluded(cell); }

    // The aims, each (-1, -1) when it finds nothing: FishAims.cpp
    CoordinateInt findTargetPosWithElement(MyElement element);
    CoordinateInt findTargetPosWithPiecesType(PiecesType kind);
    std::vector<Pieces*> findFixedTypePiecesForFish(PiecesType kind) const;
    CoordinateInt findTargetPosWithMissionCollect();
    CoordinateInt findTargetPosBelowCollectable(const CoordinateInt& collectable);
    CoordinateInt findValidSlatMoveTargetPos(int column, int row);
    CoordinateInt findTargetPosWithNoneJam();
    CoordinateInt findTargetPosWithCurtain();
    CoordinateInt findTargetPosWithOtherFixedEle();
    CoordinateInt randomTargetPosWhole();
    CoordinateInt forceRandomNotEmptyTargetPos();

    MatchDataPool* pool;
    std::map<ObjectId, int> fixedTargetMap; // fish piece: the cell that the level gives it, used once
    std::vector<CoordinateInt> neverTargetList;
    std::vector<uint8_t> excludedMap; // by cell code, for the current search
    bool prepared = false;            // neverTargetList is filled
};
