// The part of the refill by cell moves that leads pieces through portals: the piece comes out of the exit
// while a copy of it slides away behind the entrance.

#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"

#include <cmath>

void DropControlV2::piecesIntoTransmit(Pieces* piece, const CoordinateInt& entrance) {
    const CoordinateInt direction = m_pool->getMoveDirection(entrance.column, entrance.row);
    Pieces* copy = copyForTransmit(piece, entrance + direction,
                                   m_pool->pointForColumnRow(entrance.column, entrance.row));
    copy->setMirroringPieces(piece);
    copy->setMoveDirection(direction);
    if (const ItemBase* attached = attachedItemOf(entrance, piece)) copyAttachedItem(attached, copy);

    MsgTransmitStart msg;
    msg.entrance = m_pool->getItems(entrance.column, entrance.row)->getFixedTypeItem(EleTransmitIn);
    msg.exit = m_pool->getItems(piece->getColumn(), piece->getRow())->getFixedTypeItem(EleTransmitOut);
    MsgDispatch::getInstance()->postMsg(msg);
}

// A copy is as far from its last cell as the real piece is from the exit, and goes when that arrives.
void DropControlV2::updateTransmitCopyPiecesMove() {
    for (size_t i = 0; i < m_pool->transmitCopies.size();) {
        BlockBase* block = m_pool->transmitCopies[i];
        if (block->getBlockType() != BlockTypePieces) {
            ++i;
            continue;
        }
        auto* copy = static_cast<Pieces*>(block);
        const Pieces* piece = copy->getMirroringPieces();
        if (!piece || !piece->isMatchStateNone() || piece->isDropStateNone() || piece->getArriveTargetPos()) {
            dropTransmitCopy(copy); // what sat on it stood behind it in the list
            continue;
        }
        const MatchVec2 position = piece->getCurrentPos();
        const MatchVec2 target = m_pool->pointForColumnRow(piece->getColumn(), piece->getRow());
        const float distance = std::hypot(target.x - position.x, target.y - position.y);
        const MatchVec2 last = m_pool->pointForColumnRow(copy->getColumn(), copy->getRow());
        const auto [columnStep, rowStep] = copy->getMoveDirection();
        copy->setCurrentPos({last.x - distance * static_cast<float>(columnStep),
                             last.y - distance * static_cast<float>(rowStep)});
        ++i;
    }
}
