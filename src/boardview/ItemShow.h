#pragma once

// The steps that the views of matches and obstacles have in common. Each passes over an object without a
// node.

#include "boardview/BoardShow.h"

namespace boardview {

constexpr float kFrame = 1.0f / 30, kQuickFrame = 1.0f / 60; // seconds for one picture of a run

// A view that does nothing but show the hits on items of one type.
template <ItemTypeEnum type, void (*show)(ItemBase*)>
class HitView final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (ItemBase* item = hitItem(id, msg, type)) show(item);
    }
};

ui::Ui<Node> addItemNode(const ItemBase* item, Vec2 at);      // registered, in the piece layer at its order
ui::Ui<Node> addNodeFor(const BlockBase* block, Node* layer); // at its scale and order; null without a look
void removeNodeOf(const BlockBase* block, float delay = 0);
void dismiss(Node* node, float seconds); // no longer its object's node, but seen for so long

void showPictureOf(const ItemBase* item); // the one of its present level
void showLevelOrRemove(const ItemBase* item);
void removeWhenBroken(const ItemBase* item);
ui::Skeleton* performItem(const ItemBase* item, ui::Name once, ui::Name loop = {}); // null without one

// How a skeleton comes down to a level, and what it does there.
struct SkeletonStep {
    ui::Name once, loop;
};

// Turns an upright picture from where it stands towards a point, and stretches it until `reach` of its
// height spans the way.
void aimBeam(ui::Sprite* beam, Vec2 target, float reach);
Vec2 midwayBetween(const BlockBase* first, const BlockBase* second); // of their cells
ShowEffectDelay effectAt(ShowEffectDelay::Kind kind, Vec2 position); // with sound and without delay

void addChargedGlow(Node* magicStone);
bool hasChargedGlow(const Node* magicStone);

} // namespace boardview
