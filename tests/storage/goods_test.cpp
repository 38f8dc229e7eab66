/*
 * Checks how the player's goods are counted, stored and reconciled with the server. Goods live in
 * one text of the form "Gold=300+Goods_1=2", and changes the server has yet to learn are kept as
 * rows with a time in milliseconds. When the server sends its counts, these pending changes are
 * added on top, and a confirmation removes them. The tests set the goods with have(), act on the
 * save, then compare the goods text, the pending rows and the messages to the screens.
 */
#include "tests/storage/goods_test.h"

#include "base/java.h"
#include "base/json.h"
#include "storage/PlayerInfo.h"

using engine::Clock;
namespace json = engine::json;

namespace {

// Names are written back in sorted order. For a name that occurs twice the last count wins, and a
// number is read up to the first character that doesn't fit, so " -7x" gives -7.
TEST_F(GoodsTest, goodsTextsAreReadAndWritten) {
    start();
    struct {
        const char *stored, *written;
    } texts[] = {
        {"", ""},
        {"Gold=1200+Energy=5+Goods_1=3", "Energy=5+Gold=1200+Goods_1=3"},
        {"Gold=10+Gold=20+Goods_9= -7x", "Gold=20+Goods_9=-7"},
    };
    for (const auto& [stored, written] : texts) {
        have(stored);
        save().SaveGoodsDataInDB();
        EXPECT_EQ(goods(), written);
    }
}

// The last argument decides whether a change is recorded for the server; the count itself changes
// either way.
TEST_F(GoodsTest, changesAreSavedAndKeptForTheServer) {
    start();
    have("Gold=300");
    EXPECT_EQ(save().increaseFixedIdGoods("Goods_2", 3, true), 3);
    EXPECT_EQ(save().increaseFixedIdGoods("Goods_2", 1, false), 4);
    // The count stops at 0, but the record keeps the full -500, as the expectation at the end
    // shows.
    EXPECT_EQ(save().decreaseFixedIdGoods("Gold", 500, true), 0);
    // There was none to take, so nothing is recorded.
    EXPECT_EQ(save().decreaseFixedIdGoods("SorbelCoin", 1, true), 0);
    EXPECT_EQ(save().increaseFixedIdGoods("Gold", 2'000'000'000, false), 2'000'000'000);
    // Two times 2,000,000,000 doesn't fit into an int; the sum stops at the largest value instead
    // of turning negative.
    EXPECT_EQ(save().increaseFixedIdGoods("Gold", 2'000'000'000, false), 2'147'483'647);
    restart();
    EXPECT_EQ(save().getFixedTypePropCount(2), 4);
    EXPECT_EQ(save().getPlayerGold(), 2'147'483'647);
    EXPECT_EQ(pending(), "Goods_2=3 Gold=-500");
}

TEST_F(GoodsTest, theServersCountsWinOverAllButPendingChanges) {
    start();
    have("Energy=2+Gold=300");
    // One record can hold several goods. For gold these two add up to -150, so 1000 from the
    // server becomes 850 and 100 becomes 0 rather than -50.
    save().increaseGoodsChangeRecord(std::vector<std::string>{"Gold=-200", "Energy=1+Gold=50"});
    save().goodsDataSyncWithGold(1000);
    EXPECT_EQ(goods(), "Energy=2+Gold=850");
    save().goodsDataSyncWithGold(100);
    EXPECT_EQ(goods(), "Energy=2+Gold=0");
    EXPECT_EQ(takeTold(), "GoldNum GoldNum ");

    json::Document reply;
    // A fraction, an empty name and a list are skipped, while an unknown name is taken. Gold
    // becomes 205 - 150 = 55, and energy, which the reply doesn't mention, stays.
    ASSERT_TRUE(json::parse(R"({"Goods_1": 2, "Goods_3": 1.5, "": 4, "Gold": 205, "Other": 1, "no": []})",
                            reply, "reply"));
    save().goodsDataSyncWithJson(reply);
    EXPECT_EQ(goods(), "Energy=2+Gold=55+Goods_1=2+Other=1");
    EXPECT_EQ(takeTold(), "GoodsNum GoldNum ");
    // Neither a value of the wrong kind nor an empty text sends a message.
    save().goodsDataSyncWithJson(reply["no"]);
    save().goodsDataSyncWithStrConfig("");
    EXPECT_EQ(takeTold(), "");
}

TEST_F(GoodsTest, goldThatComesOrGoesIsToldToTheAnalytics) {
    start();
    engine::JavaTable::clearCalls();
    have("Gold=120+Energy=9");                       // + 120
    save().increaseFixedIdGoods("Gold", 100, false); // not told
    save().goodsDataSyncWithGold(150);               // - 70
    std::string calls;
    for (const auto& call : engine::JavaTable::calls()) {
        // Five letters from the fourth on tell the two methods apart: "EarnV" or "Spend". The
        // amount is the second argument.
        if (call.method.ends_with("VirtualCurrency"))
            calls += call.method.substr(3, 5) + std::to_string(std::get<int>(call.arguments[1])) + " ";
    }
    EXPECT_EQ(calls, "EarnV120 Spend70 ");
}

// The time is the key of a record, so the second one in the same millisecond moves on to the next.
// The upload is sorted by it, which puts the record made after the clock went back first.
TEST_F(GoodsTest, theUploadListsChangesByTime) {
    start();
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), "");
    save().increaseGoodsChangeRecord("Gold=1");
    save().increaseGoodsChangeRecord("Gold=2"); // in the same millisecond
    Clock::shiftWall(-10);
    save().increaseGoodsChangeRecord("a\"b=3");
    const std::string upload =
        R"({"1735689599990":"a\"b=3","1735689600000":"Gold=1","1735689600001":"Gold=2"})";
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), upload);
    restart();
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), upload);

    // Records belong to a player: player 7 neither sees those of the first player nor can delete
    // them. pending() reads the rows of all players and still finds them.
    save().setPlayerID("7");
    save().loadGoodsChangeRecrodData();
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), "");
    save().deleteGoodsChangeRecord(1735689600000); // another player's
    EXPECT_EQ(pending(), "a\"b=3 Gold=1 Gold=2");
}

TEST_F(GoodsTest, confirmedChangesAreForgotten) {
    start();
    std::vector<int64_t> confirmed;
    for (int i = 0; i < 46; ++i) {
        save().increaseGoodsChangeRecord("Gold=" + std::to_string(i));
        // The clock stands still, so each record gets the millisecond after the one before it.
        confirmed.push_back(kNow * 1000 + i);
    }
    // The last record stays unconfirmed and has to survive the deletion of the rest.
    confirmed.pop_back();
    save().deleteGoodsChangeRecord(confirmed);
    EXPECT_EQ(pending(), "Gold=45");
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), R"({"1735689600045":"Gold=45"})");

    // A row that this run has not read stays until it is named alone.
    save().execSQL("INSERT INTO goodschangerecord VALUES('0', 5, 'Gold=5')");
    save().deleteGoodsChangeRecord(std::vector<int64_t>{5});
    EXPECT_EQ(pending(), "Gold=5 Gold=45");
    save().deleteGoodsChangeRecord(5);
    EXPECT_EQ(pending(), "Gold=45");
}

// Grants, loses a level, waits, starts again and hears of the server's balance.
TEST_F(GoodsTest, anEveningOfPlay) {
    // getPlayerEnergy() comes first because it settles the refill, which can change the clock, the
    // goods and the pending rows read after it.
    const auto state = [] {
        const int energy = save().getPlayerEnergy();
        return "energy " + std::to_string(energy) + ", refill at " +
               std::to_string(save().getPlayerInfo().getenergystart - kNow) + ", " + goods() + " / " +
               pending();
    };
    start();
    save().playerGetAward("Gold=100+Goods_1=2", true, "test");
    EXPECT_EQ(state(), "energy 5, refill at -1735689600, Energy=5+Gold=400+Goods_1=2 / Gold=100 Goods_1=2");
    EXPECT_TRUE(save().consumeEnergy());
    Clock::pass(500);
    save().handleConsumeEnergy();
    EXPECT_EQ(state(), "energy 4, refill at 0, Energy=4+Gold=400+Goods_1=2 / Gold=100 Goods_1=2 Energy=-1");
    // The refill clock began when the level did, not when the energy was taken: 1800 - 500 = 1300.
    EXPECT_EQ(Energy_RecoverRemain, 1300);
    Clock::pass(2000);
    restart();
    // 2500 seconds after the level began the energy is back at the cap, so the clock stands at now
    // and the rest of 700 seconds is dropped.
    EXPECT_EQ(state(), "energy 5, refill at 2500, Energy=5+Gold=400+Goods_1=2 / "
                       "Gold=100 Goods_1=2 Energy=-1 Energy=1");
    save().goodsDataSyncWithStrConfig("Gold=310+Energy=5");
    // Gold is 310 plus the pending 100. For energy the pending -1 and 1 cancel out, and Goods_1,
    // which the server didn't mention, stays.
    EXPECT_EQ(state(), "energy 5, refill at 2500, Energy=5+Gold=410+Goods_1=2 / "
                       "Gold=100 Goods_1=2 Energy=-1 Energy=1");
}

} // namespace
