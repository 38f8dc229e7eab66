/*
 * Wraps one SQLite connection: it opens the file, runs SQL with bound values, hands rows to
 * callbacks and remembers the first error. The ways to run SQL end in run(), which prepares one
 * statement after another and passes each to step(). A table whose load met an error goes on the
 * m_unread list, and authorize() refuses changes to its rows until a later load goes through.
 * Methods holding m_lock call others that take it, so it must be a lock that one thread can take
 * repeatedly. Until openDB() has succeeded, run() fails with SQLITE_MISUSE.
 */
#include "storage/MySQLite.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>

#include <sqlite3.h>

#include "base/files.h"
#include "base/log.h"

namespace Common {

namespace {

// One hook and one statement counter serve all connections of the process.
std::function<void()> s_commitHook;
std::atomic<int64_t> s_statements = 0;

void commitPoint() {
    if (s_commitHook) s_commitHook();
}

constexpr int kStopped = -1; // a row reader has had enough

bool tellMissing(const std::string& table) {
    engine::logLine("警告警告：%s表格不存在", table.c_str());
    return false;
}

} // namespace

int SqlValue::bind(sqlite3_stmt* statement, int position) const {
    switch (m_type) {
    case Integer:
        return sqlite3_bind_int64(statement, position, m_integer);
    case Real:
        return sqlite3_bind_double(statement, position, m_real);
    default:
        // SQLITE_TRANSIENT makes SQLite copy the text at once, so the value needn't outlive this
        // call.
        return sqlite3_bind_text(statement, position, m_text.data(), int(m_text.size()), SQLITE_TRANSIENT);
    }
}

int Row::num(int column) const {
    return int(num64(column));
}
int64_t Row::num64(int column) const {
    // NULL reads as 0, and strtoll stops at the first character that doesn't fit: "12abc" gives 12
    // and "3.9" gives 3.
    return isNull(column) ? 0 : std::strtoll(m_values[column], nullptr, 10);
}
double Row::real(int column) const {
    return isNull(column) ? 0 : std::strtod(m_values[column], nullptr);
}

MySQLite::MySQLite(std::string path, std::string password)
    : m_path(std::move(path))
    , m_password(std::move(password)) {}

bool MySQLite::openDB() {
    const std::lock_guard guard(m_lock);
    if (m_connection) return true;

    // A copy in the writable directory goes before the packaged file, which is never written.
    const std::string own = engine::Files::writablePath() + m_path;
    const bool packaged = !engine::Files::exists(own);
    const std::string path = packaged ? engine::Files::fullPath(m_path) : own;
    const int access = packaged ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE;
    int code = path.empty()
                   ? SQLITE_CANTOPEN
                   : sqlite3_open_v2(path.c_str(), &m_connection, access | SQLITE_OPEN_FULLMUTEX, nullptr);
    // SQLite would leave it at that for as long as the file is open.
    if (code == SQLITE_OK && !packaged && sqlite3_db_readonly(m_connection, "main") == 1)
        code = SQLITE_READONLY;
    if (code != SQLITE_OK) {
        fail(code, "open DB failed! error code = " + std::to_string(code));
    } else if (!m_password.empty()) {
        // The key has to be set before anything reads the database content, so this follows
        // directly on opening.
        code = sqlite3_key(m_connection, m_password.data(), int(m_password.size()));
        if (code != SQLITE_OK) fail(code, "open DB failed! password error !");
    }
    // The authorizer gets `this`, so the object must stay where it is while the connection is
    // open. On failure closeDB() also frees the handle that sqlite3_open_v2 can leave behind when
    // it fails.
    if (code == SQLITE_OK)
        sqlite3_set_authorizer(m_connection, authorize, this);
    else
        closeDB();
    return code == SQLITE_OK;
}

void MySQLite::closeDB() {
    const std::lock_guard guard(m_lock);
    if (m_connection) sqlite3_close(m_connection);
    m_connection = nullptr;
    m_inTransaction = false;
}

bool MySQLite::tableIsExist(const std::string& name) {
    const std::lock_guard guard(m_lock);
    bool existed = false;
    if (!m_connection) {
        fail(SQLITE_MISUSE, "please open a DB at least!");
        return false;
    }
    // A count query gives one row even when nothing matches, so the callback runs either way and
    // sees "0" or "1".
    run("SELECT count(type) FROM sqlite_master WHERE type='table' AND name =?", {name},
        [&existed](int columns, char** values, char** names) {
            return isExisted(&existed, columns, values, names);
        });
    return existed;
}

void MySQLite::createTable(const std::string& name, const std::string& sql) {
    if (tableIsExist(name))
        fail(0, "try create table is already existed in this DB!");
    else
        run(sql, {}, {});
}

void MySQLite::deleteTable(const std::string& name) {
    if (tableIsExist(name))
        run("DROP TABLE " + name, {}, {});
    else
        fail(0, "try drop table is not existed in this DB!");
}

bool MySQLite::beginTransaction() {
    const std::lock_guard guard(m_lock);
    m_inTransaction = run("BEGIN TRANSACTION", {}, {}) == SQLITE_OK;
    return m_inTransaction;
}

bool MySQLite::commitTransaction() {
    const std::lock_guard guard(m_lock);
    // step() announces only statements that commit by themselves. Inside a transaction it stays
    // silent, so the hook is called here, before and after COMMIT. When COMMIT fails,
    // m_inTransaction stays set and the second call is left out.
    commitPoint();
    if (run("COMMIT", {}, {}) != SQLITE_OK) return false;
    m_inTransaction = false;
    commitPoint();
    return true;
}

bool MySQLite::rollbackTransaction() {
    const std::lock_guard guard(m_lock);
    m_inTransaction = false;
    // After a full disk or the like SQLite has rolled back by itself.
    return m_connection && (sqlite3_get_autocommit(m_connection) || run("ROLLBACK", {}, {}) == SQLITE_OK);
}

bool MySQLite::execSQL(const std::string& sql, RowCallback callback, const SqlValues& values) {
    Reader reader;
    if (callback) {
        reader = [callback](int columns, char** texts, char** names) {
            // The first argument is null here, so callbacks have to bring their own context. A
            // result other than 0 ends the reading, yet execSQL still answers true.
            return callback(nullptr, columns, texts, names);
        };
    }
    return run(sql, values, reader) == SQLITE_OK;
}

bool MySQLite::execSQL(const std::string& sql, const SqlValues& values, const RowFunction& row) {
    Reader reader;
    if (row) {
        reader = [&row](int columns, char** texts, char** names) {
            row(Row(columns, texts, names));
            return 0;
        };
    }
    return run(sql, values, reader) == SQLITE_OK;
}

bool MySQLite::changeRows(const std::string& sql, const SqlValues& values) {
    // The lock is held over both steps, so that no other thread's statement can change the count
    // in between. sqlite3_changes speaks of the latest INSERT, UPDATE or DELETE, so `sql` should
    // be one of these. A matched row counts even if its values stay the same.
    const std::lock_guard guard(m_lock);
    if (run(sql, values, {}) != SQLITE_OK) return false;
    if (sqlite3_changes(m_connection) > 0) return true;
    fail(SQLITE_NOTFOUND, "no row for < " + sql + " >");
    return false;
}

const MySQLite::Rows& MySQLite::query(const std::string& sql, const SqlValues& values) {
    // The answer refers to m_rows, so the next query() replaces what an earlier caller still
    // holds. After an error it contains the rows read up to then.
    m_rows.clear();
    run(sql, values, [this](int columns, char** texts, char** names) {
        return queryCallback(&m_rows, columns, texts, names);
    });
    return m_rows;
}

int MySQLite::getDataCount(const std::string& table) {
    int count = 0;
    run("SELECT * FROM " + table, {}, [&count](int columns, char** values, char** names) {
        return loadRecordCount(&count, columns, values, names);
    });
    return count;
}

int MySQLite::getCountWithQuery(const std::string& sql) {
    int count = 0;
    // Counts the rows of the result and ignores their content: a query that gives three rows
    // answers 3, while "SELECT count(*) ..." answers 1.
    run(sql, {}, [&count](int columns, char** values, char** names) {
        return getCountWithQueryCallback(&count, columns, values, names);
    });
    return count;
}

bool MySQLite::encryptionDB(const std::string& password) {
    const std::lock_guard guard(m_lock);
    // A failure here goes only into the result; it isn't passed to fail(), so takeError() won't
    // report it.
    return m_connection && sqlite3_rekey(m_connection, password.data(), int(password.size())) == SQLITE_OK;
}

bool MySQLite::decryptionDB() {
    const std::lock_guard guard(m_lock);
    return m_connection && sqlite3_rekey(m_connection, nullptr, 0) == SQLITE_OK;
}

int MySQLite::takeError() {
    const std::lock_guard guard(m_lock);
    // Reading the error clears it, which lets fail() record the next one.
    return std::exchange(m_error, 0);
}

void MySQLite::setCommitHook(std::function<void()> hook) {
    s_commitHook = std::move(hook);
}

int64_t MySQLite::statements() {
    return s_statements;
}

int MySQLite::isExisted(void* existed, int, char** values, char**) {
    *static_cast<bool*>(existed) = values[0][0] != '0';
    return 0;
}

int MySQLite::loadRecordCount(void* count, int columns, char**, char**) {
    *static_cast<int*>(count) = columns;
    return 0;
}

int MySQLite::getCountWithQueryCallback(void* count, int, char** values, char** names) {
    if (!values || !names) return -1;
    ++*static_cast<int*>(count);
    return 0;
}

int MySQLite::queryCallback(void* rows, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    auto& texts = static_cast<Rows*>(rows)->emplace_back();
    for (int i = 0; i < columns; ++i)
        texts.push_back(row.text(i));
    return 0;
}

// Runs every statement of `sql`; stops at the first that fails. Answers SQLite's result code.
int MySQLite::run(const std::string& sql, const SqlValues& values, const Reader& reader) {
    const std::lock_guard guard(m_lock);
    if (!m_connection) return fail(SQLITE_MISUSE, "please open a DB at least!");
    // Runs on across the statements: with two placeholders in the first and one in the second,
    // they take values 0 and 1, then 2. Placeholders left without a value stay NULL.
    size_t bound = 0;
    for (const char* rest = sql.c_str(); *rest;) {
        // The rest of a transaction that SQLite has given up must not reach the file piece by piece.
        if (m_inTransaction && sqlite3_get_autocommit(m_connection))
            return fail(SQLITE_ABORT, "transaction lost");
        sqlite3_stmt* statement = nullptr;
        // Moves `rest` behind the statement just read, which drives the loop. Blanks or a comment
        // at the end give a null statement, which is neither bound nor stepped.
        int code = sqlite3_prepare_v2(m_connection, rest, -1, &statement, &rest);
        const int parameters = statement ? sqlite3_bind_parameter_count(statement) : 0;
        for (int i = 1; i <= parameters && bound < values.size() && code == SQLITE_OK; ++i) {
            code = values[bound++].bind(statement, i);
        }
        ++s_statements;
        if (code == SQLITE_OK && statement) code = step(statement, reader);
        // The message is copied before finalizing, because later calls on the connection may
        // overwrite it.
        std::string message = code == SQLITE_OK || code == kStopped ? "" : sqlite3_errmsg(m_connection);
        sqlite3_finalize(statement);
        // A reader that has had enough is no error, but the statements after this one don't run.
        if (code == kStopped) return SQLITE_OK;
        if (code != SQLITE_OK) {
            return fail(code, "exec sql < " + sql + " > error, error code:" + std::to_string(code) +
                                  " ，error msg:" + message);
        }
    }
    return SQLITE_OK;
}

int MySQLite::step(sqlite3_stmt* statement, const Reader& reader) {
    // In autocommit mode a writing statement is its own transaction and commits while it is
    // stepped. This must be asked beforehand, because stepping a BEGIN or COMMIT changes the mode.
    const bool commits = !sqlite3_stmt_readonly(statement) && sqlite3_get_autocommit(m_connection);
    if (commits) commitPoint();

    const int columns = sqlite3_column_count(statement);
    std::vector<char*> names(columns), texts(columns);
    int code;
    while ((code = sqlite3_step(statement)) == SQLITE_ROW) {
        // Without a reader the rows are still stepped through, so that the statement runs to its
        // end.
        if (!reader) continue;
        for (int i = 0; i < columns; ++i) {
            names[i] = const_cast<char*>(sqlite3_column_name(statement, i));
            // SQLite keeps these texts only until the next step, so a reader must copy what it
            // wants to keep. NULL arrives as a null pointer.
            texts[i] = reinterpret_cast<char*>(const_cast<unsigned char*>(sqlite3_column_text(statement, i)));
        }
        if (reader(columns, texts.data(), names.data()) != 0) return kStopped;
    }
    if (code != SQLITE_DONE) return code;
    if (commits) commitPoint();
    return SQLITE_OK;
}

int MySQLite::fail(int code, const std::string& message) {
    // The first error stays until takeError(), since later ones are often just its consequences.
    if (m_error == 0) m_error = code;
    engine::logLine("SQLite Error: %s", message.c_str());
    if (m_debug) engine::logLine("[数据库报错] %s", message.c_str()); // the text of the box
    return code;
}

bool MySQLite::load(const std::string& table, const std::function<bool()>& read) {
    const std::lock_guard guard(m_lock);
    // An earlier error is set aside, so that m_error tells about this load alone, and is put back
    // at the end. A table that is simply missing sets no error and so isn't barred from changes.
    const int earlier = takeError();
    const bool loaded = tableIsExist(table) ? read() : tellMissing(table);
    std::erase(m_unread, table);
    if (m_error != 0) m_unread.push_back(table);
    if (earlier != 0) m_error = earlier;
    return loaded;
}

// SQLite asks this for each thing that a statement is going to do.
int MySQLite::authorize(void* self, int action, const char* table, const char*, const char*, const char*) {
    const auto& unread = static_cast<MySQLite*>(self)->m_unread;
    const bool changes = action == SQLITE_INSERT || action == SQLITE_UPDATE || action == SQLITE_DELETE;
    // `changes` is tested first because `table` can be null for other actions, and a string_view
    // can't be made from null. A denied statement already fails when it is prepared, so rows that
    // couldn't be read aren't overwritten.
    return changes && std::ranges::find(unread, std::string_view(table)) != unread.end() ? SQLITE_DENY
                                                                                         : SQLITE_OK;
}

bool loadTable(MySQLite* database, const std::string& table, const std::string& sql, const SqlValues& values,
               const MySQLite::RowFunction& row) {
    // Having no database is treated like a missing table: it is logged and answered with false.
    if (!database) return tellMissing(table);
    return database->load(table, [&] { return database->execSQL(sql, values, row); });
}

bool loadTable(MySQLite* database, const std::string& table, const std::string& sql,
               MySQLite::RowCallback row, const SqlValues& values) {
    if (!database) return tellMissing(table);
    return database->load(table, [&] { return database->execSQL(sql, row, values); });
}

} // namespace Common
