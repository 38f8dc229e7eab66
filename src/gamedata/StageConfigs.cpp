/*
 * Holds the normal levels and gives out the configuration of a level of any kind, ready for play.
 * prepareStageData first makes an entry with nothing but the id for each level; the row is read
 * from the database when the level is asked for, and parseStageData then takes limits and missions
 * out of its document. Difficulty marks can be loaded for all levels at once, without the
 * documents. Group B sees table B laid over table A throughout, so each reader must treat the two
 * tables in the same order.
 */
#include "gamedata/DataGame.h"

#include <algorithm>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "core/kit/BuglyMediation.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/PlayedLevel.h"
#include "storage/DataSave.h"

using Common::Row;
namespace json = engine::json;

int Day_Christmas = 0;

namespace {

// Players of group B get the rows of table B, and those of table A where B has none.
constexpr char kStagesA[] = "stageconfig_a";
constexpr char kStagesB[] = "stageconfig_b";

constexpr int kLoads = 11; // of a level whose document stays empty

// Asked anew each time and not kept, so the answer holds for the moment of the load.
bool isGroupB() {
    return CDataSave::getInstance()->checkLevelTestAorB() == TestAB_B;
}

} // namespace

// --- Loading ---

void CDataGame::prepareStageData() {
    // Filled entries are kept, which is why reLoadStageConfigs has to clear the map first.
    if (!m_mapStageConfig.empty()) return;
    for (int level = 1; level <= getTotalLevelCurrentVersion(); ++level)
        m_mapStageConfig.emplace_hint(m_mapStageConfig.end(), level, SStageConfig{})->second.id = level;
}

// Drops all documents read so far. Pointers to normal levels that getStageConfig gave out are dead
// after this. The marks come last, because their callback writes only to entries that exist.
void CDataGame::reLoadStageConfigs() {
    m_mapStageConfig.clear();
    prepareStageData();
    loadStageDifficultTag();
}

void CDataGame::loadStageDataWithLevel(int level) {
    // Group A never asks for the count, so an old one must not remain.
    m_dataCount = 0;
    if (isGroupB()) {
        Common::loadTable(m_sqlite.get(), kStagesB, "SELECT count(*) FROM stageconfig_b WHERE level = ?",
                          getDataCountCallback, {level});
    }
    // A player of group B gets level 120 from table B if the count there is 1, and from table A if
    // it is 0.
    const std::string table = m_dataCount > 0 ? kStagesB : kStagesA;
    Common::loadTable(m_sqlite.get(), table, "SELECT * FROM " + table + " WHERE level = ?",
                      loadStageDataWithLevelCallback, {level});
}

int CDataGame::loadStageDataWithLevelCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    auto& stages = getInstance()->m_mapStageConfig;
    const auto found = stages.find(row.num(0));
    // Rows of levels that prepareStageData made no entry for are passed over.
    if (found == stages.end()) return 0;

    SStageConfig& stage = found->second;
    stage.levelData = row.text(1);
    stage.star1 = row.num(2);
    stage.star2 = row.num(3);
    stage.star3 = row.num(4);
    stage.difficult = row.num(5);
    stage.seed = row.text(6);
    return 0;
}

// Loads a level's row unless its document is there already. The entry must come from
// prepareStageData, since its id is what the database is asked for.
SStageConfig& CDataGame::loadedStage(int level, bool report) {
    SStageConfig& stage = m_mapStageConfig[level];
    for (int tries = 1; stage.levelData.empty() && tries <= kLoads; ++tries) {
        loadStageDataWithLevel(stage.id);
        // The first load is the normal case and stays silent. A second one means that the first
        // brought no document, so up to 10 warnings can follow, with tryCount 2 to 11.
        if (!report || tries == 1) continue;
        BuglyMediation::LogWarn(
            "loadStageDataWithLevel Error userId=" + CDataSave::getInstance()->getPlayerID() +
            ", levelId=" + std::to_string(level) + ", stageType=1, tryCount=" + std::to_string(tries));
    }
    return stage;
}

// The columns have no names to rely on, so the list of a WITH clause names them. That spares reading the
// documents, which are nearly all of the table.
std::map<int, int> CDataGame::getThreeStarScores(int first, int last) {
    std::map<int, int> scores;
    // Table B comes second, so its score replaces that of table A: with 9000 in A and 12000 in B
    // for one level, group B gets 12000.
    for (const std::string table : {kStagesA, kStagesB}) {
        if (table == kStagesB && !isGroupB()) continue;
        if (!m_sqlite || !m_sqlite->tableIsExist(table)) continue;
        // Both ends of the range count. The scores go straight to the caller, and m_mapStageConfig
        // stays as it is.
        m_sqlite->execSQL(
            "WITH stage(level, document, star1, star2, star3, difficult, seed) AS (SELECT * FROM " + table +
                ") SELECT level, star3 FROM stage WHERE level BETWEEN ? AND ?",
            {first, last}, [&scores](const Row& row) { scores[row.num(0)] = row.num(1); });
    }
    return scores;
}

// --- The entry for all kinds of level ---

SStageConfig* CDataGame::getStageConfig(int level, StageTypeEnum kind) {
    SStageConfig* stage = nullptr;
    switch (kind) {
    case StageType_Normal:
        stage = &loadedStage(level, true);
        break;
    case StageType_Christmas:
        // The days lie five keys apart and count from 1: on day 3, level 2 has the key 2 + 5 * 2 =
        // 12.
        stage = &m_mapStageChristmas[level + 5 * (Day_Christmas - 1)];
        break;
    case StageType_Daily:
        // The number says which of the daily levels is meant; the save knows the map that was
        // drawn for it.
        stage = &m_mapStageDaily[CDataSave::getInstance()->getDailyStageMapID(level)];
        break;
    case StageType_ActivityNine:
        stage = getStageConfigActivityNine(level);
        break;
    case StageType_Unlimit:
        // Already parsed. The pointer leads to the one copy that m_stageUnlimit holds, which the
        // next request of this kind overwrites.
        return &unlimitStage(level);
    case StageType_Instant:
        stage = &s_mapStageInstant[level - 1];
        break;
    }
    // Null remains when the table of the event "nine" is missing. The parsing is done once for a
    // good document, so repeated requests cost little.
    if (stage) parseStageData(*stage);
    return stage;
}

// For a daily level the map id is known here, while getStageConfig would take its number as a
// place in the daily challenge and look the id up in the save.
SStageConfig* CDataGame::getPlayedStage() {
    return Play_StageType == StageType_Daily ? getDailyStage(Play_DailyMapID)
                                             : getStageConfig(Play_LevelID, StageTypeEnum(Play_StageType));
}

SStageConfig* CDataGame::getDailyStage(int mapID) {
    SStageConfig& stage = m_mapStageDaily[mapID];
    parseStageData(stage);
    return &stage;
}

// A level of the endless mode is a copy of a normal one with fewer moves, but never without one. On a timed
// board, none stay none.
SStageConfig& CDataGame::unlimitStage(int level) {
    const auto& mode = *UserDataActivityUnlimitModel::getInstance();
    SStageConfig& normal = loadedStage(mode.transNormalLevel(level), false);
    // Must come before the copy, because the move limit and the missions are filled in only by
    // parsing.
    parseStageData(normal);
    // A copy, so that the normal level keeps its own moves and difficulty.
    m_stageUnlimit = normal;
    m_stageUnlimit.difficult = mode.getDifficulty(level);
    if (normal.stepLimit > 0)
        m_stageUnlimit.stepLimit = std::max(normal.stepLimit - mode.getSubStep(level), 1);
    // 20 moves less 5 give 15; 20 less 25 would give -5 and become 1; a limit of 0 stays 0.
    return m_stageUnlimit;
}

// Fills limits and missions from the document. A document that can't be read leaves the entry
// unparsed, so each later request tries again and logs again.
void CDataGame::parseStageData(SStageConfig& config) {
    if (config.parsed) return;

    json::Document document;
    const std::string id = std::to_string(config.id);
    if (!json::parse(config.levelData, document, "Level " + id)) {
        engine::logLine("StageConfig Error = %d,%s", config.id, config.levelData.c_str());
        BuglyMediation::LogError("StageConfig Error userId=" + CDataSave::getInstance()->getPlayerID() +
                                 ", stageType=" + std::to_string(Play_StageType) + ", levelId=" + id +
                                 ", gameData=" + config.levelData);
        return;
    }
    // Time first, then moves: [0, 25] is a level without a time limit and with 25 moves.
    const json::Value& limits = json::member(document, "missionLimit");
    if (limits.IsArray()) {
        config.timeLimit = json::toInt(json::element(limits, 0));
        config.stepLimit = json::toInt(json::element(limits, 1));
        // Set only when the limits were found. Otherwise the next request parses once more, which
        // does no harm to the missions, as they are assigned and not added up.
        config.parsed = true;
    }
    // A flat list of type and count in turn: [1, 20, 4, 3] asks for 20 of type 1 and 3 of type 4.
    // A last number without a partner is left out, and of two equal types the later one counts.
    const json::Value& missions = json::member(document, "mission");
    for (size_t i = 0; i + 1 < json::size(missions); i += 2)
        config.missions[json::toInt(json::element(missions, i))] =
            json::toInt(json::element(missions, i + 1));
}

// --- Hard levels ---

void CDataGame::tryLoadStageDifficultTag() {
    if (m_difficultTagLoaded) return;
    // Set before the load, so there is one attempt only, whatever it finds. reLoadStageConfigs
    // goes past this mark, because its new entries need their difficulty again.
    m_difficultTagLoaded = true;
    loadStageDifficultTag();
}

void CDataGame::loadStageDifficultTag() {
    Common::loadTable(m_sqlite.get(), kStagesA,
                      "SELECT level, difficult FROM stageconfig_a WHERE difficult > 0",
                      loadStageDifficultTagCallback);
    if (!isGroupB()) return;
    // Here the rows with 0 are read too: if table A calls a level hard and table B gives it 0, the
    // 0 has to replace the mark of A.
    Common::loadTable(m_sqlite.get(), kStagesB, "SELECT level, difficult FROM stageconfig_b",
                      loadStageDifficultTagCallback);
}

int CDataGame::loadStageDifficultTagCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    auto& stages = getInstance()->m_mapStageConfig;
    const auto found = stages.find(row.num(0));
    if (found != stages.end()) found->second.difficult = row.num(1);
    return 0;
}

// Relies on the difficulty marks or on the level's own row having been loaded. An unknown level
// isn't hard.
bool CDataGame::isDiffcultLevel(int level) const {
    const auto found = m_mapStageConfig.find(level);
    return found != m_mapStageConfig.end() && found->second.difficult > 0;
}

// --- For developers ---

// Puts the level files into the table stageconfig.
void CDataGame::writeJsonFileToStageConfig() {
    constexpr int kFiles = 100, kLevelsOfChapter = 48;
    // Deleting and filling form one transaction, so the old rows give way to the new ones together
    // at the commit.
    if (!m_sqlite || !m_sqlite->beginTransaction()) return;
    m_sqlite->execSQL("DELETE FROM stageconfig");
    for (int i = 0; i < kFiles; ++i) {
        const std::string name = "stagedata/maps" + std::to_string(i + 1) + ".json";
        // File 48 becomes chapter 1, section 48, and file 49 chapter 2, section 1; the last, file
        // 100, is chapter 3, section 4. The levels for play are read from stageconfig_a and
        // stageconfig_b, not from this table.
        m_sqlite->execSQL(
            "INSERT INTO stageconfig(chapterid, sectionid, data) VALUES(?, ?, ?)",
            {i / kLevelsOfChapter + 1, i % kLevelsOfChapter + 1, engine::Files::readText(name)});
    }
    m_sqlite->commitTransaction();
}

std::string CDataGame::transStageTypeEnum(StageTypeEnum kind) {
    switch (kind) {
    case StageType_Normal:
        return "Normal";
    case StageType_Christmas:
        return "Christmas";
    case StageType_Daily:
        return "Daily";
    case StageType_ActivityNine:
        return "ActivityNine";
    case StageType_Unlimit:
        return "Unlimit";
    default:
        return "Unknow";
    }
}
