#pragma once

#include "board/config/MissionTypes.h"
#include "board/effects/EffectTargets.h"
#include "board/model/BoardTypes.h"

#include <map>
#include <vector>

class ItemMultiLink;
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
    CoordinateInt findTargetPosWithMission(FishFlyInfo& flight);
    CoordinateInt findTargetPosWithMission(MissionTypeEnum mission);
    int getMissionPriority(MissionTypeEnum mission) const;
    bool isExcluded(int column, int row) const;
    bool isFree(int column, int row) const; // neither reserved nor excluded
    void exclude(int column, int row);

    // The aims: FishAims.cpp
    CoordinateInt findTargetPosWithMissionCollect();
    CoordinateInt findTargetPosWithCurtain();
    CoordinateInt findTargetPosWithElement(MyElement element);
    CoordinateInt findTargetPosWithPiecesType(PiecesType kind);
    std::vector<Pieces*> findFixedTypePiecesForFish(PiecesType kind) const;
    CoordinateInt findTargetPosWithOtherFixedEle();
    CoordinateInt findTargetPosWithNoneJam();
    CoordinateInt randomTargetPosWhole();
    CoordinateInt forceRandomNotEmptyTargetPos();
    CoordinateInt findValidSlatMoveTargetPos(int column, int row);
    bool isItemMultiLinkBeTargetEnable(const ItemMultiLink* part) const;

    MatchDataPool* pool;
    std::map<ObjectId, int> fixedTargetMap; // fish piece: the cell that the level gives it, used once
    std::vector<int> neverTargetList;
    std::vector<uint8_t> excludedMap; // by cell code, for the current search
    bool prepared = false;
};
