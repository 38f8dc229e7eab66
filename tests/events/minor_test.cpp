/*
 * Tests four smaller events: a garden of levels with gift boxes, endless levels behind the map, a
 * daily series of gifts and packages for sale. Several tests play a first part inside earlierRun()
 * and then call start() again, so that what they check must come from stored data or from the
 * server. Levels are won through LevelTest, and the checks read the events' global data, the
 * database rows and the requests heard.
 */
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "gamedata/DataGame.h"
#include "storage/Boosters.h"
#include "store/IapManager.h"
#include "tests/events/level_test.h"

using standin::Json;
using testing::ElementsAre;

namespace {

class NineTest : public LevelTest {
protected:
    // Starts at the level that is open now, so a second call goes on where the first one stopped:
    // after winUpTo(1), winUpTo(4) plays levels 2 to 4.
    void winUpTo(int last) {
        for (int level = nine.maxUnlockLevel(); level <= last; ++level)
            winLevel(2, StageType_ActivityNine, level);
    }

    UserDataActivityNine& nine = *UserDataActivityNine::getInstance();
};

TEST_F(NineTest, progressAndStoriesOutliveARestartAreToldAgainAndANewCycleReplacesThem) {
    earlierRun([&] {
        start({.level = 30, .events = {"nine"}});
        EXPECT_TRUE(nine.checkPostLayer());
        nine.recordPostLayer();
        EXPECT_FALSE(nine.checkPostLayer());
        winUpTo(1);
        EXPECT_EQ(lastSent(Kind::NineUpload, "level_progress"), "[[1,5000,2],[2,0,0]]");
        // The wins of levels 2 to 4 can't reach the server in this run, so the next one has to
        // find them in the device's own data and upload them.
        server().setFault(Kind::NineUpload, Fault::down());
        winUpTo(4);
        DataActivityNine.shownStories = {0};
        nine.recordShowStory();
    });
    earlierRun([&] {
        start();
        EXPECT_EQ(nine.maxVictoryLevel(), 4);
        EXPECT_EQ(row("activity_nine_info", "had_show_story"), "0+3"); // level 3 lies behind the player

        EXPECT_EQ(lastSent(Kind::NineUpload, "level_progress"),
                  "[[1,5000,2],[2,5000,2],[3,5000,2],[4,5000,2],[5,0,0]]");

        server().forgetHeard();
        // One star is less than the two already held, so nothing is sent. Three stars then gain 3
        // - 2 = 1, and the upload carries the whole list again.
        winLevel(1, StageType_ActivityNine, 2);
        EXPECT_EQ(lastSent(Kind::NineUpload, "level_progress"), "nothing");
        winLevel(3, StageType_ActivityNine, 2);
        EXPECT_EQ(DataActivityNine.lastStarGain, 1);
        EXPECT_EQ(lastSent(Kind::NineUpload, "level_progress"),
                  "[[1,5000,2],[2,5000,3],[3,5000,2],[4,5000,2],[5,0,0]]");
        skipToTheEndOf("nine");
    });
    start();
    EXPECT_EQ(row("activity_nine_info", "level_progress, had_show_story"), "[[1,0,0]]|");
    EXPECT_TRUE(nine.checkPostLayer());
}

TEST_F(NineTest, aListThatIsReadAnewTellsNoStoryTwice) {
    earlierRun([&] {
        start({.level = 30, .events = {"nine"}});
        winUpTo(5);
        DataActivityNine.shownStories = {0, 3, 3, 0, 3}; // as older versions have left them
        nine.recordShowStory();
    });
    start();
    const std::string seen = row("activity_nine_info", "had_show_story");
    EXPECT_TRUE(seen.starts_with("0+3")) << seen;
    for (int claims = 0; claims < 2; ++claims) {
        server().setFault(Kind::NineClaim, Fault::replyLost().once());
        nine.requestClaimGiftBox(5);
        settle();
    }
    EXPECT_EQ(row("activity_nine_info", "had_show_story"), seen);
}

TEST_F(NineTest, eachBoxPaysOnceAndAGardenWithNothingLeftLosesItsButton) {
    earlierRun([&] {
        start({.level = 30, .events = {"nine"}});
        countFromHere();
        for (int level = 1; level <= 20; ++level) {
            EXPECT_EQ(nine.completeLevel(level, 3, kScore), level < 20);
            if (nine.getGiftContentWithLevel(level).empty()) continue;
            // The second attempt returns 3 as well, so the result doesn't show whether the box has
            // paid twice; the gold total and the comparison with the server do.
            for (int attempt = 0; attempt < 2; ++attempt) {
                EXPECT_EQ(nine.requestClaimGiftBox(level), 3);
                settle();
            }
        }
        EXPECT_EQ(gained("Gold"), 350);
        EXPECT_EQ(goodsDifference(), "");
        EXPECT_TRUE(nine.checkEnable()); // the stories are still to be seen
    });
    start();
    EXPECT_THAT(DataActivityNine.claimedGiftBoxes, ElementsAre(5, 12, 20));
    EXPECT_FALSE(nine.checkEnable()); // finished without a story seen here: they count as told elsewhere
}

TEST_F(NineTest, theLastHalfHourIsForThoseWhoHaveJoinedAndAnEmptiedRecordTakesNoWin) {
    start({.level = 30, .events = {"nine"}});
    // Leaves 1790 seconds, ten less than half an hour, where the event is closed until
    // recordJoin().
    skip(server().event("nine").cycle().left - 1790);
    EXPECT_FALSE(nine.checkEnable());
    nine.recordJoin();
    EXPECT_TRUE(nine.checkEnable());

    DataActivityNine.reset();
    EXPECT_FALSE(nine.completeLevel(1, 3, kScore));
    EXPECT_EQ(row("activity_nine_info", "level_progress"), "[[1,0,0]]");
}

class EndlessTest : public LevelTest {
protected:
    void startBehindTheMap(std::vector<std::string> events = {"endless"}) {
        start({.events = std::move(events)});
        const int last = CDataGame::getInstance()->getTotalLevelCurrentVersion();
        EXPECT_FALSE(mode.checkOpenUnlimitModel());
        save().addStageData(last, kScore, 3, 0);
    }
    void winEndless(int stars) { winLevel(stars, StageType_Unlimit, DataUnlimitModel.stageLevel); }

    UserDataActivityUnlimitModel& mode = *UserDataActivityUnlimitModel::getInstance();
};

TEST_F(EndlessTest, theMapShowsTheBalloonWhenAWinHasRaisedIt) {
    startBehindTheMap({"endless", "balloon"});
    UserDataActivityLuckyBalloon& balloon = *UserDataActivityLuckyBalloon::getInstance();
    EXPECT_TRUE(balloon.checkPost());
    balloon.recordJoin();
    EXPECT_FALSE(balloon.checkPost());
    winEndless(3);
    EXPECT_TRUE(balloon.checkPost());
    begin(StageType_Unlimit, DataUnlimitModel.stageLevel);
    giveUp();
    EXPECT_FALSE(balloon.checkPost()) << "the loss was told when it happened";
}

TEST_F(EndlessTest, starsOpenBoxesAndNewLevelsComeBeforeTheOldRunOut) {
    startBehindTheMap();
    countFromHere();
    EXPECT_TRUE(mode.checkToUnlimitLevelLayer());
    mode.recordToUnlimitLevelLayer();
    EXPECT_FALSE(mode.checkToUnlimitLevelLayer());
    // Number 0 has no level of the map behind it. Endless level 5 borrows a map level's settings
    // and gives getSubStep(5) = 2 moves fewer.
    EXPECT_EQ(mode.transNormalLevel(0), -1);
    EXPECT_EQ(mode.getSubStep(5), 2);
    CDataGame& game = *CDataGame::getInstance();
    const int usualMoves = game.getStageConfig(mode.transNormalLevel(5), StageType_Normal)->stepLimit;
    EXPECT_EQ(game.getStageConfig(5, StageType_Unlimit)->stepLimit, usualMoves - 2);
    EXPECT_EQ(mode.getDifficulty(5), 1);

    // Five wins of 3 stars make 15, which is what the first box needs. After the fourth win there
    // are only 12, so the gold must still be 0 at the top of the last round.
    for (int level = 1; level <= 5; ++level) {
        EXPECT_EQ(gained("Gold"), 0);
        winEndless(3);
    }
    EXPECT_EQ(gained("Gold"), 30); // of the box that was being filled, on its very last star
    EXPECT_EQ(mode.getPreTreasureBoxInfo().starsInBox, 12);
    EXPECT_EQ(mode.getCurTreasureBoxInfo().need, 20);
    // 20 more stars fill the second box: 15 + 20 = 35 in all, and 70 - 30 = 40 gold from it.
    mode.addStar(20);
    EXPECT_EQ(gained("Gold"), 70);
    EXPECT_EQ(row("activity_twentyfour_info", "stage_level, stage_trophy, stage_star"), "6|5|35");

    // Ten wins lead from level 6 to 16. Up to there level 21 is unknown, and the win of level 16
    // makes even level 36 known, before the earlier ones are used up.
    while (DataUnlimitModel.stageLevel < 16)
        winEndless(1);
    EXPECT_EQ(mode.transNormalLevel(21), -1);
    winEndless(1);
    EXPECT_GT(mode.transNormalLevel(36), 0);
    EXPECT_NE(mode.getPreTreasureBoxInfo().starsInBox,
              mode.getCurTreasureBoxInfo().starsInBox); // still to show
}

TEST_F(EndlessTest, aKillLeavesTheStarsWithTheirBoxOrNeither) {
    // 14 stars are one short of the first box, so the win must store the 15th star and the 30 gold
    // together. The last part starts without a login to see what the device itself has kept, with
    // the server's gold as the base.
    killAtEachCommit(
        [&] {
            startBehindTheMap();
            mode.addStar(14);
        },
        [&] { mode.challengeSuccess(1); },
        [&] {
            start({.loggedIn = false});
            mode.loadLocalData();
            const int firstGold = account().count("Gold");
            EXPECT_EQ(save().getPlayerGold() - firstGold, DataUnlimitModel.stageStar == 15 ? 30 : 0);
        });
}

class RandGiftTest : public LevelTest {
protected:
    UserDataActivityRandGift& gift = *UserDataActivityRandGift::getInstance();
};

TEST_F(RandGiftTest, aDayHasThreeGiftsAlsoOverARestartAndTheNextDayBringsMore) {
    // With the other two goods at 0 only Unlimit_Goods_2 is drawn, which makes the gifts
    // predictable. Both runs call it before start(), so that the list already holds the change.
    const auto offerOnlyMoves = [&] {
        for (Json& config : entryOf("randgift")["awards_config"].items())
            config.merge({{"unlimit_goods_1", 0}, {"unlimit_goods_3", 0}});
    };
    earlierRun([&] {
        offerOnlyMoves();
        start({.level = 30, .events = {"randgift"}});
        // The amounts are hours: 0.166667 is 10 minutes and 0.5 is 30, so (10 + 30) * 60 = 2400
        // seconds remain.
        EXPECT_EQ(gift.grantNextGift(), "Unlimit_Goods_2=0.166667");
        EXPECT_EQ(hear(Msg_RandGift_ClaimGift), WithData);
        EXPECT_EQ(lastSent(Kind::RandGiftClaim, "user_watch_count"), "1");
        EXPECT_EQ(gift.grantNextGift(), "Unlimit_Goods_2=0.500000");
        EXPECT_NEAR(save().checkUnlimitGoodsRemaining(GoodsType_AddStep), 2400, 10);
        settle();
    });
    offerOnlyMoves();
    start();
    EXPECT_TRUE(gift.checkTipInfo());
    // The third gift is granted though the server can't be reached; only the message comes without
    // data. The day's count is used up all the same.
    server().setFault(Kind::RandGiftClaim, Fault::down());
    EXPECT_EQ(gift.grantNextGift(), "Unlimit_Goods_2=1.000000");
    EXPECT_EQ(hear(Msg_RandGift_ClaimGift), WithoutData);
    EXPECT_EQ(gift.grantNextGift(), "");
    server().clearFaults();
    restless = false; // what was missed is told again while no list is on its way
    run(12);
    EXPECT_EQ(eventsDifference(), "");
    EXPECT_TRUE(gift.checkShowIcon());
    EXPECT_FALSE(gift.checkTipInfo());

    skipToTheEndOf("randgift");
    EXPECT_TRUE(gift.checkTipInfo());
}

TEST_F(RandGiftTest, oddEntriesNeitherCrashNorAskForTheListForEver) {
    start({.level = 30});
    // An entry without time left shows no icon but still counts as received, so the list need not
    // be asked for again.
    gift.parseActivityData(json(R"({"deadline":0})"));
    EXPECT_FALSE(gift.checkShowIcon());
    EXPECT_TRUE(DataActivity.received);

    // The 7 is no object and the entry for the second watch names no goods; neither yields a gift.
    // In the last entry 90 minutes become 1.5 hours, and goods 1 are given although their value is
    // 0, as no other goods have one.
    gift.parseActivityData(json(R"({"deadline":60,"awards_config":[7,{"watch_count":2,"time":30},
        {"watch_count":1,"time":90,"unlimit_goods_3":0,"unlimit_goods_1":0}]})"));
    EXPECT_EQ(gift.grantNextGift(), "Unlimit_Goods_1=1.500000");
    EXPECT_FALSE(gift.hasNextGift());
}

class RebornTest : public LevelTest {
protected:
    UserDataActivityRebornPromotion& reborn = *UserDataActivityRebornPromotion::getInstance();
};

TEST_F(RebornTest, theCheapestPackageRestsUntilMidnightAfterItsPurchase) {
    earlierRun([&] {
        start({.level = 30, .events = {"reborn"}});
        ASSERT_TRUE(reborn.checkShowGift());
        EXPECT_EQ(reborn.getCurIapData()->identifier, "sorbel_reborn_1");
        IapManager::getInstance()->purchase("sorbel_reborn_1");
        run(15);
        reborn.resetRecoverCdTime();
        EXPECT_FALSE(reborn.checkShowGift());
    });
    start();
    skip(server().calendar().secondsToMidnight() - 10);
    EXPECT_FALSE(reborn.checkShowGift());
    skip(10);
    EXPECT_TRUE(reborn.checkShowGift());

    // The sum selects the second package, and a limit of 31 is above the player's level 30, so
    // nothing is shown.
    save().setPurchaseSum(6); // beyond the first package's limit
    entryOf("reborn")["limit_level"] = 31;
    reborn.getPromotionData();
    settle();
    EXPECT_EQ(reborn.getCurIapData()->identifier, "sorbel_reborn_2");
    EXPECT_FALSE(reborn.checkShowGift());
}

} // namespace
