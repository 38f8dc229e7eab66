/*
 * Turns game happenings into GameAnalytics events: common events from the table, steps of the
 * first levels, purchases, level results and goods. Common events go either through
 * completeProgressEvent, which lets the steps through in rising order only, or straight out as
 * design events. The place in the steps and the last remote values are kept in Settings and
 * outlive a restart, while the A/B group is held in memory. setNewUser closes the steps for
 * players who are not new and have none recorded yet.
 */
#include "platform/analytics/GameAnalyticsManager.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>

#include "base/settings.h"
#include "core/Screens.h"
#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/GameAnalyticsEvents.h"

using engine::Settings;

namespace {

constexpr char KEY_LOCAL_GUIDE[] = "key_local_guide"; // the next step that still counts

// The position is the step number, counted from 1, and both the sent id and the saved progress
// rely on it. Inserting or moving an entry therefore shifts the meaning of numbers already stored
// on devices.
constexpr const char* PROGRESSNAMELIST[] = {
    "Launch",       "ClickBtn_Accept", "StartLevel_1",     "ComLevel_1",    "StartLevel_2",
    "ComLevel_2",   "StartLevel_3",    "ComLevel_3",       "GiftLevel_4",   "StartLevel_4",
    "ComLevel_4",   "StartLevel_5",    "ComLevel_5",       "StartLevel_6",  "ClaimUnlockProp_6",
    "ComLevel_6",   "StartLevel_7",    "CompleteNGProp_7", "ComLevel_7",    "StartLevel_8",
    "ComLevel_8",   "StartLevel_9",    "ComLevel_9",       "StartLevel_10", "ComLevel_10",
    "GiftLevel_11",
};
constexpr int kStepCount = std::size(PROGRESSNAMELIST);

void sendCommonEvent(const GameAnalyticsEvent& event, const std::string& name) {
    if (event.route == GameAnalyticsEvent::Step)
        GameAnalyticsManager::getInstance()->completeProgressEvent(name);
    else
        DKGameAnalytics::addDesignEventWithEventId(name, 1);
}

// Only normal stages carry the group, which keeps the results of groups A and B apart.
std::string progressionName(StageTypeEnum stageType, const std::string& abGroup) {
    const std::string name = CDataGame::transStageTypeEnum(stageType);
    return stageType == StageType_Normal ? name + "_" + abGroup : name;
}

} // namespace

GameAnalyticsManager* GameAnalyticsManager::getInstance() {
    static auto* manager = new GameAnalyticsManager();
    return manager;
}

void GameAnalyticsManager::gaCommonEvent(GA_Type_Enum kind) {
    const GameAnalyticsEvent* event = findGameAnalyticsEvent(kind);
    // An event whose format wants numbers is dropped here, as there would be nothing to fill them
    // with.
    if (event && event->valueCount() == 0) sendCommonEvent(*event, eventName(event->format, event->category));
}

void GameAnalyticsManager::gaCommonEvent(GA_Type_Enum kind, std::initializer_list<int> values) {
    const GameAnalyticsEvent* event = findGameAnalyticsEvent(kind);
    const int needed = event ? event->valueCount() : 0;
    if (needed == 0 || static_cast<int>(values.size()) < needed) return;
    // Passes the first and the last needed number. With one placeholder both are the same value
    // and the surplus argument is ignored; with two they are the first and second. A format with
    // three would need another way.
    sendCommonEvent(*event,
                    eventName(event->format, event->category, *values.begin(), values.begin()[needed - 1]));
}

// A step may be skipped but not made up for: if step 2 is next and "ComLevel_1" arrives,
// "NG1_004_ComLevel_1" is sent, 5 is saved, and steps 2 and 3 no longer count. An unknown name
// gives kStepCount + 1 and is ignored.
void GameAnalyticsManager::completeProgressEvent(const std::string& stepName) {
    const auto* found = std::ranges::find(PROGRESSNAMELIST, stepName);
    const int step = static_cast<int>(found - PROGRESSNAMELIST) + 1;
    if (step > kStepCount || step < Settings::getInt(KEY_LOCAL_GUIDE, 1)) return;
    const std::string id = eventName("%s_%03d_%s", Event_ID_Progress, step, stepName.c_str());
    DKGameAnalytics::addDesignEventWithEventId(id);
    StatisticManager::getInstance()->statisticGuidance(id);
    Settings::setInt(KEY_LOCAL_GUIDE, step + 1);
}

void GameAnalyticsManager::setNewUser(bool isNew) {
    // A saved 1 means that no step was recorded; a player already under way keeps their place.
    if (!isNew && Settings::getInt(KEY_LOCAL_GUIDE, 1) == 1)
        Settings::setInt(KEY_LOCAL_GUIDE, kStepCount + 1);
}

void GameAnalyticsManager::addBusinessEventWithCurrency(const std::string& productId, float price,
                                                        const std::string& receipt) {
    // Rounding matters: 4.99 as a float times 100 lies just below 499, and a plain cast would give
    // 498.
    const int cents = static_cast<int>(std::lround(price * 100));
    DKGameAnalytics::addBusinessEventWithCurrency("USD", cents, "IAP", productId, screens().sceneName(),
                                                  receipt);
}

void GameAnalyticsManager::addGoldEventWithPayfor(const std::string& purpose, int price) {
    DKGameAnalytics::addDesignEventWithEventId(
        eventName("%s_%s(%d)", Event_ID_GoldUse, purpose.c_str(), price), 1);
}

void GameAnalyticsManager::recordLevelStart(StageTypeEnum stageType, int level, const std::string& abGroup) {
    DKGameAnalytics::addLevelStart(progressionName(stageType, abGroup), std::to_string(level));
}

void GameAnalyticsManager::recordLevelComplete(StageTypeEnum stageType, int level, const std::string& abGroup,
                                               int score) {
    DKGameAnalytics::addLevelComplete(progressionName(stageType, abGroup), std::to_string(level), score);
}

void GameAnalyticsManager::recordLevelFail(StageTypeEnum stageType, int level, const std::string& abGroup) {
    DKGameAnalytics::addLevelFail(progressionName(stageType, abGroup), std::to_string(level));
}

// The goods come as "name=count" joined by "+": "Gold=100+EnergyTime=1800" sends 100 for Gold and
// 1 for EnergyTime.
void GameAnalyticsManager::recordGetEveryGoods(const std::string& prefix, const std::string& goods) {
    std::vector<std::string> items;
    dk::split(goods, items, "+");
    for (const std::string& item : items) {
        std::string name, count;
        dk::split(item, name, count, "=");
        // Time is given in seconds, which would drown the counts.
        const bool isTime = name == "EnergyTime" || name.starts_with("Unlimit_Goods");
        const double value = isTime ? 1 : std::strtod(count.c_str(), nullptr);
        // Converting a double that does not fit an int is undefined, so negative, huge and
        // not-a-number values are sent as 0.
        const bool sound = value >= 0 && value < 1e9;
        DKGameAnalytics::addDesignEventWithEventId(prefix + "_" + name, sound ? static_cast<int>(value) : 0);
    }
}

void GameAnalyticsManager::recordUseGoods(StageTypeEnum stageType, const std::string& goodsName) {
    DKGameAnalytics::addDesignEventWithEventId(CDataGame::transStageTypeEnum(stageType) + "_" + goodsName);
}

std::string GameAnalyticsManager::getLeveTestAB() {
    if (m_levelGroup.empty()) renewLevelGroup();
    return m_levelGroup;
}

// Any answer but "B" means group A, so the group is never empty afterwards and getLeveTestAB asks
// only once. The result is true only when an earlier group was replaced, not on the first reading.
bool GameAnalyticsManager::renewLevelGroup() {
    const std::string last = m_levelGroup;
    m_levelGroup = DKGameAnalytics::getRemoteConfigsValueAsString("LevelAB", "A") == "B" ? "B" : "A";
    return !last.empty() && m_levelGroup != last;
}

// Only the last value of each key is remembered, so a repeat is silent but a return to an older
// value is sent again. Keys other than the two below are stored without being sent.
void GameAnalyticsManager::addRemoteConfigInfo(const std::string& key, const std::string& value) {
    const std::string handled = "GameAnalyticsManager_" + key;
    if (Settings::getText(handled) == value) return;
    Settings::setText(handled, value);
    const std::string dimension = key + "_" + value;
    if (key == "spend") DKGameAnalytics::addCustomDimensionsSpend(dimension);
    if (key == "churn") DKGameAnalytics::addCustomDimensionsChurn(dimension);
}
