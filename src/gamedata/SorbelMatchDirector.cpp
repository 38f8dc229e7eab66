/*
 * Does the work that goes on whatever scene is shown, driven by a timer of one second and by
 * messages. Each tick looks for a deep link's reward, adds to the time of this visit and reports
 * it, then counts whole seconds, of which every fifteenth starts a round of questions to the
 * attribution services. The rating runs apart from the timer: gotoRate notes the time, and the
 * message that the app returns to the foreground ends the visit and may bring the reward.
 */
#include "gamedata/SorbelMatchDirector.h"

#include <utility>

#include "base/clock.h"
#include "base/settings.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/Screens.h"
#include "core/Singleton.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/SceneFlags.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/PlayerMilestones.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

using engine::Settings;

namespace {

// Settings key; true once the first rating has been dealt with, with or without a reward.
constexpr char kHadRate[] = "HadRate";

} // namespace

SorbelMatchDirector* SorbelMatchDirector::getInstance() {
    return Singleton<SorbelMatchDirector>::getInstance();
}

SorbelMatchDirector::SorbelMatchDirector() {
    dk::MessageCenter::getInstance()->addObserver(this, "");
    engine::Timers::every(this, "update", 1, [this](float dt) { update(dt); });
}

// The timer's function holds a bare `this`, so it must be stopped before the object goes.
SorbelMatchDirector::~SorbelMatchDirector() {
    engine::Timers::stopAll(this);
    dk::MessageCenter::getInstance()->removeObserver(this);
}

void SorbelMatchDirector::update(float dt) {
    showDeepLinkAward();
    const float seconds = thisDay.visit.seconds += dt;
    BrivaneAdjustManager::getInstance()->recordGameRunningTime(seconds);
    BrivaneFirebaseManager::getInstance()->recordGameRunningTime(seconds);
    countSecond(dt);
}

void SorbelMatchDirector::showDeepLinkAward() {
    // Elsewhere the reward stays pending, and the next tick tries again.
    if (!G_SceneInStage && !G_SceneInGame) return;
    if (DataDeepLink.status == StrDataDeepLink::kNothingPending) return;
    constexpr int kAboveAll = 99999;
    screens().showPopup(PopupLayerEnum_DeepLinkAward, kAboveAll);
    // The popup has read both.
    DataDeepLink.award.clear();
    // Without this the next tick would open the popup again.
    DataDeepLink.status = StrDataDeepLink::kNothingPending;
}

// One second at most for each call, and a remainder of exactly one waits for the next.
void SorbelMatchDirector::countSecond(float dt) {
    m_secondRemainder += dt;
    // With ticks of exactly 1.0 the first call counts nothing, each later one counts a second, and
    // the fifteenth second comes with call 16.
    if (m_secondRemainder <= 1) return;
    m_secondRemainder -= 1;
    if (++m_wholeSeconds % 15 == 0) handleWithCycle_15S();
}

// What is known already is not asked for again. A forecast may change.
void SorbelMatchDirector::handleWithCycle_15S() {
    StrDataFromSDK& known = DataFromSDK;
    // Cleared before the test below, so it speaks of this round only.
    known.changed = false;
    if (!known.loaded) return;

    // Asks only while the value is still empty, and notes a change only if the answer isn't.
    const auto complete = [&]<class T>(T& value, auto ask) {
        if (value != T{}) return;
        value = ask();
        if (value != T{}) known.changed = true;
    };
    complete(known.adjust_adid, PlatformInterface::getAdjustAdid);
    complete(known.adjust_gpsadid, PlatformInterface::getAdjustGpsAdid);
    complete(known.adjust_idfa, PlatformInterface::getAdjustIdfa);
    const RemoteConfigManager& remote = *RemoteConfigManager::getInstance();
    const auto follow = [&](int& forecast, int newest) {
        // A newest of 0 is no answer and keeps the old forecast. Otherwise it is stored and
        // compared with the one it replaces: 0 then 2 is a change, 2 then 2 is none.
        if (newest != 0 && std::exchange(forecast, newest) != newest) known.changed = true;
    };
    follow(known.fbase_forecast_pay, remote.isForecastPay());
    follow(known.fbase_forecast_away, remote.isForecastAway());

    if (known.changed) ServerDataManager::getInstance()->uploadLevelData(); // carries them like any request
}

void SorbelMatchDirector::gotoRate() {
    // Both are set before the platform is called, so they are ready whenever the app comes back.
    m_rateTime = engine::Clock::now();
    m_ratePending = true;
    PlatformInterface::gotoRate();
}

void SorbelMatchDirector::handleRateApp() {
    // Taking the mark away at once makes a visit count only once, even one that was too short.
    // Other returns to the foreground stop here.
    if (!std::exchange(m_ratePending, false)) return;
    constexpr int kShortestVisit = 6; // seconds; nobody rates an app in less
    // 5 seconds are too few, 6 are enough.
    if (engine::Clock::now() - m_rateTime < kShortestVisit) return;
    // The reward is for the first rating; the two records below are sent after each visit that was
    // long enough.
    if (!Settings::getBool(kHadRate)) rewardFirstRating();
    BrivaneAdjustManager::getInstance()->recordRateGame();
    BrivaneFirebaseManager::getInstance()->recordRateGame();
}

// Only the partner's store has a reward.
void SorbelMatchDirector::rewardFirstRating() {
    if (currentIapChannel() != IapChannel::TaVik) {
        Settings::setBool(kHadRate, true);
        return;
    }
    // The flag goes into the claim as its last argument instead of being set here, so that reward
    // and flag are handled in one place. The success message goes out only when the claim reports
    // true.
    const bool granted =
        CDataSave::getInstance()->claimOnce("Goods_1=1+Goods_2=2+Goods_3=1", true, AwardFrom_RateApp,
                                            [] { Transaction::settle(kHadRate, true); });
    if (granted) dk::MessageCenter::getInstance()->postMessage(Msg_RateSuccess);
}

void SorbelMatchDirector::handleMessage(std::string name, dk::MessageBase*) {
    if (name == Msg_AppWillEnterForeground) handleRateApp();
    if (name == Msg_AwardVideoRewardSuccess) CDataSave::getInstance()->increaseWatchAwardVideoCountToday(1);
}
