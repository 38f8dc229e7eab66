/*
 * Draws small boards as text and checks which chains the match control finds in them, of what type
 * and in what order. matchesOf writes the chains back into the drawing as letters, so a found
 * board and an expected one compare as plain strings. The control works on the fixture's pool, so
 * a change to a piece, an element or a Cof_ switch counts from the next query on. No frame is run
 * here: the tests only ask, and the same query may be asked twice.
 */
#include "board/match/MatchControl.h"
#include "board_kit.h"

#include <functional>

namespace {

class MatchDetectionTest : public BoardTest {
protected:
    MatchDetectionTest() { control.initData(); }

    // The drawing with the pieces of the first chain as a, of the second as b...
    std::vector<std::string> matchesOf(std::vector<std::string> drawing, std::vector<ChainType>& types) {
        draw(drawing);
        char letter = 'a';
        for (const auto& chain : control.checkEnableMatchChain()) {
            types.push_back(chain->getChainType());
            for (const Pieces* piece : chain->getPiecesList()) {
                // The drawing lists the top row first, while rows count up from the bottom. In a
                // drawing of three lines, a piece at row 2 is in drawing[3 - 1 - 2], the first
                // line.
                char& cell = drawing[drawing.size() - 1 - static_cast<size_t>(piece->getRow())]
                                    [static_cast<size_t>(piece->getColumn())];
                // Checked before the cell is overwritten: a piece met a second time would find a
                // letter instead of its digit. Types above nine go on in ASCII, so '<' is '0' + 12
                // and stands for type 12.
                EXPECT_EQ(cell, '0' + piece->getPiecesType()) << "a piece is in two chains";
                cell = letter;
            }
            ++letter;
        }
        return drawing;
    }

    MatchControl control{pool.get()};
};

TEST_F(MatchDetectionTest, drawnBoards) {
    struct Case {
        const char* name;
        std::vector<std::string> board;
        // The letters follow the order in which the chains are returned, so this pins the order as
        // well as the cells.
        std::vector<std::string> found;
        std::vector<ChainType> types;
    };
    // These cases fix what wins when shapes overlap. Five in a row beats a crossing, and a
    // crossing beats a square. A square takes in the rest of a run of three, but loses to a run of
    // four, which then leaves the two upper pieces alone.
    const Case cases[] = {
        {"five in a row", {"11111"}, {"aaaaa"}, {ChainHorizontal}},
        {"an L", {"1..", "1..", "111"}, {"a..", "a..", "aaa"}, {ChainCross}},
        {"a plus", {".1.", "111", ".1."}, {".a.", "aaa", ".a."}, {ChainCross}},
        {"a run of four with a branch", {"1...", "1...", "1111"}, {"a...", "a...", "aaaa"}, {ChainCross}},
        {"five across three", {"..1..", "..1..", "11111"}, {"..a..", "..a..", "aaaaa"}, {ChainFive}},
        {"three across five",
         {"1..", "1..", "111", "1..", "1.."},
         {"a..", "a..", "aaa", "a..", "a.."},
         {ChainFive}},
        {"two runs up from one", {"1.1", "1.1", "111"}, {"a.a", "a.a", "aaa"}, {ChainCross}},
        {"two rows on one column", {"111", "1..", "111"}, {"aaa", "a..", "aaa"}, {ChainCross}},
        {"three by three", {"111", "111", "111"}, {"aaa", "aaa", "aaa"}, {ChainCross}},
        {"three by two", {"111", "111"}, {"aa1", "aaa"}, {ChainSquare}},
        {"a square alone", {"11", "11"}, {"aa", "aa"}, {ChainSquare}},
        {"a square beside a run of four", {"11..", "1111"}, {"11..", "aaaa"}, {ChainHorizontal}},
        {"a square and a run of three", {"11.", "111"}, {"aa.", "aaa"}, {ChainSquare}},
        {"balloons match too, obstacles do not", {"<<<", ":::"}, {"aaa", ":::"}, {ChainHorizontal}},
        {"the highest first, then the left one",
         {"....3", "222.3", "....3", "111.."},
         {"....a", "bbb.a", "....a", "ccc.."},
         {ChainVertical, ChainHorizontal, ChainHorizontal}},
        {"two of a kind", {"1121", "2112"}, {"1121", "2112"}, {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        makeBoard(9, 9);
        std::vector<ChainType> types;
        EXPECT_EQ(matchesOf(each.board, types), each.found);
        EXPECT_EQ(types, each.types);
        EXPECT_EQ(control.isExistCouldMatchs(), !each.types.empty());
    }
}

TEST_F(MatchDetectionTest, whatKeepsAPieceOut) {
    struct Case {
        const char* name;
        std::function<void(Pieces*)> change; // of the middle one of three
        bool matches;
    };
    const Case cases[] = {
        {"nothing", [](Pieces*) {}, true},
        {"falls", [](Pieces* piece) { piece->setDropState(DropStateMoving); }, false},
        {"is swapped", [](Pieces* piece) { piece->setBeInSwapping(true); }, false},
        {"becomes a special", [](Pieces* piece) { piece->setBeInCombining(true); }, false},
        {"is matched already", [](Pieces* piece) { piece->setMatchState(MatchStateMatching); }, false},
        {"is barred", [](Pieces* piece) { piece->setNormalMatchEnable(false); }, false},
        {"under a fly", [this](Pieces*) { addElement(1, 0, EleFly); }, false},
        {"under a vine", [this](Pieces*) { addElement(1, 0, EleVine); }, true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        makeBoard(9, 9);
        draw({"111"});
        each.change(pool->getPiecesWithPos(1, 0));
        // The bool converts to 1 or 0, so a match must give exactly one chain.
        EXPECT_EQ(control.checkEnableMatchChain().size(), each.matches);
        EXPECT_EQ(control.isExistCouldMatchs(), each.matches);
        // Asked at the left piece, which was not changed: without the middle one its run is gone
        // too.
        EXPECT_EQ(control.hasChainAtColumnRow(0, 0), each.matches);
    }
}

TEST_F(MatchDetectionTest, squaresCountOnlyWhereTheRulesHaveThem) {
    draw({"11", "11"});
    EXPECT_TRUE(control.hasSquareAtColumnRow(0, 1, CornerTopLeft));
    EXPECT_TRUE(control.hasSquareAtColumnRow(1, 1, CornerTopRight));
    EXPECT_TRUE(control.hasSquareAtColumnRow(1, 0, CornerBottomRight));
    EXPECT_TRUE(control.hasSquareAtColumnRow(0, 0, CornerBottomLeft));
    // As a top left corner, (0, 0) would need two more cells in row -1, below the board.
    EXPECT_FALSE(control.hasSquareAtColumnRow(0, 0, CornerTopLeft));
    Cof_MatchSquare = 1;
    EXPECT_TRUE(control.checkEnableMatchChain().empty());
    EXPECT_FALSE(control.isExistCouldMatchs());
}

TEST_F(MatchDetectionTest, aRunMayWaitForItsLastPieceToLand) {
    Cof_NormalMatchWaitDrop = true;
    draw({"1111"});
    Pieces* last = pool->getPiecesWithPos(3, 0);
    last->setDropState(DropStateMoving);
    // Three pieces at rest would be a run already, but with the switch on the list holds it back
    // while the fourth falls. The yes or no query still says true, so the two disagree until the
    // piece has landed and the chain comes with all four.
    EXPECT_TRUE(control.checkEnableMatchChain().empty());
    EXPECT_TRUE(control.isExistCouldMatchs());
    last->setDropState(DropStateNone);
    ASSERT_EQ(control.checkEnableMatchChain().size(), 1u);
    EXPECT_EQ(control.checkEnableMatchChain()[0]->getPiecesList().size(), 4u);
}

} // namespace
