#include "board/config/MissionTypes.h"

#include <algorithm>

namespace {

struct PiecesCount {
    MissionTypeEnum mission;
    StatisticTypeEnum statistic;
};

constexpr PiecesCount countOfPieces[PiecesTypeCount] = {
    {MissionNone, StatisticNone},          {MissionRed, StatisticTypeEnum(1)},
    {MissionYellow, StatisticTypeEnum(2)}, {MissionOrange, StatisticTypeEnum(3)},
    {MissionBlue, StatisticTypeEnum(4)},   {MissionGreen, StatisticTypeEnum(5)},
    {MissionPurple, StatisticTypeEnum(6)}, {MissionNone, StatisticNone},
    {MissionCollectA, StatisticNone},      {MissionCollectB, StatisticNone},
    {MissionLollipop, StatisticLollipop},  {MissionWalnut, StatisticWalnut},
    {MissionBalloon, StatisticBalloon},    {MissionBrittle, StatisticBrittle},
    {MissionCoin, StatisticCoin},
};

PiecesCount countOf(PiecesType kind) {
    return kind >= 0 && kind < PiecesTypeCount ? countOfPieces[kind] : countOfPieces[0];
}

constexpr uint8_t H = MissionKind::Hit;
constexpr uint8_t L = MissionKind::LastHit;
constexpr uint8_t F = MissionKind::FishAim;
constexpr uint8_t W = MissionKind::Window;
constexpr uint8_t S = MissionKind::SumLevels;

constexpr MissionKind missionKinds[] = {
    {MissionRed, EleRed, "red", F},
    {MissionYellow, EleYellow, "yellow", F},
    {MissionOrange, EleOrange, "orange", F},
    {MissionBlue, EleBlue, "blue", F},
    {MissionGreen, EleGreen, "green", F},
    {MissionPurple, ElePurple, "purple", F},
    {MissionCollectA, EleCollectA, "collectA", 0},
    {MissionCollectB, EleCollectB, "collectB", 0},
    {MissionIceCake, EleIceCake, "ice", L | F | W, StatisticIceCake},
    {MissionSnowCake, EleSnowCake, "mud", L | F | W, StatisticSnowCake},
    {MissionChocolate, EleChocolate, "chocolates", H | W, StatisticChocolate},
    {MissionChocolate, EleWhiteChoc, "", L | W, StatisticChocolate},
    {MissionLine, EleNone, "hsxiao", 0},
    {MissionBomb, EleNone, "boom", 0},
    {MissionColor, EleNone, "clear", 0},
    {MissionFlyLevel2, EleFly, "bug2", F | W, StatisticNone, 2},
    {MissionFly, EleFly, "bug1", H | W, StatisticNone, 1},
    {MissionColourStone, EleColourStone, "colorstone", L | F | W, StatisticColourStone},
    {MissionBearBottomIce, EleBearBottomIce, "qqlion", H | F | W, StatisticBearBottomIce},
    {MissionJam, EleJam, "jam", 0},
    {MissionMarshmallow, EleMarshmallowLump, "marshmallow", L | F | W, StatisticMarshmallow},
    {MissionPoppingSorbel, ElePoppingSorbel, "marblechoc", F | W | S},
    {MissionBearInHoney, EleBearInHoney, "cherry", H | F | W},
    {MissionHardStone, EleHardStone, "pumpkinlantern", L | F | W},
    {MissionLollipop, EleLollipop, "bobantang", F | W},
    {MissionWalnut, EleWalnut, "walnut", F | W},
    {MissionLamp, EleLamp, "", L | F | W},
    {MissionFruitDish, EleFruitDish, "", H | F | W | S},
    {MissionBalloon, EleBalloon, "", F},
    {MissionCat, EleCat, "", H | W},
    {MissionCat, EleCatNest, "", F},
    {MissionMailBox, EleMailBox, "", H | F},
    {MissionBrittle, EleBrittle, "", F | W},
    {MissionSafeBox, EleSafeBox, "", L | F | W, StatisticSafeBox},
    {MissionPotion, ElePotion, "", H | F | W, StatisticPotion},
    {MissionCoin, EleCoin, "", F},
};

} // namespace

std::span<const MissionKind> allMissionKinds() {
    return missionKinds;
}

MissionTypeEnum missionTypeOfPieces(PiecesType kind) {
    return countOf(kind).mission;
}

StatisticTypeEnum statisticTypeOfPieces(PiecesType kind) {
    return countOf(kind).statistic;
}

MissionTypeEnum missionTypeOfEffect(PiecesEffectType effect) {
    switch (effect) {
    case EffectVertical:
    case EffectHorizontal:
        return MissionLine;
    case EffectBomb:
        return MissionBomb;
    case EffectColor:
        return MissionColor;
    default:
        return MissionNone;
    }
}

MissionTypeEnum missionTypeOfColorSwap(PiecesEffectType partner) {
    switch (partner) {
    case EffectFish:
        return MissionColorWithFish;
    case EffectVertical:
    case EffectHorizontal:
        return MissionColorWithLine;
    case EffectBomb:
        return MissionColorWithBomb;
    default:
        return MissionNone;
    }
}

MyElement fishAimOfMission(MissionTypeEnum mission) {
    for (const MissionKind& kind : missionKinds)
        if (kind.mission == mission && (kind.ways & F)) return kind.element;
    return EleNone;
}

const char* missionIconWord(int missionType, int kind) {
    static constexpr const char* stones[] = {
        "colorstone_red",  "colorstone_yellow", "colorstone_orange",
        "colorstone_blue", "colorstone_green",  "colorstone_purple",
    };
    if (missionType == MissionColourStone && kind >= PiecesRed && kind <= PiecesPurple)
        return stones[kind - 1];
    if (missionType == MissionPoppingSorbel && kind == 1) return "marblechoc1";
    const auto mission = std::ranges::find(missionKinds, missionType, &MissionKind::mission);
    return mission == std::end(missionKinds) ? "" : mission->iconWord;
}
