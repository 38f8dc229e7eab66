/*
 * Plays levels through the buttons around the board: boosters, pause, counters, the gift box with
 * its video, and the tutorial. The fixtures build on each other. Hud enters a level with a known
 * stock of boosters and compares the labels with the director, HudGift makes the server offer a
 * certain gift, and the tutorial classes enter levels by their number and can fix the test group.
 * Tests mostly let the board and the flying rewards settle before they compare, since labels and
 * stock change at different moments.
 */
#include "ads/AdsControler.h"
#include "base/java.h"
#include "base/settings.h"
#include "board/model/MatchDataPool.h"
#include "core/JavaSide.h"
#include "core/PopupLayerEnum.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "level/screens/scene/UIGameLayer.h"
#include "popups/guide/NewGuideLayer.h"
#include "popups/guide/NoviceGuideManager.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "storage/Boosters.h"
#include "store/BuyItem.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

namespace {

namespace level = rig::level;

GameDirector& driver() {
    return *GameDirector::getInstance();
}

NoviceGuideManager& guides() {
    return *NoviceGuideManager::getInstance();
}

class Hud : public ScreenTest {
protected:
    // A missing label yields a text that names the path, so a comparison fails with a readable
    // message instead of a crash.
    static std::string textOf(const std::string& path) {
        const auto* label = dynamic_cast<const ui::Label*>(find(path));
        return label ? label->string() : "no " + path;
    }
    static int stock(const Booster& booster) { return save().getFixedTypePropCount(booster.id); }
    static bool paused() { return CSceneGame::getInstance()->getGameSceneState() == GameSceneState_Paused; }

    void enter(const char* file, const std::string& goods = "") {
        start({.level = 30});
        // The stock is emptied first, so that "Goods_5=1" means exactly one hammer and a booster
        // that isn't named has none.
        for (const Booster& booster : kBoosters)
            save().decreaseFixedIdGoods(ui::filled("Goods_%d", booster.id), stock(booster), true);
        if (!goods.empty()) give(goods);
        level::enterFile(*this, file);
        rest();
    }

    // Until the board stands still and the last flight has landed.
    bool rest() {
        run(0.1);
        if (!level::awaitTurn(*this)) return false;
        run(2);
        return level::awaitTurn(*this);
    }

    void expectTrueToDriver() {
        EXPECT_EQ(textOf("scoreLabel"), std::to_string(driver().getCurrentScore()));
        EXPECT_EQ(textOf("m_StepsLabel"), std::to_string(driver().getRemainStep()));
        for (const auto& [type, count] : driver().getMissionTarget()) {
            // What is still to be collected: a target of 12 with 9 done must read 3. At 0 a tick
            // takes the place of the number, so the label isn't read.
            const int open = count - driver().getMissionProgress().at(type);
            EXPECT_EQ(shows(ui::filled("tickSprite%d", type)), open == 0) << type;
            if (open > 0) {
                EXPECT_EQ(textOf(ui::filled("targetLabel%d", type)), std::to_string(open)) << type;
            }
        }
    }

    void useOn(const Booster& booster, CoordinateInt cell) {
        tap(booster.buttonName, 0.2);
        level::tapCell(*this, cell);
        rest();
    }

    // Both changes come without a frame between them; the frames after that let the game react.
    void goToBackgroundAndBack() {
        kit().app().goToBackground();
        kit().app().comeToForeground();
        run(0.1);
    }
};

TEST_F(Hud, ALevelIsPlayedFromItsBannerThroughALossAndAReplayToASkippedBonus) {
    start({.level = 30});
    give("Goods_5=2");
    const int hammers = stock(kHammer);
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    level::enterFile(*this, "05_heart");
    // The pause button is tapped while the banner still covers the level, and must do nothing. The
    // banner is there after 2.4 seconds and gone after 2.7.
    tap("pause_btn", 2.4);
    EXPECT_TRUE(shows("ShowTargetLayer"));
    EXPECT_EQ(CSceneGame::getInstance()->getGameSceneState(), GameSceneState_NotStarted);
    run(0.3);
    EXPECT_FALSE(find("ShowTargetLayer"));
    rest();
    expectTrueToDriver();

    useOn(kHammer, {4, 4});
    EXPECT_EQ(stock(kHammer), hammers - 1);
    EXPECT_EQ(textOf("btnItemHammer/label"), std::to_string(hammers - 1));
    tap("pause_btn");
    EXPECT_TRUE(paused());
    tap("retry_btn");
    driver().getMatchDataPool()->setRemainStep(3);
    // Ends when no swap can be made or no further turn comes, which is the loss after the three
    // moves.
    while (level::makeGoodSwap(*this) && rest())
        expectTrueToDriver();
    ASSERT_TRUE(level::isOver());
    ASSERT_FALSE(driver().checkAllMissionComplete());

    // The way from the offer to go on, past the defeat, to the popup that starts the level again.
    // Each button has up to ten seconds to appear.
    for (const char* button : {"btnClose", "LoseLayer/retry_btn", "btnStart"}) {
        ASSERT_TRUE(runUntil([=] { return shows(button); }, 10)) << button;
        run(1.5);
        tap(button, 0.8);
    }
    EXPECT_TRUE(find("ShowTargetLayer"));
    rest();
    // Enough moves for the targets to be met before they run out.
    driver().increaseStep(100);
    while (level::makeGoodSwap(*this)) {
        // The winning swap leads to the bonus and not to another turn, so waiting for the turn
        // alone would not end there.
        runUntil([] { return level::isPlayersTurn() || shows("skip_btn"); });
        if (shows("skip_btn")) break;
        rest();
        expectTrueToDriver();
    }
    ASSERT_TRUE(shows("skip_btn"));
    back(0.1);
    EXPECT_FALSE(paused()) << "a level that is won can't be given up";
    tap("skip_btn", 0.1);
    EXPECT_TRUE(level::isOver());
    EXPECT_FALSE(shows("skip_btn"));
}

TEST_F(Hud, TheBonusGoesOnWhenTheAppComesBack) {
    enter("05_heart");
    level::meetTargets(*this);
    // The level is won but the bonus hasn't begun. Coming back must not open a pause here, nor
    // later in the middle of the bonus.
    goToBackgroundAndBack();
    back(0.1);
    EXPECT_FALSE(paused());
    ASSERT_TRUE(runUntil([] { return shows("skip_btn"); }));
    goToBackgroundAndBack();
    EXPECT_TRUE(runUntil([] { return shows("WinLayer"); }));
}

TEST_F(Hud, TheWayPastTheBonusLiesBesideTheCountersOfTwoEvents) {
    start({.level = 30, .events = {"pieces", "collected_lines"}});
    level::enterFile(*this, "05_heart");
    rest();
    level::meetTargets(*this);
    ASSERT_TRUE(runUntil([] { return shows("skip_btn"); }));
    // The second point lies 116 to the right of the icon, where the event's number stands; the
    // skip button may cover neither.
    const Vec2 icon = uiGameLayer->getActCollectPos(true), number = icon + Vec2{116, 0};
    ASSERT_GT(icon.x, 400) << "the second counter";
    EXPECT_FALSE(find("skip_btn")->box().contains(icon));
    EXPECT_FALSE(find("skip_btn")->box().contains(number));
}

TEST_F(Hud, BoostersArePaidOnceAndOnlyWhenTheyAct) {
    enter("01_first_steps", "Goods_4=1+Goods_5=1+Goods_6=1+Goods_7=1");
    tap(kHammer.buttonName, 0.2);
    // With the hammer in hand the pause button does nothing. The second tap on the hammer puts it
    // back unpaid.
    tap("pause_btn", 0.2);
    EXPECT_FALSE(paused());
    tap(kHammer.buttonName, 0.2);
    EXPECT_FALSE(find("useItemLayer"));
    EXPECT_EQ(stock(kHammer), 1);

    const int moves = driver().getRemainStep();
    useOn(kCross, {4, 4});
    // The shuffle needs no cell and acts on the tap itself.
    tap(kShuffle.buttonName, 0.1);
    rest();
    tap(kForceSwap.buttonName, 0.2);
    // Two alike would cost nothing, so the swap needs unlike pieces. If columns 0 and 1 match,
    // column 2 must differ, since a board at rest holds no three in a row.
    const bool alike = driver().piecesAtColumnRow(0, 0)->getPiecesType() ==
                       driver().piecesAtColumnRow(1, 0)->getPiecesType();
    level::swipe(*this, {1, 0}, {alike ? 2 : 0, 0});
    rest();
    for (const Booster& booster : {kCross, kShuffle, kForceSwap}) {
        EXPECT_EQ(stock(booster), 0) << booster.buttonName;
        EXPECT_EQ(textOf(std::string(booster.buttonName) + "/label"), "+");
    }
    EXPECT_EQ(driver().getRemainStep(), moves);

    // With none left, the button opens the shop for this booster instead of taking it in hand.
    tap(kCross.buttonName);
    EXPECT_EQ(Show_BuyItemType, kCross.id);
    EXPECT_FALSE(find("useItemLayer"));
}

TEST_F(Hud, AButtonThatWasLockedUnderAFingerLooksAsBefore) {
    enter("01_first_steps", "Goods_5=1");
    const engine::Vec2 place = engine::TestKit::middle(*find(kHammer.buttonName));
    const auto look = [] { return find(kHammer.buttonName)->color(); };
    const auto usual = look();
    // The finger stays down while a swap locks the buttons, and lifts during the lock. The pressed
    // colour must not remain.
    kit().down(place, 1);
    ASSERT_NE(look(), usual);
    ASSERT_TRUE(level::makeGoodSwap(*this));
    run(0.5);
    kit().up(place, 1);
    rest();
    EXPECT_EQ(look(), usual);
}

TEST_F(Hud, ADemonstrationLetsOnlyItsBoosterAndThenItsCellsBeTouched) {
    enter("04_thin_ice", "Goods_4=1+Goods_5=1+Goods_6=1+Goods_7=1");
    level::prolong();
    // Each booster is taught and used in turn on the same board, so a lesson that left something
    // locked would disturb the next one.
    for (const Booster& booster : kBoosters) {
        SCOPED_TRACE(booster.buttonName);
        NewGuideLayer* lesson = NewGuideLayer::create(booster.guideType);
        uiGameLayer->add(lesson, 999, "newGuideLayer");
        lesson->showGuideUseItemInGame(uiGameLayer->getFixedPropWorldPos(booster.id));
        run(1);
        // Nothing on the board may be moved before the booster has been tapped.
        EXPECT_FALSE(level::makeGoodSwap(*this));
        tap(booster.buttonName);
        if (booster.kind != UseItem_Shuffle) {
            const bool swaps = booster.kind == UseItem_ForceSwap;
            // First a cell that the lesson doesn't show: the booster must stay in stock. The right
            // cells follow and spend it.
            swaps ? level::swipe(*this, {2, 4}, {3, 4}) : level::tapCell(*this, {5, 5});
            rest();
            EXPECT_EQ(stock(booster), 1);
            swaps ? level::swipe(*this, {2, 4}, {2, 5}) : level::tapCell(*this, {4, 4});
        }
        rest();
        EXPECT_EQ(stock(booster), 0);
        // The lesson is over, and the board must take an ordinary turn again.
        EXPECT_EQ(Play_GuideType, -1);
        EXPECT_TRUE(level::playTurn(*this));
    }
}

TEST_F(Hud, AnotherLevelSlidesInAndIsPlayed) {
    enter("05_heart");
    CSceneGame::getInstance()->playInstantGame(31, 0.2f);
    run(0.8);
    // The board is on its way in from the left, and must end exactly at its place for taps to meet
    // the right cells.
    EXPECT_LT(find("boardLayer")->position().x, 0);
    run(4);
    EXPECT_EQ(find("boardLayer")->position(), Vec2{});
    EXPECT_EQ(Play_LevelID, 31);
    EXPECT_TRUE(level::playTurn(*this));
    rest();
    EXPECT_EQ(level::displayFaults(), "");
}

TEST_F(Hud, ABoosterInHandGoesUnpaidWithALevelThatIsGivenUp) {
    enter("01_first_steps", "Goods_5=1");
    tap(kHammer.buttonName, 0.2);
    // The pause button is dead while a booster is in hand, but the back key still leads to the way
    // out.
    back();
    tap("quit_btn", 2);
    ASSERT_TRUE(shows("LoseLayer"));
    EXPECT_FALSE(find("useItemLayer"));
    EXPECT_EQ(stock(kHammer), 1);
}

// A store's payment page puts the game into the background.
TEST_F(Hud, NoPauseComesOverAShop) {
    enter("01_first_steps");
    save().decreaseFixedIdGoods("Gold", save().getPlayerGold(), true);
    // The first shop stays open when the second button is tapped; nothing closes it in between.
    for (const auto& [button, shop] :
         {std::pair{kHammer.buttonName, "LayerBuyProp"}, {"bundle1/buyButton", "ShopLayer"}}) {
        tap(button, 2);
        ASSERT_TRUE(shows(shop));
        goToBackgroundAndBack();
        EXPECT_FALSE(find("PauseLayer")) << shop;
    }
}

TEST_F(Hud, TheLastMovesPointAtTheHammerAndTheStarsComeWithTheScore) {
    enter("05_heart");
    // The order is part of the test: 3 comes after 1, so the moves rise, and the hint must go
    // although 3 is fewer than 5.
    for (const auto& [moves, hinted] : {std::pair{6, false}, {5, true}, {1, true}, {3, false}}) {
        driver().getMatchDataPool()->setRemainStep(moves);
        run(0.1);
        EXPECT_EQ(shows("hintEffect"), hinted) << moves;
    }
    uiGameLayer->updateScore(1);
    EXPECT_FALSE(shows("star1"));
    uiGameLayer->updateScore(1'000'000);
    EXPECT_TRUE(shows("star1") && shows("star2") && shows("star3"));
}

TEST_F(Hud, ATimedLevelRoundsItsSecondsUpAndStandsStillInThePause) {
    enter("18_race");
    // About 59.2 seconds are left when the label is read. Rounded up that is 60, or 01:00; rounded
    // down it would be 00:59.
    driver().getMatchDataPool()->setRemainTime(59.3f);
    run(0.1);
    EXPECT_EQ(textOf("m_TimeLabel"), "01:00");
    goToBackgroundAndBack();
    ASSERT_TRUE(paused());
    // Taken inside the pause and compared after two taps, whose frames must not move the clock.
    // After the pause is closed it must run on.
    const float left = driver().getRemainTime();
    tap("BtnMusic");
    tap("m_spHint");
    EXPECT_FALSE(VoiceControl::shared()->getMusicEnable() || VoiceControl::shared()->getSwapTipsEnable());
    EXPECT_TRUE(VoiceControl::shared()->getEffectEnable());
    EXPECT_TRUE(shows("BtnMusic/labSwitchOff"));
    EXPECT_EQ(driver().getRemainTime(), left);
    back();
    EXPECT_FALSE(find("PauseLayer"));
    EXPECT_LT(driver().getRemainTime(), left);
}

TEST_F(Hud, ATimedLevelStandsStillWhileThePlayerCannotAct) {
    enter("18_race");
    save().decreaseFixedIdGoods("Gold", save().getPlayerGold(), true);
    // Compares the time before and after half a second of frames; any loss of time counts as
    // running.
    const auto clockRuns = [this] {
        const float left = driver().getRemainTime();
        run(0.5);
        return driver().getRemainTime() < left;
    };
    // Each entry has a way to cover the level and a way to uncover it. The last one shows nothing
    // at all and only closes the touches.
    const std::tuple<const char*, std::function<void()>, std::function<void()>> covers[] = {
        {"the booster shop", [&] { tap(kHammer.buttonName); }, [&] { back(); }},
        {"a gift link", [&] { open(PopupLayerEnum_DeepLinkAward); }, [&] { back(); }},
        {"a wait", [] { UiUtils::showWaitingLayer(true); }, [] { UiUtils::hideWaitingLayer(); }},
        {"a show", [] { CSceneGame::getInstance()->closeTouch(); },
         [] { CSceneGame::getInstance()->openTouch(); }},
    };
    for (const auto& [name, cover, uncover] : covers) {
        SCOPED_TRACE(name);
        // Also proves that the cover of the round before has let go; the check after the loop does
        // so for the last one.
        EXPECT_TRUE(clockRuns());
        cover();
        EXPECT_FALSE(clockRuns());
        uncover();
    }
    EXPECT_TRUE(clockRuns());
}

// What arrives by itself, such as a gift link, may come between the last move and the offer to go on.
TEST_F(Hud, ALevelIsNotGivenUpUnseen) {
    enter("05_heart", "Gold=500");
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    // The popup comes first while the last move is still being played, and then once the level is
    // already over.
    for (const bool afterTheLoss : {false, true}) {
        SCOPED_TRACE(afterTheLoss);
        driver().getMatchDataPool()->setRemainStep(1);
        ASSERT_TRUE(level::makeGoodSwap(*this));
        if (afterTheLoss) {
            ASSERT_TRUE(runUntil(level::isOver));
        }
        PopupLayerManager::getInstance()->show(PopupLayerEnum_DeepLinkAward, scene(), 99999);
        // Long enough for the offer to have come and gone unseen under the popup. It must appear
        // only after the popup is closed.
        run(8);
        back();
        EXPECT_FALSE(find("PopupDeepLinkAward"));
        ASSERT_TRUE(runUntil([] { return shows("PopupLayerSelectContinue"); }));
        run(1);
        tap("btnPlayOn", 3);
        // The level has to be back in the player's hands, because the next round makes another
        // last move.
        ASSERT_TRUE(rest());
    }
}

TEST_F(Hud, APauseWorksAtOnceAlsoWhileMovesFlyIn) {
    enter("05_heart");
    uiGameLayer->playIncreaseStepAnimate(5);
    // Only a moment, so the five moves are still in the air when the pause is asked for.
    run(0.1);
    back(0.1);
    ASSERT_TRUE(paused());
    tap("PauseLayer/retry_btn", 0.5);
    EXPECT_FALSE(paused());
}

class HudGift : public Hud {
protected:
    void enterWithBoxes(const char* file) {
        // Changed before the level is entered. The gift is then known: five moves, two hammers and
        // a piece, with a probability of 1 from step 0, so chance plays no part.
        for (auto& rule : server().offer("ads")["rules"].items())
            if (rule["event_id"].number() == 12) {
                rule["reward"] = "Steps=5+Goods_5=2+Goods_2=1:1";
                rule["config"] = standin::Json::parse(R"([{"step": 0, "probability": 1.0}])");
            }
        enter(file, "Goods_5=1");
    }
    void dropBox(const char* file = "05_heart") {
        enterWithBoxes(file);
        ASSERT_TRUE(uiGameLayer->tryMakeLevelinProps(VisibleRect::center()));
        // While one box is on the screen a second is refused.
        EXPECT_FALSE(uiGameLayer->tryMakeLevelinProps(VisibleRect::center()));
        run(2);
    }
};

TEST_F(HudGift, ItsVideoBringsMovesPiecesAndBoostersThatAreSpentFirst) {
    dropBox();
    const int moves = driver().getRemainStep();
    tap("gift_btn", 0);
    ASSERT_TRUE(runUntil([&] { return driver().getRemainStep() == moves + 5; }));
    rest();
    EXPECT_FALSE(uiGameLayer->checkPutinProps(EffectBomb)) << "the bomb has flown in";
    EXPECT_EQ(textOf("btnItemHammer/levelinCount"), "2");
    // The player has one hammer and the gift two. The gift's go first, so the stock reads 1, 1 and
    // then 0.
    for (const int left : {1, 1, 0}) {
        useOn(kHammer, {4, 4});
        EXPECT_EQ(stock(kHammer), left);
    }
}

TEST_F(HudGift, ItsVideoPaysAlsoWhenTheOfferEndsMeanwhile) {
    dropBox();
    const int moves = driver().getRemainStep();
    DesktopJava::setVideos(DesktopJava::Videos::RewardedLate);
    tap("gift_btn", 0);
    // The rule behind the box is dropped while its video runs; the promised moves must come all
    // the same.
    AdsControler::getInstance()->forgetOtherRules({}); // a list comes each minute
    EXPECT_TRUE(runUntil([&] { return driver().getRemainStep() == moves + 5; }, 20));
}

TEST_F(HudGift, ItsPieceComesAlsoWhenTheTapFollowsASwap) {
    dropBox();
    ASSERT_TRUE(level::makeGoodSwap(*this));
    // The state still says that it is the player's turn although pieces are moving, so it alone
    // can't tell whether a piece may be placed.
    ASSERT_EQ(driver().getGameMatchState(), GameState::PlayerTurn) << "the swap is still under way";
    tap("gift_btn", 8);
    int bombs = 0;
    // Looks through all 81 cells and skips empty ones. Exactly one bomb may be there, neither lost
    // in the swap nor placed twice.
    for (int cell = 0; cell < 81; ++cell)
        if (const Pieces* piece = driver().piecesAtColumnRow(cell % 9, cell / 9))
            bombs += piece->getPiecesEffectType() == EffectBomb;
    EXPECT_EQ(bombs, 1);
}

TEST_F(HudGift, NoneDropsIntoALevelThatIsWon) {
    enter("05_heart");
    level::meetTargets(*this);
    EXPECT_FALSE(uiGameLayer->tryMakeLevelinProps(VisibleRect::center()));
}

TEST_F(HudGift, OneThatStillFliesWhenTheLevelIsWonTakesNoTouchesFromTheWayPastTheBonus) {
    enterWithBoxes("05_heart");
    ASSERT_TRUE(level::makeGoodSwap(*this));
    ASSERT_TRUE(uiGameLayer->tryMakeLevelinProps(VisibleRect::center()));
    // The targets are met while the box is still falling, so the win overtakes it.
    driver().getMatchDataPool()->missionCollected = driver().getMissionTarget();
    ASSERT_TRUE(runUntil([] { return shows("skip_btn"); }));
    run(1);
    EXPECT_TRUE(shows("skip_btn"));
    EXPECT_FALSE(shows("gift_btn"));
}

TEST_F(HudGift, ItsMovesAreSecondsOnATimedLevel) {
    dropBox("18_race");
    const float left = driver().getRemainTime();
    tap("gift_btn", 0);
    // Time goes on while the gift is paid, so the check asks for a clear gain of more than ten
    // seconds and not for an exact sum.
    EXPECT_TRUE(runUntil([&] { return driver().getRemainTime() > left + 10; }));
}

TEST_F(HudGift, ItTakesNoTouchesFromTheLowestRowOfTheLargestBoard) {
    dropBox();
    ASSERT_EQ(TotalNumRows, 9);
    const Rect button = find("gift_btn")->box();
    const float lowest = level::pointOf({8, 0}).y;
    // The lower edge of row 0 lies half a row below its centre. With centres at 300 and 400 the
    // edge is 250, and the top of the button may reach 250.5 at most.
    EXPECT_LE(button.origin.y + button.size.height, lowest - (level::pointOf({8, 1}).y - lowest) / 2 + 0.5f);
}

TEST_F(HudGift, AVideoThatIsNotReadyKeepsItAndOneClosedEarlyLosesIt) {
    dropBox();
    const int moves = driver().getRemainStep();
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    run(1);
    tap("gift_btn", 0.5);
    // Without a video the player gets a message, and the box stays for another try.
    EXPECT_TRUE(says(ui::translated("free_processing")));
    DesktopJava::setVideos(DesktopJava::Videos::ClosedEarly);
    run(2);
    // Allows 40 seconds for the video that is closed early. The box is gone afterwards, but no
    // moves have come.
    tap("gift_btn", 40);
    EXPECT_FALSE(shows("gift_btn"));
    EXPECT_EQ(driver().getRemainStep(), moves);
    EXPECT_TRUE(level::makeGoodSwap(*this));
}

// ---- the tutorial

class Tutorial : public Hud {
protected:
    void enterLevel(int number) {
        toLevel(number);
        rest();
    }
    // Read from the settings, so it tells whether the guide of this level counts as done for good.
    static bool seen(int number) { return engine::Settings::getBool(ui::filled("NeverGuide_1_%d", number)); }
};

TEST_F(Tutorial, OnlyTheShownSwapPassesAndTheGuideComesOnce) {
    start();
    enterLevel(1);
    const int moves = driver().getRemainStep();
    // Neither of these swaps is the shown one, and pause and back are closed too; the moves must
    // stay as they were.
    level::swipe(*this, {2, 3}, {3, 3});
    level::swipe(*this, {0, 0}, {1, 0});
    tap("pause_btn");
    back();
    EXPECT_FALSE(paused());
    EXPECT_EQ(driver().getRemainStep(), moves);

    ASSERT_TRUE(level::makeGoodSwap(*this));
    rest();
    // After the swap two texts follow, and a tap anywhere on the board ends each of them.
    for (const char* text : {"guide_targets", "guide_moves"}) {
        EXPECT_TRUE(says(ui::translated(text))) << text;
        level::tapCell(*this, {0, 0});
        run(1.5);
    }
    EXPECT_FALSE(find("NewGuideLayer"));
    tap(kHammer.buttonName);
    EXPECT_EQ(Show_BuyItemType, 0) << "it is locked";
    tap("pause_btn");
    EXPECT_TRUE(paused());
    // The same level again: a guide that is done doesn't return.
    enterLevel(1);
    EXPECT_FALSE(find("NewGuideLayer"));
}

TEST_F(Tutorial, EachSpecialPieceIsMadeAndThenFired) {
    start({.level = 5});
    const std::pair<int, std::vector<PiecesEffectType>> lessons[] = {{2, {EffectHorizontal, EffectVertical}},
                                                                     {3, {EffectBomb}},
                                                                     {4, {EffectColor}},
                                                                     {5, {EffectHorizontal}}};
    for (const auto& [number, effects] : lessons) {
        SCOPED_TRACE(number);
        enterLevel(number);
        // On levels 2 to 4 the first swap makes the special piece. On level 5 it is already there,
        // so the guide begins with the firing.
        if (number != 5) {
            ASSERT_TRUE(level::makeGoodSwap(*this) && rest());
        }
        ASSERT_EQ(NeophytyGuidePosList.size(), 2u);
        // The first cell of the guide holds the special piece. Its id is kept, because the piece
        // itself is gone after the swap.
        const Pieces* special =
            driver().piecesAtColumnRow(NeophytyGuidePosList[0].column, NeophytyGuidePosList[0].row);
        EXPECT_THAT(effects, testing::Contains(special->getPiecesEffectType()));
        const ObjectId id = special->getObjUUID();
        ASSERT_TRUE(level::makeGoodSwap(*this) && rest());
        EXPECT_FALSE(driver().getPiecesWithID(id));
        EXPECT_TRUE(seen(number));
        EXPECT_TRUE(level::playToEnd(*this));
    }
}

TEST_F(Tutorial, AGuideEndsUnseenWithItsLevelAndForGoodWhenSkipped) {
    start({.level = 2});
    enterLevel(2);
    // Leaving the level ends the guide but doesn't mark it as done, and the cells it allowed are
    // freed, or they would restrict the next board.
    toEmptyScene();
    EXPECT_FALSE(guides().isExistNoviceGuide() || seen(2));
    EXPECT_TRUE(NeophytyGuidePosList.empty());

    enterLevel(2);
    tap("m_btnSkip");
    EXPECT_TRUE(seen(2) && NeophytyGuidePosList.empty() && uiGameLayer->isPauseButtonEnable());
    EXPECT_FALSE(find("NewGuideLayer"));
}

TEST_F(Tutorial, ABoosterThatStillWaitsWhenItsGuideIsSkippedIsShownAndCanBePutBack) {
    start({.level = 7});
    enterLevel(7);
    const int own = stock(kHammer);
    tap(kHammer.buttonName, 1.5);
    // The tap is accepted, but the booster's own layer stays hidden under the guide until the
    // guide is skipped. A second tap then puts the booster back.
    EXPECT_FALSE(shows("useItemLayer"));
    tap("m_btnSkip");
    EXPECT_TRUE(shows("useItemLayer"));
    tap(kHammer.buttonName);
    EXPECT_TRUE(level::makeGoodSwap(*this));
    EXPECT_EQ(stock(kHammer), own);
}

TEST_F(Tutorial, ABoosterStepOnALevelWithAStarEndsTheGuideAndFreesThePause) {
    start({.level = 30});
    // A made-up guide for level 8: a text that any touch ends, then a step for the hammer. Here
    // the second step must close the guide by itself, because a guide that waited on would keep
    // the pause locked.
    NoviceGuideNode text, booster;
    text.start = booster.start = StartGuide_AtOnce;
    text.complete = CompleteGuide_TouchAnywhere;
    booster.boosters = {kHammer.id};
    guides().getOrCreateNoviceGuideInfo(NoviceGuide_Level, 8).steps = {text, booster};
    enterLevel(8);
    EXPECT_FALSE(uiGameLayer->isPauseButtonEnable());
    level::tapCell(*this, {4, 4});
    run(1);
    EXPECT_TRUE(seen(8) && uiGameLayer->isPauseButtonEnable());
}

TEST_F(Tutorial, ThePopupBeforeALevelHandsOutItsBoostersOnceAndWaitsForAChoice) {
    start({.level = 9});
    const int own = save().getFixedTypePropCount(GoodsType_Color);
    add(PopupLayerStageInfo::create(9, StageType_Normal), 2);
    // The guide blocks the close button. The back key ends the guide, but without a choice the
    // lesson doesn't count as done and comes again.
    tap("close_btn");
    ASSERT_TRUE(shows("NewGuideLayer"));
    back();
    EXPECT_FALSE(guides().isExistNoviceGuide());

    add(PopupLayerStageInfo::create(9, StageType_Normal), 2);
    // Only one more than at the start, although the popup has now been opened twice.
    EXPECT_EQ(save().getFixedTypePropCount(GoodsType_Color), own + 1);
    tap("ItemStartBtn1");
    EXPECT_TRUE(shows("ItemStartBtn1/selectedSprite"));
    EXPECT_FALSE(find("NewGuideLayer"));
    // The 2 in the key stands for the popup's guides, where the guides on the board have a 1.
    EXPECT_TRUE(engine::Settings::getBool("NeverGuide_2_9"));
}

class GroupTutorial : public Tutorial {
protected:
    virtual std::string group() const { return "B"; }
    void launch() override {
        // Set before the game is launched, so that the first question for the group already gets
        // this answer. The answer is the same for every key.
        engine::JavaTable::set(APP_PACKAGE "GameAnalyticsAndroid", "getRemoteConfigsValueAsString",
                               "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;",
                               [answer = group()](const auto&) { return answer; });
        Tutorial::launch();
    }
};

TEST_F(GroupTutorial, GroupBMeetsTheBoostersBeforeALevelOneByOne) {
    start();
    for (const int type : {GoodsType_Color, GoodsType_AddStep, GoodsType_BoomLine}) {
        SCOPED_TRACE(type);
        const int number = GameConfigManager::getInstance()->getPropUnlockLevel(type);
        const std::string button = ui::filled("ItemStartBtn%d", type);
        // Marks the guide of the level before as done, so that it can't stand in the way of the
        // win.
        engine::Settings::setBool(ui::filled("NeverGuide_1_%d", number - 1), true);
        toLevel(number - 1); // whose win brings the first of them
        level::win(*this);
        toEmptyScene();
        add(PopupLayerStageInfo::create(number, StageType_Normal), 2);
        ASSERT_TRUE(shows("NewGuideLayer"));
        tap(button);
        EXPECT_TRUE(shows(button + "/selectedSprite"));
        EXPECT_TRUE(engine::Settings::getBool(ui::filled("NeverGuide_2_%d", number)));
    }
}

class BoosterLesson : public GroupTutorial, public testing::WithParamInterface<std::tuple<std::string, int>> {
protected:
    std::string group() const override { return std::get<0>(GetParam()); }
};

// The guide stands on the level that unlocks the booster, pays for the try, and points at cells that take it.
TEST_P(BoosterLesson, LeadsThroughAFreeUse) {
    const auto [group, index] = GetParam();
    const Booster& booster = kBoosters[index];
    start();
    // Makes sure that the group from the parameter has reached the save; the levels that unlock
    // boosters are looked up after this.
    ASSERT_EQ(save().checkLevelTestAorB(), group);
    const int number = GameConfigManager::getInstance()->getPropUnlockLevel(booster.id);
    const int own = stock(booster);
    enterLevel(number);
    // A first step without boosters is a text about the board, which a tap has to end before the
    // booster's turn comes.
    if (guides().getNoviceGuideInfo(NoviceGuide_Level, number)->steps.front().boosters.empty()) {
        level::tapCell(*this, {0, 0}); // the board's own lesson comes first
        run(1.5);
    }
    EXPECT_EQ(stock(booster), own + 1);
    tap(booster.buttonName, 1.5);
    if (booster.kind == UseItem_ForceSwap) {
        const auto colourAt = [](int column) {
            return driver().piecesAtColumnRow(column, 4)->getPiecesType();
        };
        // Swaps with an unlike neighbour, as alike pieces would leave the booster unspent. If
        // column 3 matches the middle, column 5 can't, because three in a row would already have
        // been cleared.
        level::swipe(*this, {4, 4}, {colourAt(4) == colourAt(3) ? 5 : 3, 4});
    } else if (booster.kind != UseItem_Shuffle) {
        level::tapCell(*this, {4, 4});
    }
    rest();
    // The guide's gift has paid for the try, so the player's own stock is untouched.
    EXPECT_EQ(stock(booster), own);
    EXPECT_TRUE(seen(number));
    EXPECT_TRUE(level::makeGoodSwap(*this));
}

// Two groups with four boosters each give eight runs. The end of the range is excluded, so the
// index goes from 0 to 3 and kBoosters needs at least four entries.
INSTANTIATE_TEST_SUITE_P(Groups, BoosterLesson,
                         testing::Combine(testing::Values("A", "B"), testing::Range(0, 4)));

} // namespace
