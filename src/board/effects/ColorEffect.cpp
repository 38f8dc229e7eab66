#include "board/match/MatchControl.h"

bool MatchControl::isPiecesCouldAimedByColorEffect(const Pieces*) const {
    return {};
} // not built yet
PiecesType MatchControl::getColorAimPiecesType(bool, bool) {
    return {};
} // not built yet
ColorMatchDelay* MatchControl::effectColorPiecesMatch(Pieces*, PiecesType) {
    return {};
} // not built yet
void MatchControl::handleColorDelayMatch(ColorMatchDelay*, float) {} // not built yet
