#include "level/ScoreControl.h"

#include "board/items/ItemBase.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <array>
#include <climits>
#include <utility>

namespace {

constexpr int ShowPieces = 1;   // chains, pieces, swaps and moves left over
constexpr int ShowTopItems = 2; // items level with the piece or over it
constexpr int ShowOtherItems = 0;

constexpr int PiecePoints = 10; // a plain piece of a chain
constexpr int CollectablePoints = 10000;
constexpr int StepPoints = 2500;

// By EffectSwapEnum: the factor for what the swap hits, and the points of the swap itself.
constexpr std::array<float, 13> SwapFactors{1, 1, 2, 2.5f, 1, 1, 1, 2.5f, 3, 3, 3, 1, 3};
constexpr std::array SwapPoints{0, 500, 1000, 1500, 500, 1000, 500, 300, 2000, 2000, 2500, 2000, 5000};

// By PiecesEffectType: for making the special in a chain, for breaking it in one, and for hitting it.
constexpr std::array CreatePoints{0, 20, 20, 20, 30, 60, 0, 0};
constexpr std::array ChainEffectPoints{0, 0, 200, 200, 250, 0, 100, 0};
constexpr std::array HitEffectPoints{0, 0, 200, 200, 250, 300, 0, 0};

int cut(float points) {
    return static_cast<int>(points);
}

int bounded(int64_t points) {
    return static_cast<int>(std::clamp<int64_t>(points, 0, INT_MAX));
}

} // namespace

void CommonScoreControl::addScore(int column, int row, int points, int displayKind) {
    if (points <= 0) return;
    m_pool->setCurrentScore(bounded(int64_t{m_pool->getCurrentScore()} + points));
    m_pool->scoreRecords.push_back({column, row, points, displayKind});
}

// How much more a hit is worth for what made it.
float CommonScoreControl::getBonusOfMatchTyep(const MatchInfoDef& hit) const {
    if (hit.matchType == MatchTypeSwap) return SwapFactors[hit.effectSwapType];
    if (hit.effectSwapType == EffectSwapLineWithLine) return 3;
    if (hit.effectSwapType == EffectSwapBombWithLine) return 3.5f;
    if (hit.effectSwapType != EffectSwapNone || hit.matchWay == MatchWayCross) return 1;
    switch (hit.matchType) {
    case MatchTypeHorizontal:
    case MatchTypeVertical:
    case MatchTypeFish:
    case MatchTypeFishRound:
        return 1.5f;
    case MatchTypeBomb:
        return 2;
    case MatchTypeColor:
        return 2.5f;
    case MatchTypeBombWithBomb:
        return 4;
    case MatchTypeColorWithColor:
        return 5;
    default:
        return 1;
    }
}

void CommonScoreControl::normalMatchGetScore(int matchCount, MatchChain* chain,
                                             const std::vector<ItemBase*>& items) {
    const Pieces* created = chain->getCombineEffectPieces();
    int base = PiecePoints * static_cast<int>(chain->getPiecesList().size());
    int bonus = 0;
    if (created) {
        base -= PiecePoints;
        bonus += CreatePoints[created->getPiecesEffectType()];
    }
    for (const Pieces* piece : chain->getPiecesList()) {
        if (piece == created || piece->isEffectNone()) continue;
        base -= PiecePoints;
        bonus += ChainEffectPoints[piece->getPiecesEffectType()];
    }
    for (const ItemBase* item : items)
        if (item && item->getItemType() == ItemTypeIceCake) base += item->getMatchBaseScore();
    const CoordinateInt cell = chain->getShowScorePos();
    addScore(cell.column, cell.row, base * matchCount + bonus, ShowPieces);
}

void CommonScoreControl::singlePiecesMatchGetScore(const MatchInfoDef& hit, Pieces* piece) {
    // The swap's two pieces and the pieces of a chain are scored as a whole.
    if (hit.matchWay == MatchWaySwap || hit.matchType == MatchTypeNormal) return;
    const float factor = getBonusOfMatchTyep(hit);
    const PiecesEffectType effect = piece->getPiecesEffectType();
    const PiecesType kind = piece->getPiecesType();
    int points = HitEffectPoints[effect];
    if (points == 0) {
        if (kind == PiecesLollipop || kind == PiecesWalnut || kind == PiecesBrittle)
            points = cut(factor * 100);
        else if (piece->isCollectionTypePieces())
            points = CollectablePoints;
        else if (effect == EffectNone)
            points = cut(factor * PiecePoints);
        else if (effect == EffectChameleon)
            points = cut(factor * 100);
    }
    addScore(piece->getColumn(), piece->getRow(), points, ShowPieces);
}

void CommonScoreControl::swapEffectGetScore(EffectSwapEnum kind, Pieces* first, Pieces* second) {
    const Pieces* shown = first;
    if (!first ||
        (second && (second->getColumn() < first->getColumn() ||
                    (second->getColumn() == first->getColumn() && second->getRow() > first->getRow()))))
        shown = second;
    if (shown) addScore(shown->getColumn(), shown->getRow(), SwapPoints[kind], ShowPieces);
}

void CommonScoreControl::itemMatchGetScore(const MatchInfoDef& hit, ItemBase* item, int column, int row,
                                           int times) {
    const ItemTypeEnum type = item->getItemType();
    if (type == ItemTypeLamp && item->getItemLevel() > 0) return;
    const bool flat = type == ItemTypeEgg || type == ItemTypeMailBox;
    const float factor = flat ? 1 : getBonusOfMatchTyep(hit);
    const int points = bounded(int64_t{cut(static_cast<float>(item->getMatchBaseScore()) * factor)} * times);
    addScore(column, row, points, item->getOrderType() > ItemOrderBottom ? ShowTopItems : ShowOtherItems);
}

void CommonScoreControl::clearStepGetScore(int column, int row) {
    addScore(column, row, StepPoints, ShowPieces);
}
