#pragma once

#include <map>
#include <vector>

#include "engine/layer.h"
#include "map/overlay/SideButton.h"
#include "ui/nodes/RefreshLanguageUI.h"

class UIGradeProgress;

// What lies over every map and doesn't scroll with it: the top bar with energy and gold, and at each edge a
// column of buttons, one for each running event or offer. It remembers nothing of the game: once a second it
// asks the state what to show. The comments below name the source file of each group.
class StageConstantUI : public engine::Layer, public RefreshLanguageUI {
public:
    static StageConstantUI* getInstance() { return s_instance; } // null without a map scene

    ~StageConstantUI() override;
    bool init() override;
    void cleanup() override;

    // --- SideColumns.cpp ---
    void updateSideButtonPosition();
    // Takes buttons off the screen by their ids, whatever their events say. Each hide needs its own cancel.
    void hideSideBtn(const std::vector<int>& ids);
    void cancleHideSideBtn(const std::vector<int>& ids);
    bool isSideButtonHide(int id) const;
    // All buttons shrink away, and come back when the last hide has had its show.
    void hideSideButtonAnimate();
    void showSideButtonAnimate();
    void hideSideButtonDirectly(); // isn't counted: they come back after the next animated hide
    // How far down the side buttons reach that would cover a level there; without any, the screen's top.
    float endOfColumnOver(float x) const;

    // --- TreasureBox.cpp, Collects.cpp: each of these five ends in one PopupLayerManager::finishBreakAct ---
    void refreshTreasureBox();
    void cookingCollect(int count);
    void jigsawCollect(int count);
    void sorbelPassCollect(bool doubled, int points);
    void sorbelCupCollect(bool doubled, int points);

    void tryUpdateUnilimitModel(); // the endless mode has new data

private:
    // --- StageConstantUI.cpp ---
    void initUI();
    void makeRateButton();
    void makePlayTimePanel();
    void hearMessages();
    void refresh();
    void updateMissionTips();
    void updateRateGuideVisiable();
    void onClickBtnCloseRate();
    void updatePlayTime();
    void showRateReward();
    void refreshLabelAfter(LabelInfo& info) override;

    // --- TopBar.cpp ---
    void makeTopBar();
    void makeEnergyPanel(ui::Ui<WbxButton> button);
    void updateEnergyNum();
    void updateGoldNum();

    // --- SideColumns.cpp ---
    void layOutColumn(const std::vector<SideButton>& column, float edge, float x);
    SideButton& sideButton(SideButtonId id);
    std::vector<WbxButton*> allButtons() const;
    void letNewestLevelThrough();

    // --- TreasureBox.cpp ---
    void makeTreasureBar();
    void showCurrentTreasureBox();
    void starMovetoTreasureBox(int grade, int stars, int count, const std::string& award);
    void treasureBoxAddStar(int grade, int stars, const std::string& award);
    void treasureBoxBtnUpgrade();

    // --- Collects.cpp ---
    void popButtonsIn();
    void collectScore(SideButtonId target, ui::Name skeleton, const std::string& animation, int count);
    void collectScore2(Node* target, Vec2 place, ui::Name skin, bool doubled, int points, ui::Call end,
                       float seconds);

    static inline StageConstantUI* s_instance = nullptr;

    ui::Ui<Node> m_parentOfBtn; // its origin is the upper left corner of the screen, below a notch
    std::vector<WbxButton*> m_topButtons;
    std::vector<SideButton> m_leftButtons, m_rightButtons; // from the top down
    std::map<int, int> m_sideButtonHideCounts;
    int m_sideButtonHideNesting = 0;

    ui::Ui<Node> m_settingTip, m_rateButton, m_goldButton;
    ui::Ui<Node> m_energyCellPanel, m_energyCountPanel, m_energyUnlimitIcon;
    std::vector<Node*> m_energyCells;
    ui::Ui<ui::Label> m_energyTimeLabel, m_energyCountLabel, m_energyCountTimeLabel, m_goldLabel;

    ui::Ui<Node> m_playTimePanel;
    ui::Ui<ui::Label> m_playTimeSpentLabel, m_playTimeLeftLabel;

    ui::Ui<Node> m_treasureStarIcon;
    ui::Ui<ui::Label> m_treasureText;
    UIGradeProgress* m_treasureBar = nullptr;
    bool m_treasureActRuns = false;
};
