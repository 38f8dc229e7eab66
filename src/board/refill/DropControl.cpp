#include "board/refill/DropControl.h"

DropControl::DropControl(MatchDataPool* pool)
    : RefillControl(pool) {}       // not built yet
void DropControl::initData() {}    // not built yet
void DropControl::deleteData() {}  // not built yet
void DropControl::update(float) {} // not built yet
bool DropControl::handleComplete() {
    return true;
} // not built yet
PiecesType DropControl::kindOfFixedDrop(int) const {
    return {};
} // not built yet
void DropControl::startNewPieces(Pieces*, const ItemPiecesCreate*) {} // not built yet
void DropControl::updatePiecesDrop(float) {}                          // not built yet
void DropControl::updateFixedPiecesDrop(Pieces*, float) {}            // not built yet
void DropControl::fixedVecticalDropPosAndSpeed(Pieces*) {}            // not built yet
void DropControl::piecesIntoDropping(Pieces*, DropType, bool) {}      // not built yet
void DropControl::checkPiecesDrop() {}                                // not built yet
void DropControl::checkSlantDrop(int, int, int) {}                    // not built yet
void DropControl::checkPiecesCreate() {}                              // not built yet
