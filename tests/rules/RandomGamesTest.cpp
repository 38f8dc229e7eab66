/*
 * Plays random games through the game director and looks for errors the player reports. One number
 * seeds the dice, and the dice choose the settings, the level and each action, so the same number
 * leads back to the same game. A game starts a level, then takes turns between one action and a
 * run, until it is over, an error shows up or 40 turns have passed. Levels that are refused at the
 * start don't fail a game, but their share is limited at the end.
 */
#include "RandomLevel.h"
#include "level_kit.h"
#include "refill_kit.h"

#include <cstdlib>

namespace {

// Whole games of levels made by chance, played by chance: swaps, taps, boosters, continues, and the level
// started again while pieces fall. The board is checked whenever it rests. RANDOM_GAMES sets how many games
// each case plays; the seed in a failure repeats the game alone: RANDOM_SEED.
class RandomGamesTest : public testing::TestWithParam<int> {
protected:
    static uint64_t setting(const char* name, uint64_t otherwise) {
        const char* text = std::getenv(name);
        return text ? std::strtoull(text, nullptr, 10) : otherwise;
    }

    static void tuneByChance(Dice& dice) {
        // The settings are global and outlive a game. Without this reset the choices of one game
        // would leak into the next, and its seed alone would not repeat it.
        Cof_SetShippedConfig();
        if (dice.once(2)) useCellMoves();
        if (dice.once(4)) Cof_EffectWithColor = 2;
        if (dice.once(6)) Cof_MatchSquare = 1;
        if (dice.once(6)) Cof_SwapInMatching = 1;
    }

    void play(uint64_t seed) {
        Dice dice(seed);
        tuneByChance(dice);
        const std::string level = randomLevel(dice);
        if (!start(level, seed)) return;
        for (int turn = 0; turn < 40 && player.getError().empty(); ++turn) {
            // Up to turn 20 a finished game is continued. The turn is tested first because
            // continueWith() acts on the game and must not be called when the game is to end
            // anyway.
            if (player.isOver() && (turn > 20 || !player.continueWith(3))) break;
            if (dice.once(15)) {
                swapByChance(dice);
                for (int frames = dice.below(120); frames > 0; --frames)
                    director().matchGameLoop(LevelPlayer::FrameTime);
                // The level is the same but its seed moves with the turn: seed 100001 restarted at
                // turn 7 runs with 100008.
                if (!start(level, seed + static_cast<uint64_t>(turn))) return;
            }
            act(dice);
            player.run();
            if (shown) std::puts(boardText(*director().getMatchDataPool()).c_str());
        }
        EXPECT_EQ(player.getError(), "");
    }

    // Chance may draw a level that can't begin; it must say so.
    bool start(const std::string& level, uint64_t seed) {
        if (player.start(level, seed)) return true;
        EXPECT_EQ(player.getError(), director().getLoadError());
        ++refused;
        return false;
    }

    static GameDirector& director() { return *GameDirector::getInstance(); }

    static void swapByChance(Dice& dice) {
        const auto& swaps = director().getMatchControl()->getAllSwapEnableData();
        // Dice::below() divides by its argument, so an empty list must not reach it.
        if (swaps.empty()) return;
        const MatchSwap& swap = swaps[static_cast<size_t>(dice.below(static_cast<int>(swaps.size())))];
        if (!swap.firstPieces || !swap.secondPieces) return;
        const CoordinateInt from = swap.firstPieces->getCell();
        const CoordinateInt to = swap.secondPieces->getCell();
        director().trySwapPieces(from.column, from.row, to.column, to.row);
    }

    void act(Dice& dice) {
        // Braces fix the order of the two draws, column before row; as arguments of a plain call
        // they could be drawn either way round.
        const CoordinateInt cell{dice.between(S_StartColumn, S_EndColumn),
                                 dice.between(S_StartRow, S_EndRow)};
        // Numbers 0 to 5 are one special action each and the other 18 of 24 are swaps, so three
        // turns in four are ordinary play.
        const int action = dice.below(24);
        if (shown) std::printf("action %d at %d, %d\n", action, cell.column, cell.row);
        switch (action) {
        case 0:
            return director().useHammerItem(cell.column, cell.row);
        case 1:
            return director().useCrossMatchItem(cell.column, cell.row);
        case 2:
            return director().useShuffleItem();
        case 3:
            return director().useForceSwapItem(cell.column, cell.row, cell.column, cell.row + 1);
        case 4: {
            std::vector<std::pair<int, int>> effects{{EffectBomb, 1}, {EffectColor, 1}, {EffectFish, 1}};
            director().randomChangeToEffectPieces(effects, nullptr);
            return;
        }
        case 5:
            player.tap(cell);
            return;
        default:
            swapByChance(dice);
        }
    }

    LevelPlayer player;
    bool shown = false; // the board after each turn
    int refused = 0;
};

TEST_P(RandomGamesTest, AreSound) {
    // A missing variable, a 0 and text that is no number all give 0 here and lead to the normal
    // series.
    if (const uint64_t seed = setting("RANDOM_SEED", 0)) {
        shown = true;
        return play(seed);
    }
    const uint64_t games = setting("RANDOM_GAMES", 15);
    for (uint64_t game = 0; game < games && !HasFailure(); ++game) {
        // Case 3, game 4 gets seed 300005. The cases don't overlap up to 100000 games each, and no
        // seed is 0, which would mean "none" to RANDOM_SEED.
        const uint64_t seed = static_cast<uint64_t>(GetParam()) * 100000 + game + 1;
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::fprintf(stderr, "game %llu\n", static_cast<unsigned long long>(seed)); // a crash tells no seed
        play(seed);
    }
    // Of 15 games 3 starts may be refused, restarts included. With fewer than 5 games the division
    // gives 0 and none may be.
    EXPECT_LE(static_cast<uint64_t>(refused), games / 5);
}

INSTANTIATE_TEST_SUITE_P(Chance, RandomGamesTest, testing::Range(0, 20));

} // namespace
