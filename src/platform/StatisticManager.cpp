#include "platform/StatisticManager.h"

#include <algorithm>
#include <cstdlib>

#include "base/http.h"
#include "base/log.h"
#include "base/timers.h"
#include "core/text/Text.h"
#include "net/RequestFacts.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"

namespace {

constexpr float kUpdateSeconds = 0.5f;
constexpr float kReloadSeconds = 10;

Common::MySQLite* database() {
    return CDataSave::getInstance()->getSqliteDataSave();
}

} // namespace

StatisticManager* StatisticManager::getInstance() {
    static auto* manager = new StatisticManager();
    return manager;
}

void StatisticManager::start() {
    startRunTime();
    engine::Timers::every(this, "update", kUpdateSeconds, [this](float dt) { update(dt); });
}

void StatisticManager::addStatisticRecord(const std::string& text) {
    if (text.empty() || !database()) return;
    // Not inside a grant, which must not fail for the sake of a statistic; then all of its records at once.
    thread_local std::vector<Common::SqlValue> waiting; // text and player of each
    Transaction::restoreIfUndone(waiting);
    waiting.insert(waiting.end(), {text, CDataSave::getInstance()->getPlayerID()});
    Transaction::afterCommit([] {
        if (waiting.empty()) return;
        std::string sql = "insert into statisticsrecord (message, userid, resetuserid) values (?, ?, 0)";
        for (size_t record = 1; record < waiting.size() / 2; ++record)
            sql += ", (?, ?, 0)";
        database()->execSQL(sql, std::exchange(waiting, {}));
    });
}

void StatisticManager::update(float dt) {
    advanceRunTime(dt);
    reloadTimer += dt;
    if (records.empty() && reloadTimer > kReloadSeconds) {
        reloadTimer -= kReloadSeconds;
        loadStatisticData();
    }
    sendNext();
    handleReplies();
}

// Goes on behind the last load, and then begins anew: what the server refuses must not keep the others away.
void StatisticManager::loadStatisticData() {
    if (!database() || !database()->tableIsExist("statisticsrecord"))
        return engine::logLine("警告警告：statisticsrecord 表格不存在");
    for (const int behind : {std::exchange(lastLoaded, 0), 0})
        if (records.empty())
            database()->execSQL(
                "SELECT * FROM statisticsrecord where userid != '0' and id > ? order by id limit 100",
                loadloadStatisticCallfunc, {behind});
    if (!records.empty()) lastLoaded = records.back().id;
}

int StatisticManager::loadloadStatisticCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->records.push_back({row.num(0), row.text(1), row.text(2), row.num(3)});
    return 0;
}

// One at a time, and seldom while the server fails: it has the logins and payments of all phones to serve
// too.
void StatisticManager::sendNext() {
    if (records.empty() || records.front().inFlight || !pause.isOver()) return;
    if (PublicKey.empty() || !PlatformInterface::nextWorkEnable()) return;
    records.front().inFlight = true;
    sendStatisticMessage(records.front());
}

void StatisticManager::sendStatisticMessage(const SStatisRecord& record) {
    std::string body = record.message;
    if (record.resetuserid == 1)
        body = dk::replace_all_distinct(body, "user_id=0&", "user_id=" + record.userid + "&");
    engine::HttpClient::send(
        {.method = engine::HttpRequest::Method::Post,
         .url = Url_HttpClient + "/api/updateLogInfo2.php",
         .body = std::move(body),
         .tag = std::to_string(record.id)},
        [this](const engine::HttpResponse& response) { onHttpRequestCompleted(response); });
}

void StatisticManager::onHttpRequestCompleted(const engine::HttpResponse& response) {
    const bool accepted = response.ok && response.status == 200;
    const std::lock_guard lock(mutex_responselist);
    replyQueue.emplace_back(std::atoi(response.request.tag.c_str()), accepted);
}

void StatisticManager::handleReplies() {
    std::vector<std::pair<int, bool>> replies;
    {
        const std::lock_guard lock(mutex_responselist);
        replies.swap(replyQueue);
    }
    for (const auto& [id, accepted] : replies) {
        if (accepted) {
            pause = {};
            deleteStatistic(id);
        } else { // it waits until it is loaded again
            pause.begin();
            std::erase_if(records, [id](const SStatisRecord& record) { return record.id == id; });
        }
    }
}

void StatisticManager::deleteStatistic(int id) {
    if (database()) database()->execSQL("delete from statisticsrecord where id = ?", {id});
    const auto record = std::ranges::find(records, id, &SStatisRecord::id);
    if (record != records.end()) records.erase(record);
}
