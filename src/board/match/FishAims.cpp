/*
 * Finds the cell at which a fish aims, with a separate search for each sort of goal. A search
 * gathers its candidates from the records or by going through the match zone, and mostly tries
 * them in a circle from a random start until one passes its tests. NoCell stands for a search
 * without result, so that a caller can go on to another. The searches build on each other: a
 * curtain leads to the search for pieces of its colour, a creator of collectables to the search
 * for elements.
 */
#include "board/items/Furniture.h"
#include "board/items/MultiCellItems.h"
#include "board/items/TimedItems.h"
#include "board/match/FishControl.h"
#include "board/model/MatchDataPool.h"
#include "board/model/PiecesElements.h"

#include <algorithm>

// What a fish can aim at, kind by kind.

namespace {

// Goes round the list from a drawn entry on and returns the first cell that `find` answers. An empty list
// takes its draw from the stream, too.
template <class List, class Find>
CoordinateInt findInCircle(const List& list, Find find) {
    const int count = static_cast<int>(list.size());
    // With 4 entries and a start of 2 the order is 2, 3, 0, 1, so no entry is tried twice. For an
    // empty list RandomInt gets -1 as its upper limit and must cope with that.
    const int start = MatchDataPool::RandomInt(0, count - 1);
    for (int i = 0; i < count; ++i)
        if (const CoordinateInt cell = find(list[static_cast<size_t>((start + i) % count)]); cell != NoCell)
            return cell;
    return NoCell;
}

template <class Visit>
void visitMatchZone(Visit visit) {
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
            visit(CoordinateInt{column, row});
}

// The part has something left that a hit could take.
bool isItemMultiLinkBeTargetEnable(const ItemMultiLink* part) {
    switch (part->getElementType()) {
    case EleJellyCake:
    case EleFruitDish:
    case EleJellyBomb:
    case EleSafeBox:
        return part->getItemLevel() > 0;
    case ElePotion: {
        // Each part of a potion looks at its own entry of the list; PiecesColourless marks one
        // with nothing left to hit.
        const auto* potion = static_cast<const ItemPotion*>(part);
        return potion->getPotionTypeList()[static_cast<size_t>(potion->getSortIndex())] != PiecesColourless;
    }
    case EleCollectionCreator:
        return static_cast<const ItemCollectionCreator*>(part)->getRemainCollectionCreateNum() > 0;
    default:
        return true;
    }
}

// A hit on the item's cell gets the search for `element` further.
bool isWorthAHit(const MatchDataPool* pool, const ItemBase* item, MyElement element) {
    if (element == EleBearInHoney) { // freed by what happens to the honey over it
        const ItemBase* honey = pool->getItems(item->getColumn(), item->getRow())->getFixedTypeItem(EleHoney);
        return honey && honey->itemNeedEffectMatch();
    }
    if (!item->itemNeedEffectMatch()) return false;
    // The casts trust that `element` names the item's kind. The ice cakes gathered for
    // EleBearBottomIce are of another kind, but they end in the default branch, which casts
    // nothing.
    switch (element) {
    case EleMushroom:
        return item->getItemLevel() >= 2;
    case EleEgg:
        return static_cast<const ItemEgg*>(item)->getFreezeRound() <= 0;
    case EleCatNest:
        return static_cast<const ItemCatNest*>(item)->getExistCat();
    default:
        return true;
    }
}

// The items that stand for an element; for a bear, the ice cakes that hide it.
std::vector<const ItemBase*> itemsToAimAt(const MatchDataPool* pool, MyElement element) {
    const auto isOpen = [&](const CoordinateInt& cell) { return pool->isCellInPlay(cell.column, cell.row); };
    std::vector<const ItemBase*> items;
    for (const BlockBase* block : pool->getElementList(element)) {
        const auto* item = static_cast<const ItemBase*>(block);
        if (element == EleBearBottomIce) {
            // One bear can give several goals, one for each of its cells that is in play and still
            // has an ice cake.
            for (const CoordinateInt& cell :
                 static_cast<const ItemBearBottomIce*>(item)->getHoldPositionList())
                if (isOpen(cell))
                    if (const ItemBase* ice =
                            pool->getItems(cell.column, cell.row)->getFixedTypeItem(EleIceCake))
                        items.push_back(ice);
        } else if (!isOpen(item->getCell())) {
            continue;
        } else if (item->getIsMultiLinkItem()) {
            // BoardCheck expects only the real part in the records, so the others are reached
            // through it. The test above looked at the recorded item's cell and decides for all
            // parts together.
            for (const ItemMultiLink* part : static_cast<const ItemMultiLink*>(item)->getAllObject())
                if (isItemMultiLinkBeTargetEnable(part)) items.push_back(part);
        } else {
            items.push_back(item);
        }
    }
    return items;
}

} // namespace

CoordinateInt FishControl::findTargetPosWithElement(MyElement element) {
    if (const PiecesType kind = piecesOfElement(element); kind != PiecesColourless) {
        const CoordinateInt cell = findTargetPosWithPiecesType(kind);
        // Without a free yellow piece the search goes on to eggs. It calls itself once at most, as
        // the second call asks for EleEgg.
        return cell == NoCell && element == EleYellow ? findTargetPosWithElement(EleEgg) : cell;
    }
    // Leaves before findInCircle, so an element that has no record costs no random draw.
    if (!pool->checkElementExistInRecord(element)) return NoCell;
    return findInCircle(itemsToAimAt(pool, element), [&](const ItemBase* item) {
        return isWorthAHit(pool, item, element) && isFree(item->getCell()) ? item->getCell() : NoCell;
    });
}

CoordinateInt FishControl::findTargetPosWithPiecesType(PiecesType kind) {
    const std::vector<Pieces*> pieces = findFixedTypePiecesForFish(kind);
    if (pieces.empty()) return NoCell;
    return findInCircle(
        pieces, [&](const Pieces* piece) { return isFree(piece->getCell()) ? piece->getCell() : NoCell; });
}

std::vector<Pieces*> FishControl::findFixedTypePiecesForFish(PiecesType kind) const {
    std::vector<Pieces*> pieces;
    visitMatchZone([&](const CoordinateInt& cell) {
        Pieces* piece = pool->getPiecesWithPos(cell.column, cell.row);
        // Pieces in the middle of a match or locked by an effect are left out, and so are gifts,
        // whatever their colour.
        if (piece && piece->getPiecesType() == kind && piece->isMatchStateNone() &&
            piece->getPiecesEffectType() != EffectGift && !piece->isBeEffectMatchLocked())
            pieces.push_back(piece);
    });
    return pieces;
}

// A creator of collectables first, then a cover that holds one, then what lies in the way of one.
CoordinateInt FishControl::findTargetPosWithMissionCollect() {
    if (pool->getElementCountInMatchZone(EleCollectionCreator) > 0)
        if (const CoordinateInt cell = findTargetPosWithElement(EleCollectionCreator); cell != NoCell)
            return cell;

    std::vector<CoordinateInt> collectables;
    std::vector<CoordinateInt> covered;
    visitMatchZone([&](const CoordinateInt& cell) {
        const Pieces* piece = pool->getPiecesWithPos(cell.column, cell.row);
        if (!piece || !piece->isCollectionTypePieces() || !piece->isMatchStateNone()) return;
        collectables.push_back(cell);
        // A covered collectable is itself a goal, for the sake of its cover. An open one is not,
        // and its cell is excluded, which keeps randomTargetPosWhole off it too.
        if (pool->getItems(cell.column, cell.row)->isHaveTopOrderItem())
            covered.push_back(cell);
        else
            exclude(cell);
    });
    const auto ifFree = [&](const CoordinateInt& cell) { return isFree(cell) ? cell : NoCell; };
    if (!covered.empty())
        if (const CoordinateInt cell = findInCircle(covered, ifFree); cell != NoCell) return cell;
    // Covered collectables are in this list as well, so what lies below them is tried once no
    // cover is free.
    return findInCircle(collectables,
                        [&](const CoordinateInt& cell) { return findTargetPosBelowCollectable(cell); });
}

CoordinateInt FishControl::findTargetPosBelowCollectable(const CoordinateInt& collectable) {
    std::vector<CoordinateInt> preferred;
    std::vector<CoordinateInt> others;
    const auto examine = [&](const CoordinateInt& cell) {
        // A cell with neither a piece nor an item to hit goes into no list, though the way past it
        // is still followed.
        const MatchItem* stack = pool->getItems(cell.column, cell.row);
        const Pieces* piece = pool->getPiecesWithPos(cell.column, cell.row);
        if (stack->isHaveFishFirstMatchTarget() || (piece && piece->isFishFirstMatchTarget()))
            preferred.push_back(cell);
        else if (piece || stack->isHaveNeedEffectMatchItem())
            others.push_back(cell);
    };
    auto [column, row] = collectable;
    if (pool->isEndPosInMoveLine(column, row)) {
        if (const CoordinateInt cell = findValidSlatMoveTargetPos(column, row); cell != NoCell) examine(cell);
    } else {
        // The call takes the cell and writes the next one of the way into the same variables. They
        // are copies, so the collectable's own position stays as it was.
        while (pool->findTargetColumnRow(column, row, column, row) && pool->isCellInPlay(column, row))
            examine({column, row});
    }
    const auto ifFree = [&](const CoordinateInt& cell) { return isFree(cell) ? cell : NoCell; };
    // A free preferred cell wins over the others, however near those are to the collectable.
    const CoordinateInt cell = findInCircle(preferred, ifFree);
    return cell != NoCell ? cell : findInCircle(others, ifFree);
}

// Where a piece that can fall no further could still slide to.
CoordinateInt FishControl::findValidSlatMoveTargetPos(int column, int row) {
    const CoordinateInt fall = pool->getMoveDirection(column, row);
    return findInCircle(SlantDirectionList, [&](const CoordinateInt& step) {
        const CoordinateInt cell = CoordinateInt{column, row} + step;
        // For a fall of (0,-1) the step (1,-1) gives 0 + 1 = 1 and counts as ahead, while (1,1)
        // gives -1 and is dropped.
        const bool isAhead = step.column * fall.column + step.row * fall.row == 1;
        const bool isOpen = pool->isExistTileMatchZone(cell.column, cell.row) &&
                            pool->isMatchValidAtColumnRow(cell.column, cell.row);
        // A cell whose own fall runs exactly the opposite way is refused.
        return isAhead && isOpen && pool->getMoveDirection(cell.column, cell.row) != -fall ? cell : NoCell;
    });
}

// Where the fish could bring jam; else any cell without it.
CoordinateInt FishControl::findTargetPosWithNoneJam() {
    std::vector<CoordinateInt> open;
    std::vector<CoordinateInt> blocked;
    visitMatchZone([&](const CoordinateInt& cell) {
        const MatchItem* stack = pool->getItems(cell.column, cell.row);
        if (!pool->getTile(cell.column, cell.row) || stack->isHaveFixedItem(EleJam) || !isFree(cell)) return;
        const Pieces* piece = pool->getPiecesWithPos(cell.column, cell.row);
        const bool stopsJam = stack->isHaveBreakJamSpread() || (piece && piece->isBreakJamSpread());
        (stopsJam ? blocked : open).push_back(cell);
    });
    // Cells that stop jam serve only if there is no other at all; the two lists are never mixed in
    // one draw.
    const std::vector<CoordinateInt>& cells = open.empty() ? blocked : open;
    if (cells.empty()) return NoCell;
    return cells[static_cast<size_t>(MatchDataPool::RandomInt(0, static_cast<int>(cells.size()) - 1))];
}

CoordinateInt FishControl::findTargetPosWithCurtain() {
    for (const BlockBase* block : pool->getElementList(EleCurtain)) {
        const auto* curtain = static_cast<const ItemCurtain*>(block);
        // A curtain with nothing left to collect is skipped. For the rest the aim is a piece of
        // the colour it collects, not the curtain itself.
        if (curtain->getCollectCount() <= 0) continue;
        if (const CoordinateInt cell = findTargetPosWithPiecesType(curtain->getCollectType()); cell != NoCell)
            return cell;
    }
    return NoCell;
}

CoordinateInt FishControl::findTargetPosWithOtherFixedEle() {
    std::vector<MyElement> elements;
    // fishOtherTargetOrder sets only the sequence round the circle. The start is drawn among the
    // recorded elements, so the first of them has no priority.
    for (const MyElement element : MatchDataPool::fishOtherTargetOrder)
        if (pool->checkElementExistInRecord(element)) elements.push_back(element);
    return findInCircle(elements, [&](MyElement element) { return findTargetPosWithElement(element); });
}

// When fish are on their way to every cell, two may share one.
CoordinateInt FishControl::randomTargetPosWhole() {
    std::vector<CoordinateInt> cells;
    visitMatchZone([&](const CoordinateInt& cell) {
        const bool isFilled = !pool->getItems(cell.column, cell.row)->isNotAnyOrderItem() ||
                              pool->getPiecesWithPos(cell.column, cell.row);
        if (isFilled && pool->getTile(cell.column, cell.row) && !isExcluded(cell)) cells.push_back(cell);
    });
    CoordinateInt last = NoCell;
    const CoordinateInt cell = findInCircle(cells, [&](const CoordinateInt& candidate) {
        // If all cells are reserved, the one before the start remains here: with 4 cells and a
        // start of 2 that is cell 1. Without any cells it stays NoCell.
        last = candidate;
        return isReserved(candidate) ? NoCell : candidate;
    });
    return cell != NoCell ? cell : last;
}

// The last resort passes over excluded cells too. It runs through the cell codes between two corners of the
// match zone, which on an oversize board touches cells above and below it.
CoordinateInt FishControl::forceRandomNotEmptyTargetPos() {
    const int first = MatchDataPool::getEncodeColumnRow(MZ_StartColumn, MZ_StartRow);
    const int count = MatchDataPool::getEncodeColumnRow(MZ_EndColumn, MZ_EndRow) - first + 1;
    const int start = MatchDataPool::RandomInt(0, count - 1);
    for (int i = 0; i < count; ++i) {
        CoordinateInt cell;
        // The codes wrap round within the range: with 100 codes and a start of 98, the third try
        // is `first` itself.
        MatchDataPool::getDecodeColumnRow(first + (start + i) % count, cell.column, cell.row);
        if (pool->getTile(cell.column, cell.row) &&
            !pool->getItems(cell.column, cell.row)->isHavePiecesOrderItem())
            return cell;
    }
    return NoCell;
}
