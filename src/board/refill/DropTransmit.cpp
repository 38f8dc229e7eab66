// The part of the falling refill that leads pieces through portals: the piece falls out of the exit while
// a copy of it sinks into the entrance.

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"

// Gives null when the partner cell is not on the board; `checkTransmitDrop` tests for that before
// a passage starts, and later steps look the entrance up again through the exit.
ItemTransmit* DropControl::entranceOf(const ItemTransmit* exit) const {
    const int column = exit->getPartnerColumn();
    const int row = exit->getPartnerRow();
    if (!MatchDataPool::isValidColumnRow(column, row)) return nullptr;
    return static_cast<ItemTransmit*>(m_pool->getItems(column, row)->getFixedTypeItem(EleTransmitIn));
}

void DropControl::updateTransmit(float dt) {
    for (const BlockBase* block : m_pool->getElementList(EleTransmitOut)) {
        const auto* exit = static_cast<const ItemTransmit*>(block);
        if (!exit->getIsTransmiting()) continue;
        const ItemTransmit* entrance = entranceOf(exit);
        Pieces* copy = entrance->getTransmitingPieces();
        Pieces* piece = exit->getTransmitingPieces();
        if (!copy || !piece) continue;
        // The real piece falls by the ordinary rules, and the copy is only placed to match, so
        // both halves stay in step.
        updateFixedPiecesDrop(piece, dt);
        const float above =
            piece->getCurrentPos().y - m_pool->pointForColumnRow(exit->getColumn(), exit->getRow()).y;
        const MatchVec2 mouth = m_pool->pointForColumnRow(entrance->getColumn(), entrance->getRow());
        // What has come out of the exit has to be gone at the entrance. With tiles 80 high, the
        // piece starts 80 above the exit's centre and the copy on the mouth; when 30 are left, the
        // copy has sunk by 50.
        copy->setCurrentPos({mouth.x, mouth.y - (Cof_TileHeight - above)});
        // A piece falling into the entrance's cell takes this speed when it closes up to the copy.
        copy->setSpeedY(piece->getSpeedY());
        if (!piece->isMatchStateNone()) continue;
        movedPieces.push_back(copy);
        movedPieces.push_back(piece);
    }
}

// Runs before the other starts of an update, so a portal has first claim on its exit's cell. An
// entrance passes one piece at a time, and room is tested at the exit, where the piece will be.
void DropControl::checkTransmitDrop() {
    for (BlockBase* block : m_pool->getElementList(EleTransmitOut)) {
        auto* exit = static_cast<ItemTransmit*>(block);
        if (!isNeedFillColumnRow(exit->getColumn(), exit->getRow())) continue;
        ItemTransmit* entrance = entranceOf(exit);
        if (!entrance || entrance->getIsTransmiting()) continue;
        Pieces* piece = m_pool->getPiecesWithPos(entrance->getColumn(), entrance->getRow());
        if (piece && piecesCouldDropDown(piece) && hasRoomFor(piece, exit->getCell()))
            startTransmit(piece, entrance, exit);
    }
}

void DropControl::startTransmit(Pieces* piece, ItemTransmit* entrance, ItemTransmit* exit) {
    // Looked up by the entrance's cell, so it has to happen before the piece is moved out of that
    // cell.
    ItemBase* attached = attachedItemOf(entrance->getCell(), piece);
    const auto [column, row] = exit->getCell();
    movePiecesInGrid(piece, column, row);
    // The piece jumps to one row above the exit and falls into the exit's cell from there.
    piece->setCurrentPos(m_pool->pointForColumnRow(column, row + 1));
    piecesIntoDropping(piece, DropTypeVertical, true);
    exit->setTransmitingPieces(piece);

    Pieces* copy =
        copyForTransmit(piece, NoCell, m_pool->pointForColumnRow(entrance->getColumn(), entrance->getRow()));
    // `fixedVecticalDropPosAndSpeed` ignores anything below that is not falling vertically, so
    // without the type the next piece would not keep clear of the copy.
    copy->setDropType(piece->getDropType());
    copy->setSpeedY(piece->getSpeedY());
    movedPieces.push_back(copy);
    entrance->setTransmitingPieces(copy);
    if (attached) {
        // The exit shows the original item and the entrance its copy, just as with the piece
        // itself.
        exit->addTransmitingItem(attached);
        entrance->addTransmitingItem(copyAttachedItem(attached, copy));
    }
    entrance->setIsTransmiting(true);
    exit->setIsTransmiting(true);
}

void DropControl::checkTransmitEnd() {
    for (BlockBase* block : m_pool->getElementList(EleTransmitOut)) {
        auto* exit = static_cast<ItemTransmit*>(block);
        if (!exit->getIsTransmiting()) continue;
        Pieces* piece = exit->getTransmitingPieces();
        const bool moves = piece && !piece->isDropStateNone();
        // The passage lasts while the piece is falling towards the exit's cell. It ends when the
        // piece stops there, claims a cell further on, or no longer exists.
        if (moves && piece->getCell() == exit->getCell()) continue;

        ItemTransmit* entrance = entranceOf(exit);
        // The copy is reached through the entrance, so it is dropped before the loop below empties
        // both ends.
        dropTransmitCopy(entrance->getTransmitingPieces());
        for (ItemTransmit* end : {entrance, exit}) {
            end->setTransmitingPieces({});
            end->clearTransmitingItems();
            end->setIsTransmiting(false);
        }
        if (piece) droppingPieces.push_back(piece); // one that has stopped leaves the list at once
    }
}
