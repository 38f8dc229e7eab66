#pragma once

#include "board/model/BoardTypes.h"
#include "tests/rig/screens/game.h"

// Playing a level by real touches, for tests, the gallery and the monkey:
//
//     game.toLevel(8);
//     level::awaitTurn(game);
//     level::makeGoodSwap(game);
//     level::win(game);
namespace rig::level {

// --- Getting there. The document takes the place of that map level's for the rest of the run ---

void enterDocument(Game& game, const std::string& document, int level = 30, int seed = 1);
void enterFile(Game& game, const std::string& name, int level = 30, int seed = 1); // "04_thin_ice"
void enterStage(Game& game, const std::string& name, int seed = 1); // a level of the pack: "21_egg_hunt"

// --- How it stands; all false outside a level ---

bool isPlayersTurn(); // the level runs unpaused, the board rests and no swap is under way
bool isOver();        // won or lost, also while a continue is offered

// What the nodes on the board show wrongly, a line for each: missing, left over, misplaced or with another
// picture. "" when the display is true to the board, as it must be a few seconds into every rest.
std::string displayFaults();

// --- Touches ---

engine::Vec2 pointOf(CoordinateInt cell);
void tapCell(Game& game, CoordinateInt cell);
void swipe(Game& game, CoordinateInt from, CoordinateInt to);

// --- Playing. Each throws when the level doesn't get there ---

bool awaitTurn(Game& game);    // past the banner or a cascade; false when the level is over instead
bool makeGoodSwap(Game& game); // the tutorial's, or else the best; no waiting. False: no swap was taken
bool playTurn(Game& game);     // both, and on to the next turn. Taps through a tutorial's texts
bool playToEnd(Game& game);    // up to game over; whether the level is won

void prolong(); // a target moves out of reach, and there are moves to spare

// Gives two neighbours in the upper middle of the board these effects, and swaps them; no waiting.
void swapSpecials(Game& game, PiecesEffectType first, PiecesEffectType second);

void meetTargets(Game& game); // by one more swap; returns when the win is booked and its bonus still to come

// One more swap, with which the targets are met or the last move is spent; they return at game over.
void win(Game& game);
void lose(Game& game);

} // namespace rig::level
