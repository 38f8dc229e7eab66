#include "board/match/MatchControl.h"

BombMatchDelay* MatchControl::effectBombPiecesMatch(int, int) {
    return {};
} // not built yet
void MatchControl::handleBombDelayMatch(BombMatchDelay*, float) {}     // not built yet
void MatchControl::handleSingleDelayMatch(SingleMatchDelay*, float) {} // not built yet
