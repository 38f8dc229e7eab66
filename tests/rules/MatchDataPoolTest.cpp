/*
 * Checks the pool as the record of the board: its geometry, its items and pieces, and the locks on
 * them. The helpers of BoardTest put things on the board, and the tests then ask the pool about
 * them. Much is held in more than one place, such as the grid, the element lists and the piece's
 * own cell, so after a change the tests look from several sides. BoardCheck makes such a
 * comparison for the whole board and returns an empty text when it finds nothing.
 */
#include "tests/rules/board_kit.h"

#include "board/match/BoardCheck.h"

namespace {

using Cells = std::vector<CoordinateInt>;

TEST_F(BoardTest, cellCodesFollowTheBoardSize) {
    makeBoard(10, 12);
    EXPECT_EQ(S_EndColumn, 9);
    EXPECT_EQ(S_EndRow, 11);
    // The code is column times the number of rows, plus the row: 3 * 12 + 5 = 41. Decoding divides
    // by 12 again, so a code only holds for the board size it was made with.
    EXPECT_EQ(MatchDataPool::getEncodeColumnRow(3, 5), 41);
    int column = 0, row = 0;
    MatchDataPool::getDecodeColumnRow(41, column, row);
    EXPECT_EQ((CoordinateInt{column, row}), (CoordinateInt{3, 5}));
    pool->setCenterPos({360, 640});
    // Cells are 116 wide. Half of ten columns lies left of the centre and half of twelve rows
    // below it, and 58 more leads to the middle of the first cell: -162, 2.
    EXPECT_EQ(pool->pointForColumnRow(0, 0), (MatchVec2{360 - 5 * 116 + 58, 640 - 6 * 116 + 58}));
}

TEST_F(BoardTest, theMatchZoneMovesWithTheFocus) {
    makeBoard(9, 17);
    pool->focusPoints = {{4, 4}, {4, 12}};
    pool->changeFocusPoint(0);
    // There is no sixth focus point, so the call changes nothing.
    pool->changeFocusPoint(5);
    EXPECT_EQ(pool->currentFocusIndex, 0);
    pool->changeFocusPoint(1);
    // The window reaches four cells to each side of its focus: around 4,12 that is columns 0 to 8
    // and rows 8 to 16.
    EXPECT_EQ((Cells{{MZ_StartColumn, MZ_StartRow}, {MZ_EndColumn, MZ_EndRow}}), (Cells{{0, 8}, {8, 16}}));
    EXPECT_FALSE(pool->isMatchZoneColumnRow(4, 8, false)) << "row 8 belongs to the window before";
    EXPECT_TRUE(pool->isMatchZoneColumnRow(4, 8, true));
    EXPECT_FALSE(pool->isMatchZoneColumnRow(4, 7, true));

    addElement(0, 0, EleIceCake);
    addElement(0, 9, EleIceCake);
    // The window still stands on rows 8 to 16, so the cake in row 9 counts and the one in row 0
    // does not.
    EXPECT_EQ(pool->getElementCountInMatchZone(EleIceCake), 1);
}

TEST_F(BoardTest, fencesStandOnEitherSideOfAnEdge) {
    // The fence is recorded at 2,3 only, on its right edge, yet that edge is also the left one of
    // 3,3 and must be found from there.
    addElement(2, 3, EleFence, 2, 1);
    EXPECT_EQ(addElement(5, 5, EleFence, 2, 5), nullptr);
    EXPECT_TRUE(pool->checkItemFenceExist(2, 3, DirectionRight));
    EXPECT_TRUE(pool->checkItemFenceExist(3, 3, DirectionLeft));
    EXPECT_FALSE(pool->checkItemFenceExist(3, 3, DirectionRight));
    EXPECT_FALSE(pool->checkItemFenceExist(2, 3, DirectionUpRight));

    // The cell behind the fence, 3,3, is left out only if fences break matches and the caller asks
    // for the check; either alone is not enough. The lists are compared in order: up, down, left,
    // right.
    struct {
        bool breaks;
        bool check;
        Cells neighbours;
    } cases[] = {
        {true, true, {{2, 4}, {2, 2}, {1, 3}}},
        {true, false, {{2, 4}, {2, 2}, {1, 3}, {3, 3}}},
        {false, true, {{2, 4}, {2, 2}, {1, 3}, {3, 3}}},
    };
    for (const auto& c : cases) {
        pool->setFenceBreakMatch(c.breaks);
        Cells found;
        pool->getSingleRoundPos({2, 3}, found, c.check);
        EXPECT_EQ(found, c.neighbours);
    }
    Cells around;
    pool->getMultipleRoundPos({{0, 0}, {1, 0}}, around, true);
    // The given cells themselves and those off the board are left out, which leaves three.
    EXPECT_EQ(around, (Cells{{0, 1}, {1, 1}, {2, 0}}));
}

TEST_F(BoardTest, curtainsCoverCellsUntilTheyAreGone) {
    ItemCurtain* curtain = addCurtain(1, 7, 3, 2, PiecesRed, 5);
    Cells covered;
    for (int column = 0; column < 9; ++column)
        for (int row = 0; row < 9; ++row)
            if (pool->isUnderCurtain(column, row)) covered.push_back({column, row});
    EXPECT_EQ(covered, (Cells{{1, 6}, {1, 7}, {2, 6}, {2, 7}, {3, 6}, {3, 7}}));

    Pieces* const piece = addPieces(2, 7, PiecesRed);
    EXPECT_FALSE(pool->isPiecesCouldSwap(piece));
    // The piece is still in the grid, but the lookup for matching hides it while the curtain
    // hangs.
    EXPECT_EQ(pool->getPiecesWithPosInMatchZone(2, 7), nullptr);
    pool->removeElementRecord(curtain);
    EXPECT_TRUE(pool->isPiecesCouldSwap(piece));
}

TEST_F(BoardTest, theFactoryMakesWhatAnElementNames) {
    addElement(4, 4, EleHole);
    EXPECT_EQ(pool->getTile(4, 4), nullptr);
    addElement(3, 3, EleTileDirection, 0, DirectionTypeLeft);
    // 5 is no direction, so the tile keeps the left it was given before.
    addElement(3, 3, EleTileDirection, 0, 5);
    EXPECT_EQ(pool->getMoveDirection(3, 3), DirectionLeft);
    EXPECT_EQ(pool->getMoveDirection(4, 4), CoordinateInt{});
    addElement(1, 1, EleEmptyStart);
    EXPECT_TRUE(pool->isEmptyPiecesAtColumnRow(1, 1));
    for (const int nothing : {0, 32, 4, 17, 99})
        EXPECT_EQ(addElement(0, 0, MyElement(nothing)), nullptr) << nothing;

    // The piece has to be there first: the fly takes hold of what it finds in its cell, and the
    // ice box in the empty cell 2,3 has nothing to hold.
    Pieces* const under = addPieces(2, 2, PiecesBlue);
    EXPECT_EQ(addElement<ItemFly>(2, 2, EleFly)->getAttachPieces(), under);
    EXPECT_EQ(addElement<ItemIceBox>(2, 3, EleIceBox)->getAttachPieces(), nullptr);
    addElement(6, 6, EleCatNest, 2, 1);
    // The nest brings its cat along as an item of its own, counted under its own type.
    EXPECT_EQ(pool->getElementCount(EleCat), 1);
    addElement(7, 7, EleJam);
    EXPECT_EQ(pool->getExistJamNum(), 1);
    // A lump has level 1 even if 3 is asked for.
    EXPECT_EQ(addElement(8, 8, EleMarshmallowLump, 3)->getItemLevel(), 1);
    addElement(8, 0, EleCollectionHole);
    EXPECT_EQ(pool->getElementCount(EleCollectionHole), 1);
}

TEST_F(BoardTest, twoByTwoItemsComeAndGoAsOne) {
    auto* const box = addElement<ItemMultiLink>(4, 5, EleSafeBox, 3);
    Cells cells;
    for (const ItemMultiLink* part : box->getAllObject()) {
        cells.push_back(part->getCell());
        EXPECT_EQ(part->getItemLevel(), 3);
        EXPECT_EQ(pool->getItems(part->getColumn(), part->getRow())->getPiecesOrderItem(), part);
    }
    // The parts run clockwise from the upper left cell, which is the one the item was added at.
    EXPECT_EQ(cells, (Cells{{4, 5}, {5, 5}, {5, 4}, {4, 4}}));
    // Only the first part is in the element list, so four cells count as one box.
    EXPECT_EQ(pool->getElementList(EleSafeBox), std::vector<BlockBase*>{box});

    // Deleting any linked part takes the whole box away. The cells were noted before, because the
    // parts cannot be asked afterwards.
    pool->deleteItem(box->getLinkedObject()[1]);
    EXPECT_EQ(pool->getElementCount(EleSafeBox), 0);
    for (const CoordinateInt& cell : cells)
        EXPECT_TRUE(pool->getItems(cell.column, cell.row)->isNotAnyOrderItem()) << cell;
}

TEST_F(BoardTest, aBreakingCoverGivesWayToTheNextOne) {
    auto* breaking = addElement<ItemIceBox>(2, 2, EleIceBox);
    // The id is kept because the pointer must not be used once the item is deleted; looking up the
    // id tells whether it still exists.
    const ObjectId id = breaking->getObjUUID();
    breaking->itemMatchDecreaseLevel(1, nullptr);
    // The breaking box is off the record but still in its cell, until adding the next one there
    // deletes it.
    pool->removeElementRecord(breaking);
    const ItemBase* next = addElement(2, 2, EleIceBox);
    EXPECT_EQ(BlockBase::withID(id), nullptr) << "nobody else deletes it";
    EXPECT_EQ(pool->getItems(2, 2)->getTopOrderItem(), next);
}

TEST_F(BoardTest, piecesLeaveNoTrace) {
    Pieces* const walnut = addPieces(1, 1, PiecesWalnut, EffectNone, 2);
    auto* const fly = addElement<ItemFly>(1, 1, EleFly);
    const PiecesRef held = walnut;
    EXPECT_EQ(pool->getPiecesWithID(held.getID()), walnut);
    EXPECT_EQ(pool->getElementCount(EleWalnut), 1);
    pool->deletePieces(walnut);
    pool->deletePieces(nullptr);
    // A PiecesRef compares equal to null once its piece is gone, yet still gives the old id, which
    // now finds nothing.
    EXPECT_EQ(held, nullptr);
    EXPECT_EQ(pool->getPiecesWithID(held.getID()), nullptr);
    EXPECT_EQ(pool->getPiecesWithPos(1, 1), nullptr);
    EXPECT_EQ(pool->getElementCount(EleWalnut), 0);
    // The fly outlives its piece and has to let go of it, or it would point at a deleted one.
    EXPECT_EQ(fly->getAttachPieces(), nullptr);
}

TEST_F(BoardTest, swapsExchangeCellAndPlace) {
    Pieces* const first = addPieces(1, 1, PiecesRed);
    Pieces* const second = addPieces(2, 1, PiecesBlue);
    pool->performSwap(first, second);
    EXPECT_EQ(pool->getPiecesWithPos(1, 1), second);
    EXPECT_EQ(first->getCurrentPos(), pool->pointForColumnRow(2, 1));
    EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
}

TEST_F(BoardTest, aPieceIsHeldByManyThings) {
    Pieces* const piece = addPieces(1, 1, PiecesRed);
    EXPECT_TRUE(pool->isPiecesCouldSwap(piece));
    pool->increaseStateAtColumnRow(1, 1, StateStrikeTarget, 1);
    EXPECT_FALSE(pool->isPiecesCouldSwap(piece));
    pool->decreaseStateAtColumnRow(1, 1, StateStrikeTarget, 1);
    // The lock is a counter: two holders lock the piece, so the first release does not free it.
    piece->increaseSwapLock();
    piece->increaseSwapLock();
    piece->decreaseSwapLock();
    EXPECT_FALSE(pool->isPiecesCouldSwap(piece));
    piece->decreaseSwapLock();
    EXPECT_TRUE(pool->isPiecesCouldSwap(piece));
    addElement(1, 1, EleVine);
    EXPECT_FALSE(pool->isPiecesCouldSwap(piece));
    EXPECT_FALSE(pool->isPiecesCouldSwap(nullptr));
}

TEST_F(BoardTest, theCheckNamesWhatIsWrong) {
    Pieces* const piece = addPieces(3, 4, PiecesWalnut);
    // Makes a new check on each call, so it sees the pool as it is at that moment.
    const auto found = [&](const char* part) {
        return BoardCheck(*pool).findFaults().find(part) != std::string::npos;
    };
    EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
    pool->increaseStateAtColumnRow(3, 4, StateDropLocked, 1);
    pool->increaseGlobalSwapLock();
    EXPECT_TRUE(found("cell 3,4 state 1"));
    EXPECT_TRUE(found("global swap lock"));
    piece->setNormalMatchEnable(false);
    EXPECT_TRUE(found("barred"));
    // A walnut, unlike a plain piece, also stands in an element list. Taken off that list while
    // still in the grid, it is recorded 0 times.
    pool->removeElementRecord(piece);
    EXPECT_TRUE(found("recorded 0 times"));
    pool->setPiecesInGrid(3, 4, nullptr);
    // Moves the piece in the grid only; the piece itself still names 3,4 as its cell.
    pool->setPiecesInGrid(3, 5, piece);
    EXPECT_TRUE(found("elsewhere"));
}

TEST_F(BoardTest, aSecondLoadStartsClean) {
    addPieces(0, 0, PiecesWalnut);
    addElement(4, 4, EleJellyCake);
    pool->focusPoints = {{4, 4}};
    pool->giftPieces.push_back(addPieces(1, 0, PiecesRed));
    pool->increaseGlobalDropLock();
    // Building a board again on the same pool must drop the lists, records and locks of the one
    // before, even though the size changes.
    makeBoard(5, 6);
    EXPECT_TRUE(pool->focusPoints.empty());
    EXPECT_TRUE(pool->giftPieces.empty());
    EXPECT_EQ(pool->getElementCount(EleWalnut), 0);
    EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
}

TEST(Directions, ofTwoCells) {
    // Distance does not matter, only a shared row or column: 4,0 is straight below 4,4. The same
    // cell and a diagonal one give no direction.
    struct {
        CoordinateInt to;
        DirectionTypeEnum direction;
    } cases[] = {
        {{4, 7}, DirectionTypeUp},   {{6, 4}, DirectionTypeRight}, {{4, 0}, DirectionTypeDown},
        {{3, 4}, DirectionTypeLeft}, {{4, 4}, DirectionTypeNone},  {{5, 5}, DirectionTypeNone},
    };
    for (const auto& c : cases)
        EXPECT_EQ(MatchDataPool::getDirectionWithTwoPos({4, 4}, c.to), c.direction) << c.to;
}

} // namespace
