#pragma once

class MatchDataPool;

// What most element controls need: the test of a cell and a fair pick.

// Inside the current match zone and not under a curtain.
bool isCellInPlay(MatchDataPool* pool, int column, int row);

// One draw from the board's random stream, made for an empty list too.
int drawStart(int count);

// Draws a start index and goes once round the list from there; the first index that `accept` takes,
// or -1.
template <class Accept>
int randomCyclicScan(int count, Accept accept) {
    const int start = drawStart(count);
    for (int step = 0; step < count; ++step) {
        const int index = (start + step) % count;
        if (accept(index)) return index;
    }
    return -1;
}
