/*
 * Checks that the moments of a level reach the events that depend on them, and that what the
 * server missed is told again. MomentsTest enters the events first and takes one number of each as
 * its standing, so that a test can compare the state before and after a level. The later tests
 * follow two events on their own: the stage that rises with wins and falls with a loss, and the
 * free steps that shrink as levels begin.
 */
#include <array>

#include "base/settings.h"
#include "events/minor/SmallEventRecords.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/ActivityManager.h"
#include "net/ServerDataManager.h"
#include "tests/events/level_test.h"

using testing::AllOf;
using testing::Ge;
using testing::Le;

namespace {

class MomentsTest : public LevelTest {
protected:
    // The pass takes no points before refresuOldDataStep(), so the events are entered here, before
    // a test takes its first standing.
    void startWithAll() {
        start({.level = 61, .events = {"all"}});
        UserDataActivityChase::getInstance()->recordShowStartLayer();
        UserDataActivityCooking::getInstance()->completeOrder(0, false);
        jigsaw.recordShowPostLayer();
        pass.refresuOldDataStep();
        settle();
    }

    // One number of each event that a win raises.
    static std::map<std::string, int> standing() {
        // The pass folds level and score into one number, because the score starts anew with each
        // level: level 2 with 0 points gives 2000, more than the 1009 of level 1 with 9.
        return {{"tasks", DataDailyTasks.tasks.at(1).count},
                {"pig", DataActivityPiggyBank.saved_gold},
                {"balloon", DataActivityLuckyBalloon.grade},
                {"cooking", DataCooking.chess_collected[0]},
                {"chase", DataChase.total_level},
                {"treat", ActivityManager::getInstance()->getSorbelTreatCurrentLevel()},
                {"jigsaw", DataJigsaw.star},
                {"pass", DataSorbelPass.level * 1000 + DataSorbelPass.score},
                {"cup", DataSorbelCup.score}};
    }
};

TEST_F(MomentsTest, aNewWinReachesAllFamiliesAndAReplayOrAWinThatIsNotStoredNone) {
    startWithAll();
    const auto before = standing();
    // Level 7 lies behind a player at 61, so this is a replay.
    winLevel(3, StageType_Normal, 7);
    EXPECT_EQ(standing(), before);

    begin();
    gather({{1, 5}});
    finish(3, false);
    EXPECT_EQ(standing(), before);

    begin();
    gather({{1, 5}});
    finish();
    for (const auto& [event, number] : standing())
        EXPECT_GT(number, before.at(event)) << event;
}

TEST_F(MomentsTest, aWinThatTheServerMissedIsToldAgain) {
    startWithAll();
    EXPECT_EQ(eventsDifference(), "");
    // The first round has a network but a failing server, the second has neither. After each, 12
    // seconds with both back must be enough to bring server and device together.
    for (const bool network : {true, false}) {
        server().setFault(Fault::down());
        DesktopJava::setNetwork(network);
        winLevel();
        ServerDataManager::getInstance()->uploadLevelData();
        EXPECT_NE(eventsDifference(), "");
        EXPECT_LT(account().read("progress")["stars"].number(), save().getTotalStar());

        server().clearFaults();
        DesktopJava::setNetwork(true);
        run(12);
        EXPECT_EQ(eventsDifference(), "");
        EXPECT_EQ(account().read("progress")["stars"].number(), save().getTotalStar());
    }
}

TEST_F(MomentsTest, aServerWhoseAnswersSayNothingHearsOfWonLevelsSixTimes) {
    startWithAll();
    server().setFault(Kind::UploadLevels, Fault::answers("", 404));
    server().forgetHeard();
    ServerDataManager::getInstance()->uploadLevelData();
    run(600);
    EXPECT_EQ(server().heard(Kind::UploadLevels).size(), 6u);
}

// An error page, a 403 or a 429 may last for longer than a few tries.
TEST_F(MomentsTest, aServerWhoseAnswersSayNothingIsToldOnceAMinuteWhileTheEventRuns) {
    constexpr std::array kUploads{Kind::PiggyUpload, Kind::JigsawUpload, Kind::CupUpload, Kind::PassUpload,
                                  Kind::OfflineStepUsed};
    constexpr size_t kMinutes = 10;
    restless = false; // counts requests
    startWithAll();
    for (const Fault& mute : {Fault::answers("<html>"), Fault::answers("", 429)}) {
        for (const Kind upload : kUploads)
            server().setFault(upload, mute);
        winLevel();
        // The first tries may come faster, so 130 seconds pass before the count begins. Ten
        // minutes then hold 9 or 10 requests of each kind, depending on where in the minute the
        // count starts.
        run(130);
        server().forgetHeard();
        run(60 * kMinutes);
        for (const Kind upload : kUploads)
            EXPECT_THAT(server().heard(upload).size(), AllOf(Ge(kMinutes - 1), Le(kMinutes))) << int(upload);
        server().clearFaults();
        run(62);
        EXPECT_EQ(eventsDifference(), "");
    }

    for (const Kind upload : kUploads)
        server().setFault(upload, Fault::answers(""));
    winLevel();
    server().switchOff("all");
    skip(30 * kDay);
    server().forgetHeard();
    run(130);
    for (const Kind upload : {Kind::PiggyUpload, Kind::JigsawUpload, Kind::OfflineStepUsed})
        EXPECT_EQ(server().heard(upload).size(), 0u) << int(upload);
}

// The steps of each cycle are counted from 0, and the upload doesn't name its cycle.
TEST_F(MomentsTest, whatWasMissedInOneCycleIsNotToldInTheNext) {
    start({.level = 61, .events = {"offline_step"}});
    // The extra seconds move the return to ten different points after the next cycle's start, as a
    // late retry might spoil the new count at only some of them.
    for (int wait = 0; wait < 10; ++wait) {
        server().setFault(Kind::OfflineStepUsed, Fault::down());
        begin();
        EXPECT_GT(DataOfflineStep.count_used, 0);
        server().clearFaults();
        const int left = server().event("offline_step").cycle().left;
        skip(left + 60 + wait);
        EXPECT_EQ(DataOfflineStep.count_used, 0) << wait;
        EXPECT_EQ(eventsDifference(), "") << wait;
    }
}

TEST_F(MomentsTest, aLevelThatOnlyAsksForAScoreDoesNotCountTheStakesOfTheOneBefore) {
    startWithAll();
    winLevel();
    const int cups = DataSorbelCup.score;
    // Only boardBuilt() runs before the win, without targets or pieces, so points for the cup
    // could only come from what the level before has left behind.
    playedLevel = {.levelID = save().getCurrentMaxUnlockLevel()};
    Moments::boardBuilt();
    finish();
    EXPECT_EQ(DataSorbelCup.score, cups);
}

TEST_F(MomentsTest, theTreatTellsOnlyWhatHasChanged) {
    start({.level = 61, .events = {"treat"}});
    loseLevel();
    EXPECT_FALSE(DataSorbelTreat.stage_dropped);
    // The third win reaches the top stage; the fourth stays at 3 and must not report a rise.
    for (const int stage : {1, 2, 3, 3}) {
        const int before = DataSorbelTreat.stage;
        winLevel();
        EXPECT_EQ(DataSorbelTreat.stage, stage);
        EXPECT_EQ(DataSorbelTreat.stage_raised, stage > before);
    }
    winLevel();
    loseLevel();
    EXPECT_TRUE(DataSorbelTreat.stage_dropped && !DataSorbelTreat.stage_raised);
    winLevel();
    EXPECT_TRUE(DataSorbelTreat.stage_raised && !DataSorbelTreat.stage_dropped);
}

TEST_F(MomentsTest, theTreatBelongsToTheAccountAndOutlivesARestartButNotAKillInALevel) {
    ActivityManager& manager = *ActivityManager::getInstance();
    earlierRun([&] {
        start({.level = 61, .events = {"treat"}});
        winLevel();
        winLevel();
        switchAccount();
        EXPECT_EQ(manager.getSorbelTreatCurrentLevel(), 0);
    });
    earlierRun([&] {
        useDevice("another");
        start({.level = 61, .events = {"treat"}});
        winLevel();
        winLevel();
    });
    useDevice("another");
    earlierRun([&] {
        start();
        EXPECT_EQ(manager.getSorbelTreatCurrentLevel(), 2);
        // The run ends with a level open, and the next start counts that as a loss: the stage
        // falls from 2 to 0.
        begin();
    });
    start();
    EXPECT_EQ(manager.getSorbelTreatCurrentLevel(), 0);
}

TEST_F(MomentsTest, theStageThatADeviceHasKeptMovesToItsPlayer) {
    start({.level = 61, .events = {"treat"}});
    const int cycle = DataSorbelTreat.cycle;
    const auto upgradedWith = [&](int keptCycle) {
        // Without the row only the two settings are left to tell the stage. They count for their
        // own cycle only: the current one gives 2, while cycle + 1 gives 0.
        save().execSQL("DELETE FROM activity_sorbeltreat");
        engine::Settings::setInt("SorbelTreat_Key_Cycle", keptCycle);
        engine::Settings::setInt("SorbelTreat_Key_Level", 2);
        ActivityManager::getInstance()->loadSorbelTreat(cycle);
        return DataSorbelTreat.stage;
    };
    EXPECT_EQ(upgradedWith(cycle), 2);
    EXPECT_FALSE(engine::Settings::has("SorbelTreat_Key_Level")); // or the next account would have it too
    EXPECT_EQ(upgradedWith(cycle + 1), 0);
}

TEST_F(MomentsTest, theTreatRisesWithWinsAndFallsWithALoss) {
    start({.level = 61, .events = {"treat"}});
    // The first list belongs to stage 1 and the second to stage 2; stages 0 and 3 give nothing.
    // Entry 8 becomes three of Goods_2, and entry 5 adds nothing to the goods of the start.
    DataSorbelTreat.buff = {{{8, 1}}, {{9, 2}, {5, 1}, {1, 1}}};
    for (const Moments::StartGoods& expected :
         {Moments::StartGoods{}, {{"Goods_2", 3}}, {{"Goods_9", 2}, {"Goods_1", 1}}, {}}) {
        EXPECT_EQ(begin(), expected);
        finish();
    }
    // Losing level 7 again leaves the stage alone; the loss of the newest level drops it from 3 to
    // 0.
    begin(StageType_Normal, 7);
    giveUp();
    EXPECT_FALSE(DataSorbelTreat.stage_dropped);
    loseLevel();
    EXPECT_TRUE(DataSorbelTreat.stage_dropped);
    EXPECT_EQ(DataSorbelTreat.previous_stage, 3);
    EXPECT_EQ(ActivityManager::getInstance()->getSorbelTreatCurrentLevel(), 0);
}

TEST_F(MomentsTest, offlineStepsShrinkWithEachLevel) {
    start({.level = 61, .events = {"offline_step"}});
    DataOfflineStep.getStep = 2;
    // A daily level neither gets steps nor uses them up: the map levels after it still start with
    // 2, then 1, then none, and only the two that got some are uploaded.
    EXPECT_THAT(begin(StageType_Daily, 1), testing::IsEmpty());
    for (const Moments::StartGoods& expected : {Moments::StartGoods{{"Goods_2", 2}}, {{"Goods_2", 1}}, {}})
        EXPECT_EQ(begin(), expected);
    EXPECT_EQ(server().heard(Kind::OfflineStepUsed).size(), 2u);
}

} // namespace
