/*
 * Tests the SQLite wrapper and the Transaction built on it, with a small table in a file that the
 * fixture makes for each test. Nested transactions have one outcome: rows and settings last only
 * if the outermost commit succeeds, and messages wait for it. A Transaction that leaves its scope
 * without commit() is undone, so the braces in these tests are part of what is tested.
 */
#include <atomic>
#include <thread>

#include "core/messages/MessageCenter.h"
#include "storage/Transaction.h"
#include "tests/storage/save_test.h"

using Common::MySQLite;
using Common::Row;

namespace {

class SqliteTest : public SaveTest {
protected:
    SqliteTest() {
        // openDB() doesn't create a file that isn't there, so an empty one has to exist first.
        create("plain.sqlite");
        database.openDB();
        database.execSQL("CREATE TABLE goods(id, name, price); INSERT INTO goods VALUES(1, NULL, 2.5);"
                         "INSERT INTO goods VALUES(2, 'cup', NULL)");
    }
    void create(const std::string& name) { engine::Files::write(folder.path + name, ""); }
    int count() { return database.getCountWithQuery("SELECT * FROM goods"); }

    MySQLite database{"plain.sqlite", ""};
};

TEST_F(SqliteTest, readsRows) {
    EXPECT_EQ(database.query("SELECT * FROM goods ORDER BY id"),
              (MySQLite::Rows{{"1", "", "2.5"}, {"2", "cup", ""}}));
    // The value is bound and compared as one whole name. Pasted into the statement, it would match
    // every row.
    EXPECT_TRUE(database.query("SELECT * FROM goods WHERE name = ?", {"x' OR '1'='1"}).empty());
    EXPECT_EQ(count(), 2);
    // The table has two rows and three columns, so this result isn't a row count.
    EXPECT_EQ(database.getDataCount("goods"), 3);

    // The callback has to be a plain function pointer, which a lambda with captures can't become.
    // A static can be used without a capture.
    static std::string seen;
    const auto reader = [](void*, int columns, char** values, char** names) {
        seen += std::to_string(columns) + names[1] + (values[1] ? values[1] : "-");
        return -1; // no second row
    };
    // Both rows match, the first by 2.5 < 3.5 and the second by its id. The callback stops after
    // the first, which gives 3 columns, "name" and "-" for NULL, and the early stop doesn't count
    // as a failure.
    EXPECT_TRUE(database.execSQL("SELECT * FROM goods WHERE price < ? OR id = ?", reader, {3.5, 2}));
    EXPECT_EQ(seen, "3name-");

    database.deleteTable("goods");
    EXPECT_FALSE(database.tableIsExist("goods"));
}

TEST_F(SqliteTest, tellsOfFailures) {
    EXPECT_FALSE(database.execSQL("INSERT INTO nothing VALUES(1)"));
    EXPECT_TRUE(engine::logHas("INSERT INTO nothing"));
    EXPECT_NE(database.takeError(), 0);
    // Taking the error also clears it.
    EXPECT_EQ(database.takeError(), 0);

    database.closeDB();
    EXPECT_FALSE(database.tableIsExist("goods"));
    EXPECT_FALSE(database.execSQL("SELECT 1"));
    EXPECT_TRUE(database.openDB());
    EXPECT_EQ(count(), 2);
    EXPECT_FALSE(MySQLite("missing.sqlite", "").openDB());
}

TEST_F(SqliteTest, keepsAKeyedFileShut) {
    create("keyed.sqlite");
    {
        MySQLite keyed("keyed.sqlite", "right");
        ASSERT_TRUE(keyed.openDB());
        keyed.execSQL("CREATE TABLE secret(a)");
    }
    MySQLite wrong("keyed.sqlite", "wrong");
    // The result isn't checked; what counts is that the table can't be seen with the wrong key.
    wrong.openDB();
    EXPECT_FALSE(wrong.tableIsExist("secret"));
    MySQLite right("keyed.sqlite", "right");
    right.openDB();
    EXPECT_TRUE(right.tableIsExist("secret"));

    // Changes the key of the existing file, and the content stays readable with the new one.
    EXPECT_TRUE(right.encryptionDB("other"));
    MySQLite other("keyed.sqlite", "other");
    other.openDB();
    EXPECT_TRUE(other.tableIsExist("secret"));
}

// Collects message names in the order of delivery. It has to leave the center before it is
// destroyed, because the center was given its address.
struct Ear : dk::MessageObserver {
    Ear() { dk::MessageCenter::getInstance()->addObserver(this, ""); }
    ~Ear() { dk::MessageCenter::getInstance()->removeObserver(this); }
    void handleMessage(std::string name, dk::MessageBase*) override { heard += name; }
    std::string heard;
};

TEST_F(SqliteTest, writesATransactionWholeOrNotAtAll) {
    Ear ear;
    {
        Transaction outer(&database);
        database.execSQL("INSERT INTO goods VALUES(3, 'hat', 1)");
        dk::MessageCenter::getInstance()->postMessage("a");
        {
            Transaction inner(&database);
            database.execSQL("INSERT INTO goods VALUES(4, 'bag', 1)");
            dk::MessageCenter::getInstance()->postMessage("b");
            // The inner commit succeeds but makes nothing final: "a" and "b" are both held until
            // the outer one.
            EXPECT_TRUE(inner.commit());
        }
        EXPECT_EQ(ear.heard, "");
        EXPECT_TRUE(outer.commit());
    }
    EXPECT_EQ(ear.heard, "ab");
    EXPECT_EQ(count(), 4);

    // Each attempt inserts row 5 and returns the outcome of the outer commit. An inner scope left
    // without commit, or a failed statement, makes that commit fail even if the last statement
    // went well.
    const auto attempt = [this](bool leaveInner, const char* lastStatement) {
        Transaction outer(&database);
        database.execSQL("INSERT INTO goods VALUES(5, 'pen', 1)");
        {
            Transaction inner(&database);
            if (!leaveInner) inner.commit();
        }
        database.execSQL(lastStatement);
        return outer.commit();
    };
    EXPECT_FALSE(attempt(true, "SELECT 1"));
    EXPECT_FALSE(attempt(false, "INSERT INTO nothing VALUES(1)"));
    // A transaction that is gone must not let its rest through.
    EXPECT_FALSE(attempt(false, "ROLLBACK; INSERT INTO goods VALUES(6, 'ink', 1)"));
    EXPECT_EQ(count(), 4);
    EXPECT_TRUE(attempt(false, "SELECT 1"));
    EXPECT_EQ(count(), 5);
}

TEST_F(SqliteTest, keepsOtherThreadsOutOfATransaction) {
    std::atomic<bool> written = false;
    std::thread store;
    {
        Transaction undone(&database);
        database.execSQL("INSERT INTO goods VALUES(3, 'hat', 1)");
        // This write has to wait until the transaction on the main thread is gone. Joining inside
        // the braces would wait forever, so the thread is declared outside them.
        store = std::thread([&] { written = database.execSQL("INSERT INTO goods VALUES(4, 'bag', 1)"); });
        // Gives the thread time to reach the database. If it starts late, the check below still
        // holds, only with less to prove.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        EXPECT_FALSE(written);
    }
    store.join();
    EXPECT_TRUE(written);
    // The hat was undone with its transaction, and the bag, written by the other thread, was not.
    EXPECT_EQ(database.query("SELECT name FROM goods WHERE id > 2"), (MySQLite::Rows{{"bag"}}));
}

TEST_F(SqliteTest, changesSettingsWithTheTransaction) {
    using engine::Settings;
    // Has to exist beforehand, so that its removal by an empty value can be seen.
    Settings::setInt("gone", 1);
    {
        Transaction undone(&database);
        Transaction::settle("flag", true);
    }
    EXPECT_FALSE(Settings::has("flag"));

    Transaction all(&database);
    Transaction::settle("flag", true);
    Transaction::settle("count", 7);
    Transaction::settle("time", 1'735'689'600.25);
    Transaction::settle("text", "Gold=1");
    Transaction::settle("gone", {});
    // Settled values don't reach Settings before the commit.
    EXPECT_FALSE(Settings::has("flag"));
    EXPECT_TRUE(all.commit());
    EXPECT_TRUE(Settings::getBool("flag"));
    EXPECT_EQ(Settings::getInt("count"), 7);
    EXPECT_EQ(Settings::getDouble("time"), 1'735'689'600.25);
    EXPECT_EQ(Settings::getText("text"), "Gold=1");
    EXPECT_FALSE(Settings::has("gone"));
    EXPECT_EQ(database.getCountWithQuery("SELECT * FROM settled"), 0);
}

} // namespace
