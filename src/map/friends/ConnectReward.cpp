#include "map/friends/ConnectReward.h"

#include "storage/DataSave.h"

using namespace ui;

Ui<Node> addConnectBadge(Ui<Node> button) {
    const auto badge = button.picture("come_login_award_bg.png").named("awardOnButton");
    badge.picture("common_jb.png").scale(0.42f).at(90, 80);
    badge.label(plain(25), {.size = 60, .color = 0xFFFEF7FF, .outline{0x7F0D01FF, 3}}).at(128, 60);
    return badge;
}

void offerConnectReward(Ui<Node> button, float hintBelow) {
    if (!button->visible() || !CDataSave::emptyStr(CDataSave::getInstance()->getPlayerInfo().social_id))
        return;
    addConnectBadge(button).at(630, 136).scale(0.8f);
    button.at(button->position() + Vec2{0, 45});
    Ui{button->parent()}
        .field("game_loginusingfacebook", {.color = 0xFEFAB3FF, .outline{0x7F0D0166, 1}}, {750, 150}, 30)
        .at(button->position() - Vec2{0, hintBelow})
        .z(button->z());
}
