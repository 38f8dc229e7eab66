#include "board/match/MatchControl.h"

void MatchControl::increaseDelayMatch(std::unique_ptr<MatchEffectDelay>) {} // not built yet
BlockBase* MatchControl::fixedPosHappenEffectMatch(MatchInfoDef&, int, int, bool) {
    return {};
} // not built yet
void MatchControl::updateEffectDelayMatch(float) {}          // not built yet
void MatchControl::handleEffect(MatchEffectDelay*, float) {} // not built yet
