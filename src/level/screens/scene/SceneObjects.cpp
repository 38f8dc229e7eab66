// How the things on the board look while nothing happens to them.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>

#include "board/items/Items.h"
#include "board/model/MatchDataPool.h"
#include "boardview/GIItemIceBox.h"
#include "level/GameDirector.h"

using namespace ui;

namespace {

// The z of a type without a row in kLooks, far below everything else in the layer.
constexpr int kNoOrder = -999;
constexpr FrameRun kMachineRuns{"effect_frames_cb_chocmachine_%d.png", 1, 20, 1 / 30.f};
constexpr FrameRun kPortalGlows{"chuansongmen_%d.png", 0, 29, 1 / 30.f, Blend::Additive};

// An empty part means that the picture does not come from this table: the item has a skeleton or
// frames of its own, or picturePart chooses by some other property.
struct ItemLook {
    ItemTypeEnum type;
    int z;
    const char* part = ""; // of its picture's name; "%d" is its level
    float scale = PiecesSprite::kScale;
};

// Rows are found by type, so their order is for the reader only. The z values share one layer with
// the pieces and no two are equal. A new item should leave 39 alone, which the fly takes at level
// 2.
constexpr ItemLook kLooks[] = {
    {ItemTypeBearBottomIce, 0, "qqlion_3x6"},
    {ItemTypeJam, 1, "jam"},
    {ItemTypeIceCake, 2, "ice%d"},
    {ItemTypeMarshmallowLump, 3, "marshmallow_1"},
    {ItemTypeDoubleBox, 5},
    {ItemTypeCollectionHole, 6, "collectHole"},
    // Here lie the pieces.
    {ItemTypeBearInHoney, 9, "jelly_cherry"},
    {ItemTypeSnowCake, 11, "mud%d"},
    {ItemTypeHardStone, 12},
    {ItemTypeRocketShell, 13},
    {ItemTypeBlackSorbel, 15, "blacksorbel_%d", 0.92f},
    {ItemTypeIceBrick, 16, "icebrick_%d", 1},
    {ItemTypeHoney, 17, "jelly_%d"},
    {ItemTypeMagicStone, 18, "cornsorbel%d"},
    {ItemTypeJellyCake, 19},
    {ItemTypeColourStone, 20},
    {ItemTypeMushroom, 21},
    {ItemTypeChocolate, 22, "chocolate"},
    {ItemTypeWhiteChoc, 23, "whitechocolate_%d"},
    {ItemTypeEgg, 25, "yellowbox_%d"},
    {ItemTypeChocMachine, 26, "qiaokeliji"},
    {ItemTypeMagicBox, 27},
    {ItemTypeFence, 28},
    {ItemTypeTransmit, 29},
    {ItemTypeVine, 35, "locked"},
    {ItemTypeMarshmallowNet, 36, "marshmallow_2"},
    {ItemTypeFly, 38, "", 1}, // one higher at level 2
    {ItemTypeIceBox, 40, "", 1},
    {ItemTypePoppingSorbel, 41},
};

// The animations that an item plays while idle, one for each level. A shorter list is filled up
// with null pointers, which nth treats like a level out of range.
struct ItemSkeleton {
    ItemTypeEnum type;
    const char* json;
    const char* atlas;     // "": the usual name
    const char* idles[6];  // by level, from 1
    const char* otherwise; // at any other level
};

constexpr ItemSkeleton kSkeletons[] = {
    {ItemTypeEgg, "spine_cb_ele_egg_yellowbox", "", {"3", "2", "1"}, ""},
    {ItemTypeMagicBox, "spine_cb_magicbox", "", {"Animation_2", "Animation_1"}, ""},
    {ItemTypeIceBrick,
     "spine_chess_icebrick",
     "",
     {"breath_1", "breath_2", "breath_3", "breath_4", "breath_5", "breath_6"},
     "breath_1"},
    {ItemTypePoppingSorbel,
     "spine_cb_tiaotiaotang",
     "",
     {"animation_12", "animation_10", "animation_8", "animation_6", "animation_4"},
     "animation_1"},
    {ItemTypeBlackSorbel,
     "spine_chess_blacksorbel",
     "",
     {"level_1", "level_2", "level_3", "level_4"},
     "level_1"},
    {ItemTypeHardStone,
     "spine_cb_pumpkinlantern",
     "",
     {"animation9", "animation7", "animation5", "animation3", "animation1"},
     "animation9"},
    {ItemTypeRocketShell,
     "spine_cb_tangguodai",
     "spine_cb_tangguodai#0.atlas",
     {"animation5", "animation3", "animation1"},
     ""},
    {ItemTypeMushroom, "spine_mushroom", "spine_cb_mushroom#0.atlas", {"down", "up"}, ""},
};

// A type without a row gets no picture, the usual scale and kNoOrder, so callers need not handle a
// miss.
ItemLook lookOf(const ItemBase* item) {
    const auto* found = std::ranges::find(kLooks, item->getItemType(), &ItemLook::type);
    return found != std::end(kLooks) ? *found : ItemLook{item->getItemType(), kNoOrder};
}

template <size_t N>
const char* nth(const char* const (&words)[N], int number, const char* otherwise = "") {
    // Numbers count from 1. The null test covers lists shorter than the array: a magic box at
    // level 3 finds null in the third place and gets the fallback.
    return number >= 1 && number <= int(N) && words[number - 1] ? words[number - 1] : otherwise;
}

// Gives the middle of the picture's name, perhaps with a "%d" still in it, which
// getItemPictureName fills with the level. The casts rest on the item type that the switch has
// just tested.
const char* picturePart(const ItemBase* item) {
    constexpr const char* kStones[] = {"red_colorstone",  "yellow_colorstone", "orange_colorstone",
                                       "blue_colorstone", "green_colorstone",  "purple_colorstone"};
    constexpr const char* kCakeCorners[] = {"jellycake4_%d", "jellycake1_%d", "jellycake2_%d",
                                            "jellycake3_%d"};
    constexpr const char* kFences[] = {"zhalan_top", "zhalan_bottom", "zhalan_left", "zhalan_right"};

    switch (item->getItemType()) {
    case ItemTypeColourStone:
        return nth(kStones, static_cast<const ItemColourStone*>(item)->getMatchPiecesType());
    case ItemTypeJellyCake:
        return nth(kCakeCorners, static_cast<const ItemMultiLink*>(item)->getCornerType());
    case ItemTypeFence: {
        const auto side =
            std::ranges::find(RoundDirectionList, static_cast<const ItemFence*>(item)->getDirectionType());
        // nth counts from 1, hence the + 1: the first direction in RoundDirectionList gives
        // zhalan_top. The names have to stay in the order of that list.
        return nth(kFences, int(side - RoundDirectionList.begin()) + 1);
    }
    default:
        return lookOf(item).part;
    }
}

Ui<Skeleton> idlingSkeleton(const std::string& stem, Name atlas, Name idle) {
    // With no atlas given, the stem "spine_cb_magicbox" leads to "spine_cb_magicbox_#0.atlas".
    // Skeletons whose atlas is named differently state it in kSkeletons.
    auto* skeleton = make<Skeleton>(stem + ".json", atlas.empty() ? stem + "_#0.atlas" : std::string(atlas));
    perform(skeleton, "", idle);
    return skeleton;
}

Node* iceBox(int level) {
    const Ui box = Sprite::fromFrame("new_qizi_icebox_1.png");
    box.picture("new_qizi_icebox_0.png").centred().named("IceBox_BackSpr").z(-1);
    // The front is created at either level and merely hidden unless the level is 2, so it can be
    // looked up by name and shown later.
    box.picture("new_qizi_icebox_2.png").centred().named("IceBox_FrontSpr").shown(level == 2);
    return box;
}

void showHole(Ui<Node> arrow) {
    const Vec2 dip{0, -0.1f * Cof_TileHeight};
    // The arrow rests 0.7 of a cell below the centre, then sinks another tenth while fading to 125
    // and comes back up, 2.4 seconds a round. The scale of 1 replaces the one that the caller has
    // set.
    arrow.at(arrow->position() - Vec2{0, 0.7f * Cof_TileHeight}).opacity(180).scale(1);
    arrow->run(forever(steps({ease(SineIn, together({moveBy(1.2, dip), fadeTo(1.2, 125)})),
                              ease(SineOut, together({moveBy(1.2, -dip), fadeTo(1.2, 180)}))})));
}

// Its own cell is the upper left one of those that it lies under.
void showBear(Ui<Node> node, const ItemBearBottomIce& bear) {
    // From the centre of the upper left cell to the middle of the area: 3 columns shift it one
    // cell to the right, 6 rows two and a half cells down.
    const Vec2 toMiddle{float(bear.getHoldColumn() - 1) * Cof_TileWidth / 2,
                        float(1 - bear.getHoldRow()) * Cof_TileHeight / 2};
    // The picture is at full size at level 3 and at a third of it at level 1.
    node.at(node->position() + toMiddle).rotated(bear.getRotate() ? 90 : 0).scale(bear.getItemLevel() / 3.f);
}

void showPortal(Ui<Sprite> portal, bool exit) {
    // An exit sits 0.3 of a cell above the centre and is turned upside down, an entrance as far
    // below it and upright.
    portal.at(portal->position() + Vec2{0, (exit ? 0.3f : -0.3f) * Cof_TileHeight});
    portal.rotated(exit ? 180 : 0).scale(1).additive()->run(forever(animateFrames(kPortalGlows)));
}

// What differs, at the start of a level, from standing in the middle of the cell at the usual scale.
void dressForStart(Ui<Node> node, const ItemBase* item) {
    switch (item->getItemType()) {
    case ItemTypeCollectionHole:
        return showHole(node);
    case ItemTypeBearBottomIce:
        return showBear(node, *static_cast<const ItemBearBottomIce*>(item));
    case ItemTypeTransmit:
        // The cast holds because a portal has no skeleton: createItemSprite makes it with
        // Sprite::fromFrame from the first glow frame.
        return showPortal(static_cast<Sprite*>(node.get()),
                          static_cast<const ItemTransmit*>(item)->getTransmitType() == ItemTransmitOut);
    case ItemTypeMagicStone:
        // Direction 0 gives -90 degrees, 1 gives 0, 2 gives 90 and 3 gives 180.
        return node->setRotation(90.f * int(static_cast<const ItemMagicStone*>(item)->getDirection()) - 90);
    case ItemTypeMushroom:
        return node->setScale(0.95f);
    default:
        return;
    }
}

} // namespace

// A snow cake at level 2 becomes "new_qizi_mud2.png". An empty result means that the item has no
// still picture, and createItemSprite then returns null.
std::string CSceneGame::getItemPictureName(const ItemBase* item) {
    if (item->getItemType() == ItemTypeTransmit) return filled(kPortalGlows.format, 0);
    const std::string part = filled(picturePart(item), item->getItemLevel());
    return part.empty() ? "" : "new_qizi_" + part + ".png";
}

// Tries the three special types first, then the skeletons, then a still picture. The result can be
// null and it has neither place, scale nor parent yet, all of which the caller provides.
Node* CSceneGame::createItemSprite(const ItemBase* item) {
    const ItemTypeEnum type = item->getItemType();
    const int level = item->getItemLevel();
    if (type == ItemTypeFly) return idlingSkeleton(level == 1 ? "bug1" : "bug2", "", "breath");
    if (type == ItemTypeChocMachine) return loopingFrames(kMachineRuns);
    if (type == ItemTypeIceBox) return iceBox(level);

    const auto* row = std::ranges::find(kSkeletons, type, &ItemSkeleton::type);
    if (row == std::end(kSkeletons)) {
        const std::string picture = getItemPictureName(item);
        return picture.empty() ? nullptr : Sprite::fromFrame(picture);
    }
    const auto skeleton = idlingSkeleton(row->json, row->atlas, nth(row->idles, level, row->otherwise));
    // Place type 0 turns the shell by 90 degrees, 1 leaves it upright and 2 turns it by -90.
    if (type == ItemTypeRocketShell)
        skeleton.rotated(90 - 90.f * int(static_cast<const ItemRocketShell*>(item)->getPlaceType()));
    if (type == ItemTypePoppingSorbel) skeleton.named(std::to_string(level)); // its view counts this down
    return skeleton;
}

// The block type is tested before each cast, as it alone tells an item from a piece. Null and
// blocks of any other type give null.
Node* CSceneGame::createNodeWithElement(const BlockBase* block) {
    if (!block) return nullptr;
    if (block->getBlockType() == BlockTypeItem) return createItemSprite(static_cast<const ItemBase*>(block));
    if (block->getBlockType() != BlockTypePieces) return nullptr;
    const auto* piece = static_cast<const Pieces*>(block);
    return PiecesSprite::create(piece->getPiecesType(), piece->getPiecesEffectType(), piece->getItemLevel());
}

int CSceneGame::getItemDisplayOrder(const ItemBase* item) {
    const int z = lookOf(item).z, level = item->getItemLevel();
    if (item->getItemType() != ItemTypeFly) return z;
    // A fly at level 1 lies at 38, one at level 2 at 39. Any other level gets kNoOrder.
    return level == 1 || level == 2 ? z + level - 1 : kNoOrder;
}

float CSceneGame::getItemDisplayScale(const ItemBase* item) {
    return lookOf(item).scale;
}

void CSceneGame::addSpritesForPieces() {
    for (int row = 0; row < TotalNumRows; ++row)
        for (int column = 0; column < TotalNumColumns; ++column) {
            const Pieces* piece = GameDirector::getInstance()->piecesAtColumnRow(column, row);
            // Empty cells and pieces that already have a node are passed over, so calling this
            // again adds only what is new.
            if (piece && !boardview::nodeOf(piece)) boardview::addPieceSprite(piece, m_PieceLayer);
        }
}

void CSceneGame::loadItemSpriteShow() {
    // Every cell of the grid is asked, those without a tile too, and the result is used unchecked,
    // so itemsAtColumnRow must not give null inside the grid.
    for (int column = TotalNumColumns - 1; column >= 0; --column)
        for (int row = TotalNumRows - 1; row >= 0; --row)
            for (const ItemBase* item :
                 GameDirector::getInstance()->itemsAtColumnRow(column, row)->getWholeItems()) {
                // Items that already have a node are skipped, like those for which
                // createItemSprite finds nothing to show.
                const Ui node = boardview::nodeOf(item) ? nullptr : createItemSprite(item);
                if (!node) continue;
                addSpriteToList(item->getObjUUID(), node);
                // Place and usual scale come first, because dressForStart works from them: a bear
                // is moved from the point set here, and a hole's scale overrides the usual one.
                dressForStart(node.at(boardview::cellPoint(item)).scale(getItemDisplayScale(item)), item);
                m_PieceLayer->add(node, getItemDisplayOrder(item));
                if (item->getItemType() == ItemTypeIceBox) GIItemIceBox::adjustSkinZOrder(node);
            }
}
