/*
 * Fills the daily tasks record from the server's entry, merges in the counts kept in the local
 * row, and sends counts back out to both. parseActivityData reads the entry and ends with
 * loadPlayerActivityData, which raises counts from the row, stores the result and may upload it.
 * The counts travel as a JSON list to the server and as one delimited text in the row. The last
 * list sent is remembered in uploaded_tasks, so an unchanged one is not sent twice.
 */
#include "events/savings/UserDataActivityDailyTasks.h"

#include <algorithm>

#include "events/EventEntry.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "gamedata/SorbelMatchCommon.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"

namespace json = engine::json;

namespace {

using TaskInfo = StrDataDailyTasks::TaskInfo;
using AwardInfo = StrDataDailyTasks::AwardInfo;
using Counts = std::vector<std::pair<std::string, int>>;

constexpr EventRow kRow("activity_twentyseven_info");

StrDataDailyTasks& event = DataDailyTasks;

// `name` is both the key of the period's object and, in it, that of its number.
void readPeriod(const json::Value& entry, const char* name, StrDataDailyTasks::Period& period) {
    const json::Value& object = json::member(entry, name);
    // Without a left_time field no countdown is started for the period.
    if (int seconds = 0; readField(object, "left_time", seconds))
        startEventCountdown(period.countdown, seconds);
    readField(object, name, period.time_id);
    readField(object, "cur_activeness", period.activeness);
    for (const json::Value& element : elementsOf(object, "awards_info")) {
        AwardInfo& gift = period.awards.emplace_back();
        readField(element, "award_id", gift.award_id);
        readField(element, "awards", gift.awards);
        readField(element, "require_activeness", gift.require_activeness);
        readField(element, "is_claim", gift.is_claim);
        // Ends as the highest requirement: gifts at 20, 50 and 100 give 100.
        period.max_activeness = std::max(period.max_activeness, gift.require_activeness);
    }
    // Gifts are claimed by their index in this order, lowest requirement first; equal ones keep
    // the order of the server.
    std::ranges::stable_sort(period.awards, {}, &AwardInfo::require_activeness);
}

void readTask(const json::Value& element) {
    TaskInfo& task = event.tasks.emplace_back();
    readField(element, "task_id", task.task_id);
    readField(element, "task_type", task.task_type);
    readField(element, "target", task.target);
    readField(element, "count", task.count);
    readField(element, "activeness", task.activeness);
    readField(element, "icon", task.icon);
    readField(element, "desc", task.desc);
    readField(element, "is_claim", task.is_claim);
}

// [{"id":"pass_level","count":2}]
std::string countsForServer() {
    json::Document list(rapidjson::kArrayType);
    auto& memory = list.GetAllocator();
    for (const TaskInfo& task : event.tasks) {
        json::Value object(rapidjson::kObjectType);
        // StringRef does not copy the id, so the tasks must stay unchanged until the list has been
        // written out below.
        object.AddMember("id", rapidjson::StringRef(task.task_id.c_str()), memory)
            .AddMember("count", task.count, memory);
        list.PushBack(object, memory);
    }
    return json::write(list);
}

} // namespace

void UserDataActivityDailyTasks::parseActivityData(const json::Value& entry) {
    // Every list brings this entry anew.
    if (!GoodsDoubt::getInstance()->mayRead(event)) return;
    // The old countdowns are removed first, while their ids are still in the record; readPeriod
    // starts new ones.
    for (int* countdown : {&event.countdown, &event.day.countdown, &event.week.countdown})
        TimeRecover::getInstance()->removeRecover(*countdown);
    if (!beginEvent(event, entry)) return;
    readField(entry, "unlock_level", event.unlock_level);
    readPeriod(entry, "day", event.day);
    readPeriod(entry, "week", event.week);
    for (const json::Value& element : elementsOf(json::member(entry, "day"), "task_info"))
        readTask(element);
    // Has to be last, since stored counts are matched against the tasks just read.
    loadPlayerActivityData();
}

void UserDataActivityDailyTasks::loadPlayerActivityData() {
    const auto row = kRow.read({"day_time_id", "tasks_completed_info"});
    // After a failed read the event is dropped, because going on would let synchronousTask write
    // over counts that could not be seen.
    if (row.failed) return event.reset();
    // Stored counts hold for one day only; a row of another day is left out and then overwritten.
    if (row.isOfCycle(event.day.time_id)) {
        const std::map<std::string, int> stored = parseCompletedData(row.text(1));
        for (TaskInfo& task : event.tasks) {
            const auto count = stored.find(task.task_id);
            // The higher count wins, up to the target: 3 from the server, 7 stored and a target of
            // 5 give 5.
            if (count != stored.end() && count->second > task.count)
                task.count = std::min(count->second, task.target);
        }
    }
    if (!row.found) kRow.write({{"day_time_id", event.day.time_id}});
    synchronousTask();
    // A row just created adds nothing to the server's own counts, so there is nothing to upload.
    if (row.found) tryUpdateTaskInfos();
}

void UserDataActivityDailyTasks::synchronousTask() {
    kRow.update({{"day_time_id", event.day.time_id},
                 {"week_time_id", event.week.time_id},
                 {"tasks_completed_info", wrapCompletedData()}});
}

// True on the call that finds the day over. The whole record is reset then, the week's part
// included.
bool UserDataActivityDailyTasks::checkDayEnd() {
    if (!event.valid || secondsLeft(event.day.countdown) > 0) return false;
    event.reset();
    return true;
}

void UserDataActivityDailyTasks::tryUpdateTaskInfos() {
    const std::string counts = countsForServer();
    if (!checkShowIcon() || counts == uploaded_tasks) return;
    // Noted before the reply comes, so further calls with the same counts send nothing in the
    // meantime.
    uploaded_tasks = counts;
    uploadEventData(RequestNet_DailyTask_UpdateTasks, [] {
        return EventParameters{
            {"request_type", "task_update"}, {"tasks", countsForServer()}, {"cur_day", event.day.time_id}};
    });
}

void UserDataActivityDailyTasks::requestNet_TasksData(const RequestProperty*, const MessageHttp* message) {
    // "[]" is the list for no tasks at all, so after a failure any real list differs from it and
    // can be sent again.
    if (!ServerReply(message).says(0)) uploaded_tasks = "[]";
}

std::string UserDataActivityDailyTasks::wrapCompletedData() const {
    Counts counts;
    for (const TaskInfo& task : event.tasks)
        counts.emplace_back(task.task_id, task.count);
    return SorbelMatchCommon::wrapConfigData(counts, "+", "=");
}

std::map<std::string, int> UserDataActivityDailyTasks::parseCompletedData(const std::string& text) {
    Counts counts;
    SorbelMatchCommon::parseConfigData(text, counts, "+", "=");
    // A map built from a range keeps the first of equal keys, hence the reversed order: counts of
    // 1 and then 4 for one id give 4.
    return {counts.rbegin(), counts.rend()}; // of two with the same id, the later one
}
