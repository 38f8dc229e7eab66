/*
 * Decorates a button in place, and leaves it alone when it is hidden or wasNeverBound says no.
 */
#include "map/friends/ConnectReward.h"

#include "social/Binding.h"
#include "social/screens/FacebookButton.h"

using namespace ui;

void offerConnectReward(Ui<Node> button, float hintBelow) {
    if (!button->visible() || !wasNeverBound()) return;
    addLoginAward(button);
    // Raised first, since the hint is measured from the new position.
    button.at(button->position() + Vec2{0, 45});
    Ui{button->parent()}
        .field("game_loginusingfacebook", {.color = 0xFEFAB3FF, .outline{0x7F0D0166, 1}}, {750, 150}, 30)
        .at(button->position() - Vec2{0, hintBelow})
        .z(button->z());
}
