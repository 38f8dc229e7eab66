#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Common {

// What is bound to a "?" of a statement: only literals may stand in the statement itself, and any
// other text travels this way.
class SqlValue {
public:
    SqlValue(std::string text)
        : m_type(Text)
        , m_text(std::move(text)) {}
    SqlValue(const char* text)
        : m_type(Text)
        , m_text(text) {}
    template <class T, class = std::enable_if_t<std::is_arithmetic_v<T>>>
    SqlValue(T number)
        : m_type(std::is_floating_point_v<T> ? Real : Integer)
        , m_integer(int64_t(number))
        , m_real(double(number)) {}

    int bind(sqlite3_stmt* statement, int position) const; // SQLite's result code

private:
    enum Type { Integer, Real, Text } m_type;
    int64_t m_integer = 0;
    double m_real = 0;
    std::string m_text;
};
using SqlValues = std::vector<SqlValue>;

// One result row, read by position. NULL and columns that are not there read as 0 and "".
class Row {
public:
    Row(int columns, char** values, char** names)
        : m_columns(values && names ? columns : -1)
        , m_values(values) {}

    explicit operator bool() const { return m_columns >= 0; } // false: a row without texts or names
    int count() const { return m_columns; }
    bool isNull(int column) const { return column >= m_columns || !m_values[column]; }
    int num(int column) const;
    int64_t num64(int column) const;
    double real(int column) const;
    std::string text(int column) const { return isNull(column) ? "" : m_values[column]; }

private:
    int m_columns;
    char** m_values;
};

// One SQLite file: the player's save (keyed) or the configuration. The connection is locked while a
// statement runs and from BEGIN to COMMIT, so that Java threads may write into the save too.
// Failures are always logged, and execSQL answers whether the statement succeeded.
class MySQLite {
public:
    // Row reader: context (always null), column count, texts (null for NULL), names. Anything but 0
    // stops the statement.
    using RowCallback = int (*)(void*, int, char**, char**);
    using RowFunction = std::function<void(const Row&)>;
    using Rows = std::vector<std::vector<std::string>>;

    MySQLite(std::string path, std::string password); // `path` as seen from the writable directory
    MySQLite(const MySQLite&) = delete;
    MySQLite& operator=(const MySQLite&) = delete;
    ~MySQLite() { closeDB(); }

    bool openDB(); // at once true when it is open already
    void closeDB();

    bool tableIsExist(const std::string& name);
    void createTable(const std::string& name, const std::string& sql);
    void deleteTable(const std::string& name);

    bool beginTransaction(); // prefer the scope class Transaction
    bool commitTransaction();
    bool rollbackTransaction();

    // Runs one or more statements; `values` fill their "?" in order.
    bool execSQL(const std::string& sql, RowCallback callback = nullptr, const SqlValues& values = {});
    bool execSQL(const std::string& sql, const SqlValues& values, const RowFunction& row = {});
    // An UPDATE or DELETE that fails, and with it an open transaction, when it meets no row.
    bool changeRows(const std::string& sql, const SqlValues& values);

    // A failure reads as no rows here; loadTable tells them apart.
    const Rows& query(const std::string& sql, const SqlValues& values = {}); // valid until the next query
    int getDataCount(const std::string& table);                              // columns; 0 when it has no row
    int getCountWithQuery(const std::string& sql);                           // rows

    bool encryptionDB(const std::string& password);
    bool decryptionDB();

    void setDebug(bool debug) { m_debug = debug; } // failures also show a box

    // SQLite's code of the first statement that failed since the last call; 0 when all went well.
    int takeError();
    std::recursive_mutex& lock() { return m_lock; }

    // Called after a Transaction was undone, for the owner whose memory is ahead of the file now.
    void setUndoneHandler(std::function<void()> handler) { m_undone = std::move(handler); }
    void tellUndone() const {
        if (m_undone) m_undone();
    }

    // Called right before and right after everything that reaches the file, so that a test can end
    // the process there.
    static void setCommitHook(std::function<void()> hook);
    static int64_t statements(); // that all connections have run so far, for the promises about speed

    static int isExisted(void* existed, int columns, char** values, char** names);
    static int loadRecordCount(void* count, int columns, char** values, char** names);
    static int getCountWithQueryCallback(void* count, int columns, char** values, char** names);
    static int queryCallback(void* rows, int columns, char** values, char** names);

private:
    using Reader = std::function<int(int, char**, char**)>;
    int run(const std::string& sql, const SqlValues& values, const Reader& reader);
    int step(sqlite3_stmt* statement, const Reader& reader);
    int fail(int code, const std::string& message);
    bool load(const std::string& table, const std::function<bool()>& read);
    static int authorize(void* self, int action, const char* table, const char*, const char*, const char*);
    friend bool loadTable(MySQLite*, const std::string&, const std::string&, RowCallback, const SqlValues&);
    friend bool loadTable(MySQLite*, const std::string&, const std::string&, const SqlValues&,
                          const RowFunction&);

    sqlite3* m_connection = nullptr;
    bool m_debug = false;
    std::string m_path;
    std::string m_password;
    Rows m_rows;

    std::recursive_mutex m_lock;
    bool m_inTransaction = false;
    int m_error = 0;
    std::vector<std::string> m_unread; // tables whose last loading failed
    std::function<void()> m_undone;
};

// Reads a table into memory; false when it is missing or the reading failed. What could not be read is never
// written over: after a failure the table refuses every change until it has been loaded.
bool loadTable(MySQLite* database, const std::string& table, const std::string& sql, const SqlValues& values,
               const MySQLite::RowFunction& row);
bool loadTable(MySQLite* database, const std::string& table, const std::string& sql,
               MySQLite::RowCallback row, const SqlValues& values = {});

} // namespace Common
