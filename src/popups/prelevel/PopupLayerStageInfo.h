#pragma once

#include "gamedata/ConfigRecords.h"
#include "ui/popup/PopupLayerBase.h"

class FriendsRankView;
enum TimekeepingLabelType : int;

// Stands between the player and a level: it shows what the level asks for, lets him pick boosters, and starts
// it. The caller adds it to the map or, for a replay, to the level's scene, at z 4.
class PopupLayerStageInfo : public PopupLayerBase {
public:
    static PopupLayerStageInfo* create(int level, StageTypeEnum type) {
        return ui::make<PopupLayerStageInfo>(level, type);
    }
    static PopupLayerStageInfo* getInstance() { return s_PopupLayerStageInfo; } // null while there is none
    ~PopupLayerStageInfo() override { forgetInstance(); }

    bool init(int level, StageTypeEnum type);
    void onExit() override;
    void layerClose() override;

    Vec2 getFixedPropWorldPos(int goodsType) const; // (0, 0) for a booster that isn't offered here

private:
    using PopupLayerBase::init;

    // --- PopupLayerStageInfo.cpp: the level, the friends and the events ---
    const SStageConfig* stage() const; // null: there is none
    void forgetInstance();
    void initUI();
    std::string inLook(const char* picture) const;
    void initStars();
    void initLevelTargetUI(ui::Ui<Node> area);
    bool initRanking(ui::Ui<Node> connect, ui::Ui<Node> start);
    void initBufferUI();
    void tryCollectTips();

    // --- StageInfoStart.cpp: the boosters, their tutorial, and the start ---
    bool isUsable(int goodsType) const;
    std::string pictureOf(int goodsType) const;
    void initPropsUI(ui::Ui<Node> row);
    void addStockLabel(ui::Ui<WbxButton> button);
    void onClickBtnSelectItem(WbxButton* button);
    void selectItem(WbxButton* button);
    void updatePropsNumber();
    void updateUnlimitGoodsLabel(WbxButton* button, TimekeepingLabelType from, TimekeepingLabelType to);
    void checkUnlimitGoodsNoviceGuide();
    void initNoviceGuideLayer();
    void startTutorials();
    void removeUnlimitGuide();
    void onClickStartGame();
    void enterGame();
    void makePlayedLevel() const;

    static inline PopupLayerStageInfo* s_PopupLayerStageInfo = nullptr;

    int m_level = 0;
    int m_dailyMapID = 1; // a daily level is that of the day on which the popup was opened
    StageTypeEnum m_stageType = StageType_Normal;
    bool m_isHard = false;
    FriendsRankView* m_friendsRankView = nullptr;
    std::vector<WbxButton*> m_propButtons; // from left to right; the tag is the goods type
    ui::Weak<Node> m_unlimitGuideLayer;
    int m_unlimitGuideGoods = -1;
};
