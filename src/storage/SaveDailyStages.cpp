#include "storage/DataSave.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace {

constexpr int kLevelsOfPeriod = 5;

// The entry of a level in the present period.
template <class List>
auto* findDaily(List& stages, int level) {
    const auto found = std::find_if(stages.begin(), stages.end(), [level](const DailyStageData& stage) {
        return stage.day == DataDailyChallenge.awards_ts && stage.level == level;
    });
    return found == stages.end() ? nullptr : &*found;
}

// An update can take levels out of the pool. 0 stands for a position that had no candidates.
bool isPlayable(const DailyStageData& stage) {
    return stage.leveldataid == 0 || CDataGame::getInstance()->isDailyStage(stage.leveldataid);
}

} // namespace

// The period's levels, drawn when it is new.
void CDataSave::loadDailyStageData() {
    const int day = DataDailyChallenge.awards_ts;
    m_dailyStages.clear();
    if (!Common::loadTable(m_sqlite.get(), "dailystage",
                           "SELECT day, level, leveldataid, awardcontent, complete, star, award "
                           "FROM dailystage WHERE playerid = ? AND day = ? ORDER BY level",
                           loadDailyStageDataCallfunc, {m_playerID, day})) {
        return;
    }
    Transaction load(getSqliteDataSave());
    if (!m_dailyStages.empty() && std::all_of(m_dailyStages.begin(), m_dailyStages.end(), isPlayable)) {
        execSQL("DELETE FROM dailystage WHERE playerid = ? AND day <> ?", {m_playerID, day});
        load.commit();
        return;
    }

    m_dailyStages.clear();
    execSQL("DELETE FROM dailystage WHERE playerid = ?", {m_playerID});
    std::string sql =
        "INSERT INTO dailystage(playerid, day, level, leveldataid, awardcontent, complete, star, "
        "award) VALUES";
    Common::SqlValues values;
    for (int level = 1; level <= kLevelsOfPeriod; ++level) {
        const DailyStageData stage{day, level, CDataGame::getInstance()->randomGetDailyStageID(level, 0),
                                   CDataGame::getInstance()->randomGetDailyAward(level)};
        m_dailyStages.push_back(stage);
        sql += level == 1 ? "(?, ?, ?, ?, ?, 0, 0, 0)" : ", (?, ?, ?, ?, ?, 0, 0, 0)";
        values.insert(values.end(), {m_playerID, day, level, stage.leveldataid, stage.awardcontent});
    }
    execSQL(sql, values);
    dk::MessageBase message(Msg_DailyChallenge_Update);
    dk::MessageCenter::getInstance()->postMessage(Msg_DailyChallenge_Update, &message);
    load.commit();
}

int CDataSave::loadDailyStageDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_dailyStages.push_back(
        {row.num(0), row.num(1), row.num(2), row.text(3), row.num(4), row.num(5), row.num(6)});
    return 0;
}

int CDataSave::getDailyStageData(std::vector<DailyStageData>& out) const {
    out.insert(out.end(), m_dailyStages.begin(), m_dailyStages.end());
    return int(m_dailyStages.size());
}

int CDataSave::getDailyStageMapID(int level) const {
    if (Debug::DailyChallenge.isOn()) return level;
    const DailyStageData* stage = findDaily(m_dailyStages, level);
    return stage ? stage->leveldataid : 0;
}

int CDataSave::getDailyMaxUnlockLevel() const {
    int won = 0;
    for (const DailyStageData& stage : m_dailyStages)
        if (stage.star > 0) won = std::max(won, stage.level);
    return std::min(won + 1, int(m_dailyStages.size()));
}

int CDataSave::getDailyStar(int n) const {
    return n >= 1 && n <= int(m_dailyStages.size()) ? m_dailyStages[n - 1].star : 0;
}

// True when the win opens the next daily level. One that was begun before midnight may not be open today.
bool CDataSave::completeDailyStage(int level, int star) {
    DailyStageData* stage = findDaily(m_dailyStages, level);
    if (!stage || stage->star >= star || level > getDailyMaxUnlockLevel() || Debug::DailyChallenge.isOn())
        return false;

    const bool firstWin = stage->star == 0;
    stage->complete = 1;
    stage->star = star;
    execSQL("UPDATE dailystage SET complete = 1, star = ? WHERE playerid = ? AND day = ? AND level = ?",
            {star, m_playerID, stage->day, level});
    return firstWin && level < int(m_dailyStages.size());
}

// Only the mark; whoever opens the chest grants its award with it (claimOnce).
void CDataSave::receiveDailyStageAward(int level) {
    DailyStageData* stage = findDaily(m_dailyStages, level);
    if (!stage || stage->award != 0) return;
    stage->award = 1;
    execSQL("UPDATE dailystage SET award = 1 WHERE playerid = ? AND day = ? AND level = ?",
            {m_playerID, stage->day, level});
}
