/*
 * Finds the node that shows a board object and changes, plays or removes it. Removal comes in two
 * forms: removeNodeOf leaves it to the scene after a delay, while dismiss takes the node off the
 * scene's list at once and lets it play out on its own timer. The rest creates nodes, places
 * effects and aims beams.
 */
#include "boardview/ItemShow.h"

#include <cmath>
#include <numbers>

using namespace ui;

namespace boardview {

namespace {

constexpr FrameRun kChargedGlow{"new_qizi_effect_magicstone_%d.png", 1, 21, kFrame};
constexpr Name kChargedGlowName = "BombEffect";

} // namespace

Ui<Node> addItemNode(const ItemBase* item, Vec2 at) {
    Node* node = CSceneGame::createItemSprite(item);
    scene().addSpriteToList(item->getObjUUID(), node);
    return scene().pieceLayer().add(node, CSceneGame::getItemDisplayOrder(item)).at(at);
}

// Unlike addItemNode this does not register the node, so that is left to the caller. A block that
// is no item gets the order and scale of a piece.
Ui<Node> addNodeFor(const BlockBase* block, Node* layer) {
    const Ui node = CSceneGame::createNodeWithElement(block);
    if (!node) return {};
    const auto* item = dynamic_cast<const ItemBase*>(block);
    layer->add(node, item ? CSceneGame::getItemDisplayOrder(item) : PiecesSprite::kZ);
    return node.scale(item ? CSceneGame::getItemDisplayScale(item) : PiecesSprite::kScale);
}

void removeNodeOf(const BlockBase* block, float delay) {
    if (Node* node = nodeOf(block)) scene().nodeRemoveWithDelay(node, delay);
}

void dismiss(Node* node, float seconds) {
    if (!node) return;
    play(node, {seconds, removeSelf()});
    scene().removeSpriteFromList(node);
}

void showPictureOf(const ItemBase* item) {
    if (auto* sprite = dynamic_cast<Sprite*>(nodeOf(item))) {
        sprite->setFrame(CSceneGame::getItemPictureName(item));
        sprite->setScale(PiecesSprite::kScale);
    }
}

void showLevelOrRemove(const ItemBase* item) {
    if (item->getItemLevel() < 1)
        removeNodeOf(item);
    else
        showPictureOf(item);
}

void removeWhenBroken(const ItemBase* item) {
    if (item->getItemLevel() < 1) removeNodeOf(item);
}

Skeleton* performItem(const ItemBase* item, Name once, Name loop) {
    auto* skeleton = dynamic_cast<Skeleton*>(nodeOf(item));
    if (skeleton) perform(skeleton, once, loop);
    return skeleton;
}

void aimBeam(Sprite* beam, Vec2 target, float reach) {
    const Vec2 way = target - beam->position();
    // Straight up is 90 degrees for atan2 and 0 here; straight right is 0 there and 90 here.
    beam->setRotation(90 - std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    // A way of 182 with a height of 100 and a reach of 0.91 gives 182 / 91 = 2.
    beam->setScaleY(std::hypot(way.x, way.y) / (beam->contentSize().height * reach));
}

Vec2 midwayBetween(const BlockBase* first, const BlockBase* second) {
    return (cellPoint(first) + cellPoint(second)) / 2;
}

ShowEffectDelay effectAt(ShowEffectDelay::Kind kind, Vec2 position) {
    return {.effectKind = kind, .playSound = true, .position = position};
}

void addChargedGlow(Node* magicStone) {
    Ui{magicStone}.add(loopingFrames(kChargedGlow)).centred().scale(1.5f).named(kChargedGlowName);
}

bool hasChargedGlow(const Node* magicStone) {
    // The named child is the only mark of the charge here.
    return magicStone->child(kChargedGlowName) != nullptr;
}

} // namespace boardview
