/*
 * Checks how a running game counts down its limit, judges its missions and decides when new pieces
 * fall due. The board tests write settings into the pool, call initGameStart, and then drive the
 * game by hand through consumeStep, decreaseRemainTime or the pool's counters. What the start
 * works out, such as the kind of limit or a target that means all, rests on what was set before
 * it. The last test needs no board and checks the lookups from pieces and missions to other codes.
 */
#include "tests/rules/board_kit.h"

#include "board/config/MissionTypes.h"

namespace {

TEST_F(BoardTest, movesComeBeforeSeconds) {
    pool->setStepLimit(2);
    pool->setTimeLimit(60);
    pool->initGameStart();
    EXPECT_EQ(pool->getMissionLimitType(), MissionLimitSteps);
    pool->consumeStep();
    EXPECT_FALSE(pool->checkLimitOver());
    pool->consumeStep();
    EXPECT_TRUE(pool->checkLimitOver());

    // The 60 seconds were set all along, but moves win while there are some. Only a new start with
    // 0 moves turns to the clock.
    pool->setStepLimit(0);
    pool->initGameStart();
    EXPECT_EQ(pool->getMissionLimitType(), MissionLimitTime);
    pool->decreaseRemainTime(59.7f);
    EXPECT_FALSE(pool->checkLimitOver());
    // 60 - 59.7 leaves 0.3 seconds, so taking 0.5 more would go below zero; the time stops at 0
    // instead.
    pool->decreaseRemainTime(0.5f);
    EXPECT_EQ(pool->getRemainTime(), 0);
    EXPECT_TRUE(pool->checkLimitOver());
}

TEST_F(BoardTest, aLevelWithoutMissionsAsksForAStar) {
    pool->setStepLimit(1);
    pool->setOneStarScore(5000);
    pool->initGameStart();
    pool->setCurrentScore(5000);
    // The score is reached, but a move is left: without missions a level completes only once its
    // limit is used up too.
    EXPECT_FALSE(pool->checkMissionComplete());
    pool->consumeStep();
    EXPECT_TRUE(pool->checkMissionComplete());
    pool->setCurrentScore(4999);
    EXPECT_FALSE(pool->checkMissionComplete());
}

TEST_F(BoardTest, allChocolateIsCountedAtTheStart) {
    pool->missionTargets = {{MissionRed, 2}, {MissionChocolate, MissionCountAll}};
    pool->setNeedRemoveAllChocolate(true);
    BlockBase* const dark = addElement(0, 0, EleChocolate);
    BlockBase* const white = addElement(1, 0, EleWhiteChoc);
    pool->initGameStart();
    // The start replaces MissionCountAll with what lies on the board, and dark and white chocolate
    // count for the same mission.
    EXPECT_EQ(pool->missionTargets[MissionChocolate], 2);
    EXPECT_TRUE(pool->checkMissionPossible());
    pool->removeElementRecord(dark);
    EXPECT_TRUE(pool->checkMissionPossible());
    pool->removeElementRecord(white);
    EXPECT_FALSE(pool->checkMissionPossible());
    pool->missionCollected = {{MissionChocolate, 2}};
    // Two of two are collected, so the empty board no longer matters, while the red mission still
    // keeps the level from being complete.
    EXPECT_TRUE(pool->checkMissionPossible());
    EXPECT_FALSE(pool->checkMissionComplete());
    pool->missionCollected[MissionRed] = 2;
    EXPECT_TRUE(pool->checkMissionComplete());
}

TEST_F(BoardTest, collectablesAndChameleonsFallDueByTheMove) {
    pool->missionTargets = {{MissionCollectA, 3}};
    // Maps the number of a collectable to the move from which it is due.
    pool->collectExpect = {{1, 2}, {2, 5}, {3, 9}};
    pool->setChameleonStep(4);
    pool->setChameleonNum(2);
    pool->setStepLimit(20);
    pool->initGameStart();
    std::vector<int> collectables, chameleons;
    for (int move = 1; move <= 9; ++move) {
        pool->consumeStep();
        collectables.push_back(pool->getNeedCreateCollectNum());
        chameleons.push_back(pool->getNeedCreateChameleonNum());
        if (move == 3) pool->collectOnBoard[MissionCollectA] = 1;
    }
    // Nothing clears the need here, so it stays at 1 from move 2 and grows to 2 at move 5. On move
    // 9 only one is on the board, so the third is not added.
    EXPECT_EQ(collectables, (std::vector{0, 1, 1, 1, 2, 2, 2, 2, 2})) << "the third waits for the second";
    EXPECT_EQ(chameleons, (std::vector{0, 0, 0, 2, 0, 0, 0, 2, 0}));
}

TEST_F(BoardTest, aCollectableThatComesLateHoldsUpTheNextOnesOnlyUntilThen) {
    pool->missionTargets = {{MissionCollectA, 3}};
    pool->collectExpect = {{1, 1}, {2, 2}, {3, 3}};
    pool->setStepLimit(20);
    pool->initGameStart();
    std::vector<int> due;
    for (int move = 1; move <= 7; ++move) {
        pool->consumeStep();
        due.push_back(pool->getNeedCreateCollectNum());
        if (move < 4) continue; // no creator was free until then
        pool->collectOnBoard[MissionCollectA] += pool->getNeedCreateCollectNum();
        // Plays the part of a creator: what was asked for is on the board now, so the request has
        // to be cleared.
        pool->setNeedCreateCollectNum(0);
    }
    // The first is made after move 4, the second after move 5, the third after move 6. With all
    // three there, move 7 asks for none.
    EXPECT_EQ(due, (std::vector{1, 1, 1, 1, 1, 1, 0}));
}

TEST(MissionTypes, ofPiecesAndFish) {
    EXPECT_EQ(missionTypeOfPieces(PiecesClear), MissionNone);
    EXPECT_EQ(missionTypeOfPieces(PiecesCollectB), MissionCollectB);
    EXPECT_EQ(missionTypeOfPieces(PiecesCoin), MissionCoin);
    EXPECT_EQ(missionTypeOfPieces(PiecesNone), MissionNone);
    EXPECT_EQ(statisticTypeOfPieces(PiecesBlue), 4);
    EXPECT_EQ(statisticTypeOfPieces(PiecesCollectA), StatisticNone);
    EXPECT_EQ(statisticTypeOfPieces(PiecesWalnut), StatisticWalnut);
    EXPECT_EQ(fishAimOfMission(MissionCat), EleCatNest);
    EXPECT_EQ(fishAimOfMission(MissionLine), EleNone);
}

} // namespace
