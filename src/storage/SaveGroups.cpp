/*
 * Stores what sets one player's game apart from another's: test groups, switches from the login
 * reply, progress in event periods and used exchange codes. The groups live as one text in the
 * player's row and as a map for lookups. The switches are fields in memory that a reply overwrites
 * where it has a value. Event periods and codes have tables of their own, and an event query hands
 * back its rows through the shared m_activityInfo.
 */
#include "storage/DataSave.h"

#include "base/json.h"
#include "core/text/Text.h"
#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/PlayerInfo.h"

namespace json = engine::json;

namespace {

// The countdown of an offer that ends sooner is not worth showing.
constexpr int kShortestOffer = 30;

// Ties a key of the reply to the field it sets. The pointer to member needs no object;
// `switches.*field` applies it to one, so a single loop serves them all.
struct Switch {
    const char* key;
    bool SGameSwitchData::* field;
};
// A switch that is not listed here is not read from the reply.
constexpr Switch kSwitches[] = {
    {"ads_banner", &SGameSwitchData::ads_banner},
    {"ads_interstitial", &SGameSwitchData::ads_interstitial},
    {"ads_native", &SGameSwitchData::ads_native},
    {"ads_gift", &SGameSwitchData::ads_gift},
    {"ads_removeTips", &SGameSwitchData::ads_removeTips},
    {"iap_activity_2", &SGameSwitchData::iap_activity_2},
    {"iap_vip", &SGameSwitchData::iap_vip},
    {"popup_facebookshare", &SGameSwitchData::popup_facebookshare},
    {"popup_iapgetenergy", &SGameSwitchData::popup_iapgetenergy},
    {"popup_fanpage", &SGameSwitchData::popup_fanpage},
};

struct Number {
    const char* key;
    int SGameSwitchData::* field;
};
// The keys have to be spelt as in the reply, which is not always how the field is spelt:
// "ads_pauserate" sets ads_pauseRate.
constexpr Number kNumbers[] = {
    {"dailyStage", &SGameSwitchData::dailyStage},
    {"ads_pauserate", &SGameSwitchData::ads_pauseRate},
    {"ads_overrate", &SGameSwitchData::ads_overRate},
    {"ads_giftadrate", &SGameSwitchData::ads_giftAdRate},
};

} // namespace

// --- A/B groups ---

void CDataSave::refreshAbTestData(const std::vector<std::pair<std::string, std::string>>& groups) {
    std::string text;
    for (const auto& [name, group] : groups) {
        // The groups {"a", "1"} and {"b", "2"} become "a=1+b=2", the form that parseAbTestData
        // takes apart again.
        text += (text.empty() ? "" : "+") + name + "=" + group;
        m_playerInfo->abTests[name] = group;
        StatisticManager::getInstance()->statisticAbTest(name, group);
    }
    m_playerInfo->ab_test = text;
    updatePlayer({{"ab_test", text}});
}

void CDataSave::parseAbTestData() {
    std::vector<std::string> items;
    dk::split(m_playerInfo->ab_test, items, "+");
    for (const std::string& item : items) {
        std::string name, group;
        dk::split(item, name, group, "=");
        // An item without a name is dropped; of two with the same name the later one counts.
        if (!name.empty()) m_playerInfo->abTests[name] = group;
    }
}

std::string CDataSave::checkTestAorB(const std::string& name) const {
    const auto found = m_playerInfo->abTests.find(name);
    // A player who is in no group of a test is treated as group A.
    return found == m_playerInfo->abTests.end() ? TestAB_A : found->second;
}

std::string CDataSave::checkLevelTestAorB() {
    const std::string chosen = Switch_Game_Test ? engine::Settings::getText(Debug::kLevelGroupKey) : "";
    // The group from the settings counts only if it is exactly one of the two; anything else falls
    // through to the analytics' group.
    if (chosen == TestAB_A || chosen == TestAB_B) return chosen;
    return GameAnalyticsManager::getInstance()->getLeveTestAB();
}

// --- Server switches ---

void CDataSave::parseSetPersonalActivityData(const rapidjson::Value& reply) {
    SGameSwitchData& switches = getGameSwitchData();
    // The present value is the fallback, so a reply without the key changes nothing.
    for (const auto& [key, field] : kSwitches)
        switches.*field = json::getBool(reply, key, switches.*field);
    for (const auto& [key, field] : kNumbers)
        switches.*field = json::getInt(reply, key, switches.*field);

    // The sale is over once a login no longer has it. In its last seconds it is left to its countdown.
    const json::Value& sale = json::member(reply, "iap_activity_3");
    // No sale in the reply gives 0 and removes the countdown; 500 starts one of 500 seconds. With
    // 20, or with the fallback of 30 for an unreadable value, neither branch runs and a countdown
    // under way goes on.
    const int seconds = sale.IsNull() ? 0 : json::toInt(sale, kShortestOffer);
    if (seconds > kShortestOffer)
        TimeRecover::getInstance()->addRecover(switches.iapActivity3RecoverId, seconds, 0);
    else if (seconds <= 0)
        TimeRecover::getInstance()->removeRecover(switches.iapActivity3RecoverId);
}

// --- Event periods ---

void CDataSave::increaseActivityInfoInDB(StrDataCollected& record) {
    execSQL("INSERT INTO activityinfo(userid, actid, period, count, attendingaward, rankaward) "
            "VALUES(?, ?, ?, ?, ?, ?)",
            {m_playerID, record.id, record.period, record.count, record.attendingAward, record.rankAward});
}

void CDataSave::updateActivityInfoInDB(StrDataCollected& record) {
    // Player, event and period together pick the row. If increaseActivityInfoInDB has not added it
    // yet, this changes nothing.
    execSQL("UPDATE activityinfo SET count = ?, attendingaward = ?, rankaward = ? "
            "WHERE userid = ? AND actid = ? AND period = ?",
            {record.count, record.attendingAward, record.rankAward, m_playerID, record.id, record.period});
}

// The record may hold the next contest by now.
void CDataSave::closeContest(int period) {
    // The row is marked in any case, the record in memory only while it is still about this
    // period.
    if (DataCollectedLine.period == period) DataCollectedLine.rankAward = 1;
    execSQL("UPDATE activityinfo SET rankaward = 1 WHERE userid = ? AND actid = ? AND period = ?",
            {m_playerID, StrDataCollected::kContest, period});
}

CDataSave::ActivityInfoRows& CDataSave::queryActivityInfo(int actid, int period) {
    // The result is a reference to this one list, so it holds only until the next query clears it.
    m_activityInfo.clear();
    Common::loadTable(m_sqlite.get(), "activityinfo",
                      "SELECT count, attendingaward, rankaward FROM activityinfo "
                      "WHERE userid = ? AND actid = ? AND period = ?",
                      queryActivityInfoCallfunc, {m_playerID, actid, period});
    return m_activityInfo;
}

int CDataSave::queryActivityInfoCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    // The callback is static and has no object of its own, hence the way through getInstance. Each
    // row becomes a map from column name to text.
    auto& texts = getInstance()->m_activityInfo.emplace_back();
    for (int i = 0; i < columns; ++i)
        texts[names[i]] = row.text(i);
    return 0;
}

// --- Exchange codes ---

bool CDataSave::getExchangeCodeExist(const std::string& code) {
    // No player is asked for, so a code used by one player counts as used for all players in this
    // database.
    return getDataCount("SELECT count(*) FROM exchangecode WHERE code = ?", {code}) > 0;
}

void CDataSave::recordExchangeCode(const std::string& code, const std::string& productid) {
    execSQL("INSERT INTO exchangecode (code, productid) VALUES (?, ?)", {code, productid});
}
