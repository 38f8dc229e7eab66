/*
 * Adds up the frame times of a run and writes the sum to the table recordgameusetime when the game
 * goes to the background. Rows found at the next start are reported as quits and deleted; a return
 * after a long absence does the same without a restart. runTimeRecords mirrors the table, keyed by
 * run id. The methods call each other while they hold m_runTimeMutex, so it has to be a recursive
 * one.
 */
#include "base/log.h"
#include "core/time/Days.h"
#include "gamedata/ThisDay.h"
#include "platform/PlatformInterface.h"
#include "platform/StatisticManager.h"
#include "storage/DataSave.h"

// The play time of each run of the game. A run ends with the process, or with a long stay in the
// background; its time is reported when the next one begins.

void StatisticManager::startRunTime() {
    const std::lock_guard lock(m_runTimeMutex);
    m_save = CDataSave::getInstance()->shareSqliteDataSave();
    loadRecordGameUseTimeData();
    // The empty id spares no run, so all that was left over is reported.
    completeGameRunTimeStatistic("");
    if (runId.empty()) setNewRunID();
}

void StatisticManager::advanceRunTime(float dt) {
    const std::lock_guard lock(m_runTimeMutex);
    runTime += dt;
}

void StatisticManager::setNewRunID() {
    const std::lock_guard lock(m_runTimeMutex);
    runId = std::to_string(dk::currentSecond());
}

void StatisticManager::loadRecordGameUseTimeData() {
    const std::lock_guard lock(m_runTimeMutex);
    if (!m_save || !m_save->tableIsExist("recordgameusetime"))
        engine::logLine("警告警告：recordgameusetime 表格不存在");
    else
        m_save->execSQL("SELECT * FROM recordgameusetime", loadRecordGameUseTimeDataCallfunc);
}

int StatisticManager::loadRecordGameUseTimeDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->runTimeRecords[row.text(0)] = {row.text(0), row.num(1), row.text(2)};
    return 0;
}

void StatisticManager::recordGameRunTime() {
    const std::lock_guard lock(m_runTimeMutex);
    if (!m_save) return;
    const SGameUseTimeRecord record{runId, static_cast<int>(runTime),
                                    std::to_string(dk::currentMillisecond())};
    // Looked up before the next line adds the id; afterwards each run would seem known and no row
    // would be inserted.
    const bool known = runTimeRecords.contains(runId);
    runTimeRecords[runId] = record;
    if (known)
        m_save->execSQL("update recordgameusetime set usetime = ?, recordtime = ? where id = ?",
                        {record.usetime, record.recordtime, record.id});
    else
        m_save->execSQL("insert into recordgameusetime (id, usetime, recordtime) values (?, ?, ?)",
                        {record.id, record.usetime, record.recordtime});
}

void StatisticManager::completeGameRunTimeStatistic(const std::string& exceptId) {
    const std::lock_guard lock(m_runTimeMutex);
    std::erase_if(runTimeRecords, [&](const auto& entry) {
        const SGameUseTimeRecord& record = entry.second;
        if (record.id == exceptId) return false;
        // Reported before the row goes, so a kill in between means a second report, not a lost
        // one.
        statisticGameQuit(record.usetime, record.recordtime);
        m_save->execSQL("delete from recordgameusetime where id = ?", {record.id});
        return true;
    });
}

void StatisticManager::applicationDidEnterBackground() {
    const std::lock_guard lock(m_runTimeMutex);
    recordGameRunTime();
    backgroundTime = static_cast<int64_t>(PlatformInterface::getSystemRunTime());
    enteredBackground = true;
}

void StatisticManager::applicationWillEnterForeground() {
    const std::lock_guard lock(m_runTimeMutex);
    if (!enteredBackground) return;
    const auto now = static_cast<int64_t>(PlatformInterface::getSystemRunTime());
    // A time of 0 counts as unknown, and a stay of exactly kLongAway still continues the run.
    if (backgroundTime != 0 && now - backgroundTime > kLongAway) {
        runTime = 0;
        // The new id comes first: the call after it spares the current id, and the old run has to
        // be reported.
        setNewRunID();
        completeGameRunTimeStatistic(runId);
        statisticGameLaunch();
    }
    backgroundTime = 0;
    enteredBackground = false;
}
