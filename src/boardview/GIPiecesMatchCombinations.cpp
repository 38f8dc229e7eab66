/*
 * Plays the show of the colour piece and of two specials swapped into each other. The handlers
 * that begin a show take the nodes of those pieces off the board and set effects going, which
 * sequences of actions or the scene's timers run to their end. Both kinds of colour match send out
 * their beams through showColourEffect; a message for a single piece then marks it as hit. The
 * glitter from handleColorMatchInProcess stays until handleColorMatchEnd finds it again by tag and
 * name.
 */
#include "boardview/GIPiecesMatch.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr FrameRun kColourBang{"effect_frames_cb_clear_baozha_%d.png", 1, 16, kFrame, Blend::Additive};
constexpr FrameRun kColourBeam{"effect_frames_cb_clear_light_%d.png", 1, 20, kFrame, Blend::Additive};
constexpr FrameRun kHitFlash{"effect_frames_cb_clear_mingzhong_%d.png", 1, 17, kFrame, Blend::Additive};
constexpr FrameRun kSparkle{"effect_frames_cb_clear_lizi_%d.png", 1, 15, kFrame, Blend::Additive};
constexpr FrameRun kRing{"effect_frames_cb_clear_guangquan_%d.png", 1, 13, kFrame, Blend::Additive};
constexpr FrameRun kBlast{"boom9_%d.png", 1, 30, 0.025f, Blend::Additive};

constexpr int kBlastSound = 6, kSwapSound = 20, kColourHumSound = 47, kColourBangSound = 48,
              kBombWithLineSound = 50, kColourWithColourSound = 51;
constexpr int kAimedPulse = 102; // the tag of that action

// ---- The colour piece

ActionInterval* pulse(float halfPeriod, float large, float small) {
    // One full beat takes twice halfPeriod and ends on small. It never ends by itself, so it stops
    // with its node or by its tag.
    return forever(steps({scaleTo(halfPeriod, large), scaleTo(halfPeriod, small)}));
}

void showCore(const PiecesSprite* colourPiece, float seconds) {
    const Vec2 at = colourPiece->position();
    const Ui effects = scene().effectLayer();
    const Ui core =
        effects.picture(colourPiece->getPiecesPictureName()).at(at).scale(PiecesSprite::kScale).z(59);
    core->run(pulse(kFrame, 0.7333f, PiecesSprite::kScale));
    core->run(forever(rotateBy(kFrame, 15)));
    const auto explode = [at] {
        playSound(kColourBangSound);
        showFrames(kColourBang, at, 10);
    };
    // The burst comes before removeSelf, and works from the copied position, as the board's own
    // sprite may have gone by then.
    play(core, {seconds, explode, removeSelf()});

    for (const int z : {58, 60}) {
        const Ui glow = effects.picture("effect_frames_cb_clear_baozha_0.png").additive().at(at).z(z);
        glow->run(pulse(0.1f, 1.2f, 1));
        play(glow, {seconds, removeSelf()});
    }
}

void showBeam(Vec2 from, Vec2 to, float delay) {
    // The anchor near the lower end makes the beam turn and stretch about its start; it stays
    // hidden until its turn comes.
    const Ui beam = showFrames(kColourBeam, from, 63).anchor(0.5f, 0.03f).scale(0.9f, 1).shown(false);
    aimBeam(beam, to, 0.91f);
    // Drops whatever the sprite is already running, so that only the sequence below decides when
    // it plays and goes.
    beam->stopAll();
    play(beam, {delay, show(), animateFrames(kColourBeam), removeSelf()});
}

// The piece spins, sends a beam to each aim in turn, and bursts when the board takes them.
void showColourEffect(const Pieces* colourPiece, const std::vector<ObjectId>& aims) {
    playSound(kColourHumSound);
    const PiecesSprite* sprite = spriteOf(colourPiece);
    if (!sprite) return;
    // The sprite is still read below, for the beams and the core, so it has to outlive this call.
    removeNodeOf(colourPiece, 0.01f);
    float elapsed = 0;
    for (const ObjectId id : aims) {
        if (const Node* aim = scene().getSpriteByID(id))
            showBeam(sprite->position(), aim->position(), elapsed);
        // An aim without a node gets no beam but keeps its turn, so the length depends on the
        // number of aims alone: with three, beams leave at 0, 1 and 2 waits, and the core bursts
        // after 3 waits plus the two closing ones.
        elapsed += Cof_ColorEffectMatchEachWaitTime;
    }
    showCore(sprite, elapsed + Cof_ColorEffectMatchWaitTime_1 + Cof_ColorEffectMatchWaitTime_2);
}

std::string sparkleName(ObjectId piece) {
    return "sparkle" + std::to_string(piece);
}

// ---- A bomb with a line

Ui<PiecesSprite> addGiantLinePiece(int piecesType, PiecesEffectType effect, Vec2 at) {
    return scene().effectLayer().add(PiecesSprite::create(piecesType, effect, 1), 51).at(at);
}

void showGiantRowPiece(int piecesType, Vec2 at) {
    const Ui giant = addGiantLinePiece(piecesType, EffectHorizontal, at);
    // Two sequences run side by side: the scaling ends after 0.47 s, while the fade begins at 0.4
    // s and the node goes at 0.53 s.
    play(giant.scale(PiecesSprite::kScale), {scaleTo(0.1f, 1.3333f), 5 * kFrame, scaleTo(0.2f, 1.2667f)});
    play(giant, {0.4, fadeOut(4 * kFrame), removeSelf()});
}

void showGiantColumnPiece(int piecesType, Vec2 at) {
    const Ui giant = addGiantLinePiece(piecesType, EffectVertical, at);
    play(giant.scale(1.0f / 3), {scaleTo(6 * kFrame, 1.3333f), scaleTo(8 * kFrame, 1.2667f)});
    play(giant, {8 * kFrame, fadeOut(6 * kFrame), removeSelf()});
}

// Side by side; one that lies beside the board is played there.
void queueThreeLines(ShowEffectDelay::Kind kind, Vec2 middle, Vec2 apart, float delay) {
    for (const Vec2 at : {middle - apart, middle, middle + apart})
        scene().addEffectDelayTime({.effectKind = kind, .delayTime = delay, .position = at});
}

} // namespace

void GIPiecesMatch::handleColorMatch(const MsgColorMatch& msg) {
    std::vector<ObjectId> aims;
    for (const RecordColorMatch& aim : msg.aims)
        aims.push_back(aim.piecesID);
    showColourEffect(msg.colorPieces, aims);
}

void GIPiecesMatch::handleColorMatchInProcess(const MsgColorMatchInProcess& msg) {
    showFrames(kHitFlash, msg.pieces->getCurrentPos(), 62);
    PiecesSprite* sprite = spriteOf(msg.pieces);
    if (msg.blocked || !sprite) return;
    const ObjectId id = msg.pieces->getObjUUID();
    const Ui sparkle = scene().effectLayer().add(loopingFrames(kSparkle), 61);
    scene().addRelyOnSpriteToList(sparkle.at(sprite->position()).named(sparkleName(id)), id);
    // The tag lets handleColorMatchEnd stop this pulse alone, and also shows it which pieces got
    // one.
    sprite->run(pulse(2 * kFrame, 0.7133f, PiecesSprite::kScale))->setTag(kAimedPulse);
}

// An aim may live on, as when it has just become the special of a match; it must not glitter for ever.
void GIPiecesMatch::handleColorMatchEnd(const MsgColorMatchEnd& msg) {
    for (const ObjectId id : msg.pieces) {
        const BlockBase* piece = BlockBase::withID(id);
        Node* sprite = nodeOf(piece);
        // Passes over pieces that have lost their node, that are in a match, or that never got the
        // pulse, such as blocked ones.
        if (!sprite || !piece->isMatchStateNone() || !sprite->runs(kAimedPulse)) continue;
        sprite->stop(kAimedPulse);
        // A stopped pulse leaves the scale wherever it was between its two ends.
        sprite->setScale(PiecesSprite::kScale);
        if (Node* sparkle = scene().effectLayer()->child(sparkleName(id))) {
            // Taken off the list while the pointer still holds, since leaving the parent may free
            // it.
            scene().removeRelyOnSpriteFromList(sparkle);
            sparkle->leaveParent();
        }
    }
}

void GIPiecesMatch::handleLineWithLineMatch(const MsgLineWithLineMatch& msg) {
    removeNodeOf(msg.first);
    removeNodeOf(msg.second);
    for (const auto kind : {ShowEffectDelay::Row, ShowEffectDelay::Column})
        scene().addEffectDelayTime(effectAt(kind, CSceneGame::pointForColumnRow(msg.column, msg.row)));
}

void GIPiecesMatch::handleBombWithLineMatch(const MsgBombWithLineMatch& msg) {
    const Vec2 at = cellPoint(msg.moved);
    const int piecesType = msg.moved->getPiecesType();
    const auto flash = [at] {
        showFrames(kRing, at, 52);
        showFrames(kHitFlash, at, 53).scale(2);
    };
    playSound(kBombWithLineSound);
    removeNodeOf(msg.bomb);
    removeNodeOf(msg.line);

    // The row half: giant at once, flash at frame 5, three rows at frame 8. The column half
    // repeats it from frame 25, with its flash at 31 and its columns at 34, about 1.13 s after the
    // message.
    showGiantRowPiece(piecesType, at);
    scene().delayTimeHandle(flash, 5 * kFrame);
    queueThreeLines(ShowEffectDelay::Row, at, {0, Cof_TileHeight}, 8 * kFrame);

    scene().delayTimeHandle([piecesType, at] { showGiantColumnPiece(piecesType, at); }, 25 * kFrame);
    scene().delayTimeHandle(flash, 31 * kFrame);
    queueThreeLines(ShowEffectDelay::Column, at, {Cof_TileWidth, 0}, 34 * kFrame);
}

void GIPiecesMatch::handleBombWithBombMatch(const MsgBombWithBombMatch& msg) {
    const Vec2 at = CSceneGame::pointForColumnRow(msg.column, msg.row);
    playSound(kBlastSound);
    removeNodeOf(msg.first);
    removeNodeOf(msg.second);
    showFrames(kBlast, at, 56).scale(1.5f);
    showBurst(ObjectCache_BombStars, at, 57);
    for (const auto [column, row] : msg.cells)
        scene().showTileLight(column, row);
    for (const Pieces* bomb : {msg.first, msg.second})
        scene().showTileLight(bomb->getColumn(), bomb->getRow());
    scene().setGameLayerShake(0.6f);
}

void GIPiecesMatch::handleColorWithNormalEffectMatch(const MsgColorWithNormalEffectMatch& msg) {
    std::vector<ObjectId> aims;
    for (const Pieces* aim : msg.aims)
        aims.push_back(aim->getObjUUID());
    showColourEffect(msg.colorPieces, aims);
}

void GIPiecesMatch::handleColorWithNormalEffectMatchInProcess(
    const MsgColorWithNormalEffectMatchInProcess& msg) {
    // The board has to change the piece before it sends this message, since the new look is read
    // from the piece itself.
    if (PiecesSprite* sprite = spriteOf(msg.pieces))
        sprite->updateDisplay(msg.pieces->getPiecesType(), msg.pieces->getPiecesEffectType(), 1);
    showFrames(kHitFlash, msg.pieces->getCurrentPos(), 62);
}

// The pieces that the two sweep away are told of one by one.
void GIPiecesMatch::handleColorWithColorMatch(const MsgColorWithColorMatch& msg) {
    const Vec2 meeting = midwayBetween(msg.first, msg.second);
    playSound(kColourWithColourSound);
    for (const Pieces* piece : {msg.first, msg.second})
        if (const Ui sprite = spriteOf(piece))
            play(sprite.z(33),
                 {kFrame, moveTo(0.4f, meeting), [sprite] { scene().nodeRemoveWithDelay(sprite, 0); }});
    playSound(kSwapSound);
    // The nova starts at once, while the pieces still need about 0.43 s to meet, and goes on its
    // own timer.
    const Ui nova = scene().effectLayer().skeleton("spine_cb_quanxiao").at(meeting).z(64);
    perform(nova, "breath");
    play(nova, {4.5, removeSelf()});
}
