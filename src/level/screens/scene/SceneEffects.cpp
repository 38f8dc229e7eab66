// The effects that several board views share or that go by the frame: explosions, flashes, shake, idle hint.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>

#include "base/random.h"
#include "board/model/Cells.h"
#include "boardview/BoardShow.h"
#include "level/GameDirector.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kSoundBomb = 6, kSoundLine = 7, kSoundLineMade = 35, kSoundBombMade = 36, kSoundColourMade = 37,
              kSoundHint = 38, kSoundPropUse = 72;

constexpr FrameRun kBeam{"effect_frames_cb_clear_line_%d.png", 1, 56, 1 / 60.f, Blend::Additive};
constexpr FrameRun kBlast{"boom9_%d.png", 1, 30, 0.025f, Blend::Additive};
constexpr FrameRun kCombining{"effect_frames_cb_hecheng_%d.png", 1, 15, 1 / 30.f, Blend::Additive};
constexpr FrameRun kPropFlash{"effect_frames_cb_djdh_%d.png", 1, 50, 1 / 60.f, Blend::Additive};

void playCreationSound(int effect) {
    if (effect == EffectVertical || effect == EffectHorizontal) playSound(kSoundLineMade);
    if (effect == EffectBomb) playSound(kSoundBombMade);
    if (effect == EffectColor) playSound(kSoundColourMade);
}

// Three times out and back, 0.432 seconds each, about 1.3 in all. The moves are relative and
// cancel out, but stopping halfway leaves the sprite off its place, which is why
// clearTipSwapAnimate sets the position again.
void lean(Node* sprite, Vec2 way) {
    if (sprite) sprite->run(repeat(steps({ease(BackIn, moveBy(0.192, way)), moveBy(0.24, -way)}), 3));
}

} // namespace

// --- Explosions ---

void CSceneGame::handleDelayShowEffect(float dt) {
    // Each frame takes its time off the waiting effects, and one plays once nothing is left: a
    // delay of 0.05 at 0.016 a frame plays in the fourth frame. The play methods only mark an
    // effect as played, and erasing waits until after the loop so that the iteration stays valid.
    for (ShowEffectDelay& effect : m_EffectDelays) {
        effect.delayTime -= dt;
        if (effect.delayTime > 0) continue;
        if (effect.effectKind == ShowEffectDelay::Row) palyHorizontalEffect(effect);
        if (effect.effectKind == ShowEffectDelay::Column) palyVerticalEffect(effect);
        if (effect.effectKind == ShowEffectDelay::Bomb) palyBombEffect(effect);
    }
    std::erase_if(m_EffectDelays, [](const ShowEffectDelay& effect) { return effect.played; });
}

void CSceneGame::palyHorizontalEffect(ShowEffectDelay& effect) {
    playLineEffect(effect, -90);
}

void CSceneGame::palyVerticalEffect(ShowEffectDelay& effect) {
    playLineEffect(effect, 0);
}

// Two beams shoot out of the cell, back to back, along the whole line.
void CSceneGame::playLineEffect(ShowEffectDelay& effect, float degrees) {
    if (effect.playSound) playSound(kSoundLine);
    // A row gets the angles -90 and 90, a column 0 and 180. The anchor lies near one end of the
    // picture, so each beam reaches away from the cell instead of being centred on it.
    for (const float turn : {degrees, degrees + 180})
        showFrames(kBeam, effect.position, 54).anchor(0.5, 0.147).rotated(turn).scale(1.11);
    effect.played = true;
}

void CSceneGame::palyBombEffect(ShowEffectDelay& effect) {
    if (effect.playSound) playSound(kSoundBomb);
    showFrames(kBlast, effect.position, 56);
    showBurst(ObjectCache_BombStars, effect.position, 57);
    effect.played = true;
}

// --- Flashes ---

void CSceneGame::showCombinePiecesAnimate(PiecesSprite* sprite) {
    const Ui piece{sprite};
    // Runs after the first shrink, 0.16 seconds in, so the new picture and its sound come when the
    // piece is small. The scale goes back to 0.8 before the steps that follow.
    const auto change = [piece] {
        playCreationSound(piece->getEffectType());
        piece.scale(0.8)->updateDisplay();
    };
    piece.add(passingFrames(kCombining), -1).centred().scale(1.5);
    // The piece is raised to z 33 for the 0.448 seconds of the animation and put back to its usual
    // z by the last step. Items at 35 and above, such as the vine, still lie over it.
    play(piece.z(33).scale(0.8),
         {scaleTo(0.16, 0.5333), change, scaleTo(0.064, 0.6), scaleTo(0.112, 0.7333),
          scaleTo(0.112, PiecesSprite::kScale), [piece] { piece.z(PiecesSprite::kZ); }});
}

void CSceneGame::showTileLight(int column, int row) {
    const auto light = m_TileLayer.picture("Tile_light.png").scale(TileScaleNumber).additive().z(10);
    play(light.at(pointForColumnRow(column, row)), {1 / 6.f, fadeOut(1 / 3.f), removeSelf()});
}

void CSceneGame::showPropUseFlash(PiecesSprite* sprite) {
    showFrames(kPropFlash, sprite->position() + Vec2{0, Cof_TileHeight / 2}, 65).scale(1.666667);
    // The flash runs 50 frames at 60 a second, about 0.83 seconds, so the picture changes while it
    // is still playing.
    play(sprite, {0.5, [sprite] { sprite->updateDisplay(); }});
}

void CSceneGame::playPropUseAnimate() {
    if (!m_PropUseSprites.empty()) playSound(kSoundPropUse);
    // The list is emptied before the flashes start, so a second call neither flashes nor sounds
    // again for the same pieces.
    for (const Ptr<PiecesSprite>& sprite : std::exchange(m_PropUseSprites, {}))
        showPropUseFlash(sprite.get());
}

void CSceneGame::tryRemoveEncourageText() {
    if (Node* shout = m_TopLayer->child(kShoutName)) shout->leaveParent();
}

// --- The shake ---

void CSceneGame::setGameLayerShake(float seconds) {
    // Shakes do not add up, the longer one wins: 0.3 asked for while 0.5 is left keeps 0.5.
    m_ShakeTime = std::max(m_ShakeTime, seconds);
}

void CSceneGame::updateGameLayerShake(float dt) {
    constexpr float kReach = 7;
    if (!m_BoardLayer || !m_ShakeEnable) return;
    const auto offset = [] { return kReach * (2 * engine::Random::unit() - 1); };
    m_ShakeTime -= dt;
    // While time is left, each axis jumps anywhere from -7 to 7. At rest m_ShakeTime is 0, so
    // taking off dt makes it negative and the board returns to the origin, where the comparison
    // below spares it from being set every frame.
    const Vec2 place = m_ShakeTime < 0 ? Vec2{} : Vec2{offset(), offset()};
    m_ShakeTime = std::max(m_ShakeTime, 0.f);
    if (place != m_BoardLayer->position()) m_BoardLayer.at(place);
}

// --- The idle hint ---

// The same pair again and again, until the board changes.
void CSceneGame::showIdleHint() {
    // Ids are kept rather than pointers, and handleTipSwapAnimate looks them up anew each time, so
    // a piece that has gone meanwhile just means no hint. A board without a possible swap gives
    // none either.
    if (m_HintPieceIds[0] == kNoObject) {
        const MatchSwap* swap = GameDirector::getInstance()->randomSwapOnce();
        if (!swap) return;
        m_HintPieceIds = {swap->firstPieces.getID(), swap->secondPieces.getID()};
    }
    handleTipSwapAnimate(m_HintPieceIds[0], m_HintPieceIds[1]);
}

void CSceneGame::handleTipSwapAnimate(ObjectId idA, ObjectId idB) {
    constexpr float kShareOfWay = 0.15f;
    const Pieces* a = GameDirector::getInstance()->getPiecesWithID(idA);
    const Pieces* b = GameDirector::getInstance()->getPiecesWithID(idB);
    if (!a || !b) return;
    playSound(kSoundHint);
    // The pieces lean 15 percent of the way towards each other: 12 if their centres are 80 apart.
    const Vec2 way = (b->getCurrentPos() - a->getCurrentPos()) * kShareOfWay;
    lean(nodeOf(a), way);
    lean(nodeOf(b), -way);
}

// The idle time starts over on any call. The sprites are put right only when a hint was chosen and
// the caller does not ask for an immediate clear.
void CSceneGame::clearTipSwapAnimate(bool immediate) {
    m_IdleTime = 0;
    const auto hinted = std::exchange(m_HintPieceIds, {kNoObject, kNoObject});
    if (immediate || hinted[0] == kNoObject) return;
    for (const ObjectId id : hinted) {
        const Pieces* piece = GameDirector::getInstance()->getPiecesWithID(id);
        // The piece may have left the board since the hint, and then spriteOf gets null. It has to
        // give null back, because the body reads the piece.
        if (PiecesSprite* sprite = spriteOf(piece)) {
            sprite->stopAll();
            Ui{sprite}.at(piece->getCurrentPos()).scale(PiecesSprite::kScale);
            sprite->updateDisplay(); // a change of picture may have been among the actions
        }
    }
}
