#include "board/match/MatchControl.h"

void MatchControl::handleJellyCakeBombDelayMatch(JellyCakeBombMatchDelay*, float) {} // not built yet
void MatchControl::handleJellyBombBombDelayMatch(JellyBombBombMatchDelay*, float) {} // not built yet
