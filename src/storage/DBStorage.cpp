/*
 * Keeps texts by key in one SQLite table and reads numbers out of them. DBStorage opens its
 * SQLiteLocalData on construction and passes each read and write to it; numbers are turned into
 * text on the way in and checked on the way out. Three statements are prepared once and used again
 * for every call, so each use has to end with a reset. Errors are logged, not returned: a failed
 * read looks like a missing key.
 */
#include "storage/DBStorage.h"

#include <sqlite3.h>

#include "base/files.h"
#include "base/log.h"
#include "core/Logger.h"
#include "core/text/CommonHelper.h"

namespace Common {

namespace {

bool bind(sqlite3_stmt* statement, int position, const std::string& text) {
    // SQLITE_TRANSIENT makes SQLite copy the text, so the caller's string may go before the
    // statement runs.
    return sqlite3_bind_text(statement, position, text.data(), static_cast<int>(text.size()),
                             SQLITE_TRANSIENT) == SQLITE_OK;
}

bool isNumber(const std::string& text) {
    // A missing key reads as an empty text, which is refused here so that the getters return their
    // default.
    return !text.empty() && CommonHelper::IsDigit(text);
}

} // namespace

bool SQLiteLocalData::prepare(const char* sql, sqlite3_stmt*& statement) {
    return sqlite3_prepare_v2(m_database, sql, -1, &statement, nullptr) == SQLITE_OK;
}

void SQLiteLocalData::init() {
    if (m_initialized) return;
    // Set before opening, so a failed attempt isn't repeated until free() has run. The statements
    // that were not prepared stay null; binding to them fails, and the calls only log.
    m_initialized = true;
    const std::string path = fileName.empty() ? ":memory:" : engine::Files::writablePath() + fileName;
    const bool opened = sqlite3_open(path.c_str(), &m_database) == SQLITE_OK;
    // The table must exist before the statements below are prepared, as SQLite looks up its names
    // at that point.
    if (opened) createTable("CREATE TABLE IF NOT EXISTS data(key TEXT PRIMARY KEY,value TEXT);");
    if (!opened || !prepare("SELECT value FROM data WHERE key=?;", m_select) ||
        !prepare("REPLACE INTO data (key, value) VALUES (?,?);", m_replace) ||
        !prepare("DELETE FROM data WHERE key=?;", m_delete))
        engine::logLine("Error initializing DB");
}

void SQLiteLocalData::free() {
    if (!m_initialized) return;
    // Statements go before the connection, because sqlite3_close refuses to close while one is
    // left. Finalizing a null one does nothing, so a half-finished init is cleaned up too.
    for (sqlite3_stmt** statement : {&m_select, &m_delete, &m_replace}) {
        sqlite3_finalize(*statement);
        *statement = nullptr;
    }
    sqlite3_close(m_database);
    m_database = nullptr;
    m_initialized = false;
}

void SQLiteLocalData::setItem(const std::string& key, const std::string& value) {
    if (!bind(m_replace, 1, key) || !bind(m_replace, 2, value) || sqlite3_step(m_replace) != SQLITE_DONE)
        engine::logLine("Error in SQLiteLocalData.setItem()");
    // Without the reset the next bind on this statement would be refused; this also holds after a
    // failed step.
    sqlite3_reset(m_replace);
}

std::string SQLiteLocalData::getItem(const std::string& key) {
    std::string value;
    const int code = bind(m_select, 1, key) ? sqlite3_step(m_select) : SQLITE_ERROR;
    if (code == SQLITE_ROW) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_select, 0));
        // The length is asked for after the text, since it is that of the converted value. Using
        // it keeps zero bytes inside the text.
        if (text) value.assign(text, sqlite3_column_bytes(m_select, 0));
    } else if (code != SQLITE_DONE) {
        engine::logLine("Error in SQLiteLocalData.getItem()");
    }
    sqlite3_reset(m_select);
    return value;
}

void SQLiteLocalData::removeItem(const std::string& key) {
    if (!bind(m_delete, 1, key) || sqlite3_step(m_delete) != SQLITE_DONE)
        engine::logLine("Error in SQLiteLocalData.removeItem()");
    sqlite3_reset(m_delete);
}

void SQLiteLocalData::createTable(const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    if (!prepare(sql.c_str(), statement) || sqlite3_step(statement) != SQLITE_DONE)
        Logger::log_error("Error in CREATE TABLE");
    sqlite3_finalize(statement);
}

DBStorage::DBStorage(std::string fileName)
    : m_data(std::move(fileName)) {
    m_data.init();
}

int DBStorage::getIntData(std::string key, int defaultValue) {
    const std::string text = m_data.getItem(key);
    return isNumber(text) ? CommonHelper::String2Int(text) : defaultValue;
}

void DBStorage::setIntData(std::string key, int value) {
    // Going through setStrData applies its check for an empty key to numbers as well.
    setStrData(std::move(key), CommonHelper::Int2String(value));
}

float DBStorage::getFloatData(std::string key, float defaultValue) {
    const std::string text = m_data.getItem(key);
    return isNumber(text) ? CommonHelper::String2Float(text) : defaultValue;
}

void DBStorage::setFloatData(std::string key, float value) {
    setStrData(std::move(key), CommonHelper::Float2String(value));
}

std::string DBStorage::getStrData(std::string key) {
    return m_data.getItem(key);
}

void DBStorage::setStrData(std::string key, std::string value) {
    if (!key.empty()) m_data.setItem(key, value);
}

std::string DBStorage::getData(std::string key) {
    return m_data.getItem(key);
}

} // namespace Common
