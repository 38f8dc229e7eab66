#include "LevelText.h"
#include "board/match/MatchControl.h"
#include "level/play/LevelPlayer.h"
#include "refill_kit.h"

#include <random>

namespace {

// Boards by chance, pieces struck at any moment: the refill always comes to rest on a sound board, and plays
// the same game again from the same seed.
template <class Control>
class RefillGamesTest : public RefillTest<Control> {
protected:
    using Test = RefillTest<Control>;

    int below(int count) { return static_cast<int>(dice() % static_cast<unsigned>(count)); }
    CoordinateInt anyCell() { return {below(TotalNumColumns), below(TotalNumRows)}; }

    void furnish() {
        Test::start(3 + below(7), 3 + below(7));
        for (int i = below(8); i > 0; --i) {
            const auto [column, row] = anyCell();
            this->pool->removeTile(column, row);
        }
        for (int i = below(6); i > 0; --i)
            place(EleSnowCake);
        for (int i = below(4); i > 0; --i)
            place(EleVine);
        for (int i = below(6); i > 0; --i)
            place(EleFence, 1 + below(4));
        // A column may lead sideways at its foot.
        if (std::is_same_v<Control, DropControlV2> && below(2))
            for (int column = below(TotalNumColumns); column < TotalNumColumns - 1; ++column)
                this->addElement(column, 0, EleTileDirection, 1, 2);
        addPortal();
        for (int column = 0; column < TotalNumColumns; ++column)
            if (this->pool->getTile(column, TotalNumRows - 1))
                this->addElement(column, TotalNumRows - 1, ElePiecesCreate, DropColors);
        this->pool->setExistFenceThisRound(true);
        this->pool->elementDropControl[EleWalnut] = {EleWalnut, 1, 0, 4, {{1, 1}, {2, 2}}};
    }

    void place(MyElement element, int option = 0) {
        const auto [column, row] = anyCell();
        if (this->pool->getTile(column, row) && this->pool->getItems(column, row)->isNotAnyOrderItem())
            this->addElement(column, row, element, 1, option);
    }

    // From the foot of one column to the head of the cells over another one's foot.
    void addPortal() {
        const CoordinateInt entrance{0, 0}, exit{TotalNumColumns - 1, TotalNumRows / 2};
        if (below(2) && this->pool->getTile(0, 0) && this->pool->getTile(exit.column, exit.row) &&
            this->pool->getMoveDirection(0, 0) == DirectionDown) {
            this->pool->removeTile(exit.column, exit.row + 1);
            Test::addPortal(entrance, exit);
        }
    }

    // Strikes pieces at rest and in the air, then waits for the end.
    void playRound() {
        for (int strike = below(12); strike > 0; --strike) {
            const auto [column, row] = anyCell();
            this->clear(column, row);
            for (int frames = below(6); frames > 0; --frames)
                this->frame();
        }
        ASSERT_GT(this->settle(), 0);
        ASSERT_EQ(BoardCheck(*this->pool).findFaults(), "");
    }

    std::vector<std::string> play(unsigned seed) {
        dice.seed(seed);
        furnish();
        MatchDataPool::setChessBoardSeed(seed);
        for (int round = 0; round < 4 && !this->HasFatalFailure(); ++round)
            playRound();
        return this->board();
    }

    std::mt19937 dice;
};

using Controls = testing::Types<DropControl, DropControlV2>;
TYPED_TEST_SUITE(RefillGamesTest, Controls);

TYPED_TEST(RefillGamesTest, ComeToRestAndRepeat) {
    for (unsigned seed = 1; seed <= 150 && !this->HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const auto first = this->play(seed);
        EXPECT_EQ(this->play(seed), first);
    }
}

// The first swap of two pieces without effects: what specials do to each other is no matter of the refill.
bool swapPlainPieces(LevelPlayer& player) {
    for (const MatchSwap& swap : GameDirector::getInstance()->getMatchControl()->getAllSwapEnableData()) {
        const Pieces* first = swap.firstPieces;
        const Pieces* second = swap.secondPieces;
        if (first && second && first->isEffectNone() && second->isEffectNone())
            return player.swap(first->getCell(), second->getCell());
    }
    return false;
}

// Whole levels, where matches clear the cells: the board is looked at whenever it rests.
TEST(RefillInLevels, PlaysWithEitherRefill) {
    LevelText level;
    level.with("missionLimit", "[0,5,1000,2000,3000]").with("transmit", "[[0,0,4,4,1]]");
    level.element(4, 5, "2,0").element(6, 6, "16,1").element(2, 3, "15,2");
    // These travel with their pieces, one of them through the portal.
    level.element(0, 1, "53,2").element(0, 4, "24,2").element(4, 6, "24,1").element(5, 7, "53,1");
    for (const bool cellMoves : {false, true}) {
        Cof_SetShippedConfig();
        if (cellMoves) {
            useCellMoves();
            level.element(7, 0, "45,1,2"); // pieces leave this cell to the right
        }
        for (uint64_t seed = 1; seed <= 10; ++seed) {
            SCOPED_TRACE("seed " + std::to_string(seed));
            uint64_t signature = 0;
            for (int run = 0; run < 2; ++run) {
                LevelPlayer player;
                ASSERT_TRUE(player.start(level.text(), seed)) << player.getError();
                while (!player.isOver() && swapPlainPieces(player)) {
                }
                EXPECT_EQ(player.getError(), "");
                EXPECT_GT(GameDirector::getInstance()->getMoveStep(), 0);
                if (run == 0) signature = player.getSignature();
                EXPECT_EQ(player.getSignature(), signature);
                GameDirector::getInstance()->exitGame();
            }
        }
    }
}

} // namespace
