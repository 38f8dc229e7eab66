#include <climits>
#include <fstream>

#include <sqlite3.h>

#include "events/minor/UserDataActivityUnlimitModel.h"
#include "net/ServerDataManager.h"
#include "store/ReportedReceipts.h"
#include "tests/storage/save_test.h"

using engine::Files;
using engine::Settings;

namespace {

// Lets the n-th reading statement from now on fail, on every connection that is opened meanwhile.
class FailingRead {
public:
    explicit FailingRead(int n) {
        s_left = n;
        sqlite3_auto_extension(reinterpret_cast<void (*)()>(watch));
    }
    ~FailingRead() {
        sqlite3_reset_auto_extension();
        s_left = 0;
    }
    static bool happened() { return s_left <= 0; }

private:
    static int watch(sqlite3* connection, char**, const void*) {
        sqlite3_trace_v2(connection, SQLITE_TRACE_STMT, begins, nullptr);
        sqlite3_progress_handler(
            connection, 1, [](void*) { return int(std::exchange(s_fails, false)); }, nullptr);
        return SQLITE_OK;
    }
    static int begins(unsigned, void*, void*, void* sql) {
        s_fails = std::string_view(static_cast<char*>(sql)).starts_with("SELECT") && --s_left == 0;
        return 0;
    }

    static inline int s_left = 0;
    static inline bool s_fails = false;
};

// Player "7" owns something, and the device lets the save down.
class BadDeviceTest : public SaveTest {
protected:
    BadDeviceTest() {
        game().loadData();
        start();
        save().changeLocalPlayerID("7", "", "0", false);
        save().playerGetAward("Gold=21+Goods_1=2", true, "test");
        int losses = 0;
        save().completeStage(1, 900, 3, losses);
        restart();
    }

    void damage(const std::string& table) {
        const int size = std::stoi(text("PRAGMA page_size"));
        const int page = std::stoi(text("SELECT rootpage FROM sqlite_master WHERE name = '" + table + "'"));
        CDataSave::destroyInstance();
        std::fstream(file).seekp((page - 1) * size + 100) << std::string(200, 'x');
    }
    // Folders stand where the settings want to write their files.
    void blockSettings(bool blocked) {
        const std::string main = Settings::path(), kept = folder.path + "kept";
        if (blocked) {
            Settings::flush();
            Files::rename(main, kept);
        }
        for (const std::string& path : {main, folder.path + "settings.journal"})
            blocked ? Files::makeFolders(path + "/full") : Files::remove(path);
        if (!blocked) Files::rename(kept, main);
    }
    static bool logIn(const std::string& id, const std::string& members = "") {
        return save().loginSuccess(RequestNet_LoginUser,
                                   R"({"pkey": "key", "user_id": ")" + id + '"' + members + "}");
    }

    const std::string file = folder.path + "data/sorbelmatch_save.sqlite";
};

TEST_F(BadDeviceTest, whatCouldNotBeReadIsNotWrittenOver) {
    const auto stored = [] {
        return text("SELECT goods FROM player") + " " + text("SELECT count(*) FROM stage") + " " +
               text("SELECT count(*) FROM mission") + " " + text("SELECT count(*) FROM goodschangerecord");
    };
    const std::string before = stored();
    int read = 1;
    for (bool failed = true; failed; ++read) {
        SCOPED_TRACE("read " + std::to_string(read));
        {
            const FailingRead failure(read);
            restart();
            failed = failure.happened();
        }
        save().loseStage(2);
        save().getPlayerEnergy();
        EXPECT_EQ(save().getPlayerGold(), 321) << "a refused change reads the save again";
        restart();
        ASSERT_EQ(stored(), before);
    }
    EXPECT_GT(read, 12);
}

TEST_F(BadDeviceTest, whatTheSettingsCannotStoreWaitsInTheSave) {
    save().awardHold("Gold=100");
    blockSettings(true);
    save().handleGetHoldAward();
    save().changeLocalPlayerID("8", "", "0", false);
    EXPECT_FALSE(ReportedReceipts::add({"order", "gold", "paper", ""}));
    restart(); // the disk is still full
    blockSettings(false);
    restart();
    save().handleGetHoldAward();
    EXPECT_EQ(save().getPlayerID(), "8");
    EXPECT_EQ(save().getPlayerGold(), 421);
    EXPECT_EQ(text("SELECT count(*) FROM settled"), "0");
    EXPECT_TRUE(ReportedReceipts::add({"order", "gold", "paper", ""}));

    save().execSQL("PRAGMA query_only = ON");
    EXPECT_EQ(save().awardHold("Gold=1"), "");
    EXPECT_FALSE(save().playerGetAward("Gold=1", true, "test"));
}

TEST_F(BadDeviceTest, aLostSaveBeginsAfreshAndTheLoginBringsTheServersCopy) {
    const std::function<void()> losses[] = {
        [this] { damage("player"); },
        [this] {
            CDataSave::destroyInstance();
            Files::write(file, std::string(4096, 'x'));
        },
        [] { save().deleteDB(); },
    };
    for (const auto& lose : losses) {
        lose();
        restart();
        EXPECT_TRUE(logIn("7", R"(, "goods": {"Gold": 500})"));
        EXPECT_EQ(save().playerCheckIn(), 1);
        const int gold = save().getPlayerGold();
        EXPECT_GE(gold, 500);
        restart();
        EXPECT_EQ(save().getPlayerGold(), gold);
        EXPECT_FALSE(save().getCheckInEnable());
    }
    EXPECT_GT(Files::size(file + ".damaged"), 4096);
    EXPECT_EQ(Files::readText(file + ".damaged2"), std::string(4096, 'x'));

    save().execSQL("DELETE FROM player");
    EXPECT_FALSE(save().playerGetAward("Gold=1", true, "test")) << "no row is no success";
}

TEST_F(BadDeviceTest, aDamagedLogRefusesNoAward) {
    int gold = save().getPlayerGold();
    for (const char* table : {"statisticsrecord", "goodschangerecord", "goodschangerecord"}) {
        SCOPED_TRACE(table);
        damage(table);
        restart();
        EXPECT_TRUE(save().playerGetAward("Gold=1", true, "test"));
        restart();
        EXPECT_EQ(save().getPlayerGold(), ++gold);
        EXPECT_NE(save().getOneGoodsChangeRecordJson().find("\"Gold=1\""), std::string::npos);
    }
    save().execSQL("DROP TABLE statisticsrecord"); // while the game runs
    EXPECT_TRUE(save().playerGetAward("Gold=1", true, "test"));
}

TEST_F(BadDeviceTest, oddKeysAndHugeNumbersDamageNothing) {
    const std::string goods = text("SELECT goods FROM player");
    EXPECT_TRUE(logIn("7", R"(, "goods": {"x+Gold": 1, "Gold=2+y": 3, "Gold\u0000": 4}, "sub_award_info": {},
        "level": [[1, 1000, 2147483647], [2, 1000, 2147483647]], "purchase_info": {"gold": 2147483647})"));
    save().playerGetAward(std::string("Goods_0\0=1", 10), false, "test");
    EXPECT_EQ(text("SELECT goods FROM player"), goods);

    EXPECT_EQ(save().getTotalStar(), 6);
    DataUnlimitModel.stageStar = INT_MAX;
    EXPECT_EQ(save().getTotalStar(), INT_MAX);
    save().increaseIapTimes("gold", 1);
    EXPECT_EQ(save().getIapTimes("gold"), INT_MAX);
    save().playerGetAward("Energy=-1e30", false, "test");
    EXPECT_GT(save().getPlayerEnergy(), INT_MIN + 5) << "the refill goes on";
}

} // namespace
