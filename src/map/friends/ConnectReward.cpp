#include "map/friends/ConnectReward.h"

#include "storage/DataSave.h"

using namespace ui;

void offerConnectReward(Ui<Node> button, float hintBelow) {
    if (!button->visible() || !CDataSave::emptyStr(CDataSave::getInstance()->getPlayerInfo().social_id))
        return;
    const auto badge =
        button.picture("come_login_award_bg.png").named("awardOnButton").at(630, 136).scale(0.8f);
    badge.picture("common_jb.png").at(90, 80).scale(0.42f);
    badge.label(plain("25"), {.size = 60, .color = 0xFFFEF7FF, .outline{0x7F0D01FF, 3}}).at(128, 60);

    button.at(button->position() + Vec2{0, 45});
    Ui{button->parent()}
        .field("game_loginusingfacebook", {.color = 0xFEFAB3FF, .outline{0x7F0D0166, 1}}, {750, 150}, 30)
        .at(button->position() - Vec2{0, hintBelow})
        .z(button->z());
}
