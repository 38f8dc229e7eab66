/*
 * Builds the Facebook button that the social popups share, and the award badge that a popup may
 * put on it.
 */
#include "social/screens/FacebookButton.h"

namespace ui {

Ui<WbxButton> facebookButton(const Parent& parent, Call click) {
    constexpr float kWidestTitle = 0.55f; // of the button
    const auto button = parent.button("common_btn_fb_3.png", std::move(click))
                            .title("operate_result_connecting", kLoginText, kLoginTitleAt);
    // The limit follows the button's own picture: at a width of 800 the title may take 440.
    titleOf(button).fit(kWidestTitle * button->contentSize().width);
    return button;
}

Ui<Node> addLoginAward(const Parent& button) {
    const auto badge = button.picture("come_login_award_bg.png").named("awardOnButton");
    badge.picture("common_jb.png").scale(0.42f).at(90, 80);
    badge.label(plain(25), {.size = 60, .color = 0xFFFEF7FF, .outline{0x7F0D01FF, 3}}).at(128, 60);
    return badge.at(630, 136).scale(0.8f);
}

} // namespace ui
