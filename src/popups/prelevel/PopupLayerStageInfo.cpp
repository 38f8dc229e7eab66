#include "popups/prelevel/PopupLayerStageInfo.h"

#include <algorithm>

#include "app/Navigation.h"
#include "board/config/MissionTypes.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/Switches.h"
#include "level/GameDirector.h"
#include "map/friends/ConnectReward.h"
#include "map/friends/FriendsRankView.h"
#include "platform/PlatformInterface.h"
#include "popups/prelevel/LevelEntry.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "ui/nodes/UiTipsBanner.h"

using namespace ui;

namespace {

constexpr TextStyle kOnPlum = TextStyle{}.outlined(0x4A1470FF, 5);
constexpr TextStyle kOnSand = TextStyle{}.outlined(0x7A3A18FF, 6);
constexpr int kClearAll = 999; // as the count of a level's only mission

bool isHard(int level, StageTypeEnum type) {
    if (type == StageType_Unlimit)
        return UserDataActivityUnlimitModel::getInstance()->getDifficulty(level) != 0;
    if (type != StageType_Normal) return false;
    const SStageConfig* stage = CDataGame::getInstance()->getStageConfig(level, type);
    return stage && stage->difficult == 1;
}

int starsOf(int level, StageTypeEnum type) {
    if (type == StageType_Normal) return CDataSave::getInstance()->getStageStar(level);
    if (type == StageType_Daily) return CDataSave::getInstance()->getDailyStar(level);
    if (type == StageType_ActivityNine) return UserDataActivityNine::getInstance()->getStarWithLevel(level);
    return 0;
}

const char* layoutOf(StageTypeEnum type) {
    if (isOnMainRoad(type)) return "levelinfo";
    return type == StageType_Daily || type == StageType_ActivityNine ? "levelinfo_norank_withstar" : "";
}

// How much jam there is to spread depends on the board.
std::map<int, int> missionsOf(const SStageConfig& stage) {
    std::map<int, int> missions = stage.missions, ofBoard;
    if (!missions.contains(MissionJam)) return missions;
    GameDirector::getInstance()->loadMissionWithData(stage.levelData, ofBoard);
    if (ofBoard.contains(MissionJam)) missions[MissionJam] = ofBoard[MissionJam];
    return missions;
}

void showClearAll(Ui<Node> area, int mission) {
    if (mission != MissionChocolate && mission != MissionMarshmallow) return;
    area.picture(SorbelMatchCommon::getMissionIconFileName(mission, 0)).at(101, 301);
    area.label(mission == MissionChocolate ? "target.1" : "target.2",
               kOnSand.sized(46).outlined(0x7A3A18FF, 4))
        .at(468, 301)
        ->setMaxLineWidth(590);
}

void onClickBtnFacebook() {
    G_LoginNotShare = true;
    SorbelFacebookManager::getInstance()->requestLogin();
}

} // namespace

bool PopupLayerStageInfo::init(int level, StageTypeEnum type) {
    s_PopupLayerStageInfo = this;
    m_level = level;
    m_stageType = type;
    m_dailyMapID = type == StageType_Daily && !isLevelSceneRunning()
                       ? CDataSave::getInstance()->getDailyStageMapID(level)
                       : Play_DailyMapID;
    m_isHard = isHard(level, type);
    makeFrame(
        {.name = "PopupLayerStageInfo",
         .sheet = "popup_stageinfo_#0",
         .panel = m_isHard ? "single/hardlevel_information_box.png" : "single/level_information_box.png",
         .panelName = "level_information_box"});
    checkUnlimitGoodsNoviceGuide();
    initUI();
    updatePropsNumber();
    intoAnimate([this] { startTutorials(); });

    listen(this, Msg_UpdateGoodsNum, [this] { updatePropsNumber(); });
    for (const char* login : {Msg_LoginFacebookSuccess, Msg_SyncLevelGetNewLevel}) // brings other levels
        listen(this, login, [this] { layerClose(); });
    listen(this, Msg_SorbelPass_ResetData, [this] { m_friendsRankView->hideVipHead(); });
    if (Switch_Game_Test && Switch_AutoPlay)
        every(0.01f, "Scheduler_AutoPlay", [this](float) {
            if (visible() && !touchesLocked(this)) onClickStartGame();
        });
    return true;
}

void PopupLayerStageInfo::onExit() {
    G_LoginNotShare = false;
    PopupLayerBase::onExit();
    forgetInstance();
}

void PopupLayerStageInfo::forgetInstance() {
    if (s_PopupLayerStageInfo == this) s_PopupLayerStageInfo = nullptr;
}

// Behind a replay's popup lies a level that is over.
void PopupLayerStageInfo::layerClose() {
    if (closing() || !isLevelSceneRunning()) return PopupLayerBase::layerClose();
    lockTouches(this);
    changeScene(GoToMapScene());
}

void PopupLayerStageInfo::initUI() {
    initStars();
    const auto targets = m_panel.picture(inLook("_start_target_bg.png")).layout("targetPanel");
    targets.label("target.title", kOnPlum.sized(46)).layout("labelInfoTitle");
    initLevelTargetUI(targets);
    makeCloseButton().named("close_btn").layout("btnClose");
    const auto number = m_panel.label(plain("Lv.%d", m_level), kOnPlum.sized(m_isHard ? 55 : 84));
    number.layout("labelLevel");
    m_panel.label("stage.hardlevel", kOnPlum.sized(60)).layout("hardLevelLabel").shown(m_isHard);
    initPropsUI(m_panel.group({200, 200}).layout("propsPanel"));
    const auto start = m_panel.button("common_btn_green_1.png", [this] { onClickStartGame(); })
                           .title("enter_game", kButtonText.sized(Texts::CurLanguage == Texts::ES ? 54 : 66))
                           .layout("btnStart");

    const auto box = m_panel.picture(m_isHard ? "single/hardlevel_friends_bestfriends_box.png"
                                              : "single/friends_bestfriends_box.png");
    const auto [width, height] = box.layout("rankPanel")->contentSize();
    m_friendsRankView =
        box.add(FriendsRankView::create({0.9f * width, 0.9f * height})).layout("m_FriendsRankView");
    const auto connect = box.button("common_btn_fb_3.png", onClickBtnFacebook)
                             .title("operate_result_connecting", kButtonText.sized(42))
                             .named("btnFbConnect")
                             .layout("fb_connect_btn");
    titleOf(connect).fit(0.55f * connect->contentSize().width);
    applyLayout(layoutOf(m_stageType));

    if (m_isHard) number.at(number->position() - Vec2{0, 40});
    box.shown(initRanking(connect, start));
    if (box->visible()) setPanelPos(VisibleRect::center() + Vec2{0, 100});
    offerConnectReward(connect, 160);
    initBufferUI();
    tryCollectTips();
    initNoviceGuideLayer();
}

std::string PopupLayerStageInfo::inLook(const char* picture) const {
    return std::string(m_isHard ? "hardlevel" : "level") + picture;
}

void PopupLayerStageInfo::initStars() {
    const bool endless = m_stageType == StageType_Unlimit;
    const auto holder = m_panel.group({100, 100}).layout("getStarPanel").shown(!endless);
    const int earned = starsOf(m_level, m_stageType);
    for (int n = 1; n <= 3; ++n) {
        const auto star = holder.picture(inLook("_start_icon_star.png")).layout(filled("emptyStar_%d", n));
        star.rotated(10 - 5.f * n);
        if (n <= earned) star.picture("level_start_icon_star_0.png").named("star").centred();
    }
    if (!endless) return;
    const auto crown = m_panel.picture("level_start_icon_congratulation.png").named("crown").at(530, 985);
    crown.picture("level_start_icon_congratulation_light.png")
        .centred()
        .z(-1)
        ->run(forever(rotateBy(36, -360)));
}

const SStageConfig* PopupLayerStageInfo::stage() const {
    CDataGame& game = *CDataGame::getInstance();
    return m_stageType == StageType_Daily ? game.getDailyStage(m_dailyMapID)
                                          : game.getStageConfig(m_level, m_stageType);
}

void PopupLayerStageInfo::initLevelTargetUI(Ui<Node> area) {
    const SStageConfig* level = stage();
    if (!level) return;
    const std::map<int, int> missions = missionsOf(*level);
    if (missions.size() == 1 && level->missions.begin()->second == kClearAll)
        return showClearAll(area, missions.begin()->first);

    const auto [width, height] = area->contentSize();
    const float iconWidth = Sprite::fromFrame("target_icon_blue.png")->contentSize().width,
                gap = 0.05f * width;
    size_t place = 0;
    for (const auto& [mission, count] : missions) {
        const float x = rowX(place++, missions.size(), iconWidth + gap, width / 2) - iconWidth / 4 + gap;
        const std::string picture = SorbelMatchCommon::getMissionIconFileName(mission, 0);
        if (picture.empty()) continue;
        const auto icon = area.picture(picture).at(x, 0.66f * height);
        icon.label(plain(count), kOnSand.sized(72)).scale(0.8).anchor(0.5, 1).atShare(0.5, 0);
    }
}

// Whether there is a ranking box at all.
bool PopupLayerStageInfo::initRanking(Ui<Node> connect, Ui<Node> start) {
    if (m_stageType != StageType_Normal) return Name(layoutOf(m_stageType)).empty();
    const CDataSave& save = *CDataSave::getInstance();
    const int channel = currentIapChannel();
    if (channel == IapChannel::TaVik || save.getConnetedServer(SocialType_Apple) ||
        save.getConnetedServer(SocialType_Wechat)) {
        start.at(start->position() - Vec2{0, 60});
        return false;
    }
    if (SorbelFacebookManager::isOffered() && save.getConnetedServer(SocialType_Facebook)) {
        connect.shown(false);
        m_friendsRankView->updateData(m_level);
    } else if (channel == IapChannel::AppStore) {
        connect.shown(false);
        m_friendsRankView->updateMyself(m_level);
    }
    return true;
}

// The lucky balloon that would fly into this level, with the time that its event has left.
void PopupLayerStageInfo::initBufferUI() {
    static constexpr float kScales[] = {0.87f, 1, 0.87f, 0.78f, 0.67f, 0.6f}; // by grade
    if (!isOnMainRoad(m_stageType)) return;
    const int grade =
        std::min<int>(UserDataActivityLuckyBalloon::getInstance()->checkBalloonGrade(m_level, m_stageType),
                      std::size(kScales) - 1);
    if (grade < 0) return;

    loadSheet("popup_luckyballoon_#0");
    const auto badge = m_panel.button(filled("luckyballoon_balloon_%d.png", grade), [this] {
        DataActivityLuckyBalloon.opened_from_map = false;
        openChild(PopupLayerEnum_ActLuckyBalloon);
    });
    badge.named("balloonButton").scale(kScales[grade]).at(135, grade == 0 ? 1393 : 1350);
    const auto board = badge.picture("luckyballoon_board.png").scale(1 / kScales[grade]).anchor(0.5, 1);
    board.at(badge->contentSize().width / 2, 5);
    countdown(board.label(plain(""), kOnSand.sized(72)).scale(0.36).atShare(0.5, 0.55),
              {.left = timeLeftOf(DataActivityLuckyBalloon.countdown),
               .atZero = [badge] { badge->leaveParent(); }});
}

void PopupLayerStageInfo::tryCollectTips() {
    ActivityManager& events = *ActivityManager::getInstance();
    const int least = Debug::DoubleCollect.isOn() ? 1 : 2; // points that are worth telling
    if (events.checkCollectActivitys().empty() || events.checkCollectCount(m_stageType, m_level) < least)
        return;
    const auto kind = m_isHard ? UiTipsBanner::CollectThrice : UiTipsBanner::CollectOnce;
    m_panel.add(UiTipsBanner::createWithCollect(kind), 30).at(130, 1115);
}
