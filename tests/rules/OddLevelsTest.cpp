/*
 * Feeds the level player extreme or contradictory levels. Each level is put together as a
 * LevelText; a bad one must fail in player.start with a telling error, the others are loaded by
 * start() and then played through the director or the player. The whole suite runs once for each
 * value of Cof_DropModel, which the constructor sets before any level is loaded. BoardCheck is
 * asked in the end whether the board still keeps its rules.
 */
#include "level_kit.h"

#include "board/match/BoardCheck.h"

#include <climits>

namespace {

// Levels that no designer means, with both refills: they are refused with a reason, or they can be played.
class OddLevels : public LevelTest, public testing::WithParamInterface<int> {
protected:
    OddLevels() { Cof_DropModel = GetParam(); }

    static std::string record(MyElement element, int level) {
        return std::to_string(element) + "," + std::to_string(level);
    }
};

TEST_P(OddLevels, WhatWouldNeverRestOrNeverLoadIsRefused) {
    // Links neighbouring rows of column 0 by portals, from the pair 1 and 0 up to 24 and 23, 24 in
    // all. The list is left open here and closed where it is used.
    std::string branches = "[[0,1,0,0]";
    for (int row = 2; row <= 24; ++row)
        branches += ",[0," + std::to_string(row) + ",0," + std::to_string(row - 1) + "]";
    const std::pair<LevelText, const char*> cases[] = {
        {LevelText().with("transmit", "[[4,3,4,8]]"), "circle"},
        {LevelText().with("transmit", "[[4,0,5,8],[5,2,4,6]]"), "circle"},
        {LevelText(3, 30).with("transmit", branches + "]"), "branch"},
        {LevelText(99, 99), "size"},
        {LevelText().with("missionLimit", "[0,2147483647,1,2,3]"), "limit"},
    };
    for (const auto& [level, reason] : cases) {
        EXPECT_FALSE(player.start(level.text(), 1));
        // Only one word of the error is looked for, so its wording may change as long as that word
        // stays.
        EXPECT_NE(player.getError().find(reason), std::string::npos)
            << player.getError() << " for " << reason;
    }
}

TEST_P(OddLevels, HugeNumbersAndFewColoursCanBePlayed) {
    // The largest 32-bit int. Two of them in one list overflow an int as soon as they are added
    // up.
    const std::string huge = "2147483647", twice = huge + "," + huge;
    const std::string bear = record(EleBearBottomIce, 1000000), gift = record(EleVine, 1) + "," + huge;
    const LevelText levels[] = {
        drawn().with("eggNum", huge).obstacle(3, 0, record(EleEgg, 1)),
        drawn().with("multiCBRandomEle", "[[[" + bear + ",1]]]").element(2, 4, record(EleRandomBear, 1)),
        drawn().with("colorProbability", "[[0," + twice + ",1,1]]"),
        drawn().with("walMinCount", "3").with("walPro_1", huge).with("walPro_2", huge),
        drawn().with("eVersion", "2").with("walnutMinNum_1", huge).with("walnutMinNum_2", huge),
        drawn().with("giftRandomEle", "[" + gift + "," + gift + "]").piece(0, 0, PiecesRed, EffectGift),
        drawn().with("mission", "[7," + huge + ",8," + huge + ",1,20]").with("collectExpect", "[1]"),
        drawn().with("colorEnable", "[1,0,0,0,0,0,0]"),
        drawn().with("colorProbability", "[[0,900,900,1]]"),
    };
    for (const LevelText& level : levels) {
        SCOPED_TRACE(level.text());
        start(level);
        // One point below the limit, so the match has to stop the score at INT_MAX instead of
        // letting it wrap to a negative number.
        pool().setCurrentScore(INT_MAX - 1);
        matchReds();
        EXPECT_EQ(player.getError(), "");
        EXPECT_EQ(pool().getCurrentScore(), INT_MAX);
    }
}

TEST_P(OddLevels, VainSwapsKeepNoTimedLevelOpen) {
    start(drawn().with("missionLimit", "[1,0,1000,2000,3000]"));
    // The bound of 300 frames makes a level that stays open fail instead of hanging the test.
    for (int frame = 0; frame < 300 && !player.isOver(); ++frame) {
        const int column = frame % 2 ? 0 : 4; // one swap is always on its way
        // Up to frame 10 only column 0 is swapped, on the odd frames. Column 4 joins at frame 12
        // on the even ones, so the two swaps overlap and the board gets no quiet moment.
        if (frame > 10 || column == 0) director().trySwapPieces(column, 0, column, 1);
        director().matchGameLoop(LevelPlayer::FrameTime);
    }
    EXPECT_TRUE(player.isOver());
}

TEST_P(OddLevels, WhatRidesOnAPieceDoesNotFallOntoACover) {
    for (const MyElement rider : {EleFly, EleIceBox}) {
        // The empty cell under the vine is right below the rider. If the piece fell into it, the
        // rider would come to lie in one cell with the vine; both must stay where they are.
        start(drawn()
                  .obstacle(4, 1, record(EleEmptyStart, 1))
                  .element(4, 1, record(EleVine, 1))
                  .element(4, 2, record(rider, 1)));
        EXPECT_EQ(levelAt(4, 1, EleVine), 1);
        EXPECT_EQ(levelAt(4, 2, rider), 1);
        EXPECT_EQ(BoardCheck(pool()).findFaults(), "");
    }
}

// Specials are struck after they have left the window.
TEST_P(OddLevels, APieceOutsideTheWindowComesToRestToo) {
    LevelText level(9, 18);
    level.with("focus", "[4,4,4,13]").with("transmit", "[[2,0,6,12],[4,0,3,11],[6,0,1,12]]");
    level.with("colorEnable", "[1,1,1,1,0,0,0]").with("mission", "[1,100]");
    for (int column = 0; column < 9; ++column) {
        level.element(column, 8, record(ElePiecesCreate, 1));
        // The four rows above row 8 start empty in all nine columns, so the board has gaps to fill
        // from the first frame.
        for (int row = 9; row <= 12; ++row)
            level.element(column, row, record(EleEmptyStart, 1));
    }
    for (const uint64_t seed : {1, 4}) {
        start(level, seed);
        // Playing to the end is itself the check: a piece that never came to rest would keep the
        // level from finishing.
        EXPECT_TRUE(player.playToEnd()) << player.getError();
        EXPECT_EQ(BoardCheck(pool()).findFaults(), "");
    }
}

INSTANTIATE_TEST_SUITE_P(Refill, OddLevels, testing::Values(1, 2));

} // namespace
