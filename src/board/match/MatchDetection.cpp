/*
 * Searches the match zone for runs and two-by-two blocks of one kind and turns them into chains.
 * The searches read a snapshot of the kinds taken at their start. checkEnableMatchChain drives
 * them: a quick test for a match, then rows, columns and squares, then the joining of crossing
 * runs, the settling of squares against runs, and the sorting. Runs must be joined before squares
 * are settled, because a square yields to a chain by the size that it has after joining. The
 * checks for a single cell at the end read the pool directly.
 */
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <iterator>

// Finds what matches at this moment. Nothing on the board changes here, and nothing is allocated as long
// as there is no match.

namespace {

constexpr int ShortestRun = 3;
constexpr size_t LongChain = 4; // from this size on a run makes a special

// The other three cells of a square, by the corner that the first one takes.
constexpr std::array<std::array<CoordinateInt, 3>, 5> squareOffsets{{
    {},
    {DirectionRight, DirectionDownRight, DirectionDown},
    {DirectionDown, DirectionDownLeft, DirectionLeft},
    {DirectionLeft, DirectionUpLeft, DirectionUp},
    {DirectionUp, DirectionUpRight, DirectionRight},
}};

// What each cell of the match zone matches with at present, colourless for nothing. Read once for a search,
// which looks at most cells several times.
class MatchingKinds {
public:
    MatchingKinds(const MatchControl& control, const MatchDataPool& pool) {
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
                const Pieces* piece = pool.getPiecesWithPos(column, row);
                // A cell without a piece fails here, so the kind below is read from a real piece.
                // With Cof_NormalMatchWaitDrop set, falling pieces are let in, and
                // checkEnableMatchChain later drops the chains that still move.
                const bool matches = control.piecesCouldMatchByNormal(piece, Cof_NormalMatchWaitDrop);
                m_kinds[codeOf({column, row})] =
                    static_cast<uint8_t>(matches ? piece->getPiecesType() : PiecesColourless);
            }
    }

    PiecesType at(const CoordinateInt& cell) const { return PiecesType(m_kinds[codeOf(cell)]); }

private:
    static size_t codeOf(const CoordinateInt& cell) {
        return static_cast<size_t>(MatchDataPool::getEncodeColumnRow(cell.column, cell.row));
    }

    // Filled for the match zone alone, so a search must not ask for a cell outside it.
    std::array<uint8_t, MaxBoardSide * MaxBoardSide> m_kinds;
};

// The searches below show what they find to `visit` and stop when it answers true.

// Runs along one row or column: visit(first cell, length).
template <class Visit>
bool eachRunInLine(const MatchingKinds& kinds, CoordinateInt cell, CoordinateInt step, int cells,
                   Visit visit) {
    CoordinateInt first = cell;
    int length = 0;
    PiecesType kind = PiecesColourless;
    // One step past the last cell counts as colourless, which closes a run that reaches the edge.
    // With kinds A A A B B, i = 3 visits the first run with length 3, and i = 5 ends the second,
    // which is too short at 2.
    for (int i = 0; i <= cells; ++i, cell = cell + step) {
        const PiecesType next = i < cells ? kinds.at(cell) : PiecesColourless;
        if (next == kind) {
            ++length;
            continue;
        }
        if (kind != PiecesColourless && length >= ShortestRun && visit(first, length)) return true;
        first = cell;
        length = 1;
        kind = next;
    }
    return false;
}

// Runs along all rows (a step to the right) or all columns (a step up).
template <class Visit>
bool eachRun(const MatchingKinds& kinds, const CoordinateInt& step, Visit visit) {
    int lines = MZ_EndRow - MZ_StartRow + 1;
    int cells = MZ_EndColumn - MZ_StartColumn + 1;
    // Going up, the lines are the columns: a zone of 9 columns and 7 rows gives 9 lines of 7 cells
    // instead of 7 lines of 9.
    if (step == DirectionUp) std::swap(lines, cells);
    const CoordinateInt across = step == DirectionUp ? DirectionRight : DirectionUp;
    CoordinateInt start{MZ_StartColumn, MZ_StartRow};
    for (int i = 0; i < lines; ++i, start = start + across)
        if (eachRunInLine(kinds, start, step, cells, visit)) return true;
    return false;
}

// Two-by-two blocks of one kind: visit(lower left cell).
template <class Visit>
bool eachSquare(const MatchingKinds& kinds, Visit visit) {
    // Stops one row and one column short, because a block reaches one cell right and up. Blocks
    // may overlap: an area of 3 by 2 is visited as two.
    for (int row = MZ_StartRow; row < MZ_EndRow; ++row)
        for (int column = MZ_StartColumn; column < MZ_EndColumn; ++column) {
            const CoordinateInt cell{column, row};
            const PiecesType kind = kinds.at(cell);
            if (kind != PiecesColourless && kinds.at(cell + DirectionRight) == kind &&
                kinds.at(cell + DirectionUp) == kind && kinds.at(cell + DirectionUpRight) == kind &&
                visit(cell))
                return true;
        }
    return false;
}

std::unique_ptr<MatchChain> makeChain(const MatchDataPool& pool, ChainType type, CoordinateInt first) {
    auto chain = std::make_unique<MatchChain>();
    chain->setChainType(type);
    chain->setChainPiecesType(pool.getPiecesWithPos(first.column, first.row)->getPiecesType());
    return chain;
}

std::unique_ptr<MatchChain> makeRun(const MatchDataPool& pool, ChainType type, CoordinateInt cell,
                                    CoordinateInt step, int length) {
    auto chain = makeChain(pool, type, cell);
    for (int i = 0; i < length; ++i, cell = cell + step)
        chain->addPieces(pool.getPiecesWithPos(cell.column, cell.row));
    return chain;
}

// Each horizontal run takes in the runs that cross it, then the other horizontal ones that it now touches.
void mergeCrossingRuns(MatchChainList& horizontal, MatchChainList& vertical) {
    // combineChain moves the rest of the crossing run into the horizontal one, so the vertical run
    // can go. A column across two rows joins the first of them; the second row then shares a piece
    // with that chain, and the loop below joins both.
    for (const auto& chain : horizontal)
        std::erase_if(vertical, [&](const auto& other) {
            return MatchControl::combineChain(chain.get(), other.get());
        });
    // The inner loop tests i as well, because erasing can shorten the list to i: with two chains,
    // i = 1 and j = 0 erased, one chain is left.
    for (size_t i = 0; i < horizontal.size(); ++i)
        for (size_t j = 0; i < horizontal.size() && j < horizontal.size();) {
            // When a chain before i goes, the one that moves to i carries on from here.
            if (j != i && MatchControl::combineChain(horizontal[i].get(), horizontal[j].get()))
                horizontal.erase(horizontal.begin() + static_cast<std::ptrdiff_t>(j));
            else
                ++j;
        }
}

void removeSharing(MatchChainList& list, const MatchChain* with) {
    std::erase_if(
        list, [&](const auto& chain) { return MatchControl::checkSamePiecesWithChain(chain.get(), with); });
}

// Long chains win over squares; a square takes in a run of three, and both win over what else they touch.
void settleSquares(MatchChainList& squares, MatchChainList& shortChains, MatchChainList& longChains) {
    // Two joined runs have at least 3 + 3 - 1 = 5 pieces and count as long, so the short chains
    // are all plain runs of three.
    for (const auto& chain : longChains)
        removeSharing(squares, chain.get());
    while (!squares.empty()) {
        auto square = std::move(squares.front());
        squares.erase(squares.begin());
        const auto run = std::ranges::find_if(shortChains, [&](const auto& chain) {
            return MatchControl::checkSamePiecesWithChain(chain.get(), square.get());
        });
        if (run == shortChains.end()) {
            longChains.push_back(std::move(square));
            continue;
        }
        // A run of three is short enough for combineChain to add the cells of the square that it
        // lacks: two are shared, which gives 3 + 2 = 5 pieces in a square chain.
        MatchControl::combineChain(run->get(), square.get());
        longChains.push_back(std::move(*run));
        shortChains.erase(run);
        // What shares a piece with the new chain is dropped, or that piece would be hit from two
        // chains.
        removeSharing(squares, longChains.back().get());
        removeSharing(shortChains, longChains.back().get());
    }
}

MatchChainList findRuns(const MatchingKinds& kinds, const MatchDataPool& pool, ChainType type,
                        const CoordinateInt& step) {
    MatchChainList chains;
    eachRun(kinds, step, [&](CoordinateInt first, int length) {
        // Answering false below keeps the search going, so that all runs are gathered.
        chains.push_back(makeRun(pool, type, first, step, length));
        return false;
    });
    return chains;
}

void moveToEnd(MatchChainList& list, MatchChainList& from) {
    list.insert(list.end(), std::make_move_iterator(from.begin()), std::make_move_iterator(from.end()));
    from.clear();
}

} // namespace

// The null test comes first so that the others can ask the piece. The piece has to be idle, and at
// rest unless allowDropping is set; then its cell and the items there must permit the match too.
bool MatchControl::piecesCouldMatchByNormal(const Pieces* piece, bool allowDropping) const {
    if (!piece || !piece->isMatchStateNone() || piece->getBeInCombining() || piece->getBeInSwapping() ||
        !piece->getNormalMatchEnable() || !piece->isCouldNormalMatchType() ||
        (!allowDropping && !piece->isDropStateNone()))
        return false;
    const auto [column, row] = piece->getCell();
    return !m_pool->getItems(column, row)->isHaveForbidPiecesNormalMatch() &&
           m_pool->isMatchValidAtColumnRow(column, row);
}

MatchChainList MatchControl::detectHorizontalMatches() const {
    return findRuns(MatchingKinds(*this, *m_pool), *m_pool, ChainHorizontal, DirectionRight);
}

MatchChainList MatchControl::detectVerticalMatches() const {
    return findRuns(MatchingKinds(*this, *m_pool), *m_pool, ChainVertical, DirectionUp);
}

MatchChainList MatchControl::detectSquareMatches() const {
    MatchChainList chains;
    eachSquare(MatchingKinds(*this, *m_pool), [&](CoordinateInt first) {
        auto chain = makeChain(*m_pool, ChainSquare, first);
        for (const CoordinateInt& offset : {CoordinateInt{}, DirectionRight, DirectionUp, DirectionUpRight}) {
            const CoordinateInt cell = first + offset;
            chain->addPieces(m_pool->getPiecesWithPos(cell.column, cell.row));
        }
        chains.push_back(std::move(chain));
        return false;
    });
    return chains;
}

bool MatchControl::isExistCouldMatchs() const {
    const MatchingKinds kinds(*this, *m_pool);
    const auto found = [](auto...) { return true; };
    return eachRun(kinds, DirectionRight, found) || eachRun(kinds, DirectionUp, found) ||
           (Cof_MatchSquare == 2 && eachSquare(kinds, found));
}

// Joins b into a if they share a piece. The shared pieces leave b first, so that a gets none
// twice; after true, b is spent and should be dropped, after false both are unchanged. When a row
// and a column of three cross, b shrinks to 2 pieces and a grows to 5 as a cross.
bool MatchControl::combineChain(MatchChain* a, MatchChain* b) {
    std::vector<Pieces*>& own = a->getPiecesList();
    std::vector<Pieces*>& other = b->getPiecesList();
    const size_t otherSize = other.size();
    if (std::erase_if(other, [&](const Pieces* piece) { return a->isPiecesExist(piece); }) == 0) return false;

    if (b->getChainType() == ChainSquare) {
        const bool isRun = a->getChainType() == ChainHorizontal || a->getChainType() == ChainVertical;
        // A long chain, or one that is no plain run, keeps its shape and gains nothing from the
        // square.
        if (!isRun || own.size() >= LongChain) return true;
        a->setChainType(ChainSquare);
    } else if (a->getChainType() != ChainCross && own.size() >= 5) {
        a->setChainType(ChainFive);
    } else {
        a->setChainType(b->getChainType() != ChainCross && otherSize >= 5 ? ChainFive : ChainCross);
    }
    own.insert(own.end(), other.begin(), other.end());
    return true;
}

bool MatchControl::checkSamePiecesWithChain(const MatchChain* a, const MatchChain* b) {
    return std::ranges::any_of(a->getPiecesList(),
                               [&](const Pieces* piece) { return b->isPiecesExist(piece); });
}

MatchChainList MatchControl::checkEnableMatchChain() const {
    if (!isExistCouldMatchs()) return {};
    MatchChainList chains = detectHorizontalMatches();
    MatchChainList vertical = detectVerticalMatches();
    MatchChainList squares;
    if (Cof_MatchSquare == 2) squares = detectSquareMatches();

    mergeCrossingRuns(chains, vertical);
    moveToEnd(chains, vertical);
    MatchChainList longChains;
    // Moving the long chains out leaves null entries, which must be erased before settleSquares
    // reads the list.
    for (auto& chain : chains)
        if (chain->getPiecesList().size() >= LongChain) longChains.push_back(std::move(chain));
    std::erase(chains, nullptr);
    settleSquares(squares, chains, longChains);
    moveToEnd(chains, longChains);

    // What still falls is found again once it has landed.
    if (Cof_NormalMatchWaitDrop)
        std::erase_if(chains, [](const auto& chain) { return chain->existMovingPieces(); });
    // The highest row number comes first, then the lowest column. The order counts, because
    // resolveChain raises the bonus from chain to chain.
    if (chains.size() > 1)
        std::ranges::stable_sort(chains, [](const auto& a, const auto& b) {
            const CoordinateInt first = a->getShowScorePos();
            const CoordinateInt second = b->getShowScorePos();
            return first.row > second.row || (first.row == second.row && first.column < second.column);
        });
    return chains;
}

// Counts the run through the cell, first along its row, then along its column.
bool MatchControl::hasChainAtColumnRow(int column, int row) const {
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    if (!piecesCouldMatchByNormal(piece, false)) return false;
    const PiecesType kind = piece->getPiecesType();
    const auto countFrom = [&](const CoordinateInt& step) {
        int count = 0;
        // Steps outward until a cell refuses, at the latest beyond the edge of the zone. With two
        // fitting cells to the left and one to the right, the row has 1 + 2 + 1 = 4.
        while (isCouldIntoChain(column + (count + 1) * step.column, row + (count + 1) * step.row, kind))
            ++count;
        return count;
    };
    return 1 + countFrom(DirectionLeft) + countFrom(DirectionRight) >= ShortestRun ||
           1 + countFrom(DirectionDown) + countFrom(DirectionUp) >= ShortestRun;
}

bool MatchControl::isCouldIntoChain(int column, int row, PiecesType type) const {
    // Has to come before the cell is read, since the callers step past the edge.
    if (!m_pool->isMatchZoneColumnRow(column, row, true)) return false;
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return piece && piece->getPiecesType() == type && piecesCouldMatchByNormal(piece, false) &&
           m_pool->isMatchValidAtColumnRow(column, row);
}

bool MatchControl::hasSquareAtColumnRow(int column, int row, SquareCornerTypeEnum corner) const {
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    // A null piece fails here, so its kind is not asked for below. The corner's number picks the
    // entry of squareOffsets, so the two must keep the same order.
    return piecesCouldMatchByNormal(piece, false) &&
           std::ranges::all_of(squareOffsets[static_cast<size_t>(corner)], [&](const CoordinateInt& offset) {
               return isCouldIntoChain(column + offset.column, row + offset.row, piece->getPiecesType());
           });
}
