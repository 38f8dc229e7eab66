#include "gamedata/DataGame.h"

#include "base/files.h"
#include "base/log.h"
#include "core/FileOperation.h"
#include "storage/BuildKeys.h"
#include "storage/ZipHelper.h"

using Common::FileOperation;

namespace {

constexpr char kFolder[] = "data";
constexpr char kArchive[] = "sorbelmatch_game.db";
constexpr char kDatabase[] = "data/sorbelmatch_game.sqlite";

bool copyArchive() {
    return FileOperation::copyData(kArchive, kFolder);
}

bool extractArchive() {
    const std::string path = FileOperation::getPathInWRDir(std::string(kFolder) + "/" + kArchive);
    return Common::ZipHelper::getInstance()->decompressZip(path, ArchivePassword) &&
           FileOperation::isFileExistInWRDir(kDatabase);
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

// An archive that stands in the writable directory wins: the update over the air puts it there. One that
// can't be extracted gives way to the packaged one, or it would fail at every start.
void CDataGame::openDB() {
    closeDB();
    const bool found = FileOperation::isFileExistInWRDir(std::string(kFolder) + "/" + kArchive);
    if (!found) copyArchive();
    if (!extractArchive() && !(found && copyArchive() && extractArchive()))
        engine::logLine("open zip failed!");

    m_sqlite = std::make_unique<Common::MySQLite>(kDatabase, "");
    m_sqlite->openDB();
}

void CDataGame::closeDB() {
    m_sqlite.reset();
    engine::Files::remove(FileOperation::getPathInWRDir(kDatabase));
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
