/*
 * Checks the small stores beneath the save: settings that notice foreign changes, values padded to
 * blocks, a key-value database, a handler for one open database and a pool of data objects.
 * Several of them are singletons that outlive a test, so the fixture gives each of its tests a
 * fresh writable folder. The tests write through the public calls, reopen or tamper where that
 * matters, and read the values back. DataPoolTest and ValueStringTest need no files and do without
 * the fixture.
 */
#include <stdexcept>

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "storage/DBStorage.h"
#include "storage/DataPool.h"
#include "storage/GameDataEncrytion.h"
#include "storage/SQLiteHandler.h"
#include "storage/ValueString.h"
#include "tests/base/folder.h"

using namespace Common;
using engine::Files;
using engine::Settings;

namespace {

class KitStoresTest : public testing::Test {
protected:
    void SetUp() override { Files::setWritablePath(folder.path); }
    TestFolder folder;
};

TEST_F(KitStoresTest, noticesChangedSettings) {
    GameDataEncrytion& store = *GameDataEncrytion::GetInstance();
    store.SaveIntData("gold", -120);
    store.SaveBoolData("sound", true);
    store.SaveStringData("name", "");
    EXPECT_TRUE(store.IsDataFileValid());
    EXPECT_EQ(store.GetIntData("gold"), std::pair(-120, true));
    EXPECT_EQ(store.GetBoolData("sound"), std::pair(true, true));
    EXPECT_EQ(store.GetBoolData("never saved"), std::pair(false, false));
    // An empty text can be saved but reads back as not found.
    EXPECT_FALSE(store.GetStringData("name").second);

    // Changes the stored value without going through the store, so its checksum no longer fits.
    Settings::setBytes("Z29sZA==", {'O', 'T', 'k', '='}); // 99 gold
    Settings::flush();
    EXPECT_FALSE(store.VerifyMD5());
    // Starts with a text to show that a failed read empties the result instead of leaving it as it
    // was.
    std::string value = "old";
    EXPECT_FALSE(store.GetData("gold", value));
    EXPECT_EQ(value, "");
    EXPECT_TRUE(engine::logHas("Data verify wrong! Name = Z29sZA=="));
}

// Texts are filled with zeros up to a multiple of the block size: "12345" with blocks of 4 grows
// to 8 characters. padCount remembers the 3 added ones, without which they would read as digits of
// the number. For the real number, 3 is the block size and 2 the decimals, so "3.14" grows to 6
// characters.
TEST(ValueStringTest, fillsUpToBlocks) {
    const ValueString flag(true, 16), number(12345, 4), text("abc", 4), real(3.14159, 3, 2);
    EXPECT_EQ(flag.text, "1111111100000000");
    EXPECT_TRUE(flag.GetBoolData());
    EXPECT_EQ(number.text, "12345000");
    EXPECT_EQ(number.padCount, 3u);
    EXPECT_EQ(number.GetIntData(), 12345);
    EXPECT_EQ(text.GetStringData(), "abc");
    EXPECT_EQ(real.text, "3.1400");
    EXPECT_EQ(real.GetDoubleData(), 3.14);
    // A block size of zero gives an empty text, and a flag made with it reads as false.
    EXPECT_EQ(number.AlignTo(0), "");
    EXPECT_FALSE(ValueString(false, 0).GetBoolData());
    try {
        text.GetIntData();
        // Reached only if nothing was thrown. The try block is there to compare the message as
        // well.
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "storage data is not int type");
    }
}

TEST_F(KitStoresTest, keepsValuesByKey) {
    // With a file name the values outlast the object, without one they are gone when it is closed.
    for (const std::string file : {"kit.db", ""}) {
        {
            DBStorage storage(file);
            storage.setIntData("n", 7);
            storage.setFloatData("f", 1.5f);
            storage.setStrData("t", "it's");
            // Is no number, so reading it as one below gives the default 9.
            storage.setStrData("odd", "x1");
            storage.setStrData("", "ignored");
            EXPECT_EQ(storage.getIntData("n", 0), 7);
        }
        // The braces above have destroyed the first storage, so this one can't see its memory.
        DBStorage storage(file); // reopened
        const bool kept = !file.empty();
        EXPECT_EQ(storage.getIntData("n", 3), kept ? 7 : 3);
        EXPECT_EQ(storage.getFloatData("f", 0), kept ? 1.5f : 0);
        EXPECT_EQ(storage.getStrData("t"), kept ? "it's" : "");
        EXPECT_EQ(storage.getIntData("odd", 9), 9);
        EXPECT_EQ(storage.getData(""), "");
    }
}

TEST_F(KitStoresTest, handlesOneDatabase) {
    SQLiteHandler& handler = *SQLiteHandler::getInstance();
    EXPECT_FALSE(handler.execSQL("SELECT 1"));
    EXPECT_TRUE(engine::logHas("please open a DB at least!"));
    // Opening doesn't create a database that is missing.
    EXPECT_FALSE(handler.openDB("missing.db", ""));
    {
        // A temporary that creates the file with its table "data" and is gone before the handler
        // opens it.
        SQLiteLocalData("kit.db").init();
    }

    ASSERT_TRUE(handler.openDB("kit.db", ""));
    EXPECT_TRUE(handler.tableIsExist("data"));
    handler.createTable("CREATE TABLE two(a, b)", "two");
    EXPECT_EQ(handler.getDataCount("two"), 0);
    handler.beginTransaction();
    EXPECT_TRUE(handler.execSQL("INSERT INTO two VALUES(1, 'x')"));
    // Counts values, not rows: one row with two columns gives 2.
    EXPECT_EQ(handler.getDataCount("two"), 2);
    handler.rollbackTransaction();
    EXPECT_EQ(handler.getDataCount("two"), 0);
    EXPECT_FALSE(handler.execSQL("no sql"));
    handler.deleteTable("two");
    EXPECT_FALSE(handler.tableIsExist("two"));

    // The callback gets each row of the result and writes it to the log as "column: value".
    EXPECT_TRUE(handler.execSQL("SELECT 'a' AS letter", SQLiteHandler::readFromSQLite));
    EXPECT_TRUE(engine::logHas("letter: a"));
    handler.closeDB();
    EXPECT_FALSE(handler.tableIsExist("data"));
}

// Stands in for pooled data. The name decides who owns it, m_works whether saving and loading
// succeed, and the static count shows how many were destroyed.
struct Counter : S_DataHeader {
    explicit Counter(std::string id, bool works = true)
        : m_works(works) {
        name = std::move(id);
    }
    ~Counter() override { ++deleted; }
    bool Save() override { return m_works; }
    bool Load() override { return m_works; }
    bool IsOwnedByPool() override { return name == "owned"; }
    void ResetToDefault() override { value = 0; }

    int value = 5;
    static inline int deleted = 0;

private:
    bool m_works;
};

TEST(DataPoolTest, tellsSubscribers) {
    // Static, so that the listener can use it without capturing anything.
    static std::string heard;
    const auto listener = [](const std::string& name, S_DataHeader*) { heard += name + " "; };
    DataPool& pool = *DataPool::GetInstance();
    Counter good("good"), broken("broken", false);
    EXPECT_TRUE(pool.AddData(&good, listener));
    EXPECT_FALSE(pool.AddData(&good));
    EXPECT_TRUE(pool.AddData(&broken));
    EXPECT_TRUE(pool.AddData(new Counter("owned")));
    EXPECT_FALSE(pool.SubscribeDataModify("unknown", listener));
    // The same listener is now registered twice and hears each change twice. A single call of
    // DesubscribeDataModify() removes both.
    EXPECT_TRUE(pool.SubscribeDataModify("good", listener));
    good.Modify();
    EXPECT_EQ(heard, "good good ");
    EXPECT_TRUE(pool.DesubscribeDataModify("good", listener));
    good.Modify();
    EXPECT_EQ(heard, "good good ");

    // Reports success although the broken one can't be saved. That one has fallen back to its
    // default of 0 by now, while the good one keeps its 5.
    EXPECT_TRUE(pool.Save());
    EXPECT_EQ(good.value, 5);
    EXPECT_EQ(broken.value, 0);
    pool.ReleaseData();
    // Just the object made with new is deleted by the pool; the other two live on the stack. The
    // count has to be checked before they go out of scope and raise it as well.
    EXPECT_EQ(Counter::deleted, 1);
    EXPECT_EQ(pool.GetData("good"), nullptr);
}

} // namespace
