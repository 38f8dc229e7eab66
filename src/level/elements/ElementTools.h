#pragma once

#include <cstdint>
#include <vector>

class BlockBase;
class MatchDataPool;

// What most element controls need: their items on the board, the test of a cell, a fair pick.

// The recorded blocks of a kind, in recording order; empty when the kind isn't recorded.
const std::vector<BlockBase*>& elementList(MatchDataPool* pool, int element);

// Inside the current match zone and not under a curtain.
bool isCellInPlay(MatchDataPool* pool, int column, int row);

// A block of the board by its object id, or null when it has left. `element` names the record list
// to search for an item; for a piece it isn't looked at.
BlockBase* findBlock(MatchDataPool* pool, int element, std::uint64_t id);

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
