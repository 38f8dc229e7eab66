/*
 * Plays levels through the real scene and checks that the display, the model and the player's
 * stock agree. Most tests enter a small made-up level with a fixed seed, act by taps and swipes or
 * by calls to the scene, and let the board come to rest before they compare. Checks made without
 * that rest look at a moment in the middle of a turn on purpose. The helpers read the board from
 * the director and the display from the scene, and displayFaults is empty when the two match.
 */
#include <algorithm>

#include "base/clock.h"
#include "base/files.h"
#include "board/model/MatchDataPool.h"
#include "boardview/BoardShow.h"
#include "engine/audio.h"
#include "engine/counters.h"
#include "engine/renderer.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Switches.h"
#include "level/GameDirector.h"
#include "platform/StatisticManager.h"
#include "storage/Boosters.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

using namespace rig::level;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

// The moves must equal the 20 in the document's missionLimit, as the tests count down from here.
constexpr int kLevel = 60, kMoves = 20; // a level without a tutorial

// Nine by nine, with a target that isn't met by chance. `bottom` is the lowest row.
std::string document(const std::string& bottom = "[],[],[],[],[],[],[],[],[]") {
    // The given bottom row comes first, then seven empty rows, then the top row with its own
    // entries: 1 + 7 + 1 = 9.
    std::string rows = "[" + bottom + "],";
    for (int row = 1; row < 8; ++row)
        rows += "[[],[],[],[],[],[],[],[],[]],";
    return R"({"eVersion": 4, "colorEnable": [1,1,1,1,1,1,0], "mission": [1, 500],
               "missionLimit": [0, 20, 1000, 2000, 3000], "element": [)" +
           rows + "[[1,1],[1,1],[1,1],[1,1],[1,1],[1,1],[1,1],[1,1],[1,1]]]}";
}

class LevelScene : public ScreenTest {
protected:
    static CSceneGame& level() { return boardview::scene(); }
    static GameDirector& driver() { return *GameDirector::getInstance(); }
    static Pieces* pieceAt(CoordinateInt cell) { return driver().piecesAtColumnRow(cell.column, cell.row); }

    void SetUp() override {
        ScreenTest::SetUp();
        start({.level = kLevel});
    }
    // The default seed gives the same board on each entry, which lets a test compare two runs.
    void enter(const std::string& text = document(), int seed = 1) {
        enterDocument(*this, text, kLevel, seed);
        rest();
    }
    void rest() {
        run(0.1);
        for (int i = 0; i < 2; ++i) { // what is brought in sets the board running once more
            awaitTurn(*this);
            run(1.5);
        }
    }

    // Walks the sprites and looks up their pieces, so it counts only what is also on display. The
    // order is that of the sprite map, hence the unordered comparisons in the tests.
    static std::vector<int> specials() {
        std::vector<int> effects;
        for (const auto& [id, node] : level().spriteMap())
            if (const Pieces* piece = driver().getPiecesWithID(id); piece && !piece->isEffectNone())
                effects.push_back(piece->getPiecesEffectType());
        return effects;
    }
    // One character for each cell, row by row from the lowest: index 10 is column 1 of row 1.
    // Every cell must hold a piece, so call it only when the board is full.
    static std::string colours() {
        std::string text;
        for (int cell = 0; cell < 81; ++cell)
            text += char('0' + pieceAt({cell % 9, cell / 9})->getPiecesType());
        return text;
    }
    static bool heard(const std::string& sound) {
        return std::ranges::any_of(engine::Audio::rehearsed(), [&](const std::string& call) {
            return call.starts_with("effect") && call.find(sound) != std::string::npos;
        });
    }
};

// Which way a line piece points is left open.
const auto kLine = testing::AnyOf(EffectHorizontal, EffectVertical);

TEST_F(LevelScene, SwipesAndTwoTapsSwapAndTheDisplayFollows) {
    enter();
    ASSERT_TRUE(makeGoodSwap(*this));
    rest();
    EXPECT_EQ(driver().getRemainStep(), kMoves - 1);

    const auto [from, to] = *driver().randomSwapOnceAI();
    // Four further in both directions, wrapped at nine: from column 7 to column 2. The distance is
    // 4 or 5 cells, so this can't be a neighbour of the swap's first cell.
    tapCell(*this, {(from.column + 4) % 9, (from.row + 4) % 9});
    tapCell(*this, from); // no neighbour: the selection moves
    EXPECT_EQ(find("selectBox")->position(), pointOf(from));
    EXPECT_TRUE(isPlayersTurn());
    tapCell(*this, to);
    EXPECT_FALSE(shows("selectBox"));
    rest();
    EXPECT_EQ(driver().getRemainStep(), kMoves - 2);
    EXPECT_EQ(displayFaults(), "");

    tapCell(*this, {4, 0});
    tapCell(*this, {4, -1}); // just below the board is no cell of row 0
    EXPECT_FALSE(level().isExistBoxSelected());
}

// Swipes into the middle of cascades, landings and refused swaps.
TEST_F(LevelScene, HastyFingersLeaveEveryPieceOnItsCell) {
    enter(document("[15,3],[15,3],[],[],[16,1],[],[],[15,3],[]"));
    // At most 150 swipes and 15 good swaps follow, 165 moves in all, so the 220 can't run out and
    // end the level early.
    driver().increaseStep(200);
    for (int i = 0; i < 150; ++i) {
        // Spreads the swipes over the board: i = 1 gives column 5 of row 0, and i = 2 gives column
        // 1 of row 1. The direction changes with each swipe, so some of them lead off the board.
        const CoordinateInt cell{i * 5 % 9, i * 7 / 9 % 9};
        if (i % 10 == 0) makeGoodSwap(*this);
        swipe(*this, cell, cell + RoundDirectionList[size_t(i % 4)]);
        // Pauses of 0, 0.05 and 0.1 seconds in turn, so that input meets pieces in different
        // stages of their movement.
        run(i % 3 * 0.05);
    }
    rest();
    // Shows that enough swaps were accepted for the check of the display to mean something.
    EXPECT_GT(driver().getMoveStep(), 5);
    EXPECT_EQ(displayFaults(), "");
}

TEST_F(LevelScene, ATurnLastsNoLongerOnASlowScreen) {
    // Enters the level afresh with the same seed for each frame length, so both measurements time
    // the same turn and only the length of a frame differs.
    const auto secondsOfTurn = [this](double frame) {
        m_frameSeconds = float(frame);
        enter();
        EXPECT_TRUE(makeGoodSwap(*this));
        const double before = engine::Clock::runTime();
        awaitTurn(*this);
        return engine::Clock::runTime() - before;
    };
    const double usual = secondsOfTurn(1.0 / 60);
    EXPECT_NEAR(secondsOfTurn(1.0 / 30), usual, 0.1 * usual);
}

TEST_F(LevelScene, ATutorialLetsOnlyItsOwnSwapThrough) {
    enter();
    const auto [from, to] = *driver().randomSwapOnceAI();
    // Wrapped at eight, not nine, so that the swipe to the right stays on the board: column 7 is
    // the largest result, and its neighbour is 8.
    const CoordinateInt elsewhere{(from.column + 4) % 8, (from.row + 4) % 9};
    // The two cells are listed in the opposite order to the swipe below, so the direction of the
    // swap must not matter.
    NeophytyGuidePosList = {to, from};

    tapCell(*this, elsewhere);
    EXPECT_FALSE(level().isExistBoxSelected());
    swipe(*this, elsewhere, elsewhere + DirectionRight);
    EXPECT_TRUE(isPlayersTurn());
    swipe(*this, from, to);
    EXPECT_FALSE(isPlayersTurn());
}

TEST_F(LevelScene, TouchesStayClosedUntilAllHaveOpenedThem) {
    enter();
    // Opening what is already open must not be saved up. With closings counted, the calls give 0,
    // 1, 2 and 1, so the first swap fails and one more opening frees the board. If the surplus
    // counted, the board would be open one call too soon.
    level().openTouch();
    level().closeTouch();
    level().closeTouch();
    level().openTouch();
    EXPECT_FALSE(makeGoodSwap(*this));
    level().openTouch();
    EXPECT_TRUE(makeGoodSwap(*this));
}

TEST_F(LevelScene, AHammerWaitsForThePlayersTurnAndStrikesOnce) {
    give("Goods_5=3");
    enter();
    const int hammers = save().getFixedIdGoodsCount("Goods_5");
    ASSERT_TRUE(makeGoodSwap(*this));
    // The hammer is chosen while the swap is still under way. The tap in the running board must
    // neither strike nor cost anything.
    level().showUseItemLayer(UseItem_Hammer, {});
    runUntil([] { return driver().getGameMatchState() == GameState::Running; });
    tapCell(*this, {0, 0});
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), hammers);

    rest();
    // A reference that turns false once the piece is gone; a plain pointer couldn't tell.
    const PiecesRef target = pieceAt({2, 2});
    kit().drag(pointOf({6, 6}), pointOf({2, 2})); // where the finger lifts
    // The hammer has been used by now, so this tap must not take a second one.
    tapCell(*this, {7, 7});
    rest();
    EXPECT_FALSE(target);
    EXPECT_EQ(level().getUseItemType(), UseItem_None);
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), hammers - 1);
    // Only the swap took a move; the hammer took none.
    EXPECT_EQ(driver().getRemainStep(), kMoves - 1);
}

TEST_F(LevelScene, AForcedSwapOfTwoAlikeCostsNothing) {
    give("Goods_4=2");
    enter();
    const int swaps = save().getFixedIdGoodsCount("Goods_4");
    for (const bool alike : {true, false}) {
        const std::string board = colours();
        int cell = 0;
        // Finds the first two neighbours in a row that are alike, or unlike in the second round.
        // Column 8 is passed over because the next index lies on the row above: 8 and 9 are no
        // neighbours. Should no pair exist, at() throws instead of reading past the end.
        while (cell % 9 == 8 || (board.at(cell) == board.at(cell + 1)) != alike)
            ++cell;
        level().showUseItemLayer(UseItem_ForceSwap, {});
        run(1);
        swipe(*this, {cell % 9, cell / 9}, {cell % 9 + 1, cell / 9});
        rest();
        EXPECT_EQ(level().getUseItemType(), UseItem_None);
        // Two alike leave the text of the board as it was, and two unlike change it. The alike
        // pair is tried first, so one booster is gone only after the second round.
        EXPECT_EQ(colours() == board, alike);
        EXPECT_EQ(save().getFixedIdGoodsCount("Goods_4"), alike ? swaps : swaps - 1);
    }
    EXPECT_EQ(driver().getRemainStep(), kMoves);
}

TEST_F(LevelScene, TheHintComesAfterSixIdleSecondsAndEndsWithTheNextSwap) {
    enter();
    // The idle time is counted from here: the checks come at 5.8 and 6.2 seconds, on either side
    // of the six.
    level().clearTipSwapAnimate(false);
    run(5.8);
    EXPECT_FALSE(heard("swaptips"));
    run(0.4);
    EXPECT_TRUE(heard("swaptips"));
    // The hint moves pieces off their cells, so a fault that names a cell is expected until the
    // next swap ends it.
    EXPECT_THAT(displayFaults(), HasSubstr("cell"));
    makeGoodSwap(*this);
    rest();
    EXPECT_EQ(displayFaults(), "");

    // While a guide is on, even seven idle seconds bring no hint.
    level().setNoviceGuiding(true);
    run(7);
    EXPECT_FALSE(heard("swaptips"));
}

TEST_F(LevelScene, BoostersAndGiftsComeInOnceAtTheFirstTurn) {
    give("Goods_1=1+Goods_2=1+Goods_3=1");
    const int stock = save().getFixedIdGoodsCount("Goods_3");
    // The boosters are only chosen here; they are paid and placed when the board first comes to
    // rest in enter.
    for (const int type : {1, 2, 3})
        playedLevel.selectItemTakeInGame(type, 1);
    save().setGiftAddAward("Goods_2=2+Goods_9=1+Gold=7");
    enter();
    EXPECT_EQ(driver().getRemainStep(), kMoves + 5 + 2);
    EXPECT_THAT(specials(), UnorderedElementsAre(EffectColor, EffectBomb, EffectBomb, kLine));
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_3"), stock - 1);
    EXPECT_EQ(displayFaults(), "");

    // A replay must not hand the boosters and gifts out again: the level started with 20 + 5 + 2 =
    // 27 moves and now has 20, without special pieces.
    level().replayGame();
    rest();
    EXPECT_EQ(driver().getRemainStep(), kMoves);
    EXPECT_THAT(specials(), testing::IsEmpty());
}

TEST_F(LevelScene, ABoosterThatCannotBePaidDoesNotCome) {
    give("Goods_1=1");
    settle();
    // The document is entered without the usual rest, because that rest would bring the booster in
    // before the save is locked.
    enterDocument(*this, document(), kLevel);
    const int stock = save().getFixedIdGoodsCount("Goods_1");
    playedLevel.selectItemTakeInGame(GoodsType_Color, 1);
    // SQLite now refuses every write on this connection, so the booster can't be taken from the
    // stock. The lock is lifted before the checks, as later writes need the save.
    save().execSQL("PRAGMA query_only = ON");
    rest();
    save().execSQL("PRAGMA query_only = OFF");
    EXPECT_THAT(specials(), testing::IsEmpty());
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_1"), stock);
}

TEST_F(LevelScene, AVideoContinueKeepsTheOfferAndAPaidOneBringsItsPieces) {
    enter();
    // Loses the level, removes the offer and continues directly. The count of offers is set to 2
    // each time, so both kinds start alike. The result is the number of special pieces that the
    // call itself brings, before another frame runs.
    const auto loseAndContinue = [this](RebornType type) {
        lose(*this);
        run(2);
        for (const char* popup : {"PopupLayerSelectContinue", "SelectContinueLayerAd"})
            if (Node* offer = find(popup)) offer->leaveParent();
        Times_RebornNoAd = 2; // "Goods_3=1"
        const size_t before = specials().size();
        level().continueGameWithType(type);
        return specials().size() - before;
    };
    EXPECT_EQ(loseAndContinue(RebornType_Video), 0u);
    EXPECT_EQ(driver().getRemainStep(), 3);
    // The video uses up one of the two offers, while the paid way below leaves both.
    EXPECT_EQ(Times_RebornNoAd, 1);
    run(1);

    EXPECT_EQ(loseAndContinue(RebornType_Gold), 2u);
    EXPECT_EQ(driver().getRemainStep(), 5);
    EXPECT_EQ(Times_RebornNoAd, 2);
    EXPECT_EQ(save().getFixedTypeCountTimes(2), 1);
    // The level stays closed for about a moment and a half: still over after 1.4 seconds, in play
    // again by 1.6.
    run(1.4);
    EXPECT_EQ(level().getGameSceneState(), GameSceneState_GameOver);
    run(0.2);
    EXPECT_EQ(level().getGameSceneState(), GameSceneState_Playing);
}

TEST_F(LevelScene, LeavingWithMoreThanFiveMovesIsAQuitAndElseADefeat) {
    for (const int movesLeft : {6, 5}) {
        enter();
        playTurn(*this);
        driver().getMatchDataPool()->setRemainStep(movesLeft);
        const int score = driver().getCurrentScore();
        level().showFailLayer(true);
        // With 6 moves left the record shows 20 - 6 = 14 used moves and no score. With 5 left it
        // is the reverse: the score is kept and the used moves are 0.
        EXPECT_EQ(statisLevelInfo.useStep, movesLeft == 6 ? kMoves - 6 : 0);
        EXPECT_EQ(statisLevelInfo.score, movesLeft == 6 ? 0 : score);
        EXPECT_FALSE(shows("boardLayer"));
    }
}

TEST_F(LevelScene, ASkipEndsTheBonusInOneFrame) {
    enter();
    ASSERT_TRUE(makeGoodSwap(*this));
    // Meets the target by hand while the swap is still running, so the win is found when that turn
    // ends and the bonus begins.
    driver().getMatchDataPool()->missionCollected = driver().getMissionTarget();
    ASSERT_TRUE(runUntil([] { return driver().getGameMatchState() == GameState::ClearingSteps; }));
    level().skipWhenComplete();
    // One frame only: the rest of the bonus must be settled at once, with no moves left over.
    kit().frame();
    EXPECT_TRUE(isOver());
    EXPECT_EQ(driver().getRemainStep(), 0);

    ASSERT_TRUE(runUntil([] { return shows("WinLayer"); }));
    find("WinLayer")->leaveParent();
    level().replayGame(); // the views hear again
    rest();
    playTurn(*this);
    rest();
    EXPECT_EQ(displayFaults(), "");
}

TEST_F(LevelScene, AReplayInMidCascadeLeavesNothingBehindAndKeepsOnlyAFixedSeed) {
    enter();
    const std::string first = colours();
    int64_t nodes = 0;
    for (int round = 0; round < 3; ++round) {
        makeGoodSwap(*this);
        run(0.7);
        // A touch lock left behind by the interrupted turn. The replay has to drop it, or the swap
        // after the loop would fail.
        level().closeTouch();
        level().replayGame();
        rest();
        EXPECT_EQ(colours(), first);
        EXPECT_EQ(displayFaults(), "");
        // Counted after the first replay, when objects that are made once and kept already exist.
        // The later rounds may add nothing to it.
        if (round == 0) nodes = engine::counters.liveNodes;
    }
    EXPECT_EQ(engine::counters.liveNodes, nodes);
    EXPECT_TRUE(makeGoodSwap(*this));

    // With 0 in place of a fixed seed each replay deals a new board.
    CDataGame::getInstance()->getStageConfig(kLevel, StageType_Normal)->seed = "0";
    level().replayGame();
    EXPECT_NE(colours(), first);
}

TEST_F(LevelScene, ALevelThatCannotBePlayedLeadsToTheMap) {
    // Broken before the level is entered, so the scene meets it while loading and has to give way
    // to the map.
    CDataGame::getInstance()->getStageConfig(kLevel, StageType_Normal)->levelData = "{ broken";
    toLevel(kLevel);
    awaitScene("StageScene");
    EXPECT_EQ(CSceneGame::getInstance(), nullptr);
}

TEST_F(LevelScene, PlaysItselfWithoutReadingAFile) {
    enter();
    // Taken after the level has loaded, so only reads during play count. The game then plays 12
    // moves by itself, from 20 down to 8.
    const int64_t reads = engine::Files::counters().reads;
    Switch_AutoPlay = true;
    EXPECT_TRUE(runUntil([] { return driver().getRemainStep() <= 8; }));
    EXPECT_EQ(engine::Files::counters().reads, reads);
}

TEST_F(LevelScene, AFullBoardTakesFewDrawCalls) {
    enterStage(*this, "37_grand_feast");
    rest();
    if (!kit().picture()) GTEST_SKIP() << "nothing can be drawn here";
    const auto drawCalls = [this] { return kit().app().renderer().counters().drawCalls; };

    EXPECT_LE(drawCalls(), 30);

    // The swap of two colour pieces is the busiest moment. The counters are sampled 25 times over
    // five seconds, each after a drawn picture, and the highest value counts.
    swapSpecials(*this, EffectColor, EffectColor);
    int worst = 0;
    for (int i = 0; i < 25; ++i) {
        run(0.2);
        kit().picture();
        worst = std::max(worst, drawCalls());
    }
    EXPECT_LE(worst, 80);
}

TEST_F(LevelScene, PooledObjectsAreFreeWhileTheyHaveNoParentAndComeBackClean) {
    enter();
    ObjectCachePool& pool = *ObjectCachePool::getInstance();
    // The burst is on display and enlarged. The pool must pass it over now and, once it has lost
    // its parent, hand out the same object with its scale back at 1.
    ui::Emitter* first = boardview::showBurst(ObjectCache_LittleStars, {}, 0).scale(2);
    EXPECT_NE(pool.getParticleObject(ObjectCache_LittleStars), first);
    run(2);
    EXPECT_EQ(pool.getParticleObject(ObjectCache_LittleStars), first);
    EXPECT_FALSE(first->finished());
    EXPECT_EQ(first->scale(), 1);

    const struct {
        int type, effect, level;
        const char* picture;
        bool light;
    } looks[] = {
        {PiecesRed, EffectBomb, 1, "new_qizi_red_boom.png", true},
        {PiecesWalnut, EffectNone, 3, "new_qizi_walnut_3.png", false},
        {PiecesOrange, EffectColor, 1, "new_qizi_clear.png", true},
        {PiecesCollectA, EffectVertical, 1, "new_qizi_collectA.png", true},
        {PiecesYellow, EffectFish, 1, "new_qizi_yellow.png", false},
        {PiecesGreen, EffectHorizontal, 1, "new_qizi_green_transverse.png", true},
    };
    for (const auto& look : looks) {
        PiecesSprite* sprite = pool.getPiecesSpriteObject(look.type, look.effect, look.level);
        sprite->updateDisplay();
        EXPECT_EQ(sprite->frame()->name(), look.picture);
        // A piece with a light has exactly one child for it.
        EXPECT_EQ(sprite->children().size(), look.light ? 1u : 0u);
        EXPECT_EQ(sprite->opacity(), 255);
        // Leaves the sprite invisible on purpose. It has no parent, so the pool may hand it out
        // again in the next round, and it must then be fully opaque.
        sprite->setOpacity(0);
    }
}

} // namespace
