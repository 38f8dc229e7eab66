#pragma once

#include <vector>

class BlockBase;
class MatchDataPool;
enum MyElement : int;

// What most element controls need: their items on the board, the test of a cell, a fair pick.

// The recorded blocks of a kind, in recording order; empty when the kind isn't recorded.
const std::vector<BlockBase*>& elementList(MatchDataPool* pool, MyElement element);

// Inside the current match zone and not under a curtain.
bool isCellInPlay(MatchDataPool* pool, int column, int row);

// One draw from the board's random stream, made for an empty list too.
int drawStart(MatchDataPool* pool, int count);

// Draws a start index and goes once round the list from there; the first index that `accept` takes,
// or -1.
template <class Accept>
int randomCyclicScan(MatchDataPool* pool, int count, Accept accept) {
    const int start = drawStart(pool, count);
    for (int step = 0; step < count; ++step) {
        const int index = (start + step) % count;
        if (accept(index)) return index;
    }
    return -1;
}
