// The part of the falling refill that finds the pieces that start to fall in an update.

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/items/PiecesCreate.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"

#include <algorithm>
#include <cmath>

void DropControl::checkPiecesDrop() {
    checkTransmitDrop();
    checkVerticalDrop();
    checkPiecesCreate();
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        checkSlantDropInColumn(column);
    std::ranges::fill(cellNotSlidFrom, uint8_t{1});
}

// From the bottom up, so that a gap starts all that stand over it.
void DropControl::checkVerticalDrop() {
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row < S_EndRow; ++row) {
            if (!isNeedFillColumnRow(column, row)) continue;
            Pieces* above = m_pool->getPiecesWithPos(column, row + 1);
            if (!above || !piecesCouldDropDown(above) || isFenced(column, row + 1, DirectionDown) ||
                !hasRoomFor(above, {column, row}))
                continue;
            movePiecesInGrid(above, column, row);
            piecesIntoDropping(above, DropTypeVertical, false);
        }
}

void DropControl::checkPiecesCreate() {
    std::vector<ItemPiecesCreate*> creators;
    for (BlockBase* block : m_pool->getElementList(ElePiecesCreate)) {
        const auto [column, row] = block->getCell();
        if (isNeedFillColumnRow(column, row) && !isCouldPassPieces(column, row + 1))
            creators.push_back(static_cast<ItemPiecesCreate*>(block));
    }
    piecesCreateNew(creators);
}

// Looks for runs of empty cells that end under a blocked cell or the board's top: nothing can fall into
// them, so they are filled from the sides.
void DropControl::checkSlantDropInColumn(int column) {
    int bottomRow = S_StartRow;
    for (int row = S_StartRow; row <= S_EndRow; ++row) {
        const bool hasPieces = m_pool->getPiecesWithPos(column, row);
        if (!isCouldPassPieces(column, row)) {
            checkSlantDrop(column, row - 1, bottomRow);
            bottomRow = row + 1;
        } else if (isFenced(column, row, DirectionDown)) {
            checkSlantDrop(column, row - 1, bottomRow);
            bottomRow = hasPieces ? row + 1 : row;
        } else if (hasPieces || !cellNotSlidFrom[MatchDataPool::getEncodeColumnRow(column, row)] ||
                   m_pool->getExistStateAtColumnRow(column, row, StateDropLocked) ||
                   m_pool->getItems(column, row)->isHavePiecesCreate()) {
            bottomRow = row + 1;
        }
    }
    checkSlantDrop(column, S_EndRow, bottomRow);
}

// At most one piece slides into these cells, and the top one is served first.
void DropControl::checkSlantDrop(int column, int topRow, int bottomRow) {
    for (int row = topRow; row >= bottomRow; --row)
        if (isFedByTransmit(column, row) || isJustLeft(column, row) || slideInto({column, row})) return;
}

bool DropControl::isFedByTransmit(int column, int row) const {
    const auto* exit =
        static_cast<ItemTransmit*>(m_pool->getItems(column, row)->getFixedTypeItem(EleTransmitOut));
    return exit && m_pool->getPiecesWithPos(exit->getPartnerColumn(), exit->getPartnerRow()) &&
           isCouldPassPieces(exit->getPartnerColumn(), exit->getPartnerRow());
}

// Is a piece that left the cell, straight or aside, still close to it?
bool DropControl::isJustLeft(int column, int row) const {
    const float centre = m_pool->pointForColumnRow(column, row).y;
    const auto isNear = [&](int belowColumn, DropType leaving) {
        const Pieces* piece = m_pool->getPiecesWithPos(belowColumn, row - 1);
        return piece && piece->getDropType() == leaving &&
               std::abs(piece->getCurrentPos().y - centre) < Cof_SlantDropGapWithNeighbor;
    };
    return isNear(column, DropTypeVertical) || isNear(column + 1, DropTypeSlantRight) ||
           isNear(column - 1, DropTypeSlantLeft);
}

bool DropControl::slideInto(const CoordinateInt& target) {
    for (const CoordinateInt& offset : {DirectionUpRight, DirectionUpLeft}) {
        const CoordinateInt source = target + offset;
        Pieces* piece = m_pool->getPiecesWithPos(source.column, source.row);
        if (!piece || !piecesCouldDropDown(piece) || isSlantFenced(source, target) ||
            !hasRoomFor(piece, target) || !tryNoteSlide(piece))
            continue;
        cellNotSlidFrom[MatchDataPool::getEncodeColumnRow(source.column, source.row)] = 0;
        movePiecesInGrid(piece, target.column, target.row);
        piecesIntoDropping(piece, offset == DirectionUpLeft ? DropTypeSlantRight : DropTypeSlantLeft, false);
        return true;
    }
    return false;
}
