// The obstacles that are charged by hits and then act on other cells: egg, magic stone, jelly cake, magic box
// and rocket shell.

#include "board/items/LayeredBlockers.h"
#include "board/items/TimedItems.h"
#include "boardview/ItemShow.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kBlastSound = 6, kLandingSound = 34, kBoxSound = 44, kLightningSound = 46, kEggCracksSound = 52,
              kEggHatchesSound = 53, kMagicBoxFiresSound = 64;

// Column first here, though a cell is often thought of as row and column; swapped, they would
// mirror the board.
Vec2 pointOf(CoordinateInt cell) {
    return CSceneGame::pointForColumnRow(cell.column, cell.row);
}

// An egg cracks until it wobbles, then sends bubbles that make specials of the pieces they land on.
class GIItemEgg final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeItemEggBrood) handleEggBroodShow(*static_cast<MsgItemEggBrood*>(msg));
        if (ItemBase* egg = hitItem(id, msg, ItemTypeEgg)) eggMatch(static_cast<ItemEgg*>(egg));
    }

private:
    // Needing to brood goes before the level. Otherwise the level counts down as the cracks grow:
    // 2 plays "1_2" and rests in "2", 1 plays "2_3" and rests in "3".
    static void eggMatch(const ItemEgg* egg) {
        playSound(kEggCracksSound);
        if (egg->getNeedBrood()) {
            // Rocks by 4 degrees to either side, 0.12 s a round, without end: only the stopAll in
            // handleEggBroodShow stops it. An egg without a skeleton gives null and is left alone.
            if (Skeleton* node = performItem(egg, "", "4"))
                node->run(forever(steps(
                    {rotateTo(0.03f, 4), rotateTo(0.03f, 0), rotateTo(0.03f, -4), rotateTo(0.03f, 0)})));
        } else if (egg->getItemLevel() == 2) {
            performItem(egg, "1_2", "2");
        } else if (egg->getItemLevel() == 1) {
            performItem(egg, "2_3", "3");
        }
    }

    static void handleEggBroodShow(const MsgItemEggBrood& msg) {
        playSound(kEggHatchesSound);
        if (auto* node = dynamic_cast<Skeleton*>(nodeOf(msg.egg))) {
            // The rocking may be stopped in mid-swing, so the rotation is set back to 0 before the
            // egg closes. stopAll also ends the sequence that calls this, which does no harm to it
            // as this is its last step.
            const auto close = [node] {
                node->stopAll();
                node->setRotation(0);
                perform(node, "4_1", "1");
            };
            play(node, {0.2, close});
        }
        // Sent at once, also when the egg has no node, because the pieces still have to change
        // their look.
        for (const Pieces* piece : msg.pieces)
            sendBubble(cellPoint(msg.egg), piece);
    }

    static void sendBubble(Vec2 from, const Pieces* piece) {
        static constexpr FrameRun kSplash{"effect_frames_cb_paopao_mingzhong_%d.png", 1, 13, kFrame,
                                          Blend::Additive};
        constexpr float kFlight = 0.8f;
        PiecesSprite* sprite = spriteOf(piece);
        // A piece without a sprite has no place to aim at and gets no bubble.
        if (!sprite) return;
        const Vec2 to = sprite->position();
        // The new look is stored now, from the piece as it is at this moment, but drawn only after
        // the flight of 0.8 s, so the piece seems to change when the bubble lands.
        sprite->setLook(*piece);
        play(sprite, {kFlight, [sprite] { sprite->updateDisplay(); }});

        const Ui bubble = showBurst(ObjectCache_EggBubbles, from, 46);
        // The emitter would otherwise remove itself when it finishes; here the steps below decide,
        // at 0.8 + 0.2 = 1 s.
        bubble->setRemoveWhenFinished(false);
        bubble->setParticlesFollow(true);
        // An arc two cells high to where the sprite is now; it does not follow a sprite that moves
        // on.
        play(bubble, {jumpTo(kFlight, to, 2 * Cof_TileHeight, 1), 0.2, removeSelf()});
        // Starts 0.08 s before the landing at 0.8 s, so the splash is already open when the piece
        // changes.
        scene().delayTimeHandle([to] { showFrames(kSplash, to, 45); }, 0.72f);
    }
};

// The frames of these three are named with the "%d." in them.
constexpr FrameRun kStoneGlow{"effect_frames_cb_cornsorbel3_2_%d.", 1, 23, kFrame, Blend::Additive};
constexpr FrameRun kLightning{"effect_frames_cb_cornsorbel3_1_%d.", 1, 10, kFrame, Blend::Additive};
constexpr FrameRun kLightningStrike{"effect_frames_cb_baozha_%d.", 1, 36, kFrame};
// The first three frames of kLightning once more, as a flicker after its full run.
constexpr FrameRun kLightningAgain{kLightning.format, 1, 3, kFrame, Blend::Additive};

// A magic stone glows once it is charged, and then sends lightning.
class GIItemMagicStone final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeMagicStoneBombStart)
            handleMagicStoneMatch(*static_cast<MsgMagicStoneBombStart*>(msg));
        if (const ItemBase* stone = hitItem(id, msg, ItemTypeMagicStone)) magicStoneMatch(stone);
    }

private:
    static void handleMagicStoneMatch(const MsgMagicStoneBombStart& msg) {
        playSound(kLightningSound);
        // The stone is looked up after the sound, which is therefore heard even if there is no
        // node to strike from.
        const Node* stone = nodeOf(msg.stone);
        if (!stone) return;
        showFrames(kStoneGlow, stone->position(), 32).rotated(stone->rotation());
        for (const CoordinateInt cell : msg.cells) {
            // The anchor lies close to one end of the picture, so the bolt starts at the stone and
            // turns about that end when aimBeam points it at the cell.
            const Ui bolt = showFrames(kLightning, stone->position(), 33).anchor(0.5f, 0.089f);
            aimBeam(bolt, pointOf(cell), 0.81f);
            // showFrames has already started a single run that ends the sprite. It is stopped in
            // favour of a longer one: frames 1 to 10, then 1 to 3, then away.
            bolt->stopAll();
            play(bolt, {animateFrames(kLightning), animateFrames(kLightningAgain), removeSelf()});
            showFrames(kLightningStrike, pointOf(cell), 34);
        }
    }

    // Level 2 and level 1 each have their own burst. At level 1 the glow doubles as a mark: once
    // it is on the node, further hits bring no second burst, sound or glow. The picture is set
    // afresh at any level.
    static void magicStoneMatch(const ItemBase* stone) {
        Node* node = nodeOf(stone);
        if (!node) return;
        if (stone->getItemLevel() == 2) {
            showBurst(ObjectCache_MagicStone3, cellPoint(stone), 31);
            playSound(kBoxSound);
        } else if (stone->getItemLevel() == 1 && !hasChargedGlow(node)) {
            showBurst(ObjectCache_MagicStone2, cellPoint(stone), 30);
            playSound(kBoxSound);
            addChargedGlow(node);
        }
        showPictureOf(stone);
    }
};

// A jelly cake is eaten slice by slice; then it swells and bursts over the whole board.
class GIItemJellyCake final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeJellyCakeBombStart) jellyCakeBomb(*static_cast<MsgJellyCakeBombStart*>(msg));
        if (ItemBase* part = hitItem(id, msg, ItemTypeJellyCake))
            jellyCakeMatch(static_cast<ItemMultiLink*>(part));
    }

private:
    // The message's item and all parts lose their nodes, and one large cake takes their place for
    // the show.
    static void jellyCakeBomb(const MsgJellyCakeBombStart& msg) {
        removeNodeOf(msg.item);
        for (const ItemMultiLink* part : *msg.parts)
            removeNodeOf(part);
        // Half a cell along x and half a cell back along y from the middle of the item's cell,
        // which is the corner where four cells meet.
        const Vec2 centre = cellPoint(msg.item) + Vec2{Cof_TileWidth / 2, -Cof_TileHeight / 2};
        const Ui cake = scene().effectLayer().skeleton("spine_cb_cornsorbel", "spine_cb_cornsorbel#0.atlas");
        perform(cake.at(centre).scale(PiecesSprite::kScale).z(36), "breath");
        // Breathes for 2.5 s, bursts, and stays another 0.5 s under the bang, 3 s in all. The
        // centre is copied into the step because this method has long returned by then.
        play(cake, {2.5, [centre] { burst(centre); }, 0.5, removeSelf()});
    }

    static void burst(Vec2 centre) {
        // 34 frames of 0.025 s last 0.85 s, so the bang outlives the cake by 0.35 s.
        constexpr FrameRun kBang{"bigbang01_%d.png", 1, 34, 0.025f, Blend::Additive};
        showFrames(kBang, centre, 37).scale(2);
        const Ui ring = scene().effectLayer().picture("single/ring_0.png").additive().at(centre).z(38);
        // The ring grows about ninefold, from 0.73 to 6.71, in less than half a second and then
        // removes itself.
        play(ring.scale(0.73f), {scaleTo(0.48f, 6.71f), removeSelf()});
        playSound(kBlastSound);
    }

    static void jellyCakeMatch(const ItemMultiLink* part) {
        constexpr FrameRun kCrumbs{"xiaochu8_%d.png", 1, 49, 0.025f};
        const Node* node = nodeOf(part);
        if (!node) return;
        // The crumbs go where the slice was; the picture without that slice comes right after, in
        // the same call.
        showFrames(kCrumbs, node->position() + placeOfSlice(part), 36);
        showPictureOf(part);
    }

    // Of the slice that was just eaten, from the middle of its cell.
    static Vec2 placeOfSlice(const ItemMultiLink* part) {
        // Looked up by corner and by the level left after the bite. The top right part at level 1
        // has -1 and 1, which puts the crumbs a quarter of a cell back along x and a quarter on
        // along y.
        constexpr struct {
            SquareCornerTypeEnum corner;
            int level;
            float x, y; // in quarters of a cell
        } kSlices[] = {{CornerTopRight, 1, -1, 1},
                       {CornerBottomRight, 1, 1, 1},
                       {CornerBottomLeft, 1, 1, 0},
                       {CornerBottomLeft, 0, 0, 1},
                       {CornerTopLeft, 0, 1, 1}};
        for (const auto& [corner, level, x, y] : kSlices)
            if (corner == part->getCornerType() && level == part->getItemLevel())
                return {x * Cof_TileWidth / 4, y * Cof_TileHeight / 4};
        // A pair that isn't in the table, such as the top right part at level 0, gets no offset:
        // the crumbs fall in the middle of the cell.
        return {};
    }
};

// A magic box opens, and throws a bomb at each of its targets.
class GIItemMagicBox final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeStrikeMatchMagicBox)
            handleMagicBoxMatchShow(*static_cast<MsgStrikeMatchMagicBox*>(msg));
        if (ItemBase* box = hitItem(id, msg, ItemTypeMagicBox))
            magicBoxMatch(static_cast<ItemMagicBox*>(box));
    }

private:
    static void handleMagicBoxMatchShow(const MsgStrikeMatchMagicBox& msg) {
        // One burst for the box, then a bomb for each target; the first member of a target is its
        // cell.
        showBurst(ObjectCache_MagicBox1, cellPoint(msg.box), 48);
        for (const MagicBoxTarget& target : msg.targets)
            throwBomb(cellPoint(msg.box), pointOf(target.first));
    }

    static void throwBomb(Vec2 from, Vec2 to) {
        constexpr float kFlight = 2.0f / 3;
        // Keeps its own copy of the target, as it runs two thirds of a second after throwBomb has
        // returned.
        const auto land = [to] {
            playSound(kLandingSound);
            showBurst(ObjectCache_MagicBoxBomb, to, 50);
        };
        const Ui bomb =
            scene().effectLayer().picture("new_qizi_magcibox_bomb.png").at(from).scale(0.3f).z(49);
        // Three actions run side by side, each 2/3 s long: a full turn, the change of size, and
        // the jump.
        bomb->run(rotateBy(kFlight, 360));
        // Largest, at 0.7, after 1/3 s, which is also the top of the arc, so the bomb seems to
        // come nearer and fall away again.
        play(bomb, {scaleTo(kFlight / 2, 0.7f), scaleTo(kFlight / 2, 0.5f)});
        // Only this sequence removes the bomb. The others are no longer than the flight, so they
        // aren't cut short; a longer one would be.
        play(bomb, {jumpTo(kFlight, to, 1.8f * Cof_TileHeight, 1), land, removeSelf()});
    }

    static void magicBoxMatch(const ItemMagicBox* box) {
        // Ready counts only together with level 1, while firing is taken at any level. A hit in
        // any other state changes nothing on the screen.
        if (box->getItemLevel() == 1 && box->getMagicBoxState() == ChargeReady) {
            performItem(box, "", "Animation_2");
            showBurst(ObjectCache_MagicBox2, cellPoint(box) + Vec2{0, 0.35f * Cof_TileHeight}, 47);
            playSound(kBoxSound);
        } else if (box->getMagicBoxState() == ChargeFiring) {
            performItem(box, "Animation_3", "Animation_1");
            playSound(kMagicBoxFiresSound);
        }
    }
};

// A rocket shell fills up, and clears its row or column.
class GIItemRocketShell final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (ItemBase* shell = hitItem(id, msg, ItemTypeRocketShell))
            handleRocketMatch(static_cast<ItemRocketShell*>(shell));
        // The message carries its shell as a more general type; the id is what makes the cast to a
        // rocket shell valid.
        if (id == MsgTypeStrikeLuanchRocketShell)
            showLaunch(static_cast<ItemRocketShell*>(static_cast<MsgStrikeLuanchRocketShell*>(msg)->shell));
    }

private:
    static void handleRocketMatch(const ItemRocketShell* shell) {
        if (shell->getItemLevel() == 2)
            performItem(shell, "animation2", "animation3");
        else if (shell->getItemLevel() == 1 && shell->getRocketShellState() == ChargeFiring)
            performItem(shell, "animation6", "animation1");
        else if (shell->getItemLevel() == 1)
            performItem(shell, "animation4", "animation5");
    }

    static void showLaunch(const ItemRocketShell* shell) {
        const bool alongRow = shell->getPlaceType() == PlaceTypeRow;
        // A shell that lies neither along a row nor along a column shows nothing at all.
        if (!alongRow && shell->getPlaceType() != PlaceTypeColumn) return;
        const Vec2 at = cellPoint(shell);
        showBurst(ObjectCache_Rocket1, at, 28);
        // Two flames, back to back. Along a column they stand at 0 and 180 degrees; for a row 90
        // is taken off, which gives -90 and 90.
        for (const float degrees : {0.0f, 180.0f})
            showBurst(ObjectCache_Rocket2, at, 29).rotated(alongRow ? degrees - 90 : degrees);
        auto line = effectAt(alongRow ? ShowEffectDelay::Row : ShowEffectDelay::Column, at);
        if (alongRow)
            scene().palyHorizontalEffect(line);
        else
            scene().palyVerticalEffect(line);
    }
};

} // namespace

// These have to stay in this source: the classes are in an unnamed namespace and can't be reached
// from another.
VIEW_MAKER(GIItemEgg)
VIEW_MAKER(GIItemMagicStone)
VIEW_MAKER(GIItemJellyCake)
VIEW_MAKER(GIItemMagicBox)
VIEW_MAKER(GIItemRocketShell)
