// What greets a player on the map, by the clock of one who comes each day.

#include "base/clock.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "gamedata/PlayedLevel.h"
#include "platform/DesktopJava.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "tests/rig/full_storage.h"
#include "tests/rig/screens/screen_test.h"

namespace {

class GreetingTest : public ScreenTest {
protected:
    // In the background until eight in the next morning.
    void sleep() {
        kit().app().goToBackground();
        engine::Clock::pass(server().calendar().secondsToMidnight() + 8 * dk::one_hour_second);
        kit().app().comeToForeground();
        run(3);
    }
    int daysCheckedIn() {
        bool open;
        int days, week;
        save().getCheckInData(open, days, week);
        return open ? -1 : days;
    }
};

TEST_F(GreetingTest, NoDayOnWhichTheMapIsSeenIsWithoutItsCheckIn) {
    start({.level = 60,
           .events = {"cooking", "jigsaw", "balloon", "cup", "treasure", "eighth_offer", "common_discount"}});
    toMap();
    for (int day = 1; day <= 7; ++day) {
        closePopups();
        EXPECT_EQ(daysCheckedIn(), day);
        sleep(); // the map stays open
    }
}

TEST_F(GreetingTest, ItsDayMayBeginUnderThePlayersEyesAndOnAnyMap) {
    start({.level = 60, .events = {"daily_challenge"}});
    toMap();
    closePopups();
    DailyChallenge::recordIntroduction();
    tap("btnDailyStage", 2);
    for (int day = 2; day <= 3; ++day) {
        engine::Clock::pass(server().calendar().secondsToMidnight() - 3);
        run(8);
        EXPECT_TRUE(shows("LayerCheckIn"));
        closePopups();
        EXPECT_EQ(daysCheckedIn(), day);
    }
}

TEST_F(GreetingTest, ACheckInWaitsForItsVideoButNotForLong) {
    start({.level = 60});
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    toMap();
    run(2);
    EXPECT_FALSE(shows("LayerCheckIn"));
    run(1.5);
    EXPECT_TRUE(shows("LayerCheckIn"));
}

TEST_F(GreetingTest, WhoIsOffToALevelAtOnceHasHisCheckInBefore) {
    start({.level = 60});
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    toMap();
    run(1);
    tap("levelBtn_60");
    EXPECT_TRUE(shows("LayerCheckIn"));
    closePopups();
    EXPECT_EQ(daysCheckedIn(), 1);
    tap("levelBtn_60");
    EXPECT_TRUE(shows("PopupLayerStageInfo"));
}

TEST_F(GreetingTest, AndSoHasWhoHasWonThemAll) {
    start({.level = 5700, .events = {"endless"}});
    int losses = 0;
    save().completeStage(5700, 1000, 3, losses);
    fetchEvents();
    shownMap.stageType = StageType_Unlimit;
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    toMap();
    run(1);
    tap("endlessBtn");
    EXPECT_TRUE(shows("LayerCheckIn"));
}

TEST_F(GreetingTest, ADayThatBeganInADailyLevelHasItsCheckInToo) {
    start({.level = 60, .events = {"daily_challenge"}});
    shownMap.stageType = StageType_Daily;
    toMap();
    run(4);
    EXPECT_TRUE(shows("LayerCheckIn"));
}

TEST_F(GreetingTest, ATapOnALevelAlwaysOpensSomething) {
    start({.level = 61});
    shownMap.needPlayLevelUnlock = true; // its popups come without a greeting
    rig::fillStorage(true);
    toMap();
    run(2);
    EXPECT_THAT(closePopups(), testing::Contains("PopupLayerCheckIn"));
    EXPECT_EQ(daysCheckedIn(), -1) << "on a full disk";
    tap("levelBtn_61");
    ASSERT_TRUE(shows("PopupLayerStageInfo"));
    tap("btnStart");
    tap("PopupLayerException/confirmBtn"); // it couldn't be won
    rig::fillStorage(false);
    tap("btnStart");
    EXPECT_FALSE(shows("PopupLayerStageInfo"));
}

TEST_F(GreetingTest, ACheckInThatCannotBeStoredSaysSoAndComesAgainWhenThePlayerMayHaveMadeRoom) {
    start({.level = 60});
    rig::fillStorage(true);
    toMap();
    run(3);
    tap("PopupLayerException/confirmBtn");
    tap("LayerCheckIn/closeBtn");
    EXPECT_FALSE(shows("LayerCheckIn"));
    toMap();
    EXPECT_THAT(closePopups(), testing::Not(testing::Contains("PopupLayerCheckIn")));

    kit().app().goToBackground();
    rig::fillStorage(false);
    engine::Clock::pass(60);
    kit().app().comeToForeground();
    run(5);
    EXPECT_TRUE(shows("LayerCheckIn"));
    closePopups();
    EXPECT_EQ(daysCheckedIn(), 1);
}

TEST_F(GreetingTest, TheFirstOfAVisitWaitsForTheListsOfEvents) {
    start({.level = 60});
    save().playerCheckIn();
    toMap();
    closePopups();
    server().switchOn("cooking");
    server().setFault(rig::Fault::slow(0.3));
    kit().app().goToBackground();
    engine::Clock::pass(dk::one_hour_second);
    kit().app().comeToForeground();
    run(4);
    EXPECT_TRUE(shows("PopupLayerActCookingPost"));
}

TEST_F(GreetingTest, TheMovesOfAReturningPlayerAreToldBeforeHisFirstLevel) {
    start({.level = 60, .events = {"offline_step", "cooking", "jigsaw", "balloon"}});
    toMap();
    EXPECT_THAT(closePopups(), testing::ElementsAre("PopupLayerCheckIn", "PopupLayerActOfflineStep"));
}

// No button leads to it.
TEST_F(GreetingTest, AReturnGiftThatCouldNotBeClaimedComesAgainWithTheNextVisit) {
    constexpr char kGift[] = "PopupLayerActPreventLoss";
    start({.level = 60, .events = {"prevent_loss"}});
    RemoteConfigManager::getInstance()->setRemoteConfigInfo("churn", "true");
    save().playerCheckIn();
    const auto visit = [&] {
        kit().app().goToBackground();
        engine::Clock::pass(dk::one_hour_second);
        kit().app().comeToForeground();
        run(5);
    };
    const int gold = save().getPlayerGold();
    server().setFault(rig::Kind::PreventLossClaim, Fault::down().once());
    toMap();
    ASSERT_TRUE(runUntil([&] { return shows(kGift); }, 5));
    run(1);
    tap("btnClaim", 2);
    closePopups();
    toMap();
    EXPECT_THAT(closePopups(), testing::Not(testing::Contains(kGift)));

    visit();
    EXPECT_TRUE(shows(kGift));
    tap("btnClaim", 2);
    EXPECT_EQ(save().getPlayerGold(), gold + 50);
    visit();
    EXPECT_FALSE(shows(kGift));
}

} // namespace
