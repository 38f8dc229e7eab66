#include "gamedata/DataGame.h"

#include <algorithm>

#include "base/files.h"
#include "base/log.h"
#include "core/FileOperation.h"
#include "gamedata/PurchaseTable.h"
#include "platform/PlatformInterface.h"
#include "storage/BuildKeys.h"
#include "storage/ZipHelper.h"

using Common::FileOperation;
using engine::Files;

namespace {

constexpr char kFolder[] = "data";
constexpr char kArchive[] = "sorbelmatch_game.db";
constexpr char kDatabase[] = "data/sorbelmatch_game.sqlite";

bool copyArchive() {
    return FileOperation::copyData(kArchive, kFolder);
}

std::string archivePath() {
    return FileOperation::getPathInWRDir(std::string(kFolder) + "/" + kArchive);
}

// Null when the archive can't be extracted.
std::unique_ptr<Common::MySQLite> openArchive() {
    if (!Common::ZipHelper::getInstance()->decompressZip(archivePath(), ArchivePassword)) return nullptr;
    auto database = std::make_unique<Common::MySQLite>(kDatabase, "");
    return database->openDB() ? std::move(database) : nullptr;
}

// In place of the one that is there. That one comes back for the next start if it may be good, and only the
// disk was full.
std::unique_ptr<Common::MySQLite> openPackagedArchive() {
    const bool mayBeGood = Common::ZipHelper::getInstance()->diskRefused();
    const std::string refused = archivePath() + ".refused";
    Files::rename(archivePath(), refused);
    auto database = copyArchive() ? openArchive() : nullptr;
    database && !mayBeGood ? Files::remove(refused) : Files::rename(refused, archivePath());
    return database;
}

// One of an older version lacks the newest levels.
bool isComplete(Common::MySQLite* database) {
    constexpr const char* kNeeded[] = {"commondata",       "rebornconfig",     "missionconfig",
                                       "missiondescribe",  "stageaward",       "treasureboxaward",
                                       "goodsprice",       "energyshopconfig", "checkindata",
                                       "dailystageconfig", "dailyawardconfig"};
    const int last = CDataGame::getInstance()->getTotalLevelCurrentVersion(), channel = G_IapChannel;
    return database && !database->query("SELECT level FROM stageconfig_a WHERE level = ?", {last}).empty() &&
           (channel == IapChannel::FLAG_Error || database->tableIsExist(purchaseTable(channel))) &&
           std::ranges::all_of(kNeeded, [&](const char* table) { return database->tableIsExist(table); });
}

} // namespace

void CDataGame::loadData() {
    openDB();
    prepareStageData();
    loadIapConfigData();
    loadShopIapList();
    loadDailyStage();
    loadDailyAwardConfigData();
    loadGoodsGoldData();
    loadEnergyShopData();
    loadCheckInData();
    loadCommonConfigData();
    loadRebornConfigData();
    loadMissionConfigData();
    loadMissionDescribe();
    loadStageAward();
    loadTreasureboxAward();
}

void CDataGame::clearData() {
    m_mapStageConfig.clear();
    m_difficultTagLoaded = false;
    m_vecIap.clear();
    m_vecGoodsGold.clear();
    m_vecEnergyShop.clear();
}

void CDataGame::reLoadData() {
    clearData();
    loadData();
}

// An archive that stands in the writable directory wins: the update over the air puts it there. One that the
// game can't be played with gives way to the packaged one, or it would fail at every start.
void CDataGame::openDB() {
    closeDB();
    const bool found = Files::exists(archivePath());
    if (!found) copyArchive();
    m_sqlite = openArchive();
    if (found && !isComplete(m_sqlite.get()))
        if (auto packaged = openPackagedArchive()) m_sqlite = std::move(packaged);
    if (!m_sqlite) engine::logLine("open zip failed!");
}

void CDataGame::closeDB() {
    m_sqlite.reset();
    Files::remove(FileOperation::getPathInWRDir(kDatabase));
}

int CDataGame::getDataCount(const std::string& sql) {
    m_dataCount = 0;
    if (m_sqlite) m_sqlite->execSQL(sql, getDataCountCallback);
    return m_dataCount;
}

int CDataGame::getDataCountCallback(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    if (!row.isNull(0)) getInstance()->m_dataCount = row.num(0);
    return 0;
}

void CDataGame::loadCommonConfigData() {
    Common::loadTable(m_sqlite.get(), "commondata", "SELECT * FROM commondata", loadCommonConfigCallback);
}

int CDataGame::loadCommonConfigCallback(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_commonConfig = {row.num(0), row.num(1), row.num(2)};
    return 0;
}
