#include "board/match/MatchControl.h"

bool MatchControl::piecesCouldMatchByNormal(const Pieces*, bool) const {
    return {};
} // not built yet
MatchChainList MatchControl::detectHorizontalMatches() const {
    return {};
} // not built yet
MatchChainList MatchControl::detectVerticalMatches() const {
    return {};
} // not built yet
MatchChainList MatchControl::detectSquareMatches() const {
    return {};
} // not built yet
bool MatchControl::combineChain(MatchChain*, MatchChain*) {
    return {};
} // not built yet
bool MatchControl::checkSamePiecesWithChain(const MatchChain*, const MatchChain*) {
    return {};
} // not built yet
MatchChainList MatchControl::checkEnableMatchChain() const {
    return {};
} // not built yet
bool MatchControl::isExistCouldMatchs() const {
    return {};
} // not built yet
bool MatchControl::hasChainAtColumnRow(int, int) const {
    return {};
} // not built yet
bool MatchControl::isCouldIntoChain(int, int, PiecesType) const {
    return {};
} // not built yet
bool MatchControl::hasSquareAtColumnRow(int, int, SquareCornerTypeEnum) const {
    return {};
} // not built yet
