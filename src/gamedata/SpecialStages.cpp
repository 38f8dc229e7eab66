/*
 * Loads the levels that stand outside the normal sequence and picks those of the daily challenge.
 * Daily, christmas and "nine" levels come from SQLite tables, instant levels from JSON files, and
 * all end up in maps of SStageConfig. The level document is only stored as text here;
 * parseStageData reads it when a level is asked for. Daily levels and awards are drawn from the
 * loaded rows by the period's stamp, so their tables must be loaded before a draw.
 */
#include "gamedata/DataGame.h"

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "gamedata/AppRecords.h"
#include "storage/LoadList.h"

using Common::Row;
namespace json = engine::json;

std::map<int, SStageConfig> CDataGame::s_mapStageInstant;
std::map<int, SStageConfig> CDataGame::m_mapStageDaily;
std::map<int, SStageConfig> CDataGame::m_mapStageChristmas;

namespace {

constexpr int kInstantLevels = 4;

// The columns that the tables of special levels share.
SStageConfig stageOf(const Row& row) {
    // Takes columns by position: id, document, then the scores for one, two and three stars. A
    // table that uses this must begin with these five.
    SStageConfig stage;
    stage.id = row.num(0);
    stage.levelData = row.text(1);
    stage.star1 = row.num(2);
    stage.star2 = row.num(3);
    stage.star3 = row.num(4);
    return stage;
}

// The period's stamp decides, so that everybody gets the same levels and awards.
template <class T>
T drawnOfPeriod(const std::vector<T>& candidates) {
    // Nothing to draw from gives 0 for an id and "" for an award.
    if (candidates.empty()) return {};
    // Unsigned, so the remainder can't be negative. With stamp 1003 and 4 candidates the index is
    // 1003 % 4 = 3, the last one. Adding or removing a candidate can change the draw.
    return candidates[uint64_t(int64_t(DataDailyChallenge.awards_ts)) % candidates.size()];
}

} // namespace

// --- The daily challenge ---

void CDataGame::loadDailyStage() {
    Common::loadTable(m_sqlite.get(), "dailystageconfig", "SELECT * FROM dailystageconfig",
                      loadDailyStageCallback);
}

int CDataGame::loadDailyStageCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    SStageConfig stage = stageOf(row);
    stage.difficult = row.num(5);
    // std::move only casts, so the id can still be read for the key. A second row with the same id
    // replaces the first.
    m_mapStageDaily[stage.id] = std::move(stage);
    return 0;
}

int CDataGame::getTotalDailyChallengeNum() const {
    return int(m_mapStageDaily.size());
}

bool CDataGame::isDailyStage(int id) const {
    return m_mapStageDaily.contains(id);
}

// A level belongs to a slot by its difficulty column. The ids are gathered in rising order, as the
// map keeps them, so equal tables give equal draws. The excluded id is left out before the draw,
// which also changes the count that the stamp is divided by.
int CDataGame::randomGetDailyStageID(int slot, int excludedId) const {
    std::vector<int> ids;
    for (const auto& [id, stage] : m_mapStageDaily) {
        if (stage.difficult == slot && id != excludedId) ids.push_back(id);
    }
    return drawnOfPeriod(ids);
}

void CDataGame::loadDailyAwardConfigData() {
    Common::loadList(m_sqlite.get(), m_vecDailyAward, "dailyawardconfig", "SELECT * FROM dailyawardconfig",
                     loadDailyAwardConfigCallback);
}

int CDataGame::loadDailyAwardConfigCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_vecDailyAward.push_back({row.num(0), row.num(1), row.text(2)});
    return 0;
}

// The candidates stand in the order in which the rows were loaded, and that order takes part in
// the draw.
std::string CDataGame::randomGetDailyAward(int slot) const {
    std::vector<std::string> awards;
    for (const SDailyAwardConfig& config : m_vecDailyAward) {
        if (config.slot == slot) awards.push_back(config.award);
    }
    return drawnOfPeriod(awards);
}

// --- The christmas map ---

void CDataGame::loadStageChristmas() {
    Common::loadTable(m_sqlite.get(), "stagechristmas", "SELECT * FROM stagechristmas",
                      loadStageChristmasCallback);
}

int CDataGame::loadStageChristmasCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    // The key runs on over the days; getStageConfig works it out from day and level.
    m_mapStageChristmas[row.num(0)] = stageOf(row);
    return 0;
}

// --- The event map "nine", one level at a time ---

SStageConfig* CDataGame::loadStageActNineDataWithLevel(int level) {
    // Null only when the database or the table isn't there.
    if (!m_sqlite || !m_sqlite->tableIsExist(DB_Table_StageActNine)) {
        engine::logLine("警告警告：%s配置丢失", DB_Table_StageActNine);
        return nullptr;
    }
    m_sqlite->execSQL("SELECT * FROM " + std::string(DB_Table_StageActNine) + " WHERE level = ?",
                      loadStageActNineDataWithLevelCallback, {level});
    // The callback has filed the row under its own id. A level without a row gets an entry with no
    // document.
    return &m_mapStageActNine[level];
}

int CDataGame::loadStageActNineDataWithLevelCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    SStageConfig stage = stageOf(row);
    // Not in the table, so it is set here for each row.
    stage.stageType = StageType_ActivityNine;
    getInstance()->m_mapStageActNine[stage.id] = std::move(stage);
    return 0;
}

// The row is read at the first request and comes from the map afterwards.
SStageConfig* CDataGame::getStageConfigActivityNine(int level) {
    const auto found = m_mapStageActNine.find(level);
    return found != m_mapStageActNine.end() ? &found->second : loadStageActNineDataWithLevel(level);
}

// --- Instant levels ---

void CDataGame::loadInstantStage() {
    // The files are read once; later calls keep what is there.
    if (!s_mapStageInstant.empty()) return;
    for (int n = 1; n <= kInstantLevels; ++n) {
        const std::string name = "InstantLevel/Level_" + std::to_string(n) + ".json";
        json::Document file;
        json::parse(engine::Files::readText(name), file, name);

        // The key is one less than the id: Level_1.json has key 0, where getStageConfig looks with
        // level - 1.
        SStageConfig& stage = s_mapStageInstant[n - 1];
        stage.id = n;
        stage.levelData = json::getText(file, "data");
        stage.star1 = json::getInt(file, "star1");
        stage.star2 = json::getInt(file, "star2");
        stage.star3 = json::getInt(file, "star3");
        stage.seed = json::getText(file, "seed");
    }
}
