/*
 * Shows the state of a social login as a picture, a text and either a spinner or a confirm button.
 * A request either changes the open layer or puts a new one on the scene; s_open, set from onEnter
 * to onExit, decides which. Messages heard by the layer end in the same updateUI as direct
 * requests, so m_state, controls and text change together.
 */
#include "social/screens/SocialLoginLayer.h"

#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/popup/PanelDrop.h"

using namespace ui;

namespace {

constexpr int kZ = 10000;

struct Look {
    const char *picture, *text;
};

// Choosing the look has a side effect: for Success it uses up DataCommon.fbAward. With fbAward at
// 1 the first call returns the gift text and sets it to 0, so a second call returns the plain
// success text.
Look lookOf(SocialLoginState state) {
    switch (state) {
    case SocialLoginState_Success: { // the gift of a first login is mentioned once
        const bool gift = DataCommon.fbAward >= 1;
        if (gift) DataCommon.fbAward = 0;
        return {"operate_result_success.png",
                gift ? "operate_result_facebook_success" : "operate_result_success"};
    }
    case SocialLoginState_ConnectionLost:
        return {"operate_result_losc.png", "operate_result_losc"};
    case SocialLoginState_Disconnected:
        return {"operate_result_disconnect.png", "operate_result_disconnect"};
    default:
        return {"operate_result_connecting.png", "free_LOADING"};
    }
}

} // namespace

void SocialLoginLayer::showSocialLoginLayer(SocialLoginState state) {
    if (s_open) {
        // A repeated state is dropped, because drawing Success again would replace the gift text
        // with the plain one.
        if (state != s_open->m_state) s_open->updateUI(state);
    } else if (Node* scene = engine::Stage::scene()) {
        scene->add(make<SocialLoginLayer>(state), kZ);
    }
}

bool SocialLoginLayer::init(SocialLoginState state) {
    if (!Layer::init()) return false;
    const auto self = Ui{this}.named("SocialLoginLayer");
    SorbelMatchCommon::addTouchSwallow(this);
    self.shade(150);
    m_panel = self.picture("single/ice_pink_cream_bg.png").named("level_information_box").layout("panel");
    m_picture = m_panel.picture("operate_result_connecting.png").layout("contentSpr");
    constexpr TextStyle kText{.size = 42, .color = 0xFEFFFFFF, .shadow{0x6925059A, -5}};
    m_text = m_picture.field("operate_result_connecting", kText, {840, 450}, 32).layout("labContent");
    m_spinner = m_panel.picture("operate_result_connectingicon.png").layout("connectingSpr");
    m_spinner->run(forever(rotateBy(2, -360)));
    m_confirm = m_panel.button("common_btn_green_2.png", [this] { onClickBtnConfirm(); })
                    .title("currency_ok", kButtonText, {185, 116})
                    .layout("confirmBtn");
    applyLayout(this, "SocialLoginLayer");

    for (const char* message : {Msg_LoginFacebookSuccess, Msg_LoginAppleSuccess})
        listen(this, message, [this] { updateUI(SocialLoginState_Success); });
    for (const char* message : {Msg_LoginFacebookFailed, Msg_NextWorkDisable})
        listen(this, message, [this] { updateUI(SocialLoginState_ConnectionLost); });
    // Comes after the nodes are built, since updateUI writes to the picture, text, spinner and
    // button.
    updateUI(state);
    dropPanelIn(this, m_panel);
    return true;
}

void SocialLoginLayer::onEnter() {
    s_open = this;
    // onExit takes this one back; the two must stay paired or the count is off once the layer has
    // gone.
    ++DataCommon.modalLayers;
    Layer::onEnter();
    LayerOrderCtrl::getInstance()->push(this);
}

void SocialLoginLayer::onExit() {
    s_open = nullptr;
    --DataCommon.modalLayers;
    Layer::onExit();
    LayerOrderCtrl::getInstance()->remove(this);
}

void SocialLoginLayer::updateUI(SocialLoginState state) {
    m_state = state;
    m_confirm.shown(state != SocialLoginState_Connecting);
    m_spinner.shown(state == SocialLoginState_Connecting);
    const Look look = lookOf(state);
    setPicture(m_picture, look.picture);
    m_text->setString(translated(look.text));
}

void SocialLoginLayer::handleBackPress() {
    // The back key needs its own check of the state, as hiding the button doesn't stop it.
    if (m_state != SocialLoginState_Connecting && !touchesLocked(this)) onClickBtnConfirm();
}

void SocialLoginLayer::onClickBtnConfirm() {
    liftPanelOut(this, m_panel);
}
