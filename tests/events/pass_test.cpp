/*
 * Tests a pass that turns points into levels, each with a free and a gold award, and fills a gold
 * box once the levels are done. begin() offers the table and logs in, join() goes on to enter the
 * pass, earn() adds points and handOverReceipt() opens the gold track. What is unclaimed at a
 * cycle's end can still be claimed after it, whether the game ran on or was started anew.
 * killAtEachCommit() takes a preparation, the steps to interrupt and a check that must hold after
 * each interruption.
 */
#include "base/settings.h"
#include "store/IapManager.h"
#include "tests/events/playing_test.h"

using standin::Json;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

namespace {

class PassTest : public PlayingTest {
protected:
    // Four levels, 10, 20 and 30 points apart; then 50 gold for each 10 points, up to 200.
    void begin() {
        // The table must be in the server's entry before start() brings it to the game. Level 0
        // costs nothing, so the first point opens it, and the four levels take 0 + 10 + 20 + 30 =
        // 60 points together.
        entryOf("pass").merge(Json::parse(R"({"level_award": [
            {"level":0, "score":0, "free_award":"Gold=1", "gold_award":"Gold=100"},
            {"level":1, "score":10, "free_award":"Gold=2", "gold_award":"Goods_1=2"},
            {"level":2, "score":20, "free_award":"Gold=4", "gold_award":"Gold=400"},
            {"level":3, "score":30, "free_award":"Gold=8", "gold_box":"3_7", "gold_award":"Gold=800+Goods_2=1"}],
            "final_award": {"level_score":10, "level_gold":50, "max_gold":200}})"));
        start({.level = 20, .events = {"pass"}});
    }
    void join() {
        begin();
        pass.recordGuidance(); // the popup shows it first
        // This is the call that joins: before it, wins bring no points.
        pass.refresuOldDataStep();
        settle();
    }
    void earn(int points) {
        pass.addScore(points);
        settle();
    }
    // Writes the receipt's record directly, without a purchase, and waits until the game has dealt
    // with it and dropped the record.
    void handOverReceipt() {
        save().addOneIapRecord("order.1", "sorbel_pass", "receipt.order.1", "");
        EXPECT_TRUE(runUntil([] { return save().getIapRecordSize() == 0; }));
        settle();
    }
    PassStatus status() {
        const int64_t statements = Common::MySQLite::statements();
        const PassStatus now = pass.getStatus();
        EXPECT_EQ(Common::MySQLite::statements(), statements) << "the map asks for it all the time";
        return now;
    }
    static std::tuple<int, int, int> progress() {
        return {DataSorbelPass.level, DataSorbelPass.score, DataSorbelPass.gold};
    }
    static int gold() { return save().getPlayerGold(); }
};

TEST_F(PassTest, AWholeCycleFromJoiningToWhatIsLeftAtItsEnd) {
    begin();
    const int before = gold();
    EXPECT_EQ(status(), PassStatus_CanJoinFirstTime);
    EXPECT_TRUE(pass.checkPostLayer());
    pass.recordPostLayer();
    EXPECT_FALSE(pass.checkPostLayer());
    win();
    EXPECT_EQ(progress(), std::tuple(0, 0, 0)) << "not joined yet";

    EXPECT_FALSE(pass.refresuOldDataStep());
    win();
    EXPECT_EQ(status(), PassStatus_NewScore);
    earn(10);
    EXPECT_EQ(status(), PassStatus_NewLevel);
    EXPECT_EQ(pass.claimLevelAward(1, true), pass.ClaimSent);
    EXPECT_EQ(hear(Msg_SorbelPass_ClaimSuccess_Level), WithData);
    EXPECT_EQ(server().heard(Kind::PassLevelAward).back().text("claim_free_flag"), "0100");
    EXPECT_EQ(gold(), before + 2);

    ASSERT_TRUE(pass.checkCanPurchase());
    handOverReceipt();
    EXPECT_TRUE(pass.checkPrivilege());
    EXPECT_EQ(save().getPlayerEnergy(), 8);
    // The 2 gold from before and the 100 of level 0, which come with the purchase itself. That
    // leaves the free award of level 0 and the gold award of level 1 to claim.
    EXPECT_EQ(gold(), before + 102);
    EXPECT_EQ(pass.getLevelAllAwardStr(), "Gold=1+Goods_1=2");
    pass.claimAllAward();
    EXPECT_EQ(hear(Msg_SorbelPass_ClaimSuccess_All), WithData);
    EXPECT_EQ(pass.claimAllAward(), pass.NothingToClaim);

    earn(1000);
    // Marks all points as shown; otherwise the status would still speak of something new instead
    // of a full box.
    pass.refresuOldDataAll();
    EXPECT_EQ(status(), PassStatus_Full);
    skip(server().event("pass").cycle().left - 600);
    skipToTheEndOf("pass"); // with the game open, so that no visit has asked for the next cycle
    EXPECT_EQ(save().getEnergyMaxLimit(), 5);
    EXPECT_EQ(status(), PassStatus_GoldBoxLeft);
    pass.claimGoldBox();
    EXPECT_EQ(hear(Msg_SorbelPass_ClaimSuccess_GoldBox), WithData);
    EXPECT_EQ(status(), PassStatus_AwardsLeft);
    pass.claimAllAward();
    EXPECT_EQ(hear(Msg_SorbelPass_ResetData), WithoutData);
    settle();

    // Free awards 1 + 2 + 4 + 8 = 15, gold awards 100 + 400 + 800 = 1300, and the box at its limit
    // of 200.
    EXPECT_EQ(gold(), before + 15 + 1300 + 200);
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(DataSorbelPass.cycling, 2);
    EXPECT_EQ(progress(), std::tuple(0, 0, 0));
    EXPECT_TRUE(pass.checkPostLayer());
}

TEST_F(PassTest, PointsClimbTheLevelsAndThenFillTheGoldBox) {
    join();
    // 45 points at level 3 use 30 to finish it and 10 for 50 gold, leaving 5. The 25 meet 3 points
    // already there: two more tens reach the limit of 200, and from then on the score stands at a
    // full 10.
    const std::pair<int, std::tuple<int, int, int>> steps[] = {
        {5, {1, 5, 0}},   {10, {2, 5, 0}},    {15, {3, 0, 0}},    {45, {4, 5, 50}},
        {8, {4, 3, 100}}, {25, {4, 10, 200}}, {99, {4, 10, 200}},
    };
    for (const auto& [points, expected] : steps) {
        pass.addScore(points);
        EXPECT_EQ(progress(), expected) << points;
    }
    using Box = StrAwardBox;
    EXPECT_THAT(pass.getGoldAwardBoxs(), ElementsAre(Field(&Box::award, "Gold=600"), Field(&Box::boxId, 7),
                                                     Field(&Box::award, "Goods_1=2")));
}

TEST_F(PassTest, ThePopupCatchesUpStepByStep) {
    join();
    // 77 points less the 60 of the levels leave 17: 50 gold and 7 points. The popup shows one
    // level for each call and the gold in a step of its own.
    pass.addScore(77);
    std::vector<std::tuple<int, int, int>> shown;
    while (pass.refresuOldDataStep())
        shown.emplace_back(DataSorbelPass.shownLevel, DataSorbelPass.shownScore, DataSorbelPass.shownGold);
    EXPECT_THAT(shown, ElementsAre(std::tuple(2, 0, 0), std::tuple(3, 0, 0), std::tuple(4, 7, 0),
                                   std::tuple(4, 7, 50)));
    EXPECT_EQ(pass.getStatus(), PassStatus_Running);
}

TEST_F(PassTest, WhatACycleLeftIsOfferedFirstInTheNext) {
    earlierRun([&] {
        join();
        earn(70);
        handOverReceipt();
        // Takes the 400 gold of level 2 now. The 100 of level 0 came with the receipt, so the next
        // cycle owes 15 + 800 = 815 gold.
        pass.claimLevelAward(2, false);
        skipToTheEndOf("pass");
    });
    begin();
    const int before = gold();
    EXPECT_EQ(DataSorbelPass.cycling, 2);
    EXPECT_EQ(pass.getStatus(), PassStatus_GoldBoxLeft);
    pass.claimGoldBox();
    settle();
    EXPECT_EQ(pass.getWaitClaimLeveAward(), "Gold=815+Goods_1=2+Goods_2=1");
    pass.claimAllAward();
    settle();
    EXPECT_EQ(gold(), before + 50 + 815);
    EXPECT_EQ(pass.getStatus(), PassStatus_CanJoin);
    EXPECT_EQ(pass.getLevelAwardFlag(true), "0000");
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(PassTest, ProgressThatTheServerMissedSurvivesABrokenEntryAndIsUploaded) {
    earlierRun([&] {
        join();
        server().setFault(Kind::PassUpload, Fault::down());
        // 33 points pay 0 + 10 + 20 for three levels and leave 3, which is the progress that the
        // next run must restore and upload.
        earn(33);
        for (const char* broken : {R"({"left_time":99, "level_award":[{"level":0},{"level":1}]})",
                                   R"({"left_time":99, "cycling":1, "level_award":[{"level":0}]})", "[]"}) {
            pass.resetData();
            pass.parseActivityData(json(broken));
            EXPECT_EQ(pass.getStatus(), PassStatus_None) << broken;
        }
    });
    begin();
    EXPECT_EQ(progress(), std::tuple(3, 3, 0));
    EXPECT_EQ(pass.getStatus(), PassStatus_Running);
    EXPECT_EQ(server().heard(Kind::PassUpload).back().number("level"), 3);
}

TEST_F(PassTest, TheTableIsSortedAndWhatIsMistypedIsSkipped) {
    start({.level = 20});
    // Sorted, the levels are 1, 2 and 3. Two are open; the first is claimed and its award of the
    // wrong type is dropped, so only Gold=2 is left. The flag "10" is filled up with a 0 for the
    // third level.
    pass.parseActivityData(json(R"({"left_time":100, "cycling":4, "limit_join_time":3600, "limit_level":"99",
        "level_award":[{"level":3,"free_award":"Gold=3"}, {"level":1,"free_award":1}, {"level":2,"free_award":"Gold=2"}],
        "user_data":{"level":2, "claim_free_flag":"10"}, "pre_user_data":[], "final_award":7})"));
    EXPECT_EQ(pass.getStatus(), PassStatus_Running) << "too late to join, but joined";
    EXPECT_EQ(pass.getLevelAwardFlag(true), "100");
    EXPECT_EQ(pass.getLevelAllAwardStr(), "Gold=2");
}

TEST_F(PassTest, AFailedClaimChangesNothing) {
    join();
    EXPECT_EQ(pass.claimLevelAward(4, true), pass.NothingToClaim);
    const int before = gold();
    for (const Fault& fault : failures()) {
        server().setFault(Kind::PassLevelAward, fault);
        pass.claimLevelAward(0, true);
        // While the first claim is on its way a second one is refused. After the failure the award
        // must be open again, or the next round couldn't send its claim.
        EXPECT_EQ(pass.claimLevelAward(0, true), pass.ClaimNotSent);
        EXPECT_EQ(hear(Msg_SorbelPass_ClaimFail), WithoutData);
        EXPECT_EQ(gold(), before);
        EXPECT_TRUE(pass.checkTipInfo());
    }
}

TEST_F(PassTest, AGarbledAnswerMarksTheAwardThatWasClaimed) {
    join();
    // The answer's "is_free" is no number, so the mark has to follow the request, which was for
    // the free award.
    server().setFault(Kind::PassLevelAward,
                      Fault::answers(R"({"status":0,"level":0,"is_free":"seven","awards":"Gold=1"})"));
    pass.claimLevelAward(0, true);
    settle();
    EXPECT_EQ(pass.getLevelAwardFlag(true), "1000");
    EXPECT_EQ(pass.getLevelAwardFlag(false), "0000");
}

TEST_F(PassTest, AKillNeverPartsAnAwardFromItsMark) {
    killAtEachCommit([&] { join(); },
                     [&] {
                         pass.claimAllAward();
                         settle();
                     },
                     [&] {
                         begin();
                         pass.claimAllAward();
                         settle();
                         EXPECT_FALSE(pass.checkTipInfo());
                         EXPECT_EQ(goodsDifference(), "");
                     });
}

// Whether the game runs on over the cycle's end, or is started in the next one.
TEST_F(PassTest, AKillAroundTheClaimsOfWhatIsLeftPaysEachOnce) {
    const auto claimWhatIsLeft = [&] {
        if (pass.getStatus() == PassStatus_GoldBoxLeft) pass.claimGoldBox();
        settle();
        if (pass.getStatus() == PassStatus_AwardsLeft) pass.claimAllAward();
        settle();
    };
    const auto playCycle = [&] {
        join();
        earn(70);
        handOverReceipt();
        // Kept in the settings, where it outlives the kill. It is read after the receipt, so it
        // already holds level 0's 100 gold; 50 from the box, 15 free and 400 + 800 are still to
        // come.
        engine::Settings::setInt("goldBefore", gold());
        skipToTheEndOf("pass");
    };
    const auto check = [&] {
        begin();
        claimWhatIsLeft();
        EXPECT_EQ(gold(), engine::Settings::getInt("goldBefore") + 50 + 15 + 1200);
        EXPECT_EQ(pass.getStatus(), PassStatus_CanJoin);
        EXPECT_EQ(goodsDifference(), "");
    };
    killAtEachCommit(playCycle, claimWhatIsLeft, check);
    const auto inTheNext = [&] {
        earlierRun(playCycle);
        begin();
        ASSERT_EQ(DataSorbelPass.preGold, 50);
    };
    killAtEachCommit(inTheNext, claimWhatIsLeft, check);
}

TEST_F(PassTest, AKillAroundThePurchaseBuysTheTrackOnce) {
    const auto prepare = [&] {
        join();
        engine::Settings::setInt("goldBefore", gold());
        settle();
    };
    const auto buy = [&] {
        pass.recordPurchaseStart();
        IapManager::getInstance()->purchase("sorbel_pass");
        run(10);
    };
    killAtEachCommit(prepare, buy, [&] {
        // This login may count the energy's upload twice, if the kill left it unconfirmed.
        earlierRun([&] { begin(), run(12); });
        begin();
        EXPECT_TRUE(pass.checkPrivilege());
        EXPECT_EQ(pass.getLevelAwardFlag(false), "1000");
        EXPECT_EQ(gold(), engine::Settings::getInt("goldBefore") + 100);
        EXPECT_EQ(save().getIapRecordSize(), 0);
        EXPECT_EQ(goodsDifference(), "");
    });
}

// The list may also have been written before the server heard of the receipt.
TEST_F(PassTest, AReceiptThatComesBeforeTheListStillOpensTheGoldTrack) {
    // The delays move the list's arrival against the receipt's handling, from almost at once to
    // long after. Each has its own device, so a pass bought in one round can't hide a failure in
    // the next.
    for (const double seconds : {0.1, 1.5, 15.0}) {
        SCOPED_TRACE(seconds);
        useDevice(std::to_string(seconds));
        earlierRun([&] {
            join();
            pass.recordPurchaseStart();
        });
        earlierRun([&] {
            start({.loggedIn = false});
            save().addOneIapRecord("order." + std::to_string(seconds), "sorbel_pass", "receipt", "");
            server().setFault(Kind::SecondList, Fault::slow(seconds).once());
            logIn();
            run(20);
            EXPECT_EQ(save().getIapRecordSize(), 0);
            EXPECT_TRUE(pass.checkPrivilege());
            EXPECT_TRUE(DataSorbelPass.showPurchaseSuccess && DataSorbelPass.showPurchaseClaim);
        });
    }
}

// The server's lists may come from a copy of its books that is some seconds behind.
TEST_F(PassTest, AListThatIsOlderThanTheSaleDoesNotSellItAgain) {
    join();
    std::map<Kind, std::string> old;
    bool lags = false;
    // The server still handles each request, so the sale is booked; only the two lists are
    // answered with the last body from before the lag. fetchEvents() must therefore run before
    // lags is set, or there might be no old body to give.
    carrier = [&](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        const Kind kind = server().heard().back().kind;
        if (kind != Kind::FirstList && kind != Kind::SecondList) return reply;
        if (!lags) old[kind] = reply.body;
        reply.body = old[kind];
        return reply;
    };
    fetchEvents();
    lags = true;
    IapManager::getInstance()->purchase("sorbel_pass");
    run(5);
    lags = false;
    run(130);
    EXPECT_TRUE(pass.checkPrivilege());
    EXPECT_FALSE(pass.checkCanPurchase());
    EXPECT_EQ(eventsDifference(), "");

    standin::Account player = account();
    server().event("pass").book(player)["bought"] = false; // he has his money back
    // Right after the sale an old list could not close the gold track, but a day later the
    // server's word counts again.
    skip(kDay);
    run(130);
    EXPECT_FALSE(pass.checkPrivilege());
}

TEST_F(PassTest, OnePaidInTheLastSecondsBringsItsAwardsInTheNextCycle) {
    join();
    earn(20);
    // The free awards are taken here, so what the late receipt adds to the former cycle's awards
    // is the gold award of level 1 alone.
    pass.claimAllAward();
    pass.recordPurchaseStart();
    skip(server().event("pass").cycle().left + 70);
    ASSERT_EQ(DataSorbelPass.cycling, 2);
    handOverReceipt();
    EXPECT_EQ(DataSorbelPass.preAwards, "Goods_1=2");
}

TEST_F(PassTest, NothingIsSoldThatTheCatalogueLacks) {
    entryOf("pass")["iap_id"] = 99;
    join();
    EXPECT_EQ(pass.getStatus(), PassStatus_Running);
    EXPECT_FALSE(pass.checkCanPurchase());
}

TEST_F(PassTest, WithNothingToOfferItAsksOnceAMinuteAtMost) {
    constexpr size_t kMinutes = 5;
    // No time left, a level above the player's 20, a mistyped cycle, and too little time left to
    // join. begin() merges other keys into the entry, so these values stay.
    const char* const entries[] = {R"({"left_time":0})", R"({"limit_level":99})", R"({"cycling":"one"})",
                                   R"({"limit_join_time":99999999})"};
    for (const char* entry : entries) {
        SCOPED_TRACE(entry);
        earlierRun([&] {
            entryOf("pass").merge(Json::parse(entry));
            begin();
            restless = false; // counts requests
            server().forgetHeard();
            run(60 * kMinutes);
            EXPECT_EQ(pass.getStatus(), PassStatus_None);
            EXPECT_LE(server().heard(Kind::SecondList).size(), kMinutes);
            EXPECT_LE(server().heard(Kind::PassUpload).size(), kMinutes);
        });
    }
}

} // namespace
