/*
 * Grows marshmallow by at most one item per act, either a lump in a cell near an existing one or a
 * net on a lump's cell. decide reads and resets the pool's record of struck and created
 * marshmallow, and act draws which kind is tried first. Both kinds use the same test for the piece
 * in the cell. The new item is marked as growing and held, and release clears that mark.
 */
#include "level/elements/MarshmallowControl.h"

#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ElementTools.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int NetFirst = 50; // of 0 to 99: up to here a net is tried first, above it a lump

} // namespace

void MarshmallowControl::decide() {
    if (!m_pool->getHadMarshmallowMatched() && m_pool->getCreateMarshmallowNum() < 1) {
        m_needDiffusion = true;
        return;
    }
    // No growth this time. Both values are reset, or they would hold back the next decision as
    // well.
    m_pool->setHadMarshmallowMatched(false);
    m_pool->setCreateMarshmallowNum(0);
}

bool MarshmallowControl::act() {
    m_needDiffusion = false;
    return tryCreateMarshmallow();
}

void MarshmallowControl::release(BlockBase* block) {
    static_cast<ItemSpreading*>(block)->setIsGrowing(false);
}

bool MarshmallowControl::tryCreateMarshmallow() {
    if (!m_pool->checkElementExistInRecord(EleMarshmallowLump)) return false;
    // The limit is inclusive: a draw of 50 tries the net first, 51 the lump. The second kind is
    // tried only when the first finds no cell, so one call never creates both.
    if (MatchDataPool::RandomInt(0, 99) <= NetFirst) return checkCreateNewLevel2() || checkCreateNewLevel1();
    return checkCreateNewLevel1() || checkCreateNewLevel2();
}

bool MarshmallowControl::checkCreateNewLevel1() {
    std::vector<CoordinateInt> sources;
    addCellsInPlay(m_pool, EleMarshmallowLump, sources);
    std::vector<CoordinateInt> cells;
    m_pool->getMultipleRoundPos(sources, cells, m_pool->getExistFenceThisRound());
    std::erase_if(cells, [&](const CoordinateInt& cell) {
        // A cell has room for one item under its piece; an ice cake there must stay.
        return !marshmallowCouldCreateAtColumnRow(cell.column, cell.row) ||
               m_pool->getItems(cell.column, cell.row)->isHaveBottomOrderItem();
    });
    if (cells.empty()) return false;
    const CoordinateInt cell = cells[static_cast<size_t>(drawStart(static_cast<int>(cells.size())))];

    MsgMarshmallowSpread msg;
    msg.created = static_cast<ItemBase*>(
        m_pool->createElementAtColumnRow(cell.column, cell.row, EleMarshmallowLump, 1, 0, 0, 0, 0));
    static_cast<ItemSpreading*>(msg.created)->setIsGrowing(true);
    holdUntilSettled(msg.created, Cof_Time_MarshmallowSpread);
    // Where all marshmallow has to go, a new lump raises the mission's target by 1, so that the
    // target keeps pace with the growth. A net in checkCreateNewLevel2 leaves the target alone.
    if (m_pool->getNeedRemoveAllMarshmallow())
        GameDirector::getInstance()->addMissionTargetNum(MissionMarshmallow, 1);
    const CoordinateInt from = findSourceBeside(m_pool, cell, sources);
    // Without a source beside the new lump, msg.source is left as the message was constructed.
    if (from != NoCell)
        msg.source = m_pool->getItems(from.column, from.row)->getFixedTypeItem(EleMarshmallowLump);
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

bool MarshmallowControl::checkCreateNewLevel2() {
    const auto& lumps = m_pool->getElementList(EleMarshmallowLump);
    const int found = randomCyclicScan(static_cast<int>(lumps.size()), [&](int index) {
        const BlockBase* lump = lumps[static_cast<size_t>(index)];
        return marshmallowCouldCreateAtColumnRow(lump->getColumn(), lump->getRow());
    });
    // A negative index means that no lump lies under a suitable piece; the caller may then still
    // try a new lump.
    if (found < 0) return false;
    const auto [column, row] = lumps[static_cast<size_t>(found)]->getCell();
    MsgMarshmallowGrow msg;
    msg.item = static_cast<ItemBase*>(
        m_pool->createElementAtColumnRow(column, row, EleMarshmallowNet, 1, 0, 0, 0, 0));
    static_cast<ItemSpreading*>(msg.item)->setIsGrowing(true);
    holdUntilSettled(msg.item, Cof_Time_MarshmallowSpread);
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

bool MarshmallowControl::marshmallowCouldCreateAtColumnRow(int column, int row) {
    if (!m_pool->isCellInPlay(column, row)) return false;
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return isPiecesFree(m_pool, piece) && piece->isDropStateNone() && !piece->isCollectionTypePieces();
}
