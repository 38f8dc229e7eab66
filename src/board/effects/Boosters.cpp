#include "board/match/MatchControl.h"

bool MatchControl::checkHammerEnableAtColumnRow(int, int) const {
    return {};
} // not built yet
bool MatchControl::checkCrossMatchEnableAtColumnRow(int, int) const {
    return {};
} // not built yet
bool MatchControl::checkBombPropEnableAtColumnRow(int, int) const {
    return {};
} // not built yet
void MatchControl::useHammerMatchAtColumnRow(int, int) {} // not built yet
void MatchControl::useCrossMatchAtColumnRow(int, int) {}  // not built yet
void MatchControl::useBombPropAtColumnRow(int, int) {}    // not built yet
void MatchControl::useRandomMatchProp() {}                // not built yet
BombPropMatchDelay* MatchControl::effectBombPropMatch(int, int) {
    return {};
} // not built yet
void MatchControl::handleHammerMatch(bool&) {}                                      // not built yet
void MatchControl::handleCrossMatch(bool&) {}                                       // not built yet
void MatchControl::handleBombPropMatch(bool&) {}                                    // not built yet
void MatchControl::handleRandomPropMatch(bool&) {}                                  // not built yet
void MatchControl::handleBombPropDelayMatch(BombPropMatchDelay*, float) {}          // not built yet
void MatchControl::handleRandomMatchPropDelayMatch(RandomPropMatchDelay*, float) {} // not built yet
