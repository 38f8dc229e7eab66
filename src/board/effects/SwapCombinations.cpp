#include "board/match/MatchControl.h"

void MatchControl::increaseEffectSwapWaitMatch(std::unique_ptr<MatchSwap>) {}             // not built yet
void MatchControl::effectPiecesSwapToMatch(MatchSwap*) {}                                 // not built yet
void MatchControl::piecesIntoMatchOfSwapEffect(Pieces*, MatchTypeEnum, EffectSwapEnum) {} // not built yet
void MatchControl::swap_effectHorWithVerMatch(Pieces*, Pieces*, Pieces*) {}               // not built yet
void MatchControl::swap_effectBombWithHorVerMatch(Pieces*, Pieces*, Pieces*) {}           // not built yet
void MatchControl::swap_effectBombWithBombMatch(Pieces*, Pieces*) {}                      // not built yet
bool MatchControl::isPiecesCouldDoubleClickMatch(const Pieces*) const {
    return {};
} // not built yet
bool MatchControl::tryClickEffectPiecesMatch(Pieces*) {
    return {};
} // not built yet
void MatchControl::increaseEffectDoubleClickWaitMatch(Pieces*) {}                  // not built yet
void MatchControl::handleEffectSwapMatches(bool&) {}                               // not built yet
void MatchControl::handleEffectDoubleClickMatches(bool&) {}                        // not built yet
void MatchControl::handleLineWithLineDelayMatch(LineWithLineMatchDelay*, float) {} // not built yet
void MatchControl::handleBombWithLineDelayMatch(BombWithLineMatchDelay*, float) {} // not built yet
void MatchControl::handleBombWithBombDelayMatch(BombWithBombMatchDelay*, float) {} // not built yet
