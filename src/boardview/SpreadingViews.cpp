// What grows over the board: chocolate, white chocolate, marshmallow and jam.

#include "boardview/ItemShow.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kChocolateGrowsSound = 45, kJamSound = 49, kChocolateBreaksSound = 55, kLumpSound = 67,
              kNetSound = 68;
constexpr float kScale = PiecesSprite::kScale;

// ---- Chocolate

void popIn(Ui<Node> node, Call then = {}) {
    // Swings into size in 0.1 + 0.06 + 0.06 + 0.04 + 0.04 = 0.3 s. With kScale at 2/3 the peaks
    // are about 0.77, 0.6, 0.7 and 0.63 before it rests at 0.67. What is given as then runs after
    // the last step.
    play(node.scale(0),
         {scaleTo(0.1f, 1.15f * kScale), scaleTo(0.06f, 0.9f * kScale), scaleTo(0.06f, 1.05f * kScale),
          scaleTo(0.04f, 0.95f * kScale), scaleTo(0.04f, kScale), std::move(then)});
}

// It goes by what has grown, not by its source: that may be a machine, or none.
void handleChocolateSpread(int id, MsgBase* msg, ItemTypeEnum type) {
    // The id is checked before the cast, since it alone tells the type of the message.
    if (id != MsgTypeChocolateSpread) return;
    const auto& spread = *static_cast<MsgChocolateSpread*>(msg);
    // Both chocolate views pass the same message here with their own type, so only the one whose
    // kind has grown shows it, and sound and target update come once.
    if (spread.created->getItemType() != type) return;
    // 0.3 is also the length of popIn, in which the new chocolate reaches its full size.
    removeNodeOf(spread.covered, 0.3f);
    popIn(addItemNode(spread.created, cellPoint(spread.created)));
    playSound(kChocolateGrowsSound);
    uiGameLayer->updateTargetUI(MissionChocolate);
}

class GIItemChocolate final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        handleChocolateSpread(id, msg, ItemTypeChocolate);
        if (const ItemBase* item = hitItem(id, msg, ItemTypeChocolate)) chocolateMatch(item);
    }

private:
    static void chocolateMatch(const ItemBase* item) {
        showBurst(ObjectCache_Chocolate, cellPoint(item), 24);
        playSound(kChocolateBreaksSound);
        removeWhenBroken(item);
    }
};

// White chocolate also thickens where it lies.
class GIItemWhiteChoc final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        handleChocolateSpread(id, msg, ItemTypeWhiteChoc);
        if (id == MsgTypeChocolateGrow) handleChocolateGrow(static_cast<MsgChocolateGrow*>(msg)->item);
        if (const ItemBase* item = hitItem(id, msg, ItemTypeWhiteChoc)) chocolateMatch(item);
    }

private:
    // The sound comes even if the item has no node to grow on.
    static void handleChocolateGrow(const ItemBase* item) {
        playSound(kChocolateGrowsSound);
        const Node* node = nodeOf(item);
        if (!node) return;
        // The thicker picture pops in above the old one. Only at its full size does the sprite
        // below take the new frame and the topping leave, so the change of frame is covered.
        const Ui topping = scene().pieceLayer().picture("new_qizi_whitechocolate_2_2.png");
        popIn(topping.at(node->position()).z(24),
              [topping, id = item->getObjUUID(), picture = CSceneGame::getItemPictureName(item)] {
                  if (auto* sprite = dynamic_cast<Sprite*>(scene().getSpriteByID(id)))
                      sprite->setFrame(picture);
                  topping->leaveParent();
              });
    }

    static void chocolateMatch(const ItemBase* item) {
        showBurst(ObjectCache_WhiteChoc, cellPoint(item), 55);
        playSound(kChocolateBreaksSound);
        // Unlike plain chocolate it can survive a hit, and then shows the picture of its new
        // level.
        showLevelOrRemove(item);
    }
};

// ---- Marshmallow

constexpr FrameRun kLumpGrowsUp{"effect_frames_cb_mianhuatang_shengzhang1_up_%d.png", 1, 37, kQuickFrame};
constexpr FrameRun kLumpGrowsDown{"effect_frames_cb_mianhuatang_shengzhang1_down_%d.png", 1, 37, kQuickFrame};
// Serves both sideways directions: marshmallowSpread turns it by 180 degrees when the lump grows
// to the left.
constexpr FrameRun kLumpGrowsFromLeft{"effect_frames_cb_mianhuatang_shengzhang1_left_%d.png", 1, 37,
                                      kQuickFrame};
constexpr FrameRun kLumpMelts{"effect_frames_cb_mianhuatang_xiaochu_%d.png", 1, 20, kQuickFrame};
constexpr FrameRun kNetGrows{"effect_frames_cb_mianhuatang_shengzhang2_%d.png", 1, 27, kQuickFrame};

// A lump spreads under the pieces of its neighbours; a net grows over the piece on a lump.
class GIItemMarshmallow final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeMarshmallowSpread) marshmallowSpread(*static_cast<MsgMarshmallowSpread*>(msg));
        if (id == MsgTypeMarshmallowGrow) marshmallowGorw(static_cast<MsgMarshmallowGrow*>(msg)->item);
        if (const ItemBase* lump = hitItem(id, msg, ItemTypeMarshmallowLump)) marshmallowLumpMatch(lump);
        if (const ItemBase* net = hitItem(id, msg, ItemTypeMarshmallowNet)) marshmallowNetMatch(net);
    }

private:
    // The new item's node stays hidden while the frames, which are returned, play in its place.
    static Sprite* grow(const ItemBase* item, const FrameRun& run, int z) {
        // Added at once, so that the item has its node in the registry while the growth is still
        // playing.
        const Ui node = addItemNode(item, cellPoint(item)).scale(kScale).shown(false);
        const Ui growth = scene().pieceLayer().add(make<Sprite>(), z).at(node->position());
        // Looks the node up by id when the frames end, since a hit may have removed it in the
        // meantime.
        const auto reveal = [id = item->getObjUUID()] {
            if (Node* grown = scene().getSpriteByID(id)) grown->setVisible(true);
        };
        // The node is shown before the frames go, so the cell is at no moment empty.
        play(growth, {animateFrames(run), reveal, removeSelf()});
        return growth;
    }

    static void marshmallowSpread(const MsgMarshmallowSpread& msg) {
        // Cell of the new lump minus cell of its source. From row 3 to row 4 the row is 1 and the
        // lump grows up; from column 3 to column 2 the row is 0, so the sideways run is taken.
        const CoordinateInt way = msg.created->getCell() - msg.source->getCell();
        const FrameRun& run = way.row > 0 ? kLumpGrowsUp : way.row < 0 ? kLumpGrowsDown : kLumpGrowsFromLeft;
        // At 4 the growth stays under the pieces, which rest at PiecesSprite::kZ, 8; the net below
        // uses 37 and covers them.
        grow(msg.created, run, 4)->setTurn(way == DirectionLeft ? 180 : 0);
        uiGameLayer->updateTargetUI(MissionMarshmallow);
        playSound(kLumpSound);
    }

    static void marshmallowGorw(const ItemBase* net) {
        grow(net, kNetGrows, 37);
        playSound(kNetSound);
    }

    static void marshmallowLumpMatch(const ItemBase* lump) {
        playSound(kLumpSound);
        // The frames stand at the cell by themselves and don't need the node, which can go in the
        // same call.
        showFrames(kLumpMelts, cellPoint(lump), 40);
        removeNodeOf(lump);
    }

    static void marshmallowNetMatch(const ItemBase* net) {
        playSound(kNetSound);
        // Breaks by its growth frames in reverse, from 16 down to 1. A FrameRun only counts up, so
        // the format is handed to flash directly.
        scene().pieceLayer().flash(kNetGrows.format, 16, 1, kQuickFrame).at(cellPoint(net)).z(37);
        removeNodeOf(net);
    }
};

// ---- Jam

class GIItemJam final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeCreateJam) handleJamCreate(*static_cast<MsgCreateJam*>(msg));
    }

private:
    static void handleJamCreate(const MsgCreateJam& msg) {
        constexpr FrameRun kSplash{"effect_chessboard_createjam_%d.png", 1, 17, kFrame};
        // Once for the whole message, however many cells of jam it brings.
        playSound(kJamSound);
        for (const ItemBase* jam : msg.items) {
            addItemNode(jam, cellPoint(jam)).scale(kScale);
            showFrames(kSplash, cellPoint(jam), 42);
        }
    }
};

} // namespace

VIEW_MAKER(GIItemChocolate)
VIEW_MAKER(GIItemWhiteChoc)
VIEW_MAKER(GIItemMarshmallow)
VIEW_MAKER(GIItemJam)
