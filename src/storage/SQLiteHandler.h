#pragma once

#include <memory>
#include <string>

#include "storage/MySQLite.h"

namespace Common {

// One database for tools and tests that have none of their own. Without an open one, each call says so
// in the log and answers false or 0.
class SQLiteHandler {
public:
    static SQLiteHandler* getInstance();

    // From the writable directory, or else from the package. Closes the one that is open.
    bool openDB(const std::string& name, const std::string& password);
    void closeDB();
    bool R2WRDB(const std::string& name); // a packaged database needs no conversion: always true

    bool tableIsExist(const std::string& name);
    void createTable(const std::string& sql, const std::string& name);
    void deleteTable(const std::string& name);

    void beginTransaction();
    void commitTransaction();
    void rollbackTransaction();
    bool execSQL(const std::string& sql, MySQLite::RowCallback callback = nullptr);
    int getDataCount(const std::string& table); // columns; 0 when it has no row

    bool encryptionDB(const std::string& password);
    bool decryptionDB();

    static int readFromSQLite(void*, int columns, char** values, char** names); // logs the row

private:
    bool isOpen() const;
    bool check(bool succeeded, const std::string& what); // passes the result on, and logs a failure

    std::unique_ptr<MySQLite> m_database;
};

} // namespace Common
