/*
 * Counts play towards the daily tasks, decides when the icon, the tip and the popup are due, and
 * claims rewards through the server. Progress comes in through completeTask and handleStatistic,
 * which store the counts only if one has changed. A claim takes two steps: the claim method checks
 * the index and sends a request, and the matching reply handler later updates the record and posts
 * a message. Gifts of the day and of the week share one path, told apart by a GiftKind.
 */
#include "events/savings/UserDataActivityDailyTasks.h"

#include <algorithm>
#include <cstdlib>

#include "ads/AdsControler.h"
#include "board/config/MissionTypes.h"
#include "core/Constants.h"
#include "events/EventRequest.h"
#include "events/EventTime.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

StrDataDailyTasks DataDailyTasks;

namespace {

using Tasks = UserDataActivityDailyTasks;
using TaskInfo = StrDataDailyTasks::TaskInfo;
using AwardInfo = StrDataDailyTasks::AwardInfo;
using Period = StrDataDailyTasks::Period;

constexpr OnceMark kShown("UserDataActivityDailyTasks_Day");

// Which tasks the statistics of a level count for; 1 to 6 are the colours of the pieces.
constexpr std::pair<int, const char*> kCountedStatistics[] = {
    {1, Tasks::TaskType_EliminateRed},
    {2, Tasks::TaskType_EliminateWhite},
    {4, Tasks::TaskType_EliminateBlue},
    {5, Tasks::TaskType_EliminateGreen},
    {6, Tasks::TaskType_EliminatePurple},
    {StatisticLineMade, Tasks::TaskType_SyntheticRocket},
    {StatisticLineMade, Tasks::TaskType_SyntheticProp},
    {StatisticBombMade, Tasks::TaskType_syntheticBoom},
    {StatisticBombMade, Tasks::TaskType_SyntheticProp},
    {StatisticColorMade, Tasks::TaskType_SyntheticRainbow},
    {StatisticColorMade, Tasks::TaskType_SyntheticProp},
    {StatisticLineWithLine, Tasks::TaskType_SyntheticProp2},
    {StatisticBombWithLine, Tasks::TaskType_SyntheticProp2},
    {StatisticColorWithLine, Tasks::TaskType_SyntheticProp2},
    {StatisticBombWithBomb, Tasks::TaskType_SyntheticProp2},
    {StatisticColorWithBomb, Tasks::TaskType_SyntheticProp2},
    {StatisticColorWithColor, Tasks::TaskType_SyntheticProp2},
};

// What differs between the gifts of the day and those of the week.
struct GiftKind {
    Period& period;
    const char* name;
    RequestNetEnum request;
    const char* message;
    const char* source;
    GA_Type_Enum analytics;
};

StrDataDailyTasks& event = DataDailyTasks;

// The kinds refer to the periods inside the one global record, so they see each new reading of it.
// They have to be defined after the record and the reference to it.
const GiftKind kDayGifts = {event.day,
                            "day",
                            RequestNet_DailyTask_ClaimTodayGift,
                            Msg_DailyTasksClaimTodayGift,
                            AwardFrom_DailyTasksDay,
                            GA_DailyTasksTodayAward};
const GiftKind kWeekGifts = {event.week,
                             "week",
                             RequestNet_DailyTask_ClaimWeekGift,
                             Msg_DailyTasksClaimWeekGift,
                             AwardFrom_DailyTasksWeek,
                             GA_DailyTasksWeekAward};

// The pointer leads into the task list and is good only until that list is changed; null means
// that today has no such task.
TaskInfo* findTask(const std::string& taskId) {
    const auto task = std::ranges::find(event.tasks, taskId, &TaskInfo::task_id);
    return task == event.tasks.end() ? nullptr : &*task;
}

// True when the count has changed.
bool count(const std::string& taskId, int n) {
    TaskInfo* task = findTask(taskId);
    // A task that is absent, claimed or already full takes no more, and false spares the caller a
    // write.
    if (!task || task->is_claim || task->count >= task->target) return false;
    // The sum is made in 64 bits so that a large n cannot overflow, then held to the target: 4
    // plus 3 with a target of 5 gives 5.
    task->count = std::min<int64_t>(int64_t(task->count) + n, task->target);
    return true;
}

bool hasClaimableGift(const Period& period) {
    return std::ranges::any_of(period.awards, [&period](const AwardInfo& gift) {
        // Reaching the requirement exactly is enough: 50 points open a gift that asks for 50.
        return !gift.is_claim && period.activeness >= gift.require_activeness;
    });
}

bool isAnythingClaimable() {
    return std::ranges::any_of(event.tasks, &TaskInfo::isClaimable) || hasClaimableGift(event.day) ||
           hasClaimableGift(event.week);
}

bool isVideoTask(const TaskInfo& task) {
    return task.task_id == Tasks::TaskType_WatchAd;
}

// The task has to be unclaimed and an ad allowed at this moment, so the answer can change between
// two calls.
bool offersVideo(const TaskInfo& task) {
    return isVideoTask(task) && !task.is_claim &&
           AdsControler::getInstance()->checkEnableShowAd(AdsControler::DailyTask);
}

bool claimGift(const GiftKind& kind, int index) {
    const std::vector<AwardInfo>& gifts = kind.period.awards;
    // Guards against a bad index and a gift already claimed. The gift is not marked here; that
    // waits for the reply in receiveGift.
    if (index < 0 || index >= std::ssize(gifts) || gifts[index].is_claim) return false;
    return sendEventRequest(kind.request, {{"request_type", "awards_claim"},
                                           {"cur_day", event.day.time_id},
                                           {"award_type", kind.name},
                                           {"award_id", gifts[index].award_id}});
}

void receiveGift(const GiftKind& kind, const MessageHttp* message) {
    const ServerReply reply(message);
    // The id may be missing from the reply; it then equals no gift's id, so none is marked and no
    // analytics are sent.
    const auto id = reply.integer("award_id");
    // Handed to claimOnce together with the award instead of being run here, so the gift is not
    // marked when the reply is a refusal.
    const auto markClaimed = [&] {
        const auto gift = std::ranges::find(kind.period.awards, id, &AwardInfo::award_id);
        if (gift != kind.period.awards.end()) gift->is_claim = true;
    };
    const bool granted =
        reply.says(0) && CDataSave::getInstance()->claimOnce(reply.text("award").value_or(""), false,
                                                             kind.source, event, markClaimed);
    if (granted && id) GameAnalyticsManager::getInstance()->gaCommonEvent(kind.analytics, {*id});
    // Posted after a refusal too, with false, so that listeners hear of either outcome.
    reply.post(kind.message, granted);
}

// The analytics know a task by the number at the end of its text key.
void markClaimed(TaskInfo& task) {
    task.count = task.target;
    task.is_claim = true;
    // A key ending in "_12" gives 12. Without an underscore, rfind returns npos and adding 1 wraps
    // to 0, so the whole text is parsed, and atoi gives 0 if it does not begin with a number.
    const int number = std::atoi(task.desc.substr(task.desc.rfind('_') + 1).c_str());
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_DailyTasksActiveness, {number});
}

} // namespace

// The unlock level itself already counts as reached. Uploads of the counts depend on this check as
// well.
bool UserDataActivityDailyTasks::checkShowIcon() const {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= event.unlock_level &&
           secondsLeft(event.day.countdown) > 0;
}

// Wider than the popup's rule: a video that can be watched is enough, even with nothing to claim.
bool UserDataActivityDailyTasks::checkTipInfo() const {
    return isAnythingClaimable() || std::ranges::any_of(event.tasks, offersVideo);
}

// A day that has a video task opens the popup only while that video can be watched.
bool UserDataActivityDailyTasks::checkPostLayer() const {
    // A video task that has been claimed also counts as lacking, because offersVideo is false for
    // it.
    const auto lacksVideo = [](const TaskInfo& task) { return isVideoTask(task) && !offersVideo(task); };
    return checkShowIcon() && kShown.isDueToday() && isAnythingClaimable() &&
           std::ranges::none_of(event.tasks, lacksVideo);
}

// Kept apart from checkPostLayer, so that asking whether the popup is due does not use up the
// day's showing.
void UserDataActivityDailyTasks::recordShowLayer() {
    kShown.recordToday();
}

void UserDataActivityDailyTasks::completeTask(const std::string& taskId, int n) {
    Transaction::restoreIfUndone(event); // with the win or the spent booster that it counts
    if (count(taskId, n)) synchronousTask();
}

// One write for all, since this runs in the middle of cascades.
void UserDataActivityDailyTasks::handleStatistic(const std::map<StatisticTypeEnum, int>& counts) {
    if (!isOnMainRoad(Play_StageType)) return;
    bool changed = false;
    for (const auto& [statistic, taskId] : kCountedStatistics) {
        // One statistic can feed two tasks and one task several statistics. Two lines and one bomb
        // made add 2 to the rocket task, 1 to the boom task and 3 to the prop task.
        const auto gathered = counts.find(StatisticTypeEnum(statistic));
        // The |= makes count run for each row that was gathered; with || the counting would stop
        // after the first change.
        if (gathered != counts.end()) changed |= count(taskId, gathered->second);
    }
    if (changed) synchronousTask();
}

bool UserDataActivityDailyTasks::claimTaskActiveness(int index) {
    if (index < 0 || index >= std::ssize(event.tasks) || !event.tasks[index].isClaimable()) return false;
    const TaskInfo& task = event.tasks[index];
    // Only asks the server. The task stays claimable in the record until
    // requestNet_ClaimTaskActiveness handles the reply.
    return sendEventRequest(RequestNet_DailyTask_ClaimActiveness, {{"request_type", "activeness_claim"},
                                                                   {"cur_day", event.day.time_id},
                                                                   {"task_id", task.task_id},
                                                                   {"task_count", task.count}});
}

bool UserDataActivityDailyTasks::claimTodayGift(int index) {
    return claimGift(kDayGifts, index);
}

bool UserDataActivityDailyTasks::claimWeekGift(int index) {
    return claimGift(kWeekGifts, index);
}

void UserDataActivityDailyTasks::requestNet_ClaimTaskActiveness(const RequestProperty*,
                                                                const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.says(0)) {
        // The task is looked up by the id in the reply, not by the index used for the claim, and
        // is marked only if still claimable.
        const auto taskId = reply.text("task_id");
        if (TaskInfo* task = taskId ? findTask(*taskId) : nullptr; task && task->isClaimable())
            markClaimed(*task);
        const double gain = reply.integer("activeness").value_or(0);
        // The same gain goes to both periods: with 30 for the day and 120 for the week, a gain of
        // 10 makes 40 and 130. A reply without the number adds 0.
        for (Period* period : {&event.day, &event.week})
            period->activeness = wholeAmount(period->activeness + gain);
    }
    // Sent for failures as well, with false, so a waiting screen gets an answer either way.
    reply.post(Msg_DailyTasksClaimActiveness, reply.says(0));
}

void UserDataActivityDailyTasks::requestNet_ClaimTodayGift(const RequestProperty*,
                                                           const MessageHttp* message) {
    receiveGift(kDayGifts, message);
}

void UserDataActivityDailyTasks::requestNet_ClaimWeekGift(const RequestProperty*,
                                                          const MessageHttp* message) {
    receiveGift(kWeekGifts, message);
}
