/*
 * Turns a stored kind, effect and level into a picture, and puts a looping light on top for some
 * effects. updateDisplay does the work: it asks getPiecesPictureName for a name, sets the frame
 * from it, and then adds or removes the light. init and the updateDisplay that takes numbers store
 * and draw in one go, while setLook needs an updateDisplay after it. reset clears children and
 * transform but keeps the three numbers and the frame, so a reused sprite needs updateDisplay too.
 */
#include "boardview/PiecesSprite.h"

#include "board/model/Pieces.h"
#include "boardview/ObjectCachePool.h"
#include "ui/Kit.h"

using namespace ui;

namespace {

constexpr char kLightName[] = "effectLight";
// Twenty frames of 1/30 s, so the light repeats after two thirds of a second.
constexpr FrameRun kLight{"new_qizi_effect_light_%d.png", 1, 20, 1 / 30.f};

// EffectColor needs no case here, because getPiecesPictureName returns its picture before it asks
// for a suffix.
const char* suffixOf(int effect) {
    switch (effect) {
    case EffectVertical:
        return "_vertical";
    case EffectHorizontal:
        return "_transverse";
    case EffectBomb:
        return "_boom";
    case EffectChameleon:
        return "_bottle";
    case EffectGift:
        return "_giftbox";
    default:
        return "";
    }
}

} // namespace

PiecesSprite* PiecesSprite::create(int piecesType, int effectType, int level) {
    return make<PiecesSprite>(piecesType, effectType, level);
}

bool PiecesSprite::init(int piecesType, int effectType, int level) {
    updateDisplay(piecesType, effectType, level);
    return true;
}

void PiecesSprite::setLook(const Pieces& piece) {
    m_piecesType = piece.getPiecesType();
    m_effectType = piece.getPiecesEffectType();
    m_level = piece.getItemLevel();
}

std::string PiecesSprite::getPiecesPictureName() const {
    constexpr const char* kColours[] = {"red", "yellow", "orange", "blue", "green", "purple"};

    // Kinds with a picture of their own are tested first, so their effect does not change the
    // name. EffectColor comes before the range check and so hides the colour of its piece.
    if (m_piecesType == PiecesCollectA) return "new_qizi_collectA.png";
    if (m_piecesType == PiecesCollectB) return "new_qizi_collectB.png";
    if (m_piecesType == PiecesLollipop) return "new_qizi_bobantang.png";
    if (m_piecesType == PiecesWalnut) return filled("new_qizi_walnut_%d.png", m_level);
    if (m_piecesType == PiecesClear || m_effectType == EffectColor) return "new_qizi_clear.png";
    // Guards the array below: the colours must stay consecutive from PiecesRed to PiecesPurple, in
    // the order of kColours.
    if (m_piecesType < PiecesRed || m_piecesType > PiecesPurple) return "";
    // Blue, three after red, with EffectBomb gives "new_qizi_" + "blue" + "_boom" + ".png".
    return std::string("new_qizi_") + kColours[m_piecesType - PiecesRed] + suffixOf(m_effectType) + ".png";
}

void PiecesSprite::updateDisplay() {
    const std::string picture = getPiecesPictureName();
    setFrame(picture.empty() ? nullptr : engine::Frames::get(picture));

    // A range test, so it depends on the order of the effect values: one inserted between these
    // two would get the light as well.
    const bool shines = m_effectType >= EffectVertical && m_effectType <= EffectColor;
    // Found by name, so a second call neither stacks another light nor restarts the one that runs.
    Node* light = child(kLightName);
    if (light && !shines) light->leaveParent();
    if (!light && shines) Ui{this}.add(loopingFrames(kLight)).centred().named(kLightName);
}

void PiecesSprite::updateDisplay(int piecesType, int effectType, int level) {
    m_piecesType = piecesType;
    m_effectType = effectType;
    m_level = level;
    updateDisplay();
}

void PiecesSprite::reset() {
    // The light goes with the other children; the next updateDisplay adds it again if the effect
    // calls for it.
    removeChildren();
    Ui{this}.scale(kScale).opacity(255).rotated(0).shown(true);
}
