/*
 * Game events are fed to the analytics managers, and the calls that reach the Java side are
 * compared with the expected ones. What gets through depends on the store, on the clock and on the
 * progress kept in Settings, where clearing stands for a new player. javaCalls() hands over the
 * calls since it was last asked and forgets them, so each check covers just the steps before it. A
 * test that depends on the managers' store flags calls use() before it records anything.
 */
#include <limits>

#include "base/java.h"
#include "core/JavaSide.h"
#include "gamedata/ConfigRecords.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/DKStatisticsIntegrate.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "tests/platform/phone_test.h"

using engine::Settings;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Analytics : public PhoneTest {
protected:
    // The store has to be set before the two checks, so that the managers' flags match it.
    void use(const std::string& store) {
        useStore(store);
        adjust.checkAdjustFlag();
        firebase.checkFirebaseFlag();
    }

    // These are single instances shared by the tests of a run, so what they hold in memory can
    // outlast one test.
    BrivaneAdjustManager& adjust = *BrivaneAdjustManager::getInstance();
    BrivaneFirebaseManager& firebase = *BrivaneFirebaseManager::getInstance();
    GameAnalyticsManager& events = *GameAnalyticsManager::getInstance();
};

// The first day of a player, as both services hear of it on each channel.
TEST_F(Analytics, MilestonesOfAFirstDay) {
    // Level 20 is completed twice but reported once, and of the two video calls just the first
    // brings InterVideoUser while both bring InterVideoEvent. The two recordIapData calls give one
    // price event between them.
    const auto play = [](PlayerMilestones& service) {
        service.recordGameLaunch();
        service.recordIapTimes(3);
        service.recordIapData(1, 2);
        service.recordIapData(3, 2);
        service.recordCompleteLevel(20);
        service.recordCompleteLevel(20);
        service.recordWatchInterVideo();
        service.recordWatchInterVideo();
        service.recordRebornTimes(1);
        service.recordShareToFacebookTimes(2);
        service.recordLoginPlayDays(3);
    };
    use("GooglePlay");
    play(firebase);
    EXPECT_THAT(javaCalls(),
                ElementsAre("FirebaseLogEvent(LaunchEvent)", "FirebaseLogEvent(LaunchUser)",
                            "FirebaseLogEvent(IAPUser)", "FirebaseLogEvent(iapTimes3)",
                            "FirebaseLogEvent(iap_4_99)", "FirebaseLogEvent(completeLevel20)",
                            "FirebaseLogEvent(InterVideoUser)", "FirebaseLogEvent(InterVideoEvent)",
                            "FirebaseLogEvent(InterVideoEvent)", "FirebaseLogEvent(goldReborn1)",
                            "FirebaseLogEvent(RebornUser)", "FirebaseLogEvent(RebornEvent)",
                            "FirebaseLogEvent(ShareFBEvent)", "FirebaseLogEvent(Login3DaysEvent)",
                            "FirebaseLogEvent(loginDays3)"));
    play(adjust);
    // Adjust reports all 15 although Firebase has just played the same day: each service keeps its
    // own marks in Settings, under its own prefix.
    EXPECT_EQ(javaCalls().size(), 15u);

    // Otherwise the marks of the first round would hold back the events that go out once.
    Settings::clear();
    use("ShareIt"); // no Firebase; Adjust has no tokens for some, which reach Java empty
    play(firebase);
    EXPECT_THAT(javaCalls(), IsEmpty());
    // The milestone is marked as reached even though this store sends nothing to Firebase.
    EXPECT_TRUE(Settings::getBool("Firebase_iapTimes3"));
    play(adjust);
    const auto calls = javaCalls();
    EXPECT_EQ(calls.size(), 13u); // neither a price point nor level 20
    EXPECT_EQ(std::ranges::count(calls, "AdjustLogEvent()"), 7);
    // Level 20, which has no Adjust event here, leaves no mark, unlike the muted Firebase
    // milestone above.
    EXPECT_FALSE(Settings::getBool("Adjust_completeLevel20"));

    Settings::clear();
    use("AriesAha");
    // Just one of these three calls has an event on this channel.
    adjust.recordIapTimes(1);
    adjust.recordCompleteLevel(1);
    adjust.recordSessionStart();
    EXPECT_THAT(javaCalls(), ElementsAre("AdjustLogEvent(aaha01)"));
}

TEST_F(Analytics, GoldThresholdMovesOneStepForEachSpend) {
    use("GooglePlay");
    // 1000 gold goes past several thresholds at once, yet the next one moves by a single step, to
    // 400.
    firebase.recordGoldConsumeSuccess(1000);
    EXPECT_EQ(Settings::getInt("Firebase_Next_LogEventGold"), 400);
    // The total of 1010 is already past 400, so even this small spend moves the threshold again.
    // The event is still named UseCoins300.
    firebase.recordGoldConsumeSuccess(10);
    EXPECT_EQ(Settings::getInt("Firebase_Next_LogEventGold"), 500);
    EXPECT_EQ(Settings::getInt("Firebase_Total_Consume_Gold"), 1010);
    EXPECT_THAT(javaCalls(), ElementsAre("FirebaseLogEvent(UseCoinsEvent)", "FirebaseLogEvent(UseCoins300)",
                                         "FirebaseLogEvent(UseCoinsEvent)", "FirebaseLogEvent(UseCoins300)"));
}

TEST_F(Analytics, HugePricesStayAtTheHighestTotal) {
    use("GooglePlay");
    // The second spend would overflow an int if simply added, so the total has to stop at the
    // maximum.
    for (int i = 0; i < 2; ++i)
        firebase.recordGoldConsumeSuccess(std::numeric_limits<int>::max());
    EXPECT_EQ(Settings::getInt("Firebase_Total_Consume_Gold"), std::numeric_limits<int>::max());
}

TEST_F(Analytics, DailyEventsStartAgainAtMidnightUtc) {
    use("GooglePlay");
    firebase.recordWatchInterVideo();
    // The clock starts at midnight UTC, so this leads to the last second of the day and one more
    // second begins the next. A rule of 24 hours since the last event would fail here.
    engine::Clock::pass(86399);
    firebase.recordWatchInterVideo();
    engine::Clock::pass(1);
    // Drops the first day's calls so that the comparison sees the new day alone.
    javaCalls();
    firebase.recordWatchInterVideo();
    EXPECT_THAT(javaCalls(),
                ElementsAre("FirebaseLogEvent(InterVideoUser)", "FirebaseLogEvent(InterVideoEvent)"));
}

TEST_F(Analytics, SessionLengthCountsOnceAVisit) {
    use("GooglePlay");
    for (int visit = 1; visit <= 2; ++visit) {
        // 5m35s is 335 seconds: 334.9 is too early, 335 reports and 400 doesn't repeat it. Nothing
        // but the fall from 400 back to 334.9 tells the manager that a new visit began.
        for (const float seconds : {334.9f, 335.0f, 400.0f})
            firebase.recordGameRunningTime(seconds);
        EXPECT_THAT(javaCalls(), ElementsAre("FirebaseLogEvent(SessionTime5m35s)"));
    }
}

TEST_F(Analytics, RevenueNamesByStore) {
    for (const char* store : {"GooglePlay", "ShareIt", "Amazon"}) {
        // The manager flags are not checked again here, since these calls go by the store alone.
        // On ShareIt revenue does reach Firebase, although the milestones above don't.
        useStore(store);
        DKAdjust::Event_IapSuccess(0.5);
        DKFirebase::Event_IapSuccess(0.5);
        DKFacebookEvent::IapSuccess("id", 0.5);
        // An empty name is dropped before it reaches Java, whatever the store.
        DKFirebase::LogEvent("");
        DKFirebase::setLevelUp(3);
        const auto calls = javaCalls();
        if (std::string(store) == "GooglePlay")
            EXPECT_THAT(calls, ElementsAre("AdjustEventIapSuccess(reven1, 0.500000)",
                                           "FirebaseEventIapSuccess(inAppPurchase, 0.500000)",
                                           "IapSuccess(id, 0.500000)", "setLevelUp(3)"));
        else if (std::string(store) == "ShareIt")
            EXPECT_EQ(calls[1], "FirebaseEventIapSuccess(reven3, 0.500000)");
        else
            EXPECT_THAT(calls,
                        ElementsAre("AdjustEventIapSuccess(reven2, 0.500000)", "IapSuccess(id, 0.500000)"));
    }
}

TEST_F(Analytics, StepsOfTheFirstLevelsCountOnceAndForward) {
    events.gaCommonEvent(GA_Launch);
    events.gaCommonEvent(GA_Launch);
    events.gaCommonEvent(GA_StartLevel, {5}); // skips ten steps
    // This step lies before the one just reported, so it is passed over. Level 12 and a start
    // without a level bring nothing either.
    events.gaCommonEvent(GA_ComLevel, {1});
    events.gaCommonEvent(GA_StartLevel, {12});
    events.gaCommonEvent(GA_StartLevel);
    EXPECT_THAT(javaCalls(), ElementsAre("addDesignEventWithEventId(NG1_001_Launch)",
                                         "addDesignEventWithEventId(NG1_012_StartLevel_5)"));
    // The stored number is the next step to report, one after 012.
    EXPECT_EQ(Settings::getInt("key_local_guide"), 13);
    // Stored progress wins over this call. With none stored, as after the clear below, it sets 27,
    // which leaves the earlier steps behind.
    events.setNewUser(false);
    EXPECT_EQ(Settings::getInt("key_local_guide"), 13);
    Settings::clear();
    events.setNewUser(false);
    EXPECT_EQ(Settings::getInt("key_local_guide"), 27);
}

TEST_F(Analytics, CommonAndBusinessEvents) {
    events.gaCommonEvent(GA_IAP, {1, 3});
    // A purchase needs both numbers, so this one is dropped, as is the Facebook login after it.
    events.gaCommonEvent(GA_IAP, {1});
    events.gaCommonEvent(GA_FBLoginHome, {1});
    events.gaCommonEvent(GA_ComSorbelCupRank);
    // The list of goods is cut after 23 characters, in the middle of Goods_3, and the price of 900
    // isn't sent.
    events.addGoldEventWithPayfor("Goods_1=3+Goods_2=3+Goods_3=3", 900);
    // The amount goes out in cents. 4.99f is slightly less than 4.99, so cutting off instead of
    // rounding could give 498.
    events.addBusinessEventWithCurrency("gold", 4.99f, "receipt");
    events.recordLevelStart(StageType_Normal, 57, "B");
    // The "B" is part of the normal stage's name above but is left out for the daily one.
    events.recordLevelComplete(StageType_Daily, 57, "B", 1200);
    events.recordUseGoods(StageType_Instant, "Goods_4");
    // The list is split at + and then at =. An EnergyTime of 1800 goes out as 1, 1.5 loses its
    // fraction, and an entry without = becomes an empty name with 0.
    events.recordGetEveryGoods("Stage", "Gold=30+EnergyTime=1800+Goods_2=1.5+odd");
    EXPECT_THAT(javaCalls(), ElementsAre("addDesignEventWithEventId(Count_IAP_1_3, 1)",
                                         "addDesignEventWithEventId(Count_ComSorbelCupRank, 1)",
                                         "addDesignEventWithEventId(GoldBuy_Goods_1=3+Goods_2=3+Goo, 1)",
                                         "addBusinessEventWithCurrency(USD, 499, IAP, gold, , receipt)",
                                         "addLevelStart(Normal_B, 57)", "addLevelComplete(Daily, 57, 1200)",
                                         "addDesignEventWithEventId(Unknow_Goods_4)",

                                         "addDesignEventWithEventId(Stage_Gold, 30)",
                                         "addDesignEventWithEventId(Stage_EnergyTime, 1)",
                                         "addDesignEventWithEventId(Stage_Goods_2, 1)",
                                         "addDesignEventWithEventId(Stage_, 0)"));
}

TEST_F(Analytics, RemoteValuesReachAllServices) {
    use("GooglePlay");
    auto& remote = *RemoteConfigManager::getInstance();
    // 0 means no forecast has arrived, 1 stands for true and 2 for false.
    EXPECT_EQ(remote.isForecastPay(), 0);
    remote.setRemoteConfigInfo("spend", "true");
    EXPECT_EQ(remote.isForecastPay(), 1);
    // The same value again is sent to Adjust and Firebase but doesn't set the custom dimension a
    // second time. A churn of false brings no Adjust event.
    remote.setRemoteConfigInfo("spend", "true");
    remote.setRemoteConfigInfo("churn", "false");
    EXPECT_EQ(remote.isForecastAway(), 2);
    EXPECT_THAT(javaCalls(),
                ElementsAre("AdjustLogEvent(main40)", "addCustomDimensionsSpend(spend_true)",
                            "FirebaseLogEvent(spend_true)", "AdjustLogEvent(main40)",
                            "FirebaseLogEvent(spend_true)", "addCustomDimensionsChurn(churn_false)",
                            "FirebaseLogEvent(churn_false)"));
}

class Funnel : public Analytics {
protected:
    // Clock and frame time advance together, because account age follows the clock while online
    // time adds up from the updates.
    void playSeconds(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            engine::Clock::pass(1);
            funnel.update(1.0f);
        }
    }
    std::vector<std::string> firebaseEvents() {
        std::vector<std::string> names;
        // The prefix with its bracket takes 17 characters and the closing bracket one more:
        // FirebaseLogEvent(h2level5) has 26, which leaves the 8 of h2level5. Calls to other
        // services are taken too, and dropped.
        for (const std::string& call : javaCalls())
            if (call.starts_with("FirebaseLogEvent")) names.push_back(call.substr(17, call.size() - 18));
        return names;
    }

    DKStatisticsIntegrate& funnel = *DKStatisticsIntegrate::getInstance();
};

TEST_F(Funnel, WindowsCountFromTheAccountsCreation) {
    funnel.passNormalLevel(5); // before the login every window is open
    EXPECT_THAT(firebaseEvents(), ElementsAre("h2level5", "h24level5"));

    Settings::clear();
    // At three hours old the account has missed the two hour window but is still within those of 6
    // and 24 hours.
    funnel.setLoginFirstSecond(kNow - 3 * 3600);
    playSeconds(2);
    funnel.passNormalLevel(5);
    // A window that has closed leaves no mark, so a missed event isn't taken for a sent one.
    EXPECT_FALSE(Settings::getBool("DKStatisticsIntegrate_Level5_Hour2"));
    // Level 10 is reported at each pass, while two reward ads bring h6rv1 and h24rv1 once. Level
    // 15 and the fourth rebirth have no event.
    funnel.passNormalLevel(10);
    funnel.passNormalLevel(10);
    funnel.passNormalLevel(15);
    funnel.rebornTimes(3);
    funnel.rebornTimes(4);
    funnel.showRewardAd();
    funnel.showRewardAd();
    funnel.showInterstitialAd();
    EXPECT_THAT(firebaseEvents(), ElementsAre("h24level5", "onedlevel10", "onedlevel10", "onedreborn3",
                                              "h6rv1", "h24rv1", "interstitial"));
}

TEST_F(Funnel, OnlineMinutesAndTheSecondDay) {
    // Ten seconds short of 20 minutes online, so the 25 seconds below carry the total past 1200.
    Settings::setInt("DKStatisticsIntegrate_LoginAccSecond", 1190);
    // The account is one hour old but was made before midnight, which is enough for day2startgame.
    funnel.setLoginFirstSecond(kNow - 3600);
    playSeconds(25);
    EXPECT_THAT(firebaseEvents(), ElementsAre("day2startgame", "oned20min"));
    // h24startgame asks for a full 24 hours since creation, which 30 hours satisfy. The two events
    // sent before don't come again.
    funnel.setLoginFirstSecond(kNow - 30 * 3600);
    playSeconds(20);
    EXPECT_THAT(firebaseEvents(), ElementsAre("h24startgame"));
}

} // namespace
