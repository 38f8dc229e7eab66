#include "level/elements/ElementTools.h"

#include "board/model/MatchDataPool.h"

bool isCellInPlay(MatchDataPool* pool, int column, int row) {
    return pool->isMatchZoneColumnRow(column, row, true) && pool->isMatchValidAtColumnRow(column, row);
}

void addCellsInPlay(MatchDataPool* pool, MyElement element, std::vector<CoordinateInt>& out) {
    for (const BlockBase* block : pool->getElementList(element))
        if (isCellInPlay(pool, block->getColumn(), block->getRow())) out.push_back(block->getCell());
}

bool isPiecesFree(MatchDataPool* pool, const Pieces* piece) {
    return piece && piece->isMatchStateNone() && !piece->getBeInSwapping() && !piece->getBeInCombining() &&
           !piece->isBeEffectMatchLocked() &&
           !pool->getItems(piece->getColumn(), piece->getRow())->isHaveTopOrderItem();
}

CoordinateInt findSourceBeside(MatchDataPool* pool, const CoordinateInt& cell,
                               const std::vector<CoordinateInt>& sources) {
    std::vector<CoordinateInt> neighbours;
    pool->getSingleRoundPos(cell, neighbours, false);
    for (const CoordinateInt& neighbour : neighbours)
        if (MatchDataPool::isContainCoordinate(sources, neighbour)) return neighbour;
    return NoCell;
}

int drawStart(int count) {
    return MatchDataPool::RandomInt(0, count - 1);
}
