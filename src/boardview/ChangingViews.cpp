// The pieces that turn into something else where they lie: chameleons and gifts.

#include "boardview/GIItemIceBox.h"
#include "boardview/ItemShow.h"

using namespace boardview;
using namespace ui;

namespace {

class GIEleChameleon final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeChameleonEffect) handlePiecesChameleon(*static_cast<MsgChameleonEffect*>(msg));
    }

private:
    static void handlePiecesChameleon(const MsgChameleonEffect& msg) {
        for (const Pieces* piece : msg.pieces)
            if (PiecesSprite* sprite = spriteOf(piece)) crossFade(sprite, *piece);
    }

    static void crossFade(PiecesSprite* sprite, const Pieces& piece) {
        constexpr FrameRun kFlash{"effect_frames_cb_pass_%d.png", 1, 19, kFrame, Blend::Additive};
        constexpr float kSeconds = 0.56f;
        constexpr int kFadeTag = 101;

        const Ui old = PiecesSprite::create(sprite->getPiecesType(), sprite->getEffectType(), 1);
        sprite->parent()->add(old.scale(PiecesSprite::kScale).at(sprite->position()), sprite->z());
        play(old, {fadeOut(kSeconds), removeSelf()});

        sprite->setLook(piece);
        sprite->updateDisplay();
        sprite->setOpacity(0);
        sprite->run(fadeIn(kSeconds))->setTag(kFadeTag);
        showFrames(kFlash, sprite->position(), 10, scene().pieceLayer());
    }
};

class GIEleGiftPieces final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeGiftPiecesMatch) handleGiftPiecesMatch(*static_cast<MsgGiftPiecesMatch*>(msg));
    }

private:
    static void handleGiftPiecesMatch(const MsgGiftPiecesMatch& msg) {
        for (const BlockBase* block : *msg.blocks) {
            const Ui node = addNodeFor(block, scene().pieceLayer());
            if (!node) continue;
            scene().addSpriteToList(block->getObjUUID(), node.at(block->getCurrentPos()));
            GIItemIceBox::adjustSkinZOrder(node);
            if (const auto* piece = dynamic_cast<const Pieces*>(block); piece && piece->getBeInCombining()) {
                scene().showCombinePiecesAnimate(spriteOf(piece));
                node.z(PiecesSprite::kZ);
            }
        }
    }
};

} // namespace

VIEW_MAKER(GIEleChameleon)
VIEW_MAKER(GIEleGiftPieces)
