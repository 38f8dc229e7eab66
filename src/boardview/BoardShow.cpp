#include "boardview/BoardShow.h"

using namespace ui;

namespace boardview {

namespace {

Ui<Node> orEffectLayer(Node* layer) {
    return layer ? layer : scene().effectLayer().get();
}

} // namespace

ItemBase* hitItem(int id, MsgBase* msg, ItemTypeEnum type) {
    if (id != MsgTypeItemMatch) return nullptr;
    ItemBase* item = static_cast<MsgItemMatch*>(msg)->item;
    return item && item->getItemType() == type ? item : nullptr;
}

Node* nodeOf(const BlockBase* block) {
    return block ? scene().getSpriteByID(block->getObjUUID()) : nullptr;
}

PiecesSprite* spriteOf(const Pieces* piece) {
    return dynamic_cast<PiecesSprite*>(nodeOf(piece));
}

Vec2 cellPoint(const BlockBase* block) {
    return CSceneGame::pointForColumnRow(block->getColumn(), block->getRow());
}

PiecesSprite* addPieceSprite(const Pieces* piece, Node* layer) {
    PiecesSprite* sprite = ObjectCachePool::getInstance()->getPiecesSpriteObject(
        piece->getPiecesType(), piece->getPiecesEffectType(), piece->getItemLevel());
    scene().addSpriteToList(piece->getObjUUID(), sprite);
    return Ui{layer}.add(sprite, PiecesSprite::kZ).at(piece->getCurrentPos());
}

void stopMoving(Node* sprite) {
    sprite->stop(kSwapTag);
    if (!sprite->runs(kLandingTag)) return;
    sprite->stop(kLandingTag);
    sprite->setScale(PiecesSprite::kScale);
}

void moveToLayer(Node* node, Node* layer) {
    if (node->parent() == layer) return;
    const Ptr<Node> held(node);
    node->leaveParent(false);
    layer->add(node, node->z());
}

Ui<Emitter> showBurst(ObjectCacheEnum kind, Vec2 at, int z, Node* layer) {
    const Ui emitter = ObjectCachePool::getInstance()->getParticleObject(kind);
    emitter->setRemoveWhenFinished(true);
    return orEffectLayer(layer).add(emitter.at(at).get(), z);
}

Ui<Sprite> showFrames(const FrameRun& run, Vec2 at, int z, Node* layer) {
    return orEffectLayer(layer).add(passingFrames(run), z).at(at);
}

} // namespace boardview
