#pragma once

#include "events/pass/screens/LoopListSorbelPassView.h"
#include "events/pass/screens/PassLooks.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/LayerGuidance.h"

// The season pass's own screen: the track with its awards to claim, and the offer of the gold track. Each
// opening first replays the progress that the player hasn't seen; the first of a cycle lets him join.
class PopupLayerActSorbelPassMain : public PopupLayerBase {
public:
    // --- PopupLayerActSorbelPassMain.cpp: opening, buttons, claims, the guidance ---
    bool init() override;
    void intoAnimate(ui::Call then = {}) override;
    void outAnimate(ui::Call then) override { then(); }
    void layerClose() override;

    void update(float dt) override;

private:
    enum class Animation { None, Key, Box };

    void leaveFor(PopupLayerEnum next);
    void onClickBtnPurchase();
    void onClickBtnHelp();
    void onClickBtnGoldBox();
    void requestClaim(int index, bool isFree);
    void showClaimed(const StrClaimResult& result);
    void failClaim(ExceptionState why, bool wasSent);
    void showPurchased();
    void guidance();
    void guideOn();

    // --- PassMainLayout.cpp ---
    void initUI();
    void makeHeader(float bottom, float top);
    void makeKeyArea(ui::Ui<Node> keyPanel);
    void makePurchaseEntry(ui::Ui<Node> keyPanel);
    void makeItems(Size view);
    void makeItemBrand();
    void makeItemGoldBox();
    void refreshLayer();
    void setPurchased(bool purchased);
    void setKeyProgress(float value, int needed, int level);
    void setBoxProgress(float value);
    void setBoxActivate(bool on);
    static int needed(int level); // points from there to the next level, or to the next gold

    // --- PassMainReplay.cpp ---
    void beginReplay();
    void refreshData(); // starts the next step, or ends the replay
    void showStep();
    void endReplay();
    void actJoin();
    void actUpgrade(int level);
    void updateKey(float dt);
    bool fillKey(float dt, int upTo);
    void flashKey();
    void finishGoldStep();
    void updateBox(float dt);

    ui::TimePlate m_time;
    ui::Ui<LoopListSorbelPassView> m_track;
    ui::Ui<WbxButton> m_keyButton, m_purchaseButton, m_bannerButton;
    ui::Ui<Node> m_purchasedPanel, m_keyBar, m_levelBadge, m_goldBadge, m_boxPlate, m_boxBar;
    ui::Ui<ui::Label> m_keyText, m_levelText, m_goldStepText, m_boxText, m_lockedText, m_unlockedText;
    ui::Ui<ui::Skeleton> m_keyEffect, m_goldBox, m_lock;

    // The replay's cursor runs ahead of what the pass takes as shown.
    Animation m_animationMode = Animation::None;
    int m_keyLevel = 0;
    float m_keyValue = 0, m_boxValue = 0;

    bool m_isGuiding = false; // it is due after the replay, or running
    ui::Weak<LayerGuidance> m_guidanceLayer;
    bool m_showAwardsOnClose = false; // a milestone was passed
};
