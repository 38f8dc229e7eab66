/*
 * Drives the coin tasks, the goods shop, the coin wheel and the sale of boosters against a test
 * server, and checks that client and server end with the same coins. A test starts the game with
 * begin, acts through the singletons, and then reads the outcome from the message that hear
 * returns and from the global Data objects. Server faults and changed offers have to be set before
 * the request they are meant for. An empty goodsDifference means that the two sides hold the same
 * goods.
 */
#include "tests/events/playing_test.h"

#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "gamedata/DataGame.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"

using testing::Contains;
using testing::SizeIs;

namespace {

class CoinsTest : public PlayingTest {
protected:
    void begin(bool loggedIn = true) {
        start({.level = 20,
               .events = {"coin_tasks", "coin_goods", "coin_props", "coin_wheel"},
               .loggedIn = loggedIn});
    }
    // The completions go out in one burst and settle runs only after the last, so uploads can
    // overlap here. Calling step once for each completion would test something else.
    void step(SorbelCoinTaskId id, int times) {
        while (times-- > 0)
            tasks.completeTask(id);
        settle();
    }
    // A true from getTaskAward does not mean that an award came. The message tells the outcome:
    // WithData for a granted award, WithoutData for a failed one, Nothing when no message was
    // sent.
    Heard claim(int id) {
        EXPECT_TRUE(tasks.getTaskAward(id));
        return hear(Msg_SorbelCoinTask_ReceiveTaskAward);
    }
    // The index is the place in the shown list and the id names the goods. They are passed
    // separately so that a test can let them disagree.
    Heard exchange(int index, int id) {
        DataActivityMoment.chosenGoodsIndex = index;
        EXPECT_TRUE(shop.exchangeGoods(id, "a@b.example"));
        return hear(Msg_Moment_ExchangeGoods);
    }
    static int coins() { return save().getPlayerSorbelCoin(); }

    UserDataActivityMoment& shop = *UserDataActivityMoment::getInstance();
    UserDataActivityTurnTableMoment& wheel = *UserDataActivityTurnTableMoment::getInstance();
};

TEST_F(CoinsTest, ADayOfTasksAndTheNext) {
    begin();
    EXPECT_TRUE(tasks.hasCompleteTask());
    tasks.claimFreeCoin();
    EXPECT_EQ(hear(Msg_SorbelCoinTask_GetFreeCoin), WithData);
    EXPECT_FALSE(tasks.hasCompleteTask());

    step(SorbelCoinTask_UseProp, 5); // all uploads but the first are dropped; its reply makes up for them
    // Five completions count as 3, so the count stops at the task's target.
    EXPECT_EQ(server().heard(Kind::CoinTaskUpload).back().number("complete"), 3);
    EXPECT_EQ(claim(SorbelCoinTask_UseProp), WithData);
    EXPECT_EQ(claim(SorbelCoinTask_UseProp), WithoutData);
    EXPECT_THAT(server().heard(Kind::CoinTaskRefresh), SizeIs(1));
    EXPECT_EQ(claim(SorbelCoinTask_Share), Nothing);
    EXPECT_EQ(coins(), 50 + 20 + 10);

    win();
    win();
    skipToTheEndOf("coin_tasks");
    // Two calls in a row must lead to cycle 2 and not to 3: a day that has already been replaced
    // may not be ended again.
    tasks.monitorStaleData();
    tasks.monitorStaleData();
    EXPECT_EQ(DataActivitySorbelCoinTask.cycling, 2);
    EXPECT_FALSE(tasks.findTask(SorbelCoinTask_UseProp)->hadClaim);
    EXPECT_EQ(claim(SorbelCoinTask_NewLevel), WithData);
    // The start at level 20 and two wins give 22. Each win is worth 5 level coins, so this claim
    // lifts the coins from 80 to 90 below.
    EXPECT_EQ(server().heard(Kind::CoinTaskClaim).back().number("maxLevelProgress"), 22);
    EXPECT_EQ(tasks.findTask(SorbelCoinTask_UseProp)->complete, 0);
    EXPECT_FALSE(tasks.hasCompleteTask());
    EXPECT_EQ(coins(), 90);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinsTest, CountsAndLevelCoinsOutliveLostUploadsAndARunWithoutTheServer) {
    earlierRun([&] {
        begin();
        server().setFault(Kind::CoinTaskUpload, Fault::down());
        step(SorbelCoinTask_WatchAd, 2);
        win();
    });
    earlierRun([&] {
        begin(false);
        win();
    });
    begin();
    // Each of the two earlier runs had a win, yet the sum is that of a single one: the win without
    // a login adds nothing, and the one whose upload was lost is kept.
    EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 5);
    EXPECT_EQ(tasks.findTask(SorbelCoinTask_WatchAd)->complete, 2);
    EXPECT_THAT(server().heard(Kind::CoinTaskUpload), SizeIs(1));
}

TEST_F(CoinsTest, AnAnswerOfYesterdayLeavesTodaysTasksAlone) {
    begin();
    // Leaving the skip aside, run(1) and run(10) stay below the delay of 20, so the new day begins
    // while the answer is still out. The later run(20) brings the sum to 31 and lets the answer
    // in, which must not put yesterday's count into cycle 2.
    server().setFault(Kind::CoinTaskUpload, Fault::slow(20).once());
    tasks.completeTask(SorbelCoinTask_UseProp);
    run(1);
    skipToTheEndOf("coin_tasks");
    run(10);
    ASSERT_EQ(DataActivitySorbelCoinTask.cycling, 2);
    run(20);
    EXPECT_EQ(DataActivitySorbelCoinTask.cycling, 2);
    EXPECT_EQ(tasks.findTask(SorbelCoinTask_UseProp)->complete, 0);
}

TEST_F(CoinsTest, ADayWhoseEndIsNotKnownDoesNotEndAtOnce) {
    begin();
    DataActivitySorbelCoinTask.reset();
    // The time to the reset is an object instead of a number. If it were taken as zero,
    // monitorStaleData would end the day at once and move on from cycle 1.
    tasks.parseActivityData(json(R"({"cycling":1,"timeToNextReset":{},"task_info":[{"id":1,"target":3}]})"));
    tasks.monitorStaleData();
    EXPECT_EQ(DataActivitySorbelCoinTask.cycling, 1);
}

TEST_F(CoinsTest, OnlyARefusalDropsTheLevelCoins) {
    begin();
    win();
    server().setFault(Kind::CoinTaskClaim, Fault::down());
    // Both failures sound alike to the listener, WithoutData, but differ in what stays. After a
    // dead connection the 5 level coins can still be claimed; after an answer with status 1 they
    // are gone once the tasks are refreshed, and nothing is paid out.
    EXPECT_EQ(claim(SorbelCoinTask_NewLevel), WithoutData);
    EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 5);
    server().setFault(Kind::CoinTaskClaim, Fault::answers(R"({"status":1})"));
    EXPECT_EQ(claim(SorbelCoinTask_NewLevel), WithoutData);
    tasks.refreshTask();
    EXPECT_EQ(hear(Msg_SorbelCoinTask_GetNewestTask), WithData);
    EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 0);
    EXPECT_EQ(coins(), 0);
}

TEST_F(CoinsTest, AServerThatKeepsItsLowerCountsIsNotToldForEver) {
    begin();
    server().setFault(Kind::CoinTaskUpload,
                      Fault::answers(R"({"task_info":[{"id":1,"target":3},{"id":3,"target":3}]})"));
    // The replies name no counts, so the client stays ahead of the server. Were each lower reply a
    // reason to upload again, settle would let more than these two uploads through.
    step(SorbelCoinTask_UseProp, 1);
    step(SorbelCoinTask_WatchAd, 1);
    EXPECT_THAT(server().heard(Kind::CoinTaskUpload), SizeIs(2));
    EXPECT_EQ(tasks.findTask(SorbelCoinTask_UseProp)->complete, 1);
}

TEST_F(CoinsTest, TheGateGoesByStoreConsentAndLevel) {
    entryOf("coin_goods")["open_level"] = 21;
    begin();
    // The channel is global and stays as the last call left it, so the win below is made under
    // channel 4.
    const auto gate = [&](int channel) {
        G_IapChannel = channel;
        return std::string(shop.checkConsentAgreement() ? "open" : "shut") +
               (shop.checkLock() ? ", locked" : "");
    };
    EXPECT_EQ(gate(0), "open, locked");
    EXPECT_EQ(gate(1), "open, locked");
    EXPECT_EQ(gate(2), "shut, locked");
    EXPECT_EQ(gate(4), "shut, locked");
    win();
    EXPECT_EQ(gate(4), "shut");
    // The win was made while the gate was shut and locked, so it brings none of the 5 level coins
    // that a win gives otherwise.
    EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 0);

    shop.recordOnsentAgreement();
    DataActivityMoment.openLevel = 30;
    // With the level at 21 and openLevel raised to 30, only channel 4 becomes locked. Clearing the
    // task data then shuts channel 4 again, although the consent was recorded.
    EXPECT_EQ(gate(2), "open");
    EXPECT_EQ(gate(4), "open, locked");
    DataActivitySorbelCoinTask.reset();
    EXPECT_EQ(gate(4), "shut, locked");
}

TEST_F(CoinsTest, GoodsAreExchangedWhileCoinsStockAndTimeLast) {
    // The stock is cut to two before begin, so that the first list already carries it.
    server().offer("events/coin_goods")["goods"].items()[0]["total_num"] = 2;
    begin();
    ASSERT_THAT(DataActivityMoment.goodsList, SizeIs(3));
    EXPECT_EQ(exchange(0, 1), WithoutData);
    EXPECT_EQ(DataActivityMoment.exchangeResult, 20003);

    give("SorbelCoin=7000");
    server().setFault(Kind::UploadGoods, Fault::down());
    give("SorbelCoin=1"); // not confirmed yet, and still counted once
    EXPECT_EQ(exchange(0, 1), WithData);
    // 7001 coins less 3000 give 4001, and the second exchange leaves 1001.
    EXPECT_EQ(coins(), 4001);
    EXPECT_EQ(exchange(-1, 1), WithData) << "the list has changed under the request";
    EXPECT_EQ(coins(), 1001);
    EXPECT_EQ(DataActivityMoment.exchangeRecords.front().rewardUrl, "https://gifts.example/voucher/1-2");

    // Both pieces are gone by now, but the list shows it only after the third exchange has failed.
    EXPECT_FALSE(DataActivityMoment.goodsList[0].isSoldOut());
    EXPECT_EQ(exchange(0, 1), WithoutData);
    EXPECT_TRUE(DataActivityMoment.goodsList[0].isSoldOut());
    server().switchOff("coin_goods");
    EXPECT_EQ(exchange(1, 2), WithoutData);
    EXPECT_FALSE(shop.checkShowSweetGift());

    // Emptied first, so that the two records can only come from the reply. The newest stands in
    // front.
    DataActivityMoment.exchangeRecords.clear();
    shop.requestMyGiftData();
    EXPECT_EQ(hear(Msg_Moment_GetMyGift), WithData);
    ASSERT_THAT(DataActivityMoment.exchangeRecords, SizeIs(2));
    EXPECT_EQ(DataActivityMoment.exchangeRecords.front().rewardUrl, "https://gifts.example/voucher/1-2");
}

TEST_F(CoinsTest, TheWheelTakesAndGivesAtItsReplyOrNotAtAll) {
    begin();
    give("SorbelCoin=300");
    for (const Fault& fault : failures()) {
        server().setFault(Kind::CoinWheelSpin, fault.once());
        wheel.spinTurnTable();
        EXPECT_EQ(hear(Msg_UpdateTurnTableMoment), WithoutData);
        EXPECT_EQ(coins(), 300);
        run(11); // until it is known that nothing was booked
    }
    // A spin costs 30 coins, so six need 180 of the 300 that the failed spins left untouched.
    for (int spin = 0; spin < 6; ++spin) {
        wheel.spinTurnTable();
        EXPECT_EQ(hear(Msg_UpdateTurnTableMoment), WithData);
        EXPECT_THAT(DataTurnTableMoment.spinAwardList, Contains(DataTurnTableMoment.spinAward));
        EXPECT_EQ(goodsDifference(), "");
    }
    wheel.getGrandPrize();
    EXPECT_EQ(hear(Msg_GrandpizeMoment), WithoutData);
    EXPECT_EQ(DataTurnTableMoment.lastGrandPrizeAward, "Gold=500");
}

TEST_F(CoinsTest, AKillInASpinLeavesCostAndAwardOrNeither) {
    killAtEachCommit(
        [&] {
            // A single sector makes the award certain, and 30 coins pay for exactly one spin.
            server().offer("events/coin_wheel")["sectors"] =
                standin::Json::parse(R"([{"award":"Goods_7=99","weight":1}])");
            begin();
            give("SorbelCoin=30");
        },
        [&] {
            wheel.spinTurnTable();
            settle();
        },
        [&] {
            // Without a login the check sees what the save alone holds after the kill: either no
            // coins and the 99 props, or the coins and no award. Only then may the server have its
            // say.
            begin(false);
            EXPECT_EQ(coins() == 0, save().getFixedTypePropCount(7) >= 99);
            logIn();
            EXPECT_EQ(goodsDifference(), "");
        });
}

TEST_F(CoinsTest, BoostersAreSoldForCoins) {
    begin();
    give("SorbelCoin=100");
    // The booster costs 60: 100 coins become 40, and the second request fails for want of coins
    // and leaves the 40 alone.
    for (const Heard expected : {WithData, WithoutData}) {
        ServerDataManager::getInstance()->requestNetData(
            RequestNetEnum(Kind::CoinProps),
            {{"request_type", "exchange_goods"}, {"exchange_target", "Goods_5=1"}});
        EXPECT_EQ(hear(Msg_MomentPropsExchange), expected);
        EXPECT_EQ(coins(), 40);
        EXPECT_EQ(goodsDifference(), "");
    }
}

} // namespace
