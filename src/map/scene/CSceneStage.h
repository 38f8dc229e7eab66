#pragma once

#include <string>

#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"
#include "ui/nodes/LayerOrderCtrl.h"

class LayerDailyStage;
class LayerScrollMap;
class LayerStageMapActvityNine;

// The screen between the levels. It shows one of three maps under the overlay, and keeps what they all share:
// the touch lock, the black crossing, the loading picture and the back key. Open it with GoToMapScene.
class CSceneStage : public ControlResourceLayer, public LayerOrderBase {
public:
    static constexpr int kPopupZ = 4;

    static engine::Scene* createScene();
    static CSceneStage* getInstance() { return s_instance; } // null while the map is not on the screen

    ~CSceneStage() override;
    bool init() override;
    void onEnter() override;
    void onExit() override;
    void handleBackPress() override;

    // --- Another map, at once ---
    void showScrollMapLayer();
    void showDailyStageLayer();
    void showActivityNineLayer();
    bool showsChapterMap() const;

    // --- Another map, through black ---
    void switchEnterNormalStageLayer();
    void switchEnterDailyStageLayer();
    void switchEnterStageActNineLayer();
    void gotoFixedChapterScrollMap(int chapter);
    Node* showAnimateFullScreen(ui::Call middle, ui::Call end); // either may be empty

    // --- The touch lock. It doesn't nest: one openTouch ends it. ---
    void closeTouch();
    void openTouch();
    bool getTouchEnable() const; // false also while the loading picture shows

    void showLoadingLayer();
    void removeLoadingLayer(bool fade);

    void greet();                     // with the popups that are due, once the player is free to listen
    void openStageInfoWithMaxLevel(); // the popup of the level to play next; waiting popups are dropped
    void delayTimeExchangeCode(std::string code, float seconds);

    // --- Of the chapter map; nothing happens while it is still to be built ---
    void tryAddUnlimiteModelLayer();
    void setUnlimitLevelShow(int level, bool animate);
    void gotoUnlimitModelLayer();
    int getLastShownLevel() const;
    bool isNewestLevelAt(Vec2 point) const;
    void showChaseGirlAtLevel(int level, bool scrollTo);
    void moveChaseGirl(int from, int to);
    void removeChaseGirl();

private:
    void initUI();
    void intoAnimate();
    void showFirstMap();
    void greetOnNewDays();
    void crossTo(void (CSceneStage::*showMap)());
    void leavePresentMap();
    void dropDailyMap();
    void setSideButtonEnterActivity();
    void openNextLevel();
    void updateAwardPopup();
    void onStoryEnd(const std::string& key);

    static inline CSceneStage* s_instance = nullptr;

    LayerScrollMap* m_chapterMap = nullptr;
    LayerDailyStage* m_dailyMap = nullptr;
    LayerStageMapActvityNine* m_nineMap = nullptr;
};
