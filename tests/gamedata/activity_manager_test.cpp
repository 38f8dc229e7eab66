#include "core/time/TimeRecover.h"
#include "events/race/TreatRecord.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "platform/DesktopJava.h"
#include "tests/net/silent_server.h"
#include "tests/storage/save_test.h"

namespace {

class ActivityManagerTest : public SaveTest, public SilentServer {
protected:
    ActivityManagerTest() {
        DesktopJava::install({});
        game().loadData();
        start();
    }
    ~ActivityManagerTest() override {
        DataCollectedLine.reset();
        DataRedeemWithCL.reset();
        DataSpin.reset();
    }
    static ActivityManager& manager() { return *ActivityManager::getInstance(); }
    static void run(int& countdown, int seconds) {
        TimeRecover::getInstance()->addRecover(countdown, seconds, 999);
    }
    static void pass(double seconds) {
        engine::Clock::pass(seconds);
        TimeRecover::getInstance()->update(0);
        manager().update(0);
    }
};

TEST_F(ActivityManagerTest, givesASpinWhenTheCountdownHasEnded) {
    DataSpin.spinEnable = true;
    run(DataSpin.resetCountdown, 100);
    pass(50);
    EXPECT_EQ(DataSpin.state, 0);
    pass(51);
    EXPECT_EQ(DataSpin.state, 1);
}

TEST_F(ActivityManagerTest, countsForTheContestThenForTheRedeemPhase) {
    manager().increaseCollectedLine(5);
    EXPECT_EQ(DataCollectedLine.count, 0);

    run(DataCollectedLine.countdown, 100);
    manager().increaseCollectedLine(5);
    manager().increaseCollectedLine(-5);
    EXPECT_EQ(DataCollectedLine.count, 5);
    EXPECT_EQ(requests(RequestNet_UpLoadCollectedLine), 0);
    manager().claimCollectedLineAttendingAward();
    manager().claimCollectedLineAttendingAward();
    EXPECT_EQ(save().getFixedTypePropCount(3), 1);
    manager().increaseCollectedLine(1);
    EXPECT_EQ(requests(RequestNet_UpLoadCollectedLine), 1);

    pass(101);
    DataRedeemWithCL.receive_enable = 1;
    DataRedeemWithCL.collect_target = 10;
    run(DataRedeemWithCL.countdown, 100);
    manager().increaseCollectedLine(10);
    EXPECT_EQ(requests(RequestNet_UpLoadRedeemCL), 1);
    EXPECT_FALSE(manager().checkCollectedLineEnable());
    EXPECT_EQ(DataCollectedLine.count, 6);
}

TEST_F(ActivityManagerTest, linesThatTheSaveRefusesDoNotCount) {
    run(DataCollectedLine.countdown, 100);
    DataCollectedLine.attendingAward = 1;
    for (const bool stored : {false, true}) {
        Transaction win(save().getSqliteDataSave());
        manager().increaseCollectedLine(5);
        EXPECT_EQ(requests(RequestNet_UpLoadCollectedLine), 0) << "not before the win is stored";
        if (stored)
            win.commit();
        else
            save().execSQL("no statement");
    }
    EXPECT_EQ(DataCollectedLine.count, 5);
    EXPECT_EQ(requests(RequestNet_UpLoadCollectedLine), 1);
}

TEST_F(ActivityManagerTest, asksForTheRankAwardWithPausesThatGrow) {
    DataCollectedLine.loaded = true;
    for (int frame = 0; frame < 60; ++frame)
        pass(1);
    EXPECT_EQ(requests(RequestNet_GetCollectedLineAward), 0); // has not taken part

    DataCollectedLine.count = 3;
    for (int frame = 0; frame < 29; ++frame) {
        pass(1);
        ServerDataManager::getInstance()->deleteFixedTagRequest(StrDataBase::kAccountTag);
        DataCollectedLine.rankAwardRequest = StrDataCollected::Failed;
    }
    EXPECT_EQ(requests(RequestNet_GetCollectedLineAward), 4); // at once, after 2, 6 and 14 seconds

    DataCollectedLine.rankAwardRequest = StrDataCollected::Answered;
    pass(1000);
    EXPECT_EQ(requests(RequestNet_GetCollectedLineAward), 4);
    for (int time = 0; time < 2; ++time)
        manager().claimCollectedLineRankAward(DataCollectedLine.period, "Gold=50");
    EXPECT_EQ(save().getPlayerGold(), 350);
    EXPECT_EQ(DataCollectedLine.rankAward, 1);
}

TEST_F(ActivityManagerTest, raisesTheTreatWithEachWin) {
    run(DataSorbelTreat.countdown, 100'000);
    EXPECT_FALSE(manager().checkSorbelTreatEnable());
    save().addStageData(50, 0, 0, 0);
    for (const int level : {1, 2, 3, 3}) {
        manager().recordSorbelTreatTag();
        manager().tryUpgradeSorbelTreat();
        EXPECT_EQ(manager().getSorbelTreatCurrentLevel(), level);
        EXPECT_FALSE(manager().existSorbelTreatTag());
    }
}

TEST_F(ActivityManagerTest, givesPointsForNewLevels) {
    save().addStageData(49, 0, 0, 0);
    EXPECT_EQ(manager().checkCollectCount(StageType_Normal, 49), 1);
    save().addStageData(50, 0, 0, 0); // a hard one
    EXPECT_EQ(manager().checkCollectCount(StageType_Normal, 49), 0);
    EXPECT_EQ(manager().checkCollectCount(StageType_Normal, 50), 3);
    EXPECT_EQ(manager().checkCollectCount(StageType_Unlimit, 5800), 1);
    EXPECT_EQ(manager().checkCollectCount(StageType_Daily, 60), 0);
    EXPECT_TRUE(manager().checkCollectActivitys().empty());
}

} // namespace
