#include "base/frame.h"
#include "net/ServerDataManager.h"
#include "platform/JavaEntries.h"
#include "storage/AwardSources.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace {

constexpr int kSlices = 8; // they run side by side

// A day with everything that moves goods. The phone dies right before or right after a commit, each in turn;
// then the day begins anew, and player, store and server repeat what they would repeat. However often that
// happens, the player ends with each good once.
class ScriptedDayTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // Version 8 of the save. Yesterday ended in a kill in mid-level, with two awards not yet fetched and a
    // mission done; level 10 is open.
    static void yesterday() {
        start();
        save().addStageData(10, 0, 0, 0);
        save().consumeEnergy();
        save().awardHold("Gold=1");
        save().awardHold("Gold=2+Goods_3=1");
        save().execSQL("UPDATE mission SET missionid = 101, progress = '1=60' WHERE rowid = 1;"
                       "UPDATE player SET gold = 100, energy = 5, goods = '';"
                       "INSERT INTO goodspackage VALUES('0', 1, 2);"
                       "UPDATE databaseinfo SET version = 8");
        engine::Settings::remove("CDataSave_GiveGiftToUnlockLevel");
        CDataSave::destroyInstance();
    }

    void today() {
        restart(); // the upgrade; the energy of the level; the gift for level 10
        if (save().getPlayerID() != "8") {
            logIn("7", 100);
            save().handleGetHoldAward();
            int losses;
            save().completeStage(10, 1000, 1, losses);
            save().claimMissionAward(101);
            save().playerCheckIn();
            buyBoosters();
        }
        logIn("8", 20);
        save().playerCheckIn();
        logIn("7", 100);
    }

    // The server knows the gold of old; all later changes wait in the save for their upload.
    static void logIn(const std::string& account, int gold) {
        const bool first = save().getPlayerID() == "0";
        ASSERT_TRUE(save().loginSuccess(first ? RequestNet_LoginUser : RequestNet_LoginWithSocialID,
                                        R"({"pkey": "key", "user_id": ")" + account +
                                            R"(", "newCreateAccount": )" + (first ? "true" : "false") +
                                            R"(, "goods": {"Gold": )" + std::to_string(gold) + "}}"));
    }

    // The store reports a purchase until its callback has returned. The phone goes off before the next frame.
    void buyBoosters() {
        const std::string reported = folder.path + "reported";
        if (!engine::Files::exists(reported)) {
            JavaEntries::PurchaseSuccess("boosters", "order 1", "paper");
            engine::Files::write(reported, "yes");
        }
        restart();
        while (const IapRecordData* receipt = save().getOneIapRecord()) { // the server finds it genuine
            const std::string order = receipt->orderid;
            ASSERT_TRUE(save().claimOnce("Goods_4=3", false, AwardFrom_Purchase,
                                         [&order] { save().deleteFixedIapRecord(order); }));
        }
        engine::runFrame();
    }

    static std::string all(const std::string& column, const std::string& table) {
        return text("SELECT group_concat(playerid || ': ' || " + column + ", ' / ') FROM (SELECT * FROM " +
                    table + " ORDER BY playerid, rowid)");
    }
};

TEST_P(ScriptedDayTest, leavesEachGoodOnceWhereverThePhoneDies) {
    game().loadData();
    killAtEachCommit(
        yesterday, [this] { today(); },
        [this] {
            today();
            EXPECT_EQ(all("goods", "player"),
                      "7: Energy=4+Gold=168+Goods_1=5+Goods_2=3+Goods_3=4+Goods_4=3+Goods_5=1 / 8: Gold=40");
            EXPECT_EQ(
                all("record", "goodschangerecord"),
                "7: Goods_1=2 / 7: Energy=-1 / 7: Goods_1=3 / 7: Goods_2=3 / 7: Goods_3=3 / 7: Gold=1 / "
                "7: Gold=2 / 7: Goods_3=1 / 7: Gold=30 / 7: Goods_5=1 / 7: Gold=15 / 7: Gold=20 / "
                "8: Gold=20");
            EXPECT_EQ(text("SELECT count(*) || ' ' || count(DISTINCT playerid || ' ' || level) FROM stage"),
                      "12 12");
            EXPECT_EQ(text("SELECT count(*) FROM mission WHERE playerid = '7' AND missionid = 101"), "0");
            EXPECT_EQ(save().getIapRecordSize(), 0);
            EXPECT_EQ(engine::Settings::getText("currentLoginAccount"), "7");
        },
        GetParam(), kSlices);
}

INSTANTIATE_TEST_SUITE_P(Slice, ScriptedDayTest, testing::Range(1, kSlices + 1));

} // namespace
