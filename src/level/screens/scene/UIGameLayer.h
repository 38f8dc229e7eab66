#pragma once

#include <array>
#include <map>

#include "core/messages/MessageCenter.h"
#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

struct Booster;
enum StatisticTypeEnum : int;
enum UseItemEnum : int;

// All that stands around the board during a level: the banner with score, moves and targets, the booster bar,
// the buttons for pause and skip, and the gift that a video opens. A replay builds a new one. The scene ends
// the driver, so that a HUD which dies late can't take its successor's along.
class UIGameLayer : public StatisticsLayer, public dk::MessageObserver {
public:
    static UIGameLayer* getInstance() { return s_instance; } // null while no level is shown
    ~UIGameLayer() override;

    // --- UIGameLayer.cpp: banner, buttons and messages ---
    bool init() override;
    void onEnter() override;
    void onExit() override;
    void handleMessage(std::string name, dk::MessageBase* message) override;

    void updateUIEachFrame();
    void handleMissionLimitUpdate();
    void updateScore(int score);
    void setPauseButtonEnable(bool on) { m_PauseButton->m_bEnable = on; }
    bool isPauseButtonEnable() const { return m_PauseButton->m_bEnable; }
    void setSkipBtnVisible(bool on); // on: the level is won, and its bonus begins
    void playIncreaseStepAnimate(int moves) { playIncreaseStepAnimate(VisibleRect::center(), moves); }
    void playIncreaseStepAnimate(Vec2 from, int moves);
    void handleSwapComplete();
    Rect getStepWorldPos() const; // its origin is the middle

    void girlPlaySmile() { girlPlay("smile"); }
    void girlPlayHappy() { girlPlay("happy"); }
    void girlPlayWow() { girlPlay("wow"); }
    void girlPlaySad() { girlPlay("sad"); }

    Vec2 getActCollectPos(bool ofPieces) const; // where an event's items fly to: its counter's picture
    void increaseActCollectLine(int n);
    void increaseActCollectPiece(int n);

    // --- HudTargets.cpp. A label counts what has arrived on the screen, which is behind the driver ---
    void updateTargetUI(int missionType); // back in line with the driver; 0: all
    void increaseMissionComplete(int missionType, int n);
    void checkMissionCompleteUI();
    void hideTargetUI();
    void showTargetWithAnimate();                       // play starts at its end
    Vec2 getMissionIconPosition(int missionType) const; // (0, 0) without an icon
    Rect getTargetWorldPos() const;                     // its origin is the middle

    // --- HudBoosters.cpp ---
    void updatePropsNumber();
    void udpateItemButtonsLock();
    void useItemSuccess(UseItemEnum kind); // the booster has acted: it is paid for and reported
    void hintItemBegin();
    void hintItmeEnd();
    Vec2 getFixedPropWorldPos(int id) const; // (0, 0) for a booster that the bar doesn't have

    // --- HudGift.cpp. What the gift holds ends with the level ---
    bool tryMakeLevelinProps(Vec2 from);
    void addLevelinProps(const std::string& goods);
    bool checkPutinProps(int effectType) const; // such a piece is still to fly in from the gift
    void recordPutinProps(int effectType);
    Vec2 getPutinPropsStartpos() const { return m_AdsButton->position(); }

    // --- HudTestTools.cpp: only in test builds ---
    void handleStatistic(const std::map<StatisticTypeEnum, int>& counts);

private:
    struct Target {
        ui::Ui<ui::Sprite> icon, tick;
        ui::Ui<ui::Label> label; // its tag is the progress that it shows
    };
    struct LevelinProps {
        int count = 0;
        ui::Ui<Node> overlay;
        ui::Ui<ui::Label> countLabel;
    };
    struct Prop {
        ui::Ui<WbxButton> button;
        ui::Ui<ui::Label> countLabel;
        bool locked = false;
        LevelinProps levelin;
    };
    enum class GiftState { None, Offered, Watching, Claimed };

    static constexpr ui::TextStyle kNumber{.font = Font_TTF_FZCY, .size = 90, .outline{0x7A2D24FF, 5}};

    ui::Ui<Node> self() { return this; }
    static ui::Ui<ui::Sprite> makeMovesSign(ui::Ui<Node> parent, int moves);
    Vec2 stepsPosition() const;

    void readStarScores();
    void initUI();
    void initBanner();
    void initScoreBar();
    void initButtons();
    void initActivityUI();
    void updateSteps();
    void hintStep();
    void girlPlay(ui::Name animation);
    void gamePauseCallback();

    void initTargetUI();

    void initPropsUI();
    void initProp(const Booster& booster, Vec2 place);
    void usePropsCallback(const Booster& booster);
    bool tryUseProp(const Booster& booster);
    Node* hammerHint() const;

    void initGiftButton();
    void initLevelinOverlay(Prop& prop);
    void makeLevelinPropsBox(Vec2 from);
    void onClickAdsBtn();
    void claimLevelinPropsByAds();
    void addLevelinPropsBar(Vec2 from, const Booster& booster, int count);
    void addLevelinPropsSteps(Vec2 from, int moves);
    void addLevelinPropsChessboard(const std::map<int, int>& effects);
    bool useLevelinPropsbBar(const Booster& booster);
    void refreshLevelinPropsBar();

    void initTestTools();

    static inline UIGameLayer* s_instance = nullptr;

    ui::Ui<ui::Sprite> m_ScorePanel, m_StepPanel;
    ui::Ui<ui::Label> m_ScoreLabel, m_StepsLabel, m_TimeLabel;
    ui::Ui<engine::ProgressSprite> m_ScoreTimer;
    std::array<ui::Ui<ui::Sprite>, 3> m_StarSprites;
    std::array<int, 3> m_StarScores{};
    int m_ScoreBarMax = 0;
    int m_ShownSteps = -1, m_ShownSeconds = -1;
    ui::Ui<ui::Skeleton> m_GirlSprite;
    ui::Name m_GirlState;
    ui::Ui<WbxButton> m_PauseButton;
    ui::Ui<Node> m_SkipButton;
    ui::Ui<ui::Sprite> m_ActLineCounter, m_ActPieceCounter;

    std::map<int, Target> m_Targets;      // by mission type
    ui::Ui<ui::Label> m_TargetScoreLabel; // in their place, on a level without missions

    std::map<int, Prop> m_Props; // by booster id
    bool m_PropButtonsDisabled = false;

    GiftState m_LevelinGiftState = GiftState::None;
    std::string m_LevelinGift; // what its video brings
    ui::Ui<Node> m_AdsButton;
    ui::Ui<ui::Skeleton> m_GiftBoxSkeleton;
    std::map<int, int> m_PutinProps; // effect type to the number of pieces
};
