/*
 * Goes over a board at rest and collects a line of text for each thing that is out of order. Three
 * passes follow one another: locks and portal copies, the pieces of the grid, and the element
 * records compared with what stands on the board. They only read the pool and share one string, to
 * which each fault is added. In builds with BOARD_CHECK a non-empty result is logged and then ends
 * the program.
 */
#include "board/match/BoardCheck.h"

#include "base/log.h"
#include "board/items/ItemBase.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <map>

std::string BoardCheck::findFaults() {
    faults.clear();
    checkLocks();
    checkPieces();
    checkRecords();
    return faults;
}

void BoardCheck::atRest([[maybe_unused]] const MatchDataPool& pool) {
#ifdef BOARD_CHECK
    const std::string found = BoardCheck(pool).findFaults();
    if (found.empty()) return;
    engine::logLine("the board rests with faults:\n%s", found.c_str());
    std::abort();
#endif
}

void BoardCheck::checkLocks() {
    if (const int count = pool.globalDropLock.getCount()) complain("global drop lock %d", count);
    if (const int count = pool.globalSwapLock.getCount()) complain("global swap lock %d", count);
    // The index of a cell in cellStates is its code, which decodes to column and row. The kinds
    // count from 1, so kind - 1 is the slot of the lock.
    for (size_t code = 0; code < pool.cellStates.size(); ++code)
        for (const ChessBoardStateEnum kind : {StateDropLocked, StateStrikeTarget})
            if (const int count = pool.cellStates[code][kind - 1].getCount()) {
                int column = 0, row = 0;
                MatchDataPool::getDecodeColumnRow(static_cast<int>(code), column, row);
                complain("cell %d,%d state %d count %d", column, row, kind, count);
            }
    if (!pool.transmitCopies.empty()) complain("%zu copies left in portals", pool.transmitCopies.size());
}

void BoardCheck::checkPieces() {
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            const Pieces* piece = pool.getPiecesWithPos(column, row);
            if (!piece) continue;
            const auto fault = [&](const char* what) {
                complain("piece %llu of kind %d, effect %d at %d,%d: %s",
                         static_cast<unsigned long long>(piece->getObjUUID()), piece->getPiecesType(),
                         piece->getPiecesEffectType(), column, row, what);
            };
            // The grid and the piece each keep a position. Trial swaps in MatchControl change the
            // grid alone, so one that was not undone shows up here.
            if (piece->getCell() != CoordinateInt{column, row}) fault("thinks that it is elsewhere");
            if (piece->getCurrentPos() != pool.pointForColumnRow(column, row)) fault("is off its centre");
            if (piece->dropLock.getCount() || piece->swapLock.getCount() ||
                piece->beEffectMatchLock.getCount() || piece->isBeMatchLocked())
                fault("is still locked");
            if (!piece->getNormalMatchEnable()) fault("is barred from matching");
            if (!piece->isMatchStateNone() || !piece->isMatchRecoverStateNone() ||
                !piece->isDropStateNone() || piece->getBeInSwapping() || piece->getBeInCombining())
                fault("is not at rest");
        }
}

void BoardCheck::checkRecords() {
    std::map<const BlockBase*, int> recorded;
    for (const auto& list : pool.elementRecords)
        for (const BlockBase* block : list)
            ++recorded[block];

    // Ticks a block off. A kind whose recordIndex is 0 must not be listed, any other must be
    // listed exactly once: a count of 2 is a fault, and so is an expected block that is missing,
    // reported as 0 times.
    const auto standsHere = [&](const BlockBase* block) {
        const auto found = recorded.find(block);
        const bool listed = found != recorded.end();
        const bool expected = MatchDataPool::recordIndex(block->getElementType()) != 0;
        if (listed != expected || (listed && found->second != 1))
            complain("element %d at %d,%d is recorded %d times", block->getElementType(), block->getColumn(),
                     block->getRow(), listed ? found->second : 0);
        // Erased even after a complaint, so that the remainder holds only blocks that were not
        // ticked off.
        if (listed) recorded.erase(found);
    };
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            if (const Pieces* piece = pool.getPiecesWithPos(column, row)) standsHere(piece);
            for (const ItemBase* item : pool.getItems(column, row)->getWholeItems()) {
                if (item->getCell() != CoordinateInt{column, row})
                    complain("element %d at %d,%d thinks that it is elsewhere", item->getElementType(),
                             column, row);
                // What breaks outside the window is cleared away when the window gets there.
                if (!item->isMatchStateNone() && !pool.isMatchZoneColumnRow(column, row, true)) continue;
                // A multi-cell item is recorded through its real part alone; its followers would
                // be reported as missing.
                const bool isFollower =
                    item->getIsMultiLinkItem() && !static_cast<const ItemMultiLink*>(item)->isReality();
                if (!isFollower) standsHere(item);
            }
        }
    // The leftovers are only counted and not read, since a block that stands nowhere may no longer
    // exist.
    if (!recorded.empty()) complain("%zu recorded blocks stand nowhere", recorded.size());
}

void BoardCheck::complain(const char* format, ...) {
    char line[200];
    va_list values;
    va_start(values, format);
    // A line longer than 199 characters is cut, since vsnprintf keeps room for the closing zero.
    std::vsnprintf(line, sizeof line, format, values);
    va_end(values);
    faults += line;
    faults += '\n';
}
