/*
 * Plays small drawn levels through matches and idle turns and checks what moves, opens or breaks:
 * collectables, fences, curtains, flies and belts. A test builds a LevelText, adds elements as
 * text by column and row, and hands it to start(). It then acts through matchReds(), hit(),
 * idleMove() or one of the controls, and reads the result from the pool, the items and the
 * messages posted on the way.
 */
#include "level_kit.h"

#include "level/elements/ItemControl.h"
#include "level/elements/ItemFenceControl.h"

namespace {

// Exits, fences, curtains, and items that move.
using MovingElements = LevelTest;

TEST_F(MovingElements, CollectablesLeaveThroughExits) {
    struct Case {
        const char* name;
        const char* underLeftExit; // another element there
        int collected;
    };
    // The last number of a fence is the side that it closes. 2 is the lower edge, across the way
    // out, so just the collectable in column 1 leaves; 3 is a side that the falling piece does not
    // cross.
    const Case cases[] = {
        {"free", "", 2},
        {"a fence closes the left exit", "49,1,2", 1},
        {"a fence beside it does not", "49,1,3", 2},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        LevelText level = drawn().piece(0, 1, PiecesCollectB).piece(1, 1, PiecesCollectA);
        level.element(0, 0, "19,1").element(1, 0, "19,1").with("mission", "[7,1,8,1,1,50]");
        if (*one.underLeftExit) level.element(0, 0, one.underLeftExit);
        start(level);
        std::vector<int> exits;
        messages.onMsg = [&](int id, MsgBase* msg) {
            if (id == MsgTypeDropCollectOccur)
                exits.push_back(static_cast<MsgDropCollectOccur*>(msg)->hole->getColumn());
        };
        matchReds();
        // Both land in one frame; the first kind goes first.
        EXPECT_EQ(exits, one.collected == 2 ? (std::vector{1, 0}) : std::vector{1});
        EXPECT_EQ(pool().missionCollected[MissionCollectA] + pool().missionCollected[MissionCollectB],
                  one.collected);
        EXPECT_EQ(pool().getCollectMissionCurrentNum(), 2 - one.collected);
        // The handler holds a reference to exits, which ends with this pass of the loop, so it
        // must go before the next start() can post messages.
        messages.onMsg = nullptr;
    }
}

// One is to lie on the board, unless the mission has all that it needs.
TEST_F(MovingElements, TheRefillIsToldToReplaceWhatWasCollected) {
    // The match brings in one collectable. A mission for two still lacks one, so one is ordered; a
    // mission for one is met and orders none.
    for (const auto& [target, ordered] : {std::pair{"[7,2,1,50]", 1}, {"[7,1,1,50]", 0}}) {
        start(drawn().piece(0, 1, PiecesCollectA).element(0, 0, "19,1").with("mission", target));
        matchReds();
        EXPECT_EQ(pool().missionCollected[MissionCollectA], 1);
        EXPECT_EQ(pool().getNeedCreateCollectNum(), ordered);
    }
}

TEST_F(MovingElements, AFenceLosesALevelToEachEffectThatPassesAndThenGoes) {
    for (const bool enabled : {true, false}) {
        start(drawn().element(3, 2, "49,2,1").with("fenceMatchEnable", enabled ? "1" : "2"));
        ItemFenceControl* fences = director().getItemFenceControl();
        MatchInfoDef hit;
        hit.matchType = MatchTypeBomb;
        const std::vector<CoordinateInt> sides{DirectionUp, DirectionLeft};
        // Strikes from either side reach the same fence. This one takes it from level 2 to 1, the
        // next breaks it from (3, 2), and the third finds it breaking, so two messages are posted.
        fences->tryMatchItemFence(hit, 4, 2, sides); // the fence is on the left of this cell
        EXPECT_EQ(fences->handleComplete(), true);
        fences->tryMatchItemFence(hit, 3, 2, DirectionRight);
        fences->tryMatchItemFence(hit, 3, 2, DirectionRight); // breaking already
        EXPECT_EQ(messages.count(MsgTypeItemMatch), enabled ? 2 : 0);
        // A breaking fence keeps the control busy until idleMove() has let it go, whereas losing a
        // level did not.
        EXPECT_EQ(fences->handleComplete(), !enabled);
        idleMove();
        EXPECT_EQ(pool().checkItemFenceExist(3, 2, DirectionRight), !enabled);
    }
}

TEST_F(MovingElements, ACurtainOpensWhenItHasItsPieces) {
    // The second one waits for the same colour; the first takes all until it is content.
    start(drawn().with("curtain",
                       R"([{"x":3,"y":4,"w":2,"h":2,"t":1,"c":2},{"x":4,"y":1,"w":1,"h":1,"t":1,"c":40}])"));
    ASSERT_TRUE(pool().isUnderCurtain(4, 3));
    EXPECT_FALSE(director().isExistSwapEnablePieces(3, 4));
    matchReds();
    EXPECT_FALSE(pool().isUnderCurtain(4, 3));
    EXPECT_TRUE(pool().isUnderCurtain(4, 1));
    // The opened curtain has left the list. getCollectCount() is what the other one still wants:
    // the first took 2 reds, so with 5 collected the other would have taken 3 and show 37.
    ASSERT_EQ(pool().getElementCount(EleCurtain), 1);
    const auto* left = static_cast<const ItemCurtain*>(pool().getElementList(EleCurtain)[0]);
    EXPECT_EQ(40 - left->getCollectCount(), pool().missionCollected[MissionRed] - 2);
}

TEST_F(MovingElements, FliesFollowTheirPieceAndJumpOnceATurn) {
    start(drawn().element(0, 3, "24,1"));
    const Pieces* piece = director().piecesAtColumnRow(0, 3);
    std::vector<CoordinateInt> cellsWhenItJumps;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id != MsgTypeItemFlyJump) return;
        for (const ItemFly* fly : static_cast<MsgItemFlyJump*>(msg)->flies) {
            // When the message comes, the fly already belongs to its new cell and its new piece,
            // so the cell read here is where it lands, one place from the piece it rode on.
            EXPECT_EQ(fly->getAttachPieces(), director().piecesAtColumnRow(fly->getColumn(), fly->getRow()));
            EXPECT_TRUE(MatchDataPool::checkTwoPosAdjacent(fly->getCell(), piece->getCell()));
            cellsWhenItJumps.push_back(fly->getCell());
        }
    };
    matchReds(); // the column falls by one
    EXPECT_EQ(piece->getCell(), (CoordinateInt{0, 2}));
    ASSERT_EQ(cellsWhenItJumps.size(), 1u);
    EXPECT_TRUE(item(cellsWhenItJumps[0].column, cellsWhenItJumps[0].row, EleFly));
}

// Of two flies beside one free piece the upper one takes it; the other one has nowhere to go.
TEST_F(MovingElements, TheUpperFlyChoosesFirst) {
    LevelText level = drawn().element(0, 4, "24,1").element(0, 2, "24,1");
    for (const auto& [column, row] : {std::pair{1, 4}, {1, 2}, {0, 1}})
        level.element(column, row, "16,1,0"); // vines keep flies off
    // (0, 3) is the one cell open to both flies. Once the upper one has moved there, (0, 4) is
    // free but does not touch (0, 2), so the lower one stays.
    start(level);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeItemFlyJump), 1);
    EXPECT_TRUE(item(0, 3, EleFly));
    EXPECT_TRUE(item(0, 2, EleFly));
}

TEST_F(MovingElements, AStruckFlyOfTwoLevelsSplits) {
    LevelText level = drawn().element(0, 4, "24,2");
    start(level);
    hit(0, 4);
    hit(0, 4); // one strike counts until it has split
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeItemFlyJump), 0); // it waits to split
    EXPECT_EQ(messages.count(MsgTypeItemFlyBreakDown), 1);
    ASSERT_EQ(pool().getElementCount(EleFly), 2);
    for (const BlockBase* fly : pool().getElementList(EleFly))
        EXPECT_EQ(fly->getItemLevel(), 1);

    // Without room it only loses its level.
    start(level.element(0, 3, "16,1,0").element(1, 4, "16,1,0"));
    // (0, 4) is the upper left corner, so the vines on its two neighbours leave a second fly no
    // place to go.
    hit(0, 4);
    idleMove();
    ASSERT_EQ(pool().getElementCount(EleFly), 1);
    EXPECT_EQ(item(0, 4, EleFly)->getItemLevel(), 1);
}

// A loop of four in the upper right corner, a loop of two below it, and a board that runs into a loop.
TEST_F(MovingElements, BeltsCarryEveryCellOnePlaceAlong) {
    // The text of a belt ends with the column and row that it leads to. (3, 3), (3, 4), (4, 4) and
    // (4, 3) lead into one another, and so do (4, 1) and (4, 2). (2, 4) leads to (3, 4), but no
    // belt leads back to it.
    start(drawn()
              .element(3, 3, "30,1,3,4")
              .element(3, 4, "30,2,4,4")
              .element(4, 4, "30,3,4,3")
              .element(4, 3, "30,4,3,3")
              .element(4, 1, "30,1,4,2")
              .element(4, 2, "30,3,4,1")
              .element(2, 4, "30,2,3,4")
              .element(4, 4, "14,2"));
    const std::vector<CoordinateInt> loop{{3, 3}, {3, 4}, {4, 4}, {4, 3}};
    std::vector<Pieces*> before;
    for (const auto& [column, row] : loop)
        before.push_back(director().piecesAtColumnRow(column, row));
    Pieces* const waiting = director().piecesAtColumnRow(2, 4);
    Pieces* const upper = director().piecesAtColumnRow(4, 2);

    EXPECT_EQ(static_cast<ItemTransBoard*>(item(3, 4, EleTransBoard))->getCornerType(), 1);
    EXPECT_EQ(static_cast<ItemTransBoard*>(item(4, 4, EleTransBoard))->getCornerType(), 2);

    int carried = 0;
    messages.onMsg = [&](int id, MsgBase*) { carried += id == MsgTypeItemTransBoard; };
    EXPECT_TRUE(director().getItemControl()->checkTransBoard());
    // Four from the large loop and two from the small one. (2, 4) is in neither and keeps its
    // piece.
    EXPECT_EQ(carried, 6);
    for (size_t i = 0; i < loop.size(); ++i) {
        const auto [column, row] = loop[(i + 1) % loop.size()];
        EXPECT_EQ(director().piecesAtColumnRow(column, row), before[i]);
    }
    EXPECT_EQ(director().piecesAtColumnRow(4, 1), upper);
    EXPECT_EQ(director().piecesAtColumnRow(2, 4), waiting);
    EXPECT_TRUE(item(4, 3, EleIceCake));
    EXPECT_FALSE(item(4, 4, EleIceCake));
}

TEST_F(MovingElements, ACatTravelsWithItsNest) {
    start(drawn().element(4, 1, "30,1,4,2").element(4, 2, "30,3,4,1").obstacle(4, 1, "56,2,1"));
    ASSERT_TRUE(item(4, 1, EleCat));
    EXPECT_TRUE(director().getItemControl()->checkTransBoard());
    EXPECT_TRUE(item(4, 2, EleCatNest));
    ASSERT_TRUE(item(4, 2, EleCat));
    EXPECT_FALSE(item(4, 1, EleCat));
    // The cat is an element of its own, so the cell where it is looked up and the cell that it
    // keeps itself must both follow the nest.
    EXPECT_EQ(item(4, 2, EleCat)->getCell(), (CoordinateInt{4, 2}));
}

// It covers (3, 1) to (4, 2); the belt runs under its right half.
TEST_F(MovingElements, ABeltStandsStillUnderABlock) {
    LevelText level = drawn();
    for (const CoordinateInt& cell : {CoordinateInt{3, 1}, {4, 1}, {4, 2}})
        level.obstacle(cell.column, cell.row, "");
    start(level.obstacle(3, 2, "54,1").element(4, 1, "30,1,4,2").element(4, 2, "30,3,4,1"));
    ItemBase* const part = item(4, 2, EleJellyBomb);
    ASSERT_TRUE(part);
    // Carrying the right half alone would tear the block apart, so the belt does not run and the
    // very same part is still found at (4, 2).
    EXPECT_FALSE(director().getItemControl()->checkTransBoard());
    EXPECT_EQ(item(4, 2, EleJellyBomb), part);
}

} // namespace
