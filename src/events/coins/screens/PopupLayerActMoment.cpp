#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "base/clock.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/screens/CoinPopup.h"
#include "events/coins/screens/CoinTaskRow.h"
#include "gamedata/EventRecords.h"
#include "map/scene/MapPopups.h"
#include "net/RequestKinds.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "ui/notices/PopupLayerException.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/BalanceFlash.h"

using namespace ui;

namespace {

constexpr float kListWidth = 900, kTallestList = 900;
constexpr int kGiftZ = 100;
constexpr double kSecondsBetweenAsks = 60;

StrDataActivitySorbelCoinTask& record = DataActivitySorbelCoinTask;

UserDataActivitySorbelCoinTask& tasks() {
    return *UserDataActivitySorbelCoinTask::getInstance();
}

int cycleSecondsLeft() {
    return std::max(secondsLeft(record.countdownId), 0);
}

std::vector<SorbelCoinTaskInfo> listedTasks() {
    std::vector<SorbelCoinTaskInfo> rows{{.id = kCoinRowRecharge}};
    if (record.eachLevelGet > 0)
        rows.push_back({.id = SorbelCoinTask_NewLevel, .complete = record.levelCoins});
    rows.insert(rows.end(), record.tasks.begin(), record.tasks.end());
    return rows;
}

void countWatchedVideo() {
    VideoGifts::logVideo(AwardVideoPTType::Moment);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_AwardVideoMoment);
    tasks().completeTask(SorbelCoinTask_WatchAd);
}

} // namespace

// Where coins are earned: a row for each way, the time until new tasks come, and the welcome gift.
class PopupLayerActMoment : public CoinPopup {
public:
    bool init() override;
    void onExit() override;
    void layerClose() override { // the ways on to another screen don't leave the ad funnel
        AdsControler::getInstance()->quitLayer();
        CoinPopup::layerClose();
    }

private:
    enum CoinState { Idle, CountingUp, AwaitingGift }; // only an idle counter follows the balance

    void createEranSorbel();
    void listenToReplies();
    void refreshTasks();
    void refreshTasksSoon();
    void showErrorOnce(ExceptionState state);

    void onClickBtnTask(int id);
    void claimTask(int id);
    void watchVideo();
    void goPlay();

    void offerFreeGift();
    void claimFreeGift();
    void showFreeGift();
    void updateCoinAct(float dt);
    void updateGoldNum();
    void showCoins(int count) { m_coinLabel->setString(UiUtils::int2String(count)); }

    void showTime() { m_timeLabel->setString(Common::Time::NormalizeTimeString(cycleSecondsLeft(), "H")); }
    void updateTimeUI();

    Ui<Label> m_timeLabel, m_coinLabel;
    Ui<Node> m_coinBox, m_listGuard;
    Ui<engine::ScrollView> m_list;
    CoinState m_coinState = Idle;
    double m_shownCoins = 0, m_countSpeed = 0;
    int m_listedCountdown = 0; // the id that it had when the rows were made
    int m_asksForCycle = 0;    // since the last cycle ended
    double m_nextAsk = 0;
};
POPUP_MAKER(PopupLayerActMoment)

bool PopupLayerActMoment::init() {
    makeWideFrame("PopupLayerActMoment", "moment_title", kSheet);
    m_panel.slice("common_res_bg_10.png", {90, 90, 20, 22}, {930, 1340}).anchor(0.5f, 1).at(528, 1460).z(2);
    createEranSorbel();
    UserDataActivityMoment::getInstance()->recordShowedMomentLayer();
    intoAnimate();

    listenToReplies();
    every(1, "updateTimeUI", [this](float) { updateTimeUI(); });
    every(0.02f, "updateCoinAct", [this](float dt) { updateCoinAct(dt); });
    if (!record.freeCoinAward.empty()) play(this, {0.3, [this] { offerFreeGift(); }});
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_MomentShow);
    AdsControler::getInstance()->joinLayer("Moment");
    return true;
}

void PopupLayerActMoment::createEranSorbel() {
    const Rect insets{40, 30, 1, 1};
    constexpr TextStyle kFigure{.size = 50};
    const auto page = m_panel.group().z(11);
    page.label("moment_eran_time", {.size = 36, .color = 0xB1330FFF, .shadow{0xE9B135C0, -5}}).at(320, 1395);

    const auto timerBox = page.slice("moment_txt_bg.png", insets, {380, 69}).anchor(0, 0.5f).at(130, 1340);
    timerBox.picture("moment_sandglass.png").anchor(0.2f, 0.5f).atShare(0, 0.5f);
    m_timeLabel = timerBox.label(plain(""), kFigure).named("timeLabel").atShare(0.5f, 0.52f);
    showTime();

    m_coinBox = page.slice("moment_txt_bg.png", insets, {360, 69}).anchor(1, 0.5f).at(935, 1340);
    m_coinBox.picture(kCoin).scale(0.6f).anchor(0.2f, 0.5f).atShare(0, 0.5f);
    m_coinLabel = m_coinBox.label(plain(""), kFigure).named("coinLabel").atShare(0.54f, 0.52f);
    showCoins(coins());

    const auto info = plaque(page, {820, 176}).at(530, 1200).z(101);
    info.field("moment_eran_text", {.font = Font_TTF_FZCY, .color = 0xFFF3D1FF}, {640, 150}, 20, Align::Start)
        .anchor(0, 0.5f)
        .at(30, 88);
    info.button("common_btn_information.png", [this] { openChild(PopupLayerEnum_ActMomentSpecification); })
        .named("rulesBtn")
        .scale(0.6f)
        .at(730, 88);
    page.picture("moment_line.png").scale(2.2f, 1).at(530, 1080).z(1);

    m_list = page.add(make<engine::ScrollView>()).named("KEY_SCROLL_VIEW").anchor(0.5f, 1).at(530, 1064);
    refreshTasks();
}

// Later asks for the next cycle fail in silence.
void PopupLayerActMoment::listenToReplies() {
    listen(this, Msg_UpdateSorbelCoinNum, [this] {
        if (m_coinState == Idle) updateGoldNum();
    });
    listen(this, Msg_ActivityUpdate, [this] { refreshTasksSoon(); });
    for (const char* reply : {Msg_SorbelCoinTask_UploadTaskInfo, Msg_SorbelCoinTask_ReceiveTaskAward,
                              Msg_SorbelCoinTask_GetNewestTask})
        listen(this, reply, [this](void* data) {
            refreshTasksSoon();
            if (!data && m_asksForCycle <= 1) showErrorOnce(ExceptionState_Data);
        });
}

void PopupLayerActMoment::refreshTasks() {
    const bool scrolled = m_list->touchEnabled() && m_listGuard;
    const Vec2 offset = m_list->offset();
    const std::vector<SorbelCoinTaskInfo> rows = listedTasks();
    const float rowHeight = record.eachLevelGet > 0 ? 180 : 200, height = rowHeight * rows.size();

    m_listedCountdown = record.countdownId;
    m_list->removeChildren();
    m_list->setContentSize({kListWidth, std::min(height, kTallestList)});
    m_list->setInnerSize({kListWidth, height + 10});
    m_list->setTouchEnabled(height > kTallestList);
    const float top = m_list->touchEnabled() ? m_list->lowestOffset().y : 0; // rows that fit show whole
    m_list->setOffset({0, scrolled ? std::max(top, offset.y) : top});
    if (m_listGuard) m_listGuard->leaveParent();
    m_listGuard = guardList(m_list, 100);

    float y = height - rowHeight / 2;
    for (const SorbelCoinTaskInfo& task : rows) {
        const auto row = plaque(m_list, {820, rowHeight - 0.5f}).at(kListWidth / 2, y);
        fillCoinTaskRow(row, task, [this, id = task.id] { onClickBtnTask(id); });
        y -= rowHeight;
    }
}

// Not at once: a row's own button may be the caller.
void PopupLayerActMoment::refreshTasksSoon() {
    once(0, "refreshTasks", [this] { refreshTasks(); });
}

void PopupLayerActMoment::showErrorOnce(ExceptionState state) {
    if (!parent()->child(kExceptionLayer)) showExceptionLayer(this, state);
}

// ---- The rows' buttons

void PopupLayerActMoment::onClickBtnTask(int id) {
    if (id == kCoinRowRecharge) {
        closeThen([this] { PopupLayerManager::getInstance()->show(PopupLayerEnum_Shop, parent(), kZ); });
    } else if (id == SorbelCoinTask_NewLevel) {
        record.levelCoins > 0 ? claimTask(id) : goPlay();
    } else if (const SorbelCoinTaskInfo* task = tasks().findTask(id)) {
        if (task->complete < task->target)
            id == SorbelCoinTask_WatchAd ? watchVideo() : goPlay();
        else if (!task->hadClaim)
            claimTask(id);
    }
}

// What the reply says is shown as for every other reply.
void PopupLayerActMoment::claimTask(int id) {
    tasks().getTaskAward(id);
    claim(this, {.request = RequestNet_SorbelCoinTask_ReceiveTaskAward,
                 .reply = Msg_SorbelCoinTask_ReceiveTaskAward,
                 .failed = [this](ExceptionState state) { showErrorOnce(state); }});
}

void PopupLayerActMoment::watchVideo() {
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartAwardVideoMoment);
    const Call refresh = [this] { refreshTasksSoon(); };
    showVideo(this, {AdsControler::CoinTask, countWatchedVideo, refresh, refresh});
}

void PopupLayerActMoment::goPlay() {
    closeThen([] { openNewestLevelOnMap(); });
}

// ---- The welcome gift and the balance

void PopupLayerActMoment::offerFreeGift() {
    auto* gift = PopupLayerBoxAward::create(1, record.freeCoinAward, "", [this] { claimFreeGift(); }, this);
    gift->setNeedNotificationWhenExit(false);
    add(gift, kGiftZ);
}

void PopupLayerActMoment::claimFreeGift() {
    m_coinState = AwaitingGift;
    m_shownCoins = coins();
    tasks().claimFreeCoin();
    claim(this, {.request = RequestNet_SorbelCoinTask_GetFreeCoin,
                 .reply = Msg_SorbelCoinTask_GetFreeCoin,
                 .granted = [this](void*) { showFreeGift(); },
                 .failed =
                     [this](ExceptionState state) {
                         m_coinState = Idle;
                         showError(this, state);
                     }});
}

void PopupLayerActMoment::showFreeGift() {
    constexpr float kFlightSeconds = 1.2f, kCountSeconds = 0.8f;
    const auto flight = self().skeleton("sorbelcoin_free", "spine_sorbelcoin_free_#0.atlas", "default");
    perform(flight.at(VisibleRect::center() + Vec2{-60, 130}).z(kGiftZ), "collect");
    play(flight, {2, removeSelf()});

    m_countSpeed = (coins() - m_shownCoins) / kCountSeconds;
    if (m_countSpeed <= 0) {
        m_coinState = CountingUp; // which ends at once
        return;
    }
    beginWait(this, kNoSpinner);
    play(this, {kFlightSeconds, [this] { m_coinState = CountingUp; }});
}

void PopupLayerActMoment::updateCoinAct(float dt) {
    if (m_coinState != CountingUp) return;
    m_shownCoins = std::min<double>(m_shownCoins + dt * m_countSpeed, coins());
    showCoins(int(m_shownCoins));
    if (m_shownCoins < coins()) return;
    m_coinState = Idle;
    endWait(this);
}

void PopupLayerActMoment::updateGoldNum() {
    showCoins(coins());
    flashBalance(m_coinBox, m_coinLabel);
}

// ---- The end of the cycle

// The player waits for the first ask alone. When that brings no new cycle, it is repeated once a minute.
void PopupLayerActMoment::updateTimeUI() {
    showTime();
    if (cycleSecondsLeft() > 0) {
        m_asksForCycle = 0;
        if (record.countdownId != m_listedCountdown) refreshTasks(); // the list of events has come anew
        return;
    }
    const double now = engine::Clock::runTime();
    if (m_asksForCycle > 0 && now < m_nextAsk) return;
    m_nextAsk = now + kSecondsBetweenAsks;
    record.reset();
    tasks().refreshTask();
    if (++m_asksForCycle > 1) return refreshTasks();
    claim(this, {.request = RequestNet_SorbelCoinTask_GetNewestTask,
                 .reply = Msg_SorbelCoinTask_GetNewestTask,
                 .good = [](void*) { return cycleSecondsLeft() > 0; },
                 .failed =
                     [this](ExceptionState state) {
                         refreshTasks();
                         showErrorOnce(state);
                     }});
}

// Left without a new cycle, the event would stay off until the next start: the list of events takes over.
void PopupLayerActMoment::onExit() {
    if (m_asksForCycle > 0 && record.cycling < 0) DataActivity.received = false;
    CoinPopup::onExit();
}
