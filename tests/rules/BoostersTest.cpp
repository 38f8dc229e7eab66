/*
 * Checks the boosters a player can use on a board: hammer, cross, bomb and the random one. The
 * enable checks are asked about single cells, while the use calls start a strike that takes effect
 * as run lets time pass. Results are read from the pieces left, the levels of obstacles and the
 * messages posted. Tests that strike a full board finish with expectRest, so a strike must not
 * leave the engine busy.
 */
#include "board/match/RoundControls.h"
#include "board_kit.h"

#include <algorithm>
#include <functional>

namespace {

class BoostersTest : public EngineTest {
protected:
    // Counts over a fixed 9 by 9 board, so a full one gives 81.
    int countPieces() const {
        int count = 0;
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                count += at(column, row) != nullptr;
        return count;
    }
};

// All three boosters must agree on each column. A collectable alone is no target but the vine over
// one is; a curtain shields the red piece behind it; an empty cell and the columns -1 and 9
// outside the board are refused and must not fail.
TEST_F(BoostersTest, aBoosterNeedsSomethingToStrike) {
    addPieces(0, 0, PiecesRed);
    addPieces(1, 0, PiecesCollectA);
    addPieces(2, 0, PiecesCollectA);
    addElement(2, 0, EleVine);
    addElement(3, 0, EleSnowCake);
    addElement(4, 0, EleChocMachine);
    addPieces(5, 0, PiecesRed);
    addCurtain(5, 0, 1, 1, PiecesRed, 1);
    for (const auto& [column, isEnabled] : {std::pair{0, true},
                                            {1, false},
                                            {2, true},
                                            {3, true},
                                            {4, false},
                                            {5, false},
                                            {6, false},
                                            {-1, false},
                                            {9, false}}) {
        EXPECT_EQ(control->checkHammerEnableAtColumnRow(column, 0), isEnabled) << column;
        EXPECT_EQ(control->checkCrossMatchEnableAtColumnRow(column, 0), isEnabled) << column;
        EXPECT_EQ(control->checkBombPropEnableAtColumnRow(column, 0), isEnabled) << column;
    }
}

// It would be paid for nothing.
TEST_F(BoostersTest, theHammerIsRefusedWhereNothingTakesItsHit) {
    addElement(0, 0, EleMushroom, 2);
    addElement(1, 0, EleMushroom, 1); // open
    auto* cake = addElement<ItemMultiLink>(3, 3, EleJellyCake);
    // One part of the cake is used up while the others still take hits. The hammer is refused on
    // that part's cell but allowed on 3,3; the cross is allowed even there, as it strikes other
    // cells as well.
    cake->getLinkedObject().front()->setItemLevel(0);
    auto* box = addElement<ItemMailBox>(5, 0, EleMailBox);
    EXPECT_TRUE(control->checkHammerEnableAtColumnRow(0, 0));
    EXPECT_FALSE(control->checkHammerEnableAtColumnRow(1, 0));
    EXPECT_TRUE(control->checkHammerEnableAtColumnRow(3, 3));
    const CoordinateInt emptied = cake->getLinkedObject().front()->getCell();
    EXPECT_FALSE(control->checkHammerEnableAtColumnRow(emptied.column, emptied.row));
    EXPECT_TRUE(control->checkCrossMatchEnableAtColumnRow(emptied.column, emptied.row));
    EXPECT_TRUE(control->checkHammerEnableAtColumnRow(5, 0));
    box->setIsClosed(true);
    EXPECT_FALSE(control->checkHammerEnableAtColumnRow(5, 0));
}

// The collectable itself takes no hit, yet the ice under it goes from 2 to 1 and the piece stays.
TEST_F(BoostersTest, theHammerBreaksTheIceUnderACollectable) {
    addPieces(2, 2, PiecesCollectA);
    const ItemBase* ice = addElement(2, 2, EleIceCake, 2);
    ASSERT_TRUE(control->checkHammerEnableAtColumnRow(2, 2));
    control->useHammerMatchAtColumnRow(2, 2);
    run(0.4f);
    EXPECT_EQ(ice->getItemLevel(), 1);
    EXPECT_TRUE(at(2, 2));
}

TEST_F(BoostersTest, theHammerStrikesOneCellUnlessItsPieceFalls) {
    fill();
    control->useHammerMatchAtColumnRow(4, 4);
    run(0.4f);
    EXPECT_EQ(at(4, 4), nullptr);
    EXPECT_EQ(countPieces(), 80);
    // A piece marked as moving is passed over, so the count stays at 80. The state was set by hand
    // and is put back by hand before the board is asked to rest.
    at(2, 2)->setDropState(DropStateMoving);
    control->useHammerMatchAtColumnRow(2, 2);
    run(0.4f);
    EXPECT_EQ(countPieces(), 80);
    at(2, 2)->setDropState(DropStateNone);
    expectRest();
}

// Row and column share one cell, so the cross covers 9 + 9 - 1 = 17. The lollipop survives with
// one level less, which leaves 16 pieces cleared. The piece marked as moving at 4,7 is among them,
// unlike with the hammer.
TEST_F(BoostersTest, theCrossClearsARowAndAColumn) {
    fill();
    pool->deletePieces(at(6, 3));
    addPieces(6, 3, PiecesLollipop, EffectNone, 2);
    at(4, 7)->setDropState(DropStateMoving);
    control->useCrossMatchAtColumnRow(4, 3);
    run(2);
    EXPECT_EQ(countPieces(), 81 - 16) << "only the obstacle is left, one level down";
    ASSERT_TRUE(at(6, 3));
    EXPECT_EQ(at(6, 3)->getItemLevel(), 1);
    // The cross must not pass itself off as line specials going off.
    EXPECT_EQ(countPosted(MsgTypeHorizontalMatch) + countPosted(MsgTypeVerticalMatch), 0);
    expectRest();
}

// Struck in the corner, the five by five area is cut down to 3 by 3. The cell 1,1 was emptied
// beforehand, so eight pieces are struck and nine are missing in the end. Type 0 works in three
// waves without highlights; 1 and 7 post a single wave and highlight the eight cells that have a
// tile.
TEST_F(BoostersTest, theBombClearsFiveByFiveCells) {
    for (const auto& [handleType, waves] : {std::pair{1, 1}, {0, 3}, {7, 1}}) {
        SCOPED_TRACE(handleType);
        Cof_BombPropMatchHandleType = handleType;
        startOver();
        fill();
        pool->deletePieces(at(1, 1));
        pool->removeTile(1, 1);
        control->useBombPropAtColumnRow(0, 0);
        run(2);
        EXPECT_EQ(countPieces(), 81 - 9);
        EXPECT_TRUE(at(3, 0) && at(0, 3));
        EXPECT_EQ(countPosted(MsgTypeBombPropMatch), waves);
        EXPECT_EQ(countPosted(MsgTypeMatchPosHighLight), waves == 1 ? 8 : 0);
        expectRest();
    }
}

// The four cells are reserved at once, but the hits land later: after 0.5 seconds nothing is gone,
// after 1.1 seconds four pieces are.
TEST_F(BoostersTest, theRandomBoosterStrikesFourCells) {
    fill();
    const auto countReserved = [&] {
        int count = 0;
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                count += pool->getExistStateAtColumnRow(column, row, StateStrikeTarget);
        return count;
    };
    control->useRandomMatchProp();
    EXPECT_EQ(countReserved(), 4);
    run(0.5f);
    EXPECT_EQ(countReserved(), 4);
    EXPECT_EQ(countPieces(), 81);
    run(0.6f);
    EXPECT_EQ(countPieces(), 77);
    expectRest();
}

} // namespace
