// The obstacles that lose a level with each hit and are gone with the last. A level is the one after the hit.

#include <cstdlib>

#include "board/items/LayeredBlockers.h"
#include "boardview/ItemShow.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kIceSound = 34, kStoneSound = 54, kMushroomTurnSound = 56, kMushroomsGoSound = 57,
              kIceBrickSound = 62, kBottleSound = 66, kHoneySound = 69;

// ---- Pictures

void handleIceCakeMatch(ItemBase* ice) {
    playSound(kIceSound);
    showBurst(ObjectCache_Ice, cellPoint(ice), 14);
    showLevelOrRemove(ice);
}

void handleSnowMatch(ItemBase* snow) {
    showBurst(ObjectCache_Mud, cellPoint(snow), 15);
    showLevelOrRemove(snow);
}

void handleHoneyMatch(ItemBase* honey) {
    // Twenty pictures at 60 a second: the splash is over in a third of a second.
    constexpr FrameRun kSplash{"effect_frames_cb_jelly_%d.png", 1, 20, kQuickFrame};
    playSound(kHoneySound);
    showFrames(kSplash, cellPoint(honey), 17);
    showLevelOrRemove(honey);
}

void colorStoneMatch(ItemBase* stone) {
    // The order has to follow the piece types from PiecesRed on, as the distance from it is the
    // index.
    constexpr ObjectCacheEnum kSplinters[] = {ObjectCache_StoneRed,    ObjectCache_StoneYellow,
                                              ObjectCache_StoneOrange, ObjectCache_StoneBlue,
                                              ObjectCache_StoneGreen,  ObjectCache_StonePurple};
    const int colour = static_cast<ItemColourStone*>(stone)->getMatchPiecesType() - PiecesRed;
    // A colour outside the table gives no splinters, but the sound and the removal go on. The last
    // argument gives each colour its own number from 18 to 23.
    if (colour >= 0 && colour < std::ssize(kSplinters))
        showBurst(kSplinters[colour], cellPoint(stone), 18 + colour);
    playSound(kStoneSound);
    removeWhenBroken(stone);
}

// Vines, and fences too: these have no show and only leave.
class GIItemVine final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (const ItemBase* vine = hitItem(id, msg, ItemTypeVine)) handleVineMatch(vine);
        if (const ItemBase* fence = hitItem(id, msg, ItemTypeFence)) removeWhenBroken(fence);
    }

private:
    static void handleVineMatch(const ItemBase* vine) {
        showBurst(ObjectCache_Vine, cellPoint(vine), 39);
        removeWhenBroken(vine);
    }
};

// ---- Skeletons

// Plays the step of a level from a table that begins at `lowest`, and `otherwise` for a level beside it.
template <size_t count>
Skeleton* performStep(const ItemBase* item, int level, int lowest, const SkeletonStep (&table)[count],
                      SkeletonStep otherwise) {
    // A level below the lowest wraps round to a huge index, so one comparison catches both ends.
    // With the ice brick's table, which begins at 2, level 3 takes row 1, while level 1 turns into
    // the largest size_t and gets otherwise.
    const size_t index = size_t(level - lowest);
    const auto [once, loop] = index < count ? table[index] : otherwise;
    return performItem(item, once, loop);
}

void handleHardStoneMatch(ItemBase* stone) {
    // Row n belongs to level n: a stone left at 3 plays animation4 and then animation5. Levels
    // from 5 up get animation1 from the call below.
    constexpr SkeletonStep kSteps[] = {{"animation10", ""},
                                       {"animation8", "animation9"},
                                       {"animation6", "animation7"},
                                       {"animation4", "animation5"},
                                       {"animation2", "animation3"}};
    const int level = stone->getItemLevel();
    performStep(stone, level, 0, kSteps, {"", "animation1"});
    // Splinters come with the last three levels only, twice as large with the final one.
    if (level >= 0 && level <= 2)
        showBurst(ObjectCache_HardStone2, cellPoint(stone), 27).scale(level == 0 ? 2 : 1);
    // The delay leaves the closing animation time to be seen.
    if (level == 0) removeNodeOf(stone, 1.5f);
}

void handleIceBrickMatch(ItemBase* brick) {
    // Starts at level 2, since level 1 is the step beside the table and the last hit goes through
    // dismiss.
    constexpr SkeletonStep kSteps[] = {
        {"3_2", "breath_2"}, {"4_3", "breath_3"}, {"5_4", "breath_4"}, {"6_5", "breath_5"}};
    playSound(kIceBrickSound);
    // The node stops being the item's own from this moment, though it breaks for another half
    // second; dismiss accepts the null of a brick without a skeleton.
    if (brick->getItemLevel() < 1)
        dismiss(performItem(brick, "1_0"), 0.5f);
    else
        performStep(brick, brick->getItemLevel(), 2, kSteps, {"2_1", "breath_1"});
}

// A popping piece pays out later than it is hit, so its node keeps the count of what is shown, as its name.
class GIItemPoppingSorbel final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypePoppingSorbelCollect)
            handlePoppingSorbelCollect(static_cast<MsgPoppingSorbelCollect*>(msg)->item);
    }

private:
    static void handlePoppingSorbelCollect(const ItemBase* item) {
        constexpr SkeletonStep kSteps[] = {
            {"animation_13", ""},           {"animation_11", "animation_12"}, {"animation_9", "animation_10"},
            {"animation_7", "animation_8"}, {"animation_5", "animation_6"},   {"animation_3", "animation_4"}};
        // Sounds even if the item has no node.
        scene().delayTimeHandle([] { playSound(kBottleSound); }, 0.25f);
        Node* node = nodeOf(item);
        if (!node) return;
        // The name must hold the count from the node's creation on. A name of 3 becomes 2, and row
        // 2 plays animation_9 and then animation_10, whatever level the item itself has reached.
        const int left = std::atoi(node->name().c_str()) - 1;
        node->setName(std::to_string(left));
        performStep(item, left, 0, kSteps, {"animation_2", "animation_1"});
        if (left == 0) removeNodeOf(item, 1.5f);
    }
};

// Mushrooms turn over one by one, and leave together when the last has turned.
class GIItemMushroom final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (const ItemBase* mushroom = hitItem(id, msg, ItemTypeMushroom)) handleMushroomMatch(mushroom);
        if (id == MsgTypeMushroomWholeMatch)
            handleMushroomWholeMatch(*static_cast<MsgMushroomWholeMatch*>(msg));
    }

private:
    static void handleMushroomMatch(const ItemBase* mushroom) {
        // Nothing is removed here: the turned mushroom keeps its node until the message for the
        // whole group.
        performItem(mushroom, "start", "down");
        playSound(kMushroomTurnSound);
    }

    static void handleMushroomWholeMatch(const MsgMushroomWholeMatch& msg) {
        // Each node gets 2 seconds for its closing animation, and the sound comes once for all.
        for (const ItemBase* mushroom : *msg.mushrooms)
            dismiss(performItem(mushroom, "over"), 2);
        playSound(kMushroomsGoSound);
    }
};

using GIItemIceCake = HitView<ItemTypeIceCake, handleIceCakeMatch>;
using GIItemSnow = HitView<ItemTypeSnowCake, handleSnowMatch>;
using GIItemHoney = HitView<ItemTypeHoney, handleHoneyMatch>;
using GIItemColorStone = HitView<ItemTypeColourStone, colorStoneMatch>;
using GIItemHardStone = HitView<ItemTypeHardStone, handleHardStoneMatch>;
using GIItemIceBrick = HitView<ItemTypeIceBrick, handleIceBrickMatch>;

} // namespace

// The aliases above matter to this macro: written out, the comma between HitView's two arguments
// would split it in two.
VIEW_MAKER(GIItemIceCake)
VIEW_MAKER(GIItemSnow)
VIEW_MAKER(GIItemHoney)
VIEW_MAKER(GIItemColorStone)
VIEW_MAKER(GIItemVine)
VIEW_MAKER(GIItemHardStone)
VIEW_MAKER(GIItemIceBrick)
VIEW_MAKER(GIItemPoppingSorbel)
VIEW_MAKER(GIItemMushroom)
