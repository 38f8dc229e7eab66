/*
 * Tests what a creator cell makes when its cell is empty: plain colours, pieces from a fixed
 * queue, collectables, obstacles held at a least count, and pieces that carry an ice box or a
 * chameleon effect. Most tests run on a board of one cell that is also the creator's, so emptying
 * it and running one frame shows the next piece and nothing else. The rules that steer the choice
 * are written straight into the pool, and have to be there before the frame that makes the piece.
 */
#include "refill_kit.h"

namespace {

using Rows = std::vector<std::string>;

class PiecesCreationTest : public RefillTest<DropControl> {
protected:
    // Empties the lone creator's cell and answers what comes next.
    Pieces* nextPieces() {
        // The cell may still be empty on the first call; then nothing is deleted and the frame
        // just fills it. The piece answered by one call is deleted by the next, so it must not be
        // used after that.
        if (Pieces* old = pool->getPiecesWithPos(0, 0)) pool->deletePieces(old);
        frame();
        return pool->getPiecesWithPos(0, 0);
    }
    ItemPiecesCreate* startWithCreator(int drops) {
        start(1, 1);
        return addElement<ItemPiecesCreate>(0, 0, ElePiecesCreate, drops);
    }
    // With minCount 1 and both gaps 3, three other pieces are made before the obstacle comes. The
    // first number of a pair in levels is the level it gets, so the default asks for level 2.
    void keepOnBoard(MyElement element, int minCount, int minGap, int maxGap,
                     std::vector<std::pair<int, int>> levels = {{2, 1}}) {
        pool->elementDropControl[element] = {element, minCount, minGap, maxGap, std::move(levels)};
    }
};

TEST_F(PiecesCreationTest, SameSeedSameBoard) {
    const auto play = [&](uint64_t seed) {
        start(9, 9);
        addCreators(8);
        // Seeded after the board is set up and right before it fills, so that the refill of both
        // plays starts from the same point of the sequence.
        MatchDataPool::setChessBoardSeed(seed);
        EXPECT_GT(settle(), 0);
        EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
        return board();
    };
    const Rows first = play(7);
    for (const std::string& row : first)
        EXPECT_EQ(row.find('.'), std::string::npos);
    EXPECT_EQ(play(7), first);
    EXPECT_NE(play(8), first);
}

TEST_F(PiecesCreationTest, DrawsTheCreatorThenTheColor) {
    start(3, 1);
    addCreators(0);
    MatchDataPool::setChessBoardSeed(5);
    // Draws by hand what the refill should draw: one of the cells still empty, then a colour for
    // it. The first number comes from 0 to 2, then 0 to 1, then 0 to 0, each followed by a colour.
    // An extra draw in the refill, or the two in the other order, would shift the sequence and
    // break the match.
    std::vector<int> cells{0, 1, 2};
    std::string expected = "...";
    const std::string colors = "1234";
    while (!cells.empty()) {
        const int picked = MatchDataPool::RandomInt(0, static_cast<int>(cells.size()) - 1);
        expected[cells[picked]] = colors[MatchDataPool::RandomInt(0, 3)];
        // Erasing keeps the rest in order: if 1 is picked from 0, 1, 2, then 0 and 2 remain, and
        // picking 1 again means column 2.
        cells.erase(cells.begin() + picked);
    }
    // The loop has used up numbers, so the frame needs the sequence from its start again.
    MatchDataPool::setChessBoardSeed(5);
    frame();
    EXPECT_EQ(board(), Rows{expected});
}

TEST_F(PiecesCreationTest, AFixedSequenceComesFirst) {
    startWithCreator(DropColors | DropCollectables);
    pool->missionTargets[MissionCollectA] = 3;
    pool->setNeedCreateCollectNum(1);
    // A collectable is already wanted here, yet both queued pieces have to come before it.
    pool->fixedDrop[0] = {{PiecesOrange, EffectVertical}, {0, EffectBomb}};
    const Pieces* piece = nextPieces();
    EXPECT_EQ(piece->getPiecesType(), PiecesOrange);
    EXPECT_EQ(piece->getPiecesEffectType(), EffectVertical);
    piece = nextPieces(); // any colour with this effect
    EXPECT_TRUE(piece->isBaseColorTypePieces());
    EXPECT_EQ(piece->getPiecesEffectType(), EffectBomb);
    // A queue that has run out is removed from the container, not left there empty.
    EXPECT_TRUE(pool->fixedDrop.empty());
    EXPECT_EQ(nextPieces()->getPiecesType(), PiecesCollectA);
}

TEST_F(PiecesCreationTest, CollectablesComeWhileAMissionWantsThem) {
    struct Case {
        const char* name;
        int drops;
        int target;
        bool fromCreator; // an element of the board makes them instead
        bool comes;
    };
    const Case cases[] = {
        {"wanted", DropColors | DropCollectables, 1, false, true},
        {"not by this creator", DropColors, 1, false, false},
        {"all there already", DropColors | DropCollectables, 0, false, false},
        {"made elsewhere", DropColors | DropCollectables, 1, true, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        start(4, 4);
        // Leaves the creator's cell with nothing straight above it that could fall in.
        pool->removeTile(0, 1);
        addElement(0, 0, ElePiecesCreate, c.drops);
        pool->missionTargets[MissionCollectB] = c.target;
        pool->setNeedCreateCollectNum(1);
        if (c.fromCreator) addElement(2, 2, EleCollectionCreator, 3);
        const bool came = nextPieces()->getPiecesType() == PiecesCollectB;
        EXPECT_EQ(came, c.comes);
        // A collectable that comes uses up the one request, 1 to 0, and is counted on the board.
        // In the other cases the request stays open, so the number must still be 1.
        EXPECT_EQ(pool->getNeedCreateCollectNum(), c.comes ? 0 : 1);
        EXPECT_EQ(pool->collectOnBoard[MissionCollectB], c.comes ? 1 : 0);
        EXPECT_FALSE(nextPieces()->getPiecesType() == PiecesCollectB);
    }
}

TEST_F(PiecesCreationTest, AMissingObstacleComesAfterItsGap) {
    startWithCreator(DropColors | DropWalnuts);
    // Equal gaps leave nothing to chance: pieces one to three are something else and the fourth is
    // the walnut.
    keepOnBoard(EleWalnut, 1, 3, 3);
    for (int made = 0; made < 3; ++made)
        EXPECT_NE(nextPieces()->getPiecesType(), PiecesWalnut) << made;
    const Pieces* walnut = nextPieces();
    EXPECT_EQ(walnut->getPiecesType(), PiecesWalnut);
    EXPECT_EQ(walnut->getItemLevel(), 2);
    frame();                                                // there is one now, so nothing is asked for
    EXPECT_NE(nextPieces()->getPiecesType(), PiecesWalnut); // the request of this moment waits again
}

TEST_F(PiecesCreationTest, ACreatorOfOneKindMakesNothingElse) {
    startWithCreator(DropWalnuts);
    // A least count of 0 asks for no walnut, but the creator has nothing else to give.
    keepOnBoard(EleWalnut, 0, 0, 0);
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(nextPieces()->getPiecesType(), PiecesWalnut);
    startWithCreator(DropCoins); // coins need no control
    EXPECT_EQ(nextPieces()->getPiecesType(), PiecesCoin);
}

TEST_F(PiecesCreationTest, HitLollipopsWaitForTheNextTurn) {
    startWithCreator(DropColors | DropLollipops);
    keepOnBoard(EleLollipop, 1, 0, 0);
    // The lollipop is due at once, with a gap of 0, so only this flag can hold it back.
    pool->setHavePiecesObstacleMatched(true);
    EXPECT_NE(nextPieces()->getPiecesType(), PiecesLollipop);
    pool->setHavePiecesObstacleMatched(false);
    EXPECT_EQ(nextPieces()->getPiecesType(), PiecesLollipop);
}

TEST_F(PiecesCreationTest, IceBoxesAndChameleonsComeOnRandomColors) {
    startWithCreator(DropColors | DropChameleons | DropIceBoxes);
    keepOnBoard(EleIceBox, 1, 0, 0);
    pool->setNeedCreateChameleonNum(1);
    // Box and chameleon are both due already. The fixed piece takes neither, and both then arrive
    // together on the piece after it.
    pool->fixedDrop[0] = {{PiecesRed, EffectNone}};
    nextPieces();
    EXPECT_FALSE(pool->checkElementExistInRecord(EleIceBox)) << "a fixed piece carries none";
    const Pieces* piece = nextPieces();
    EXPECT_TRUE(piece->isBaseColorTypePieces());
    EXPECT_EQ(piece->getPiecesEffectType(), EffectChameleon);
    ASSERT_EQ(pool->getElementCount(EleIceBox), 1);
    const auto* box = static_cast<ItemIceBox*>(pool->getElementList(EleIceBox)[0]);
    EXPECT_EQ(box->getAttachPieces().get(), piece);
    EXPECT_EQ(box->getItemLevel(), 2);
    EXPECT_EQ(box->getCurrentPos(), piece->getCurrentPos());
    EXPECT_EQ(pool->getNeedCreateChameleonNum(), 0);

    startWithCreator(DropColors | DropIceBoxes);
    keepOnBoard(EleIceBox, 1, 0, 0, {});
    nextPieces();
    ASSERT_EQ(pool->getElementCount(EleIceBox), 1);
    EXPECT_EQ(pool->getElementList(EleIceBox)[0]->getItemLevel(), 1) << "it can be broken";
}

// Its piece may have fallen on, and the next one comes with a box of its own.
TEST_F(PiecesCreationTest, ANewIceBoxEndsOneThatBreaks) {
    startWithCreator(DropColors);
    auto* const breaking = addElement<ItemIceBox>(0, 0, EleIceBox, 1);
    // The id is taken while the box exists, because the pointer can't be used once the box is
    // deleted.
    const ObjectId id = breaking->getObjUUID();
    breaking->itemMatchDecreaseLevel(1, nullptr);
    addElement(0, 0, EleIceBox, 1);
    EXPECT_EQ(BlockBase::withID(id), nullptr) << "nothing else would delete it";
}

} // namespace
