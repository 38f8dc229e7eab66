/*
 * Turns the board's match messages into what the player sees: pieces that shrink, crumble or
 * gather, sparks, and the effects of rows, columns and bombs. receiveMsg picks the handler by the
 * message's id. Ordinary pieces end in animateNoneEffectPieces, whether they come from a chain or
 * in a message of their own, while a chain that makes a special piece draws its sprites together
 * on the carrier. The handlers read match state, type and level from the pieces and change only
 * the display.
 */
#include "boardview/GIPiecesMatch.h"

#include <algorithm>

#include "board/model/Cells.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "gamedata/AppRecords.h"
#include "level/screens/scene/UIGameLayer.h"
#include "ui/resources/VoiceControl.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr FrameRun kGiftOpens{"effect_frames_giftbox_%d.png", 1, 9, 1.0f / 15};
constexpr float kGatherTime = 0.16f, kGatheredScale = 0.5333f;
constexpr int kHappyCascade = 2, kWowCascade = 5; // matches in a row

CallFunc* leaveBoard() {
    return callWithNode([](Node* node) { scene().nodeRemoveWithDelay(node, 0); });
}

// Each kind of spark has a z of its own, so that all of a kind are drawn in one go.
void piecesMatchEffect(const PiecesSprite* sprite) {
    const int colour = sprite->getPiecesType();
    // The colour serves below as an ObjectCacheEnum and as a z, so a type outside red to purple
    // has to stop here.
    if (colour < PiecesRed || colour > PiecesPurple) return;
    showBurst(ObjectCache_LittleStars, sprite->position(), 0);
    showBurst(ObjectCacheEnum(colour), sprite->position(), colour + 1);
    showBurst(ObjectCache_WhiteCircle, sprite->position(), 11);
}

void animateObstaclePiecesMatch(const Pieces* piece, const PiecesSprite* sprite) {
    const Ui crumbs = showBurst(ObjectCache_Lollipop, sprite->position(), 8);
    // The burst must not remove itself, because the sequence below does so after 1.2 s.
    crumbs->setRemoveWhenFinished(false);
    play(crumbs, {1.2, removeSelf()});
    if (!piece->isMatchStateNone()) removeNodeOf(piece); // else it has only lost a level
}

void animateWalnutPiecesMatch(const Pieces* piece, PiecesSprite* sprite) {
    showBurst(ObjectCache_Walnut, sprite->position(), 9);
    // The picture follows the level that is left after the hit; the node goes only if the walnut
    // is really being matched.
    sprite->updateDisplay(piece->getPiecesType(), piece->getPiecesEffectType(), piece->getItemLevel());
    if (piece->getMatchState() == MatchStateMatching) removeNodeOf(piece);
}

// Shrinks a matched piece into the place where the special one appears. The raised z keeps it over
// its neighbours on the way.
void gather(const Pieces* piece, Vec2 to) {
    const Ui sprite = spriteOf(piece);
    if (!sprite) return;
    play(sprite.scale(0.8f).z(33),
         {together({scaleTo(kGatherTime, kGatheredScale), moveTo(kGatherTime, to)}), leaveBoard()});
}

// A copy flies, so the special piece itself stays on the board. The flag selects both the counter
// and its place on the HUD, and the counter goes up by one on arrival.
void flyToCollection(const PiecesSprite* special, bool ofPieces) {
    const Ui copy = scene().topLayer().add(Sprite::fromFrame(special->getPiecesPictureName()), 10);
    const auto count =
        ofPieces ? &UIGameLayer::increaseActCollectPiece : &UIGameLayer::increaseActCollectLine;
    play(copy.at(special->position()).scale(kGatheredScale),
         {moveTo(0.5f, uiGameLayer->getActCollectPos(ofPieces)), [count] { (uiGameLayer->*count)(1); },
          removeSelf()});
}

// Two events collect the line pieces that the player makes. They count them by the board's statistics.
void showCollected(const PiecesSprite* special) {
    if (special->getEffectType() != EffectVertical && special->getEffectType() != EffectHorizontal) return;
    if (DataCommon.lineCountsInLevel) flyToCollection(special, false);
    if (UserDataActivityCollectPiece::getInstance()->checkCollectEnabel(false))
        flyToCollection(special, true);
}

// Fish have no flight to show; the two of a combination just leave when they take off.
template <MsgDispatchType id>
void removeFishCombination(const MsgBase* msg) {
    constexpr int kTakeOff = 2;
    const auto& fish = *static_cast<const MsgFishCombination<id>*>(msg);
    if (fish.stage != kTakeOff) return;
    removeNodeOf(fish.fish);
    removeNodeOf(fish.partner);
}

} // namespace

VIEW_MAKER(GIPiecesMatch)

void GIPiecesMatch::receiveMsg(int id, MsgBase* msg) {
    // The id alone tells the message's real type. Each case has to cast to the type that belongs
    // to its id, since nothing checks the cast.
    switch (id) {
    case MsgTypePiecesNormalMatch:
        return handleNormalMatchChain(*static_cast<MsgPiecesNormalMatch*>(msg));
    case MsgTypePiecesMatch:
        return animateNoneEffectPieces(static_cast<MsgPiecesMatch*>(msg)->pieces);
    case MsgTypeHorizontalMatch:
        return handleHorizontalMatch(*static_cast<MsgHorizontalMatch*>(msg));
    case MsgTypeVerticalMatch:
        return handleVerticalMatch(*static_cast<MsgVerticalMatch*>(msg));
    case MsgTypeBombMatch:
        return handleBombMatch(*static_cast<MsgBombMatch*>(msg));
    case MsgTypeColorMatch:
        return handleColorMatch(*static_cast<MsgColorMatch*>(msg));
    case MsgTypeColorMatchInProcess:
        return handleColorMatchInProcess(*static_cast<MsgColorMatchInProcess*>(msg));
    case MsgTypeColorMatchEnd:
        return handleColorMatchEnd(*static_cast<MsgColorMatchEnd*>(msg));
    case MsgTypeLineWithLineMatch:
        return handleLineWithLineMatch(*static_cast<MsgLineWithLineMatch*>(msg));
    case MsgTypeFishWithLineMatch:
        return removeFishCombination<MsgTypeFishWithLineMatch>(msg);
    case MsgTypeFishWithFishMatch:
        return removeFishCombination<MsgTypeFishWithFishMatch>(msg);
    case MsgTypeFishWithBombMatch:
        return removeFishCombination<MsgTypeFishWithBombMatch>(msg);
    case MsgTypeBombWithLineMatch:
        return handleBombWithLineMatch(*static_cast<MsgBombWithLineMatch*>(msg));
    case MsgTypeBombWithBombMatch:
        return handleBombWithBombMatch(*static_cast<MsgBombWithBombMatch*>(msg));
    case MsgTypeColorWithNormalEffectMatch:
        return handleColorWithNormalEffectMatch(*static_cast<MsgColorWithNormalEffectMatch*>(msg));
    case MsgTypeColorWithNormalEffectMatchInProcess:
        return handleColorWithNormalEffectMatchInProcess(
            *static_cast<MsgColorWithNormalEffectMatchInProcess*>(msg));
    case MsgTypeColorWithColorMatch:
        return handleColorWithColorMatch(*static_cast<MsgColorWithColorMatch*>(msg));
    default:
        return;
    }
}

void GIPiecesMatch::handleNormalMatchChain(const MsgPiecesNormalMatch& msg) {
    int cascade = 0;
    for (const MatchChain* chain : msg.chains) {
        for (const Pieces* piece : chain->getPiecesList())
            if (piece) scene().removeBoxSelectedWithPiecesID(piece->getObjUUID());
        // Without this flag the chain's pieces are not animated here; the selection, the voice and
        // the girl are still handled.
        if (Cof_NeedCombineProcess) handleNormalMatchShowWithCombie(*chain);
        // Several chains can match at once, and the highest count decides. 5 or more gets the wow,
        // 2 to 4 the happy face, and less gets neither.
        cascade = std::max(cascade, chain->getMatchBouns());
    }
    VoiceControl::shared()->playMatchEffectWithBouns(cascade);
    if (cascade >= kWowCascade)
        uiGameLayer->girlPlayWow();
    else if (cascade >= kHappyCascade)
        uiGameLayer->girlPlayHappy();
}

void GIPiecesMatch::handleNormalMatchShowWithCombie(const MatchChain& chain) {
    const Pieces* carrier = chain.getCombineEffectPieces();
    // Null when there is no sprite for a special piece to appear on. The carrier is dereferenced
    // only after this has been tested.
    PiecesSprite* special = spriteOf(carrier);
    for (const Pieces* piece : chain.getPiecesList()) {
        // A piece whose match state is none is not being cleared, so its sprite is left alone.
        if (!piece || piece->isMatchStateNone()) continue;
        // Only pieces that take part in the making of the special one gather on it; the rest of
        // the chain vanishes as in an ordinary match.
        if (special && piece->couldBeCombine()) {
            gather(piece, special->position());
            scene().showTileLight(piece->getColumn(), piece->getRow());
        } else {
            animateNoneEffectPieces(piece);
        }
    }
    if (!special) return;

    // Has to come before showCollected, which reads the effect from the sprite and not from the
    // piece.
    special->setLook(*carrier); // its picture follows in the flash
    scene().showCombinePiecesAnimate(special);
    scene().showTileLight(carrier->getColumn(), carrier->getRow());
    showCollected(special);
    // The sprite's position counts from its parent, so it goes through world coordinates to reach
    // those of the HUD layer.
    uiGameLayer->tryMakeLevelinProps(uiGameLayer->toLocal(special->parent()->toWorld(special->position())));
}

void GIPiecesMatch::animateNoneEffectPieces(const Pieces* piece) {
    // Comes before the test for a sprite, so that the selection box goes even when there is
    // nothing to animate.
    scene().removeBoxSelectedWithPiecesID(piece->getObjUUID());
    PiecesSprite* sprite = spriteOf(piece);
    if (!sprite) return;
    // Lollipops and walnuts have levels and can outlast a hit, so they must not reach the code
    // below, which always removes the sprite.
    if (piece->getPiecesType() == PiecesLollipop) return animateObstaclePiecesMatch(piece, sprite);
    if (piece->getPiecesType() == PiecesWalnut) return animateWalnutPiecesMatch(piece, sprite);

    piecesMatchEffect(sprite);
    if (piece->getPiecesEffectType() == EffectGift) {
        // The opening box takes the sprite's place: its nine frames run for 0.6 s while the sprite
        // leaves at once.
        showFrames(kGiftOpens, sprite->position(), 41);
        sprite->run(leaveBoard());
    } else {
        play(sprite, {scaleTo(0.192f, 0), leaveBoard()});
    }
}

void GIPiecesMatch::handleHorizontalMatch(const MsgHorizontalMatch& msg) {
    // The place comes from the message's cell and not from a sprite, so the effect does not depend
    // on the piece still having one. Columns and bombs do the same.
    auto effect = effectAt(ShowEffectDelay::Row, CSceneGame::pointForColumnRow(msg.column, msg.row));
    scene().palyHorizontalEffect(effect);
}

void GIPiecesMatch::handleVerticalMatch(const MsgVerticalMatch& msg) {
    auto effect = effectAt(ShowEffectDelay::Column, CSceneGame::pointForColumnRow(msg.column, msg.row));
    scene().palyVerticalEffect(effect);
}

void GIPiecesMatch::handleBombMatch(const MsgBombMatch& msg) {
    auto effect = effectAt(ShowEffectDelay::Bomb, CSceneGame::pointForColumnRow(msg.column, msg.row));
    scene().palyBombEffect(effect);
    // Lights up the cells that the message lists; the bomb's own cell is lit separately after
    // them.
    for (const auto [column, row] : msg.cells)
        scene().showTileLight(column, row);
    scene().showTileLight(msg.column, msg.row);
    scene().setGameLayerShake(0.4f);
}
