#include "board/refill/DropControl.h"

bool RefillControl::isNeedFillColumnRow(int, int) const {
    return {};
} // not built yet
bool RefillControl::isCouldPassPieces(int, int) const {
    return {};
} // not built yet
bool RefillControl::piecesCouldDropDown(const Pieces*) const {
    return {};
} // not built yet
bool RefillControl::isAllAtRest() const {
    return {};
} // not built yet
void RefillControl::movePiecesInGrid(Pieces*, int, int) {} // not built yet
Pieces* RefillControl::copyForTransmit(const Pieces*, const CoordinateInt&, const MatchVec2&) {
    return {};
} // not built yet
ItemBase* RefillControl::copyAttachedItem(const ItemBase*, Pieces*) {
    return {};
} // not built yet
ItemBase* RefillControl::attachedItemOf(const CoordinateInt&, const Pieces*) const {
    return {};
} // not built yet
void RefillControl::dropTransmitCopy(BlockBase*) {} // not built yet
