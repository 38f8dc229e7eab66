#include "board/match/MatchControl.h"

void MatchControl::effectFishPiecesMatch(PiecesType, int, int, ObjectId) {} // not built yet
FishRoundMatchDelay* MatchControl::fishRoundMatch(int, int, FishMixType) {
    return {};
} // not built yet
FishMatchDelay* MatchControl::strikeFishFly(std::vector<FishFlyInfo>&, const FishRoundMatchDelay*) {
    return {};
} // not built yet
void MatchControl::swap_effectFishWithHorVerMatch(Pieces*, Pieces*, Pieces*) {}    // not built yet
void MatchControl::swap_effectFishWithFishMatch(Pieces*, Pieces*, Pieces*) {}      // not built yet
void MatchControl::swap_effectFishWithBombMatch(Pieces*, Pieces*, Pieces*) {}      // not built yet
void MatchControl::handleFishDelayMatch(FishMatchDelay*, float) {}                 // not built yet
void MatchControl::handleFishRoundDelayMatch(FishRoundMatchDelay*, float) {}       // not built yet
void MatchControl::handleFishWithLineDelayMatch(FishWithLineMatchDelay*, float) {} // not built yet
void MatchControl::handleFishWithFishDelayMatch(FishWithFishMatchDelay*, float) {} // not built yet
void MatchControl::handleFishWithBombDelayMatch(FishWithBombMatchDelay*, float) {} // not built yet
