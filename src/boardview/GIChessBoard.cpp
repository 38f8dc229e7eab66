#include "boardview/GIChessBoard.h"

#include "boardview/GIItemIceBox.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kSoundShuffle = 22, kSoundStepToEffect = 32, kSoundPropUse = 72;

// Two motions at once would leave the piece beside its cell.
void moveAlone(Node* sprite, std::initializer_list<Step> motion) {
    stopMoving(sprite);
    play(sprite, motion)->setTag(kSwapTag);
}

void slideToItsCell(const Pieces* piece, int z, float seconds) {
    if (const Ui sprite = nodeOf(piece))
        moveAlone(sprite.z(z), {ease(Out, moveTo(seconds, piece->getCurrentPos()), 2),
                                [sprite] { sprite.z(PiecesSprite::kZ); }});
}

} // namespace

VIEW_MAKER(GIChessBoard)

void GIChessBoard::receiveMsg(int id, MsgBase* msg) {
    switch (id) {
    case MsgTypeOperateAccepted:
        return scene().clearTipSwapAnimate(false);
    case MsgTypeSwapPieces:
        return handlePiecesSwap(*static_cast<MsgSwapPieces*>(msg));
    case MsgTypePiecesSwapBeObstruct:
        return handlePiecesSwapBeObstruct(*static_cast<MsgPiecesSwapBeObstruct*>(msg));
    case MsgTypeTransmitCopyOver:
        return handleTransmitOver(*static_cast<ObjectId*>(msg->data));
    case MsgTypeStepToEffect:
        return handleStepToEffect(static_cast<Pieces*>(msg->data));
    case MsgTypeShuffle:
        return handleShuffle(*static_cast<MsgShuffle*>(msg));
    case MsgTypeRandomChangeToEffectPieces:
        return handleRandomChangeToEffectPieces(*static_cast<MsgRandomChangeToEffectPieces*>(msg));
    case MsgTypeScoreUpdate:
        return handleScoreUpdate(*static_cast<MsgScoreUpdate*>(msg));
    case MsgTypeMissionUpdate:
        uiGameLayer->checkMissionCompleteUI();
        return handleMissionComplete(*static_cast<MsgMissionUpdate*>(msg));
    case MsgTypeEncourageMatchCombo:
        return handleEncourage(static_cast<MsgEncourageMatchCombo*>(msg)->combo);
    }
}

// The piece that the player has moved passes in front.
void GIChessBoard::handlePiecesSwap(const MsgSwapPieces& swap) {
    const float seconds = swap.swapBack ? Cof_SwapBackPiecesTime : Cof_SwapPiecesTime;
    slideToItsCell(swap.first, 32, seconds);
    slideToItsCell(swap.second, 31, seconds);
    uiGameLayer->handleSwapComplete();
}

void GIChessBoard::handlePiecesSwapBeObstruct(const MsgPiecesSwapBeObstruct& refusal) {
    scene().clearTipSwapAnimate(false);
    const Ui sprite = nodeOf(refusal.pieces);
    if (!sprite) return;
    const Vec2 nudge{10.f * refusal.columnStep, 10.f * refusal.rowStep};
    moveAlone(sprite.at(refusal.pieces->getCurrentPos()).z(PiecesSprite::kZ),
              {repeat(steps({moveBy(0.08, nudge), moveBy(0.08, -nudge)}), 2)});
}

void GIChessBoard::handleTransmitOver(ObjectId copy) {
    Node* node = scene().getSpriteByID(copy);
    if (!node) return;
    GIItemIceBox::removeOtherSkin(node);
    scene().nodeRemoveWithDelay(node, 0);
}

void GIChessBoard::handleStepToEffect(const Pieces* piece) {
    PiecesSprite* sprite = spriteOf(piece);
    if (!sprite) return;
    sprite->updateDisplay(piece->getPiecesType(), piece->getPiecesEffectType(), 1);
    playSound(kSoundStepToEffect);
    showBurst(ObjectCache_LittleStars, piece->getCurrentPos(), 0);
    showBurst(ObjectCache_WhiteCircle, piece->getCurrentPos(), 11);
}

void GIChessBoard::handleShuffle(const MsgShuffle& shuffle) {
    playSound(kSoundShuffle);
    for (const Pieces* piece : shuffle.pieces) {
        const Ui sprite = spriteOf(piece);
        if (!sprite || sprite->position() == piece->getCurrentPos()) continue;
        sprite->stopAll();
        sprite->updateDisplay(); // a change of picture may have been among the actions
        moveAlone(sprite.z(42).opacity(255).scale(0.7),
                  {ease(BackInOut, moveTo(1, piece->getCurrentPos())),
                   [sprite] { sprite.z(PiecesSprite::kZ).scale(PiecesSprite::kScale); }});
    }
}

void GIChessBoard::handleRandomChangeToEffectPieces(const MsgRandomChangeToEffectPieces& change) {
    bool flashed = false;
    for (const Pieces* piece : change.pieces) {
        PiecesSprite* sprite = spriteOf(piece);
        if (!sprite) continue;
        sprite->setLook(*piece);
        if (tryFlyInFromGift(sprite)) continue;
        scene().showPropUseFlash(sprite);
        flashed = true;
    }
    if (!flashed) return;
    playSound(kSoundPropUse);
    scene().tryRemoveEncourageText();
}

// A special that the level's gift has promised flies in from there; the piece changes when it lands.
bool GIChessBoard::tryFlyInFromGift(PiecesSprite* sprite) {
    if (!uiGameLayer->checkPutinProps(sprite->getEffectType())) return false;
    uiGameLayer->recordPutinProps(sprite->getEffectType());
    const Vec2 from = uiGameLayer->getPutinPropsStartpos();
    const Vec2 to = toLocal(sprite->parent()->toWorld(sprite->position()));

    const auto carrier = Ui{this}.group().at(from).scale(0).z(100);
    const auto picture = carrier.picture(sprite->getPiecesPictureName()).scale(sprite->scale());
    const auto halo = carrier.skeleton("spine_tx_weirao");
    const auto splash = carrier.skeleton("spine_tx_toufang").shown(false);
    const auto trail = carrier.particles("home_par03.plist").at(-5, -9);
    perform(halo, "", "breath");

    const auto land = [=, piece = Ptr<PiecesSprite>(sprite)] {
        trail.shown(false);
        halo.shown(false);
        perform(splash.shown(true), "start");
        piece->updateDisplay();
    };
    carrier->run(together({scaleTo(0.4, 1), bezierTo(0.8, from + Vec2{-100, 600}, to + Vec2{100, 500}, to)}));
    play(carrier, {0.7, [picture] { picture.shown(false); }, 0.1, land, 0.5, removeSelf()});
    return true;
}
