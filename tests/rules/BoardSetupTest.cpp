/*
 * Exercises MatchControl before play begins: filling a first board, refusing a level that cannot
 * have one, listing the possible swaps, shuffling, and handing out special pieces. A test starts
 * from a clean board, draws or adds what the level itself lays down, calls the control, and then
 * reads the result back from the pool as text or as counts. The fixture's pool is shared between
 * the test and the control, so a change made through one is seen by the other. Seeds are set after
 * the board is made and before the filling, which lets a failing board be made again.
 */
#include "board/match/MatchControl.h"
#include "board_kit.h"

#include <algorithm>
#include <array>

namespace {

class BoardSetupTest : public BoardTest {
protected:
    // The member control is built before this body runs, so startOver may already use it. Tests
    // that take the default 9 by 9 board need no call of their own.
    BoardSetupTest() { startOver(); }

    // Runs again within a test whenever a fresh board is wanted. It also enables the kinds from
    // PiecesRed to PiecesGreen again, which undoes a test that switched colours off.
    void startOver(int columns = 9, int rows = 9) {
        makeBoard(columns, rows);
        control.initData();
        for (int kind = PiecesRed; kind <= PiecesGreen; ++kind)
            pool->enabledColors[static_cast<size_t>(kind)] = true;
    }

    // The comparison adds 0 or 1, and cells without a piece are skipped.
    int countEffect(PiecesEffectType effect) const {
        int count = 0;
        for (int column = 0; column < TotalNumColumns; ++column)
            for (int row = 0; row < TotalNumRows; ++row)
                if (const Pieces* piece = pool->getPiecesWithPos(column, row))
                    count += piece->getPiecesEffectType() == effect;
        return count;
    }

    // One character a cell and one line a row, the top row first as in the drawings given to draw.
    // A cell without a piece becomes a blank whether it has a tile or not, so blanks can be
    // counted as empty cells.
    std::string picture() const {
        std::string text;
        for (int row = TotalNumRows - 1; row >= 0; --row) {
            for (int column = 0; column < TotalNumColumns; ++column) {
                const Pieces* piece = pool->getPiecesWithPos(column, row);
                text += piece ? static_cast<char>('0' + piece->getPiecesType()) : ' ';
            }
            text += '\n';
        }
        return text;
    }

    // Begins with startOver, so anything prepared earlier is gone. A test that needs fences or
    // specials on the board has to set them up itself and call listSwaps.
    std::vector<std::string> swapsOf(const std::vector<std::string>& drawing) {
        startOver();
        draw(drawing);
        return listSwaps();
    }

    // Turns each swap into column and row digits, in the order the control lists them: "20 21" is
    // column 2, row 0 with column 2, row 1. A missing piece reads "alone", which is how a special
    // that goes off without a partner shows up.
    std::vector<std::string> listSwaps() {
        control.detectPossibleSwaps();
        std::vector<std::string> swaps;
        for (const MatchSwap& swap : control.getAllSwapEnableData()) {
            std::string text;
            for (const Pieces* piece : {swap.firstPieces.get(), swap.secondPieces.get()})
                text += piece ? std::to_string(piece->getColumn()) + std::to_string(piece->getRow()) + " "
                              : "alone ";
            // Both parts end in a blank; the last one is cut off so that the expected texts stay
            // plain.
            text.pop_back();
            swaps.push_back(text);
        }
        return swaps;
    }

    MatchControl control{pool.get()};
};

// Random filling can go wrong for a few seeds only, so the same demands are made of a thousand
// boards. SCOPED_TRACE names the seed of a failing one.
TEST_F(BoardSetupTest, thousandFirstBoards) {
    for (uint64_t seed = 1; seed <= 1000; ++seed) {
        SCOPED_TRACE(seed);
        startOver();
        MatchDataPool::setChessBoardSeed(seed);
        // Some pieces are the level's own; they may get the random specials too, but never pile them up.
        draw({"12", "3."});
        // Pairs of effect and count: two bombs, one fish and one colour piece. The exact counts
        // below also show that the preset vertical piece at 4,4 was not replaced by one of them.
        pool->randomEffectList = {{EffectBomb, 2}, {EffectFish, 1}, {EffectColor, 1}};
        pool->presetEffectCells = {{4, 4, EffectVertical}};
        pool->emptyStartCells = {{8, 8}};
        pool->removeTile(7, 7);
        ASSERT_TRUE(control.initPieces());
        ASSERT_FALSE(control.isExistCouldMatchs()) << picture();
        ASSERT_TRUE(control.isExistCouldSwaps()) << picture();
        ASSERT_EQ(countEffect(EffectBomb), 2);
        ASSERT_EQ(countEffect(EffectFish), 1);
        ASSERT_EQ(countEffect(EffectColor), 1);
        ASSERT_EQ(countEffect(EffectVertical), 1);
        // The two blanks are 8,8, which is to start empty, and 7,7, which has lost its tile.
        ASSERT_EQ(std::ranges::count(picture(), ' '), 2);
        ASSERT_TRUE(pool->randomEffectList.empty());
    }
}

// The seed is set anew in both passes; without that the second board would go on from where the
// first left the random sequence.
TEST_F(BoardSetupTest, sameSeedSameBoard) {
    std::array<std::string, 2> pictures;
    for (std::string& text : pictures) {
        startOver();
        MatchDataPool::setChessBoardSeed(7);
        ASSERT_TRUE(control.initPieces());
        text = picture();
    }
    EXPECT_EQ(pictures[0], pictures[1]);
}

TEST_F(BoardSetupTest, aLevelWithoutAnyBoardIsRefused) {
    pool->enabledColors.fill(false);
    EXPECT_FALSE(control.initPieces()) << "no colour";
    pool->enabledColors[PiecesRed] = true;
    EXPECT_FALSE(control.initPieces()) << "one colour";
    // The new board has its colours back, so a refusal here comes from the drawn 111 and not from
    // the colours switched off above.
    startOver(3, 1);
    draw({"111"});
    EXPECT_FALSE(control.initPieces()) << "a match in what the level itself puts down";
    startOver(3, 1);
    // Swapping neighbours in 121 gives 211 or 112, never a run. That alone is no reason to refuse
    // the level.
    draw({"121"});
    EXPECT_TRUE(control.initPieces()) << "no swap is possible, but play can start with a shuffle";
}

// Three collectables are wanted at once, but the creator at column 1 drops colours only. Columns 0
// and 2 take one each, which makes the count 2.
TEST_F(BoardSetupTest, collectablesStartAtTheirCreators) {
    pool->missionTargets = {{MissionCollectA, 3}};
    pool->setIsCollectMission(true);
    pool->setCollectMinNum(3);
    addElement(0, 8, ElePiecesCreate, DropColors | DropCollectables);
    addElement(1, 8, ElePiecesCreate, DropColors);
    addElement(2, 8, ElePiecesCreate, DropCollectables);
    ASSERT_TRUE(control.initPieces());
    // The third has no free creator; looking for one must end.
    EXPECT_EQ(pool->getCollectMissionCurrentNum(), 2);
    EXPECT_EQ(pool->getPiecesWithPos(0, 8)->getPiecesType(), PiecesCollectA);
    EXPECT_EQ(pool->getPiecesWithPos(2, 8)->getPiecesType(), PiecesCollectA);
}

TEST_F(BoardSetupTest, possibleSwaps) {
    using Swaps = std::vector<std::string>;
    EXPECT_EQ(swapsOf({"..1", "112"}), (Swaps{"20 21"}));
    // Swapping columns 2 and 3 turns 1121 into 1112, a run of three.
    EXPECT_EQ(swapsOf({"1121"}), (Swaps{"20 30"}));
    EXPECT_EQ(swapsOf({"12", "23"}), (Swaps{}));

    // Fences keep the pieces below from making runs of three.
    startOver();
    // Without fences, 10 with 11 would give 111 in the upper row and 20 with 21 would give it in
    // the lower one. Both swaps cross the border between the rows, where the fences stand. What is
    // left is 11 with 21: the upper row becomes 112 over 113, and the four 1s form a square.
    draw({"121", "113"});
    addElement(1, 0, EleFence, 1, 4);
    addElement(2, 0, EleFence, 1, 4);
    pool->setExistFenceThisRound(true);
    EXPECT_EQ(listSwaps(), (Swaps{"11 21"}));
    // With this setting a square no longer counts as a match, so the last swap goes too.
    Cof_MatchSquare = 1;
    EXPECT_EQ(listSwaps(), (Swaps{}));
}

TEST_F(BoardSetupTest, specialsSwapWithoutARun) {
    using Swaps = std::vector<std::string>;
    draw({"1234"});
    pool->getPiecesWithPos(0, 0)->changePiecesEffect(EffectBomb);
    pool->getPiecesWithPos(1, 0)->changePiecesEffect(EffectFish);
    pool->getPiecesWithPos(3, 0)->changePiecesEffect(EffectColor);
    // Bomb and fish may be swapped as two specials, and the colour piece goes with its plain
    // neighbour. Fish and the plain piece at column 2 are not listed, since that swap makes no
    // run.
    EXPECT_EQ(listSwaps(), (Swaps{"00 10", "20 30"}));
    Cof_EffectWithColor = 2;
    EXPECT_EQ(listSwaps(), (Swaps{"00 alone", "00 10", "10 alone", "20 30"}));
    Cof_EffectWithColor = 1;

    addElement(0, 0, EleFence, 1, 1); // on its right side
    pool->setExistFenceThisRound(true);
    EXPECT_EQ(listSwaps(), (Swaps{"20 30"}));
}

// Of 81 pieces the bomb, the walnut and the piece under the vine have to stay, which leaves 78 to
// be moved.
TEST_F(BoardSetupTest, theShuffleMovesPlainPiecesOnly) {
    for (uint64_t seed = 1; seed <= 100; ++seed) {
        SCOPED_TRACE(seed);
        startOver();
        MatchDataPool::setChessBoardSeed(seed);
        ASSERT_TRUE(control.initPieces());
        Pieces* bomb = pool->getPiecesWithPos(3, 3);
        bomb->changePiecesEffect(EffectBomb);
        Pieces* walnut = pool->getPiecesWithPos(5, 5);
        walnut->setPiecesType(PiecesWalnut);
        const Pieces* held = pool->getPiecesWithPos(6, 6);
        addElement(6, 6, EleVine);

        std::vector<Pieces*> moved;
        ASSERT_TRUE(control.shuffle(moved));
        EXPECT_EQ(moved.size(), 78u);
        EXPECT_EQ(pool->getPiecesWithPos(3, 3), bomb);
        EXPECT_EQ(pool->getPiecesWithPos(5, 5), walnut);
        EXPECT_EQ(pool->getPiecesWithPos(6, 6), held);
        EXPECT_FALSE(control.isExistCouldMatchs());
        EXPECT_TRUE(control.isExistCouldSwaps());
        // Grid and piece must agree after the shuffle: the cell a piece names holds that piece,
        // and its drawn position is that of the cell.
        for (const Pieces* piece : moved) {
            ASSERT_EQ(pool->getPiecesWithPos(piece->getColumn(), piece->getRow()), piece);
            ASSERT_EQ(piece->getCurrentPos(), pool->pointForColumnRow(piece->getColumn(), piece->getRow()));
        }
    }
}

// Eight pieces are drawn; the vine takes one out and the excluded cells two, so five can change.
// Two become fish and three vertical, and of the nine vertical asked for, six remain in the list.
TEST_F(BoardSetupTest, addedSpecialsKeepToTheirCounts) {
    draw({"1234", "5612"});
    addElement(0, 0, EleVine);
    const std::vector<CoordinateInt> excluded{{1, 0}, {2, 0}};
    std::vector<std::pair<int, int>> effects{{EffectBomb, 0}, {EffectFish, 2}, {EffectVertical, 9}};
    EXPECT_EQ(control.randomAddPiecesEffect(effects, &excluded).size(), 5u);
    EXPECT_EQ(countEffect(EffectBomb), 0) << "an entry that asks for none gives none";
    EXPECT_EQ(countEffect(EffectFish), 2);
    EXPECT_EQ(countEffect(EffectVertical), 3);
    EXPECT_EQ(effects, (std::vector<std::pair<int, int>>{{EffectVertical, 6}})) << "what found no piece";
}

// No colour stands here more than twice, so no order of these pieces can offer a run of three and
// the shuffle has to give up. Any piece it reports must still be in the cell it names.
TEST_F(BoardSetupTest, aFailedShuffleLeavesTheBoardAsItWas) {
    draw({"1234", "5612"});
    const std::string before = picture();
    std::vector<Pieces*> moved;
    EXPECT_FALSE(control.shuffle(moved));
    EXPECT_EQ(picture(), before);
    for (const Pieces* piece : moved)
        EXPECT_EQ(pool->getPiecesWithPos(piece->getColumn(), piece->getRow()), piece);
}

} // namespace
