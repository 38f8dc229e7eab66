/*
 * Sets up and rearranges the pieces of the board and keeps the list of swaps that would do
 * something. The first board is found by trial: fill the empty cells, add the specials, test the
 * result, and start over if it fails. The shuffle tries arrangements in the grid alone and makes
 * one final only when it has no match but a possible swap. The list comes from
 * detectPossibleSwaps, which reads the grid as it is at that moment, so it must run again after
 * pieces change.
 */
#include "base/random.h"
#include "board/config/Tuning.h"
#include "board/items/PiecesCreate.h"
#include "board/match/FishControl.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>

// The board as a whole: which swaps would do something, the first board, the shuffle, specials put on it.

namespace {

// A sound level takes a few attempts. After this many a board without a possible swap will do, and after
// as many more the level is given up.
constexpr int FirstBoardAttempts = 5000;
constexpr int KindAttempts = 99;
constexpr int ShuffleAttempts = 10000;

// The swap fires specials, whatever lies around.
bool isDirectSwap(Pieces* piece, Pieces* other) {
    const MatchSwap swap(piece, other);
    return swap.isBothEffectPiecesSwapMatch() || swap.isColorEffectWithNormalPieces();
}

// The pieces that the level itself puts on the board, as far as they may receive a random special.
std::vector<std::pair<Pieces*, PiecesType>> findPlainPieces(const MatchDataPool& pool) {
    // The kind is kept beside the pointer because a failed attempt may leave a special on the
    // piece; initPieces then sets both back before it tries again.
    std::vector<std::pair<Pieces*, PiecesType>> plain;
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row)
            if (Pieces* piece = pool.getPiecesWithPos(column, row); piece && piece->isEffectNone())
                plain.emplace_back(piece, piece->getPiecesType());
    return plain;
}

} // namespace

void MatchControl::detectPossibleSwaps() {
    swapEnableData.clear();
    for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!m_pool->isPiecesCouldSwap(piece)) continue;
            // With this setting a special counts as a move of its own. The second piece of such an
            // entry is null, which isSinglePieces announces.
            if (Cof_EffectWithColor == 2 && piece->isNormalEffectPieces())
                swapEnableData.emplace_back(piece, nullptr).isSinglePieces = true;
            // Right and up are enough: the pair of (3,4) and (4,4) is found from (3,4), and
            // looking left from (4,4) would list it twice.
            for (const CoordinateInt& step : {DirectionRight, DirectionUp})
                if (isSwapPossible({column, row}, step))
                    swapEnableData.emplace_back(
                        piece, m_pool->getPiecesWithPos(column + step.column, row + step.row));
        }
}

// Would the piece of the cell do something in the place of its right or upper neighbour?
bool MatchControl::isSwapPossible(const CoordinateInt& cell, const CoordinateInt& step) {
    // The caller has already made sure that the piece of `cell` can be swapped; only the neighbour
    // is examined here.
    const CoordinateInt neighbour = cell + step;
    if (neighbour.column > MZ_EndColumn || neighbour.row > MZ_EndRow) return false;
    Pieces* piece = m_pool->getPiecesWithPos(cell.column, cell.row);
    Pieces* other = m_pool->getPiecesWithPos(neighbour.column, neighbour.row);
    if (!m_pool->isPiecesCouldSwap(other)) return false;
    if (m_pool->getExistFenceThisRound() && m_pool->checkItemFenceExist(cell.column, cell.row, step))
        return false;
    if (isDirectSwap(piece, other)) return true;

    // The trial exchanges the two grid entries and leaves the pieces' own positions alone. Both
    // entries must be put back before returning, or grid and pieces would disagree.
    m_pool->setPiecesInGrid(cell.column, cell.row, other);
    m_pool->setPiecesInGrid(neighbour.column, neighbour.row, piece);
    const bool possible = isMatchedAfterSwap(cell, neighbour, step);
    m_pool->setPiecesInGrid(cell.column, cell.row, piece);
    m_pool->setPiecesInGrid(neighbour.column, neighbour.row, other);
    return possible;
}

// A new square lies on the far side of its cell, seen from the other one.
bool MatchControl::isMatchedAfterSwap(const CoordinateInt& cell, const CoordinateInt& neighbour,
                                      const CoordinateInt& step) const {
    if (hasChainAtColumnRow(neighbour.column, neighbour.row) || hasChainAtColumnRow(cell.column, cell.row))
        return true;
    if (Cof_MatchSquare != 2) return false;
    const auto hasSquare = [this](const CoordinateInt& at, SquareCornerTypeEnum a, SquareCornerTypeEnum b) {
        return hasSquareAtColumnRow(at.column, at.row, a) || hasSquareAtColumnRow(at.column, at.row, b);
    };
    // A square over both cells holds the same four pieces before and after the swap, so it can't
    // be new. For a step right that leaves squares to the left of `cell` and to the right of
    // `neighbour`.
    if (step == DirectionRight)
        return hasSquare(cell, CornerTopRight, CornerBottomRight) ||
               hasSquare(neighbour, CornerTopLeft, CornerBottomLeft);
    return hasSquare(cell, CornerTopLeft, CornerTopRight) ||
           hasSquare(neighbour, CornerBottomLeft, CornerBottomRight);
}

// The pointer leads into swapEnableData and is dead once detectPossibleSwaps clears the list. Null
// means that the list is empty.
MatchSwap* MatchControl::randomSwapOnce() {
    if (swapEnableData.empty()) return nullptr;
    return &swapEnableData[static_cast<size_t>(
        engine::Random::below(static_cast<int>(swapEnableData.size())))];
}

bool MatchControl::initPieces() {
    const auto plainPieces = findPlainPieces(*m_pool);
    std::vector<Pieces*> created;
    for (int attempt = 0; attempt < 2 * FirstBoardAttempts; ++attempt) {
        // What the last attempt left is taken back, or its random specials would pile up.
        for (const auto& [piece, kind] : plainPieces) {
            piece->changePiecesEffect(EffectNone);
            piece->setPiecesType(kind);
        }
        // Collectables from placeFirstCollectables are not in this list and stay on the board from
        // one attempt to the next.
        for (Pieces* piece : created)
            m_pool->deletePieces(piece);
        created.clear();

        // randomAddPiecesEffect picks its cells within the match zone, so the zone is widened
        // before the specials are added. The focus is set afterwards, ahead of the tests.
        m_pool->expandMatchZoneToWholeChessbard();
        if (!randomInitialChessBoard(created)) continue;
        addStartEffects();
        m_pool->changeFocusPoint(0);
        if (isExistCouldMatchs()) continue;
        if (Cof_MustSolutionGameStart == 2) {
            detectPossibleSwaps();
            // Attempts 0 to 4999 insist on a possible swap; from 5000 on a board without one
            // passes.
            if (!isExistCouldSwaps() && attempt < FirstBoardAttempts) continue;
        }
        m_pool->emptyStartCells.clear();
        m_pool->randomEffectList.clear();
        fishControl->readyAfterInitChessBoard();
        return true;
    }
    return false;
}

void MatchControl::addStartEffects() {
    // Fixed specials come first; randomAddPiecesEffect takes only pieces without an effect and so
    // leaves them alone.
    for (const auto& [column, row, effect] : m_pool->presetEffectCells)
        if (Pieces* piece = m_pool->getPiecesWithPos(column, row)) piece->changePiecesEffect(effect);
    if (m_pool->randomEffectList.empty()) return;
    // A copy, because the counts are lowered as specials are placed and the pool's list must stay
    // whole for the next attempt.
    auto effects = m_pool->randomEffectList;
    randomAddPiecesEffect(effects, nullptr);
}

bool MatchControl::randomInitialChessBoard(std::vector<Pieces*>& created) {
    placeFirstCollectables();
    for (int row = 0; row < TotalNumRows; ++row)
        for (int column = 0; column < TotalNumColumns; ++column) {
            if (!m_pool->isExistTile(column, row) || m_pool->getPiecesWithPos(column, row) ||
                m_pool->isEmptyPiecesAtColumnRow(column, row) ||
                m_pool->getItems(column, row)->isHavePiecesOrderItem())
                continue;
            Pieces* piece = m_pool->createPiecesAtColumnRow(column, row, PiecesColourless, EffectNone, 0);
            // Noted before the kind is drawn, so that a piece whose draw fails is deleted too.
            created.push_back(piece);
            if (!drawKindWithoutRun(piece)) return false;
        }
    return true;
}

// The kind must be set before the test for a run, which looks at the board as it stands. Cells
// filled later are tested in their turn. After 99 failed draws the whole attempt is given up.
bool MatchControl::drawKindWithoutRun(Pieces* piece) {
    for (int i = 0; i < KindAttempts; ++i) {
        const PiecesType kind = m_pool->randomGetPiecesType(true);
        if (kind == PiecesNone) return false; // the level allows no colour
        piece->setPiecesType(kind);
        if (!hasChainAtColumnRow(piece->getColumn(), piece->getRow())) return true;
    }
    return false;
}

void MatchControl::placeFirstCollectables() {
    if (!m_pool->getIsCollectMission() || m_pool->checkElementExistInRecord(EleCollectionCreator)) return;
    std::vector<CoordinateInt> cells;
    for (int row = 0; row < TotalNumRows; ++row)
        for (int column = 0; column < TotalNumColumns; ++column) {
            const MatchItem* stack = m_pool->getItems(column, row);
            const auto* creator = static_cast<ItemPiecesCreate*>(stack->getFixedTypeItem(ElePiecesCreate));
            if (creator && !stack->isHavePiecesOrderItem() && creator->checkDropAvailable(DropCollectables))
                cells.push_back({column, row});
        }
    const auto isFree = [this](const CoordinateInt& cell) {
        return !m_pool->getPiecesWithPos(cell.column, cell.row);
    };
    // any_of also guards the inner loop, which would never end if all cells were taken. With no
    // cells at all it is false, so that no draw from 0 to -1 takes place.
    while (m_pool->getCollectMissionCurrentNum() < m_pool->getCollectMinNum() &&
           std::ranges::any_of(cells, isFree)) {
        CoordinateInt cell;
        do
            cell =
                cells[static_cast<size_t>(MatchDataPool::RandomInt(0, static_cast<int>(cells.size()) - 1))];
        while (!isFree(cell));
        const MissionTypeEnum type = m_pool->randomGetMissionCollectType();
        if (type == MissionNone) return;
        m_pool->createPiecesAtColumnRow(
            cell.column, cell.row, MatchDataPool::getPiecesTypeOfCollectMissionType(type), EffectNone, 1);
        ++m_pool->collectOnBoard[type];
    }
}

bool MatchControl::shuffle(std::vector<Pieces*>& moved) {
    moved.clear();
    std::vector<CoordinateInt> slots;
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!m_pool->isPiecesCouldSwap(piece) || !piece->isBaseColorTypePieces() ||
                !piece->couldBeCombine())
                continue;
            moved.push_back(piece);
            slots.push_back(piece->getCell());
        }

    const int count = static_cast<int>(slots.size());
    for (int attempt = 0; attempt < ShuffleAttempts; ++attempt) {
        // slots[i] is the goal of moved[i]. The slots are only exchanged among themselves, so each
        // of these cells gets exactly one piece and none is lost.
        for (CoordinateInt& slot : slots)
            std::swap(slot, slots[static_cast<size_t>(MatchDataPool::RandomInt(0, count - 1))]);
        // Only the grid changes here; the pieces still know their old cells, which the way back
        // below relies on.
        for (size_t i = 0; i < moved.size(); ++i)
            m_pool->setPiecesInGrid(slots[i].column, slots[i].row, moved[i]);
        if (isExistCouldMatchs()) continue;
        detectPossibleSwaps();
        if (!isExistCouldSwaps()) continue;
        for (size_t i = 0; i < moved.size(); ++i)
            m_pool->addPiecesAtColumnRow(moved[i], slots[i].column, slots[i].row);
        return true;
    }

    // Play may go on after a booster, so the old arrangement comes back.
    for (Pieces* piece : moved)
        m_pool->setPiecesInGrid(piece->getColumn(), piece->getRow(), piece);
    // The list was built for an arrangement that is now gone.
    detectPossibleSwaps();
    return false;
}

bool MatchControl::isCouldAddPiecesEffect(int column, int row) const {
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return piece && piece->isBaseColorTypePieces() && piece->isEffectNone() &&
           !m_pool->getItems(column, row)->isHaveTopOrderItem() &&
           m_pool->isMatchValidAtColumnRow(column, row);
}

// Lowers the counts as pieces are changed; what found no piece stays in `effects`.
std::vector<Pieces*> MatchControl::randomAddPiecesEffect(std::vector<std::pair<int, int>>& effects,
                                                         const std::vector<CoordinateInt>* excluded) {
    std::vector<CoordinateInt> candidates;
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
            if (isCouldAddPiecesEffect(column, row) &&
                !(excluded && MatchDataPool::isContainCoordinate(*excluded, column, row)))
                candidates.push_back({column, row});

    // The loop below removes an entry when its count reaches exactly 0; a count of 0 would drop to
    // -1 and take all the remaining candidates.
    std::erase_if(effects, [](const auto& entry) { return entry.second < 1; }); // a document may ask for none
    std::vector<Pieces*> changed;
    while (!effects.empty() && !candidates.empty()) {
        const int drawn = MatchDataPool::RandomInt(0, static_cast<int>(candidates.size()) - 1);
        const auto chosen = candidates.begin() + drawn;
        Pieces* piece = m_pool->getPiecesWithPos(chosen->column, chosen->row);
        // The piece is read before this, as erasing ends the iterator. A drawn cell is gone from
        // the candidates, so no piece is changed twice.
        candidates.erase(chosen);
        auto& [effect, count] = effects.front();
        piece->changePiecesEffect(PiecesEffectType(effect));
        changed.push_back(piece);
        // With entries of 2 and 1 and only two candidates, the first entry takes both pieces and
        // the second stays in `effects` with 1.
        if (--count == 0) effects.erase(effects.begin());
    }
    detectPossibleSwaps();
    return changed;
}
