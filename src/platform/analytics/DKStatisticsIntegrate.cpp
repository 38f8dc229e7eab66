/*
 * Measures how long the account has existed and how long the game has been played, and sends
 * milestone events while the matching time window is open. A timer drives update, which counts
 * whole seconds: each one refreshes the times, and each tenth one saves the online total and
 * checks the online and return milestones. Gameplay calls such as passNormalLevel use the times
 * left by the last tick. One-time events are guarded by flags in Settings, so they stay sent after
 * a restart.
 */
#include "platform/analytics/DKStatisticsIntegrate.h"

#include <algorithm>

#include "base/settings.h"
#include "base/timers.h"
#include "core/time/Days.h"
#include "platform/analytics/AdjustTokens.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/DataSave.h"
#include "storage/SaveCounters.h"

using engine::Settings;

namespace {

constexpr int64_t kHour = dk::one_hour_second;
constexpr int64_t kDay = dk::one_day_second;

constexpr int kLevels[] = {10, 20, 30, 50, 70, 100, 200};
constexpr int kCounts[] = {3, 5, 10, 15, 20, 30, 50}; // of continues and of videos
constexpr int kOnlineMinutes[] = {20, 30, 40, 60, 90, 120};

constexpr char kPrefix[] = "DKStatisticsIntegrate_";

// Milestones match exactly: level 20 counts, while level 21 does not make up for a missed 20.
bool contains(const auto& list, int value) {
    return std::ranges::find(list, value) != std::end(list);
}

} // namespace

DKStatisticsIntegrate* DKStatisticsIntegrate::getInstance() {
    // The static initializer runs once, so the timer is registered once however often the instance
    // is asked for.
    static DKStatisticsIntegrate* instance = [] {
        auto* made = new DKStatisticsIntegrate();
        made->init();
        return made;
    }();
    return instance;
}

void DKStatisticsIntegrate::init() {
    engine::Timers::every(this, "update", 1.0f / 60, [this](float dt) { update(dt); });
    const std::string installKey = std::string(kPrefix) + "InstallSecond";
    if (Settings::getText(installKey).empty())
        Settings::setText(installKey, std::to_string(dk::currentSecond()));
}

// Loads the online total of earlier runs. Until then it is -1, which keeps calculateTimes from
// counting and saveTimes from overwriting the stored total.
void DKStatisticsIntegrate::setLoginFirstSecond(int64_t creationSecond) {
    m_creationSecond = creationSecond;
    m_onlineSeconds = Settings::getInt(std::string(kPrefix) + "LoginAccSecond");
}

// At most one second counts in a frame; a long frame leaves the rest to those after it.
void DKStatisticsIntegrate::update(float dt) {
    // Three frames of 0.4 s make 1.2: one second is counted and 0.2 is carried over, so no time is
    // lost to rounding.
    m_partOfSecond += dt;
    if (m_partOfSecond <= 1) return;
    m_partOfSecond -= 1;
    ++m_secondCount;
    handleWithCycle_1S();
    if (m_secondCount % 10 == 0) handleWithCycle_10S();
}

void DKStatisticsIntegrate::handleWithCycle_1S() {
    calculateTimes(1);
}

void DKStatisticsIntegrate::handleWithCycle_10S() {
    saveTimes();
    statisticsOnline();
}

// Online time is added up, but the account's age is taken from the clock each time, so hours spent
// outside the game count too. A clock set before the creation time gives 0, not a negative age.
// Days are a difference of day numbers, so day 1 can begin well before 24 hours have passed.
void DKStatisticsIntegrate::calculateTimes(int seconds) {
    if (m_onlineSeconds >= 0) m_onlineSeconds += seconds;
    if (m_creationSecond <= 0) return;
    m_elapsedSeconds = std::max<int64_t>(0, dk::currentSecond() - m_creationSecond);
    m_elapsedDays = std::max(0, dk::getDayNowIndex() - static_cast<int>(m_creationSecond / kDay));
}

void DKStatisticsIntegrate::saveTimes() {
    if (m_onlineSeconds >= 1) Settings::setInt(std::string(kPrefix) + "LoginAccSecond", m_onlineSeconds);
}

// Asking also uses up the key, so callers test the time window first; the other way round, a
// closed window would burn the flag without an event. The keys are stored, so renaming one lets
// its event go out again.
bool DKStatisticsIntegrate::checkAndSetUserDefault(const std::string& key) {
    if (Settings::getBool(kPrefix + key)) return false;
    Settings::setBool(kPrefix + key, true);
    return true;
}

void DKStatisticsIntegrate::LogEvent(const StatisticsLogData& event) {
    // The check is needed here because DKAdjust passes an empty token on.
    if (!event.adjustToken.empty()) DKAdjust::LogEvent(event.adjustToken);
    if (!event.firebaseName.empty()) DKFirebase::LogEvent(event.firebaseName);
}

void DKStatisticsIntegrate::showInterstitialAd() {
    LogEvent({kFunnelInterstitial, "interstitial"});
}

// The windows overlap: level 5 passed after one hour sends both the 2-hour and the 24-hour event,
// after five hours only the second. The level milestones below have no flag, so passing level 10
// twice on the first day sends its event twice.
void DKStatisticsIntegrate::passNormalLevel(int level) {
    const int64_t elapsed = m_elapsedSeconds;
    if (level == 5) {
        if (elapsed <= 2 * kHour && checkAndSetUserDefault("Level5_Hour2"))
            LogEvent({kFunnelLevel5Hour2, "h2level5"});
        if (elapsed <= kDay && checkAndSetUserDefault("Level5_Hour24"))
            LogEvent({kFunnelLevel5Hour24, "h24level5"});
    }
    if (elapsed <= kDay && contains(kLevels, level)) LogEvent({"", "onedlevel" + std::to_string(level)});
}

void DKStatisticsIntegrate::rebornTimes(int count) {
    if (m_elapsedSeconds <= kDay && contains(kCounts, count))
        LogEvent({"", "onedreborn" + std::to_string(count)});
}

void DKStatisticsIntegrate::showRewardAd() {
    const int64_t elapsed = m_elapsedSeconds;
    if (elapsed <= 2 * kHour && checkAndSetUserDefault("ReardAd_Hour2"))
        LogEvent({kFunnelVideoHour2, "h2rv1"});
    if (elapsed <= 6 * kHour && checkAndSetUserDefault("ReardAd_Hour6"))
        LogEvent({kFunnelVideoHour6, "h6rv1"});
    if (elapsed <= kDay && checkAndSetUserDefault("ReardAd_Hour24")) LogEvent({kFunnelVideoHour24, "h24rv1"});
    // The counter is only read here, so whether the current video is included depends on the
    // caller having counted it first.
    const int count = CDataSave::getInstance()->getFixedTypeCountTimes(Counter_RewardVideos);
    if (elapsed <= kDay && contains(kCounts, count)) LogEvent({"", "onedvideo" + std::to_string(count)});
}

// Before the login the ages are -1 and the online time is -1, so none of these conditions holds.
void DKStatisticsIntegrate::statisticsOnline() {
    const int64_t elapsed = m_elapsedSeconds;
    if (elapsed >= kDay && elapsed < 2 * kDay && checkAndSetUserDefault("Launch_Hour24_48"))
        LogEvent({kFunnelLaunchHour24, "h24startgame"});
    if (m_elapsedDays == 1 && checkAndSetUserDefault("Launch_Day2"))
        LogEvent({kFunnelLaunchDay2, "day2startgame"});
    if (elapsed > kDay) return;
    // The total covers all runs: 45 minutes played in several sessions reach 20, 30 and 40. The
    // name serves as both flag and event, so each goes out once.
    for (const int minutes : kOnlineMinutes) {
        const std::string name = "oned" + std::to_string(minutes) + "min";
        if (m_onlineSeconds >= minutes * 60 && checkAndSetUserDefault(name)) LogEvent({"", name});
    }
}
