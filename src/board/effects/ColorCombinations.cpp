#include "board/match/MatchControl.h"

void MatchControl::swap_effectColorWithNormalMatch(Pieces*, Pieces*, PiecesType) {} // not built yet
void MatchControl::swap_effectColorWithEffectMatch(Pieces*, Pieces*, PiecesType) {} // not built yet
void MatchControl::swap_effectColorWithEffectColorMatch(Pieces*, Pieces*) {}        // not built yet
void MatchControl::handleColorWithNormalEffectDelayMatch(ColorWithNormalEffectDelay*, float) {
} // not built yet
void MatchControl::handleColorWithColorDelayMatch(ColorWithColorMatchDelay*, float) {} // not built yet
