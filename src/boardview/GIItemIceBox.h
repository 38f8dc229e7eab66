#pragma once

#include "boardview/BoardShow.h"

// An ice box travels with the piece that it holds. The piece shows between the box and its back skin, so the
// skin lives outside the box's node, in the same layer, and has to be taken along with every move.
class GIItemIceBox : public GIItemBase {
public:
    // All of these take any node, and answer false or null for one without a skin.
    static Node* skinOf(Node* box);          // once it has been seated
    static bool adjustSkinZOrder(Node* box); // seats the skin: in the box's layer, at its place, under pieces
    static bool adjustSkinPosition(Node* box);
    static bool removeOtherSkin(Node* box);

    void receiveMsg(int id, MsgBase* msg) override;

private:
    static void updateDropIceBoxShow(const std::vector<ItemBase*>& items);
    static void iceBoxMatch(const ItemBase* box);
};
