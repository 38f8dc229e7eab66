/*
 * Tells minors what they may still spend or how long they may still play, with the figures taken
 * from AntiAddictionManager. The popups get their look from makeMinorsNotice, whose two buttons
 * both end in the virtual layerClose; a popup decides what closing means by overriding that one
 * method. The two notices about time also silence the back key, and can end the whole app on
 * closing.
 */
#include "social/screens/MinorsPopups.h"

#include "core/Constants.h"
#include "platform/PlatformInterface.h"
#include "social/AntiAddictionManager.h"

using namespace ui;

namespace {

const AntiAddictionManager& minors() {
    return *AntiAddictionManager::getInstance();
}

// Type 3 gets one fixed sentence, types 1 and 2 get three joined ones with their age limit, their
// maximum and what is left of it, and other types get an empty text. Amounts are in hundredths and
// shown in whole yuan: 19999 becomes "199".
std::string spendingText() {
    constexpr int kUnder18 = 1, kUnder16 = 2, kChild = 3;
    const int type = minors().getUserType();
    if (type == kChild) return translated("realname_notice_money_1");
    if (type != kUnder18 && type != kUnder16) return "";
    const auto yuan = [](int hundredths) { return std::to_string(hundredths / 100); };
    return translated("realname_notice_money_2", Name(type == kUnder18 ? "18" : "16")) +
           translated("realname_Reconfirm_11", Name(yuan(minors().getMaxAmount()))) +
           translated("realname_notice_money_4", Name(yuan(minors().getLeftAmount())));
}

} // namespace

void MinorsPopup::makeMinorsFrame(Name name) {
    makeFrame({.name = name,
               .panel = "single/frame_left_blue_1.png",
               .panelName = "bgpanel",
               .title = "realname_title",
               .titleStyle = kTitle.in(Font_TTF_FZCY),
               .titleAt{530, 1185}});
}

// Returns the text's box rather than the panel, so that a popup can add lines of its own below the
// text, as the one after login does.
Ui<Node> MinorsPopup::makeMinorsNotice(Name name, const Text& text) {
    makeMinorsFrame(name);
    makeCloseButton().at(985, 1168);
    m_panel.button("common_btn_green_1.png", [this] { layerClose(); })
        .title("realname_notice_confirm", kOnButton)
        .named("confirmBtn")
        .at(530, 200);
    const auto content = m_panel.picture("common_res_bg_16.png").at(530, 690);
    content.field(text, kText.sized(56), {760, 420}).named("labContent").at(430, 330);
    intoAnimate();
    return content;
}

POPUP_MAKER(PopupLayerAntiAddictionBeforePurchase)

bool PopupLayerAntiAddictionBeforePurchase::init() {
    // The text is already translated, hence plain; the other notices pass a key.
    makeMinorsNotice("PopupLayerAntiAddictionBeforePurchase", plain(spendingText()));
    setNeedNotificationWhenExit(false); // what waits comes after the popup that sells
    return true;
}

// A minor has logged in: so much time is left today.
class PopupLayerAntiAddictionAfterLogin : public MinorsPopup {
public:
    bool init() override {
        m_line = makeMinorsNotice("PopupLayerAntiAddictionAfterLogin", "realname_notice_time_1").group();
        // The two labels meet at the line's origin with a gap of 16: the caption ends at -8 and
        // the time begins at 8.
        m_labRemain = m_line.label("realname_notice_remain", kText).anchor(1, 0.5f).at(-8, 0);
        m_labLeftTime = m_line.label(plain(""), kHighlight).anchor(0, 0.5f).at(8, 0);
        showLeftTime();
        // Keeps the time current while the popup is open. When it runs out the line disappears but
        // the notice stays, and closing it then ends the app.
        listen(this, Msg_AntiAddiction_Hart, [this] {
            showLeftTime();
            if (minors().getLeftTime() <= 0) m_line.shown(false);
        });
        return true;
    }

    void handleBackPress() override {}

    void layerClose() override {
        // Less than one unit of time left means that play is over, so closing the notice closes
        // the app. Otherwise the message goes out once the popup has gone, the same one that the
        // registration form posts when it needs no second page.
        if (minors().getLeftTime() < 1) PlatformInterface::CloseApp();
        closeThen([] { dk::MessageCenter::getInstance()->postMessage(Msg_AntiAddiction_RegistLayerClose); });
    }

private:
    // Centres the pair although its halves differ in width. With a caption of 300, a time of 100
    // and a box of 860, overhang is -200 and the origin lands at 530; the pair then runs from 222
    // to 638, around the middle at 430. It has to be repeated with each new time, because the
    // width changes with the text.
    void showLeftTime() {
        m_labLeftTime->setString(minors().getLeftTimeStr());
        const float overhang = m_labLeftTime->contentSize().width - m_labRemain->contentSize().width;
        m_line.at((m_line->parent()->contentSize().width - overhang) / 2, 100);
    }

    Ui<Node> m_line;
    Ui<Label> m_labRemain, m_labLeftTime;
};
POPUP_MAKER(PopupLayerAntiAddictionAfterLogin)

// The day's play time is over: the only way on is out of the app.
class PopupLayerAntiAddictionTimeOut : public MinorsPopup {
public:
    bool init() override {
        const bool atHome = engine::Stage::sceneName() == "HomeScene";
        makeMinorsNotice("PopupLayerAntiAddictionTimeOut",
                         atHome ? "realname_notice_time_1" : "realname_notice_time_2");
        return true;
    }

    void handleBackPress() override {}

    // Both buttons of the notice arrive here, so either of them ends the app.
    void layerClose() override {
        PlatformInterface::CloseApp();
        closeThen({});
    }
};
POPUP_MAKER(PopupLayerAntiAddictionTimeOut)
