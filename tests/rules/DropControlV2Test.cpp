/*
 * Checks where falling pieces go and when they start and stop. A test draws a small board as text,
 * adds tiles, fences or portals, and then either lets it settle and compares the whole board, or
 * goes frame by frame and looks at single pieces. The text runs from the top row down while rows
 * count from the bottom, so the last string is row 0. A piece belongs to its next cell as soon as
 * a step begins, and its drawn position follows over later frames.
 */
#include "refill_kit.h"

namespace {

using Rows = std::vector<std::string>;

class DropControlV2Test : public RefillTest<DropControlV2> {
protected:
    static constexpr int up = 1, right = 2, left = 4; // as level documents number directions

    void pointTile(int column, int row, int direction) {
        addElement(column, row, EleTileDirection, 1, direction);
    }
};

TEST_F(DropControlV2Test, PiecesComeToRestWhereTheTilesLeadThem) {
    struct Case {
        const char* name;
        Rows before;
        std::function<void()> prepare;
        Rows after;
    };
    const Case cases[] = {
        {"down a column", {"1", "2", ".", "."}, {}, {".", ".", "1", "2"}},
        {"along a row",
         {"12..."},
         [&] {
             for (int column = 0; column < 5; ++column)
                 pointTile(column, 0, right);
         },
         {"...12"}},
        {"up and round a corner",
         {"..", "1.", "2."},
         [&] {
             // Piece 1 climbs from (0, 1) to (0, 2), crosses to (1, 2) and falls to (1, 0). Piece
             // 2 follows the same way and stops above it at (1, 1).
             pointTile(0, 0, up);
             pointTile(0, 1, up);
             pointTile(0, 2, right);
         },
         {"..", ".2", ".1"}},
        {"under a hole from the only side that has a piece", {"1#.", "3.4"}, {}, {".#.", "314"}},
        {"never from below", {"#.", "1#"}, {}, {"#.", "1#"}},
        {"not against each other",
         {"#1", ".#"},
         [&] {
             // The empty cell leads right, so the piece at (1, 1) may not slide down into it,
             // although its own tile leads left.
             pointTile(0, 0, right);
             pointTile(1, 1, left);
         },
         {"#1", ".#"}},
        {"not to and fro for ever", {"#1", ".#"}, [&] { pointTile(0, 0, right); }, {"#1", ".#"}},
        {"a fence holds", {"1", "."}, [&] { addElement(0, 1, EleFence, 1, 2); }, {"1", "."}},
        {"a portal leads on", {"1#", "#."}, [&] { addPortal({0, 1}, {1, 0}); }, {".#", "#1"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        startFrom(c.before);
        pool->setExistFenceThisRound(true);
        // The elements go in after startFrom has laid out the board. A fence numbers its sides
        // differently from a tile: the 2 given for (0, 1) is the lower edge, which keeps the piece
        // from falling.
        if (c.prepare) c.prepare();
        EXPECT_GT(settle(), 0);
        EXPECT_EQ(board(), c.after);
        EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
    }
}

TEST_F(DropControlV2Test, PiecesStartOneAfterTheOtherAndGoStraightOn) {
    startFrom({"1", "2", ".", ".", "."});
    Pieces* upper = pool->getPiecesWithPos(0, 4);
    Pieces* lower = pool->getPiecesWithPos(0, 3);
    frame();
    EXPECT_TRUE(pool->getExistStateAtColumnRow(0, 3, StateDropLocked)); // left from rest
    EXPECT_TRUE(upper->isDropStateNone());
    while (lower->getRow() == 2) {
        EXPECT_FALSE(lower->getMovedOverJust());
        frame();
    }
    // A step that follows straight on from another leaves no lock behind, and the speed has grown
    // past its starting value instead of beginning again.
    EXPECT_FALSE(pool->getExistStateAtColumnRow(0, 2, StateDropLocked)); // left on the way
    EXPECT_GT(lower->getMoveSpeed(), Cof_VerticalDropSpeedStart);
    EXPECT_FALSE(upper->isDropStateNone());

    while (!lower->isDropStateNone())
        frame();
    EXPECT_TRUE(lower->getMovedOverJust());
    EXPECT_EQ(lower->getLastMoveDirection(), DirectionDown);
    frame();
    EXPECT_FALSE(lower->getMovedOverJust());
}

TEST_F(DropControlV2Test, UnderTheGlobalLockStepsEndAndNoneBegins) {
    startFrom({"1", ".", "."});
    frame();
    pool->increaseGlobalDropLock();
    // Far more frames than one step needs: the piece ends its step from row 2 to row 1, and a stop
    // there shows that no second step began.
    for (int i = 0; i < 100; ++i)
        frame();
    EXPECT_EQ(board(), (Rows{".", "1", "."}));
    EXPECT_TRUE(pool->getPiecesWithPos(0, 1)->isDropStateNone());
    EXPECT_FALSE(control->handleComplete());
    pool->decreaseGlobalDropLock();
    EXPECT_GT(settle(), 0);
    EXPECT_EQ(board(), (Rows{".", ".", "1"}));
}

TEST_F(DropControlV2Test, AFencedSourceLeavesTheCellToTheNext) {
    for (uint64_t seed = 1; seed <= 8; ++seed) { // whichever of the two is drawn first
        // (1, 0) can be fed from (1, 1) above it or from (0, 0), whose tile leads right. The fence
        // on the lower edge of (1, 1) rules out the first, so piece 2 has to move in with each
        // seed.
        startFrom({"#1#", "2.#"});
        pointTile(0, 0, right);
        addElement(1, 1, EleFence, 1, 2);
        pool->setExistFenceThisRound(true);
        MatchDataPool::setChessBoardSeed(seed);
        EXPECT_GT(settle(), 0);
        EXPECT_EQ(board(), (Rows{"#1#", ".2#"}));
    }
}

TEST_F(DropControlV2Test, AStruckPieceStopsAndThoseBehindItPause) {
    startFrom({"1.2", "..."});
    frame(); // both are on their way, the left one first
    frame();
    Pieces* struck = pool->getPiecesWithPos(0, 0);
    Pieces* next = pool->getPiecesWithPos(2, 0);
    const MatchVec2 position = next->getCurrentPos();
    struck->setMatchState(MatchStateMatching);
    frame();
    EXPECT_EQ(struck->getCurrentPos(), pool->pointForColumnRow(0, 0));
    EXPECT_EQ(next->getCurrentPos(), position);
    pool->deletePieces(struck);
    frame();
    EXPECT_LT(next->getCurrentPos().y, position.y);
}

TEST_F(DropControlV2Test, APortalShowsACopyUntilThePieceIsThrough) {
    startFrom({"1.", "#.", "#."});
    addPortal({0, 2}, {1, 1});
    addElement(0, 2, EleFly);
    frame();
    const Pieces* piece = pool->getPiecesWithPos(1, 1);
    ASSERT_TRUE(piece);
    // The piece already belongs to (1, 1) but is drawn one cell above it, while the copy sets out
    // from the entrance. Both must then fall the same distance.
    EXPECT_EQ(piece->getCurrentPos(), pool->pointForColumnRow(1, 2));
    ASSERT_EQ(pool->transmitCopies.size(), 2u); // with the fly
    const BlockBase* copy = pool->transmitCopies[0];
    EXPECT_EQ(copy->getCurrentPos(), pool->pointForColumnRow(0, 2));
    frame();
    EXPECT_FLOAT_EQ(pool->pointForColumnRow(0, 2).y - copy->getCurrentPos().y,
                    pool->pointForColumnRow(1, 2).y - piece->getCurrentPos().y);
    EXPECT_GT(settle(), 0);
    EXPECT_EQ(board(), (Rows{"..", "#.", "#1"}));
    EXPECT_TRUE(pool->transmitCopies.empty());
    EXPECT_EQ(posted[MsgTypeTransmitStart], 1);
    EXPECT_EQ(posted[MsgTypeTransmitCopyOver], 2);
}

TEST_F(DropControlV2Test, FixedDropsNameColorsByTheirPlace) {
    start(1, 1);
    addElement(0, 0, ElePiecesCreate, DropColors);
    // Each entry is a number for the colour and an effect. 7 gives PiecesBalloon; 9 leaves the
    // piece with some base colour but keeps the bomb. The cell has to be cleared before the second
    // entry can drop.
    pool->fixedDrop[0] = {{7, EffectNone}, {9, EffectBomb}};
    frame();
    EXPECT_EQ(pool->getPiecesWithPos(0, 0)->getPiecesType(), PiecesBalloon);
    clear(0, 0);
    frame();
    EXPECT_TRUE(pool->getPiecesWithPos(0, 0)->isBaseColorTypePieces()); // 9 names none
    EXPECT_EQ(pool->getPiecesWithPos(0, 0)->getPiecesEffectType(), EffectBomb);
}

} // namespace
