#include "board/match/MatchControl.h"

void MatchControl::detectPossibleSwaps() {} // not built yet
MatchSwap* MatchControl::randomSwapOnce() {
    return {};
} // not built yet
bool MatchControl::initPieces() {
    return {};
} // not built yet
bool MatchControl::randomInitialChessBoard(std::vector<Pieces*>&) {
    return {};
} // not built yet
bool MatchControl::shuffle(std::vector<Pieces*>&) {
    return {};
} // not built yet
std::vector<Pieces*> MatchControl::randomAddPiecesEffect(std::vector<std::pair<int, int>>&,
                                                         const std::vector<CoordinateInt>*) {
    return {};
} // not built yet
bool MatchControl::isCouldAddPiecesEffect(int, int) const {
    return {};
} // not built yet
