#include "board/config/MissionTypes.h"

#include <algorithm>

namespace {

struct MissionKind {
    MissionTypeEnum mission;
    MyElement fishAim;
    const char* iconWord;
};

constexpr MissionKind missionKinds[] = {
    {MissionRed, EleRed, "red"},
    {MissionYellow, EleYellow, "yellow"},
    {MissionOrange, EleOrange, "orange"},
    {MissionBlue, EleBlue, "blue"},
    {MissionGreen, EleGreen, "green"},
    {MissionPurple, ElePurple, "purple"},
    {MissionCollectA, EleNone, "collectA"},
    {MissionCollectB, EleNone, "collectB"},
    {MissionIceCake, EleIceCake, "ice"},
    {MissionSnowCake, EleSnowCake, "mud"},
    {MissionChocolate, EleNone, "chocolates"},
    {MissionLine, EleNone, "hsxiao"},
    {MissionBomb, EleNone, "boom"},
    {MissionColor, EleNone, "clear"},
    {MissionFlyLevel2, EleFly, "bug2"},
    {MissionFly, EleNone, "bug1"},
    {MissionColourStone, EleColourStone, "colorstone"},
    {MissionBearBottomIce, EleBearBottomIce, "qqlion"},
    {MissionJam, EleNone, "jam"},
    {MissionMarshmallow, EleMarshmallowLump, "marshmallow"},
    {MissionPoppingSorbel, ElePoppingSorbel, "marblechoc"},
    {MissionBearInHoney, EleBearInHoney, "cherry"},
    {MissionHardStone, EleHardStone, "pumpkinlantern"},
    {MissionLollipop, EleLollipop, "bobantang"},
    {MissionWalnut, EleWalnut, "walnut"},
    {MissionLamp, EleLamp, ""},
    {MissionFruitDish, EleFruitDish, ""},
    {MissionBalloon, EleBalloon, ""},
    {MissionCat, EleCatNest, ""},
    {MissionMailBox, EleMailBox, ""},
    {MissionBrittle, EleBrittle, ""},
    {MissionSafeBox, EleSafeBox, ""},
    {MissionPotion, ElePotion, ""},
    {MissionCoin, EleCoin, ""},
};

const MissionKind* findMission(int mission) {
    const auto found = std::ranges::find(missionKinds, mission, &MissionKind::mission);
    return found == std::end(missionKinds) ? nullptr : found;
}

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

} // namespace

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
    const MissionKind* kind = findMission(mission);
    return kind ? kind->fishAim : EleNone;
}

const char* missionIconWord(int missionType, int kind) {
    static constexpr const char* stones[] = {
        "colorstone_red",  "colorstone_yellow", "colorstone_orange",
        "colorstone_blue", "colorstone_green",  "colorstone_purple",
    };
    if (missionType == MissionColourStone && kind >= PiecesRed && kind <= PiecesPurple)
        return stones[kind - 1];
    if (missionType == MissionPoppingSorbel && kind == 1) return "marblechoc1";
    const MissionKind* mission = findMission(missionType);
    return mission ? mission->iconWord : "";
}
