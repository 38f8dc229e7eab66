/*
 * Plays turns on small boards where something lies under or inside something else, and checks when
 * it is placed, uncovered and collected. The tests strike single cells with hit, let idleMove
 * finish the turn, and then read the pool's counters. Where the moment or the content of an event
 * matters, a handler in messages.onMsg notes it while the turn runs, so it is set after start and
 * before the strikes.
 */
#include "level_kit.h"

#include "level/elements/BearInHoneyControl.h"

#include <set>

namespace {

// Eggs, bears under ice and in honey, mailboxes.
using HiddenThings = LevelTest;

TEST_F(HiddenThings, AnEggHatchesYellowPiecesAfterThreeHits) {
    start(drawn().obstacle(4, 4, "25,3").obstacle(0, 4, "25,1").with("eggNum", "3"));
    std::vector<int> cracks;
    std::vector<Pieces*> chicks;
    std::set<Pieces*> distinct;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id == MsgTypeItemEggMatch) cracks.push_back(static_cast<MsgItemEggMatch*>(msg)->level);
        if (id != MsgTypeItemEggBrood) return;
        for (Pieces* piece : static_cast<MsgItemEggBrood*>(msg)->pieces) {
            EXPECT_EQ(piece->getPiecesType(), PiecesYellow);
            // The hatching pieces are already locked when the message goes out, so they can
            // neither fall nor be swapped in the meantime.
            EXPECT_TRUE(piece->isSwapLocked() && piece->isMoveLocked());
            chicks.push_back(piece);
            distinct.insert(piece);
        }
    };
    for (int turn = 0; turn < 2; ++turn) {
        hit(4, 4);
        idleMove();
    }
    EXPECT_EQ(messages.count(MsgTypeItemEggBrood), 0);
    hit(4, 4);
    hit(0, 4);
    idleMove();
    // The message carries the level from before the hit: 3, 2, 1 for the first egg and 1 for the
    // second. The third hit finds level 1 and makes the egg hatch.
    EXPECT_EQ(cracks, (std::vector{3, 2, 1, 1}));
    EXPECT_EQ(chicks.size(), 6u);
    EXPECT_EQ(distinct.size(), 6u); // two eggs never take the same piece
    // An egg stays after hatching and starts again at level 3, even the one that was drawn at
    // level 1.
    EXPECT_EQ(item(4, 4, EleEgg)->getItemLevel(), 3);
    EXPECT_EQ(item(0, 4, EleEgg)->getItemLevel(), 3);
}

// Ice over the upper four rows; bears may hide where it is marked.
LevelText iceLevel(const char* bears) {
    LevelText level(5, 5);
    // Row 0 stays free of ice, which leaves a field of 5 by 4 cells for the bears.
    for (int column = 0; column < 5; ++column)
        for (int row = 1; row < 5; ++row)
            level.element(column, row, "14,1,29,1");
    return level.with("randomBear", bears).with("mission", "[24,9]");
}

TEST_F(HiddenThings, BearsHideUnderIceWithoutOverlap) {
    struct Case {
        const char* bears;      // (count, turn) of size 1, then of size 2
        std::vector<int> sizes; // as many as fit
    };
    // The larger bears come first in the list, though the text names the smaller ones first. In
    // the last case nine of size 2 are wanted, two fit, and one of size 1 still finds room beside
    // them.
    const Case cases[] = {
        {"[3,0]", {1, 1, 1}},
        {"[2,2,2,1]", {2, 2, 1, 1}},
        {"[0,0,1,0]", {2}},
        {"[1,0,9,0]", {2, 2, 1}},
    };
    for (const Case& one : cases)
        for (uint64_t seed = 1; seed <= 5; ++seed) {
            SCOPED_TRACE(one.bears);
            start(iceLevel(one.bears), seed);
            std::vector<int> sizes;
            std::vector<CoordinateInt> held;
            for (const BlockBase* block : pool().getElementList(EleBearBottomIce)) {
                const auto* bear = static_cast<const ItemBearBottomIce*>(block);
                sizes.push_back(bear->getItemLevel());
                // held gathers the cells of all bears on this board, so a cell that two of them
                // share is found at the second one.
                for (const CoordinateInt& cell : bear->getHoldPositionList()) {
                    EXPECT_FALSE(MatchDataPool::isContainCoordinate(held, cell));
                    EXPECT_TRUE(item(cell.column, cell.row, EleIceCake));
                    held.push_back(cell);
                }
            }
            EXPECT_EQ(sizes, one.sizes);
        }
}

TEST_F(HiddenThings, ABearIsCollectedOnceNoIceIsOverIt) {
    // The bear is of size 1 and stands upright, so it holds (4, 4) and (4, 3), each under its own
    // ice. The first hit uncovers just half of it.
    start(drawn().element(4, 4, "28,1,1,14,1").element(4, 3, "14,1").with("mission", "[24,1,1,50]"));
    hit(4, 4);
    idleMove();
    EXPECT_EQ(pool().missionCollected[MissionBearBottomIce], 0);
    hit(4, 3);
    idleMove();
    EXPECT_EQ(pool().missionCollected[MissionBearBottomIce], 1);
    EXPECT_EQ(pool().getElementCount(EleBearBottomIce), 0);
}

TEST_F(HiddenThings, MailboxesCloseWithTheLastLetter) {
    start(drawn().obstacle(4, 4, "57,1").obstacle(0, 4, "57,1").with("mission", "[40,2,1,50]"));
    size_t closed = 0;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id == MsgTypeMailBoxClose) closed = static_cast<MsgMailBoxClose*>(msg)->items.size();
    };
    hit(4, 4);
    idleMove();
    EXPECT_EQ(closed, 0u);
    hit(4, 4);
    // The second of two letters closes the box that wasn't struck as well, and at once. The
    // closing message with both boxes follows only while the turn runs on.
    EXPECT_TRUE(static_cast<ItemMailBox*>(item(0, 4, EleMailBox))->getIsClosed());
    idleMove();
    EXPECT_EQ(closed, 2u);
    // Hits on a closed box are not counted any more, so this number must not change.
    const int hits = messages.count(MsgTypeItemMatch);
    hit(0, 4);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeItemMatch), hits);
    EXPECT_EQ(messages.count(MsgTypeMailBoxClose), 1);
}

TEST_F(HiddenThings, BearsInHoneyAreHiddenAndFreed) {
    // Five honeys; one has an obstacle under it, one a drawn piece.
    LevelText level = LevelText(5, 5).with("mission", "[28,3,1,50]");
    for (int column = 0; column < 5; ++column)
        level.element(column, 2, "40,2");
    // Columns 1 and 3 drop out, which leaves three honeys for the three bears. So the places are
    // certain, whatever the seed.
    level.element(1, 2, "43,1").piece(3, 2, PiecesRed);
    start(level);
    ASSERT_EQ(pool().getElementCount(EleBearInHoney), 3);
    for (const int column : {0, 2, 4})
        EXPECT_TRUE(item(column, 2, EleBearInHoney));
    // Honey of level 2 needs two hits, and the bear is collected with the second.
    hit(0, 2);
    idleMove();
    EXPECT_EQ(pool().missionCollected[MissionBearInHoney], 0);
    hit(0, 2);
    idleMove();
    EXPECT_EQ(pool().missionCollected[MissionBearInHoney], 1);
    EXPECT_EQ(pool().getElementCount(EleBearInHoney), 2);
}

TEST_F(HiddenThings, HoneyLeftOverGoesWhenTheMissionsAreComplete) {
    Cof_HoneyBearClearWhenComplete = true;
    start(drawn().element(4, 4, "40,3").element(0, 4, "40,1").with("mission", "[1,3]"));
    BearInHoneyControl* bears = director().getBearInHoneyControl();
    // One call strikes both honeys whatever their level, 3 or 1, and tells whether it found any to
    // strike.
    EXPECT_TRUE(bears->strikeHoneyAutoMatch());
    EXPECT_FALSE(bears->handleComplete());
    EXPECT_FALSE(bears->strikeHoneyAutoMatch()); // all of it is breaking
    matchReds();
    EXPECT_EQ(pool().getElementCount(EleHoney), 0);
    EXPECT_TRUE(player.isOver());
}

} // namespace
