#pragma once

#include "core/Screens.h"
#include "ui/Kit.h"
#include "ui/nodes/LayerOrderCtrl.h"

// Tells how a social login or log-out goes. It lies over all popups without being one of their queue, and
// follows the login's messages by itself. While it is connecting, it can't be closed.
class SocialLoginLayer : public engine::Layer, public LayerOrderBase {
public:
    static void showSocialLoginLayer(SocialLoginState state); // there is one at most, on the running scene
    static SocialLoginState getSocialLoginState() { return s_open ? s_open->m_state : SocialLoginState_None; }

    bool init(SocialLoginState state);
    void onEnter() override;
    void onExit() override;
    void handleBackPress() override;

private:
    using Layer::init;
    void updateUI(SocialLoginState state);
    void onClickBtnConfirm();

    static inline SocialLoginLayer* s_open = nullptr;

    SocialLoginState m_state = SocialLoginState_None;
    ui::Ui<ui::Sprite> m_panel, m_picture, m_spinner;
    ui::Ui<ui::Label> m_text;
    ui::Ui<WbxButton> m_confirm;
};
