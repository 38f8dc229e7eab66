/*
 * Lets days go by for the game and checks that its buttons, popups, requests, levels and forced
 * updates follow what the server offers. Tests change the server's side first, then move the clock
 * while the app is in the background, bring the app back and run some seconds, in which the game
 * has to notice. What is on the screen is then compared with the server's own calendar or with the
 * popups that came up. Blank popups stand in for the real ones where only their coming matters.
 * The order matters: a change made after the app has returned might be noticed only much later.
 */
#include "base/clock.h"
#include "base/java.h"
#include "core/JavaSide.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "gamedata/GameConfigManager.h"
#include "map/scene/CSceneStage.h"
#include "net/RequestKinds.h"
#include "platform/DesktopJava.h"
#include "social/WorldRank.h"
#include "storage/Boosters.h"
#include "tests/map/blank_popups.h"

// Phones keep the game running for weeks. Here nobody closes it while the server's events come and go.

namespace {

// The race is left out: it begins with a story.
constexpr std::pair<const char*, const char*> kButtons[] = {
    {"balloon", "m_btnLuckyBalloon"},
    {"collected_lines", "m_btnCollectedLine"},
    {"common_discount", "m_btnDiscountEaster"},
    {"cooking", "m_btnCooking"},
    {"cup", "m_btnSorbelCup"},
    {"daily_challenge", "btnDailyStage"},
    {"daily_prepaid", "btnLimitTimeBuy"},
    {"dailytasks", "m_btnDailyTasks"},
    {"eighth_offer", "m_btnDiscountActEight"},
    {"flipped_gifts", "m_btnFlippedGifts"},
    {"halloween_discount", "m_btnDiscountHallowen"},
    {"jigsaw", "m_btnJigsaw"},
    {"nine", "m_btnStageActNine"},
    {"pass", "m_btnSorbelPass"},
    {"pieces", "m_btnCollectPiece"},
    {"piggybank", "m_btnPiggyBank"},
    {"randgift", "m_btnRandGift"},
    {"redeem_lines", "m_btnRedeemWithCL"},
    {"treasure", "m_btnEndlessTreasure"},
};

// Matches what startWithNews puts on offer: four events and the new version. The treat is on offer
// there too but is missing here, as it doesn't come every day.
constexpr PopupLayerEnum kDailyNews[] = {PopupLayerEnum_ActFestivalDiscount, PopupLayerEnum_ActEight,
                                         PopupLayerEnum_ActEasterSale, PopupLayerEnum_ActCollectPiece,
                                         PopupLayerEnum_VersionUpdate};

class DaysTest : public BlankPopupsTest {
protected:
    // All that opens by itself, at ten arrivals on the map.
    Types newsOfAVisit() {
        save().playerCheckIn(); // which would come first, and a blank popup can't end that
        toMap();
        // One arrival needn't bring everything, so the map is asked ten times, and what opened is
        // closed each time to make room for the next. Callers that count need opened() to give
        // only what has come since it was last asked; otherwise the second day would count 2.
        for (int arrival = 1; arrival <= 10; ++arrival) {
            PopupLayerManager::getInstance()->tryShowPopupLayerAtStageScene(false);
            closePopups();
        }
        return opened();
    }
    void startWithNews() {
        // Set before the start, so that the launch already finds the new version.
        server().offer("app")["version_check"] = {{"status", 1}, {"update_image_id", "7"}};
        start({.level = 60,
               .events = {"festival_discount", "eighth_offer", "common_discount", "treat", "pieces"}});
        useBlankPopups();
    }
    // Asks the server's calendar and not the game, so that the game's buttons are checked against
    // something independent of them.
    bool runs(const char* event) { return server().event(event).cycle().running; }
    void startOnTheMap() {
        start({.level = 60});
        useBlankPopups();
        toMap();
        closePopups();
    }
    // In the background, until so many seconds after the next midnight, or before it.
    void sleepUntil(int second) {
        // The clock jumps while the game is in the background, so the game sees the new time only
        // on its return. With -3 it wakes three seconds before midnight and lives through it; with
        // 6 hours it has slept through it.
        kit().app().goToBackground();
        engine::Clock::pass(server().calendar().secondsToMidnight() + second);
        kit().app().comeToForeground();
    }
    std::string wrongButtons() {
        // Collects every mismatch instead of stopping at the first: "no" stands for a missing
        // button, "still" for one that has outstayed its event. An empty string means that all
        // agree.
        std::string names;
        for (const auto& [event, button] : kButtons)
            if (shows(button) != runs(event))
                names += std::string(runs(event) ? "no " : "still ") + button + " ";
        return names;
    }
};

TEST_F(DaysTest, EachHasItsButtonsAndItsCheckInWhetherTheGameIsOpenAtMidnightOrNot) {
    // Every event comes and goes by its plan, so that over the 15 days buttons have to appear as
    // well as vanish.
    for (const std::string& event : server().eventNames())
        server().calendar().followPlan(event);
    startOnTheMap();
    for (int day = 1; day <= 15; ++day) {
        SCOPED_TRACE(day);
        closePopups();
        EXPECT_EQ(wrongButtons(), "");
        // There must be a check-in to be had each day, and taking it must use it up. Both are
        // needed: the next round passes only if the new day has made it available again.
        EXPECT_GT(save().playerCheckIn(), 0);
        EXPECT_FALSE(save().getCheckInEnable());
        // Odd days wake just before midnight, so the 20 seconds below cross it with the game open;
        // even days sleep until six in the morning. Either way each round crosses exactly one
        // midnight.
        sleepUntil(day % 2 ? -3 : 6 * dk::one_hour_second);
        run(20);
        // The daily level has to be right soon after waking, while the other buttons get the 70
        // seconds below as well.
        EXPECT_EQ(shows("btnDailyStage"), runs("daily_challenge"));
        run(70); // the cup's list is asked for once a minute
    }
}

TEST_F(DaysTest, ListsAreAskedForEachDayOnceThereIsANetwork) {
    restless = false; // counts requests
    // Besides the number of requests, this checks that the ranking still counts as answered and
    // shows no loading sign, with or without a network.
    const auto expectAsked = [this](size_t times) {
        for (const RequestNetEnum kind :
             {RequestNet_GetIAPItemData, RequestNet_VersionUpdateCheck, RequestNet_WorldRank})
            EXPECT_EQ(server().heard(kind).size(), times) << kind;
        EXPECT_TRUE(WorldRank::isAnswered(WorldRank::WorldLevel) && !shows("TAG_SP_LOADING"));
    };
    start({.level = 60});
    open(PopupLayerEnum_WorldRank, 3);
    for (int day = 1; day <= 2; ++day) {
        SCOPED_TRACE(day);
        // Starts the count anew, so that each day's requests are counted alone.
        server().forgetHeard();
        // The status is 1 on the first day and 0 on the second, so the check at the end can tell a
        // new answer from one left over from the day before.
        server().offer("app")["version_check"] = {{"status", day % 2}, {"update_image_id", "7"}};
        // Cut before midnight passes, so the new day begins without a line. After 70 seconds
        // nothing may have been sent; once the line is back, each list is asked for exactly once,
        // not once for every failed try.
        DesktopJava::setNetwork(false);
        sleepUntil(6 * dk::one_hour_second);
        run(70);
        expectAsked(0);
        DesktopJava::setNetwork(true);
        run(70);
        expectAsked(1);
        EXPECT_EQ(DataVersionUpdate.status, day % 2);
    }
}

TEST_F(DaysTest, WhatIsOnSaleOrNewIsAnnouncedEachDayOnce) {
    startWithNews();
    int treats = 0;
    for (int day = 1; day <= 4; ++day) {
        SCOPED_TRACE(day);
        const Types seen = newsOfAVisit();
        for (const PopupLayerEnum popup : kDailyNews)
            EXPECT_EQ(std::ranges::count(seen, popup), 1) << popup;
        // Summed over the four days, not checked per day, because it should come on one of them
        // only.
        treats += int(std::ranges::count(seen, PopupLayerEnum_ActSorbelTreat));
        sleepUntil(6 * dk::one_hour_second);
        run(10);
    }
    EXPECT_EQ(treats, 1) << "it has nothing new until a level is won";
}

TEST_F(DaysTest, APhoneThatEndsTheGameAfterEachVisitAnnouncesNothingTwice) {
    // The first run shows all the news and ends; the second starts on the same day with the same
    // offers. What has been announced must therefore be known beyond the end of the game, not just
    // in memory.
    earlierRun([this] {
        startWithNews();
        // A superset is enough, as the treat may come as well.
        EXPECT_THAT(newsOfAVisit(), testing::IsSupersetOf(kDailyNews));
    });
    startWithNews();
    const Types seen = newsOfAVisit();
    for (const PopupLayerEnum popup : kDailyNews)
        EXPECT_EQ(std::ranges::count(seen, popup), 0) << popup;
}

TEST_F(DaysTest, AnotherGroupHasItsLevelsAndBoostersFromTheNextMapOn) {
    // Both are functions because the same question is asked twice, before and after the group
    // changes.
    const auto boosterComesAt = [] {
        return GameConfigManager::getInstance()->getPropUnlockLevel(GoodsType_Color);
    };
    const auto seventhLevel = [] {
        return CDataGame::getInstance()->getStageConfig(7, StageType_Normal)->levelData;
    };
    start({.level = 60});
    toLevel(30);
    EXPECT_EQ(boosterComesAt(), 9);
    const std::string before = seventhLevel();
    // Answers "B" whatever is asked for. It is set in the middle of a level, so the group must
    // hold until the map is reached; there the booster's level goes from 9 to 13 and level 7 gets
    // other data.
    engine::JavaTable::set(APP_PACKAGE "GameAnalyticsAndroid", "getRemoteConfigsValueAsString",
                           "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;",
                           [](const auto&) { return std::string("B"); });
    EXPECT_EQ(save().checkLevelTestAorB(), "A") << "what is on the screen stays as it is";
    toMap();
    EXPECT_EQ(save().checkLevelTestAorB(), "B");
    EXPECT_EQ(boosterComesAt(), 13);
    EXPECT_NE(seventhLevel(), before);
}

TEST_F(DaysTest, AForcedUpdateReachesAnOpenMapAndIsTakenBackThere) {
    start({.level = 60});
    toMap();
    closePopups();
    // The second round shows that an update can be forced again after it has been taken back.
    for (int round = 1; round <= 2; ++round) {
        server().offer("app")["update_mode"] = "Force";
        sleepUntil(6 * dk::one_hour_second);
        run(5);
        ASSERT_TRUE(shows("PopupLayerForceUpdate"));
        // The back key must not get rid of this popup; only the server's answer does.
        back();
        EXPECT_TRUE(shows("PopupLayerForceUpdate"));
        server().offer("app")["update_mode"] = "None";
        sleepUntil(6 * dk::one_hour_second);
        run(5);
        EXPECT_FALSE(shows("PopupLayerForceUpdate"));
        closePopups(); // the day's greeting
    }
}

// The buttons look once a second.
TEST_F(DaysTest, ATapOnTheButtonOfAnEventThatHasJustEndedOpensNothing) {
    restless = false; // it would bring them back
    start({.level = 60, .events = {"all"}});
    toMap();
    closePopups();
    run(1);
    for (const auto& [event, button] : kButtons) {
        if (event == std::string("daily_prepaid")) continue; // its time stands in no record
        SCOPED_TRACE(event);
        // Ends the event in the game's own records without telling the map. The button is still
        // there, and the tap comes within the second before it looks again.
        DataBaseList().walk([](StrDataBase* record) {
            if (record->tag == StrDataBase::kAccountTag) record->reset();
        });
        tap(button, 0.1);
        EXPECT_EQ(DataCommon.modalLayers, 0);
        // A tap that opens nothing must also leave the map open to touches, or the player would be
        // stuck.
        EXPECT_TRUE(CSceneStage::getInstance()->getTouchEnable());
        // Brings back the records that were emptied above, so that the next button stands there to
        // be tapped.
        fetchEvents();
        closePopups();
        run(1);
    }
}

// One that lacks its row in the popup table would come up empty.
TEST_F(DaysTest, WithoutItsEventNoPopupOpens) {
    // No events are given, so each popup below is asked for without its event and has to refuse by
    // itself.
    start({.level = 60});
    for (const PopupLayerEnum popup :
         {PopupLayerEnum_ActCLDescribe, PopupLayerEnum_ActCLRank, PopupLayerEnum_ActFestivalDiscount,
          PopupLayerEnum_DiscountHallowen, PopupLayerEnum_ActSorbelTreat, PopupLayerEnum_ActNinePost,
          PopupLayerEnum_ActPiggyBank, PopupLayerEnum_ActCollectPiece, PopupLayerEnum_ActFlippedGifts,
          PopupLayerEnum_ActLuckyBalloon, PopupLayerEnum_ActDailyTasks, PopupLayerEnum_ActRankGift,
          PopupLayerEnum_ActCookingPost, PopupLayerEnum_ActCookingMain, PopupLayerEnum_ActJigsawPost,
          PopupLayerEnum_ActJigsawMain, PopupLayerEnum_ActChaseMain, PopupLayerEnum_ActEndlessTreasure}) {
        SCOPED_TRACE(popup);
        open(popup, 0.5);
        EXPECT_EQ(DataCommon.modalLayers, 0);
    }
}

TEST_F(DaysTest, AnEventThatTheServerEndsLeavesTheMapOnceNothingShowsIt) {
    startOnTheMap();
    for (const auto& [event, button] : kButtons) {
        SCOPED_TRACE(event);
        // An hour in the background is what makes the game ask the server again. With two such
        // hours for each of the 19 buttons, the loop also passes midnight, and the popups closed
        // on the way may be a new day's greetings.
        server().switchOn(event);
        kit().app().goToBackground();
        engine::Clock::pass(dk::one_hour_second);
        kit().app().comeToForeground();
        run(5);
        closePopups();
        ASSERT_TRUE(shows(button));
        // Opens what belongs to the event, so that the server ends it while it is being shown. The
        // button is checked only after that has been closed.
        tap(button, 2);

        server().switchOff(event);
        kit().app().goToBackground();
        engine::Clock::pass(dk::one_hour_second);
        kit().app().comeToForeground();
        run(5);
        closePopups();
        run(2);
        EXPECT_FALSE(shows(button));
    }
}

} // namespace
