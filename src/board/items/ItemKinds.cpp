/*
 * Holds the table that gives each item type its element, layer, flags, score, times and rule
 * answers, and looks rows up by type or by element. itemKind() indexes the table directly, so the
 * rows must stay in the order of ItemTypeEnum. ItemBase keeps a pointer to its row: it copies the
 * flags and score when built, and follows the row for answers and times later. Scores and times
 * are stored as addresses of tuning values, with null standing for 0.
 */
#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"

#include <algorithm>
#include <array>

namespace {

using enum ItemAnswer;

// Combined flags have type int; the braces of a row accept them for a uint8_t field only because
// these are constants and the result fits in eight bits. Honey has D | S | O | N | V | T, which is
// 1 + 2 + 4 + 8 + 16 + 32 = 63.
constexpr uint8_t D = ItemKind::ForbidDrop;
// Fly and IceBox set this without D, so they forbid the swap of a piece but not its drop.
constexpr uint8_t S = ItemKind::ForbidSwap;
// Every row in the Middle layer sets this, and so do IceBrick and Honey in the Top layer.
constexpr uint8_t O = ItemKind::Occupy;
constexpr uint8_t N = ItemKind::ForbidMatch;
// Only IceBrick and Honey set this, both together with D, S, O and N.
constexpr uint8_t V = ItemKind::Cover;
constexpr uint8_t T = ItemKind::TransBoard;
// No row combines this with T, so a two-by-two item starts with EnableWithTransBoard false.
constexpr uint8_t M = ItemKind::MultiLink;

constexpr ItemOrderEnum List = ItemOrderList;
// Both rows of this layer are hit by an effect on their own cell but by nothing beside it.
constexpr ItemOrderEnum Bottom = ItemOrderBottom;
constexpr ItemOrderEnum Middle = ItemOrderPieces;
// Fly and IceBox in this layer are the only rows with attachPieces true, matching the two classes
// that have an AttachPieces field.
constexpr ItemOrderEnum Top = ItemOrderTop;

// What stands in the list of a cell: never hit by what happens on or beside it.
constexpr ItemKind listed(ItemTypeEnum type, MyElement element, uint8_t flags = 0, const int* score = nullptr,
                          const float* processTime = nullptr) {
    // Values follow the order of the fields in ItemKind. The null recover time makes
    // itemIntoMatchRecover() return at once. The Never answers only settle the rule questions:
    // ItemBase::itemMatchDecreaseLevel() checks the level alone, so a direct call with count 1
    // still lowers a fence from level 2 to 1.
    return {type,  element, List,  flags, score, processTime, nullptr,
            Never, Never,   Never, Never, Never, false};
}

// In the order of ItemTypeEnum: score, breaking time and recover time; then whether an effect on the cell,
// a match beside it and an effect beside it hit the item, whether it stops jam, whether fish prefer it.
const std::array<ItemKind, ItemTypeCount> kinds{{
    listed(ItemTypeNone, EleNone),
    {ItemTypeIceCake, EleIceCake, Bottom, T, &Cof_Score_ItemIceCake, &Cof_MatchTime_ItemIceCake,
     &Cof_MatchTime_ItemIceCake, Always, Never, Never, Never, Never, false},
    {ItemTypeSnowCake, EleSnowCake, Middle, O | T, &Cof_Score_ItemSnowCake, &Cof_MatchTime_ItemSnowCake,
     &Cof_MatchTime_ItemSnowCake, Always, Always, ColorEffect, Always, WhileIdle, false},
    {ItemTypeVine, EleVine, Top, D | S | T, &Cof_Score_ItemVine, &Cof_MatchTime_ItemVine,
     &Cof_MatchTime_ItemVine, Always, Never, Never, Never, WhileIdle, false},
    listed(ItemTypeTransmit, EleTransmitIn),
    listed(ItemTypePiecesCreate, ElePiecesCreate),
    listed(ItemTypeCollectionHole, EleCollectionHole),
    listed(ItemTypeRoadFinal, EleRoadFinal),
    {ItemTypeChocolate, EleChocolate, Middle, O | T, &Cof_Score_ItemChocolate, &Cof_MatchTime_ItemChocolate,
     &Cof_MatchTime_ItemChocolate, Always, Always, Always, Always, WhileIdle, false},
    listed(ItemTypeDoubleBox, EleDoubleBox),
    {ItemTypeFly, EleFly, Top, S | N | T, &Cof_Score_ItemFly, &Cof_MatchTime_ItemFly, nullptr, Always, Always,
     ColorEffect, Always, WhileIdle, true},
    {ItemTypeEgg, EleEgg, Middle, O | T, &Cof_Score_ItemEgg, nullptr, &Cof_MatchRecoverTime_Egg, Always,
     Always, ColorEffect, Always, Never, false},
    {ItemTypeChocMachine, EleChocMachine, Middle, O | T, nullptr, nullptr, nullptr, Never, Never, Never,
     Always, Never, false},
    {ItemTypeColourStone, EleColourStone, Middle, O | T, &Cof_Score_ItemColourStone,
     &Cof_MatchTime_ItemColourStone, &Cof_MatchTime_ItemColourStone, Always, Always, ColorEffect, Always,
     WhileIdle, false},
    listed(ItemTypeBearBottomIce, EleBearBottomIce, 0, &Cof_Score_ItemBearBottomIce),
    listed(ItemTypeTransBoard, EleTransBoard),
    {ItemTypeWhiteChoc, EleWhiteChoc, Middle, O | T, &Cof_Score_ItemChocolate, &Cof_MatchTime_ItemChocolate,
     &Cof_MatchTime_ItemChocolate, Always, Always, Always, Always, WhileIdle, false},
    {ItemTypeJellyCake, EleJellyCake, Middle, O | M, &Cof_Score_ItemJellyCake, nullptr,
     &Cof_MatchRecoverTime_JellyCake, Always, Always, ColorEffect, Always, WhileIdle, false},
    listed(ItemTypeJam, EleJam),
    {ItemTypeMagicStone, EleMagicStone, Middle, O | T, nullptr, nullptr, &Cof_MatchRecoverTime_MagicStone,
     Always, Always, Never, Always, Never, false},
    {ItemTypeMagicBox, EleMagicBox, Middle, O | T, &Cof_Score_ItemMagicBox, nullptr,
     &Cof_MatchRecoverTime_MagicBox, Always, Always, Never, Always, Never, false},
    {ItemTypeIceBrick, EleIceBrick, Top, D | S | O | N | V | T, &Cof_Score_ItemIceBrick,
     &Cof_MatchTime_ItemIceBrick, &Cof_MatchTime_ItemIceBrick, Always, Always, ColorEffect, Always, WhileIdle,
     false},
    {ItemTypeMarshmallowLump, EleMarshmallowLump, Bottom, T, &Cof_Score_ItemMarshmallow, nullptr,
     &Cof_MatchTime_ItemMarshmallow_Lump, Always, Never, Never, Never, WhileIdle, false},
    {ItemTypeMarshmallowNet, EleMarshmallowNet, Top, D | S | T, &Cof_Score_ItemMarshmallow,
     &Cof_MatchTime_ItemMarshmallow_Net, nullptr, Always, Never, Never, Never, WhileIdle, false},
    {ItemTypePoppingSorbel, ElePoppingSorbel, Middle, O | T, nullptr, nullptr,
     &Cof_MatchRecoverTime_PoppingSorbel, Always, Always, ColorEffect, Always, Never, false},
    {ItemTypeHoney, EleHoney, Top, D | S | O | N | V | T, nullptr, &Cof_MatchTime_ItemHoney,
     &Cof_MatchTime_ItemHoney, Always, Always, Always, Always, WhileIdle, false},
    {ItemTypeBearInHoney, EleBearInHoney, Middle, O | T, &Cof_Score_BearInHoney, nullptr, nullptr, Never,
     Never, Never, Never, Never, false},
    {ItemTypeBlackSorbel, EleBlackSorbel, Middle, O, nullptr, &Cof_MatchTime_ItemBlackSorbel,
     &Cof_MatchTime_ItemBlackSorbel, Always, Always, ColorEffect, Always, WhileIdle, false},
    {ItemTypeHardStone, EleHardStone, Middle, O | T, &Cof_Score_ItemHardStone, &Cof_MatchTime_ItemHardStone,
     &Cof_MatchTime_ItemHardStone, Always, Never, Never, Always, WhileIdle, false},
    {ItemTypeRocketShell, EleRocketShell, Middle, O | T, nullptr, nullptr, &Cof_MatchRecoverTime_RocketShell,
     Always, Always, Never, Always, Never, false},
    listed(ItemTypeFence, EleFence, 0, nullptr, &Cof_MatchTime_ItemFence),
    {ItemTypeLamp, EleLamp, Middle, O | T, &Cof_Score_ItemLamp, &Cof_MatchTime_ItemLamp,
     &Cof_MatchTime_ItemLamp, Always, Always, ColorEffect, Always, WhileIdle, false},
    {ItemTypeFruitDish, EleFruitDish, Middle, O | M, nullptr, &Cof_MatchTime_ItemFruitDish,
     &Cof_MatchRecoverTime_FruitDish, Always, Always, Always, Always, Never, false},
    {ItemTypeMushroom, EleMushroom, Middle, O | T, nullptr, &Cof_MatchTime_ItemMushroom,
     &Cof_MatchTime_ItemMushroom, Always, Always, Always, Always, WhileIdle, false},
    {ItemTypeIceBox, EleIceBox, Top, S | T, &Cof_Score_ItemIceBox, &Cof_MatchTime_ItemIceBox, nullptr, Always,
     Never, Never, Always, WhileIdle, true},
    {ItemTypeJellyBomb, EleJellyBomb, Middle, O | M, nullptr, nullptr, &Cof_MatchRecoverTime_JellyBomb,
     Always, Always, Never, Always, Never, false},
    {ItemTypeCatNest, EleCatNest, Middle, O | T, &Cof_Score_ItemCatNest, &Cof_MatchTime_ItemCatNest,
     &Cof_MatchTime_ItemCatNest, Always, Always, ColorEffect, Always, WhileIdle, false},
    listed(ItemTypeCat, EleCat, T, &Cof_Score_ItemCat),
    {ItemTypeMailBox, EleMailBox, Middle, O | T, &Cof_Score_ItemMailBox, &Cof_MatchTime_ItemMailBox,
     &Cof_MatchTime_ItemMailBox, Always, Always, ColorEffect, Always, WhileIdle, false},
    {ItemTypeSafeBox, EleSafeBox, Middle, O | M, &Cof_Score_ItemSafeBox, &Cof_MatchTime_ItemSafeBox,
     &Cof_MatchTime_ItemSafeBox, Always, Never, Never, Always, Never, false},
    listed(ItemTypeCurtain, EleCurtain),
    {ItemTypePotion, ElePotion, Middle, O | M, &Cof_Score_ItemPotion, &Cof_MatchTime_ItemPotion, nullptr,
     Always, Always, ColorEffect, Always, Never, false},
    {ItemTypeCollectionCreator, EleCollectionCreator, Middle, O | M, &Cof_Score_ItemCollectionCreate,
     &Cof_MatchTime_ItemCollectionCreate, &Cof_MatchTime_ItemCollectionCreate, Always, Always, Never, Always,
     Never, false},
}};

} // namespace

// The table has static storage, so the reference stays valid while the program runs and ItemBase
// can keep its address.
const ItemKind& itemKind(ItemTypeEnum type) {
    // There is no range check: `type` must be from 0 to ItemTypeCount - 1. ItemTypeFly is 10 and
    // so picks the eleventh row.
    return kinds[static_cast<size_t>(type)];
}

const ItemKind& itemKindOfElement(MyElement element) {
    // Searches from the front and stops at the first row with this element, so if two rows shared
    // an element, the earlier type would win.
    const auto found = std::ranges::find(kinds, element, &ItemKind::element);
    // The front row is that of ItemTypeNone, so callers can tell a failed search by its type;
    // EleNone finds the same row.
    return found == kinds.end() ? kinds.front() : *found;
}
