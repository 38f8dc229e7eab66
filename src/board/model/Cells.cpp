/*
 * Keeps the items of one cell in layers: single places for bottom, pieces and top, and a list for
 * items that can share the cell. An item's order type picks its layer on adding and again on
 * removal, so it must not change in between. The queries ask the places that are filled, or search
 * the list by element or fence side. The cell owns what it holds and deletes it at the end, so an
 * item that moves elsewhere must be taken out first.
 */
#include "board/model/Cells.h"

#include "board/items/Covers.h"
#include "board/items/Furniture.h"

#include <algorithm>

MatchItem::~MatchItem() {
    for (ItemBase* item : getWholeItems())
        delete item;
}

// A single place is overwritten without deleting its former item, so the caller has to deal with
// that one beforehand. The list ignores an item it already holds.
void MatchItem::addItem(ItemBase* item) {
    switch (item->getOrderType()) {
    case ItemOrderList:
        if (std::ranges::find(orderZeroItems, item) == orderZeroItems.end()) orderZeroItems.push_back(item);
        break;
    case ItemOrderBottom:
        bottomItem = item;
        break;
    case ItemOrderPieces:
        piecesItem = item;
        break;
    case ItemOrderTop:
        topItem = item;
        break;
    }
}

void MatchItem::addItems(const std::vector<ItemBase*>& items) {
    for (ItemBase* item : items)
        addItem(item);
}

// Only takes the item out; deleting it is up to the caller. A place is emptied only if it holds
// this very item, so a successor in the same layer stays.
bool MatchItem::removeItem(ItemBase* item) {
    if (!item) return false;
    if (item->getOrderType() == ItemOrderList) return std::erase(orderZeroItems, item) > 0;
    for (ItemBase** layer : {&bottomItem, &piecesItem, &topItem})
        if (*layer == item) {
            *layer = nullptr;
            return true;
        }
    return false;
}

// Hands the three single places to the caller, bottom first, and leaves them empty. Items in the
// list, such as fences, stay with the cell.
void MatchItem::removeAwayWithTransBoard(std::vector<ItemBase*>& out) {
    for (ItemBase** layer : {&bottomItem, &piecesItem, &topItem})
        if (*layer) out.push_back(std::exchange(*layer, nullptr));
}

std::vector<ItemBase*> MatchItem::getWholeItems() const {
    std::vector<ItemBase*> all;
    for (ItemBase* item : {bottomItem, piecesItem, topItem})
        if (item) all.push_back(item);
    all.insert(all.end(), orderZeroItems.begin(), orderZeroItems.end());
    return all;
}

// Answers for the single places only: ItemOrderList gives false even when the list holds items.
bool MatchItem::isHaveFixedOrderTypeItem(int order) const {
    switch (order) {
    case ItemOrderBottom:
        return bottomItem;
    case ItemOrderPieces:
        return piecesItem;
    case ItemOrderTop:
        return topItem;
    default:
        return false;
    }
}

// If several layers hold the element, the pieces layer wins, then top, then bottom, and the list
// comes last.
ItemBase* MatchItem::getFixedTypeItem(MyElement element) const {
    for (ItemBase* item : {piecesItem, topItem, bottomItem})
        if (item && item->getElementType() == element) return item;
    return inList(element);
}

ItemBase* MatchItem::inList(MyElement element) const {
    const auto found = std::ranges::find(orderZeroItems, element, &ItemBase::getElementType);
    return found == orderZeroItems.end() ? nullptr : *found;
}

bool MatchItem::isHaveOccupyTerrain() const {
    return (piecesItem && piecesItem->getIsOccupyTerrain()) || (topItem && topItem->getIsOccupyTerrain());
}

bool MatchItem::isHaveForbidPiecesDrop() const {
    return topItem && topItem->getIsForbidPiecesDrop();
}

// A cover whose level has reached 0 no longer prevents a match, even while it is still in its
// place.
bool MatchItem::isHaveForbidPiecesNormalMatch() const {
    return topItem && topItem->getIsForbidPiecesNormalMatch() && topItem->getItemLevel() > 0;
}

bool MatchItem::isHaveOverCoverPieces() const {
    return topItem && topItem->getIsOverCoverPieces();
}

bool MatchItem::isHaveNeedEffectMatchItem() const {
    return (topItem && topItem->itemNeedEffectMatch()) || (piecesItem && piecesItem->itemNeedEffectMatch()) ||
           (bottomItem && bottomItem->itemNeedEffectMatch());
}

bool MatchItem::isHaveBreakJamSpread() const {
    return (topItem && topItem->getBreakJamSpread()) || (piecesItem && piecesItem->getBreakJamSpread()) ||
           (bottomItem && bottomItem->getBreakJamSpread());
}

bool MatchItem::isHaveFishFirstMatchTarget() const {
    return (topItem && topItem->isFishFirstMatchTarget()) ||
           (piecesItem && piecesItem->isFishFirstMatchTarget()) ||
           (bottomItem && bottomItem->isFishFirstMatchTarget());
}

bool MatchItem::isHavePiecesCreate() const {
    return inList(ElePiecesCreate);
}

bool MatchItem::isHaveTransmitOut() const {
    return inList(EleTransmitOut);
}

bool MatchItem::isHaveCollectionHole() const {
    return inList(EleCollectionHole);
}

ItemFence* MatchItem::getItemFence(const CoordinateInt& side) const {
    for (ItemBase* item : orderZeroItems) {
        // The type must be checked before the cast, as the list also holds items that are not
        // fences.
        if (item->getItemType() != ItemTypeFence) continue;
        auto* fence = static_cast<ItemFence*>(item);
        if (fence->getDirectionType() == side) return fence;
    }
    return nullptr;
}

ItemBase* MatchItem::getClickRespondItemAtColumnRow(int, int) const {
    if (topItem && topItem->isMatchStateNone()) {
        // A cover at rest takes the click. One attached to a piece does so only if that piece
        // exists and is not falling; otherwise nothing responds, and piecesItem is not tried.
        if (!topItem->isAttachPieces()) return topItem;
        const Pieces* attached = piecesUnder(topItem);
        return attached && attached->isDropStateNone() ? topItem : nullptr;
    }
    // Reached only without a cover, or while the cover is not at rest.
    return piecesItem && piecesItem->isMatchStateNone() ? piecesItem : nullptr;
}

MatchTile::MatchTile(int column, int row) {
    setColumn(column);
    setRow(row);
}

// Adding an index again changes nothing, so the list keeps the order in which the lines were first
// added.
void MatchTile::setBelongLineIndex(int index) {
    if (std::ranges::find(belongLineIndexList, index) == belongLineIndexList.end())
        belongLineIndexList.push_back(index);
}
