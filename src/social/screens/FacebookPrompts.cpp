// Three small popups with one Facebook button each: log in, share, like.

#include "core/Constants.h"
#include "events/coins/UserDataActivityMoment.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "social/Binding.h"
#include "social/SorbelFacebookManager.h"
#include "social/screens/FacebookButton.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

namespace {

constexpr TextStyle kText{.font = Font_TTF_FZCY};

void logIn() {
    SorbelFacebookManager::getInstance()->requestLogin();
}

// What a click does depends on the binding: with Facebook bound it opens the share dialog, with
// nothing bound it starts a login, and for a player bound elsewhere it does nothing. A login is
// not followed by the share; the popup stays open and the button has to be pressed again.
void onClickShareButton() {
    if (isBound(SocialType_Facebook))
        SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_Energy);
    else if (!isBoundElsewhere())
        logIn();
}

} // namespace

// Invites the player to log in.
class PopupLayerLoginPost : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerLoginPost",
                                      .sheet = "popup_loginpost_#0",
                                      .panel = "single/confirmbuy_bg.png",
                                      .title = "connect_btn"});
        const auto frame = textFrame(panel, {880, 420});
        const auto text =
            panel.field("fb.login.tips", kText.sized(60), {730, 300}, 45).layout("contenSprite");
        // The login is handed to closeThen instead of being called here, so that it starts once
        // the popup has gone.
        const auto button = facebookButton(panel, [this] { closeThen(logIn); }).layout("loginButton");
        makeCloseButton().named("cancelButton").layout("closeButton");
        applyLayout("PopupLayerLoginPost");
        // The box is given no layout name here and takes over the text's position instead. That
        // position comes from the layout, so this line has to follow applyLayout.
        frame.at(text->position());
        if (wasNeverBound()) addLoginAward(button);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerLoginPost)

// Offers energy for a share, and closes when any share has succeeded.
class PopupLayerShare : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerShare",
                                      .sheet = "popup_sharegetenergy_#0",
                                      .panel = "single/confirmbuy_bg.png"});
        makeTitle("title.popup.share", kText.sized(60).colored(0xFEE3CFFF).outlined(0x3B0124CC, 4))
            .layout("titlLabel");
        const bool coins = UserDataActivityMoment::getInstance()->checkConsentAgreement();
        panel.picture(coins ? "share_getenergy_sorbelcoin_icon.png" : "share_getenergy_icon.png")
            .layout("energyIcon");
        const auto button = facebookButton(panel, onClickShareButton).named("btnShare").layout("shareButton");
        const auto frame = textFrame(panel, {900, 140});
        const auto text = panel.label("des.popup.share", kText.sized(50)).layout("labelDesc");
        makeCloseButton().named("btnClose").layout("closeButton");
        applyLayout("PopupLayerShare");
        // The text is held to 840, which is 60 less than the box's 900, so a long translation
        // doesn't reach the edges. As in the popup above, the box can follow the text only after
        // applyLayout.
        frame.at(text.fit(840)->position());
        if (wasNeverBound()) addLoginAward(button);
        intoAnimate();
        // The button's click doesn't close this popup, so the closing after a share has to come
        // from this message.
        listen(this, Msg_OnSharedSuccess, [this] { layerClose(); });
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowShareGetEnergy);
        return true;
    }
};
POPUP_MAKER(PopupLayerShare)

// Points the player who has won the last level to the fan page.
class PopupLayerCompleteLevelTips : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerCompleteLevelTips",
                                      .panel = "single/confirmbuy_bg.png",
                                      .closeName = "btnClose",
                                      .closeAt{979, 1164}});
        // From field on, the chain speaks of the text, not of the picture: the text is a child of
        // the picture and is placed by shares of its size, at half the width and about a third of
        // the height.
        panel.picture("single/facebook_img_likeus.png")
            .centred()
            .field("facebook_img_likeus", {.size = 34, .color = 0x0052ACFF}, {750, 300}, 30)
            .atShare(0.5f, 0.32f);
        // The popup stays open behind the fan page. Its places are written here in numbers, so
        // there is no applyLayout to wait for.
        facebookButton(panel, PlatformInterface::gotoFacebookFanPage).named("btnContinue").at(530, 190);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerCompleteLevelTips)
