#pragma once

#include <string>

// The boosters, numbered as in the goods keys "Goods_1" to "Goods_7".
enum GoodsTypeEnum : int {
    GoodsType_Color = 1, // colour bomb
    GoodsType_AddStep,   // five more moves
    GoodsType_BoomLine,  // bomb and line
    GoodsType_Swap,
    GoodsType_Hammer,
    GoodsType_Shuffle,
    GoodsType_Cross,
};

inline std::string goodsKeyOf(int type) {
    return "Goods_" + std::to_string(type);
}

// The boosters that a player takes into a level; the others are used during it. Only these can be free for
// a time.
inline bool isPropBeforeLevel(int type) {
    return type >= GoodsType_Color && type <= GoodsType_BoomLine;
}
