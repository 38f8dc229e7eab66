#include "ads/AdsControler.h"
#include "base/clock.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/EventRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SceneFlags.h"
#include "gamedata/ThisDay.h"
#include "net/RequestFacts.h"
#include "net/RequestKinds.h"
#include "net/ServerDataManager.h"
#include "social/FBRankData.h"
#include "storage/PlayerInfo.h"
#include "tests/net/net_test.h"
#include "tests/platform/java_calls.h"

// A game that nobody closes meets what happened at the server meanwhile.

namespace {

constexpr int kShortStay = kLongAway - 60, kLongStay = kLongAway + 60; // in the background, seconds

class NewDayTest : public NetTest {
protected:
    // Open, up to that second after midnight, or before it.
    void playUntil(int second) { run(server().calendar().secondsToMidnight() + second); }
};

TEST_F(NewDayTest, AfterHalfAnHourAwayAndEachMorningAllIsAskedForLikeAtAStart) {
    restless = false; // as in the next two: they count requests
    start({.level = 30});
    run(20);
    constexpr RequestNetEnum kAtAStart[] = {
        RequestNet_LoginUser,          RequestNet_OnlineActivity,       RequestNet_GetIAPItemData,
        RequestNet_VersionUpdateCheck, RequestNet_ForceUpdateCheck,     RequestNet_GetTurnTable,
        RequestNet_GetAdsRevenue,      RequestNet_NoobPurchaseGiftData, RequestNet_UploadPlayerInfo,
    };
    const std::pair<int, int> stays[] = {{kShortStay, 0}, {kLongStay, 1}, {dk::one_day_second, 1}};
    for (const auto& [away, times] : stays) {
        server().forgetHeard();
        skip(away);
        run(20);
        for (const RequestNetEnum kind : kAtAStart)
            EXPECT_EQ(sent(kind), times) << kind << " after " << away;
    }
}

TEST_F(NewDayTest, WhoPlaysAtMidnightIsNotDisturbedInALevelOrPopupAndNotAllPhonesAskAtOnce) {
    restless = false;
    start({.level = 30});
    playUntil(-5);
    server().forgetHeard();
    playUntil(dk::one_hour_second);
    ASSERT_EQ(sent(RequestNet_GetIAPItemData), 1);
    const auto& heard = server().heard();
    const auto first = std::ranges::find(heard, Kind::Catalogue, &standin::Server::Heard::kind);
    EXPECT_GE(first->second % dk::one_day_second, 60);

    for (const bool level : {true, false}) {
        playUntil(-5);
        server().forgetHeard();
        (level ? G_SceneInGame = true : DataCommon.modalLayers = 1);
        playUntil(dk::one_hour_second);
        EXPECT_EQ(sent(RequestNet_GetIAPItemData), 0);
        (level ? G_SceneInGame = false : DataCommon.modalLayers = 0);
        run(20);
        EXPECT_EQ(sent(RequestNet_GetIAPItemData), 1);
    }
}

// A flat battery, a journey, or a player who hopes for more gifts.
TEST_F(NewDayTest, TheDayIsTheServersWhateverThePhonesDate) {
    restless = false;
    setClock(-55 * 365 * dk::one_day_second);
    start({.level = 30});
    run(20);
    for (const int hours : {0, 30, -30}) {
        server().forgetHeard();
        setClock(hours * dk::one_hour_second);
        run(400);
        EXPECT_EQ(sent(RequestNet_GetIAPItemData), 0) << hours;
    }
    setClock(0);
    const int toMidnight = server().calendar().secondsToMidnight();
    setClock(-30 * dk::one_hour_second);
    run(toMidnight);
    EXPECT_EQ(sent(RequestNet_GetIAPItemData), 0);
    run(320);
    EXPECT_EQ(sent(RequestNet_GetIAPItemData), 1);
}

TEST_F(NewDayTest, WhoWasRefusedAtTheStartIsLoggedInByTheNextVisit) {
    start({.level = 30, .loggedIn = false});
    server().setFault(Kind::Login, Fault::answers("errorcode 5"));
    ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser);
    run(100);
    EXPECT_EQ(sent(RequestNet_LoginUser), 1);
    server().clearFaults();
    skip(kLongStay);
    run(5);
    EXPECT_FALSE(PublicKey.empty());
}

// The server's time for an event is up a little before the phone's.
TEST_F(NewDayTest, AnEventThatIsOverAnywayKeepsWhatItHolds) {
    start({.level = 60, .events = {"cooking", "cup"}});
    UserDataActivitySorbelCup::getInstance()->tryChallenge(StageType_Normal, 60);
    const std::pair<const char*, std::function<int()>> events[] = {
        {"cup", [] { return UserDataActivitySorbelCup::getInstance()->secondsToPlay(); }},
        {"cooking", [] { return secondsLeft(DataCooking.countdown); }},
    };
    for (const auto& [name, left] : events) {
        skip(left() - 600);
        skip(left() - 20);
        ASSERT_GT(left(), 5) << name;
        server().switchOff(name);
        fetchEvents();
        EXPECT_GT(left(), 0) << name;
    }
}

TEST_F(NewDayTest, TheListsEndAndCorrectWhatRunsAndKeepWhatThePlayerHasDone) {
    start({.level = 60, .events = {"common_discount", "cooking", "nine", "pass", "cup"}});
    UserDataActivityNine::getInstance()->completeLevel(1, 3, 500);
    UserDataActivitySorbelCup::getInstance()->tryChallenge(StageType_Normal, 60);
    UserDataActivitySorbelCup::getInstance()->challengeSuccess();
    const int cups = DataSorbelCup.score;
    settle();

    server().offer("events/common_discount")["entry"]["identifier"] = "corrected";
    for (const char* event : {"cooking", "pass"})
        server().switchOff(event);
    skip(kShortStay);
    EXPECT_NE(DataDiscountCommon.identifier, "corrected");
    skip(kLongStay);
    run(5);
    EXPECT_EQ(DataDiscountCommon.identifier, "corrected");
    EXPECT_FALSE(UserDataActivityCooking::checkShowIcon());
    EXPECT_FALSE(UserDataActivitySorbelPass::getInstance()->checkInActivityTime());
    EXPECT_EQ(UserDataActivityNine::getInstance()->getStarWithLevel(1), 3);
    EXPECT_GT(cups, 0);
    EXPECT_EQ(DataSorbelCup.score, cups);
    EXPECT_EQ(eventsDifference(), "");

    server().switchOn("cooking"); // the next cycle, or the same one again
    skip(kLongStay);
    run(5);
    EXPECT_TRUE(UserDataActivityCooking::checkShowIcon());
}

// A sale, which the login tells of, and no list.
TEST_F(NewDayTest, ASaleEndsOnceALoginNoLongerHasIt) {
    standin::Json& login = server().offer("app")["login"];
    login["iap_activity_3"] = 3 * dk::one_day_second;
    start({.level = 30});
    const int& sale = save().getGameSwitchData().iapActivity3RecoverId;
    EXPECT_GT(secondsLeft(sale), 2 * dk::one_day_second);
    login.erase("iap_activity_3");
    skip(kLongStay);
    EXPECT_EQ(secondsLeft(sale), 0);
}

// The game can't know when the server offers it anew, and nothing disturbs a level.
TEST_F(NewDayTest, WhatFollowsASoldOutOfferComesWithTheNextVisit) {
    restless = false;
    start({.level = 30, .events = {"flipped_gifts"}});
    const standin::Event& offer = server().event("flipped_gifts");
    standin::Account player = account();
    offer.book(player)["bought"] = true;
    fetchEvents();
    EXPECT_FALSE(FlippedGifts::checkShowIcon());
    skip(server().calendar().secondsToMidnight() - 60);
    playUntil(600);

    G_SceneInGame = true;
    skip(offer.cycle().left + 10);
    EXPECT_FALSE(FlippedGifts::checkShowIcon());
    EXPECT_EQ(eventsDifference(), "");
    server().setFault(Kind::FirstList, Fault::answers("[]").once());
    fetchEvents();
    EXPECT_NE(eventsDifference(), "") << "a list should have told it";
    G_SceneInGame = false;
    run(5);
    EXPECT_TRUE(FlippedGifts::checkShowIcon());
}

TEST_F(NewDayTest, WhatWasReachedOnAnotherDeviceArrivesWithoutARestart) {
    start({.level = 30});
    standin::Json levels = standin::Json::list();
    for (int level = 1; level <= 40; ++level)
        levels.push(standin::Json::list({level, level < 40 ? 1000 : 0, level < 40 ? 1 : 0}));
    account().change("levels") = levels;
    skip(kLongStay);
    run(20);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 40);
}

TEST_F(NewDayTest, TheWheelsPrizesAndTheFriendsScoresAreThoseOfToday) {
    start({.level = 30});
    save().updateFriendsRankData(12, {});
    server().offer("wheel")["sectors"] = standin::Json::parse(R"([{"award": "Gold=77", "weight": 1}])");
    skip(kLongStay);
    run(5);
    EXPECT_THAT(DataSpin.list, testing::ElementsAre("Gold=77"));
    EXPECT_FALSE(save().fixedLevelFriendsRankExist(12));
}

TEST_F(NewDayTest, TheAdsOfADayAreCountedAnewEachDay) {
    server().offer("ads")["revenue"] = standin::Json::parse(R"([{"event": "one", "revenue": 1}])");
    start({.level = 30});
    run(20);
    AdsControler& ads = *AdsControler::getInstance();
    for (int day = 1; day <= 3; ++day) {
        engine::JavaTable::clearCalls();
        for (int ad = 0; ad < 5; ++ad)
            ads.recordAdIncomeInterstitial(0.3);
        EXPECT_THAT(callsOf("FirebaseLogEvent"), testing::Contains("one").Times(1)) << day;
        skip(dk::one_day_second);
        run(20);
    }
}

} // namespace
