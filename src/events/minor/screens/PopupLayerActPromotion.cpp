/*
 * Shows a notice whose button opens the fan page, and puts a badge on that button for players
 * without a linked social account. The whole popup is described in one call; just the badge is
 * added afterwards, depending on the stored player info.
 */
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// Invites the player to the game's fan page. It grants nothing.
class PopupLayerActPromotion : public PopupLayerBase {
public:
    bool init() override;
};
POPUP_MAKER(PopupLayerActPromotion)

bool PopupLayerActPromotion::init() {
    const auto panel = makeNotice({
        .frame{.name = "PopupLayerActPromotion",
               .sheet = "popup_promotion_#0",
               .panel = "single/confirmbuy_bg.png",
               .title = "operate_result_connecting",
               .titleAt{530, 1190},
               .closeName = "btnClose",
               .closeAt{979, 1164}},
        .picture{.picture = "promotion_content.png", .at{530, 790}},
        .text{.text = "facebook_fb_text", .style = kBody.sized(45), .box{750, 300}, .at{530, 420}},
        .button{.picture = "common_btn_fb_3.png",
                .title = "operate_result_connecting",
                .titleAt{350, 80},
                .name = "btnAccept",
                .click = PlatformInterface::gotoFacebookFanPage,
                .at{530, 190}},
    });
    // Both an empty id and "0" count as not linked.
    if (const std::string& account = CDataSave::getInstance()->getPlayerInfo().social_id;
        account.empty() || account == "0") {
        // The button is looked up by the name given to it above, so the two names have to match.
        // The badge is its child and is placed by shares of the button's size: (1, 0.9) is near
        // the upper right corner.
        const auto badge = Ui{panel->child("btnAccept")}.picture("promotion_gold_bg.png");
        badge.named("awardOnButton").atShare(1, 0.9f);
        badge.picture("common_jb.png").scale(0.35f).atShare(0.26f, 0.52f);
        badge.label(plain(25), {.size = 60, .outline{0x415E07FF, 4}}).atShare(0.68f, 0.54f);
    }
    intoAnimate();
    return true;
}
