#include "storage/DataSave.h"

#include <algorithm>

#include <sqlite3.h>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "core/FileOperation.h"
#include "storage/BuildKeys.h"
#include "storage/DBUpgradeNine.h"
#include "storage/SaveRepair.h"
#include "storage/Transaction.h"

using Common::FileOperation;
using engine::logLine;
namespace json = engine::json;

namespace {

constexpr char kFolder[] = "data";
constexpr char kFile[] = "sorbelmatch_save.sqlite";
const std::string kPath = std::string(kFolder) + "/" + kFile;

// A statement that SQLite refuses (a column that is there already, a table that is not) is skipped by
// an upgrade; anything else means that the file can't be written now.
bool isRefusal(int code) {
    return code == SQLITE_OK || code == SQLITE_ERROR || code == SQLITE_CONSTRAINT || code == SQLITE_MISMATCH;
}

// What SQLite keeps beside a file would be applied to a fresh one that takes its place.
constexpr const char* kParts[] = {"", "-journal", "-wal", "-shm"};

void removeFiles() {
    for (const char* part : kParts)
        engine::Files::remove(FileOperation::getPathInWRDir(kPath) + part);
}

// Also when it is a folder.
bool isThere(const std::string& path) {
    return engine::Files::size(path) >= 0;
}

// Under a name of its own, for whoever wants to rescue something from it.
bool moveAside() {
    const std::string path = FileOperation::getPathInWRDir(kPath);
    std::string aside = path + ".damaged";
    for (int number = 2; isThere(aside); ++number)
        aside = path + ".damaged" + std::to_string(number);
    return std::ranges::all_of(kParts, [&](const char* part) {
        return !isThere(path + part) || engine::Files::rename(path + part, aside + part);
    });
}

// A second connection gets a second opinion: one bad read is no reason to give a save up.
SaveHealth openChecked(Common::MySQLite& save) {
    if (examineSave(save) == SaveHealth::Sound) return SaveHealth::Sound;
    save.closeDB();
    const SaveHealth health = examineSave(save);
    if (health != SaveHealth::Sound) save.closeDB();
    return health;
}

bool openFresh(Common::MySQLite& save) {
    save.closeDB();
    removeFiles();
    if (!FileOperation::copyData(kFile, kFolder)) return false;
    if (openChecked(save) == SaveHealth::Sound) return true;
    logLine("The save can't be read: its template is broken");
    removeFiles();
    return false;
}

// After a fresh start in place of a damaged file, the next login brings the server's copy.
bool openSave(Common::MySQLite& save) {
    const std::string path = FileOperation::getPathInWRDir(kPath);
    if (engine::Files::size(path) <= 0) return openFresh(save);
    const SaveHealth health = engine::Files::isFolder(path) ? SaveHealth::Damaged : openChecked(save);
    if (health == SaveHealth::Sound) return true;
    logLine("The save can't be read%s", health == SaveHealth::Damaged ? " and is moved aside" : " now");
    return health == SaveHealth::Damaged && moveAside() && openFresh(save);
}

} // namespace

void CDataSave::openDB() {
    if (!m_sqlite) m_sqlite = std::make_shared<Common::MySQLite>(kPath, SavePassPhrase);
    if (!openSave(*m_sqlite)) return;
    // A killed process loses no commit this way, and only a Transaction waits for the disk.
    m_sqlite->execSQL("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    Transaction::settlePending(*m_sqlite);
}

void CDataSave::closeDB() {
    if (m_sqlite) m_sqlite->closeDB();
    m_sqlite.reset();
}

void CDataSave::deleteDB() {
    closeDB();
    removeFiles();
}

bool CDataSave::loadDBVersion() {
    m_dbVersion = 1;
    return Common::loadTable(m_sqlite.get(), "databaseinfo", "SELECT * FROM databaseinfo",
                             loadDBVersionCallfunc);
}

int CDataSave::loadDBVersionCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    int& version = getInstance()->m_dbVersion;
    version = row.isNull(0) ? 1 : row.num(0);
    logLine("s_CDataSave->getversion = %d", version);
    return 0;
}

void CDataSave::tryUpgradeDB() {
    openDB();
    if (!loadDBVersion()) return; // a step that ran twice would put old goods over the present ones

    constexpr char kSteps[] = "datasave_upgrade.json";
    json::Document file;
    if (!json::parse(engine::Files::readText(kSteps), file, kSteps) || !file.IsObject()) return;

    const int newest = json::getInt(file, "newestversion");
    logLine("sql tryUpgradeDB %d => %d", m_dbVersion, newest);
    while (m_dbVersion < newest) {
        const json::Value& step = json::member(json::member(file, "upgrade"), std::to_string(m_dbVersion));
        const int to = step.IsNull() ? m_dbVersion + 1 : json::getInt(step, "to");
        if (to <= m_dbVersion || !upgradeDB(to, json::member(step, "sql"))) {
            logLine("The save stays at version %d", m_dbVersion);
            return;
        }
        m_dbVersion = to;
    }
}

// One step, whole or not at all: killed in between, it runs again at the next start.
bool CDataSave::upgradeDB(int to, const rapidjson::Value& statements) {
    Transaction step(m_sqlite.get());
    for (const json::Value& statement : json::elements(statements)) {
        m_sqlite->execSQL(json::toText(statement));
        if (!isRefusal(m_sqlite->takeError())) return false;
    }
    if (!m_sqlite->execSQL("Update databaseinfo set version = ?", {to})) return false;
    if (to == 9) {
        DBUpgradeNine::getInstance()->upgrade();
        if (!isRefusal(m_sqlite->takeError())) return false;
    }
    return step.commit();
}
