/*
 * Plays levels on the running game screen and compares what is displayed with the state of the
 * board. The helpers in rig::level enter a stage, make moves and wait for the next turn;
 * displayFaults returns a text that is empty when display and board agree. Most comparisons go
 * through faultsAtRest, which first lets the running shows end. One suite plays every stage file
 * of the pack, while the others set up single situations, some by posting the board's messages by
 * hand.
 */
#include "apps/folders.h"
#include "base/files.h"
#include "board/model/MatchDataPool.h"
#include "boardview/BoardShow.h"
#include "engine/renderer.h"
#include "gamedata/AppRecords.h"
#include "level/GameDirector.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

namespace level = rig::level;

class Shows : public ScreenTest {
protected:
    void SetUp() override { start({.level = 30}); }

    // Five seconds into the rest, in long frames: nothing there needs short ones.
    std::string faultsAtRest() {
        // The long step is in force only for this run; the usual one has to return, because the
        // moves that follow are played in short frames.
        const float usual = std::exchange(m_frameSeconds, engine::Stage::kLongestStep);
        run(5);
        m_frameSeconds = usual;
        // Once the level is over nothing is compared, and that counts as no fault.
        return level::isOver() ? "" : level::displayFaults();
    }

    // Each move comes while the shows of the one before still run.
    void playInAHurry() {
        GameDirector& driver = *GameDirector::getInstance();
        const std::function<void()> boosters[] = {[&] { driver.useHammerItem(4, 3); },
                                                  [&] { driver.useShuffleItem(); },
                                                  [&] { driver.useCrossMatchItem(2, 4); }};
        level::awaitTurn(*this);
        level::prolong();
        for (const auto& use : boosters) {
            level::playTurn(*this);
            // The booster comes directly after the second move, without waiting for a turn, and
            // only if that move could be made.
            if (level::playTurn(*this)) use();
        }
        level::awaitTurn(*this);
    }

    void playAndCompare(int mostTurns) {
        for (int turn = 0; turn < mostTurns && level::awaitTurn(*this); ++turn) {
            // A failed ASSERT leaves only this function, not the test that called it, so a caller
            // has to ask HasFailure.
            ASSERT_EQ(faultsAtRest(), "") << "before move " << turn + 1;
            // Taken after the rest, so that only reads made by the move itself count. A read here
            // would mean that something is loaded from disk in the middle of play.
            const int64_t reads = engine::Files::counters().reads;
            if (level::playTurn(*this)) {
                EXPECT_EQ(engine::Files::counters().reads, reads) << "in move " << turn + 1;
            }
        }
    }
};

std::vector<std::string> stages() {
    std::vector<std::string> names;
    // The name is cut at the first dot: 01_first_steps.json becomes 01_first_steps, which serves
    // both to enter the stage and to name its test.
    for (const std::string& file : engine::Files::list(inProject("resources/stages")))
        if (file.ends_with(".json")) names.push_back(file.substr(0, file.find('.')));
    return names;
}

class StageShows : public Shows, public testing::WithParamInterface<std::string> {};

// SHOWS_SEED plays other games than the usual ones.
TEST_P(StageShows, theDisplayEqualsTheBoardAtEveryRest) {
    // Without the variable the seed is 1, so the usual games are the same from run to run; atoi
    // turns a text that is no number into 0.
    const char* seed = std::getenv("SHOWS_SEED");
    level::enterStage(*this, GetParam(), seed ? std::atoi(seed) : 1);
    playInAHurry();
    ASSERT_EQ(faultsAtRest(), "") << "after moves and boosters without a pause";

    // The second half starts the stage afresh, since the hurried moves and boosters have already
    // changed the board.
    boardview::scene().replayGame();
    playAndCompare(100);
    // Without a failure, the level has to reach its end within the 100 moves.
    EXPECT_TRUE(HasFailure() || level::isOver());
}

// GoogleTest accepts only letters, digits and underscores in these names, so a stage file with a
// hyphen in its name would not do.
INSTANTIATE_TEST_SUITE_P(Pack, StageShows, testing::ValuesIn(stages()),
                         [](const auto& stage) { return stage.param; });

TEST_F(Shows, noCombinationLeavesAnythingBehind) {
    level::enterStage(*this, "01_first_steps");
    const MatchDataPool& board = *GameDirector::getInstance()->getMatchDataPool();
    level::prolong();
    const PiecesEffectType effects[] = {EffectFish, EffectVertical, EffectBomb, EffectColor};
    for (const PiecesEffectType first : effects)
        for (const PiecesEffectType second : effects) {
            // A pair and its mirror image count as one, so 10 of the 16 pairs are played, those of
            // equal effects included.
            if (second > first) continue;
            const int moves = board.getRemainStep();
            level::swapSpecials(*this, first, second);
            ASSERT_TRUE(level::awaitTurn(*this));
            ASSERT_EQ(board.getRemainStep(), moves - 1);
            ASSERT_EQ(faultsAtRest(), "") << "effects " << first << " and " << second;
        }
}

// What no level of the pack has: obstacles of many levels, and a belt with a jump that carries riders.
TEST_F(Shows, thickObstaclesAndRidersOnABeltStayTrue) {
    // The tables have to fit column and row: 6 rows each, with 14 numbers per row in color, two
    // for each of the 7 columns, and 7 lists per row in element.
    level::enterDocument(
        *this, R"({"eVersion": 4, "column": 7, "row": 6, "colorEnable": [1,1,1,1,0,0,0], "mission": [1, 999],
        "missionLimit": [0, 30, 1000, 2000, 3000],
        "color": [
            [0,0,0,0,0,0,0,0,0,0,0,0,0,0],
            [0,0,0,0,0,0,0,0,0,0,0,0,0,0],
            [0,0,10,2,0,0,0,0,0,0,10,2,0,0],
            [0,0,0,0,0,0,10,2,0,0,0,0,0,0],
            [0,0,0,0,0,0,11,3,0,0,0,0,0,0],
            [0,0,0,0,0,0,0,0,0,0,0,0,0,0]],
        "element": [
            [[],[],[],[],[],[],[]],
            [[30,2,1,1],[30,2,2,1,24,2],[30,2,3,1],[30,2,4,1,35,2,1],[30,2,5,1],[30,2,6,1,53,2],[30,2,0,1,53,1]],
            [[],[],[],[42,4],[],[],[]],
            [[],[43,5],[],[],[],[36,6],[]],
            [[],[],[],[],[],[],[]],
            [[1,1],[1,1],[1,1],[1,1],[1,1],[1,1],[1,1]]]})");
    playAndCompare(12);
}

TEST_F(Shows, aPieceIsSeenFalling) {
    constexpr float kNear = 40;
    level::enterStage(*this, "01_first_steps");
    ASSERT_TRUE(level::awaitTurn(*this));
    level::makeGoodSwap(*this);
    int falling = 0;
    for (int frame = 0; frame < 150; ++frame) {
        run(1.0 / 60);
        // Walks the 9 by 9 cells by one index: cell 13 is column 4, row 1.
        for (int cell = 0; cell < 81; ++cell) {
            const Pieces* piece = GameDirector::getInstance()->piecesAtColumnRow(cell % 9, cell / 9);
            const engine::Node* sprite = piece ? boardview::nodeOf(piece) : nullptr;
            if (!sprite || piece->getDropState() == DropStateNone) continue;
            ++falling;
            ASSERT_LT((sprite->position() - engine::Vec2(piece->getCurrentPos())).length(), kNear);
        }
    }
    // Without this the test would also pass if no piece had fallen and nothing had been compared.
    EXPECT_GT(falling, 0);
}

TEST_F(Shows, twoColourPiecesOnAFullBoardTakeFewDrawCalls) {
    const auto drawCalls = [this] {
        // The counter is read after a picture has been drawn, so it tells of the present scene.
        kit().picture();
        return kit().app().renderer().counters().drawCalls;
    };
    level::enterStage(*this, "37_grand_feast");
    level::awaitTurn(*this);
    level::prolong();
    run(1);
    EXPECT_THAT(drawCalls(), testing::AllOf(testing::Gt(0), testing::Le(30)));

    level::swapSpecials(*this, EffectColor, EffectColor);
    int most = 0;
    // 30 looks, a tenth of a second apart, cover the three seconds after the swap; the worst of
    // them counts.
    for (int look = 0; look < 30; ++look) {
        run(0.1);
        most = std::max(most, drawCalls());
    }
    EXPECT_LE(most, 80);
}

TEST_F(Shows, theLinePiecesThatAMatchMakesFlyToTheContest) {
    level::enterStage(*this, "01_first_steps");
    level::awaitTurn(*this);
    GameDirector& driver = *GameDirector::getInstance();
    const auto flightsOf = [&](PiecesEffectType made) {
        // Builds the message of a match by hand, with the piece at 4, 4 turned into the given
        // effect. The message keeps a pointer to the local chain, so the chain has to live until
        // the message is handled.
        MatchChain chain;
        chain.setCombineEffectPieces(driver.piecesAtColumnRow(4, 4));
        chain.getCombineEffectPieces()->changePiecesEffect(made);
        MsgPiecesNormalMatch msg;
        msg.chains = {&chain};
        const size_t before = boardview::scene().topLayer()->children().size();
        MsgDispatch::getInstance()->postMsg(msg);
        // Counted right after the post, before any frame runs, so the difference is what the
        // message itself added. The second that follows gives the flight time to end before the
        // next count.
        const size_t flights = boardview::scene().topLayer()->children().size() - before;
        run(1);
        return flights;
    };
    EXPECT_EQ(flightsOf(EffectVertical), 0) << "no contest runs";
    DataCommon.lineCountsInLevel = true;
    EXPECT_EQ(flightsOf(EffectHorizontal), 1);
    EXPECT_EQ(flightsOf(EffectBomb), 0);
    EXPECT_EQ(flightsOf(EffectVertical), 1);
    EXPECT_EQ(level::displayFaults(), "");
}

TEST_F(Shows, aPieceThatFallsWhileItShakesLandsOnItsCell) {
    level::enterStage(*this, "01_first_steps");
    level::awaitTurn(*this);
    run(2);
    GameDirector& driver = *GameDirector::getInstance();
    // Column -1 lies outside the board. The 0.05 seconds after it are short enough for the piece
    // to be still shaking when the drop message arrives.
    driver.trySwapPieces(0, 4, -1, 4); // refused
    run(0.05);
    MsgPiecesDrop landing;
    landing.pieces = {driver.piecesAtColumnRow(0, 4)};
    MsgDispatch::getInstance()->postMsg(landing);
    run(1);
    EXPECT_EQ(level::displayFaults(), "");
}

TEST_F(Shows, brokenFencesLeaveTheScreen) {
    level::enterStage(*this, "11_fences");
    level::prolong();
    MatchDataPool& board = *GameDirector::getInstance()->getMatchDataPool();
    const size_t fences = board.getElementList(EleFence).size();
    level::swapSpecials(*this, EffectColor, EffectColor);
    ASSERT_TRUE(level::awaitTurn(*this));
    // Makes sure that fences did break; otherwise a faultless display would prove nothing about
    // them.
    ASSERT_LT(board.getElementList(EleFence).size(), fences);
    EXPECT_EQ(faultsAtRest(), "");
}

TEST_F(Shows, aReplayInTheMiddleOfAShowStartsClean) {
    level::enterStage(*this, "37_grand_feast");
    level::swapSpecials(*this, EffectBomb, EffectVertical);
    // Half a second leaves the show of the two specials unfinished when the replay begins.
    run(0.5);
    boardview::scene().replayGame();
    playAndCompare(2);
}

} // namespace
