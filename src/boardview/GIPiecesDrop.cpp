#include "boardview/BoardShow.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kSoundDrop = 31;
constexpr int kSlantingZ = 30; // over the pieces that it slides past

void moveToLayerAt(Node* sprite, Node* layer, int z) {
    if (sprite->z() != z) sprite->setZ(z);
    moveToLayer(sprite, layer);
}

// Squashed, stretched, and back where it was.
void bounce(Node* sprite) {
    constexpr float kRest = PiecesSprite::kScale;
    const auto rise = [](float seconds, float tiles) { return moveBy(seconds, {0, tiles * Cof_TileHeight}); };
    play(sprite, {together({scaleTo(0.044, kRest, 0.52), rise(0.044, -0.15)}),
                  together({scaleTo(0.22, kRest, 0.7333333), rise(0.088, 0.2)}),
                  together({scaleTo(0.11, kRest), rise(0.044, -0.05)})})
        ->setTag(kLandingTag);
}

} // namespace

// Shows the refill. The board moves the pieces itself, frame by frame; their sprites only follow.
class GIPiecesDrop : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypePiecesDrop) updateDropPiecesShow(static_cast<MsgPiecesDrop*>(msg)->pieces);
    }

private:
    static void updateDropPiecesShow(const std::vector<Pieces*>& pieces) {
        bool landed = false;
        for (const Pieces* piece : pieces) {
            follow(piece);
            landed |= piece->getDropState() == DropStateNone;
        }
        if (landed) playSound(kSoundDrop);
    }

    // What falls straight is clipped, so that it comes from behind the board's edge or out of a portal.
    static void follow(const Pieces* piece) {
        CSceneGame& level = scene();
        level.removeBoxSelectedWithPiecesID(piece->getObjUUID());
        Node* sprite = nodeOf(piece);
        if (!sprite) sprite = addPieceSprite(piece, level.pieceLayer());
        stopMoving(sprite);
        sprite->setPosition(piece->getCurrentPos());

        if (piece->getDropState() == DropStateNone) {
            moveToLayerAt(sprite, level.pieceLayer(), PiecesSprite::kZ);
            bounce(sprite);
        } else if (piece->getDropType() == DropTypeVertical) {
            moveToLayerAt(sprite, level.clippedLayer(), PiecesSprite::kZ);
        } else if (piece->getDropType() != DropTypeNone) {
            moveToLayerAt(sprite, level.pieceLayer(), kSlantingZ);
        }
    }
};
VIEW_MAKER(GIPiecesDrop)
