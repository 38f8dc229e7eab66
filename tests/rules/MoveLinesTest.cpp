/*
 * Checks how the pool turns tile directions, holes, portals and road ends into the lines along
 * which pieces move. Each test shapes a small board, calls initGameStart to work out the lines,
 * and compares them or asks single cells for their source and target. A line is listed against the
 * movement: the cell where pieces come to rest is first, the one they start from last. After a
 * change to the board the lines are worked out again by another initGameStart.
 */
#include "tests/rules/board_kit.h"

namespace {

using Cells = std::vector<CoordinateInt>;
using Lines = std::vector<Cells>;

class MoveLinesTest : public BoardTest {
protected:
    void turn(int column, int row, DirectionTypeEnum direction) {
        addElement(column, row, EleTileDirection, 0, direction);
    }
    Cells sourcesOf(int column, int row) const {
        Cells sources;
        pool->findSourceColumnRow(column, row, sources);
        return sources;
    }
    CoordinateInt targetOf(int column, int row) const {
        // NoCell is also the answer expected where a piece goes no further, as on a road end.
        CoordinateInt target = NoCell;
        pool->findTargetColumnRow(column, row, target.column, target.row);
        return target;
    }
};

TEST_F(MoveLinesTest, aHoleSplitsAColumn) {
    makeBoard(1, 5);
    pool->initGameStart();
    EXPECT_EQ(pool->totalMoveLines, (Lines{{{0, 0}, {0, 1}, {0, 2}, {0, 3}, {0, 4}}}));
    EXPECT_TRUE(pool->isEndPosInMoveLine(0, 0));
    EXPECT_TRUE(pool->isStartPosInMoveLine(0, 4));

    addElement(0, 2, EleHole);
    pool->initGameStart();
    // The hole in row 2 belongs to no line, and row 3 above it becomes a second place to rest.
    EXPECT_EQ(pool->finalPositions, (Cells{{0, 0}, {0, 3}}));
    EXPECT_EQ(pool->totalMoveLines, (Lines{{{0, 0}, {0, 1}}, {{0, 3}, {0, 4}}}));
}

TEST_F(MoveLinesTest, neighboursThatFaceEachOtherBothStop) {
    makeBoard(2, 1);
    turn(0, 0, DirectionTypeRight);
    turn(1, 0, DirectionTypeLeft);
    pool->initGameStart();
    // Each tile points at the other, which could be read as a circle of two. Both count as ends
    // instead, and no fault is reported.
    EXPECT_EQ(pool->finalPositions, (Cells{{0, 0}, {1, 0}}));
    EXPECT_EQ(sourcesOf(0, 0), Cells{});
    EXPECT_EQ(pool->levelFault, "");
}

TEST_F(MoveLinesTest, aLineGoesOnThroughAPortal) {
    makeBoard(3, 2);
    addPortal({0, 0}, {2, 1});
    pool->initGameStart();
    EXPECT_EQ(sourcesOf(2, 1), (Cells{{0, 0}}));
    EXPECT_EQ(targetOf(0, 0), (CoordinateInt{2, 1}));
    // Pieces leave the foot of column 0 and come out at the top of column 2, so read upstream the
    // line goes from (2, 1) to (0, 0).
    EXPECT_EQ(pool->totalMoveLines, (Lines{{{1, 0}, {1, 1}}, {{2, 0}, {2, 1}, {0, 0}, {0, 1}}}));
    Lines upstream;
    pool->findSourceMoveLine(2, 1, upstream);
    // Begins at the cell asked for, so (2, 0) further down is left out.
    EXPECT_EQ(upstream, (Lines{{{2, 1}, {0, 0}, {0, 1}}}));
}

TEST_F(MoveLinesTest, aRoadEndStopsPiecesOnTheirWay) {
    makeBoard(1, 3);
    addElement(0, 1, EleRoadFinal);
    pool->initGameStart();
    EXPECT_EQ(pool->totalMoveLines, (Lines{{{0, 0}}, {{0, 1}, {0, 2}}}));
    EXPECT_EQ(targetOf(0, 1), NoCell);
    EXPECT_EQ(targetOf(0, 2), (CoordinateInt{0, 1}));
}

TEST_F(MoveLinesTest, everySourceStartsALineOfItsOwn) {
    makeBoard(3, 2);
    turn(0, 0, DirectionTypeRight);
    turn(2, 0, DirectionTypeLeft);
    pool->initGameStart();
    EXPECT_EQ(pool->totalMoveLines,
              (Lines{{{1, 0}, {1, 1}}, {{1, 0}, {0, 0}, {0, 1}}, {{1, 0}, {2, 0}, {2, 1}}}));
    EXPECT_EQ(pool->getTile(1, 0)->getBelongLineIndexList(), (std::vector{0, 1, 2}));
    EXPECT_EQ(pool->getTile(1, 1)->getBelongLineIndexList(), std::vector{0});
}

TEST_F(MoveLinesTest, circlesAreReported) {
    makeBoard(2, 2);
    // With (1, 1) falling as usual, this leads from (0, 1) over (1, 1), (1, 0) and (0, 0) back to
    // (0, 1).
    turn(0, 1, DirectionTypeRight);
    turn(1, 0, DirectionTypeLeft);
    turn(0, 0, DirectionTypeUp);
    pool->initGameStart();
    EXPECT_NE(pool->levelFault, "");

    makeBoard(1, 4);
    // A new board must start without the fault of the last one.
    EXPECT_EQ(pool->levelFault, "");
    addPortal({0, 0}, {0, 3});
    pool->initGameStart();
    EXPECT_NE(pool->levelFault, "");

    makeBoard(3, 2);
    addPortal({0, 0}, {2, 1});
    addPortal({1, 0}, {2, 1});
    pool->initGameStart();
    EXPECT_EQ(pool->levelFault, "") << "two portals may share their exit";
}

} // namespace
