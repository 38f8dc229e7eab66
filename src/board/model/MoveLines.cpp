// The part of the pool that knows how pieces travel: where each cell's piece goes, what feeds a cell, and
// the lines from where pieces stop up to where nothing feeds them.

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <functional>

namespace {

// Each portal that leaves a line in its middle can double their number.
constexpr size_t MostMoveLines = 256;

// Where the refills take a cell's next piece from: along the tiles' directions, or from straight above.
void findFeeders(const MatchDataPool& pool, const CoordinateInt& cell, bool falling,
                 std::vector<CoordinateInt>& out) {
    // findSourceColumnRow clears the list itself, while the falling branch below only appends, so
    // that branch needs an empty list from its caller.
    if (!falling) return pool.findSourceColumnRow(cell.column, cell.row, out);
    if (pool.isExistTile(cell.column, cell.row + 1)) out.push_back(cell + DirectionUp);
    for (const BlockBase* block : pool.getElementList(EleTransmitOut)) {
        const auto* exit = static_cast<const ItemTransmit*>(block);
        if (exit->getCell() == cell && pool.isExistTile(exit->getPartnerColumn(), exit->getPartnerRow()))
            out.push_back({exit->getPartnerColumn(), exit->getPartnerRow()});
    }
}

// Can a piece come back to a cell that it has left? Then it might never come to rest.
bool hasCircle(const MatchDataPool& pool, bool falling) {
    // OnTheWay marks the cells of the path being followed right now, and Done those whose feeders
    // were all followed without a circle. Meeting an OnTheWay cell again closes a circle; meeting
    // a Done one costs nothing more, so no cell is expanded twice.
    enum Mark { Unseen, OnTheWay, Done };
    std::vector<Mark> marks(static_cast<size_t>(TotalNumColumns * TotalNumRows), Unseen);
    const std::function<bool(const CoordinateInt&)> comesBack = [&](const CoordinateInt& cell) {
        // The reference stays valid through the recursion because marks is never resized.
        Mark& mark = marks[static_cast<size_t>(MatchDataPool::getEncodeColumnRow(cell.column, cell.row))];
        if (mark != Unseen) return mark == OnTheWay;
        mark = OnTheWay;
        std::vector<CoordinateInt> feeders;
        findFeeders(pool, cell, falling, feeders);
        // std::cref hands any_of a reference, which spares a copy of the std::function at each
        // step down.
        if (std::ranges::any_of(feeders, std::cref(comesBack))) return true;
        mark = Done;
        return false;
    };
    // The search starts from every tile, not just from the final cells: a closed circle has no
    // end, so no move line would lead to it.
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row)
            if (pool.isExistTile(column, row) && comesBack({column, row})) return true;
    return false;
}

} // namespace

CoordinateInt MatchDataPool::getMoveDirection(int column, int row) const {
    const MatchTile* tile = getTile(column, row);
    return tile ? tile->getTileDirection() : CoordinateInt{};
}

bool MatchDataPool::isStartPosInMoveLine(int column, int row) const {
    const MatchTile* tile = getTile(column, row);
    return tile && tile->getIsStartPosInLine();
}

bool MatchDataPool::isEndPosInMoveLine(int column, int row) const {
    const MatchTile* tile = getTile(column, row);
    return tile && tile->getIsEndPosInLine();
}

// Relies on the end and portal tags that setTotalMoveLine puts on the tiles. On false the two
// outputs are left untouched.
bool MatchDataPool::findTargetColumnRow(int column, int row, int& outColumn, int& outRow) const {
    const MatchTile* tile = getTile(column, row);
    if (!tile || tile->getIsEndPosInLine()) return false;
    CoordinateInt target = CoordinateInt{column, row} + tile->getTileDirection();
    // The neighbour comes first and the portal only when there is none. A tile at column 3, row 5
    // that points down leads to row 4; without a tile there, a portal entrance leads to its
    // partner's cell instead.
    if (!isExistTile(target.column, target.row)) {
        if (!tile->getExistTransmitIn()) return false;
        target = tile->getPartnerTransmitOutPos();
    }
    outColumn = target.column;
    outRow = target.row;
    return true;
}

void MatchDataPool::findSourceColumnRow(int column, int row, std::vector<CoordinateInt>& out) const {
    out.clear();
    const MatchTile* tile = getTile(column, row);
    if (!tile) return;
    // The portal's entrance goes in first, so findMoveLine continues the current line through the
    // portal and gives the neighbours lines of their own.
    if (tile->getexistTransmitOut()) out.push_back(tile->getPartnerTransmitInPos());
    for (const CoordinateInt& direction : RoundDirectionList) {
        const CoordinateInt source = CoordinateInt{column, row} + direction;
        if (!isExistTile(source.column, source.row)) continue;
        // A neighbour feeds this cell when it points back along the way we looked: the one above,
        // at (0, 1), must point (0, -1).
        const bool pointsHere = getMoveDirection(source.column, source.row) == -direction;
        // Two tiles that point at each other would feed one another for ever. Neither counts as a
        // source here, and findFinalPosList makes both of them ends.
        const bool headOn = tile->getTileDirection() == direction;
        if (pointsHere && !headOn && !getItems(source.column, source.row)->isHaveFixedItem(EleRoadFinal))
            out.push_back(source);
    }
}

void MatchDataPool::findFinalPosList(std::vector<CoordinateInt>& out) const {
    const auto isFinal = [&](int column, int row) {
        if (getItems(column, row)->isHaveFixedItem(EleRoadFinal)) return true;
        const MatchTile* tile = getTile(column, row);
        // A portal entrance passes its pieces on, so it is no end even where its direction leads
        // off the tiles.
        if (!tile || tile->getExistTransmitIn()) return false;
        const CoordinateInt next = CoordinateInt{column, row} + tile->getTileDirection();
        return !isExistTile(next.column, next.row) ||
               getMoveDirection(next.column, next.row) == -tile->getTileDirection();
    };
    // The list is not cleared here; the containment test keeps out cells that the caller had
    // already put in.
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row)
            if (isFinal(column, row) && !isContainCoordinate(out, column, row)) out.push_back({column, row});
}

// A cell with several sources ends the path so far: the first source goes on with it, each other one
// starts a line that repeats it.
void MatchDataPool::findMoveLine(int column, int row, std::vector<Line>& lines) const {
    // Stopping only beyond the limit leaves at least 257 lines, so the total in setTotalMoveLine
    // exceeds it as well and the fault gets set.
    if (lines.size() > MostMoveLines) return; // the level will be refused
    const CoordinateInt cell{column, row};
    // Only the first call for an end finds the list empty. The caller must therefore hand over a
    // fresh list for each end.
    if (lines.empty()) lines.push_back({cell});
    const auto line = std::ranges::find_if(lines, [&](const Line& other) { return other.back() == cell; });
    if (line == lines.end()) return;

    std::vector<CoordinateInt> sources;
    findSourceColumnRow(column, row, sources);
    removeSameCoordinate(sources, *line); // a circle would never end
    if (sources.empty()) return;
    // The copy is taken before the source is added, and it must be a copy: adding to lines can
    // move its elements and leave the iterator dangling. With path A, B and sources C, D the
    // result is A, B, C and A, B, D.
    const Line path = *line;
    line->push_back(sources.front());
    for (size_t i = 1; i < sources.size(); ++i) {
        lines.push_back(path);
        lines.back().push_back(sources[i]);
    }
    // Going deeper waits until all branches exist, since each call finds its line by the last
    // cell.
    for (const CoordinateInt& source : sources)
        findMoveLine(source.column, source.row, lines);
}

// Adds one piece of line for each move line through the cell, running upstream from it. The cell
// itself is kept even outside the match zone, as the search for the cut begins one further: for
// line A, B, C, D with D outside, asking for B gives B, C.
void MatchDataPool::findSourceMoveLine(int column, int row, std::vector<Line>& out) const {
    for (const Line& line : totalMoveLines) {
        const auto start = std::ranges::find(line, CoordinateInt{column, row});
        if (start == line.end()) continue;
        const auto outside = std::find_if(start + 1, line.end(), [&](const CoordinateInt& cell) {
            return !isMatchZoneColumnRow(cell.column, cell.row, true);
        });
        out.emplace_back(start, outside);
    }
}

void MatchDataPool::setTansmitTagOnTile() {
    for (const BlockBase* block : getElementList(EleTransmitOut)) {
        const auto* exit = static_cast<const ItemTransmit*>(block);
        const CoordinateInt out = exit->getCell();
        const CoordinateInt in{exit->getPartnerColumn(), exit->getPartnerRow()};
        // A portal with a missing tile at either end is left untagged on both, so neither side can
        // lead to a partner that is not there.
        if (!isExistTile(out.column, out.row) || !isExistTile(in.column, in.row)) continue;
        MatchTile* outTile = getTile(out.column, out.row);
        outTile->setexistTransmitOut(true);
        outTile->setPartnerTransmitInPos(in);
        MatchTile* inTile = getTile(in.column, in.row);
        inTile->setExistTransmitIn(true);
        inTile->setPartnerTransmitOutPos(out);
    }
}

// The partner positions keep their old values, which does no harm as the searches here read them
// only behind the two portal flags.
void MatchDataPool::clearStartEndTagInMatchTile() {
    for (const auto& tile : tiles) {
        if (!tile) continue;
        tile->setIsStartPosInLine(false);
        tile->setIsEndPosInLine(false);
        tile->setexistTransmitOut(false);
        tile->setExistTransmitIn(false);
    }
}

void MatchDataPool::setTotalMoveLine() {
    finalPositions.clear();
    totalMoveLines.clear();
    // The order matters: clearing also drops the portal flags, so the portals are tagged after it,
    // and both the search for ends and the lines read those flags.
    clearStartEndTagInMatchTile();
    setTansmitTagOnTile();
    findFinalPosList(finalPositions);
    for (const CoordinateInt& end : finalPositions) {
        std::vector<Line> lines;
        findMoveLine(end.column, end.row, lines);
        for (Line& line : lines) {
            const int index = static_cast<int>(totalMoveLines.size());
            for (const CoordinateInt& cell : line)
                if (MatchTile* tile = getTile(cell.column, cell.row)) tile->setBelongLineIndex(index);
            // Lines are built upstream, so the front is where pieces stop and the back is where
            // they start. A line of one cell gets both tags.
            if (MatchTile* first = getTile(line.front().column, line.front().row))
                first->setIsEndPosInLine(true);
            if (MatchTile* last = getTile(line.back().column, line.back().row))
                last->setIsStartPosInLine(true);
            totalMoveLines.push_back(std::move(line));
        }
    }
    // A fault found earlier is kept. A circle is reported ahead of too many branches, and drop
    // model 1 must pass the test for straight falls as well as the one along the tiles.
    if (!levelFault.empty()) return;
    if (hasCircle(*this, false) || (Cof_DropModel == 1 && hasCircle(*this, true)))
        levelFault = "pieces would move in a circle";
    else if (totalMoveLines.size() > MostMoveLines)
        levelFault = "the ways of the pieces branch too often";
}
