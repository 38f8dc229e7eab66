#include "level/elements/ElementTools.h"

#include "board/model/MatchDataPool.h"

bool isCellInPlay(MatchDataPool* pool, int column, int row) {
    return pool->isMatchZoneColumnRow(column, row, true) && pool->isMatchValidAtColumnRow(column, row);
}

int drawStart(int count) {
    return MatchDataPool::RandomInt(0, count - 1);
}
