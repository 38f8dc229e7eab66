/*
 * Forwards database calls to one MySQLite object that the shared instance owns, and logs how they
 * fail. A call that needs the database passes isOpen() first and ends there when none is open.
 * Statements and transaction steps then hand their result to check(), which logs a failure with
 * SQLite's code.
 */
#include "storage/SQLiteHandler.h"

#include <sqlite3.h>

#include "base/log.h"
#include "core/Singleton.h"

namespace Common {

using engine::logLine;

SQLiteHandler* SQLiteHandler::getInstance() {
    return Singleton<SQLiteHandler>::getInstance();
}

bool SQLiteHandler::openDB(const std::string& name, const std::string& password) {
    // The assignment destroys the previous MySQLite, which closes its file, before the new one is
    // opened. If opening then fails, no database is left, not even the old one.
    m_database = std::make_unique<MySQLite>(name, password);
    if (!m_database->openDB()) m_database.reset();
    return m_database != nullptr;
}

void SQLiteHandler::closeDB() {
    m_database.reset();
}

bool SQLiteHandler::R2WRDB(const std::string&) {
    return true;
}

bool SQLiteHandler::isOpen() const {
    if (!m_database) logLine("please open a DB at least!");
    return m_database != nullptr;
}

// Callers must have passed isOpen(), since m_database is used untested here.
bool SQLiteHandler::check(bool succeeded, const std::string& what) {
    // Taken on success too, because reading the code also resets it for the next call.
    const int code = m_database->takeError();
    if (!succeeded)
        logLine("%s error, error code:%d ，error msg:%s", what.c_str(), code, sqlite3_errstr(code));
    return succeeded;
}

bool SQLiteHandler::tableIsExist(const std::string& name) {
    return isOpen() && m_database->tableIsExist(name);
}

void SQLiteHandler::createTable(const std::string& sql, const std::string& name) {
    if (!isOpen()) return;
    if (m_database->tableIsExist(name))
        logLine("try create table is already existed in this DB!");
    else
        check(m_database->execSQL(sql), "create table");
}

void SQLiteHandler::deleteTable(const std::string& name) {
    if (!isOpen()) return;
    // A table name cannot be bound to a "?", so it becomes part of the statement's text.
    if (m_database->tableIsExist(name))
        check(m_database->execSQL("DROP TABLE " + name), "drop table");
    else
        logLine("try drop table is not existed in this DB!");
}

void SQLiteHandler::beginTransaction() {
    if (isOpen()) check(m_database->beginTransaction(), "exec sql < beginTransaction >");
}

void SQLiteHandler::commitTransaction() {
    if (isOpen()) check(m_database->commitTransaction(), "exec sql < commitTransaction >");
}

void SQLiteHandler::rollbackTransaction() {
    if (isOpen()) check(m_database->rollbackTransaction(), "exec sql < rollbackTransaction >");
}

bool SQLiteHandler::execSQL(const std::string& sql, MySQLite::RowCallback callback) {
    return isOpen() && check(m_database->execSQL(sql, callback), "exec sql < " + sql + " >");
}

int SQLiteHandler::getDataCount(const std::string& table) {
    return isOpen() ? m_database->getDataCount(table) : 0;
}

bool SQLiteHandler::encryptionDB(const std::string& password) {
    return isOpen() && m_database->encryptionDB(password);
}

bool SQLiteHandler::decryptionDB() {
    return isOpen() && m_database->decryptionDB();
}

int SQLiteHandler::readFromSQLite(void*, int columns, char** values, char** names) {
    // A NULL column arrives as a null pointer, which "%s" must not get.
    for (int i = 0; i < columns; ++i)
        logLine("%s: %s", names[i], values[i] ? values[i] : "");
    // Anything but 0 would stop the statement after this row.
    return 0;
}

} // namespace Common
