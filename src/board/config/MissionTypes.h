#pragma once

#include "board/model/BoardTypes.h"

#include <span>

// What a level can ask for, and what its statistics count.

enum MissionTypeEnum : int {
    MissionNone = 0,
    MissionRed = 1,
    MissionYellow = 2,
    MissionOrange = 3,
    MissionBlue = 4,
    MissionGreen = 5,
    MissionPurple = 6,
    MissionCollectA = 7,
    MissionCollectB = 8,
    MissionIceCake = 9,
    MissionSnowCake = 10,
    MissionChocolate = 11,
    MissionLine = 12,
    MissionBomb = 13,
    MissionColor = 14,
    MissionLineWithLine = 15,
    MissionBombWithLine = 16,
    MissionBombWithBomb = 17,
    MissionColorWithLine = 18,
    MissionColorWithBomb = 19,
    MissionColorWithColor = 20,
    MissionFlyLevel2 = 21,
    MissionFly = 22,
    MissionColourStone = 23,
    MissionBearBottomIce = 24,
    MissionJam = 25,
    MissionMarshmallow = 26,
    MissionPoppingSorbel = 27,
    MissionBearInHoney = 28,
    MissionHardStone = 29,
    MissionLollipop = 30,
    MissionWalnut = 31,
    MissionLamp = 32,
    MissionFruitDish = 33,
    MissionFishWithLine = 34,
    MissionFishWithBomb = 35,
    MissionFishWithFish = 36,
    MissionColorWithFish = 37,
    MissionBalloon = 38,
    MissionCat = 39,
    MissionMailBox = 40,
    MissionBrittle = 41,
    MissionSafeBox = 42,
    MissionPotion = 43,
    MissionCoin = 44,
};

enum StatisticTypeEnum : int {
    StatisticNone = 0,
    StatisticRed = 1, // and the next five: one for each colour
    StatisticPurple = 6,
    StatisticIceCake = 7,
    StatisticSnowCake = 8,
    StatisticChocolate = 9,
    StatisticFishMade = 10,
    StatisticLineMade = 11,
    StatisticBombMade = 12,
    StatisticColorMade = 13,
    StatisticFishWithFish = 14,
    StatisticFishWithLine = 15,
    StatisticFishWithBomb = 16,
    StatisticLineWithLine = 17,
    StatisticBombWithLine = 18,
    StatisticColorWithLine = 19,
    StatisticBombWithBomb = 20,
    StatisticColorWithFish = 21,
    StatisticColorWithBomb = 22,
    StatisticColorWithColor = 23,
    StatisticColourStone = 24,
    StatisticLollipop = 25,
    StatisticBearBottomIce = 26,
    StatisticMarshmallow = 28,
    StatisticWalnut = 29,
    StatisticBalloon = 30,
    StatisticBrittle = 31,
    StatisticSafeBox = 32,
    StatisticPotion = 33,
    StatisticCoin = 34,
};

// How a level is limited.
enum MissionLimitTypeEnum : int {
    MissionLimitNone = 0,
    MissionLimitSteps = 1,
    MissionLimitTime = 2,
};

// A mission that asks for this many clears the whole board of its kind.
inline constexpr int MissionCountAll = 999;

// What a mission asks for. One with several elements has a row for each.
struct MissionKind {
    enum Way : uint8_t {
        Hit = 1,       // the item counts each time it is hit
        LastHit = 2,   // it counts when its last level breaks
        FishAim = 4,   // fish fly there while the mission is open
        Window = 8,    // a new window of a wide board adds what it holds to the target
        SumLevels = 16 // and there each level counts
    };

    MissionTypeEnum mission;
    MyElement element;
    const char* iconWord; // in the name of the target's picture
    uint8_t ways;
    StatisticTypeEnum statistic = StatisticNone; // of what was hit or collected
    int level = -1;                              // of the elements in a window; -1 for every level
};
std::span<const MissionKind> allMissionKinds();

MissionTypeEnum missionTypeOfPieces(PiecesType kind);
StatisticTypeEnum statisticTypeOfPieces(PiecesType kind);
MissionTypeEnum missionTypeOfEffect(PiecesEffectType effect);
MissionTypeEnum missionTypeOfColorSwap(PiecesEffectType partner); // colour piece swapped with `partner`

// The element that a fish aims at while the mission is open; EleNone when it has rules of its own or
// does not aim by it.
MyElement fishAimOfMission(MissionTypeEnum mission);

// The word in the name of a mission's target picture, "" when it has none. `kind` is the colour of a
// colour stone, or the picture variant of a popping sorbel.
const char* missionIconWord(int missionType, int kind);
