/*
 * Counts the player's steps in the coin tasks, keeps the counts in a stored row and claims the
 * coins. A server entry passes through readConfiguration into the global record, then
 * loadActivityDataTask merges the row's counts into it. completeTask raises a count, uploads and
 * stores it; getTaskAward sends a claim, and the reply handler grants the award. Steps are ignored
 * until the server has been heard, which cycling shows by being 0 or more. Coins for new levels
 * have no task in the list and go through LevelClaim instead.
 */
#include "events/coins/UserDataActivitySorbelCoinTask.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "base/misfits.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivityMoment.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

StrDataActivitySorbelCoinTask DataActivitySorbelCoinTask;

namespace {

constexpr EventRow kRow("activity_fourteen_info");

// Sharing has no entry here, so its claim reports no event.
constexpr std::pair<int, GA_Type_Enum> kClaimEvents[] = {
    {SorbelCoinTask_UseProp, GA_GetSorbelCoin_UserItem},
    {SorbelCoinTask_ContinueAfterAd, GA_GetSorbelCoin_Resurgence},
    {SorbelCoinTask_WatchAd, GA_GetSorbelCoin_SurfAd},
    {SorbelCoinTask_NewLevel, GA_GetSorbelCoin_Level},
};

StrDataActivitySorbelCoinTask& coins = DataActivitySorbelCoinTask;

bool allowed() {
    return UserDataActivityMoment::getInstance()->checkConsentAgreement();
}

// Before the server is heard the record doesn't know what the row holds, and must leave it alone.
bool isLoaded() {
    return coins.cycling >= 0;
}

// Changes the record and the row together, since loadActivityDataTask takes levelCoins back from
// the row.
void setLevelCoins(int count) {
    coins.levelCoins = count;
    kRow.write({{"task_id_5", count}});
}

// The newest unlocked level may be won already. At newest 40 this gives 41 if 40 has stars, else
// 40.
int firstLevelWithoutStar() {
    const CDataSave& save = *CDataSave::getInstance();
    const int newest = save.getCurrentMaxUnlockLevel();
    return save.getStageStar(newest) > 0 ? newest + 1 : newest;
}

// A claim of level coins. The server pays each level once and refuses a claim that names more. So one whose
// answer was lost is noted, and goes out again as it was: what was won since is claimed after it.
struct LevelClaim {
    // This member hides the file's own coins, which is why the record is named in full in this
    // struct. A claim built by default takes the coins and the level as they are now.
    int coins = DataActivitySorbelCoinTask.levelCoins;
    int level = firstLevelWithoutStar();

    // The player's id is part of the key, so one player's open claim isn't sent for another.
    static std::string key() {
        return "UserDataActivitySorbelCoinTask_LevelClaim_" + CDataSave::getInstance()->getPlayerID();
    }
    // A noted claim goes before the present numbers. With "30 41" noted and levelCoins grown to
    // 40, it still gives 30 coins and level 41. Where the note can't be read whole, claim may hold
    // half of it, so a fresh LevelClaim is returned.
    static LevelClaim current() {
        std::istringstream noted(engine::Settings::getText(key()));
        LevelClaim claim;
        return noted >> claim.coins >> claim.level ? claim : LevelClaim();
    }
    void note() const {
        engine::Settings::setText(key(), std::to_string(coins) + " " + std::to_string(level));
    }
    // Takes off what the claim named and no more: 40 earned less 30 claimed leaves 10 for the next
    // claim. The note is settled in the same transaction, because a note that outlived its coins
    // would send the old claim again. max keeps the count from going below 0.
    void settle() const {
        Transaction whole(CDataSave::getInstance()->getSqliteDataSave());
        Transaction::restoreIfUndone(DataActivitySorbelCoinTask);
        setLevelCoins(std::max(0, DataActivitySorbelCoinTask.levelCoins - coins));
        Transaction::settle(key(), {});
        whole.commit();
    }
};

// A late one may come from the cycle before.
bool mayRead(const ServerReply& reply) {
    // With cycling at 7, a reply of cycle 6 is dropped, while 7, 8 or a reply that names none goes
    // on to the second test.
    return reply.integer("cycling").value_or(coins.cycling) >= coins.cycling &&
           GoodsDoubt::getInstance()->mayRead(coins);
}

// What can't be read whole doesn't replace what is known of the cycle.
void readConfiguration(const rapidjson::Value& entry) {
    const engine::json::Misfits misfits;
    // Reads into a copy, so fields that the entry omits keep their known values and a rejected
    // entry leaves the record untouched.
    StrDataActivitySorbelCoinTask heard = coins;
    readField(entry, "cycling", heard.cycling);
    int seconds = 0;
    const bool timed = readField(entry, "timeToNextReset", seconds);
    // An empty list replaces the tasks too, while an entry without a list keeps them. The reset is
    // armed only by a list, since a time alone says nothing new about the tasks.
    if (engine::json::member(entry, "task_info").IsArray()) {
        heard.tasks.clear();
        heard.resetArmed |= timed;
    }
    for (const rapidjson::Value& element : elementsOf(entry, "task_info")) {
        SorbelCoinTaskInfo& task = heard.tasks.emplace_back();
        readField(element, "id", task.id);
        readField(element, "award", task.award);
        readField(element, "target", task.target);
        readField(element, "complete", task.complete);
        readField(element, "hadClaim", task.hadClaim);
    }
    if (bool enabled = false; readField(entry, "task5_enable", enabled) && enabled)
        readField(entry, "each_level_get", heard.eachLevelGet);
    // A count of 0 brings the gift, 1 or more clears it. Without the field the known gift stays.
    if (int taken = 0; readField(entry, "count_free_get", taken)) {
        heard.freeCoinAward.clear();
        if (taken <= 0) readField(entry, "first_get_free", heard.freeCoinAward);
    }
    // At the first hearing there is nothing known to protect, so even an entry with misfits is
    // taken.
    if (misfits.any() && isLoaded()) return;
    coins = heard;
    if (timed) startEventCountdown(coins.countdownId, seconds);
}

} // namespace

// A fresh list or claim may upload each higher count once more, so the notes are cleared before
// loadActivityDataTask looks at them. The upload handler takes the same two steps without
// clearing.
void UserDataActivitySorbelCoinTask::parseActivityData(const rapidjson::Value& entry) {
    m_uploaded.clear();
    readConfiguration(entry);
    loadActivityDataTask();
}

// Within a cycle the higher count holds, and the server is told.
void UserDataActivitySorbelCoinTask::loadActivityDataTask() {
    if (!isLoaded()) return;
    // The order of the columns matters: task ids 1 to 3 serve as indexes into the row below, and
    // index 4 is task_id_5.
    const auto row = kRow.read({"cycling", "task_id_1", "task_id_2", "task_id_3", "task_id_5"});
    // After a failed read the stored counts are unknown. Going on would write over them, so the
    // record is reset instead.
    if (row.failed) return coins.reset();
    // Read before the cycle is compared, because level coins outlive it; storeCounts then writes
    // them back into the new cycle's row.
    coins.levelCoins = row.num(4);
    if (!row.isOfCycle(coins.cycling)) return storeCounts();

    bool raised = false;
    for (SorbelCoinTaskInfo& task : coins.tasks) {
        // Only these three have a column at the index of their id.
        if (task.id < SorbelCoinTask_UseProp || task.id > SorbelCoinTask_WatchAd) continue;
        // With a target of 5, a stored 7 counts as 5. If the server says 3, the task is raised to
        // 5 and uploaded, unless the server has heard that 5 already.
        const int stored = std::min(task.target, row.num(task.id));
        if (task.complete >= stored) continue;
        task.complete = stored;
        raised = true;
        if (m_uploaded[task.id] != stored) uploadActivityDataTask(task.id);
    }
    if (raised) storeCounts();
}

void UserDataActivitySorbelCoinTask::storeCounts() const {
    const auto count = [this](int id) { return findTask(id) ? findTask(id)->complete : 0; };
    kRow.write({{"cycling", coins.cycling},
                {"task_id_1", count(SorbelCoinTask_UseProp)},
                {"task_id_2", count(SorbelCoinTask_ContinueAfterAd)},
                {"task_id_3", count(SorbelCoinTask_WatchAd)},
                {"task_id_5", coins.levelCoins}});
}

// Starts the next cycle without waiting for the server. Level coins stay. resetArmed goes off
// first, so the reset can't repeat before a new timed list arrives.
void UserDataActivitySorbelCoinTask::monitorStaleData() {
    if (!allowed() || !isLoaded() || !coins.resetArmed || secondsLeft(coins.countdownId) > 0) return;
    coins.resetArmed = false;
    for (SorbelCoinTaskInfo& task : coins.tasks) {
        task.complete = 0;
        task.hadClaim = false;
    }
    // After the step from 7 to 8, mayRead drops a late reply of cycle 7. The sum is made in
    // double, so it can't overflow int before wholeAmount takes it.
    coins.cycling = wholeAmount(coins.cycling + 1.0);
    m_uploaded.clear();
    storeCounts();
}

// The tasks belong to the global record and not to this object, so a const method can hand out a
// task that may be changed.
SorbelCoinTaskInfo* UserDataActivitySorbelCoinTask::findTask(int id) const {
    const auto task = std::ranges::find(coins.tasks, id, &SorbelCoinTaskInfo::id);
    return task == coins.tasks.end() ? nullptr : &*task;
}

void UserDataActivitySorbelCoinTask::completeTask(SorbelCoinTaskId id) {
    if (!isLoaded() || !allowed()) return;
    Transaction::restoreIfUndone(coins);
    // Level coins have no target and aren't uploaded step by step; they add up until they are
    // claimed.
    if (id == SorbelCoinTask_NewLevel)
        return setLevelCoins(wholeAmount(double(coins.levelCoins) + coins.eachLevelGet));

    SorbelCoinTaskInfo* task = findTask(id);
    // Steps past the target are neither counted nor sent.
    if (!task || task->complete >= task->target) return;
    ++task->complete;
    uploadActivityDataTask(id);
    storeCounts();
}

bool UserDataActivitySorbelCoinTask::hasCompleteTask() const {
    return allowed() && (!coins.freeCoinAward.empty() || coins.levelCoins > 0 ||
                         std::ranges::any_of(coins.tasks, &SorbelCoinTaskInfo::isClaimable));
}

// The callback looks the task up when it is called, so it sends the count of that moment, or 0 if
// the list no longer has the task.
void UserDataActivitySorbelCoinTask::uploadActivityDataTask(int taskID) {
    uploadEventData(RequestNet_SorbelCoinTask_UploadTaskInfo, [this, taskID] {
        const SorbelCoinTaskInfo* task = findTask(taskID);
        return EventParameters{{"request_type", "uploadTaskInfo"},
                               {"cycling", coins.cycling},
                               {"taskID", taskID},
                               {"complete", task ? task->complete : 0}};
    });
}

bool UserDataActivitySorbelCoinTask::getTaskAward(int taskID) {
    EventParameters parameters = {
        {"request_type", "receiveTaskAward"}, {"cycling", coins.cycling}, {"taskID", taskID}};
    // A share and new levels are in no list, so findTask gives null for them and the branches
    // below supply their counts.
    if (const SorbelCoinTaskInfo* task = findTask(taskID)) {
        parameters.emplace_back("complete", task->complete);
    } else if (taskID == SorbelCoinTask_Share) {
        parameters.emplace_back("complete", 1);
    } else if (taskID == SorbelCoinTask_NewLevel) {
        const LevelClaim claim = LevelClaim::current();
        parameters.emplace_back("complete", claim.coins);
        parameters.emplace_back("maxLevelProgress", claim.level);
    }
    const bool sent = sendEventRequest(RequestNet_SorbelCoinTask_ReceiveTaskAward, parameters);
    // Noted only once the claim is out. One that was never sent needs no repeating, and coins won
    // later may still join it.
    if (sent && taskID == SorbelCoinTask_NewLevel) LevelClaim::current().note();
    return sent;
}

bool UserDataActivitySorbelCoinTask::claimFreeCoin() {
    return sendEventRequest(RequestNet_SorbelCoinTask_GetFreeCoin, {{"request_type", "getFreeSorbelCoin"}});
}

void UserDataActivitySorbelCoinTask::refreshTask() {
    // One waiting request is enough, as its reply brings the newest data anyway.
    if (ServerDataManager::getInstance()->existFixedTypeRequest(RequestNet_SorbelCoinTask_GetNewestTask))
        return;
    sendEventRequest(RequestNet_SorbelCoinTask_GetNewestTask, {{"request_type", "getNewestData"}});
}

void UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_UploadTaskInfo(const RequestProperty* request,
                                                                             const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.saysOrOmits(0)) {
        // Noted before the reply is read. If the server keeps 3 where 4 was sent,
        // loadActivityDataTask raises it to 4 again but finds 4 here and doesn't upload it anew.
        m_uploaded[std::atoi(request->extraData1.c_str())] = std::atoi(request->extraData2.c_str());
        if (mayRead(reply)) {
            readConfiguration(reply.root());
            loadActivityDataTask();
        }
    }
    reply.post(Msg_SorbelCoinTask_UploadTaskInfo, reply.saysOrOmits(0));
}

void UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_ReceiveTaskAward(const RequestProperty* request,
                                                                               const MessageHttp* message) {
    const ServerReply reply(message);
    const int taskID = std::atoi(request->extraData1.c_str());
    if (!reply.saysOrOmits(0)) {
        // A result code means that the server has decided. Without one the claim's fate is open,
        // and noted level coins stay for the next try.
        const bool refused = reply.result().has_value();
        // A refused level claim is settled, or the same numbers would go out again at every try.
        // For other tasks the newest list is fetched.
        if (refused && taskID == SorbelCoinTask_NewLevel)
            LevelClaim::current().settle();
        else if (refused)
            refreshTask();
        return reply.post(Msg_SorbelCoinTask_ReceiveTaskAward, false);
    }

    std::string award;
    readField(reply.root(), "award", award);
    const bool granted =
        CDataSave::getInstance()->claimOnce(award, false, AwardFrom_SorbelCoinTaskClaim, coins, [&] {
            // Marked by hand, since mayRead may turn down the list in this reply. When that list
            // is read, it replaces the task and its mark.
            if (SorbelCoinTaskInfo* task = findTask(taskID)) task->hadClaim = true;
            if (mayRead(reply)) parseActivityData(reply.root());
            if (taskID == SorbelCoinTask_NewLevel) LevelClaim::current().settle();
        });
    for (const auto& [id, event] : kClaimEvents)
        if (granted && id == taskID) GameAnalyticsManager::getInstance()->gaCommonEvent(event);
    // The share was claimed without a screen's button, so past the refusal above it posts no
    // message.
    if (taskID != SorbelCoinTask_Share) reply.post(Msg_SorbelCoinTask_ReceiveTaskAward, granted);
}

void UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_GetNewestTask(const RequestProperty*,
                                                                            const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.saysOrOmits(0) && mayRead(reply)) parseActivityData(reply.root());
    reply.post(Msg_SorbelCoinTask_GetNewestTask, reply.saysOrOmits(0));
}

void UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_GetFreeCoin(const RequestProperty*,
                                                                          const MessageHttp* message) {
    const ServerReply reply(message);
    std::string award;
    readField(reply.root(), "award", award);
    const bool granted = reply.saysOrOmits(0) &&
                         CDataSave::getInstance()->claimOnce(award, false, AwardFrom_SorbelCoinTaskFree,
                                                             coins, [] { coins.freeCoinAward.clear(); });
    // An answer without a usable result counts as 0 here, so the gift stays and can be claimed
    // again.
    if (reply.result(0).value_or(0) != 0) coins.freeCoinAward.clear(); // refused: he has had it
    reply.post(Msg_SorbelCoinTask_GetFreeCoin, granted);
}
