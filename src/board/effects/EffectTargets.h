#pragma once

#include "board/config/MissionTypes.h"
#include "board/model/BoardTypes.h"

#include <cstdint>
#include <utility>

// What running effects keep of the pieces and cells that they aim at.

// What a fish carries. 2 and 3 are also the PiecesEffectType of the line.
enum FishMixType : int {
    FishMixNone = 0,
    FishMixFish = 1,
    FishMixVertical = 2,
    FishMixHorizontal = 3,
    FishMixBomb = 4,
};

// One flight of a fish.
struct FishFlyInfo {
    int64_t piecesID = -1; // -1: no piece flies along
    PiecesType piecesType = PiecesColourless;
    FishMixType mixType = FishMixNone;
    MissionTypeEnum missionType = MissionNone; // what the target serves
    bool fromJam = false;
    int originColumn = -1;
    int originRow = -1;
    int targetColumn = -1; // -1 until the search has found one
    int targetRow = -1;
};

// One piece that a colour effect aims at.
struct RecordColorMatch {
    int column = -1;
    int row = -1;
    ObjectId piecesID = 0;
    bool hasTopItem = false; // when it was aimed at
};

// A cell that a magic box strikes and the piece that it aims at there, -1 for the cell alone.
using MagicBoxTarget = std::pair<CoordinateInt, int64_t>;
