#pragma once

#include "board/model/BoardTypes.h"

#include <cstddef>
#include <vector>

class BlockBase;
class ItemBase;
class MatchDataPool;
class Pieces;

// What several element controls need.

// Appends the cells in play that hold this element, in the order of the board's record.
void addCellsInPlay(MatchDataPool* pool, MyElement element, std::vector<CoordinateInt>& out);

// Nobody works on the piece and nothing lies over it, so an element may take or change it.
bool isPiecesFree(MatchDataPool* pool, const Pieces* piece);

// Until it is released, the piece that an element changes neither falls nor matches, and nobody else takes
// it.
void reservePiece(Pieces* piece);
void releasePiece(BlockBase* piece);

// The source next to a cell to which an element has spread; NoCell when there is none.
CoordinateInt findSourceBeside(MatchDataPool* pool, const CoordinateInt& cell,
                               const std::vector<CoordinateInt>& sources);

// Scores an item that goes without a hit, counts it for its mission and tells of it.
void rewardItem(ItemBase* item);

// Visits a record from which a visit may take the block that it is at; the next one then moves up.
template <class Visit>
void eachRemovable(const std::vector<BlockBase*>& blocks, Visit visit) {
    for (size_t i = 0; i < blocks.size();) {
        const size_t count = blocks.size();
        visit(blocks[i]);
        if (blocks.size() == count) ++i;
    }
}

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
