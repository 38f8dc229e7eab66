/*
 * Plays a few turns on a drawn board and checks what spreads, thickens, lights up or vanishes at
 * their end. Each test starts a level, strikes cells with hit or matchReds, or strikes nothing and
 * passes the turn with idleMove, then reads counts and mission targets from the pool or the
 * messages sent. A hit alone doesn't end the turn, so the tests let idleMove follow it before they
 * look for growth.
 */
#include "level_kit.h"

namespace {

// What grows, or goes, when a move is over.
class GrowingElements : public LevelTest {
protected:
    static int count(MyElement element) { return pool().getElementCount(element); }
};

TEST_F(GrowingElements, ChocolateCreepsUnlessItsColourWasStruck) {
    struct Case {
        const char* name;
        CoordinateInt cell;
        const char* record;
        int black;
        int white;
    };
    // The obstacle at (3, 0) lies beside the matching reds, the one at (4, 4) out of their reach.
    // Black "22,2" loses one level and stays, yet doesn't spread: the strike counts, not whether
    // the chocolate is gone.
    const Case cases[] = {
        {"black, far from the match", {4, 4}, "22,1", 2, 0},     {"black, struck", {3, 0}, "22,1", 0, 0},
        {"black, struck but still there", {3, 0}, "22,2", 1, 0}, {"a machine alone", {4, 4}, "26,1", 1, 0},
        {"white thickens and spreads", {4, 4}, "31,1", 0, 2},    {"white, struck", {3, 0}, "31,2", 0, 1},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        start(drawn().obstacle(one.cell.column, one.cell.row, one.record).with("mission", "[1,50]"));
        matchReds();
        EXPECT_EQ(count(EleChocolate), one.black);
        EXPECT_EQ(count(EleWhiteChoc), one.white);
    }
}

TEST_F(GrowingElements, ChocolateSparesSpecialsWhilePlainPiecesAreThere) {
    // The chocolate sits in the corner, so it can only go to the bomb at (3, 4) or the plain piece
    // at (4, 3). Five seeds make a lucky choice unlikely.
    LevelText level = drawn().obstacle(4, 4, "22,1").piece(3, 4, PiecesOrange, EffectBomb);
    for (uint64_t seed = 1; seed <= 5; ++seed) {
        start(level, seed);
        idleMove();
        EXPECT_TRUE(item(4, 3, EleChocolate));
    }
    start(level.obstacle(4, 3, "43,1")); // a stone where the plain piece was
    idleMove();
    EXPECT_TRUE(item(3, 4, EleChocolate));
    EXPECT_FALSE(director().piecesAtColumnRow(3, 4));
}

TEST_F(GrowingElements, AMissionForAllGrowsWithThem) {
    // A mission count of 999 becomes the number on the board, here 1, and rises with the growth:
    // after five turns both are 6.
    start(drawn().obstacle(4, 4, "22,1").with("mission", "[11,999]"));
    for (int turn = 1; turn <= 5; ++turn) {
        idleMove();
        EXPECT_EQ(count(EleChocolate), 1 + turn);
        EXPECT_EQ(pool().missionTargets[MissionChocolate], 1 + turn);
    }
    start(drawn().element(4, 4, "38,1").with("mission", "[26,999]"));
    for (int turn = 1; turn <= 8; ++turn) {
        idleMove(); // one lump or one net; nets raise no target
        EXPECT_EQ(count(EleMarshmallowLump) + count(EleMarshmallowNet), 1 + turn);
        EXPECT_EQ(pool().missionTargets[MissionMarshmallow], count(EleMarshmallowLump));
    }
    // Without a net among the eight, the target check above would not tell nets from lumps.
    EXPECT_GT(count(EleMarshmallowNet), 0);
}

TEST_F(GrowingElements, StruckMarshmallowRestsAndIceCakesKeepTheirPlace) {
    start(drawn().element(4, 4, "38,1").element(2, 2, "38,2"));
    hit(2, 2); // the net
    idleMove();
    EXPECT_EQ(count(EleMarshmallowLump), 2);
    EXPECT_EQ(count(EleMarshmallowNet), 0);

    // Ice cakes on both neighbours leave the lump nowhere to spread, so four turns bring one net
    // and no second lump.
    start(drawn().element(4, 4, "38,1").element(3, 4, "14,1").element(4, 3, "14,1"));
    for (int turn = 0; turn < 4; ++turn)
        idleMove();
    EXPECT_EQ(count(EleMarshmallowLump), 1);
    EXPECT_EQ(count(EleMarshmallowNet), 1);
    EXPECT_TRUE(item(3, 4, EleIceCake) && item(4, 3, EleIceCake));
}

TEST_F(GrowingElements, ALampLightsUpAgainInTheSecondTurnAfterAHit) {
    start(drawn().obstacle(3, 0, "50,2").obstacle(4, 4, "50,1"));
    matchReds();
    EXPECT_EQ(levelAt(3, 0, EleLamp), 1);
    EXPECT_EQ(levelAt(4, 4, EleLamp), 2); // was left alone
    EXPECT_EQ(messages.count(MsgTypeLampAutoUpgrade), 1);
    idleMove();
    EXPECT_EQ(levelAt(3, 0, EleLamp), 2);
    idleMove();
    EXPECT_EQ(levelAt(3, 0, EleLamp), 2);
    EXPECT_EQ(messages.count(MsgTypeLampAutoUpgrade), 2);
}

TEST_F(GrowingElements, MushroomsGoTogether) {
    start(drawn().obstacle(0, 4, "52,1").obstacle(4, 4, "52,1").obstacle(4, 0, "52,2"));
    EXPECT_EQ(count(EleMushroom), 3);
    idleMove();
    EXPECT_EQ(count(EleMushroom), 3);
    size_t together = 0;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id == MsgTypeMushroomWholeMatch)
            together = static_cast<MsgMushroomWholeMatch*>(msg)->mushrooms->size();
    };
    // This takes the last mushroom from level 2 to 1. Only when all three stand at 1 do they go,
    // so the idle turn before removed none.
    hit(4, 0);
    idleMove();
    EXPECT_EQ(together, 3u);
    EXPECT_EQ(count(EleMushroom), 0);
    EXPECT_TRUE(director().piecesAtColumnRow(4, 0)); // the refill has its cell back
}

} // namespace
