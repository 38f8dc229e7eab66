/*
 * Opens a login for one chosen service, after closing itself first. init() lays out the panel and
 * the buttons and starts a timer that looks at the award badges ten times a second. addButtons()
 * adds Facebook without a condition, asks the managers of Apple and WeChat whether theirs may
 * join, and only then sets the heights, which depend on how many buttons there are. A press is
 * logged, and the login request waits for the popup to close.
 */
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "social/Binding.h"
#include "social/SorbelAppleManager.h"
#include "social/SorbelWechatManager.h"
#include "social/screens/FacebookButton.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

// Invites the player to bind the account, with one button for each service that the device has.
class PopupLayerSocialLogin : public PopupLayerBase {
public:
    bool init() override;

private:
    void addButtons();
    Ui<WbxButton> addButton(Name picture, SocialType type, GA_Type_Enum event);
    void updateSocialBtns();

    std::vector<Ui<Node>> m_buttons, m_badges;
};
POPUP_MAKER(PopupLayerSocialLogin)

bool PopupLayerSocialLogin::init() {
    constexpr TextStyle kText = TextStyle{.size = 48}.shadowed(0x862B0BFF, -10);
    const auto panel = makeFrame({.name = "PopupLayerSocialLogin",
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "connect_btn",
                                  .titleAt{540, 1190},
                                  .closeName = "closeBtn",
                                  .closeAt{985, 1168}});
    textFrame(panel, {880, 270}).at(530, 860);
    panel.field("game_loginusing_friend", kText, {770, 650}, 40).named("labContent").at(530, 860);
    addButtons();
    intoAnimate();
    // The badges depend on the state of the binding, which can change while the popup is open, so
    // it is polled rather than read once.
    every(0.1f, "updateSocialBtns", [this](float) { updateSocialBtns(); });
    return true;
}

void PopupLayerSocialLogin::addButtons() {
    addButton("common_btn_fb_3.png", SocialType_Facebook, GA_FBLoginHome)
        .title("operate_result_connecting", kLoginText, kLoginTitleAt)
        .named("btnFacebook");
    if (SorbelAppleManager::getInstance()->checkValid()) {
        const bool english = UiUtils::CurLanguage == UiUtils::EN; // that picture has its own words
        const auto apple = addButton(english ? "common_btn_apple_2.png" : "common_btn_apple_3.png",
                                     SocialType_Apple, GA_AppleLoginHome);
        if (!english) apple.title("game_app_ios", {.size = 42, .color = 0x000000FF}, kLoginTitleAt);
    }
    if (SorbelWechatManager::getInstance()->checkEnable())
        addButton("common_btn_wechat.png", SocialType_Wechat, GA_WechatLoginHome)
            .title("game_app_wechat", kLoginText, kLoginTitleAt);

    // The row is picked by the number of buttons and the column by their order of adding: with two
    // buttons, row 1 puts the first at 620 and the second at 400. A further service needs a fourth
    // row here.
    constexpr float kHeights[3][3] = {{500}, {620, 400}, {640, 440, 240}}; // of one, two and three
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i].at(530, kHeights[m_buttons.size() - 1][i]);
}

Ui<WbxButton> PopupLayerSocialLogin::addButton(Name picture, SocialType type, GA_Type_Enum event) {
    const auto button = m_panel.button(picture, [this, type, event] {
        thisDay.hasLeftHome = true;
        GameAnalyticsManager::getInstance()->gaCommonEvent(event);
        // The request captures the type alone and not the popup, so it doesn't touch a member of a
        // popup that has closed by the time it runs.
        closeThen([type] { SocialProvider::of(type)->requestLogin(); });
    });
    m_buttons.push_back(button);
    m_badges.push_back(addLoginAward(button));
    return button;
}

void PopupLayerSocialLogin::updateSocialBtns() {
    if (currentIapChannel() == IapChannel::TaVik) return;
    // One condition rules the whole set: a binding to Facebook also hides the badges on the Apple
    // and WeChat buttons.
    for (const Ui<Node>& badge : m_badges)
        badge.shown(!isBound(SocialType_Facebook) && wasNeverBound());
}
