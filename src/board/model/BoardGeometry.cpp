// The part of the pool that knows cells, the match zone, neighbours, fences and curtains.

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Both ends of each range belong to the window.
struct Window {
    int startColumn;
    int endColumn;
    int startRow;
    int endRow;

    bool contains(int column, int row) const {
        return column >= startColumn && column <= endColumn && row >= startRow && row <= endRow;
    }
};

// What the screen shows around a focus point, also beyond the board.
Window windowAround(const CoordinateInt& focus) {
    // The halves are whole numbers: 9 columns around focus column 6 give 6 - 4 to 6 + 4, so
    // columns 2 to 10.
    return {focus.column - Cof_ColumnNum / 2, focus.column + Cof_ColumnNum / 2, focus.row - Cof_RowNum / 2,
            focus.row + Cof_RowNum / 2};
}

} // namespace

bool MatchDataPool::isValidColumnRow(int column, int row) {
    return column >= S_StartColumn && column <= S_EndColumn && row >= S_StartRow && row <= S_EndRow;
}

// With wholeWindow the current zone alone decides. Without it, cells that the window of an earlier
// focus point also showed are left out: at focus index 2, the windows 0 and 1 are checked.
bool MatchDataPool::isMatchZoneColumnRow(int column, int row, bool wholeWindow) const {
    if (column < MZ_StartColumn || column > MZ_EndColumn || row < MZ_StartRow || row > MZ_EndRow)
        return false;
    if (wholeWindow) return true;
    for (int passed = 0; passed < currentFocusIndex; ++passed)
        if (isInFixedFocusZoneColumnRow(column, row, passed)) return false;
    return true;
}

bool MatchDataPool::isInFixedFocusZoneColumnRow(int column, int row, int index) const {
    if (index < 0 || index >= static_cast<int>(focusPoints.size())) return false;
    return windowAround(focusPoints[static_cast<size_t>(index)]).contains(column, row);
}

// The zone is checked first, so getTile is not asked about cells outside it.
bool MatchDataPool::isExistTileMatchZone(int column, int row) const {
    return isMatchZoneColumnRow(column, row, true) && getTile(column, row);
}

bool MatchDataPool::isExistTile(int column, int row) const {
    return isValidColumnRow(column, row) && getTile(column, row);
}

// Leaves currentFocusIndex as it is, so isMatchZoneColumnRow without wholeWindow still leaves out
// the windows already passed.
void MatchDataPool::expandMatchZoneToWholeChessbard() {
    MZ_StartColumn = S_StartColumn;
    MZ_EndColumn = S_EndColumn;
    MZ_StartRow = S_StartRow;
    MZ_EndRow = S_EndRow;
}

// An index without a focus point changes nothing, neither the current index nor the zone.
void MatchDataPool::changeFocusPoint(int index) {
    if (index < 0 || index >= static_cast<int>(focusPoints.size())) return;
    currentFocusIndex = index;
    const Window window = windowAround(focusPoints[static_cast<size_t>(index)]);
    // The window may reach beyond the board, so the zone is cut to it and can be smaller than the
    // window. With 9 columns around focus column 2 the window is -2 to 6; on a board starting at
    // column 0 the zone becomes 0 to 6.
    MZ_StartColumn = std::max(window.startColumn, S_StartColumn);
    MZ_EndColumn = std::min(window.endColumn, S_EndColumn);
    MZ_StartRow = std::max(window.startRow, S_StartRow);
    MZ_EndRow = std::min(window.endRow, S_EndRow);
}

// The centre of a cell, with the whole board centred on getCenterPos. With a middle of 0, a size
// of 70 and 9 columns, column 0 gives 0 - 315 + 0 + 35 = -280 and column 4 gives 0. Cells beyond
// the board get points too, in the same grid.
MatchVec2 MatchDataPool::pointForColumnRow(int column, int row) const {
    const auto centre = [](float middle, float size, int count, int index) {
        return middle - size * static_cast<float>(count) * 0.5f + static_cast<float>(index) * size +
               size * 0.5f;
    };
    const MatchVec2 middle = getCenterPos();
    return {centre(middle.x, Cof_TileWidth, TotalNumColumns, column),
            centre(middle.y, Cof_TileHeight, TotalNumRows, row)};
}

// Codes run through the rows of one column before the next column starts: with 9 rows, code 25 is
// column 2, row 7.
void MatchDataPool::getDecodeColumnRow(int code, int& column, int& row) {
    column = code / TotalNumRows;
    row = code % TotalNumRows;
}

// One bit per base colour, so that several fit in one number: red is 1, yellow 2, purple 32. Other
// kinds, balloons among them, give 0.
int MatchDataPool::getEncodePiecesType(PiecesType kind) {
    return kind >= PiecesRed && kind <= PiecesPurple ? 1 << (kind - 1) : 0;
}

// The steps across and up must add up to exactly 1: the same cell gives 0 and a diagonal neighbour
// 2, so neither counts.
bool MatchDataPool::checkTwoPosAdjacent(const CoordinateInt& a, const CoordinateInt& b) {
    return std::abs(a.column - b.column) + std::abs(a.row - b.row) == 1;
}

bool MatchDataPool::checkTwoPosAdjacent(int columnA, int rowA, int columnB, int rowB) {
    return checkTwoPosAdjacent({columnA, rowA}, {columnB, rowB});
}

// The direction from a to b at any distance: from (2, 3) to (2, 7) is up. Cells that share neither
// column nor row have none.
DirectionTypeEnum MatchDataPool::getDirectionWithTwoPos(const CoordinateInt& a, const CoordinateInt& b) {
    if (a == b) return DirectionTypeNone;
    if (a.column == b.column) return b.row > a.row ? DirectionTypeUp : DirectionTypeDown;
    if (a.row == b.row) return b.column > a.column ? DirectionTypeRight : DirectionTypeLeft;
    return DirectionTypeNone;
}

bool MatchDataPool::isContainCoordinate(const std::vector<CoordinateInt>& list, const CoordinateInt& cell) {
    return std::ranges::find(list, cell) != list.end();
}

bool MatchDataPool::isContainCoordinate(const std::vector<CoordinateInt>& list, int column, int row) {
    return isContainCoordinate(list, {column, row});
}

// What stays keeps its order. A cell that occurs twice in the list but not in the other one stays
// twice.
void MatchDataPool::removeSameCoordinate(std::vector<CoordinateInt>& list,
                                         const std::vector<CoordinateInt>& other) {
    std::erase_if(list, [&](const CoordinateInt& cell) { return isContainCoordinate(other, cell); });
}

// The anchor is the top left cell; columns grow to the right and rows shrink downwards. Size 1
// upright covers 1 by 2 cells, size 2 turned covers 4 by 2. The cells are not checked against the
// board, and earlier contents of out are dropped.
void MatchDataPool::getBearBottomIceHoldPosList(const CoordinateInt& anchor, int size, bool turned,
                                                std::vector<CoordinateInt>& out) {
    const int width = turned ? 2 * size : size;
    const int height = turned ? size : 2 * size;
    out.clear();
    for (int i = 0; i < width; ++i)
        for (int j = 0; j < height; ++j)
            out.push_back({anchor.column + i, anchor.row - j});
}

bool MatchDataPool::isEmptyPiecesAtColumnRow(int column, int row) const {
    return isContainCoordinate(emptyStartCells, column, row);
}

// An entry with weight 0 does not make the element possible.
bool MatchDataPool::getCreateElementPossibleInGiftPieces(MyElement element) const {
    return std::ranges::any_of(giftRandomElements, [&](const RandomElement& gift) {
        return gift.element == element && gift.weight > 0;
    });
}

// Appends to out without clearing it, in the order of the directions. Cells outside the match zone
// are left out, but those under a curtain are not.
template <size_t count>
void MatchDataPool::addNeighbours(const std::array<CoordinateInt, count>& directions,
                                  const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                                  bool checkFence) const {
    // Fences count only if the caller asks for them and getFenceBreakMatch agrees.
    const bool fencesStop = checkFence && getFenceBreakMatch();
    for (const CoordinateInt& direction : directions) {
        const CoordinateInt neighbour = cell + direction;
        if (!isMatchZoneColumnRow(neighbour.column, neighbour.row, true)) continue;
        if (fencesStop && checkItemFenceExist(cell.column, cell.row, direction)) continue;
        out.push_back(neighbour);
    }
}

void MatchDataPool::getSingleRoundPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                                      bool checkFence) const {
    addNeighbours(RoundDirectionList, cell, out, checkFence);
}

void MatchDataPool::getSingleTopDownPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                                        bool checkFence) const {
    addNeighbours(std::array{DirectionUp, DirectionDown}, cell, out, checkFence);
}

void MatchDataPool::getSingleLeftRightPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                                          bool checkFence) const {
    addNeighbours(std::array{DirectionLeft, DirectionRight}, cell, out, checkFence);
}

// The cells around a whole group, without the group itself and without repeats, also of what out
// already holds. In open space (3, 3) and (4, 3) give six: (3, 4), (3, 2), (2, 3), (4, 4), (4, 2),
// (5, 3).
void MatchDataPool::getMultipleRoundPos(const std::vector<CoordinateInt>& cells,
                                        std::vector<CoordinateInt>& out, bool checkFence) const {
    std::vector<CoordinateInt> neighbours;
    for (const CoordinateInt& cell : cells) {
        // getSingleRoundPos appends, so the neighbours of the previous cell must go first.
        neighbours.clear();
        getSingleRoundPos(cell, neighbours, checkFence);
        for (const CoordinateInt& neighbour : neighbours)
            if (!isContainCoordinate(cells, neighbour) && !isContainCoordinate(out, neighbour))
                out.push_back(neighbour);
    }
}

bool MatchDataPool::checkItemFenceExist(int column, int row, const CoordinateInt& side) const {
    return getItemFence(column, row, side);
}

// A fence may stand on either cell of the edge.
ItemFence* MatchDataPool::getItemFence(int column, int row, const CoordinateInt& side) const {
    // Only the four straight steps name an edge; a slanted step or (0, 0) finds no fence.
    if (std::ranges::find(RoundDirectionList, side) == RoundDirectionList.end()) return nullptr;
    if (isValidColumnRow(column, row))
        if (ItemFence* own = getItems(column, row)->getItemFence(side)) return own;
    // The same edge seen from the other cell: the upper side of (3, 3) is the lower side of (3,
    // 4). A fence on the cell's own side wins if both have one.
    const CoordinateInt across = CoordinateInt{column, row} + side;
    return isValidColumnRow(across.column, across.row)
               ? getItems(across.column, across.row)->getItemFence(-side)
               : nullptr;
}

// Cells off the board are never covered; the range check also guards the index.
bool MatchDataPool::isUnderCurtain(int column, int row) const {
    return isValidColumnRow(column, row) && curtains[codeOf(column, row)] > 0;
}
