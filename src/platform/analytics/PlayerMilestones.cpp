/*
 * Decides when a player's milestone is sent and hands its name to the service through sendName(),
 * which each manager implements with its own bridge. The record functions use send() for each
 * time, once() for a single time and firstOfDay() for once a day. The marks of the last two carry
 * the manager's prefix in the settings, so the services count apart. Names depend on the store
 * channel, so checkFirebaseFlag() and checkAdjustFlag() have to run before the events that need
 * them.
 */
#include "platform/analytics/PlayerMilestones.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/log.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "gamedata/DataGame.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/AwardKinds.h"

using engine::Settings;

namespace {

constexpr int kFirstGoldThreshold = 300;
constexpr int kGoldThresholdStep = 100;
constexpr float kLongSession = 335; // seconds

// The price point of a store product: its type, and its number within the type.
std::optional<Milestone> pricePoint(int itemType, int itemNumber) {
    // Relies on the price points standing in the enum in the order of the item numbers: type 1,
    // number 3 gives Price1_99 plus 2, which is Price9_99. A milestone put between them would
    // shift the rest.
    const auto nth = [&](Milestone first) {
        return static_cast<Milestone>(static_cast<int>(first) + itemNumber - 1);
    };
    if (itemType == 1 && itemNumber >= 1 && itemNumber <= 7) return nth(Milestone::Price1_99);
    if (itemType == 10 && itemNumber >= 1 && itemNumber <= 2) return nth(Milestone::PriceExtra2_99);
    if (itemType == 3 && itemNumber == 42) return Milestone::FirstPurchaseGift;
    if (itemType == 3 && itemNumber == 1) return Milestone::PromotionalOffer;
    return std::nullopt;
}

} // namespace

// The mark belongs to the key and not to the name, so an event already marked stays silent even
// after the names change with the channel.
void PlayerMilestones::once(const std::string& key, const std::string& name) {
    if (Settings::getBool(m_prefix + key)) return;
    sendName(name);
    Settings::setBool(m_prefix + key, true);
}

void PlayerMilestones::firstOfDay(const std::string& key, Milestone milestone) {
    const int today = dk::getDayNowIndex();
    // Tests for the same day, not for a later one: a day index below the stored one sends too.
    if (Settings::getInt(m_prefix + key) == today) return;
    send(milestone);
    Settings::setInt(m_prefix + key, today);
}

void PlayerMilestones::recordIapTimes(int count) {
    // A higher count catches up on what was not marked yet: with no marks set, 4 sends the first
    // and the third purchase.
    if (count >= 1) once("iapTimes1", Milestone::FirstPurchase);
    if (count >= 3) once("iapTimes3", Milestone::ThirdPurchase);
    if (count >= 5) once("iapTimes5", Milestone::FifthPurchase);
}

void PlayerMilestones::recordIapData(int itemType, int itemNumber) {
    const auto price = pricePoint(itemType, itemNumber);
    // A price point without a name on this channel is dropped here, since send() itself passes
    // empty names on.
    if (price && !m_names[*price].empty()) send(*price);
}

void PlayerMilestones::recordGoldConsumeSuccess(int gold) {
    send(Milestone::GoldSpent);
    const std::string totalKey = m_prefix + "Total_Consume_Gold", nextKey = m_prefix + "Next_LogEventGold";
    // Added as double because the sum of two ints could overflow before wholeAmount() gets it.
    const int total = wholeAmount(double(Settings::getInt(totalKey)) + gold);
    const int next = Settings::getInt(nextKey, kFirstGoldThreshold);
    Settings::setInt(totalKey, total);
    // With 290 spent, the limit at 300 and a spend of 250, the total is 540: one event, and the
    // limit goes to 400. The next spend of 1 makes 541 and sends again, with the limit then at
    // 500.
    if (total < next) return;
    send(Milestone::GoldThreshold);
    // One step for each spend, however large.
    Settings::setInt(nextKey, wholeAmount(double(next) + kGoldThresholdStep));
}

void PlayerMilestones::recordGoldBuyItemTimes(int count) {
    // Exact counts, unlike the purchases: a fifth item that was not reported as 5 is not made up
    // for at 6.
    if (count == 1) once("buyItem1", Milestone::FirstItemForGold);
    if (count == 5) once("buyItem5", Milestone::FifthItemForGold);
}

void PlayerMilestones::recordGameLaunch() {
    send(Milestone::Launch);
    once("GameLaunchUser", Milestone::FirstLaunch);
}

void PlayerMilestones::recordBindFacebook() {
    send(Milestone::FacebookBinding);
    once("bindFacebook", Milestone::FirstFacebookBinding);
}

void PlayerMilestones::recordShareToFacebookTimes(int count) {
    send(Milestone::Share);
    if (count == 1) once("shareFacebook1", Milestone::FirstShare);
}

void PlayerMilestones::recordRateGame() {
    once("RateGame", Milestone::Rating);
}

void PlayerMilestones::recordWatchAwardVideoTimes(int count) {
    send(Milestone::RewardVideo);
    if (count == 1) once("awardVideo1", Milestone::FirstRewardVideo);
}

void PlayerMilestones::recordWatchInterVideo() {
    firstOfDay("watchInterVideoDate", Milestone::InterstitialOfDay);
    send(Milestone::Interstitial);
}

void PlayerMilestones::recordLoginPlayDays(int day) {
    if (day <= 2) return;
    send(Milestone::CheckInDay);
    once("loginDays3", Milestone::ThreeCheckInDays);
}

void PlayerMilestones::recordCompleteLevel(int level) {
    // Only levels in the channel's list count, and a replay finds its mark set, as the key holds
    // the level number.
    const auto found = std::ranges::find(m_names.levels, level, &std::pair<int, std::string>::first);
    if (found != m_names.levels.end()) once("completeLevel" + std::to_string(level), found->second);
}

void PlayerMilestones::recordRebornTimes(int count) {
    if (count == 1) once("goldReborn1", Milestone::FirstGoldReborn);
    if (count == 3) once("goldReborn3", Milestone::ThirdGoldReborn);
    firstOfDay("rebornDate", Milestone::GoldRebornOfDay);
    send(Milestone::GoldReborn);
}

void PlayerMilestones::recordGameRunningTime(float seconds) {
    const bool isLong = seconds >= kLongSession;
    // Sends only on the change from short to long. Called with 334, 335, 400, 10 and 335, it sends
    // twice, at each 335, because the 10 resets the flag.
    if (!std::exchange(m_isLongSession, isLong) && isLong) send(Milestone::SessionLength);
}

BrivaneFirebaseManager::BrivaneFirebaseManager()
    : PlayerMilestones("Firebase_") {
    // Puts the level list in place before the channel is known, so a listed level finished early
    // already sets its mark.
    m_names = firebaseNames(IapChannel::FLAG_Error);
}

BrivaneFirebaseManager* BrivaneFirebaseManager::getInstance() {
    static auto* manager = new BrivaneFirebaseManager();
    return manager;
}

void BrivaneFirebaseManager::checkFirebaseFlag() {
    const int channel = currentIapChannel();
    if (channel == IapChannel::FLAG_Error)
        engine::logLine("checkFirebaseFlag() faild!");
    else
        m_names = firebaseNames(channel);
}

void BrivaneFirebaseManager::sendName(const std::string& name) {
    DKFirebase::LogEvent(name);
}

void BrivaneFirebaseManager::recordIapSuccess(float price) {
    DKFirebase::Event_IapSuccess(price);
}

void BrivaneFirebaseManager::recordIapSubscription() {
    send(Milestone::Subscription);
}

void BrivaneFirebaseManager::recordRemote(const std::string& name) {
    DKFirebase::LogEvent(name);
}

void BrivaneFirebaseManager::setUserProperty(const std::string& name, const std::string& value) {
    DKFirebase::setUserProperty(name, value);
}

void BrivaneFirebaseManager::recordUseItem() {
    DKFirebase::LogEvent("useitem");
}

BrivaneAdjustManager* BrivaneAdjustManager::getInstance() {
    static auto* manager = new BrivaneAdjustManager();
    return manager;
}

void BrivaneAdjustManager::checkAdjustFlag() {
    const int channel = currentIapChannel();
    if (channel == IapChannel::FLAG_Error)
        engine::logLine("checkAdjustFlag() faild!");
    else
        m_names = adjustTokens(channel);
}

void BrivaneAdjustManager::sendName(const std::string& name) {
    DKAdjust::LogEvent(name);
}

void BrivaneAdjustManager::recordIapSuccess(float price) {
    DKAdjust::Event_IapSuccess(price);
}

void BrivaneAdjustManager::recordRebornPromotion(int offer) {
    if (offer == 1) send(Milestone::RebornOffer1);
    if (offer == 2) send(Milestone::RebornOffer2);
}

void BrivaneAdjustManager::recordSessionStart() {
    if (!m_names[Milestone::SessionStart].empty()) send(Milestone::SessionStart);
}

void BrivaneAdjustManager::addRemoteConfigInfo(const std::string& key, const std::string& value) {
    // Only the exact text "true" sends, and no mark is kept, so a forecast that arrives twice is
    // sent twice.
    if (value != "true") return;
    if (key == "churn") send(Milestone::ChurnForecast);
    if (key == "spend") send(Milestone::SpendForecast);
}

void BrivaneAdjustManager::buyPiggyBank(int pigLevel) {
    if (pigLevel == 1) send(Milestone::PiggyBank);
}
