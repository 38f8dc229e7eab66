#pragma once

#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"
#include "ui/nodes/LayerOrderCtrl.h"

enum PopupLayerEnum : int;
enum SocialType : int;

// The title screen. Before the player starts, it brings up what has to be settled first: an update, the
// consent to the terms, and now and then the invitation to bind the account.
class CSceneHome : public ControlResourceLayer, public LayerOrderBase {
public:
    static engine::Scene* createScene();

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void handleBackPress() override;

private:
    void initUI();
    void makeFacebookButton();
    void makeOtherSocialButtons();
    void hearMessages();
    void show(PopupLayerEnum popup, int zOrder);

    void updateAni(float dt);
    void updateSocialBtns();
    void updateForceUpdate();
    void greet(); // when no update stands in the way
    void tryShowLicenseLayer();

    void onClickBtnStart();
    void onClickBtnFacebook();
    void confirmLogout(SocialType type);

    ui::Ui<ui::Skeleton> m_figure;
    ui::Ui<WbxButton> m_facebookButton, m_appleButton, m_wechatButton, m_socialButton;
    ui::Ui<Node> m_connectTitle, m_disconnectTitle, m_facebookBadge, m_freeLabel, m_socialBadge, m_awardTips;
};
