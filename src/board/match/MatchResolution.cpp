#include "board/match/MatchControl.h"

void MatchControl::handleNormalMatches() {}                     // not built yet
void MatchControl::processMatchChains(const MatchChainList&) {} // not built yet
ItemBase* MatchControl::tryMakePiecesMatch(Pieces*, const MatchInfoDef&) {
    return {};
} // not built yet
void MatchControl::piecesIntoMatchStart(Pieces*, const MatchInfoDef&) {} // not built yet
void MatchControl::itemIntoMatchStart(ItemBase*, const MatchInfoDef&) {} // not built yet
ItemBase* MatchControl::tryMatchFlyAtColumnRow(int, int, const MatchInfoDef&) {
    return {};
} // not built yet
void MatchControl::setPiecesCombieFirst(Pieces*) {}                   // not built yet
void MatchControl::resetCombieFirst() {}                              // not built yet
void MatchControl::increaseCombineStatistic(PiecesEffectType, int) {} // not built yet
bool MatchControl::isTreatPiecesNoneWithMatch(const Pieces*) {
    return {};
} // not built yet
void MatchControl::updateElementMatchState(float) {}                     // not built yet
void MatchControl::updatePiecesMatchState(Pieces*, float) {}             // not built yet
void MatchControl::updateItemMatchState(MatchItem*, ItemBase*, float) {} // not built yet
void MatchControl::updatePiecesCombineState(float) {}                    // not built yet
void MatchControl::handleEffectPiecesMatchRecord() {}                    // not built yet
