/*
 * Checks the periods in which a booster can be used freely: how time adds up, starts and ends, how
 * it is stored, and how it is merged with what the server sends. A period has a start and an end
 * in seconds. A start of -1 means that the time waits for the booster to be unlocked, and the end
 * then holds a length; 0 and 0 stand for a period that is over. The clock is frozen, and the tests
 * move it by hand.
 */
#include "base/json.h"
#include "core/time/ServerClock.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "platform/StatisticManager.h"
#include "storage/Boosters.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/goods_test.h"

using engine::Clock;
using engine::Files;
namespace json = engine::json;

namespace {

// Boosters 1 and 3 are unlocked, booster 2 isn't.
class UnlimitedTest : public GoodsTest {
protected:
    UnlimitedTest() {
        start();
        have("Goods_1=1+Goods_5=2");
        Files::makeFolders(folder.path + "package/configpropunlock");
        Files::setPackageRoot(folder.path + "package/");
        unlockSecondAt(99999);
        // In milliseconds, so each test begins at second 1000.
        Clock::freeze(1000 * 1000);
    }
    ~UnlimitedTest() override { GameConfigManager::getInstance()->reloadData(); }

    void unlockSecondAt(int level) {
        const std::string props = "[[1, 0, \"\"], [2, " + std::to_string(level) + ", \"\"]]";
        // Both groups get the same table, so the result doesn't depend on which one is read.
        for (const char* group : {"a", "b"})
            Files::write(folder.path + "package/configpropunlock/propunlock_" + group + ".json", props);
        GameConfigManager::getInstance()->reloadData();
    }
    static std::string period(const std::string& key) {
        const SUnlimitGoods period = save().getPlayerInfo().unlimitGoods[key];
        return std::to_string(period.start) + " " + std::to_string(period.end);
    }
    static std::string stored() { return text("SELECT unlimit_goods FROM player"); }
    // Goes through the column and a fresh load, so the text is parsed as it would be at a start.
    static void load(const std::string& periods) {
        save().updatePlayer({{"unlimit_goods", periods}});
        save().loadPlayerData();
    }
};

TEST_F(UnlimitedTest, timeAddsUpAndRunsOut) {
    EXPECT_EQ(save().increaseUnlimitGoodsTime("Unlimit_Goods_1", 0.25f), 900);
    EXPECT_EQ(save().increaseUnlimitGoodsTime("Unlimit_Goods_1", 0.25f), 1800); // in the same second
    Clock::pass(1000);
    // The result is the length of the whole period, not what is left. The period began at 1000 and
    // ended at 2800; half an hour more makes it 4600, and 4600 - 1000 = 3600.
    EXPECT_EQ(save().increaseUnlimitGoodsTime("Unlimit_Goods_1", 0.5f), 3600);
    EXPECT_EQ(save().increaseUnlimitGoodsTime("Unlimit_Goods_4", 1), 0);
    EXPECT_EQ(stored(), R"({"Goods_1":{"start":1000,"end":4600}})");

    // The clock now stands at 4600, the very end: nothing is left, but the period is still stored.
    // Only the check one second later sets it to 0 and 0.
    Clock::pass(2600);
    EXPECT_EQ(save().checkUnlimitGoodsRemaining(1), 0);
    EXPECT_EQ(period("Goods_1"), "1000 4600");
    Clock::pass(1);
    EXPECT_EQ(save().checkUnlimitGoodsRemaining("Goods_1"), 0);
    EXPECT_EQ(stored(), R"({"Goods_1":{"start":0,"end":0}})");
}

TEST_F(UnlimitedTest, timeOfALockedBoosterWaits) {
    save().playerGetAward("Unlimit_Goods_2=1+Unlimit_Goods_2=1", true, "test");
    EXPECT_EQ(takeTold(), "UnlimitGoods UnlimitGoods ");
    EXPECT_EQ(save().checkUnlimitGoodsRemaining(2), 0);
    EXPECT_EQ(stored(), R"({"Goods_2":{"start":-1,"end":7200}})");
    unlockSecondAt(0);
    Clock::pass(4000);
    // The check itself starts the waiting time. At second 5000 the two hours become 5000 to 12200.
    EXPECT_EQ(save().checkUnlimitGoodsRemaining(2), 7200);
    EXPECT_EQ(stored(), R"({"Goods_2":{"start":5000,"end":12200}})");
}

TEST_F(UnlimitedTest, readsOnlySoundPeriods) {
    // At second 1000 only the first period is running. The second is over and the third lies in
    // the future, so both become 0 and 0. The other entries have a wrong type or an empty key and
    // are dropped.
    load(R"({"Goods_1": {"start": 900, "end": 1100}, "Goods_2": {"start": 1, "end": 2}, "Goods_3": {"start":
         1700, "end": 2000}, "Goods_4": {"start": "1", "end": 2}, "Goods_5": 3, "": {"start": 1, "end": 2}})");
    save().syncUnlimitGoodsInDB();
    EXPECT_EQ(stored(), R"({"Goods_1":{"start":900,"end":1100},"Goods_2":{"start":0,"end":0},)"
                        R"("Goods_3":{"start":0,"end":0}})");
    for (const char* broken : {"", "{", "[1]"}) {
        load(broken);
        EXPECT_TRUE(save().getPlayerInfo().unlimitGoods.empty());
    }
}

// Booster 1 is unlocked, 2 isn't; it is second 1000.
TEST_F(UnlimitedTest, meetsTheServersPeriods) {
    // Of two waiting times the longer one wins: 60 and 90 give 90, 60 and 30 give 60. For the
    // unlocked booster the result starts at once, as 1000 to 1090. Of two running periods the
    // server's is taken if it ends later, but not for the locked booster.
    struct {
        const char *key, *own, *server, *result;
        // Tells whether a message is expected. A waiting time of 60 that beats the server's 30 is
        // still announced for booster 1, because it starts running.
        bool told;
    } cases[] = {
        {"Goods_1", "", "[-1, 60]", "1000 1060", true},
        {"Goods_2", "", "[-1, 60]", "-1 60", true},
        {"Goods_1", "", "[900, 1100]", "900 1100", true},
        {"Goods_1", "[-1, 60]", "[-1, 90]", "1000 1090", true},
        {"Goods_1", "[-1, 60]", "[-1, 30]", "1000 1060", true},
        {"Goods_2", "[-1, 60]", "[-1, 90]", "-1 90", true},
        {"Goods_2", "[-1, 60]", "[-1, 30]", "-1 60", false},
        {"Goods_2", "[-1, 60]", "[900, 1100]", "900 1100", true},
        {"Goods_1", "[900, 1100]", "[950, 1200]", "950 1200", true},
        {"Goods_1", "[900, 1100]", "[950, 1050]", "900 1100", false},
        {"Goods_2", "[900, 1100]", "[950, 1200]", "900 1100", false},
        {"Goods_1", "[900, 1100]", "[\"950\", 1200]", "900 1100", false},
        {"Goods_1", "[0, 0]", "[1, 999]", "0 0", false},
    };
    // Turns "[900, 1100]" into an object with start and end. Quotes around a number are kept,
    // which is how one case sends a start of the wrong type.
    const auto periodOf = [](std::string pair) {
        pair.replace(pair.find(", "), 2, R"(, "end": )").replace(0, 1, R"({"start": )");
        return pair.replace(pair.size() - 1, 1, "}");
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.key) + " own " + c.own + ", server " + c.server);
        const std::string member = "{\"" + std::string(c.key) + "\": ";
        load(*c.own ? member + periodOf(c.own) + "}" : "{}");
        json::Document reply;
        ASSERT_TRUE(json::parse(member + periodOf(c.server) + "}", reply, "reply"));
        save().goodsDataSyncWithJsonUnlimit(reply);
        EXPECT_EQ(period(c.key), c.result);
        EXPECT_EQ(takeTold(), c.told ? "UnlimitGoods " : "");
    }
}

TEST_F(UnlimitedTest, whatHasEndedAtTheServerDoesNotWaitOnAPhoneThatIsASecondBehind) {
    // The server is at 1001 and the phone at 1000. A period that is over must stay 0 and 0 and not
    // become time that waits for the locked booster 2.
    dk::hearServerClock(1001);
    json::Document reply;
    ASSERT_TRUE(json::parse(R"({"Goods_2": {"start": 0, "end": 0}})", reply, "reply"));
    save().goodsDataSyncWithJsonUnlimit(reply);
    dk::hearServerClock(0);
    EXPECT_EQ(period("Goods_2"), "0 0");
}

TEST_F(UnlimitedTest, boostersAreTakenAndUsed) {
    // A global that outlives the test, so it is set to zero for the count at the end.
    statisLevelInfo.usedHelperCount = 0;
    save().setUnlimitPropWithLevel(1, 1);
    EXPECT_FALSE(save().isPropUnlimit(GoodsType_Color));

    // Three boosters are selected: the player owns one of the first and none of the second, and
    // the third is covered by its limited-time entry.
    playedLevel = {.selectedItems{{1, 1}, {2, 1}, {3, 1}}, .limittimeGoods{3}};
    EXPECT_TRUE(save().checkUseLimittimeGoods(3));
    EXPECT_EQ(save().consumeItemTakeInGame(), (std::vector<int>{1, 3})); // there is none of the second
    EXPECT_TRUE(save().getSelectItemTakeInGame().empty());
    EXPECT_FALSE(save().checkUseLimittimeGoods(3)); // one use for each entry
    EXPECT_EQ(goods(), "Goods_1=0+Goods_5=2");

    EXPECT_FALSE(save().consumeFixedTypeProp(3, 1));
    EXPECT_TRUE(save().consumeFixedTypeProp(5, 1));
    save().increaseUnlimitGoodsTime("Unlimit_Goods_1", 1);
    // None of booster 1 is left, but its free hour is running. The use succeeds, the stock stays
    // at 0, and no second change is recorded.
    EXPECT_TRUE(save().consumeFixedTypeProp(1, 1));
    EXPECT_EQ(goods(), "Goods_1=0+Goods_5=1");
    EXPECT_EQ(pending(), "Goods_1=-1 Goods_5=-1");
    EXPECT_EQ(statisLevelInfo.usedHelperCount, 6);
}

} // namespace
