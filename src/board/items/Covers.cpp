/*
 * Gives flies rules that turn on whether their level is below 2, and finds the piece under an item
 * that carries one.
 */
#include "board/items/Covers.h"

namespace {

constexpr int firstLevelThatSplits = 2;

} // namespace

bool ItemFly::itemNeedPiecesRoundMatch(PiecesType) const {
    return getItemLevel() < firstLevelThatSplits;
}

bool ItemFly::itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const {
    return ItemBase::itemNeedEffectRoundMatch(type, color) && getItemLevel() < firstLevelThatSplits;
}

bool ItemFly::isFishFirstMatchTarget() const {
    return ItemBase::isFishFirstMatchTarget() && !getNeedBreakDown();
}

bool ItemFly::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    if (getItemLevel() >= firstLevelThatSplits) {
        // The level stays at 2 or more here; the mark alone records the hit, and further hits are
        // refused while it is set.
        if (getNeedBreakDown()) return false;
        setNeedBreakDown(true);
        return true;
    }
    setItemLevel(getItemLevel() - 1);
    intoMatching(itemMatchProcessTime());
    return true;
}

Pieces* piecesUnder(const ItemBase* item) {
    // The casts rely on the type tag matching the class, and `item` must not be null.
    switch (item->getItemType()) {
    case ItemTypeFly:
        return static_cast<const ItemFly*>(item)->getAttachPieces();
    case ItemTypeIceBox:
        return static_cast<const ItemIceBox*>(item)->getAttachPieces();
    default:
        return nullptr;
    }
}
