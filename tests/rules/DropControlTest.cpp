/*
 * Drives DropControl frame by frame on small drawn boards and checks how pieces fall, slide round
 * corners, pass through portals and come to rest. startFrom lays out the board, frame makes one
 * step and settle runs on until the dropping is over. Tests compare the grid, the drawn positions
 * and the posted messages. The grid changes as soon as a piece sets off while its drawn position
 * follows, so the two are checked apart.
 */
#include "refill_kit.h"

#include <cmath>

namespace {

// Adds a check on the spacing of falling pieces, which a test can run after each frame through
// afterFrame.
class DropControlTest : public RefillTest<DropControl> {
protected:
    // Pieces that fall in one column keep a cell's height between them.
    void expectNoOverlap() const {
        for (int column = S_StartColumn; column <= S_EndColumn; ++column)
            for (int row = S_StartRow; row < S_EndRow; ++row) {
                // Looks at a cell and the one above it, which is why the loop stops short of the
                // last row. Pairs in which either piece is not falling straight down are left out,
                // as a slide may bring pieces closer.
                const Pieces* lower = pool->getPiecesWithPos(column, row);
                const Pieces* upper = pool->getPiecesWithPos(column, row + 1);
                const bool fall = lower && upper && lower->getDropType() == DropTypeVertical &&
                                  upper->getDropType() == DropTypeVertical;
                if (!fall) continue;
                // The gap may be short of a full cell by one step at top speed.
                EXPECT_GE(upper->getCurrentPos().y - lower->getCurrentPos().y,
                          Cof_TileHeight - Cof_VerticalDropMaxSpeed)
                    << "over " << lower->getCell();
            }
    }
};

// Boards without creators: where everything comes to rest.
TEST_F(DropControlTest, PiecesComeToRestWhereTheBoardLetsThem) {
    struct Case {
        const char* name;
        std::vector<std::string> before;
        std::function<void()> prepare;
        std::vector<std::string> after;
    };
    const auto fence = [&](int column, int row, int side) { addElement(column, row, EleFence, 1, side); };
    constexpr int right = 1, down = 2;
    // Drawings have the top row first, and # stands for a cell without a tile. In the slide case,
    // 2 goes first from the upper right and falls on to the bottom, then 1 takes the cell above
    // it. In the portal case, 5 leaves 0,2, comes out at 1,1 and drops to the bottom; only then
    // does 3 slide into the exit.
    const Case cases[] = {
        {"a column falls as one", {"1", "2", "3", ".", "."}, {}, {".", ".", "1", "2", "3"}},
        {"under a hole the upper right neighbour comes first", {"1#2", "3.4"}, {}, {"1#.", "324"}},
        {"the upper left one comes when there is no other", {"1#.", "3.4"}, {}, {".#.", "314"}},
        {"a slide goes on downwards", {"1#2", "3.4", "5.6"}, {}, {".#.", "314", "526"}},
        {"a fence under a piece holds it", {"1", "."}, [&] { fence(0, 1, down); }, {"1", "."}},
        {"one fence leaves the way round the other corner",
         {"#1", ".2"},
         [&] { fence(0, 0, right); },
         {"#.", "12"}},
        {"two fences close a slide", // beside the target, and beside the source
         {"#1", ".2"},
         [&] {
             fence(0, 0, right);
             fence(0, 1, right);
         },
         {"#1", ".2"}},
        {"a vine holds its piece, and what is under it is filled from the side",
         {"12", ".3"},
         [&] { addElement(0, 1, EleVine); },
         {"1.", "23"}},
        {"nothing falls into a locked cell",
         {"1", "."},
         [&] { pool->increaseStateAtColumnRow(0, 0, StateDropLocked, 1); },
         {"1", "."}},
        {"a piece in a swap stays",
         {"1", "."},
         [&] { pool->getPiecesWithPos(0, 1)->setBeInSwapping(true); },
         {"1", "."}},
        {"a portal feeds its exit before any neighbour does",
         {"5#3", "#.4", "1.2"},
         [&] { addPortal({0, 2}, {1, 1}); },
         {".#.", "#34", "152"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        startFrom(c.before);
        pool->setExistFenceThisRound(true);
        // Runs after startFrom, since fences, vines and locks belong on the new board. Cases that
        // need nothing leave the function empty, and calling an empty one would throw.
        if (c.prepare) c.prepare();
        afterFrame = [&] { expectNoOverlap(); };
        EXPECT_GT(settle(), 0);
        EXPECT_EQ(board(), c.after);
    }
}

TEST_F(DropControlTest, AGapStartsTheWholeColumnAtOnceAndSettlesAfterADelay) {
    startFrom({"1", "2", "3", "."});
    frame();
    EXPECT_EQ(board(), (std::vector<std::string>{".", "1", "2", "3"})); // in the grid at once
    for (int row = 0; row < 3; ++row)
        EXPECT_FALSE(pool->getPiecesWithPos(0, row)->isDropStateNone());

    int stopped = 0;
    int frames = 0;
    while (!control->handleComplete() && ++frames < MaxFrames) {
        frame();
        // Notes the first frame in which the top piece, now at row 2, stands still. Counting
        // starts at 1, so 0 can mean "not yet". The frames from there to completion must make up
        // the delay, give or take two.
        if (!stopped && pool->getPiecesWithPos(0, 2)->isDropStateNone()) stopped = frames;
    }
    EXPECT_NEAR(static_cast<float>(frames - stopped) * FrameTime, Cof_Time_DropOverDelay, 2 * FrameTime);
    EXPECT_EQ(pool->getPiecesWithPos(0, 0)->getCurrentPos(), pool->pointForColumnRow(0, 0));
}

// After five frames the piece belongs to row 1 in the grid but is still on its way. Under the lock
// it must not move for 50 frames, and the drop must not count as complete. Deleting it before the
// lock is lifted shows that the control lets go of a piece that vanished.
TEST_F(DropControlTest, TheGlobalLockFreezesPiecesInTheAir) {
    startFrom({"1", ".", "."});
    for (int i = 0; i < 5; ++i)
        frame();
    Pieces* piece = pool->getPiecesWithPos(0, 1);
    const MatchVec2 position = piece->getCurrentPos();
    pool->increaseGlobalDropLock();
    for (int i = 0; i < 50; ++i)
        frame();
    EXPECT_EQ(piece->getCurrentPos(), position);
    EXPECT_FALSE(control->handleComplete());
    // Whatever was struck meanwhile is gone, not followed.
    pool->deletePieces(piece);
    pool->decreaseGlobalDropLock();
    EXPECT_GT(settle(), 0);
}

TEST_F(DropControlTest, AMatchingPieceStopsInTheAirAndIsNotReported) {
    startFrom({"1", ".", "."});
    frame();
    Pieces* piece = pool->getPiecesWithPos(0, 1);
    piece->setMatchState(MatchStateMatching);
    const MatchVec2 position = piece->getCurrentPos();
    // Cleared so that the count below covers just the one frame after the piece began to match.
    posted.clear();
    frame();
    EXPECT_EQ(piece->getCurrentPos(), position);
    EXPECT_TRUE(piece->isDropStateNone());
    EXPECT_EQ(posted[MsgTypePiecesDrop], 0);
}

// The piece belongs to the exit cell 1,1 at once but is drawn one cell higher, so that it sinks
// into view. Copies of the piece and its ice box sink out of 0,2 meanwhile.
TEST_F(DropControlTest, APortalCarriesAPieceWithItsIceBox) {
    startFrom({"1.", "#.", "#."});
    addPortal({0, 2}, {1, 1});
    addElement(0, 2, EleIceBox, 2);
    Pieces* piece = pool->getPiecesWithPos(0, 2);
    frame();
    EXPECT_EQ(piece->getCell(), (CoordinateInt{1, 1}));
    EXPECT_EQ(piece->getCurrentPos(), pool->pointForColumnRow(1, 2));
    // The casts below rely on the order: the piece first, then the box attached to it.
    ASSERT_EQ(pool->transmitCopies.size(), 2u);
    const auto* copy = static_cast<Pieces*>(pool->transmitCopies[0]);
    const auto* box = static_cast<ItemIceBox*>(pool->transmitCopies[1]);
    EXPECT_EQ(copy->getPiecesType(), PiecesRed);
    EXPECT_EQ(box->getAttachPieces().get(), copy);
    EXPECT_EQ(box->getItemLevel(), 2);

    frame();
    const float sunk = pool->pointForColumnRow(0, 2).y - copy->getCurrentPos().y;
    // Copy and piece must have sunk equally far, or the passage would not look like one movement.
    EXPECT_FLOAT_EQ(sunk, pool->pointForColumnRow(1, 2).y - piece->getCurrentPos().y);
    EXPECT_GT(sunk, 0);

    EXPECT_GT(settle(), 0);
    EXPECT_EQ(board(), (std::vector<std::string>{"..", "#.", "#1"}));
    EXPECT_TRUE(pool->transmitCopies.empty());
    EXPECT_EQ(posted[MsgTypeTransmitCopyOver], 2);
}

// The piece is removed halfway through. The copies at the entrance must go with it and the exit
// must stop counting as busy.
TEST_F(DropControlTest, APieceStruckInAPortalEndsThePassage) {
    startFrom({"1.", "#."});
    addPortal({0, 1}, {1, 0});
    frame();
    clear(1, 0);
    EXPECT_GT(settle(), 0);
    EXPECT_TRUE(pool->transmitCopies.empty());
    EXPECT_FALSE(static_cast<ItemTransmit*>(pool->getElementList(EleTransmitOut)[0])->getIsTransmiting());
}

// From the portal's exit back to its entrance by a slide, past a cell that nothing fills.
TEST_F(DropControlTest, PiecesDoNotCircleForEver) {
    startFrom({"#1", "#2", ".3"});
    addPortal({0, 0}, {1, 2});
    EXPECT_GT(settle(), 0);
    EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
}

TEST_F(DropControlTest, NothingIsToldWhenNobodyListens) {
    startFrom({"1", "."});
    // The limit lets through nothing but the game over message. The piece must fall all the same,
    // so the drop cannot depend on its messages being heard. The dispatcher is shared, which is
    // why the limit is lifted again.
    MsgDispatch::getInstance()->setMsgDispatchLimit({MsgTypeGameOver});
    EXPECT_GT(settle(), 0);
    MsgDispatch::getInstance()->clearMsgDispatchLimit();
    EXPECT_EQ(posted[MsgTypePiecesDrop], 0);
    EXPECT_EQ(board(), (std::vector<std::string>{".", "1"}));
}

} // namespace
