#include "board/items/PiecesCreate.h"

#include <algorithm>

DropAvailableEnum transformElementTypeToDropAvailable(MyElement element) {
    switch (element) {
    case EleRed:
    case EleYellow:
    case EleOrange:
    case EleBlue:
    case EleGreen:
    case ElePurple:
        return DropColors;
    case EleCollectA:
    case EleCollectB:
        return DropCollectables;
    case EleLollipop:
        return DropLollipops;
    case EleChameleon:
        return DropChameleons;
    case EleWalnut:
        return DropWalnuts;
    case EleIceBox:
        return DropIceBoxes;
    case EleCoin:
        return DropCoins;
    default:
        return DropNothing;
    }
}

ItemPiecesCreate::ItemPiecesCreate(int column, int row)
    : ItemBase(ItemTypePiecesCreate, 0) {
    setCell(column, row);
}

void ItemPiecesCreate::setItemLevel(int mask) {
    ItemBase::setItemLevel(mask);
    for (size_t i = 0; i < m_kinds.size(); ++i) {
        m_kinds[i].allowed = mask & TotalDropAvailableList[i];
        if (m_kinds[i].allowed) m_kinds[i].request = Request{0, 0};
    }
}

ItemPiecesCreate::DropKind* ItemPiecesCreate::findKind(DropAvailableEnum kind) {
    const auto found = std::ranges::find(TotalDropAvailableList, kind);
    return found == TotalDropAvailableList.end() ? nullptr : &m_kinds[found - TotalDropAvailableList.begin()];
}

const ItemPiecesCreate::DropKind* ItemPiecesCreate::findKind(DropAvailableEnum kind) const {
    return const_cast<ItemPiecesCreate*>(this)->findKind(kind);
}

bool ItemPiecesCreate::checkDropAvailable(DropAvailableEnum kind) const {
    const DropKind* entry = findKind(kind);
    return entry && entry->allowed;
}

bool ItemPiecesCreate::checkCreateElementOnly(MyElement element) const {
    return transformElementTypeToDropAvailable(element) == getItemLevel();
}

bool ItemPiecesCreate::checkCreateElementAvailaable(MyElement element) const {
    const DropKind* entry = findKind(transformElementTypeToDropAvailable(element));
    if (!entry || !entry->allowed) return false;
    return !entry->request || m_createEleCount - entry->request->countThen >= entry->request->gap;
}

void ItemPiecesCreate::requestCreateElement(MyElement element, int gap) {
    DropKind* entry = findKind(transformElementTypeToDropAvailable(element));
    if (entry && entry->request) entry->request = Request{m_createEleCount, gap};
}
