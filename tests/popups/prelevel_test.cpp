/*
 * Plays through the popup that stands before a level: choosing boosters, paying energy, being sent
 * to a shop, and the video gift that can come between the start button and the level. The shared
 * fixture starts the game, opens the popup for a level and a kind of level, and follows the start
 * button into the game scene. Each test starts the game before it gives goods or opens the popup.
 * Results are read from the widgets on screen, the save, and globals such as Play_LevelID that the
 * level is started from.
 */
#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "base/clock.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/JavaEntries.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

using Videos = DesktopJava::Videos;
using Chosen = std::map<int, int>;

class PreLevelTest : public ScreenTest {
protected:
    // With no video ready, play() can go from the button straight to the scene, with no gift popup
    // in between.
    void startWithoutVideos(const rig::Setup& setup) {
        start(setup);
        DesktopJava::setVideos(Videos::NoneReady);
    }
    void openLevel(int level, StageTypeEnum type = StageType_Normal) {
        add(PopupLayerStageInfo::create(level, type));
    }
    static bool chosen(int type) { return shows(ui::filled("ItemStartBtn%d/selectedSprite", type)); }
    // Asks the energy record and not the balance, so a test can tell whether a start was charged
    // even if energy was also bought or given.
    static bool energyNoted() { return engine::Settings::getInt("Key_Record_ConsumeEnergy") > 0; }
    void play() {
        tap("btnStart", 0);
        awaitScene("GameScene");
    }
    // Ends with the gift popup on screen and the level not yet started. A failed ASSERT leaves
    // only this helper; the calling test still runs on.
    void openGift() {
        start({.level = 31});
        // Counts level starts until an offer is due. Right after an offer this takes four of them,
        // as the test of the declined gift shows.
        while (!AdsControler::getInstance()->checkNeedShowAd(AdsControler::LevelStart))
            AdsControler::getInstance()->recordAdCd(AdsControler::LevelStart);
        openLevel(31);
        tap("btnStart", 2);
        ASSERT_TRUE(shows("PopupLayerAdsGift"));
    }
};

TEST_F(PreLevelTest, AHardLevelSaysSoBeforeItBegins) {
    start({.level = 40});
    // Both levels lie below the player's 40, so only the level itself decides about the label: 30
    // is a hard one, 31 is not.
    for (const bool hard : {true, false}) {
        openLevel(hard ? 30 : 31);
        EXPECT_TRUE(shows("btnStart"));
        EXPECT_EQ(shows("hardLevelLabel"), hard);
        back(2);
    }
}

// One row of the table below. The name becomes part of the test's name, so it must be unique and
// hold only letters, digits or underscores. What is given in addition is appended to a goods
// string as it stands, so it is either empty or begins with a plus sign.
struct LevelKind {
    const char* name;
    StageTypeEnum type;
    int level;
    const char* more; // given before the start
    bool costsEnergy;
};
class EachKindOfLevel : public PreLevelTest, public testing::WithParamInterface<LevelKind> {};

TEST_P(EachKindOfLevel, StartsWithTheChosenBoostersAndItsEnergy) {
    const LevelKind kind = GetParam();
    startWithoutVideos({.level = 60, .events = {"daily_challenge", "nine", "endless"}});
    give(std::string("Goods_1=2+Goods_2=2+Goods_3=2") + kind.more);
    openLevel(kind.level, kind.type);
    // The second booster is tapped twice, which takes it back. That leaves 1 and 3 as the choice
    // expected below.
    for (const char* booster : {"ItemStartBtn1", "ItemStartBtn2", "ItemStartBtn3", "ItemStartBtn2"})
        tap(booster, 0.2);
    play();

    EXPECT_EQ(Play_StageType, kind.type);
    EXPECT_EQ(Play_LevelID, kind.level);
    EXPECT_EQ(DefaultShow_StageType, kind.type);
    EXPECT_EQ(save().getSelectItemTakeInGame(), (Chosen{{1, 1}, {3, 1}}));
    EXPECT_EQ(energyNoted(), kind.costsEnergy);
    if (kind.type == StageType_Daily) {
        EXPECT_EQ(Play_DailyMapID, save().getDailyStageMapID(kind.level));
    } else if (kind.type == StageType_ActivityNine) {
        EXPECT_EQ(DataActivityNine.showLevel, kind.level);
    } else {
        // An endless level leaves the level shown on the map alone: it stays at the player's 60,
        // while a normal start moves it to the 45 that was opened.
        EXPECT_EQ(DefaultShow_LevelID, kind.type == StageType_Normal ? kind.level : 60);
    }

    ASSERT_TRUE(rig::level::awaitTurn(*this));
    run(3);
    // Two of each were given. The chosen booster is used up by the level, 2 - 1 = 1, and the one
    // that was taken back stays at 2.
    EXPECT_EQ(save().getFixedTypePropCount(1), 1);
    EXPECT_EQ(save().getFixedTypePropCount(2), 2);
}

// The first two rows differ only in the energy time, so they show that it alone makes the same
// level free. The daily level costs nothing without it.
INSTANTIATE_TEST_SUITE_P(PreLevel, EachKindOfLevel,
                         testing::Values(LevelKind{"map", StageType_Normal, 45, "", true},
                                         LevelKind{"freeEnergy", StageType_Normal, 45, "+EnergyTime=1",
                                                   false},
                                         LevelKind{"daily", StageType_Daily, 1, "", false},
                                         LevelKind{"nine", StageType_ActivityNine, 1, "", true},
                                         LevelKind{"endless", StageType_Unlimit, 1, "", true}),
                         [](const auto& each) { return each.param.name; });

TEST_F(PreLevelTest, WhatIsLackingLeadsToItsShopAndBackToTheSameChoice) {
    startWithoutVideos({.level = 30});
    give("Goods_1=1");
    // Drains the energy until consumeEnergy() refuses, so that the first tap on the start button
    // must fail for lack of it.
    while (save().consumeEnergy())
        save().handleConsumeEnergy();
    settle();
    openLevel(30);
    tap("ItemStartBtn1");

    tap("btnStart", 2);
    // One condition denies both: the popup has given way to the energy offer, and no energy was
    // recorded as spent.
    EXPECT_FALSE(shows("btnStart") || energyNoted());
    tap("btn5Energy", 3);
    back(2);

    tap("ItemStartBtn2", 2);
    tap("bundle3/buyButton", 2); // costs more than is left
    tap("ShopLayer/closeBtn", 2);
    tap("bundle1/buyButton", 3);
    // The purchase may leave this layer open or not. Going back without it would close the popup
    // under test instead.
    if (shows("LayerBuyProp")) back(2);
    EXPECT_TRUE(chosen(1));
    // Buying a booster doesn't choose it, while the earlier choice of the first one has survived
    // both shops. Hence the tap on the second before the start.
    EXPECT_FALSE(chosen(2));
    tap("ItemStartBtn2");
    play();
    EXPECT_EQ(save().getSelectItemTakeInGame(), (Chosen{{1, 1}, {2, 1}}));
    EXPECT_TRUE(energyNoted());
}

// The start has found no room to extract them. What they took before is free now: some 4 MB.
TEST_F(PreLevelTest, APhoneWithoutRoomForTheLevelsSaysSo) {
    start({.level = 31});
    // The start has loaded level data, so it is dropped and its database closed; otherwise level
    // 31 could still be read and would simply begin.
    CDataGame::getInstance()->clearData();
    CDataGame::getInstance()->closeDB();
    openLevel(31);
    tap("btnStart", 2);
    EXPECT_TRUE(shows("PopupLayerException"));
}

TEST_F(PreLevelTest, AFreeBoosterIsIntroducedOnceAndChosenUntilItsTimeEnds) {
    startWithoutVideos({.level = 30});
    // Half an hour. This is why skip(1800) below ends the free time: 0.5 * 3600 = 1800 seconds.
    give("Unlimit_Goods_3=0.5");
    openLevel(30);
    ASSERT_TRUE(shows("NewGuideLayer"));
    tap("btnStart"); // only ends the lesson
    EXPECT_FALSE(find("NewGuideLayer"));
    back();
    EXPECT_TRUE(touchGetsThrough());

    openLevel(30);
    EXPECT_FALSE(find("NewGuideLayer"));
    EXPECT_TRUE(shows("ItemStartBtn1/numberPanel"));
    EXPECT_FALSE(shows("ItemStartBtn3/numberPanel")) << "its time stands there";
    // Tapping a booster that is free for a time explains it and doesn't take the choice back,
    // unlike the second tap on an ordinary one.
    tap("ItemStartBtn3", 0.5);
    EXPECT_TRUE(says(ui::translated("infinite_text_1")));
    EXPECT_TRUE(chosen(3));
    skip(1800);
    EXPECT_FALSE(chosen(3));
}

TEST_F(PreLevelTest, TheFirstBoostersComeWithALesson) {
    startWithoutVideos({.level = 9});
    give("Goods_1=1");
    openLevel(9);
    run(1);
    ASSERT_TRUE(shows("NewGuideLayer"));
    tap("ItemStartBtn1", 2);
    EXPECT_FALSE(shows("NewGuideLayer"));
    play();
}

TEST_F(PreLevelTest, LockedBoostersIgnoreTouchesAndTheBalloonLeavesWithItsEvent) {
    startWithoutVideos({.level = 60, .events = {"balloon"}});
    give("Goods_1=1");
    // The lock goes by the level that is opened. The player is at 60 and owns the booster, yet it
    // can't be chosen for level 2.
    openLevel(2);
    tap("ItemStartBtn1");
    EXPECT_FALSE(chosen(1));
    tap("close_btn");

    openLevel(60);
    EXPECT_TRUE(shows("balloonButton"));
    server().switchOff("balloon");
    // One second more than is left puts the clock past the end and not onto it. The button has to
    // go while the popup stays open.
    skip(ui::timeLeftOf(DataActivityLuckyBalloon.countdown)() + 1);
    EXPECT_FALSE(find("balloonButton"));
}

TEST_F(PreLevelTest, ConnectingToFriendsClosesItAndRanksThemTheNextTime) {
    startWithoutVideos({.level = 30});
    openLevel(8);
    EXPECT_TRUE(shows("awardOnButton"));
    tap("btnFbConnect", 5);
    EXPECT_EQ(PopupLayerStageInfo::getInstance(), nullptr);
    openLevel(8);
    EXPECT_FALSE(shows("btnFbConnect"));
    EXPECT_TRUE(shows("m_FriendsRankView/medal"));
}

TEST_F(PreLevelTest, AReplayStaysInItsSceneAndClosingLeadsToTheMap) {
    startWithoutVideos({.level = 30});
    toLevel(27);
    ASSERT_TRUE(rig::level::awaitTurn(*this));
    // Holding the scene keeps its address from being given to a new one, so equal pointers below
    // really mean the same scene.
    const engine::Ptr<engine::Scene> first(scene());
    // Differs from the running level 27, so the check for 12 below shows that the replay takes its
    // level from here.
    shownMap.levelID = 12;
    CSceneGame::getInstance()->showSectionInfoLayer();
    run(1);
    tap("btnStart");
    EXPECT_TRUE(rig::level::awaitTurn(*this));
    EXPECT_EQ(scene(), first.get());
    EXPECT_EQ(PopupLayerStageInfo::getInstance(), nullptr);
    EXPECT_EQ(DefaultShow_LevelID, 12);
    AdsControler::getInstance()->recordAdsClick();
    EXPECT_EQ(callsOf("addDesignEventWithEventId").back(), "GuanNei_ad_button_click, 1");

    CSceneGame::getInstance()->showSectionInfoLayer();
    run(1);
    back(0);
    awaitScene("StageScene");
}

TEST_F(PreLevelTest, TheVideosGiftGoesIntoTheLevel) {
    // Both ends of each range: 0 to 24 give the first gift, 25 to 49 the second, 50 to 99 the
    // third. Of a hundred draws that is 25, 25 and 50.
    for (const auto& [draw, gift] : {std::pair{0, 1}, {24, 1}, {25, 2}, {49, 2}, {50, 3}, {99, 3}})
        EXPECT_EQ(VideoGifts::levelStartGiftFor(draw), gift) << draw;
    openGift();
    tap("watchBtn", 6);
    // The gift is drawn, so one of three is accepted. It waits in the save as a goods string until
    // the running level takes it, which empties the string.
    EXPECT_THAT(save().getGiftAddAward(), testing::AnyOf("Goods_9=1+Goods_10=1", "Goods_1=1", "Goods_2=5"));
    tap("playBtn", 0);
    awaitScene("GameScene");
    EXPECT_EQ(Play_LevelID, 31);
    ASSERT_TRUE(rig::level::awaitTurn(*this));
    run(3);
    EXPECT_EQ(save().getGiftAddAward(), "");
}

TEST_F(PreLevelTest, AVideoThatIsClosedEarlyStartsTheLevelWithoutAGift) {
    openGift();
    DesktopJava::setVideos(Videos::ClosedEarly);
    tap("watchBtn", 0);
    awaitScene("GameScene");
    EXPECT_EQ(save().getGiftAddAward(), "");
}

TEST_F(PreLevelTest, AGiftWhoseVideoPaysLateComesIntoTheRunningLevel) {
    openGift();
    // This video reports nothing by itself. The level starts without an answer, and the test sends
    // the reward and the closing later by hand.
    DesktopJava::setVideos(Videos::Silent);
    tap("watchBtn", 0);
    awaitScene("GameScene");
    ASSERT_TRUE(rig::level::awaitTurn(*this));
    run(3);
    JavaEntries::RewardVideoonRewarded();
    JavaEntries::RewardVideoClose();
    run(1);
    // The late reward is stored at once but handed out only with the next turn, so the string is
    // full before playTurn() and empty after it.
    EXPECT_NE(save().getGiftAddAward(), "");
    ASSERT_TRUE(rig::level::playTurn(*this));
    EXPECT_EQ(save().getGiftAddAward(), "");
}

TEST_F(PreLevelTest, ADeclinedGiftStartsTheLevelAndComesBackAfterItsPause) {
    openGift();
    back(0);
    awaitScene("GameScene");
    AdsControler& ads = *AdsControler::getInstance();
    std::string offered;
    for (int start = 0; start < 4; ++start) {
        ads.recordAdCd(AdsControler::LevelStart);
        offered += ads.checkNeedShowAd(AdsControler::LevelStart) ? 'x' : '.';
    }
    // Each start is recorded before the question is asked. Three starts pass quietly and the
    // fourth brings the offer again.
    EXPECT_EQ(offered, "...x");
}

TEST_F(PreLevelTest, TheDailyChallengeIsIntroducedOnceADayAndItsLevelsOpenFromItsMap) {
    startWithoutVideos({.level = 60, .events = {"daily_challenge"}});
    toMap();
    closePopups();
    tap("btnDailyStage");
    ASSERT_TRUE(shows("LayerPostDailyStage"));
    EXPECT_FALSE(DailyChallenge::checkIntroduction());
    tap("confirmBtn", 4);
    closePopups(); // the check-in
    tap("dailyBtn_1");

    // What it shows is what is played, also after midnight.
    const int shownLevel = save().getDailyStageMapID(1);
    // Neighbouring days can share a map, so days pass until the first daily level has another one,
    // five at most. The popup opened before still stands and must keep to the map it showed.
    for (int day = 1; day <= 5 && save().getDailyStageMapID(1) == shownLevel; ++day)
        skip(dk::one_day_second);
    ASSERT_NE(save().getDailyStageMapID(1), shownLevel);
    play();
    EXPECT_EQ(Play_StageType, StageType_Daily);
    EXPECT_EQ(Play_DailyMapID, shownLevel);

    // It stays the same level when its day ends, also in a replay.
    ASSERT_TRUE(rig::level::awaitTurn(*this));
    const auto targets = GameDirector::getInstance()->getMissionTarget();
    kit().app().goToBackground();
    engine::Clock::pass(3 * dk::one_day_second);
    kit().app().comeToForeground();
    run(5);
    // Without a different map today, the equal targets after the replay would prove nothing.
    ASSERT_NE(save().getDailyStageMapID(1), Play_DailyMapID);
    tap("PauseLayer/quit_btn", 3);
    tap("LoseLayer/retry_btn", 3);
    play();
    ASSERT_TRUE(rig::level::awaitTurn(*this));
    EXPECT_EQ(GameDirector::getInstance()->getMissionTarget(), targets);
}

} // namespace
