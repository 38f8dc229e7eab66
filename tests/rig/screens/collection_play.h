#pragma once

#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "tests/rig/screens/game.h"

// Short cuts into the jigsaw and the cup, for their tests and their rows of the gallery.
namespace rig::collection {

// Announces the cycle, lights these pieces without the screen and leaves so many stars.
inline void prepareJigsaw(Game& game, const std::vector<int>& lit, int stars) {
    UserDataActivityJigsaw& jigsaw = *UserDataActivityJigsaw::getInstance();
    jigsaw.recordShowPostLayer();
    for (const int piece : lit) {
        jigsaw.addStar(DataJigsaw.pieces.at(piece).star);
        jigsaw.unlockPiece(piece);
        game.runUntil([piece] { return DataJigsaw.pieces.at(piece).lighted; });
    }
    jigsaw.addStar(stars);
}

inline void tapPiece(Game& game, int piece, double thenSeconds) {
    const int column = (piece - 1) % 4, row = (piece - 1) / 4;
    game.kit().tap(Game::find("gridNet")->toWorld({110 + 220.0f * float(column), 770 - 220.0f * float(row)}));
    game.run(thenSeconds);
}

// Joins the cup with this score, against rivals of whom the best ends with `bestRival`.
inline void joinCup(Game& game, int score, int bestRival) {
    UserDataActivitySorbelCup& cup = *UserDataActivitySorbelCup::getInstance();
    game.server().offer("events/cup")["best_score"] = bestRival;
    cup.tryChallenge(StageType_Normal, Game::save().getCurrentMaxUnlockLevel());
    while (DataSorbelCup.score < score)
        cup.challengeSuccess();
    game.settle();
}

inline void skipToCupResult(Game& game) {
    game.skip(game.server().event("cup").cycle().left + DataSorbelCup.time_for_resulting + 1);
}

} // namespace rig::collection
