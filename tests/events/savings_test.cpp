/*
 * Plays three events that reward steady play: daily tasks, a balloon that rises with wins and a
 * piggy bank that fills with them. Levels are begun, won, given up or cut off by the end of a run,
 * and the tests then read the stored row, the uploads and the messages. Progress has to reach the
 * save first, since uploads may fail and a later start sends them again. Claims work the other way
 * round: they count once the server has confirmed them, and a failed one can be repeated.
 */
#include "events/StoredWin.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "net/NetDataActivity.h"
#include "storage/Boosters.h"
#include "store/IapLayer.h"
#include "tests/events/level_test.h"

namespace {

// The first day asks for 3 starts, 2 wins, 120 red pieces, 8 line pieces, 2 boosters and a video.
class DailyTasksTest : public LevelTest {
protected:
    // Read from the database and not from memory, so it shows what a restart would find.
    static std::string storedCounts() { return row("activity_twentyseven_info", "tasks_completed_info"); }

    UserDataActivityDailyTasks& daily = *UserDataActivityDailyTasks::getInstance();
    StrDataDailyTasks& event = DataDailyTasks;
};

TEST_F(DailyTasksTest, countsOutliveARestartAreClaimedAndEndWithTheDay) {
    earlierRun([&] {
        start({.level = 30, .events = {"dailytasks"}});
        begin();
        const int64_t statements = Common::MySQLite::statements();
        gather({{1, 130}, {3, 9}, {StatisticLineMade, 8}});
        // Several counts change, but they are written together in one statement.
        EXPECT_EQ(Common::MySQLite::statements(), statements + 1);
        finish();
        winLevel(3, StageType_Normal, 7); // a start, but no new win
        // Counting alone sends nothing; the upload checked below comes with the next start.
        EXPECT_EQ(lastSent(Kind::DailyTasksUpload, "tasks"), "nothing");
    });
    start();
    countFromHere();
    // Two starts but one new win. The 130 red pieces stop at the target of 120, and piece 3
    // belongs to none of today's tasks.
    EXPECT_EQ(storedCounts(), "pass_level=2+success_pass_level=1+eliminate_red=120+synthetic_rocket=8+prop_"
                              "before_level=0+watch_ad=0");
    EXPECT_THAT(lastSent(Kind::DailyTasksUpload, "tasks"),
                testing::StartsWith(R"([{"id":"pass_level","count":2},{"id")"));
    EXPECT_TRUE(daily.checkPostLayer());
    daily.recordShowLayer();
    EXPECT_FALSE(daily.checkPostLayer());

    // Two of three starts are done, so there is nothing to claim yet.
    EXPECT_FALSE(daily.claimTaskActiveness(0));
    for (const int task : {2, 3}) {
        EXPECT_TRUE(daily.claimTaskActiveness(task));
        EXPECT_EQ(hear(Msg_DailyTasksClaimActiveness), WithData);
        EXPECT_FALSE(daily.claimTaskActiveness(task));
    }
    EXPECT_TRUE(daily.claimTodayGift(0));
    EXPECT_EQ(hear(Msg_DailyTasksClaimTodayGift), WithData);
    EXPECT_FALSE(daily.claimTodayGift(0));
    EXPECT_EQ(gained("Gold"), 10);

    skip(server().calendar().secondsToMidnight());
    EXPECT_TRUE(daily.checkShowIcon());
    // The day's activeness starts anew while the week keeps the 40 from the two claimed tasks.
    EXPECT_EQ(std::pair(event.day.activeness, event.week.activeness), std::pair(0, 40));
    EXPECT_THAT(storedCounts(), testing::StartsWith("pass_level=0+eliminate_blue=0"));
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(DailyTasksTest, statisticsCountOnlyOnTheMapAndInTheEndlessMode) {
    start({.level = 30});
    daily.parseActivityData(json(R"({"deadline":99,"day":{"left_time":99,"task_info":[
        {"task_id":"synthetic_boom","target":9},{"task_id":"synthetic_prop","target":9},
        {"task_id":"synthetic_prop_2","target":9},{"task_id":"synthetic_boom","target":9}]}})"));
    for (const StageTypeEnum type : {StageType_Daily, StageType_ActivityNine, StageType_Unlimit}) {
        playedLevel.stageType = type;
        gather({{StatisticBombMade, 2},
                {StatisticColorMade, 1},
                {StatisticFishWithBomb, 1},
                {StatisticColorWithLine, 1}});
    }
    // One of the three modes counts; a second would have doubled the numbers. Two bombs and one
    // colour piece make 3 props, and a task listed twice counts in its first place, leaving the
    // last at 0.
    EXPECT_EQ(storedCounts(), "synthetic_boom=2+synthetic_prop=3+synthetic_prop_2=1+synthetic_boom=0");
}

TEST_F(DailyTasksTest, whatFailedChangesNothingAndCanBeSentAgain) {
    answerSeconds = 0; // counts requests
    // The first gift of the week needs no activeness, so it can be claimed without playing.
    server().offer("events/dailytasks")["gifts"]["week"].items()[0]["require_activeness"] = 0;
    start({.level = 30, .events = {"dailytasks"}});
    countFromHere();
    for (const Fault& fault : failures()) {
        // once() spends the fault on a single request, so each round meets its own failure and the
        // upload after the loop gets through.
        server().setFault(Kind::DailyTasksUpload, fault.once());
        daily.tryUpdateTaskInfos();
        settle();
    }
    EXPECT_EQ(eventsDifference(), "");
    for (const size_t uploads : {1, 0}) { // the second time there is nothing new
        server().forgetHeard();
        daily.tryUpdateTaskInfos();
        settle();
        EXPECT_EQ(server().heard(Kind::DailyTasksUpload).size(), uploads);
    }

    for (const Fault& fault : failures()) {
        server().setFault(Kind::DailyTasksWeekGift, fault.once());
        // True says that the claim was sent. The failure arrives later, as a message without data,
        // and must leave the gift open for the next try.
        EXPECT_TRUE(daily.claimWeekGift(0));
        EXPECT_EQ(hear(Msg_DailyTasksClaimWeekGift), WithoutData);
    }
    // The first of these claims succeeds and the second finds the gift taken, so the gold is 50
    // and not 100.
    for (int i = 0; i < 2; ++i) {
        daily.claimWeekGift(0);
        settle();
    }
    EXPECT_EQ(gained("Gold"), 50);

    EXPECT_TRUE(daily.checkTipInfo()); // for the video alone
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    settle();
    EXPECT_FALSE(daily.checkTipInfo());
}

// The grades are left after 1, 2, 2, 3 and 3 wins.
class BalloonTest : public LevelTest {
protected:
    static std::string stored() { return row("activity_eighteen_info", "joined, grade, progress"); }

    UserDataActivityLuckyBalloon& balloon = *UserDataActivityLuckyBalloon::getInstance();
};

// A loss is booked when a level begins and taken back by the win, so a kill in the middle costs
// the same as giving up.
TEST_F(BalloonTest, winsRaiseItAndALossOrAKillCostsAGrade) {
    earlierRun([&] {
        start({.level = 50, .events = {"balloon"}});
        EXPECT_TRUE(balloon.checkPost());
        balloon.recordJoin();
        EXPECT_FALSE(balloon.checkPost());
        for (const char* expected : {"1|1|0", "1|1|1", "1|2|0", "1|2|1", "1|3|0", "1|3|1"}) {
            begin();
            // The server's list still describes the time before this level, and reading it must
            // not undo what the level has booked.
            NetDataActivity::readAnew(); // a list in the middle of the level
            settle();
            finish();
            EXPECT_EQ(stored(), expected);
            EXPECT_FALSE(balloon.checkPost()) << "the level's popup shows the new grade";
        }
        EXPECT_THAT(begin(StageType_Normal, 50), testing::IsEmpty()); // won before
        giveUp();
        EXPECT_EQ(begin(), (Moments::StartGoods{{"Goods_2", 5}, {"Goods_9", 1}}));
        // During the level the grade still shows as 3, although the loss is already booked; it
        // drops to 2 after giving up.
        EXPECT_EQ(balloon.checkBalloonGrade(Play_LevelID, StageType_Normal), 3);
        giveUp();
        EXPECT_EQ(balloon.checkBalloonGrade(0, StageType_Normal), 2);
        // The run ends inside this level, and the next start finds grade 1 instead of 2.
        begin();
    });
    earlierRun([&] {
        start();
        EXPECT_EQ(balloon.checkBalloonGrade(0, StageType_Normal), 1);
        // From grade 1 the top needs at most 2 + 2 + 3 + 3 = 10 wins. The other two must leave
        // grade 5 with progress 0.
        for (int i = 0; i < 12; ++i)
            winLevel();
        EXPECT_EQ(stored(), "1|5|0");
        skipToTheEndOf("balloon");
        EXPECT_EQ(balloon.checkBalloonGrade(0, StageType_Normal), 0);
    });
    start();
    EXPECT_EQ(stored(), "0|0|0");
}

TEST_F(BalloonTest, anIncompleteEntryWaitsForTheNextList) {
    start({.level = 50});
    for (const std::string rest : {R"("max_level":0,"buff":[{"level":0,"win_to_upgrade":1}])",
                                   R"("max_level":0,"buff":[{"level":1,"win_to_upgrade":1,"award":""}])",
                                   R"("max_level":2147483647,"buff":[])", R"("buff":[])"}) {
        // Set beforehand, so the entry has to clear it; a parser that merely gave up early would
        // leave the event on.
        DataActivityLuckyBalloon.valid = 1;
        balloon.parseActivityData(json(R"({"deadline":9999,"cycle":1,)" + rest + "}"));
        EXPECT_FALSE(balloon.checkShowIcon() || DataActivityLuckyBalloon.valid) << rest;
    }
}

// One to three stars are worth 60, 90 and 120, twice that on each tenth level.
class PiggyBankTest : public LevelTest {
protected:
    void fill() {
        // The limit of 30 wins keeps a pig that never gets full from hanging the test.
        for (int levels = 0; levels < 30 && pig.getStatus(false) != pig.Full; ++levels)
            winLevel();
    }
    void buy() {
        pig.checkPurchase();
        run(12);
    }

    UserDataActivityPiggyBank& pig = *UserDataActivityPiggyBank::getInstance();
};

TEST_F(PiggyBankTest, newWinsFillItAndAPurchaseEmptiesIt) {
    earlierRun([&] {
        start({.level = 29, .events = {"piggybank"}});
        server().setFault(Kind::PiggyUpload, Fault::down());
        winLevel(1);
        winLevel(2);
        // The latest gain alone: two stars on level 30 give 2 * 90 = 180. With the 60 of level 29
        // that makes the 240 uploaded below.
        EXPECT_EQ(pig.getIncreaseGold(), 180);
        // Level 29 was won before, so even its better stars add nothing.
        winLevel(3, StageType_Normal, 29);
        EXPECT_FALSE(pig.checkShowPiggyLayer());
    });
    start();
    EXPECT_EQ(lastSent(Kind::PiggyUpload, "savedGold"), "240");
    buy(); // too early
    EXPECT_EQ(IapLayer::getInstance()->getState(), IAPState_StoreUnavailable);
    pig.recordShowLayer();
    // Levels 31 to 47 give 16 * 120 + 240 = 2160, which with the stored 240 is exactly 2400.
    fill();
    EXPECT_EQ(pig.getCurGold(), 2400);
    EXPECT_TRUE(pig.checkShowTipInfo());
    winLevel();
    EXPECT_TRUE(pig.checkShowPiggyLayer());
    // A full pig takes nothing more, and the gain of the win before must not stay on show.
    EXPECT_EQ(pig.getIncreaseGold(), 0);

    countFromHere();
    buy();
    EXPECT_EQ(gained("Gold"), 2400);
    EXPECT_EQ(pig.getMaxGold(), 3000);
    EXPECT_EQ(row("activity_ten_info", "pig_Level, saved_gold"), "2|0");
    run(70);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(PiggyBankTest, soldSavingsDoNotComeBackWithAPigOfTheSameNumber) {
    start({.level = 21, .events = {"piggybank"}});
    winLevel();
    // The reply names the same pig number as the save, so the number can't tell that the 120 were
    // sold; the reply has to replace them outright.
    pig.requestNet_Purchase(json(R"({"pig_level":1,"saved_gold":0})"));
    EXPECT_EQ(pig.getCurGold(), 0);
    winLevel(); // by the table that the reply didn't repeat
    EXPECT_EQ(pig.getCurGold(), 120);
}

TEST_F(PiggyBankTest, eachVideoGivesAStarWithItsGoldAndEachFifthAGift) {
    const auto watch = [&] {
        winLevel(1);
        // Noted before the next level begins, because begin() changes Play_LevelID and the star
        // belongs to the level that was won.
        const WonLevel win{save().getPlayerID(), StageType_Normal, Play_LevelID, 1, kScore};
        begin(); // it may pay as late as this
        return pig.rewardVideo(win, 2);
    };
    earlierRun([&] {
        start({.level = 31, .events = {"piggybank"}});
        for (int video = 1; video <= 4; ++video)
            EXPECT_EQ(watch(), "");
        // The level that was begun meanwhile must not get the star.
        EXPECT_EQ(save().getStageStar(35), 0);
    });
    start();
    EXPECT_EQ(save().getStageStar(34), 2);
    // Two stars are worth 90, so a video adds the missing 30 to the win's 60 and not another 90.
    EXPECT_EQ(pig.getCurGold(), 4 * 90);
    // The fifth video comes after a restart, so the four before it must have been stored. 0.25
    // hours are the 900 seconds below.
    EXPECT_EQ(watch(), "Unlimit_Goods_1=0.25");
    EXPECT_EQ(save().checkUnlimitGoodsRemaining(GoodsType_Color), 900);
    EXPECT_EQ(row("activity_ten_info", "gift_index, ad_index"), "1|0");
}

TEST_F(PiggyBankTest, aVideoGivesItsStarAlsoWhenTheEventEndsMeanwhile) {
    start({.level = 31, .events = {"piggybank"}});
    winLevel(1);
    const std::string stored = row("activity_ten_info", "pig_Level, saved_gold, ad_index");
    // The event's data vanish between the win and the end of the video. The player has watched it
    // and still gets the star, but the pig's row stays untouched.
    DataActivityPiggyBank.reset();
    EXPECT_EQ(pig.rewardVideo({save().getPlayerID(), StageType_Normal, Play_LevelID, 1, kScore}, 2), "");
    EXPECT_EQ(save().getStageStar(Play_LevelID), 2);
    EXPECT_EQ(row("activity_ten_info", "pig_Level, saved_gold, ad_index"), stored);
}

} // namespace
