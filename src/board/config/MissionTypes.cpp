/*
 * Links missions to board elements, statistics, picture words and the ways they count, through one
 * constant table. Lookups by piece go from the piece to its element and then to a row; lookups by
 * mission search the same rows from the other side. Searches take the first row that matches, so
 * the order of rows sharing an element or a mission is part of the behaviour. Special effects and
 * colour swaps are mapped by switches instead.
 */
#include "board/config/MissionTypes.h"
#include "board/model/PiecesElements.h"

#include <algorithm>

namespace {

// Bits for the `ways` column, joined with |: L | F | W is 2 + 4 + 8 = 14. A row with 0 has none of
// them.
constexpr uint8_t H = MissionKind::Hit;
constexpr uint8_t L = MissionKind::LastHit;
constexpr uint8_t F = MissionKind::FishAim;
constexpr uint8_t W = MissionKind::Window;
constexpr uint8_t S = MissionKind::SumLevels;

// Where columns are left out, the statistic is StatisticNone and the level -1. Both fly rows share
// EleFly, so a search by element finds MissionFlyLevel2; moving them would change what a fly
// counts for. Of the two chocolate rows the first must stay ahead, since it carries the picture
// word.
constexpr MissionKind missionKinds[] = {
    {MissionRed, EleRed, "red", F, StatisticRed},
    {MissionYellow, EleYellow, "yellow", F, StatisticTypeEnum(2)},
    {MissionOrange, EleOrange, "orange", F, StatisticTypeEnum(3)},
    {MissionBlue, EleBlue, "blue", F, StatisticTypeEnum(4)},
    {MissionGreen, EleGreen, "green", F, StatisticTypeEnum(5)},
    {MissionPurple, ElePurple, "purple", F, StatisticPurple},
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
    {MissionLollipop, EleLollipop, "bobantang", F | W, StatisticLollipop},
    {MissionWalnut, EleWalnut, "walnut", F | W, StatisticWalnut},
    {MissionLamp, EleLamp, "", L | F | W},
    {MissionFruitDish, EleFruitDish, "", H | F | W | S},
    {MissionBalloon, EleBalloon, "", F, StatisticBalloon},
    {MissionCat, EleCat, "", H | W},
    {MissionCat, EleCatNest, "", F},
    {MissionMailBox, EleMailBox, "", H | F},
    {MissionBrittle, EleBrittle, "", F | W, StatisticBrittle},
    {MissionSafeBox, EleSafeBox, "", L | F | W, StatisticSafeBox},
    {MissionPotion, ElePotion, "", H | F | W, StatisticPotion},
    {MissionCoin, EleCoin, "", F, StatisticCoin},
};

MissionKind kindOf(PiecesType pieces) {
    const MyElement element = elementOfPieces(pieces);
    const auto found = std::ranges::find(missionKinds, element, &MissionKind::element);
    // Several rows have EleNone as their element. Without this test a piece that has no element
    // would match the first of them and count as MissionLine.
    const bool counts = element != EleNone && found != std::end(missionKinds);
    return counts ? *found : MissionKind{MissionNone, EleNone, "", 0};
}

} // namespace

// The span points into the constant table, so it stays valid for the whole run.
std::span<const MissionKind> allMissionKinds() {
    return missionKinds;
}

MissionTypeEnum missionTypeOfPieces(PiecesType kind) {
    return kindOf(kind).mission;
}

StatisticTypeEnum statisticTypeOfPieces(PiecesType kind) {
    return kindOf(kind).statistic;
}

// Both directions of a line count for the same mission. Effects not named here, EffectFish among
// them, give MissionNone.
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

// Partners without a case, EffectColor included, give MissionNone.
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

// Rows without FishAim are passed over, not taken as the answer: for MissionCat the EleCat row is
// skipped and EleCatNest returned. Both chocolate rows lack the bit, so that mission gives
// EleNone.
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
    // The words stand in the order of the colours, counted from 1: kind 3 takes stones[2],
    // "colorstone_orange". A kind outside the colours falls through to the plain "colorstone" of
    // the table.
    if (missionType == MissionColourStone && kind >= PiecesRed && kind <= PiecesPurple)
        return stones[kind - 1];
    if (missionType == MissionPoppingSorbel && kind == 1) return "marblechoc1";
    // Missions that have no row, such as MissionColorWithLine, end up with the empty word, so the
    // result is not a null pointer.
    const auto mission = std::ranges::find(missionKinds, missionType, &MissionKind::mission);
    return mission == std::end(missionKinds) ? "" : mission->iconWord;
}
