#include "board/match/MatchControl.h"

bool MatchControl::picesChameleon() {
    return {};
} // not built yet
void MatchControl::piecesChameleonType_1(std::vector<Pieces*>&) {} // not built yet
void MatchControl::piecesChameleonType_2(std::vector<Pieces*>&) {} // not built yet
