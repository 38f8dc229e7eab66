#include "board/match/MatchControl.h"

HorizontalMatchDelay* MatchControl::effectHorizontalPiecesMatch(int, int, EffectSwapEnum, MatchWayEnum) {
    return {};
} // not built yet
VerticalMatchDelay* MatchControl::effectVerticalPiecesMatch(int, int, EffectSwapEnum, MatchWayEnum) {
    return {};
} // not built yet
void MatchControl::handleHorizontalDelayMatch(HorizontalMatchDelay*, float) {} // not built yet
void MatchControl::handleVerticalDelayMatch(VerticalMatchDelay*, float) {}     // not built yet
