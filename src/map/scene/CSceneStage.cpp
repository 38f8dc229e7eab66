#include "map/scene/CSceneStage.h"

#include <utility>

#include "app/Navigation.h"
#include "base/settings.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MainThreadHandler.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SceneFlags.h"
#include "gamedata/ThisDay.h"
#include "map/chapter/LayerScrollMap.h"
#include "map/daily/LayerDailyStage.h"
#include "map/nine/LayerStageMapActvityNine.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/MapPopups.h"
#include "net/NetDataActivity2.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/debug/DebugPanel.h"
#include "storage/DataSave.h"
#include "ui/nodes/Backdrop.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr int kOverlayZ = 2, kLoadingZ = 5, kCrossingZ = 9998;
constexpr int kMapMusic = 1;
constexpr int kLastChannelWithBackKey = 7;
constexpr char kLoadingName[] = "loadingLayerSprite";
constexpr char kDailyEntryKey[] = "Key_DailyStage_DayChallenge";

// Ids of the overlay's buttons: those that only the event maps show, and those that only the chapter map
// does.
const std::vector<int> kMapReturnButtons{SideButton_Back};

const std::vector<int>& chapterMapButtons() {
    static const std::vector<int> ids = [] {
        std::vector<int> found{SideButton_Setting};
        for (const auto& column : {leftSideButtons(), rightSideButtons()})
            for (const SideButtonRow& row : column)
                if (row.onlyOnChapterMap) found.push_back(row.id);
        return found;
    }();
    return ids;
}

bool mustUpdate() {
    return DataForceUpdate.mode == StrDataForceUpdate::Force;
}

void swapSideButtons(const std::vector<int>& going, const std::vector<int>& coming) {
    StageConstantUI::getInstance()->hideSideBtn(going);
    StageConstantUI::getInstance()->cancleHideSideBtn(coming);
}

} // namespace

engine::Scene* CSceneStage::createScene() {
    auto* scene = make<engine::Scene>();
    scene->add(make<CSceneStage>());
    return scene;
}

CSceneStage::~CSceneStage() {
    if (s_instance == this) s_instance = nullptr;
}

bool CSceneStage::init() {
    setName("StageScene");
    s_instance = this;
    initUI();
    CDataSave::getInstance()->saveMissionDataInDB();
    intoAnimate();
    every(1, "contestAward", [this](float) { updateAwardPopup(); });
    LayerOrderCtrl::getInstance()->clear();
    LayerOrderCtrl::hearKeysOn(this);
    listen(this, Msg_SyncLevelGetNewLevel, [this] {
        if (m_chapterMap->visible()) return;
        showScrollMapLayer();
        openTouch(); // the map that is left may have closed it for a show
    });
    listen(this, Msg_StoryPlayEnd, [this](void* key) {
        if (key) onStoryEnd(*static_cast<const std::string*>(key));
    });
    listen(this, Msg_Test_DailyChallenge_ChangeMap, [this] { dropDailyMap(); });
    greetOnNewDays();
    showFirstMap();
    addMapLayoutTool(this);
    return true;
}

// It is built anew when it is next shown.
void CSceneStage::dropDailyMap() {
    if (!m_dailyMap) return;
    const bool shown = m_dailyMap->visible();
    std::exchange(m_dailyMap, nullptr)->leaveParent();
    if (shown) showDailyStageLayer();
}

void CSceneStage::initUI() {
    add(make<StageConstantUI>(), kOverlayZ);
    showScrollMapLayer();
}

void CSceneStage::intoAnimate() {
    StageConstantUI::getInstance()->showSideButtonAnimate();
}

void CSceneStage::showFirstMap() {
    if (DefaultShow_StageType == StageType_Daily) {
        showDailyStageLayer();
        if (Debug::DailyChallenge.isOn()) return;
        const float starSeconds = m_dailyMap->tryShowStarUp();
        if (std::exchange(shownMap.needPlayLevelUnlock, false)) m_dailyMap->showLevelUnlock(starSeconds);
    } else if (DefaultShow_StageType == StageType_ActivityNine) {
        showActivityNineLayer();
    } else if (DefaultShow_StageType == StageType_Normal &&
               std::exchange(shownMap.needPlayLevelUnlock, false)) {
        m_chapterMap->showLevelUnlock();
    } else {
        greet();
    }
}

// The first greeting of a visit waits a little for what it needs: the lists of events, and the video that
// doubles the check-in.
void CSceneStage::greet() {
    constexpr char kTimer[] = "greeting";
    constexpr float kLongestWait = 3;
    const auto isReady = [] {
        return DataActivity.received && NetDataActivity2::getInstance()->downloaded() &&
               (!CheckIn::checkPostLayer() || CheckIn::checkVideo());
    };
    every(0, kTimer, [=, this, waited = 0.0f](float dt) mutable {
        waited += dt;
        if (DataCommon.modalLayers != 0 || !getTouchEnable() || mustUpdate()) return;
        if (!thisDay.visit.greeted && waited < kLongestWait && !isReady()) return;
        thisDay.visit.greeted = true;
        stopTimer(kTimer);
        showPopupsDueOnMap(false);
    });
}

// A map may stay open for days. The check-in's day begins by the player's own clock; when he has been away,
// a new visit greets him, so that is waited for. The daily map opens without a greeting, so that a check-in
// that is due there already counts as new.
void CSceneStage::greetOnNewDays() {
    listen(this, Msg_VisitBegins, [this] { greet(); });
    every(1, "checkIn", [this, wasDue = DefaultShow_StageType != StageType_Daily](float) mutable {
        const bool isDue = CheckIn::checkPostLayer();
        if (std::exchange(wasDue, isDue) || !isDue) return;
        once(2, "checkInsDay", [this] {
            if (CheckIn::checkPostLayer()) greet();
        });
    });
}

void CSceneStage::onEnter() {
    ControlResourceLayer::onEnter();
    VoiceControl::shared()->playMusic(kMapMusic);
    LayerOrderCtrl::getInstance()->push(this);
    G_SceneInStage = true;
}

void CSceneStage::onExit() {
    if (s_instance == this) s_instance = nullptr; // first: popups that leave may still call for the map
    m_chapterMap = nullptr;
    m_dailyMap = nullptr;
    m_nineMap = nullptr;
    removeChildren();
    VoiceControl::shared()->pauseMusic();
    LayerOrderCtrl::getInstance()->remove(this);
    G_SceneInStage = false;
    ControlResourceLayer::onExit();
}

void CSceneStage::handleBackPress() {
    if (!getTouchEnable()) return;
    const int channel = currentIapChannel();
    if (channel == IapChannel::TaVik) return changeScene(GoToHomeScene());
    if (channel < 0 || channel > kLastChannelWithBackKey) return;
    m_chapterMap->visible() ? showOnMap(PopupLayerEnum_SettingStage) : showScrollMapLayer();
}

// ---- the three maps

// The overlay counts how often a button was hidden, so the buttons are swapped only when the kind of map
// changes.
void CSceneStage::showScrollMapLayer() {
    if (m_chapterMap && m_chapterMap->visible()) return;
    if (m_chapterMap)
        leavePresentMap();
    else
        m_chapterMap = Ui{this}.add(make<LayerScrollMap>());
    m_chapterMap->setVisible(true);
    swapSideButtons(kMapReturnButtons, chapterMapButtons());
}

void CSceneStage::showDailyStageLayer() {
    leavePresentMap();
    if (!m_dailyMap) m_dailyMap = Ui{this}.add(make<LayerDailyStage>());
    m_dailyMap->setVisible(true);
}

void CSceneStage::showActivityNineLayer() {
    leavePresentMap();
    m_nineMap = Ui{this}.add(make<LayerStageMapActvityNine>());
}

bool CSceneStage::showsChapterMap() const {
    return m_chapterMap && m_chapterMap->visible();
}

void CSceneStage::leavePresentMap() {
    if (m_chapterMap->visible()) setSideButtonEnterActivity();
    m_chapterMap->setVisible(false);
    if (m_dailyMap) m_dailyMap->setVisible(false);
    if (m_nineMap) std::exchange(m_nineMap, nullptr)->leaveParent();
}

void CSceneStage::setSideButtonEnterActivity() {
    swapSideButtons(chapterMapButtons(), kMapReturnButtons);
}

void CSceneStage::switchEnterNormalStageLayer() {
    crossTo(&CSceneStage::showScrollMapLayer);
}

void CSceneStage::switchEnterDailyStageLayer() {
    if (const int today = dk::getDayNowIndex(); engine::Settings::getInt(kDailyEntryKey) != today) {
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_BtnMapChallenge);
        engine::Settings::setInt(kDailyEntryKey, today);
    }
    crossTo(&CSceneStage::showDailyStageLayer);
}

void CSceneStage::switchEnterStageActNineLayer() {
    crossTo(&CSceneStage::showActivityNineLayer);
}

void CSceneStage::gotoFixedChapterScrollMap(int chapter) {
    if (!m_chapterMap) return;
    if (!m_chapterMap->visible()) switchEnterNormalStageLayer();
    m_chapterMap->gotoFixedChapterScrollMap(chapter);
}

void CSceneStage::crossTo(void (CSceneStage::*showMap)()) {
    closeTouch();
    StageConstantUI::getInstance()->hideSideButtonAnimate();
    const auto inTheDark = [this, showMap] {
        (this->*showMap)();
        intoAnimate();
    };
    showAnimateFullScreen(inTheDark, [this] { openTouch(); });
}

Node* CSceneStage::showAnimateFullScreen(Call middle, Call end) {
    const auto black =
        Ui{this}.shade(0).sized(VisibleRect::getVisibleSize()).at(VisibleRect::leftBottom()).z(kCrossingZ);
    play(black, {fadeIn(0.4f), std::move(middle), fadeOut(0.6f), std::move(end), removeSelf()});
    return black;
}

// ---- covers

void CSceneStage::closeTouch() {
    lockTouches(this);
}

void CSceneStage::openTouch() {
    unlockTouches(this);
}

bool CSceneStage::getTouchEnable() const {
    return !touchesLocked(this) && !child(kLoadingName);
}

void CSceneStage::showLoadingLayer() {
    constexpr TextStyle kLoadingText{.size = 72, .color = 0xFFBE33FF, .shadow{0x924A079A, -10}};
    if (child(kLoadingName)) return;
    const auto back = Ui{this}.picture("single/gameloading_bg.jpg").z(kLoadingZ).named(kLoadingName);
    const float scale = backdropScale(back, 2 * G_LongScreeScale);
    back.at(VisibleRect::center()).scale(scale);
    const Vec2 textPlace = back->toLocal(VisibleRect::bottom() + Vec2{0, 250});
    back.picture("single/gameloading_plate.png").scale(0.5f).at(textPlace);
    back.label("free_LOADING", kLoadingText).scale(0.5f).at(textPlace);
    lockTouches(back);
    const bool chinese = UiUtils::CurLanguage == UiUtils::ZH_CN;
    const auto logo = back.picture(filled("single/gameloading_icon_logo_%s.png", chinese ? "cn" : "en"));
    logo.scale(1 / scale).at(
        back->toLocal(VisibleRect::center() + Vec2{0, 0.2f * logo->contentSize().height}));
}

void CSceneStage::removeLoadingLayer(bool fade) {
    Node* back = child(kLoadingName);
    if (!back) return;
    if (!fade) return back->leaveParent();
    back->setName(""); // the next jump needs a picture that stays
    back->setPassOpacity(true);
    play(back, {fadeOut(0.5f), removeSelf()});
}

// ---- popups and requests

void CSceneStage::openStageInfoWithMaxLevel() {
    PopupLayerManager::getInstance()->clear();
    if (m_chapterMap->visible()) return openNextLevel();
    closeTouch();
    showAnimateFullScreen([this] { showScrollMapLayer(); },
                          [this] {
                              openNextLevel();
                              openTouch();
                          });
}

void CSceneStage::openNextLevel() {
    const CDataSave& save = *CDataSave::getInstance();
    const int newest = save.getCurrentMaxUnlockLevel();
    if (save.getStageStar(newest) == 0)
        openLevelOnMap(newest, StageType_Normal);
    else if (UserDataActivityUnlimitModel::getInstance()->checkOpenUnlimitModel() &&
             !DataUnlimitModel.needUpdate)
        openEndlessLevelOnMap();
}

void CSceneStage::updateAwardPopup() {
    if (DataCommon.modalLayers != 0 || !getTouchEnable()) return;
    if (mustUpdate()) return showOnMap(PopupLayerEnum_ForceUpdate);
    if (!DataContestResults.unshown.empty()) showOnMap(PopupLayerEnum_ActCLRankAward);
}

void CSceneStage::delayTimeExchangeCode(std::string code, float seconds) {
    // Also when the player leaves the map meanwhile.
    engine::Timers::once(
        Singleton<MainThreadHandler>::getInstance(), "exchange " + code, seconds, [code](float) {
            ServerDataManager::getInstance()->requestNetData(RequestNet_ExchangeCode, {{"code", code}});
        });
}

void CSceneStage::onStoryEnd(const std::string& key) {
    UserDataActivityChase& chase = *UserDataActivityChase::getInstance();
    if (key == ChaseStory_GuidanceAtStage) {
        chase.recordShowStartLayer();
        chase.dialogue_guide_pending = true;
        showChaseGirlAtLevel(DataChase.shown_level, true);
        showOnMap(PopupLayerEnum_ActChaseMain);
    } else if (key == ChaseStory_GirlMove) {
        const int from = DataChase.shown_level;
        moveChaseGirl(from, chase.tryMove());
    } else if (key == ChaseStory_Finish || key == ChaseStory_FinishZero) {
        removeChaseGirl();
        chase.recordShowFinishLayer();
        showPopupsDueOnMap(false);
    }
}

// ---- of the chapter map

void CSceneStage::tryAddUnlimiteModelLayer() {
    if (m_chapterMap) m_chapterMap->tryAddUnlimiteModelLayer();
}

void CSceneStage::setUnlimitLevelShow(int level, bool animate) {
    if (m_chapterMap) m_chapterMap->setUnlimitLevelShow(level, animate);
}

void CSceneStage::gotoUnlimitModelLayer() {
    if (m_chapterMap) m_chapterMap->gotoUnlimitModelLayer();
}

int CSceneStage::getLastShownLevel() const {
    return m_chapterMap ? m_chapterMap->getLastLevel() : 0;
}

bool CSceneStage::isNewestLevelAt(Vec2 point) const {
    if (!showsChapterMap()) return false;
    const Node* button =
        m_chapterMap->getLevelBtnWithLevel(CDataSave::getInstance()->getCurrentMaxUnlockLevel());
    return button && Rect({}, button->contentSize()).contains(button->toLocal(point));
}

void CSceneStage::showChaseGirlAtLevel(int level, bool scrollTo) {
    if (m_chapterMap) m_chapterMap->showChaseGirlAtLevel(level, scrollTo);
}

void CSceneStage::moveChaseGirl(int from, int to) {
    if (m_chapterMap) m_chapterMap->moveChaseGirl(from, to);
}

void CSceneStage::removeChaseGirl() {
    if (m_chapterMap) m_chapterMap->removeChaseGirl();
}
