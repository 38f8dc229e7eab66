#include "ads/AdsControler.h"
#include "base/settings.h"
#include "board/model/MatchDataPool.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MessageCenter.h"
#include "events/EventRow.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/end/GameLoseLayer.h"
#include "level/screens/end/GameWinLayer.h"
#include "level/screens/end/LoopPagePurchase.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/JavaEntries.h"
#include "platform/PlatformInterface.h"
#include "tests/rig/full_storage.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

namespace level = rig::level;

constexpr char kGoldOffer[] = "PopupLayerSelectContinue", kVideoOffer[] = "SelectContinueLayerAd";
constexpr char kFullStorage[] = "PopupLayerException";
constexpr int kFirstPrice = 90, kSecondPrice = 120;

class LevelEndTest : public ScreenTest {
protected:
    void enter(int number, std::vector<std::string> events = {}) {
        start({.level = number, .events = std::move(events)});
        enterLevel(number);
    }
    void enterLevel(int number) {
        for (const char* asked : {"HadRate", "fanPagePost"})
            engine::Settings::setBool(asked, true);
        save().consumeEnergy();
        level::enterFile(*this, "04_thin_ice", number);
    }

    void await(std::string_view screen) {
        ASSERT_TRUE(runUntil([&] { return shows(screen); }, 15)) << screen << " doesn't come:\n" << dump();
        run(1);
    }
    void loseToGoldOffer(std::vector<std::string> events = {}) {
        if (!CSceneGame::getInstance()) enter(30, std::move(events));
        DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
        level::lose(*this);
        await(kGoldOffer);
    }
    void expectPlayGoesOnWith(int moves) {
        ASSERT_TRUE(runUntil(level::isPlayersTurn, 20)) << dump();
        EXPECT_EQ(GameDirector::getInstance()->getRemainStep(), moves);
        EXPECT_FALSE(shows(kGoldOffer) || shows(kVideoOffer));
    }
    void setGold(int gold) {
        save().decreaseFixedIdGoods("Gold", save().getPlayerGold(), true);
        give("Gold=" + std::to_string(gold));
        settle();
    }
    static LoopPagePurchase* carousel() { return static_cast<LoopPagePurchase*>(find("LoopPagePurchase")); }
};

// --- A win ---

TEST_F(LevelEndTest, AWinLeadsThroughCelebrationPiggyBankAndPopupToTheMap) {
    enter(31, {"piggybank"});
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    const int energy = save().getPlayerEnergy();
    level::win(*this);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 32);
    await("LayerWinCelebrate");
    await("PiggyBankLayer");
    back(2);
    EXPECT_TRUE(says(ui::filled("%d/2400", DataActivityPiggyBank.saved_gold)));
    await("WinLayer");
    EXPECT_TRUE(says("Level 31"));
    tap("WinLayer/close_btn", 0);
    back(0);
    awaitScene("StageScene");
    EXPECT_EQ(DefaultShow_LevelID, 32);
    EXPECT_EQ(save().getPlayerEnergy(), energy);
}

// The bonus lasts 10 to 20 seconds, and the phone may end the app in any of them.
struct Attempt {
    const char* name;
    bool afterLoss, continued;
};
class KilledInTheBonus : public LevelEndTest, public testing::WithParamInterface<Attempt> {
protected:
    static int heartsLost() { return GetParam().afterLoss && !GetParam().continued; }

    void playUpToTheBonus() {
        start({.level = 30, .events = {"piggybank"}});
        const int energy = save().getPlayerEnergy();
        enterLevel(30);
        if (GetParam().afterLoss) loseToGoldOffer();
        if (GetParam().continued) {
            setGold(500);
            tap("btnPlayOn", 0);
            expectPlayGoesOnWith(5);
        } else if (GetParam().afterLoss) {
            for (const char* button : {"btnClose", "LoseLayer/retry_btn", "btnStart"}) {
                await(button);
                tap(button);
            }
        }
        level::meetTargets(*this);
        EXPECT_EQ(save().getPlayerEnergy(), energy - heartsLost());
        EXPECT_EQ(save().getStageStar(31), 0);
    }
};

TEST_P(KilledInTheBonus, TheWinIsKeptAndItsHeartToo) {
    earlierRun([this] { playUpToTheBonus(); });
    start({.events = {"piggybank"}, .loggedIn = false});
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 31);
    EXPECT_GT(save().getStageStar(30), 0);
    EXPECT_EQ(save().getPlayerEnergy(), save().getEnergyMaxLimit() - heartsLost());
    logIn();
    EXPECT_GT(DataActivityPiggyBank.saved_gold, 0);
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(eventsDifference(), "");
}
INSTANTIATE_TEST_SUITE_P(Attempts, KilledInTheBonus,
                         testing::Values(Attempt{"first", false, false}, Attempt{"continued", true, true},
                                         Attempt{"second", true, false}),
                         [](const auto& each) { return each.param.name; });

TEST_F(LevelEndTest, AWinThatFindsTheStorageFullWaitsForRoomUncelebrated) {
    enter(31, {"piggybank"});
    level::awaitTurn(*this);
    rig::fillStorage(true);
    level::meetTargets(*this);
    await(kFullStorage);
    tap("confirmBtn", 30);
    back(1);
    EXPECT_TRUE(shows(kFullStorage));
    EXPECT_FALSE(says("Level clear!") || level::isOver());
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 31);

    rig::fillStorage(false);
    run(2);
    EXPECT_FALSE(shows(kFullStorage));
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 32);

    rig::fillStorage(true); // the bonus has begun
    await(kFullStorage);
    run(10);
    EXPECT_FALSE(find("LayerWinCelebrate"));
    rig::fillStorage(false);
    await("LayerWinCelebrate");
    EXPECT_EQ(save().getStageScore(31), DataGameOver.score);
    settle();
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(LevelEndTest, AWinThatTheSaveRefusesAlthoughThereIsRoomHoldsNobodyUp) {
    enter(31);
    level::awaitTurn(*this);
    save().execSQL("CREATE TRIGGER refusal BEFORE UPDATE ON stage BEGIN SELECT RAISE(ABORT, 'refused'); END");
    rig::fillStorage(true);
    level::meetTargets(*this);
    await(kFullStorage);
    rig::fillStorage(false);
    await("LayerWinCelebrate");
    EXPECT_FALSE(shows(kFullStorage));
}

TEST_F(LevelEndTest, WhoEndsTheGameForWantOfRoomKeepsHisHeart) {
    earlierRun([this] {
        enter(31);
        level::awaitTurn(*this);
        rig::fillStorage(true);
        level::meetTargets(*this);
        await(kFullStorage);
    });
    start({.loggedIn = false});
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 31);
    EXPECT_EQ(save().getPlayerEnergy(), save().getEnergyMaxLimit());
}

TEST_F(LevelEndTest, ASkippedBonusCountsForTheEventsToo) {
    start({.level = 30, .events = {"cooking", "collected_lines"}});
    UserDataActivityCooking::getInstance()->completeOrder(0, false);
    const StrDataCooking::Materials stock = DataCooking.chess_collected;
    const int lines = DataCollectedLine.count;
    enterLevel(30);
    level::awaitTurn(*this);
    ASSERT_TRUE(DataCommon.lineCountsInLevel);
    level::meetTargets(*this);
    const StrDataCooking::Materials atWin = DataCooking.level_counts;
    GameDirector::getInstance()->increaseStep(20); // a long bonus
    ASSERT_TRUE(runUntil([] { return shows("skip_btn"); }));
    tap("skip_btn", 0.1);
    ASSERT_TRUE(level::isOver());
    for (size_t i = 0; i < stock.size(); ++i) {
        EXPECT_GT(DataCooking.level_counts[i], atWin[i]);
        EXPECT_EQ(DataCooking.chess_collected[i], stock[i] + DataCooking.level_counts[i]);
    }
    EXPECT_GT(DataCollectedLine.count, lines);
    settle();
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(LevelEndTest, AnUnlockedBoosterIsShownAndTheNextLevelFollowsWhenAskedFor) {
    start();
    const int number = GameConfigManager::getInstance()->getPropUnlockLevel(5) - 1;
    for (int losses = 0, won = 1; won < number; ++won)
        save().completeStage(won, 1000, 1, losses);
    enterLevel(number);
    playedLevel.arriveNextLevel = true;
    level::win(*this);
    await("LayerWinCelebrate");
    kit().tap(VisibleRect::center());
    run(0.5);
    ASSERT_TRUE(shows("UnlockPropGetAwardLayer"));
    back(3);
    EXPECT_FALSE(shows("WinLayer"));
    tap("claimBtn");
    await("WinLayer");
    EXPECT_FALSE(shows("UnlockPropGetAwardLayer"));
    tap("next_btn", 0.1);
    awaitScene("GameScene");
    EXPECT_EQ(Play_LevelID, number + 1);
}

TEST_F(LevelEndTest, TheNextLevelDoesNotBeginOnAFullPhone) {
    enter(31);
    playedLevel.arriveNextLevel = true;
    level::win(*this);
    await("LayerWinCelebrate");
    kit().tap(VisibleRect::center());
    await("WinLayer");
    rig::fillStorage(true);
    tap("next_btn", 2);
    EXPECT_TRUE(shows(kFullStorage));
}

TEST_F(LevelEndTest, ThePiggyBanksVideoBringsAStarItsGoldAndEveryFifthTimeAGift) {
    enter(31, {"piggybank"});
    level::awaitTurn(*this);
    GameDirector::getInstance()->resetStarScore(1, 9'000'000, 9'900'000);
    level::win(*this);
    DataActivityPiggyBank.ad_index = 4;
    EventRow("activity_ten_info").write({{"ad_index", 4}});
    await("PiggyBankLayer");
    const int saved = DataActivityPiggyBank.saved_gold;
    run(6);
    tap("giftBtn");
    EXPECT_TRUE(shows("PopupLayerAwardPreview") && shows("PiggyBankLayer"));
    back();
    tap("videoBtn");
    await("PopupLayerAwardClaim");
    EXPECT_EQ(save().getStageStar(31), 2);
    EXPECT_GT(DataActivityPiggyBank.saved_gold, saved);
    EXPECT_GT(save().checkUnlimitGoodsRemaining(1), 0);
    for (int taps = 0; taps < 4 && shows("PiggyBankLayer"); ++taps) {
        kit().tap(VisibleRect::center());
        run(1.5);
    }
    EXPECT_TRUE(shows("starSpr_3"));
    EXPECT_FALSE(shows("starSpr_2"));
}

TEST_F(LevelEndTest, WhatTheLastPopupsOfferDependsOnLevelAndStore) {
    struct Case {
        int type, channel;
        bool ranking, connect, share;
    };
    enter(30);
    level::awaitTurn(*this);
    for (const Case& c :
         {Case{1, 0, true, false, true}, Case{1, 1, true, true, true}, Case{1, 8, true, true, true},
          Case{1, 9, false, false, false}, Case{3, 1, false, false, true}, Case{5, 1, false, false, true}}) {
        SCOPED_TRACE(ui::filled("type %d, channel %d", c.type, c.channel));
        playedLevel.stageType = c.type;
        G_IapChannel = c.channel;
        CSceneGame::getInstance()->showWinLayer();
        if (c.type != StageType_Daily) save().consumeEnergy();
        CSceneGame::getInstance()->showFailLayer(false);
        EXPECT_EQ(shows("WinLayer/rankPanel"), c.ranking);
        EXPECT_EQ(shows("WinLayer/btnFbConnect"), c.connect);
        EXPECT_EQ(shows("WinLayer/retry_btn"), c.share);
        EXPECT_NE(find("WinLayer/next_btn")->position(), Vec2{});
        EXPECT_EQ(shows("LoseLayer/rankPanel"), c.ranking);
        EXPECT_EQ(shows("LoseLayer/fb_connect_btn"), c.connect);
        EXPECT_EQ(shows("LoseLayer/spine_energy"), c.type != StageType_Daily);
        find("WinLayer")->leaveParent();
        find("LoseLayer")->leaveParent();
    }
}

TEST_F(LevelEndTest, AnInterstitialFollowsTheLastPopupsEntranceWhenItsRuleAllowsOne) {
    enter(30);
    level::awaitTurn(*this);
    AdsControler& ads = *AdsControler::getInstance();
    const auto adsAfter = [&](Node* popup) {
        const int before = ads.getCountInterstitialDisplay();
        add(popup, 0.6);
        EXPECT_EQ(ads.getCountInterstitialDisplay(), before);
        run(3);
        popup->leaveParent();
        return ads.getCountInterstitialDisplay() - before;
    };
    const auto endPause = [&] {
        for (int starts = 0; starts < 4; ++starts)
            if (!ads.checkNeedShowAd(AdsControler::LevelWon)) ads.recordAdCd(AdsControler::LevelWon);
    };
    endPause();
    EXPECT_EQ(adsAfter(GameWinLayer::create(30, 1, 100, 0)), 1);
    EXPECT_EQ(adsAfter(GameLoseLayer::create(30, 100, false)), 0); // the pause
    endPause();
    EXPECT_EQ(adsAfter(GameLoseLayer::create(30, 100, true)), 0); // the rule spares who quits
    EXPECT_EQ(adsAfter(GameLoseLayer::create(30, 100, false)), 1);
}

TEST_F(LevelEndTest, NoInterstitialComesOverALostPopupThatIsLeaving) {
    enter(30);
    level::awaitTurn(*this);
    AdsControler& ads = *AdsControler::getInstance();
    for (int starts = 0; starts < 4; ++starts)
        if (!ads.checkNeedShowAd(AdsControler::LevelLost)) ads.recordAdCd(AdsControler::LevelLost);
    const int before = ads.getCountInterstitialDisplay();
    add(GameLoseLayer::create(30, 100, false), 0.5);
    tap("LoseLayer/retry_btn", 0.3);
    EXPECT_EQ(ads.getCountInterstitialDisplay(), before);
}

// --- A loss ---

TEST_F(LevelEndTest, NoHeartBreaksWhereNoneIsLost) {
    start({.level = 30});
    save().increaseEnergyUnlimitTime(1);
    enterLevel(30);
    level::awaitTurn(*this);
    back(); // pauses
    EXPECT_TRUE(shows("quit_btn"));
    EXPECT_FALSE(shows("spIcon"));
    tap("quit_btn");
    ASSERT_TRUE(shows("LoseLayer"));
    EXPECT_FALSE(shows("LoseLayer/spine_energy"));
}

TEST_F(LevelEndTest, ALossLeadsThroughBothOffersToTheMapAndCostsOneEnergy) {
    enter(30);
    const int energy = save().getPlayerEnergy();
    level::lose(*this);
    await(kVideoOffer);
    await(kGoldOffer); // by itself
    EXPECT_EQ(save().getPlayerEnergy(), energy);
    back();
    await("LoseLayer");
    EXPECT_TRUE(shows("LoseLayer/missed"));
    EXPECT_EQ(save().getPlayerEnergy(), energy - 1);
    EXPECT_EQ(save().getFixedLevelLosingStreak(30), 1);
    DataNoobPurchaseGift.gift_enable = 0;
    tap("LoseLayer/close_btn", 0);
    awaitScene("StageScene");
}

TEST_F(LevelEndTest, TheThirdLossBringsAnOfferAlsoWhenThePhoneEndsTheGameAfterEach) {
    const auto loseALevel = [this] {
        loseToGoldOffer({"daily_prepaid"});
        back();
        await("LoseLayer");
    };
    earlierRun(loseALevel);
    earlierRun(loseALevel);
    loseALevel();
    save().playerCheckIn();
    DataNoobPurchaseGift.gift_enable = 0;
    tap("LoseLayer/close_btn", 0);
    awaitScene("StageScene");
    EXPECT_THAT(closePopups(), testing::Contains("PopupLayerLimitTimeIap"));
}

TEST_F(LevelEndTest, ALossTellsWhichTargetsWereReached) {
    start({.level = 30});
    level::enterStage(*this, "02_two_baskets");
    level::awaitTurn(*this);
    MatchDataPool& board = *GameDirector::getInstance()->getMatchDataPool();
    const auto& [mission, count] = *board.missionTargets.begin();
    board.missionCollected[mission] = count;
    CSceneGame::getInstance()->showFailLayer(false);
    await("LoseLayer");
    EXPECT_TRUE(shows("LoseLayer/done") && shows("LoseLayer/missed"));
}

TEST_F(LevelEndTest, ALostLevelCanBeTriedAgainAndWon) {
    loseToGoldOffer();
    tap("btnClose");
    await("LoseLayer");
    tap("LoseLayer/retry_btn");
    await("PopupLayerStageInfo");
    tap("btnStart", 2);
    level::win(*this);
    await("WinLayer");
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 31);
    EXPECT_EQ(save().getPlayerEnergy(), save().getEnergyMaxLimit() - 1);
    EXPECT_EQ(DataGameOver.failedAttempts, 1);
}

TEST_F(LevelEndTest, GoldBuysAContinueAndTheNextOneCostsMore) {
    loseToGoldOffer();
    setGold(500);
    server().setFault(Kind::SpendGold, Fault::down().once());
    tap("btnPlayOn");
    await("GoldConsumeLayer/confirmBtn");
    back();
    ASSERT_TRUE(shows(kGoldOffer));

    tap("btnPlayOn", 0);
    back(0); // the gold is under way
    expectPlayGoesOnWith(5);
    EXPECT_EQ(save().getPlayerGold(), 500 - kFirstPrice);

    loseToGoldOffer();
    EXPECT_TRUE(says(std::to_string(kSecondPrice)));
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(LevelEndTest, WithTooLittleGoldTheOfferComesBackAfterTheShop) {
    loseToGoldOffer();
    setGold(kFirstPrice - 1);
    const Vec2 place = find("PopupLayerSelectContinue/bgPanel")->position();
    tap("btnPlayOn", 2);
    EXPECT_FALSE(shows(kGoldOffer));
    tap("ShopLayer/closeBtn", 2);
    ASSERT_TRUE(shows(kGoldOffer));
    EXPECT_EQ(find("PopupLayerSelectContinue/bgPanel")->position(), place);
    EXPECT_EQ(save().getPlayerGold(), kFirstPrice - 1);

    tap("btnPlayOn", 2);
    tap("noobGift/buyBtn"); // brings gold, and no continue by itself
    await("PopupLayerPurchaseSuccess");
    run(3);
    kit().tap(VisibleRect::center());
    run(5);
    tap("ShopLayer/closeBtn", 2);
    const int gold = save().getPlayerGold();
    tap("btnPlayOn");
    expectPlayGoesOnWith(5);
    EXPECT_EQ(save().getPlayerGold(), gold - kFirstPrice);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(LevelEndTest, ThePassBoughtInTheGoldShopClosesItAndBringsTheContinue) {
    start({.level = 30, .events = {"pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    enterLevel(30);
    loseToGoldOffer();
    setGold(1);
    tap("btnPlayOn", 2);
    tap("sorbelPass/buyBtn");
    tap("PopupLayerActSorbelPassPurchase/buyBtn");
    await("PopupLayerActSorbelPassPurchaseSuccess");
    tap("okBtn");
    expectPlayGoesOnWith(5);
    EXPECT_FALSE(find("ShopLayer"));
    EXPECT_EQ(DataCommon.modalLayers, 0);
}

TEST_F(LevelEndTest, AVideoBringsThreeMovesOnceAndLeavesThePrice) {
    enter(30);
    DesktopJava::setVideos(DesktopJava::Videos::RewardedLate);
    level::lose(*this);
    await(kVideoOffer);
    run(4.5);
    tap("btnRevive");
    expectPlayGoesOnWith(3);

    level::lose(*this);
    run(2);
    EXPECT_TRUE(shows(kGoldOffer));
    EXPECT_TRUE(says(std::to_string(kFirstPrice)));
}

TEST_F(LevelEndTest, AVideoThatIsClosedEarlyLeadsToTheOfferForGold) {
    enter(30);
    DesktopJava::setVideos(DesktopJava::Videos::ClosedEarly);
    level::lose(*this);
    await(kVideoOffer);
    tap("btnRevive");
    await(kGoldOffer);
    EXPECT_TRUE(level::isOver());
}

TEST_F(LevelEndTest, AVideoThatWasGivenUpStillBringsItsContinue) {
    enter(30);
    DesktopJava::setVideos(DesktopJava::Videos::Silent);
    level::lose(*this);
    await(kVideoOffer);
    tap("btnRevive");
    await(kGoldOffer);
    JavaEntries::RewardVideoonRewarded();
    JavaEntries::RewardVideoClose();
    expectPlayGoesOnWith(3);
}

TEST_F(LevelEndTest, TheGiftBagBringsTheContinueHoweverLateTheStoreAnswers) {
    loseToGoldOffer({"reborn"});
    const int gold = save().getPlayerGold();
    DesktopJava::setPurchases(DesktopJava::Purchases::PaidUnreported);
    tap("buyBtn", 90);
    ASSERT_TRUE(level::isOver());
    DesktopJava::deliverPurchases();
    expectPlayGoesOnWith(5);
    EXPECT_EQ(save().getPlayerGold(), gold + 500);
    EXPECT_FALSE(LoopPagePurchase::checkShowRebron());
}

TEST_F(LevelEndTest, TheCarouselOfATimedLevelPromisesTheSecondsThatItGives) {
    start({.level = 30, .events = {"reborn", "pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    level::enterFile(*this, "18_race", 30);
    open(PopupLayerEnum_SelectContinue);
    EXPECT_TRUE(says("15 free seconds!"));
    EXPECT_FALSE(says("5 free moves!"));
}

TEST_F(LevelEndTest, TheGiftBagBringsTheContinueAlsoAfterTheNoticeOfDelay) {
    loseToGoldOffer({"reborn"});
    server().setFault(Kind::VerifyReceipt, Fault::slow(75));
    tap("buyBtn", 65);
    tap("PopupLayerPurchaseFaild/confirmBtn");
    ASSERT_TRUE(level::isOver());
    expectPlayGoesOnWith(5);
    EXPECT_EQ(goodsDifference(), "");
}

// Who has paid more is offered a dearer one, but not under the picture of the first.
TEST_F(LevelEndTest, TheGiftBagThatShowsIsSoldAlsoAfterAVisitToTheGoldShop) {
    loseToGoldOffer({"reborn"});
    setGold(0);
    tap("btnPlayOn", 2);
    for (const char* button : {"gold_1/buyBtn", "bundle_2/buyBtn"}) {
        tap(button);
        await("PopupLayerPurchaseSuccess");
        run(3);
        kit().tap(VisibleRect::center());
        run(5);
    }
    tap("ShopLayer/closeBtn", 2);
    ASSERT_TRUE(says("US$0.99"));
    tap("buyBtn", 0);
    expectPlayGoesOnWith(5);
    EXPECT_EQ(save().getIapTimes("sorbel_reborn_1"), 1);
}

TEST_F(LevelEndTest, AGiftBagThatIsConfirmedLateContinuesNoOtherLevel) {
    loseToGoldOffer({"reborn"});
    const int gold = save().getPlayerGold();
    server().setFault(Kind::VerifyReceipt, Fault::slow(200));
    tap("buyBtn", 65);
    tap("PopupLayerPurchaseFaild/confirmBtn");
    toMap();
    enterLevel(30);
    loseToGoldOffer();
    EXPECT_EQ(save().getPlayerGold(), gold);
    ASSERT_TRUE(runUntil([&] { return save().getPlayerGold() > gold; }, 200));
    run(5);
    EXPECT_TRUE(level::isOver() && shows(kGoldOffer));
}

TEST_F(LevelEndTest, TheCarouselGoesRoundAndFollowsWhatIsOnOffer) {
    start({.level = 30, .events = {"reborn", "pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    enterLevel(30);
    loseToGoldOffer();
    ASSERT_EQ(carousel()->pageCount(), 4);
    for (const int page : {1, 2, 1}) {
        EXPECT_EQ(carousel()->currentPage(), page);
        run(5);
    }
    const Vec2 middle = engine::TestKit::middle(*carousel());
    kit().down(middle);
    run(12);
    kit().up(middle);
    EXPECT_EQ(carousel()->currentPage(), 2);
    for (const int page : {1, 2}) {
        kit().drag(middle - Vec2{400, 0}, middle + Vec2{400, 0});
        run(1);
        EXPECT_EQ(carousel()->currentPage(), page);
    }

    DataSorbelPass.purchased = true;
    run(0.1);
    EXPECT_EQ(carousel()->pageCount(), 1);
    skip(20 * standin::kDay);
    EXPECT_EQ(carousel(), nullptr);
    EXPECT_EQ(find("PopupLayerSelectContinue/bgPanel")->position(), VisibleRect::center());

    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelPass_Purchased); // not from this offer
    run(2);
    EXPECT_TRUE(level::isOver() && shows(kGoldOffer));
}

TEST_F(LevelEndTest, ALossWithoutAWarningAlsoEndsWhatTheEventsHadAtStake) {
    const auto cupsAtStake = [] {
        int points = 0;
        bool doubled = false;
        UserDataActivitySorbelCup::getInstance()->checkChallengeInfo(points, doubled);
        return points;
    };
    loseToGoldOffer({"cup"});
    ASSERT_GT(cupsAtStake(), 0);
    tap("btnClose");
    await("LoseLayer");
    EXPECT_EQ(cupsAtStake(), 0);
}

TEST_F(LevelEndTest, WhoKeepsGoingAtAWarningStillRaisesTheBalloon) {
    start({.level = 60, .events = {"balloon"}});
    UserDataActivityLuckyBalloon::getInstance()->recordJoin();
    enterLevel(60);
    level::awaitTurn(*this);
    UserDataActivityCooking::getInstance()->collecting = true;
    DataCooking.level_counts = {1, 2, 3};
    back(); // pauses
    tap("quit_btn");
    await("LayerCookingFail");
    tap("keepGoingBtn");
    level::win(*this);
    EXPECT_GT(DataActivityLuckyBalloon.progress + DataActivityLuckyBalloon.grade, 0);
}

TEST_F(LevelEndTest, OneWarningComesEachTimeThePlayerIsAboutToGiveUp) {
    start({.level = 60, .events = {"balloon"}});
    UserDataActivityLuckyBalloon& balloon = *UserDataActivityLuckyBalloon::getInstance();
    balloon.recordJoin();
    for (int wins = 0; wins < 3; ++wins)
        balloon.startChallenge(60), balloon.challengeSuccess();
    ASSERT_EQ(DataActivityLuckyBalloon.grade, 2);
    enterLevel(60);
    level::awaitTurn(*this);
    UserDataActivityCooking::getInstance()->collecting = true;
    DataCooking.level_counts = {1, 2, 3};

    back(); // pauses
    tap("quit_btn");
    await("LayerLuckyBalloonFail");
    tap("keepGoingBtn");
    EXPECT_TRUE(level::isPlayersTurn());

    loseToGoldOffer();
    tap("btnClose");
    await("LayerLuckyBalloonFail");
    back();
    tap("keepGoingBtn");
    await(kGoldOffer);

    tap("btnClose");
    await("LayerLuckyBalloonFail");
    tap("giveUpBtn");
    EXPECT_TRUE(shows("LoseLayer"));
    EXPECT_FALSE(shows("LayerCookingFail"));
    EXPECT_LT(DataActivityLuckyBalloon.grade, 2);
    EXPECT_THAT(DataCooking.level_counts, testing::Each(0));
}

} // namespace
