#include "storage/DataSave.h"

#include <sqlite3.h>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "core/FileOperation.h"
#include "storage/BuildKeys.h"
#include "storage/DBUpgradeNine.h"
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

} // namespace

void CDataSave::openDB() {
    const std::string path = FileOperation::getPathInWRDir(kPath);
    const bool copied = engine::Files::size(path) <= 0;
    if (copied) deleteDB();
    if (!m_sqlite) m_sqlite = std::make_shared<Common::MySQLite>(kPath, SavePassPhrase);
    if (copied && !FileOperation::copyData(kFile, kFolder)) return;

    if (!m_sqlite->openDB()) return;
    // A wrong key or a damaged file shows at the first read only.
    if (!m_sqlite->execSQL("SELECT count(*) FROM sqlite_master")) {
        logLine("The save can't be read%s", copied ? ": its template is broken" : "");
        m_sqlite->closeDB();
        if (copied) engine::Files::remove(path);
        return;
    }
    // A killed process loses no commit this way, and only a Transaction waits for the disk.
    m_sqlite->execSQL("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    Transaction::settlePending(*m_sqlite);
}

void CDataSave::closeDB() {
    if (m_sqlite) m_sqlite->closeDB();
    m_sqlite.reset();
}

// What SQLite keeps beside a file would be applied to the fresh one that takes its place.
void CDataSave::deleteDB() {
    closeDB();
    for (const char* part : {"", "-journal", "-wal", "-shm"})
        engine::Files::remove(FileOperation::getPathInWRDir(kPath) + part);
}

void CDataSave::loadDBVersion() {
    m_dbVersion = 1;
    Common::loadTable(m_sqlite.get(), "databaseinfo", "SELECT * FROM databaseinfo", loadDBVersionCallfunc);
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
    loadDBVersion();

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
    for (size_t i = 0; i < json::size(statements); ++i) {
        m_sqlite->execSQL(json::toText(json::element(statements, i)));
        if (!isRefusal(m_sqlite->takeError())) return false;
    }
    if (!m_sqlite->execSQL("Update databaseinfo set version = ?", {to})) return false;
    if (to == 9) {
        DBUpgradeNine::getInstance()->upgrade();
        if (!isRefusal(m_sqlite->takeError())) return false;
    }
    return step.commit();
}
