#pragma once

#include "level/screens/scene/CSceneGame.h"

// A booster of the bar, under each of its numbers.
struct Booster {
    int id; // as in "Goods_5"
    UseItemEnum kind;
    int guideType; // Play_GuideType while it is demonstrated
    const char* buttonName;
    const char* icon;
};

inline constexpr Booster kCross{7, UseItem_Cross, 8, "btnItemCrossMatch", "common_coin_item_cross.png"};
inline constexpr Booster kHammer{5, UseItem_Hammer, 6, "btnItemHammer", "common_coin_item_hammer.png"};
inline constexpr Booster kForceSwap{4, UseItem_ForceSwap, 5, "btnItemForceSwap",
                                    "common_coin_item_change.png"};
inline constexpr Booster kShuffle{6, UseItem_Shuffle, 7, "btnItemShuffle", "common_coin_item_refresh.png"};
inline constexpr Booster kBoosters[] = {kCross, kHammer, kForceSwap, kShuffle}; // from left to right

constexpr const Booster* findBooster(UseItemEnum kind) {
    for (const Booster& booster : kBoosters)
        if (booster.kind == kind) return &booster;
    return nullptr;
}
