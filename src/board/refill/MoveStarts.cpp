// The part of the refill by cell moves that finds the pieces that take a step in an update. Draws are made
// for every empty cell, whether or not a piece is there to come.

#include "base/random.h"
#include "board/items/PiecesCreate.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"

#include <algorithm>
#include <utility>

// Moves along the lines come first, then new pieces, and slides last, so a piece goes aside only
// into a cell that is still empty after the other two.
void DropControlV2::checkPiecesMove() {
    for (const auto& line : m_pool->totalMoveLines)
        for (const CoordinateInt& cell : line)
            if (isNeedFillColumnRow(cell.column, cell.row)) checkMoveIntoCell(cell);
    checkPiecesCreate();
    checkPiecesSlantFill();
}

void DropControlV2::checkMoveIntoCell(const CoordinateInt& cell) {
    const CoordinateInt source = pickSource(cell);
    Pieces* piece = piecesReadyToMove(source);
    if (!piece || !hasRoomFor(piece, cell)) return;
    const MatchTile* tile = m_pool->getTile(cell.column, cell.row);
    if (!tile->getexistTransmitOut() || tile->getPartnerTransmitInPos() != source)
        return movePieces(piece, cell, m_pool->getMoveDirection(source.column, source.row));

    // The two ends may lie far apart, so the piece is put one cell before the exit and travels a
    // normal step from there. With an exit at column 2, row 5 and direction (0, -1), it starts at
    // row 6.
    const CoordinateInt before = cell - tile->getTileDirection();
    movePieces(piece, cell, tile->getTileDirection());
    piece->setCurrentPos(m_pool->pointForColumnRow(before.column, before.row));
    piecesIntoTransmit(piece, source);
}

// Draws once for any cell that has sources, even a single one, and then goes round the list: with
// three sources and a draw of 2, the order is 2, 0, 1. The first source without a fence is taken
// even if no piece stands there, and then nothing comes in this update. Testing for pieces before
// the draw would shift all later random numbers.
CoordinateInt DropControlV2::pickSource(const CoordinateInt& cell) {
    m_pool->findSourceColumnRow(cell.column, cell.row, sources);
    if (sources.empty()) return NoCell;
    const size_t first =
        static_cast<size_t>(MatchDataPool::RandomInt(0, static_cast<int>(sources.size()) - 1));
    for (size_t tries = 0; tries < sources.size(); ++tries) {
        const CoordinateInt source = sources[(first + tries) % sources.size()];
        if (!checkMoveAtSourcePosBlockByFence(source.column, source.row)) return source;
    }
    return NoCell;
}

bool DropControlV2::checkMoveAtSourcePosBlockByFence(int column, int row) const {
    // The fence that counts is on the side where the source's own direction leads out. A source
    // off the board is never reported as blocked.
    return MatchDataPool::isValidColumnRow(column, row) &&
           isFenced(column, row, m_pool->getMoveDirection(column, row));
}

// A piece at rest, or one that arrived in this update and may go straight on.
Pieces* DropControlV2::piecesReadyToMove(const CoordinateInt& cell) const {
    Pieces* piece = m_pool->getPiecesWithPos(cell.column, cell.row);
    if (!piece) return nullptr;
    const bool goesOn = piece->getArriveTargetPos() && !piece->isMoveLocked();
    return goesOn || piecesCouldDropDown(piece) ? piece : nullptr;
}

void DropControlV2::movePieces(Pieces* piece, const CoordinateInt& target, const CoordinateInt& direction) {
    // Must be read before the grid move, which changes the piece's cell.
    const CoordinateInt source = piece->getCell();
    movePiecesInGrid(piece, target.column, target.row);
    // A piece that has just arrived is still in `movingPieces` and keeps its speed; starting it
    // again would list it twice and slow it down. It leaves no lock, so the piece behind can
    // follow at once. One that starts from rest locks the cell it leaves.
    if (piece->getArriveTargetPos()) {
        piece->setArriveTargetPos(false);
        piece->setMoveDirection(direction);
    } else {
        piecesStartingMove(piece, direction);
        increaseMovePosLock(source);
    }
}

void DropControlV2::checkPiecesCreate() {
    std::vector<ItemPiecesCreate*> creators;
    for (BlockBase* block : m_pool->getElementList(ElePiecesCreate)) {
        const auto [column, row] = block->getCell();
        if (!isNeedFillColumnRow(column, row)) continue;
        m_pool->findSourceColumnRow(column, row, sources);
        // A creator stays idle while any source of its cell lets pieces through, even if none is
        // there at the moment.
        const bool isFed = std::ranges::any_of(sources, [&](const CoordinateInt& source) {
            return isCouldPassPieces(source.column, source.row);
        });
        if (!isFed) creators.push_back(static_cast<ItemPiecesCreate*>(block));
    }
    piecesCreateNew(creators);
}

void DropControlV2::checkPiecesSlantFill() {
    const auto& lines = m_pool->totalMoveLines;
    // With no lines, the draw and the remainder below would have an empty range.
    if (lines.empty()) return;
    const int count = static_cast<int>(lines.size());
    // Changing the first line keeps the same line from having first choice of a piece that two
    // could take. With 9 lines and a draw of 7, the order is 7, 8, 0 and on to 6.
    const int first = MatchDataPool::getFixedSeed() ? 0 : MatchDataPool::RandomInt(0, count - 1);
    for (int i = 0; i < count; ++i)
        checkSlantFillInLine(lines[static_cast<size_t>((first + i) % count)]);
}

// Looks for runs of empty cells that end at a blocked cell or the line's start: nothing moves into them
// along the line, so they are filled from the sides.
void DropControlV2::checkSlantFillInLine(const std::vector<CoordinateInt>& line) {
    // `low` is where the current run begins. If cell 0 holds a piece, 1 and 2 are empty and 3 is
    // blocked, `low` becomes 1, the run 1 to 2 is served at cell 3, and the next one begins at 4.
    int low = 0;
    for (int i = 0; i < static_cast<int>(line.size()); ++i) {
        const auto [column, row] = line[static_cast<size_t>(i)];
        const bool hasPieces = m_pool->getPiecesWithPos(column, row);
        if (!isCouldPassPieces(column, row)) {
            checkPiecesSlatMove(line, low, i - 1);
            low = i + 1;
        } else if (isFenced(column, row, m_pool->getMoveDirection(column, row))) {
            checkPiecesSlatMove(line, low, i - 1);
            // The fence cuts off the cells before this one, not the cell itself, so an empty cell
            // here begins the next run.
            low = hasPieces ? i + 1 : i;
        } else if (hasPieces || m_pool->getExistStateAtColumnRow(column, row, StateDropLocked) ||
                   m_pool->getItems(column, row)->isHavePiecesCreate()) {
            // A piece, a lock or a creator ends the run without a slide, because the cells before
            // it can still be filled along the line.
            low = i + 1;
        }
        if (!m_pool->isStartPosInMoveLine(column, row)) continue;
        checkPiecesSlatMove(line, low, i);
        return;
    }
}

// At most one piece slides into the cells `low` to `high` of the line, and the last one is served first.
void DropControlV2::checkPiecesSlatMove(const std::vector<CoordinateInt>& line, int low, int high) {
    for (int i = high; i >= low; --i)
        if (slideInto(line[static_cast<size_t>(i)])) return;
}

bool DropControlV2::slideInto(const CoordinateInt& target) {
    // Shuffles a copy of the list, so that no side is preferred when several could supply a piece.
    auto offsets = SlantDirectionList;
    for (int i = 1; i < static_cast<int>(offsets.size()); ++i)
        std::swap(offsets[static_cast<size_t>(i)],
                  offsets[static_cast<size_t>(engine::Random::next() % (i + 1))]);

    const CoordinateInt onwards = m_pool->getMoveDirection(target.column, target.row);
    for (const CoordinateInt& offset : offsets) {
        const CoordinateInt source = target + offset;
        if (!m_pool->isExistTile(source.column, source.row)) continue;
        const CoordinateInt flow = m_pool->getMoveDirection(source.column, source.row);
        // The product is -1 when the source's direction covers one of the two axes of the way
        // here: offset (1, 1) with direction (0, -1) passes, with (0, 1) it gives 1 and fails.
        const bool leadsHere = offset.column * flow.column + offset.row * flow.row == -1;
        // A source that flows straight against the target's own direction is left out.
        if (!leadsHere || flow == -onwards || isSlantFenced(source, target)) continue;
        Pieces* piece = piecesReadyToMove(source);
        // `tryNoteSlide` keeps a record, so it comes last and counts only slides that pass the
        // other tests.
        if (!piece || !hasRoomFor(piece, target) || !tryNoteSlide(piece)) continue;
        movePieces(piece, target, -offset);
        return true;
    }
    return false;
}
