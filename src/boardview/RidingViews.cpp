// The items that ride on a piece: ice boxes and flies. Both are told of in every frame of a running board.

#include "board/items/Covers.h"
#include "boardview/GIItemIceBox.h"
#include "boardview/ItemShow.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kIceBoxSound = 63;
// One below a resting piece: the back of an ice box lies behind the piece while the box itself has
// its own order.
constexpr int kBackSkinZ = PiecesSprite::kZ - 1;

// The rider's node, made if need be, in the layer of its piece: a falling piece changes layers.
template <class Rider>
Node* joinPiece(const ItemBase* item) {
    // The cast to Rider below is unchecked, so callers must have made sure of the item's kind.
    Node* node = nodeOf(item);
    if (!node) node = addItemNode(item, item->getCurrentPos());
    // Without a node for the piece the rider stays in the layer it is in.
    if (const Node* piece = nodeOf(static_cast<const Rider*>(item)->getAttachPieces()))
        moveToLayer(node, piece->parent());
    node->setZ(CSceneGame::getItemDisplayOrder(item));
    return node;
}

// A fly hops from piece to piece; a big one that is hit splits into two small ones.
class GIItemFly final : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (const ItemBase* fly = hitItem(id, msg, ItemTypeFly)) flyMatch(fly);
        if (id == MsgTypeItemMove) updateDropFlyShow(static_cast<MsgItemMove*>(msg)->items);
        if (id == MsgTypeItemFlyJump) handleFlyJumpShow(static_cast<MsgItemFlyJump*>(msg)->flies);
        if (id == MsgTypeItemFlyBreakDown) handleFlyBreakDownShow(*static_cast<MsgItemFlyBreakDown*>(msg));
    }

private:
    static constexpr float kFadeTime = 0.3f;

    // The list mixes all that moved; the element type is checked before joinPiece casts the item
    // to a fly.
    static void updateDropFlyShow(const std::vector<ItemBase*>& items) {
        for (const ItemBase* item : items)
            if (item->getElementType() == EleFly)
                joinPiece<ItemFly>(item)->setPosition(item->getCurrentPos());
    }

    static void handleFlyJumpShow(const std::vector<ItemFly*>& flies) {
        for (const ItemFly* fly : flies) {
            Node* node = joinPiece<ItemFly>(fly);
            performItem(fly, "move", "breath");
            // Stops a hop that is still running, which would otherwise go on setting the position
            // together with the new one.
            node->stopAll();
            node->run(jumpTo(0.2f, fly->getCurrentPos(), 10, 1));
        }
    }

    static void handleFlyBreakDownShow(const MsgItemFlyBreakDown& msg) {
        // created may be null; then only the fly that was hit is drawn anew.
        if (msg.created) fadeInFly(msg.created);
        // Must be looked up before the fadeInFly below: that call registers a new node for the
        // same item, and nodeOf would then give the new one.
        if (Node* old = nodeOf(msg.fly)) {
            old->stopAll();
            old->setPassOpacity(true);
            // Takes as long as fadeIn in fadeInFly, 0.3 s, so the old picture and the new ones
            // cross over.
            play(old, {fadeOut(kFadeTime), removeSelf()});
        }
        fadeInFly(msg.fly); // in place of the old node, in the registry too
    }

    static void fadeInFly(const ItemFly* fly) {
        const Ui node = addItemNode(fly, fly->getCurrentPos());
        node->setPassOpacity(true);
        node.opacity(0)->run(fadeIn(kFadeTime));
    }

    static void flyMatch(const ItemBase* fly) {
        // Level 0 is the end of the fly. At any other level it stays and goes on with
        // "split_breath".
        if (fly->getItemLevel() == 0)
            dismiss(performItem(fly, "dead"), 1);
        else
            performItem(fly, "split_finish", "split_breath");
    }
};

} // namespace

// The makers stand outside the unnamed namespace but in the same source, since GIItemFly can't be
// named anywhere else.
VIEW_MAKER(GIItemFly)
VIEW_MAKER(GIItemIceBox)

Node* GIItemIceBox::skinOf(Node* box) {
    const auto found = mapItemUnit.find(box);
    return found == mapItemUnit.end() ? nullptr : found->second;
}

// At the first call the back picture is still a child of the box. It is noted in mapItemUnit and
// moved out into the layer of the box, since a child could not lie behind the piece while its box
// lies in front. Later calls no longer find the child and take it from the map. The result is
// false when the box is in no layer or has no skin.
bool GIItemIceBox::adjustSkinZOrder(Node* box) {
    if (!box || !box->parent()) return false;
    if (Node* inside = box->child("IceBox_BackSpr")) mapItemUnit[box] = inside;
    Node* skin = skinOf(box);
    if (!skin) return false;
    moveToLayer(skin, box->parent());
    skin->setZ(kBackSkinZ);
    return adjustSkinPosition(box);
}

// The skin is no child of the box any more and does not move with it, so its position has to be
// copied after each move.
bool GIItemIceBox::adjustSkinPosition(Node* box) {
    Node* skin = skinOf(box);
    if (skin) skin->setPosition(box->position());
    return skin != nullptr;
}

// skinOf has copied the pointer before erase drops the entry. The map is keyed by the box's
// address, so the entry must go before the box does, or a later node at that address would inherit
// it. A null box has no entry, because adjustSkinZOrder turns null away, and gives false.
bool GIItemIceBox::removeOtherSkin(Node* box) {
    Node* skin = skinOf(box);
    if (!skin) return false;
    mapItemUnit.erase(box);
    skin->leaveParent();
    return true;
}

void GIItemIceBox::receiveMsg(int id, MsgBase* msg) {
    if (id == MsgTypeItemMove) updateDropIceBoxShow(static_cast<MsgItemMove*>(msg)->items);
    if (const ItemBase* box = hitItem(id, msg, ItemTypeIceBox)) iceBoxMatch(box);
}

// The box gets its new position before adjustSkinZOrder runs, so the skin copies the place of this
// frame and not of the last.
void GIItemIceBox::updateDropIceBoxShow(const std::vector<ItemBase*>& items) {
    for (const ItemBase* item : items)
        if (item->getElementType() == EleIceBox)
            adjustSkinZOrder(Ui{joinPiece<ItemIceBox>(item)}.at(item->getCurrentPos()));
}

void GIItemIceBox::iceBoxMatch(const ItemBase* box) {
    Node* node = nodeOf(box);
    if (box->getItemLevel() == 0) {
        // The skin goes first, as it is found through the node, which removeNodeOf takes away.
        removeOtherSkin(node);
        removeNodeOf(box);
    } else if (Node* front = node ? node->child("IceBox_FrontSpr") : nullptr) {
        // A box that holds on only loses its front; burst and sound below come with each hit.
        front->setVisible(false);
    }
    showBurst(ObjectCache_IceBox, cellPoint(box), 16);
    playSound(kIceBoxSound);
}
