/*
 * Pins down what the board's random stream yields and how many steps each choice takes from it.
 * The count matters as much as the result: all choices share one stream, so a draw more or less
 * would change those that follow.
 */
#include "tests/rules/board_kit.h"

namespace {

TEST_F(BoardTest, theStreamIsTheSameEverywhere) {
    MatchDataPool::setChessBoardSeed(1102448343);
    for (const int expected : {20960, 2480, 8375, 3050})
        EXPECT_EQ(MatchDataPool::Random(), expected);
    MatchDataPool::setChessBoardSeed(5);
    const int low = MatchDataPool::Random();
    // Only the low 32 bits of the seed count, so this one starts the same stream as 5.
    MatchDataPool::setChessBoardSeed((1ull << 32) + 5);
    EXPECT_EQ(MatchDataPool::Random(), low);
    for (int i = 0; i < 50; ++i) {
        // The bounds are given the wrong way round on purpose; the result still lies from 3 to 5.
        const int drawn = MatchDataPool::RandomInt(5, 3);
        EXPECT_TRUE(drawn >= 3 && drawn <= 5);
    }
    // A range of one value costs a step all the same.
    EXPECT_EQ(stepsOf([] { MatchDataPool::RandomInt(4, 4); }), 1);
}

TEST_F(BoardTest, colorsFollowTheWeightsOfTheMove) {
    pool->enabledColors[PiecesGreen] = true;
    const auto draw = [&] { return pool->randomGetPiecesType(true); };
    struct {
        std::vector<std::vector<int>> weights;
        PiecesType kind;
        int steps;
    } cases[] = {
        {{{10, 5, 5}}, PiecesGreen, 1},                  // not yet
        {{{0}}, PiecesGreen, 2},                         // no weights: a draw for nothing
        {{{0, 0, 0, 7}}, PiecesOrange, 1},               //
        {{{0, 0, 0, 0, 0, 0, 0, 3}}, PiecesBalloon, 1},  // the seventh kind is the balloon
        {{{10, 5}, {3, 0, 4}, {0, 9}}, PiecesYellow, 1}, // the first that yields a kind decides
    };
    // The first number of a row is the move from which it applies. At move 3, {10, 5, 5} is passed
    // over, and {3, 0, 4} has its whole weight on the second kind, yellow.
    pool->setMoveStep(3);
    for (const auto& c : cases) {
        pool->colorWeights = c.weights;
        EXPECT_EQ(draw(), c.kind);
        EXPECT_EQ(stepsOf(draw), c.steps);
    }

    // Weights that are all 0 give red half of the time.
    pool->colorWeights = {{0, 0, 0, 0, 0, 0, 0}};
    for (uint64_t seed = 1; seed < 20; ++seed) {
        MatchDataPool::setChessBoardSeed(seed);
        const bool red = MatchDataPool::RandomInt(0, 1) == 0;
        // The same seed again replays the toss just made, so its 0 or 1 foretells the color.
        MatchDataPool::setChessBoardSeed(seed);
        EXPECT_EQ(draw(), red ? PiecesRed : PiecesGreen);
    }
    pool->enabledColors[PiecesGreen] = false;
    EXPECT_EQ(pool->randomGetPiecesType(false), PiecesNone);
    EXPECT_EQ(stepsOf([&] { pool->randomGetPiecesType(false); }), 0);
}

TEST_F(BoardTest, levelsAndCollectablesTakeADrawOnlyForAChoice) {
    // A level with 100 is certain and takes no draw. An empty list gives -1 but still costs one,
    // and a weight of 0 is never picked.
    EXPECT_EQ(pool->randomGetLevelWithConfig({{2, 100}}), 2);
    EXPECT_EQ(pool->randomGetLevelWithConfig({}), -1);
    EXPECT_EQ(pool->randomGetLevelWithConfig({{2, 0}, {3, 8}}), 3);
    EXPECT_EQ(stepsOf([&] { pool->randomGetLevelWithConfig({{2, 100}}); }), 0);
    EXPECT_EQ(stepsOf([&] { pool->randomGetLevelWithConfig({}); }), 1);

    EXPECT_EQ(pool->randomGetMissionCollectType(), MissionNone);
    EXPECT_EQ(stepsOf([&] { pool->randomGetMissionCollectType(); }), 0);
    // Of A, 3 are wanted, 2 are collected and 1 is on the board, so none is due. Red is no
    // collectable, which leaves B, and even this single candidate takes a draw.
    pool->missionTargets = {{MissionRed, 5}, {MissionCollectA, 3}, {MissionCollectB, 2}};
    pool->missionCollected = {{MissionCollectA, 2}};
    pool->collectOnBoard = {{MissionCollectA, 1}};
    EXPECT_EQ(pool->randomGetMissionCollectType(), MissionCollectB);
    EXPECT_EQ(stepsOf([&] { pool->randomGetMissionCollectType(); }), 1);
}

} // namespace
