/*
 * Moves nodes between parents without a visible jump, and keeps touches from what lies below.
 */
#include "engine/input.h"
#include "engine/stage.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/SorbelMatchDirector.h"
#include "ui/nodes/SwallowTouchLayer.h"

using namespace engine;

void SorbelMatchCommon::switchNodeParent(Node* node, Node* newParent) {
    // The place is kept in world space; without a parent the node's own position is taken for it.
    const Vec2 place = node->parent() ? node->parent()->toWorld(node->position()) : node->position();
    // Holds the node while it has no parent.
    const Ptr<Node> held(node);
    node->leaveParent(false);
    newParent->add(node);
    // Some parents put what they are given into a content node.
    if (node->parent()) node->setPosition(node->parent()->toLocal(place));
}

TouchListener* SorbelMatchCommon::addTouchSwallow(Node* layer) {
    return listenForTouches(layer, true, [](Touch*, Event*) { return true; });
}

void SorbelMatchDirector::setGameTouchEnable(bool enable) {
    constexpr char kTouchBlock[] = "swallowTouchLayer";
    Scene* scene = Stage::scene();
    if (!scene) return;
    // Found by name, so blocking twice adds one layer only, and enabling twice does nothing.
    Node* block = scene->child(kTouchBlock);
    if (enable && block) block->leaveParent();
    if (!enable && !block) scene->add(SwallowTouchLayer::create(Size{}), 9999, kTouchBlock);
}
