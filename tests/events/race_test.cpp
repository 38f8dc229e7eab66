/*
 * Plays three timed events against a simulated server: a race after a runner on the map, a kitchen
 * that turns won pieces into orders, and a chain of boxes. The fixtures hold references to an
 * event's singleton and to its global data, so a test drives the methods as the screens would and
 * then compares memory, the stored row, the last upload and the gold. Between the starts inside
 * one test, state passes through the save and the server. Changes to the server's entry therefore
 * come before start(), which reads it, and countFromHere() comes before whatever gained() is to
 * measure.
 */
#include "base/files.h"
#include "base/json.h"
#include "events/EventTime.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/DataGame.h"
#include "net/NetDataActivity.h"
#include "tests/events/level_test.h"

using standin::Json;
using testing::ElementsAre;

namespace {

// The race is counted in map levels: dest_level is where she stands, and she is caught once the
// newest unlocked level reaches it. A player at level 30 starts with her at 31.
class ChaseTest : public LevelTest {
protected:
    // The baseline is taken after settle(), so later differences don't include the start itself. A
    // failed ASSERT leaves just this helper, and the calling test goes on.
    void startRace() {
        start({.level = 30, .events = {"chase"}});
        ASSERT_TRUE(chase.checkStartLayer());
        chase.recordShowStartLayer();
        settle();
        countFromHere();
    }
    // The limit of 20 ends the loop when a broken race never reports a catch; the caller's next
    // expectation then fails instead of the test hanging.
    void catchHer() {
        for (int levels = 0; levels < 20 && !chase.checkGetGift(); ++levels)
            winLevel();
    }

    UserDataActivityChase& chase = *UserDataActivityChase::getInstance();
    StrDataChase& race = DataChase;
};

TEST_F(ChaseTest, lossesLetHerRunAndACatchPaysOnce) {
    earlierRun([&] {
        startRace();
        EXPECT_EQ(lastSent(Kind::ChaseUpload, "player_data"),
                  "{\n    \"cur_stage\": 1,\n    \"dest_level\": 31,\n    \"loss_count\": 0,\n    "
                  "\"total_level\": 0,\n"
                  "    \"flag_start\": true,\n    \"flag_finish\": false\n}");
        // From here no upload arrives, so the server keeps her at 31. The next start must prefer
        // the save's newer 33 to that older copy.
        server().setFault(Kind::ChaseUpload, Fault::down());
        // She has two moves.
        for (const auto warning : {chase.CatchMissed, chase.SheKeepsHerRun, chase.NoWarning}) {
            // The warning is asked for during the level and tells what giving up would do. With
            // her at 31 and 32 a move follows; at 33 both are used up, so checkMove() refuses and
            // tryMove() has to change nothing.
            begin();
            EXPECT_EQ(chase.checkShowFailLayer(), warning);
            giveUp();
            EXPECT_EQ(chase.checkMove(), warning != chase.NoWarning);
            chase.tryMove();
        }
    });
    start();
    countFromHere();
    EXPECT_EQ(race.shown_level, 33);
    // Level 12 was won long ago, and replaying it is no part of the race.
    EXPECT_FALSE(chase.tryChallenge(StageType_Normal, 12));
    // Wins of 30, 31 and 32 unlock 33, exactly where two losses have put her.
    catchHer();
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 33);
    EXPECT_EQ(chase.tryClaimAward(), "Gold=20");
    // The first claim has already moved on to the next stage, so a second tap finds nothing to
    // pay.
    EXPECT_EQ(chase.tryClaimAward(), "");
    EXPECT_EQ(race.dest_level, 37);

    winLevel(); // she is as far ahead as she may be
    EXPECT_EQ(race.total_level, 0);
    winLevel(); // she runs, and the win takes it back
    EXPECT_EQ(std::tuple(race.dest_level, race.loss_count, race.total_level), std::tuple(37, 0, 1));
    // What is sent has to be the very text that was stored, or the two copies could disagree at
    // the next start.
    EXPECT_EQ(lastSent(Kind::ChaseUpload, "player_data"), row("activity_chase", "player_data"));
    run(70);
    EXPECT_EQ(goodsDifference(), "");
}

// A catch that is not yet paid must survive whatever is played meanwhile: a loss may not let her
// escape, and further wins may not lose the award.
TEST_F(ChaseTest, aCatchWaitsUntilTheMapHasTimeForItAndTheRaceGoesOn) {
    startRace();
    catchHer();
    const int caughtAt = save().getCurrentMaxUnlockLevel();
    loseLevel();
    winLevel();
    winLevel();
    ASSERT_TRUE(chase.checkGetGift());
    // Two more levels are unlocked by now, but the map still has to show her where she was caught.
    EXPECT_EQ(race.shown_level, caughtAt);
    EXPECT_EQ(chase.tryClaimAward(), "Gold=20");
    // The next stage must begin ahead of the levels won while the award waited; otherwise she
    // would be caught again at once.
    EXPECT_GT(race.dest_level, save().getCurrentMaxUnlockLevel());
    catchHer();
    EXPECT_NE(chase.tryClaimAward(), "");
}

TEST_F(ChaseTest, aCatchOutlivesARestartBeforeTheMapHasPaid) {
    // Without later wins the catch is the last thing stored; with two of them, later writes follow
    // it and must not overwrite it.
    for (const int laterWins : {0, 2})
        earlierRun([&] {
            // Each case gets a device of its own, so the second one doesn't begin with the save of
            // the first.
            useDevice(std::to_string(laterWins));
            earlierRun([&] {
                startRace();
                catchHer();
                for (int i = 0; i < laterWins; ++i)
                    winLevel();
            });
            start();
            EXPECT_TRUE(chase.checkGetGift());
            EXPECT_EQ(chase.tryClaimAward(), "Gold=20");
            EXPECT_EQ(chase.tryClaimAward(), "");
        });
}

TEST_F(ChaseTest, onlyALevelOfTheRaceMovesHerAndTheServerHearsOfIt) {
    startRace();
    for (int losses = 0; losses < 2; ++losses)
        loseLevel();
    // One level for each loss: 31, 32, 33.
    ASSERT_EQ(race.dest_level, 33); // she has no move left
    // These wins go straight to the save without telling the race, so the unlocked level jumps to
    // 40 while she still stands at 33.
    for (int level = 30; level < 40; ++level)
        save().completeStage(level, kScore, 1, DataGameOver.failedAttempts); // on another device
    loseLevel();
    // She is set just ahead of the player, 40 + 1 = 41. Counting on from the old place would give
    // 34, a level already won.
    EXPECT_EQ(race.dest_level, 41);
    EXPECT_EQ(eventsDifference(), "");

    // Leaves keep_ui - 1 seconds on the countdown. In that last stretch the event still exists but
    // the race stands still: wins of 40 and 41 unlock 42, past her 41, and neither they nor the
    // loss move her.
    skip(secondsLeft(race.countdown) - race.keep_ui + 1);
    winLevel();
    winLevel();
    loseLevel();
    EXPECT_EQ(race.dest_level, 41);
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(ChaseTest, onTheLastLevelOfTheMapNobodyRuns) {
    startRace();
    const int last = CDataGame::getInstance()->getTotalLevelCurrentVersion();
    // Brings the player to the last level without playing the ones before it. There is no level
    // beyond for her to run to.
    save().addStageData(last, 0, 0, 0); // as a login brings it
    EXPECT_FALSE(chase.tryChallenge(StageType_Normal, last));
}

// The extreme values are those with which adding or subtracting a few levels would overflow an
// int, so they have to be refused before any arithmetic.
TEST_F(ChaseTest, aCopyWithNumbersBeyondTheMapIsNone) {
    const struct {
        const char* numbers;
        bool taken;
    } cases[] = {
        {R"("cur_stage": 1, "dest_level": 31, "loss_count": 0, "total_level": 0)", true},
        {R"("cur_stage": 1, "dest_level": 2147483647, "loss_count": 0, "total_level": 0)", false},
        {R"("cur_stage": 1, "dest_level": -2147483648, "loss_count": 0, "total_level": 0)", false},
        {R"("cur_stage": 2147483647, "dest_level": 31, "loss_count": 0, "total_level": 0)", false},
        {R"("cur_stage": 1, "dest_level": 31, "loss_count": -1, "total_level": 2147483647)", false},
    };
    for (const auto& [numbers, taken] : cases) {
        engine::json::Document copy;
        engine::json::parse(std::string("{") + numbers + R"(, "flag_start": true, "flag_finish": false})",
                            copy, "copy");
        ChaseProgress progress;
        EXPECT_EQ(chase.parsePlayerData(progress, copy), taken) << numbers;
        // A refused copy must leave the progress as it was, with dest_level at 0, and not half
        // filled.
        EXPECT_EQ(progress.dest_level, taken ? 31 : 0) << numbers;
    }
}

TEST_F(ChaseTest, theRaceEndsWithItsStoryAndAnotherDeviceAndCycleFollow) {
    earlierRun([&] {
        startRace();
        for (int stage = 1; stage <= 5; ++stage) {
            catchHer();
            EXPECT_NE(chase.tryClaimAward(), "");
            settle();
        }
        EXPECT_FALSE(chase.tryChallenge(StageType_Normal, save().getCurrentMaxUnlockLevel()));
        EXPECT_FALSE(chase.checkFinishLayer());
        // The server keeps the finished race while the save loses its row, so the next start can
        // learn of stage 6 from the server alone.
        server().setFault(Kind::ChaseUpload, Fault::down());
        save().execSQL("DELETE FROM activity_chase"); // as after a new installation
    });
    earlierRun([&] {
        start();
        EXPECT_EQ(race.cur_stage, 6);
        // With 7000 seconds left the icon is gone and the finish layer is due, once. Right after
        // the fifth catch it was still too early for it.
        skip(server().event("chase").cycle().left - 7000);
        EXPECT_FALSE(chase.checkShowIcon());
        EXPECT_TRUE(chase.checkFinishLayer());
        chase.recordShowFinishLayer();
        EXPECT_FALSE(chase.checkFinishLayer());
        skipToTheEndOf("chase");
    });
    start();
    EXPECT_TRUE(chase.checkStartLayer());
    // The new cycle must not inherit the finished stage 6, neither from the save nor from the
    // server.
    EXPECT_EQ(race.cur_stage, 0);
}

// Gold and stage have to be written in one transaction. The claim is repeated with a kill at each
// commit, and the last function judges what is left.
TEST_F(ChaseTest, aKillLeavesTheAwardWithItsStageOrNeither) {
    killAtEachCommit(
        [&] {
            startRace();
            catchHer();
            run(70);
        },
        [&] { chase.tryClaimAward(); },
        [&] {
            // Without a login the state is what the kill left in the save, before a reply of the
            // server could mend it.
            start({.loggedIn = false});
            const int stage = Json::parse(row("activity_chase", "player_data"))["cur_stage"].number();
            // Gold that the account doesn't know yet is the award: 20 if the stage has advanced to
            // 2, otherwise 0.
            EXPECT_EQ(save().getPlayerGold() - account().count("Gold"), stage == 2 ? 20 : 0);
        });
}

TEST_F(ChaseTest, stagesWithAGapSwitchItOff) {
    // The second stage no longer follows the first, so there would be nowhere to go after the
    // first catch.
    entryOf("chase")["chase_index"].items()[1]["index"] = 9;
    start({.level = 30, .events = {"chase"}});
    EXPECT_FALSE(chase.checkStartLayer());
}

// Materials are kept as three counts in a fixed order, which is not the order of the piece
// numbers: pieces 1, 4 and 2 fill the first, second and third.
class CookingTest : public LevelTest {
protected:
    using Orders = UserDataActivityCooking::ShownOrders;

    // Its orders are 3, a timed 4 and 5, with a target of 100.
    void startAtSecondLevel() {
        // The server's entry is changed before the start reads it; 500 of each material means that
        // no order fails for want of them.
        entryOf("cooking").merge(
            {{"cooking_client_data", {{"cur_level", 2}}}, {"chess_collected", Json::list({500, 500, 500})}});
        start({.level = 30, .events = {"cooking"}});
        countFromHere();
    }

    UserDataActivityCooking& cooking = *UserDataActivityCooking::getInstance();
    StrDataCooking& kitchen = DataCooking;
};

TEST_F(CookingTest, anAbsurdScoreOfTheServerOverflowsNothing) {
    entryOf("cooking").merge({{"cooking_client_data", {{"cur_level", 2}, {"score", 2147483647}}},
                              {"chess_collected", Json::list({500, 500, 500})}});
    start({.level = 30, .events = {"cooking"}});
    // The score already stands at the largest int, so adding this order's coins plainly would make
    // it negative.
    cooking.completeOrder(0, true);
    EXPECT_GT(kitchen.score, 0);
}

TEST_F(CookingTest, onlyNewWinsBringMaterialsAndOnlyAfterTheFirstOrder) {
    start({.level = 30, .events = {"cooking"}});
    EXPECT_TRUE(cooking.checkPostLayer());
    EXPECT_TRUE(cooking.checkTipInfo());
    EXPECT_FALSE(cooking.tryChallenge(StageType_Normal, 30));
    cooking.completeOrder(0, false);
    // The same order again: the upload below still shows a score of 10 and a single finished
    // order.
    cooking.completeOrder(0, false);
    settle();
    EXPECT_EQ(lastSent(Kind::CookingUpload, "cooking_client_data"),
              R"({"cur_level": 1,"score": 10,"order_finish":[1,0,0]})");
    EXPECT_FALSE(cooking.checkTipInfo());
    EXPECT_FALSE(cooking.tryChallenge(StageType_Normal, 29));

    begin();
    // These 99 belong to a level that is given up, and none of them may appear in the totals
    // below.
    gather({{1, 99}});
    giveUp();
    begin();
    const int64_t statements = Common::MySQLite::statements();
    gather({{1, 40}, {2, 7}, {3, 50}, {4, 20}});
    // Gathering happens while the board is moving, so it counts in memory and leaves the database
    // alone until the win.
    EXPECT_EQ(Common::MySQLite::statements(), statements);
    finish();
    EXPECT_THAT(kitchen.level_counts, ElementsAre(40, 20, 7));
    // A new board clears the level's counts and counts nothing until targets are shown, so the 5
    // pieces after it are dropped.
    Moments::boardBuilt(); // of a level without targets
    gather({{1, 5}});
    EXPECT_THAT(kitchen.level_counts, testing::Each(0));
    EXPECT_EQ(row("activity_cooking", "collected_chess"), "[40,20,7]");
    EXPECT_EQ(lastSent(Kind::CookingUpload, "chess_collected"), "[40,20,7]");
    EXPECT_TRUE(cooking.checkTipInfo());
}

TEST_F(CookingTest, aListInTheMiddleOfTheBonusDoublesNothing) {
    start({.level = 30, .events = {"cooking"}});
    cooking.completeOrder(0, false);
    cooking.completeOrder(0, false);
    settle();
    begin();
    gather({{1, 40}});
    finish();
    NetDataActivity::readAnew();
    settle();
    gather({{1, 5}});
    cooking.challengeSuccess(); // the bonus is over
    // 40 were stored at the win and the bonus adds 5. Adding the level's whole count again would
    // give 85, so what is already stored has to be remembered across the new list.
    EXPECT_EQ(row("activity_cooking", "collected_chess"), "[45,0,0]");
}

TEST_F(CookingTest, aTimerRunsOverARestartAndAFillerMakesUpForItsBonus) {
    earlierRun([&] {
        startAtSecondLevel();
        // -1 stands for a timer that has not been started, 0 for one that has run out.
        EXPECT_EQ(cooking.getRemainTime(1), -1);
        EXPECT_EQ(cooking.checkCoins(1, 4), 40);
        cooking.completeOrder(0, false);
        cooking.remainTimeOrder(1);
        skip(600);
    });
    start();
    countFromHere();
    // The 600 seconds passed before the restart count too. The tolerance allows 1180 to 1200, so
    // skipping 1200 more surely ends the timer.
    EXPECT_NEAR(cooking.getRemainTime(1), 1190, 10);
    EXPECT_EQ(cooking.getShowOders(), (Orders{{1, 4}, {2, 5}}));
    skip(1200);
    const Orders late = cooking.getShowOders();
    // The late order falls behind the other one, and a filler with slot -1 joins them to replace
    // the lost bonus coins; without it the target of 100 would be out of reach.
    EXPECT_EQ(late, (Orders{{2, 5}, {1, 4}, {-1, 1}}));
    for (const auto& [slot, order] : late) {
        EXPECT_FALSE(cooking.tryLevelUp());
        cooking.completeOrder(slot, false);
    }
    EXPECT_EQ(kitchen.score, 100);
    settle();
    EXPECT_TRUE(cooking.tryLevelUp());
    EXPECT_EQ(gained("Gold"), 30);
    // The new level starts with no coins, its timer not started and four open orders.
    EXPECT_EQ(row("activity_cooking", "cur_level, cur_score, order_timeid, order_finish"),
              "3|0|[-1]|[0,0,0,0]");
    run(70);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CookingTest, coinsBeyondTheTargetFinishTheLevelAfterAKillAndTheLastLevelEndsAll) {
    earlierRun([&] {
        startAtSecondLevel();
        cooking.completeOrder(0, true);
        cooking.getShowOders();
        EXPECT_EQ(cooking.getRemainTime(1), 0) << "one bonus too many ends one timer";
        cooking.completeOrder(1, true);
        cooking.completeOrder(2, true);
        // All three orders with bonus make 120, above the target of 100. The run ends here, before
        // the level is raised.
        EXPECT_EQ(kitchen.score, 120);
    });
    start();
    countFromHere();
    // Plays all remaining levels. tryLevelUp() is never called, so the level has to rise on the
    // way, also for the one left at 120. An order gets its bonus unless its timer stands at 0.
    for (Orders orders; !(orders = cooking.getShowOders()).empty();)
        cooking.completeOrder(orders[0].first, cooking.getRemainTime(orders[0].first) != 0);
    EXPECT_EQ(kitchen.cur_level, 6);
    EXPECT_EQ(gained("Gold"), 30 + 80 + 150);
    EXPECT_EQ(cooking.getLevelAward(), "");
}

TEST_F(CookingTest, anEntryThatOneCannotCookWithSwitchesItOff) {
    start({.level = 30});
    // The lists for finished orders and materials are shorter than the levels need, and
    // checkTipInfo() runs before the icon is asked for, so it must also cope with entries that are
    // refused.
    const auto shows = [&](const std::string& orders, const std::string& levels) {
        cooking.parseActivityData(
            json(R"({"deadline":99999,"cooking_client_data":{"order_finish":[]},"chess_collected":[1],
            "cooking_config":{"order_config":)" +
                 orders + R"(,"levels":)" + levels + "}}"));
        cooking.checkTipInfo();
        return cooking.checkShowIcon();
    };
    EXPECT_TRUE(shows(R"([{"order_id":"1","score":5}])", R"([{"level":1,"order":["1","1+"]}])"));
    EXPECT_FALSE(shows(R"([{"order_id":2,"score":5}])", R"([{"level":1,"order":["2+"]}])"));
    EXPECT_FALSE(shows(R"([{"order_id":1,"score":5}])", R"([{"level":1,"order":["1","7"]}])"));
    // Each score fits an int, but the level's sum does not.
    EXPECT_FALSE(shows(R"([{"order_id":1,"score":2147483647}])", R"([{"level":1,"order":["1","1"]}])"));
    EXPECT_FALSE(shows("3", "{}"));
}

class TreasureTest : public LevelTest {
protected:
    // A result below 0 means that nothing was sent. The wait leaves time for a purchase and the
    // claim that follows it.
    void open(int position) {
        EXPECT_GE(treasure.tryClaim(position), 0);
        run(12);
    }

    UserDataActivityEndlessTreasure& treasure = *UserDataActivityEndlessTreasure::getInstance();
    StrDataEndlessTreasure& chain = DataEndlessTreasure;
};

TEST_F(TreasureTest, everyBoxFreeOrPaidGivesWhatItShows) {
    start({.level = 30, .events = {"treasure"}});
    EXPECT_TRUE(treasure.checkPostLayer());
    treasure.recordPostLayer();
    EXPECT_FALSE(treasure.checkPostLayer() || treasure.checkTipInfo());
    skip(kDay);
    EXPECT_TRUE(treasure.checkTipInfo());

    for (int position = 0; position < 10; ++position) {
        // A new baseline for each box, so gained() is compared with this box's award and not with
        // the sum so far.
        countFromHere();
        open(position);
        EXPECT_EQ(hear(Msg_EndlessTreasure_ClaimSuccess), WithoutData);
        ASSERT_EQ(chain.cur_index, position + 1);
        for (const auto& [key, count] : standin::splitAward(treasure.getTreasureAward(position)))
            if (key == "Gold" || key.starts_with("Goods")) {
                EXPECT_EQ(gained(key), count) << position;
            }
    }
    EXPECT_EQ(treasure.tryClaim(10), treasure.NoSuchTreasure);
    EXPECT_FALSE(treasure.checkTipInfo());
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(TreasureTest, aClaimThatFailsSaysSoAndGivesNothing) {
    entryOf("treasure")["treasure_list"].items()[2]["iap_id"] = 99;
    start({.level = 30, .events = {"treasure"}});
    countFromHere();
    for (const Fault& fault : failures()) {
        server().setFault(Kind::TreasureClaim, fault);
        EXPECT_EQ(treasure.tryClaim(0), treasure.Sent);
        // While the first claim is unanswered a second one is turned away, so a double tap can't
        // send two.
        EXPECT_EQ(treasure.tryClaim(0), treasure.NotSent);
        EXPECT_EQ(hear(Msg_EndlessTreasure_ClaimFail), WithoutData);
    }
    // Some of the failing replies carry Gold=1 beside a wrong status; reading the award before the
    // status would show here.
    EXPECT_EQ(gained("Gold"), 0);
    EXPECT_EQ(chain.cur_index, 0);
    EXPECT_EQ(treasure.tryClaim(2), treasure.NoSuchTreasure);
}

TEST_F(TreasureTest, aTestersFileTakesThePlaceOfTheServersBoxes) {
    start({.level = 30, .events = {"treasure"}});
    treasure.loadTestData();
    // A missing file must leave the server's ten boxes in place.
    EXPECT_EQ(chain.treasure_list.size(), 10u) << "there is no file";
    engine::Files::addSearchPath(home());
    engine::Files::write(home() + "activity_endless_treasure.json",
                         R"({"treasure_list": [{"index": 1, "award_list": [{"award": "Gold=77"}]}]})");
    treasure.loadTestData();
    EXPECT_EQ(chain.treasure_list.size(), 1u);
    EXPECT_EQ(treasure.getTreasureAward(0), "Gold=77");
}

TEST_F(TreasureTest, aBoxWhoseReceiptComesAtTheNextStartStillOpens) {
    earlierRun([&] {
        start({.level = 30, .events = {"treasure"}});
        open(0);
        open(1);
        // The third box is paid for, but the receipt doesn't arrive in this run.
        DesktopJava::setPurchases(DesktopJava::Purchases::PaidUnreported);
        open(2);
    });
    start();
    run(12);
    // Nobody taps the box again: the start itself has to pick up the receipt and claim with it.
    EXPECT_EQ(chain.cur_index, 3);
}

} // namespace
