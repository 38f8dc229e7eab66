#include "board/refill/DropControl.h"

DropControlV2::DropControlV2(MatchDataPool* pool)
    : RefillControl(pool) {}         // not built yet
void DropControlV2::update(float) {} // not built yet
bool DropControlV2::handleComplete() {
    return true;
} // not built yet
PiecesType DropControlV2::kindOfFixedDrop(int) const {
    return {};
} // not built yet
void DropControlV2::startNewPieces(Pieces*, const ItemPiecesCreate*) {} // not built yet
void DropControlV2::updateMovePosUnlock(float) {}                       // not built yet
void DropControlV2::updatePiecesMove(float) {}                          // not built yet
bool DropControlV2::checkMovingPiecesArriveTargetPos(Pieces*, float) {
    return {};
} // not built yet
void DropControlV2::checkPiecesMove() {}        // not built yet
void DropControlV2::checkPiecesMoveInLines() {} // not built yet
void DropControlV2::checkPiecesCreate() {}      // not built yet
void DropControlV2::checkPiecesSlantFill() {}   // not built yet
bool DropControlV2::checkPiecesSlatMove(const std::vector<CoordinateInt>&, int, int) {
    return {};
} // not built yet
bool DropControlV2::checkMoveAtSourcePosBlockByFence(int, int) const {
    return {};
} // not built yet
void DropControlV2::piecesStartingMove(Pieces*, const CoordinateInt&) {} // not built yet
void DropControlV2::increaseMovePosLock(const CoordinateInt&) {}         // not built yet
void DropControlV2::checkPiecesOverMove(float) {}                        // not built yet
void DropControlV2::resumePiecesMovedOverJust() {}                       // not built yet
