/*
 * Manages the periods in which a booster is free, and what using a prop costs. A period is either
 * waiting, with start at kWaiting and its length in seconds in end, or begun, with start and end
 * as moments, or empty. The map unlimitGoods is the working copy; syncUnlimitGoodsInDB packs it
 * into the player's row. Before a period is compared with the clock, followClock moves it if the
 * clock was set back. consumeFixedTypeProp asks for a running period before it takes a prop from
 * the stock.
 */
#include "storage/DataSave.h"

#include <algorithm>

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "base/json.h"
#include "base/log.h"
#include "base/misfits.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/text/Text.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "platform/StatisticManager.h"
#include "storage/AwardKinds.h"
#include "storage/Boosters.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace json = engine::json;

namespace {

constexpr int kWaiting = -1; // the start of a period whose booster is still locked
constexpr int kAllProps = 10;

int currentTime() {
    return int(dk::trueSecond());
}

bool isUnlocked(const std::string& key) {
    const int type = SorbelMatchCommon::getItemTypeWithGoodsStr(key);
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >=
           GameConfigManager::getInstance()->getPropUnlockLevel(type);
}

// Ends the waiting of a period.
void begin(SUnlimitGoods& period, int now) {
    // Turns the length in end into a moment: {-1, 1800} begun at 1000 becomes {1000, 2800}.
    period = {now, wholeAmount(double(now) + period.end)};
}

// When the clock was corrected, what was left of a period stays. True: it has moved.
bool followClock(SUnlimitGoods& period, int now) {
    // The distance by which the start lies ahead of the clock. If 3000 counts as a correction,
    // {5000, 6800} at 2000 becomes {2000, 3800}: the length of 1800 stays.
    const int64_t back = int64_t(period.start) - now;
    if (!dk::isCorrection(back)) return false;
    period = {now, wholeAmount(double(period.end) - double(back))};
    return true;
}

bool readPeriod(const json::Value& value, SUnlimitGoods& period) {
    const json::Value &start = json::member(value, "start"), &end = json::member(value, "end");
    // Both numbers are checked before either is taken, so a refused value leaves the period as it
    // was.
    if (!json::fits(start, start.IsInt()) || !json::fits(end, end.IsInt())) return false;
    period = {start.GetInt(), end.GetInt()};
    return true;
}

// What becomes of the player's own period when the server has another; true when it changed.
bool mergePeriod(SUnlimitGoods& own, SUnlimitGoods server, bool unlocked, int now) {
    const SUnlimitGoods before = own;
    if (own.start == kWaiting && server.start == kWaiting) {
        // Both ends are lengths here, and the longer one wins.
        own.end = std::max(own.end, server.end);
        if (unlocked) begin(own, now);
    } else if (own.start == kWaiting) {
        own = server;
    }
    if (unlocked) {
        // The second condition also shuts out a server period that still waits: its end is a
        // length such as 1800, far below the present second. The comparison uses the end from
        // before the merge, not that of a period begun just now.
        if (server.end > before.end && now < server.end) own = server;
        followClock(own, now);
        // A waiting period has a negative start and is spared; one that has run out is emptied.
        if (own.start > 0 && (now < own.start || now > own.end)) own = {};
    }
    return own.start != before.start || own.end != before.end;
}

} // namespace

void CDataSave::wrapUnlimitGoodsData() {
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    writer.StartObject();
    for (const auto& [key, period] : m_playerInfo->unlimitGoods) {
        writer.Key(key.c_str());
        writer.StartObject();
        writer.Key("start");
        writer.Int(period.start);
        writer.Key("end");
        writer.Int(period.end);
        writer.EndObject();
    }
    writer.EndObject();
    m_playerInfo->unlimit_goods = text.GetString();
}

// A change to the map reaches the row only through here, since the text is rebuilt from the map
// first.
void CDataSave::syncUnlimitGoodsInDB() {
    wrapUnlimitGoodsData();
    updatePlayer({{"unlimit_goods", m_playerInfo->unlimit_goods}});
}

void CDataSave::parseUnlimitGoodsData() {
    json::Document stored;
    if (m_playerInfo->unlimit_goods.empty() ||
        !json::parse(m_playerInfo->unlimit_goods, stored, "unlimit_goods")) {
        return;
    }
    const int now = currentTime();
    for (const auto& [name, value] : json::members(stored)) {
        SUnlimitGoods period;
        const std::string key = name.GetString();
        if (key.empty() || !readPeriod(value, period)) continue;
        // Must precede the next check, which would drop a period begun under a fast clock as one
        // from the future.
        followClock(period, now);
        if (period.start > 0 && (now < period.start || period.end < now)) period = {};
        m_playerInfo->unlimitGoods[key] = period;
    }
}

// Answers the seconds that the running period lasts in all; 0 for one that waits.
int CDataSave::increaseUnlimitGoodsTime(const std::string& key, float hours) {
    const std::string prop = dk::replace_all_distinct(key, "Unlimit_Goods", "Goods");
    // Checked before the map is touched, so a prop that isn't chosen before a level gets no entry.
    if (!isPropBeforeLevel(SorbelMatchCommon::getItemTypeWithGoodsStr(prop))) return 0;

    const int now = currentTime(), seconds = secondsOf(hours);
    SUnlimitGoods& period = m_playerInfo->unlimitGoods[prop];
    followClock(period, now);
    const bool running = period.start > 0 && period.start <= now && now < period.end;
    // The same addition suits both cases: a running period that ends at 5000 gets 6800 from 1800
    // more seconds, a waiting one of 600 becomes 2400.
    if (running || period.start == kWaiting) {
        period.end = wholeAmount(double(period.end) + seconds);
    } else {
        // A new period starts out waiting, and begins at once if the booster is unlocked.
        period = {kWaiting, seconds};
        if (isUnlocked(prop)) begin(period, now);
    }
    syncUnlimitGoodsInDB();
    // The whole length, not what is left: {1000, 2800} prolonged by 1800 gives 3600.
    return period.start == kWaiting ? 0 : wholeAmount(double(period.end) - period.start);
}

// Asking can change the data: the first question after the unlocking begins a waiting period, and
// one that has run out is emptied and written once. In its last second a period already answers 0.
int CDataSave::checkUnlimitGoodsRemaining(const std::string& key) {
    const auto found = m_playerInfo->unlimitGoods.find(key);
    if (found == m_playerInfo->unlimitGoods.end()) return 0;
    SUnlimitGoods& period = found->second;
    const int now = currentTime();
    if (period.start == kWaiting) {
        if (!isUnlocked(key)) return 0;
        begin(period, now);
        syncUnlimitGoodsInDB();
    }
    followClock(period, now);
    if (now >= period.start && now <= period.end) return period.end - now;
    if (period.start > 0) {
        period = {};
        syncUnlimitGoodsInDB();
    }
    return 0;
}

int CDataSave::checkUnlimitGoodsRemaining(int type) {
    return checkUnlimitGoodsRemaining(goodsKeyOf(type));
}

void CDataSave::goodsDataSyncWithJsonUnlimit(const rapidjson::Value& unlimitGoods) {
    const int now = currentTime();
    bool changed = false;
    for (auto& [key, period] : m_playerInfo->unlimitGoods)
        changed |= followClock(period, now); // it may have run by a wrong clock
    for (const auto& [name, value] : json::members(unlimitGoods)) {
        const std::string key = json::toText(name);
        SUnlimitGoods server;
        if (!isGoodsKey(key) || !readPeriod(value, server)) {
            engine::logLine("The server's free time for \"%s\" can't be read", key.c_str());
            continue;
        }
        const bool unlocked = isUnlocked(key);
        const auto [entry, created] = m_playerInfo->unlimitGoods.try_emplace(key, server);
        // A period that this save didn't have yet has nothing to merge with, but it may have to
        // begin.
        if (created && unlocked && server.start == kWaiting) begin(entry->second, now);
        changed |= created || mergePeriod(entry->second, server, unlocked, now);
    }
    if (!changed) return;
    syncUnlimitGoodsInDB();
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateUnlimitGoods);
}

bool CDataSave::isPropUnlimit(GoodsTypeEnum type) {
    return m_unlimitProps[type];
}

void CDataSave::setUnlimitPropWithLevel(int, int) {
    // Neither level nor any other argument plays a part: isPropUnlimit answers false for types 1
    // to 10 afterwards.
    for (int type = 1; type <= kAllProps; ++type)
        m_unlimitProps[GoodsTypeEnum(type)] = false;
}

int CDataSave::getGiftAddStep() const {
    return playedLevel.giftAddStep;
}

void CDataSave::setGiftAddStep(int step) {
    playedLevel.giftAddStep = step;
}

std::string CDataSave::getGiftAddAward() const {
    return playedLevel.giftAddAward;
}

void CDataSave::setGiftAddAward(std::string award) {
    playedLevel.giftAddAward = std::move(award);
}

bool CDataSave::checkUseLimittimeGoods(int type) {
    return std::ranges::count(playedLevel.limittimeGoods, type) > 0;
}

std::map<int, int> CDataSave::getSelectItemTakeInGame() {
    return playedLevel.selectedItems;
}

std::vector<int> CDataSave::consumeItemTakeInGame() {
    std::vector<int> paid;
    Transaction whole(getSqliteDataSave());
    // The selection is emptied as it is taken, so a second call finds nothing to pay for.
    for (const auto& [type, count] : std::exchange(playedLevel.selectedItems, {}))
        if (consumeFixedTypeProp(type, count)) paid.push_back(type);
    // If the commit fails, no prop counts as paid, whatever the loop has gathered.
    return whole.commit() ? paid : std::vector<int>{};
}

// Free are a prop that the level gives, one whose free time ran when the level was entered, and one whose
// free time runs now; the others cost.
bool CDataSave::consumeFixedTypeProp(int type, int n) {
    using DailyTasks = UserDataActivityDailyTasks;
    statisLevelInfo.usedHelperCount += n;
    if (isPropUnlimit(GoodsTypeEnum(type))) return true;

    std::vector<int>& free = playedLevel.limittimeGoods;
    // An entry is good for one call and is erased below; the next use of that type goes the way of
    // the paid ones.
    const auto limited = std::ranges::find(free, type);
    const bool paid = limited == free.end();
    if (paid) {
        if (checkUnlimitGoodsRemaining(type) > 0) return true;
        // Too small a stock refuses the whole amount; with 2 left, a call for 3 takes none.
        if (getFixedTypePropCount(type) < n) return false;
        Transaction payment(getSqliteDataSave());
        decreaseFixedIdGoods(goodsKeyOf(type), n, true);
        if (!payment.commit()) return false; // the player still has it
    } else {
        free.erase(limited);
    }

    UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_UseProp);
    // A prop from limittimeGoods counts as one taken before the level, whatever its type. The
    // range below relies on the order of the enum, from GoodsType_Swap to GoodsType_Cross, and
    // counts 1 for any n.
    if (!paid || isPropBeforeLevel(type))
        DailyTasks::getInstance()->completeTask(DailyTasks::TaskType_PropBeforeLevel, n);
    else if (type >= GoodsType_Swap && type <= GoodsType_Cross)
        DailyTasks::getInstance()->completeTask(DailyTasks::TaskType_PropInLevel, 1);
    return true;
}
