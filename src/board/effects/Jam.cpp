#include "board/match/MatchControl.h"

void MatchControl::tryCreateJamAtColumnRow(int, int, bool) {}                // not built yet
void MatchControl::tryCreateJamWithPos(const std::vector<CoordinateInt>&) {} // not built yet
bool MatchControl::handleNormalMatchCreateJam(const std::vector<CoordinateInt>&) {
    return {};
} // not built yet
void MatchControl::handleEffectMatchCreateJam(int, int, MatchInfoDef*, bool) {} // not built yet
void MatchControl::handleHorVerMatchStart(int, int, LineMatchDelay*) {}         // not built yet
