#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

// Effects that strike a set of cells at once, and the hit on a single cell.

// `offsets` holds pairs of a column and a row; `spared` is left out.
std::vector<CoordinateInt> MatchControl::cellsInPattern(const CoordinateInt& center,
                                                        const std::vector<int>& offsets,
                                                        const CoordinateInt& spared) const {
    std::vector<CoordinateInt> cells;
    for (size_t i = 0; i + 1 < offsets.size(); i += 2) {
        const CoordinateInt cell = center + CoordinateInt{offsets[i], offsets[i + 1]};
        if (cell != spared && m_pool->isExistTileMatchZone(cell.column, cell.row) &&
            m_pool->isMatchValidAtColumnRow(cell.column, cell.row))
            cells.push_back(cell);
    }
    return cells;
}

BombMatchDelay* MatchControl::effectBombPiecesMatch(int column, int row) {
    auto* bomb = startEffect<BombMatchDelay>(column, row, Cof_BombMatchWaitTime_1);
    lockCell(bomb->getOrigin());
    bomb->matchPosList = cellsInPattern(bomb->getOrigin(), Cof_Match_Bomb_Range, NoCell);
    bomb->getMatchInfo()->carryJam =
        m_pool->getItems(column, row)->isHaveFixedItem(EleJam) && !isJamStopped(column, row, false);
    MsgBombMatch msg;
    msg.column = column;
    msg.row = row;
    msg.cells = bomb->matchPosList;
    MsgDispatch::getInstance()->postMsg(msg);
    return bomb;
}

void MatchControl::handleBombDelayMatch(BombMatchDelay* bomb, float dt) {
    advanceArea(bomb, Cof_BombMatchWaitTime_2, dt);
}

// Strikes all cells, holds them for a while, then gives them and the origin back to the refill.
void MatchControl::advanceArea(AreaMatchDelay* area, float holdTime, float dt) {
    if (!area->countDown(dt)) return;
    if (area->getMatchProcessTag() == 0) {
        strikeCells(area->matchPosList, *area->getMatchInfo(),
                    StrikeFalling | StrikeHighlight | StrikeLock | StrikeFences);
        area->setMatchProcessTag(1);
        area->setDelayTime(holdTime);
    } else {
        unlockCell(area->getOrigin());
        unlockCells(area->matchPosList);
        area->setMatchComplete(true);
    }
}

void MatchControl::handleSingleDelayMatch(SingleMatchDelay* single, float dt) {
    if (!single->countDown(dt)) return;
    const auto [column, row] = single->getOrigin();
    strikeCell(single->getOrigin(), *single->getMatchInfo(), StrikeFalling);
    single->setMatchComplete(true);
    if (single->getMatchInfo()->matchType != MatchTypeMagicBox) return;
    m_pool->decreaseStateAtColumnRow(column, row, StateStrikeTarget, 1);
    if (single->getTargetPiecesID() > 0)
        if (Pieces* target = m_pool->getPiecesWithID(static_cast<ObjectId>(single->getTargetPiecesID())))
            target->decreaseDropLock(1);
}
