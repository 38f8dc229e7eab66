#include "level/play/SwapChooser.h"

#include "base/random.h"
#include "board/config/MissionTypes.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <array>
#include <span>

namespace {

constexpr int WantedValue = 10;  // what an open mission asks for
constexpr int ObstacleValue = 3; // whatever else stands in the way
constexpr int PieceValue = 1;
constexpr int SpecialValue = 8;        // a special that the match makes
constexpr int FireValue = 4;           // a special that goes off, besides what it hits
constexpr int CombinationValue = 1000; // a combination that an open mission asks for

bool isLine(PiecesEffectType effect) {
    return effect == EffectVertical || effect == EffectHorizontal;
}

// What two specials count for when they are swapped.
MissionTypeEnum missionOfCombination(PiecesEffectType first, PiecesEffectType second) {
    if (first == EffectColor && second == EffectColor) return MissionColorWithColor;
    if (first == EffectColor) return missionTypeOfColorSwap(second);
    if (second == EffectColor) return missionTypeOfColorSwap(first);
    if (first == EffectFish && second == EffectFish) return MissionFishWithFish;
    if (first == EffectFish || second == EffectFish)
        return isLine(first) || isLine(second) ? MissionFishWithLine : MissionFishWithBomb;
    if (first == EffectBomb && second == EffectBomb) return MissionBombWithBomb;
    return isLine(first) && isLine(second) ? MissionLineWithLine : MissionBombWithLine;
}

// Rates one swap after the other on the same board.
class SwapRating {
public:
    explicit SwapRating(const MatchDataPool& pool)
        : m_pool(pool)
        , m_hit(static_cast<size_t>(TotalNumColumns * TotalNumRows)) {
        for (const auto& [mission, target] : pool.missionTargets) {
            const auto progress = pool.missionCollected.find(mission);
            if (progress != pool.missionCollected.end() && progress->second >= target) continue;
            m_openMissions[static_cast<size_t>(mission)] = true;
            const MyElement aim = fishAimOfMission(MissionTypeEnum(mission));
            if (aim != EleNone) m_wantedElements.push_back(aim);
        }
        if (isOpen(MissionBearBottomIce)) m_wantedElements.push_back(EleIceCake);
        if (isOpen(MissionBearInHoney)) m_wantedElements.push_back(EleHoney);
        if (isOpen(MissionCat)) m_wantedElements.push_back(EleCatNest);
    }

    int rate(const MatchSwap& swap) {
        std::fill(m_hit.begin(), m_hit.end(), false);
        m_value = 0;
        m_jamSpreads = false;
        const Pieces* first = swap.firstPieces;
        const Pieces* second = swap.secondPieces;
        if (first->couldSwapMatchDirectly() && second->couldSwapMatchDirectly())
            rateSpecials(first, second);
        else if (first->getPiecesEffectType() == EffectColor || second->getPiecesEffectType() == EffectColor)
            hitColor(first->getPiecesEffectType() == EffectColor ? second : first);
        rateMatch(first, second->getCell(), first->getCell(), second);
        rateMatch(second, first->getCell(), second->getCell(), first);
        return m_value;
    }

private:
    bool isOpen(MissionTypeEnum mission) const { return m_openMissions[static_cast<size_t>(mission)]; }

    bool hasJam(const CoordinateInt& cell) const {
        return m_pool.getItems(cell.column, cell.row)->isHaveFixedItem(EleJam);
    }

    // The runs that `piece` completes when it stands on `cell` and `other` on the cell that it left.
    void rateMatch(const Pieces* piece, CoordinateInt cell, CoordinateInt left, const Pieces* other) {
        if (!piece->isCouldNormalMatchType()) return;
        std::vector<CoordinateInt> matched;
        for (const auto& [back, forward] :
             {std::pair{DirectionLeft, DirectionRight}, {DirectionDown, DirectionUp}}) {
            std::vector<CoordinateInt> run;
            for (const CoordinateInt& step : {back, forward})
                for (CoordinateInt next = cell + step; next != left && isSameColor(next, piece);
                     next = next + step)
                    run.push_back(next);
            if (run.size() < 2) continue;
            if (run.size() > 2) m_value += SpecialValue * static_cast<int>(run.size() - 2);
            matched.insert(matched.end(), run.begin(), run.end());
        }
        if (matched.empty()) return;
        matched.push_back(cell);
        m_jamSpreads =
            std::ranges::any_of(matched, [this](const CoordinateInt& place) { return hasJam(place); });
        for (const CoordinateInt& place : matched) {
            hit(place, place == cell ? piece : m_pool.getPiecesWithPos(place.column, place.row));
            for (const CoordinateInt& side : RoundDirectionList)
                hitBeside(place + side, place + side == left ? other : nullptr);
        }
    }

    bool isSameColor(const CoordinateInt& cell, const Pieces* piece) const {
        if (!m_pool.isMatchZoneColumnRow(cell.column, cell.row, true)) return false;
        const Pieces* other = m_pool.getPiecesWithPos(cell.column, cell.row);
        return GameDirector::getInstance()->getMatchControl()->piecesCouldMatchByNormal(other, false) &&
               other->getPiecesType() == piece->getPiecesType();
    }

    void rateSpecials(const Pieces* first, const Pieces* second) {
        m_value += 2 * SpecialValue;
        const MissionTypeEnum mission =
            missionOfCombination(first->getPiecesEffectType(), second->getPiecesEffectType());
        if (mission != MissionNone && isOpen(mission)) m_value += CombinationValue;
        m_jamSpreads = hasJam(first->getCell()) || hasJam(second->getCell());
        const bool bothColor =
            first->getPiecesEffectType() == EffectColor && second->getPiecesEffectType() == EffectColor;
        if (bothColor) {
            for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
                for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
                    hit({column, row}, m_pool.getPiecesWithPos(column, row));
        } else if (first->getPiecesEffectType() == EffectColor) {
            hitColor(second);
        } else if (second->getPiecesEffectType() == EffectColor) {
            hitColor(first);
        }
        fire(first, second->getCell());
        fire(second, second->getCell());
    }

    void hitColor(const Pieces* plain) {
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
                const Pieces* piece = m_pool.getPiecesWithPos(column, row);
                if (piece && piece->getPiecesType() == plain->getPiecesType()) hit({column, row}, piece);
            }
    }

    // A cell is struck: its cover, what stands on it, what lies under it.
    void hit(const CoordinateInt& cell, const Pieces* piece) {
        if (!m_pool.isCellInPlay(cell.column, cell.row) || !m_pool.getTile(cell.column, cell.row)) return;
        char& mark = m_hit[static_cast<size_t>(MatchDataPool::getEncodeColumnRow(cell.column, cell.row))];
        if (mark) return;
        mark = true;
        const MatchItem* stack = m_pool.getItems(cell.column, cell.row);
        for (const ItemBase* item :
             {stack->getTopOrderItem(), stack->getPiecesOrderItem(), stack->getBottomOrderItem()})
            if (item) m_value += valueOf(item->getElementType(), ObstacleValue);
        if (m_jamSpreads && isOpen(MissionJam) && !stack->isHaveFixedItem(EleJam)) m_value += WantedValue;
        if (!piece) return;
        const MissionTypeEnum mission = missionTypeOfPieces(piece->getPiecesType());
        m_value += mission != MissionNone && isOpen(mission) ? WantedValue : PieceValue;
        if (!piece->isEffectNone()) fire(piece, cell);
        // What falls brings a collectable above nearer to its exit.
        if (isOpen(MissionCollectA) || isOpen(MissionCollectB))
            for (int row = cell.row + 1; row <= MZ_EndRow; ++row) {
                const Pieces* above = m_pool.getPiecesWithPos(cell.column, row);
                if (above && above->isCollectionTypePieces()) m_value += WantedValue;
            }
    }

    // Only some things break because of a match beside them.
    void hitBeside(const CoordinateInt& cell, const Pieces* moved) {
        if (!m_pool.isMatchZoneColumnRow(cell.column, cell.row, true)) return;
        const MatchItem* stack = m_pool.getItems(cell.column, cell.row);
        for (const ItemBase* item : {stack->getTopOrderItem(), stack->getPiecesOrderItem()})
            if (item && item->itemNeedPiecesRoundMatch(PiecesColourless))
                m_value += valueOf(item->getElementType(), ObstacleValue);
        const Pieces* piece = moved ? moved : m_pool.getPiecesWithPos(cell.column, cell.row);
        if (piece && piece->isObstaclePieces()) m_value += valueOf(piece->getElementType(), ObstacleValue);
    }

    int valueOf(MyElement element, int otherwise) const {
        const bool wanted =
            std::find(m_wantedElements.begin(), m_wantedElements.end(), element) != m_wantedElements.end();
        return wanted ? WantedValue : otherwise;
    }

    void fire(const Pieces* piece, const CoordinateInt& cell) {
        const PiecesEffectType effect = piece->getPiecesEffectType();
        m_value += FireValue;
        if (effect == EffectHorizontal)
            for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
                hit({column, cell.row}, m_pool.getPiecesWithPos(column, cell.row));
        if (effect == EffectVertical)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
                hit({cell.column, row}, m_pool.getPiecesWithPos(cell.column, row));
        if (effect == EffectBomb)
            for (const CoordinateInt& step : AllDirectionList) {
                const CoordinateInt next = cell + step;
                hit(next, m_pool.getPiecesWithPos(next.column, next.row));
            }
        if (effect == EffectFish) m_value += WantedValue;
    }

    const MatchDataPool& m_pool;
    std::array<bool, MissionCoin + 1> m_openMissions{};
    std::vector<MyElement> m_wantedElements;
    std::vector<char> m_hit;   // by cell code: each cell counts once a swap
    bool m_jamSpreads = false; // what is hit now gets jam
    int m_value = 0;
};

// Swaps of two pieces; a special alone is tapped, not swapped.
std::vector<const MatchSwap*> possibleSwaps() {
    std::vector<const MatchSwap*> swaps;
    for (const MatchSwap& swap : GameDirector::getInstance()->getMatchControl()->getAllSwapEnableData())
        if (swap.firstPieces && swap.secondPieces) swaps.push_back(&swap);
    return swaps;
}

const MatchSwap* bestOf(std::span<const MatchSwap* const> swaps, const MatchDataPool& pool) {
    const MatchSwap* best = nullptr;
    int bestValue = -1;
    SwapRating rating(pool);
    for (const MatchSwap* swap : swaps)
        if (const int value = rating.rate(*swap); value > bestValue) {
            bestValue = value;
            best = swap;
        }
    return best;
}

} // namespace

const MatchSwap* chooseSwap(const MatchDataPool& pool) {
    return bestOf(possibleSwaps(), pool);
}

const MatchSwap* noticeSwap(const MatchDataPool& pool) {
    constexpr size_t kNoticed = 5;
    std::vector<const MatchSwap*> swaps = possibleSwaps();
    const size_t noticed = std::min(kNoticed, swaps.size());
    for (size_t i = 0; i < noticed; ++i)
        std::swap(swaps[i], swaps[i + size_t(engine::Random::below(int(swaps.size() - i)))]);
    return bestOf(std::span(swaps).first(noticed), pool);
}

const MatchSwap* seeSwap() {
    const std::vector<const MatchSwap*> swaps = possibleSwaps();
    std::vector<const MatchSwap*> plain;
    std::ranges::copy_if(swaps, std::back_inserter(plain), [](const MatchSwap* swap) {
        return swap->firstPieces->isEffectNone() && swap->secondPieces->isEffectNone();
    });
    if (plain.empty()) return swaps.empty() ? nullptr : swaps.front();
    return plain[size_t(engine::Random::below(int(plain.size())))];
}
