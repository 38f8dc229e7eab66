#include "board/config/Tuning.h"
#include "board/match/FishControl.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

// What the player uses on the board between two moves. A booster waits for the next frame, then strikes like
// any other effect.

namespace {

// The cells at one distance from the centre, column by column.
std::vector<CoordinateInt> ringAround(const MatchDataPool* pool, const CoordinateInt& center, int distance) {
    std::vector<CoordinateInt> ring;
    for (int column = -distance; column <= distance; ++column)
        for (int row = -distance; row <= distance; ++row) {
            const CoordinateInt cell = center + CoordinateInt{column, row};
            if (std::max(std::abs(column), std::abs(row)) == distance &&
                pool->isExistTileMatchZone(cell.column, cell.row) &&
                pool->isMatchValidAtColumnRow(cell.column, cell.row))
                ring.push_back(cell);
        }
    return ring;
}

MatchInfoDef hitOfBooster(MatchWayEnum way) {
    MatchInfoDef info;
    info.matchWay = way;
    return info;
}

} // namespace

bool MatchControl::checkCrossMatchEnableAtColumnRow(int column, int row) const {
    if (!m_pool->isCellInPlay(column, row)) return false;
    if (m_pool->getItems(column, row)->isHaveNeedEffectMatchItem()) return true;
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    return piece && !piece->isCollectionTypePieces();
}

bool MatchControl::checkBombPropEnableAtColumnRow(int column, int row) const {
    return checkCrossMatchEnableAtColumnRow(column, row);
}

// It strikes nothing but this cell: where its hit changed nothing, it would be spent for nothing.
bool MatchControl::checkHammerEnableAtColumnRow(int column, int row) const {
    if (!checkCrossMatchEnableAtColumnRow(column, row)) return false;
    const MatchItem* stack = m_pool->getItems(column, row);
    const ItemBase* item =
        stack->isHaveTopOrderItem() ? stack->getTopOrderItem() : stack->getPiecesOrderItem();
    return !item || (item->itemNeedEffectMatch() && item->takesHit());
}

void MatchControl::useHammerMatchAtColumnRow(int column, int row) {
    hammerPos = {column, row};
}

void MatchControl::useCrossMatchAtColumnRow(int column, int row) {
    crossPos = {column, row};
}

void MatchControl::useBombPropAtColumnRow(int column, int row) {
    bombPropPos = {column, row};
}

void MatchControl::useRandomMatchProp() {
    constexpr int targetCount = 4;
    for (int i = 0; i < targetCount; ++i) {
        FishFlyInfo search;
        fishControl->findTargetPos(search, {});
        if (search.targetColumn < 0) continue; // nothing on the board to strike
        randomPropTargetList.push_back({search.targetColumn, search.targetRow});
        fishControl->strikeTargetPos(search.targetColumn, search.targetRow, Cof_UsePropRandomMatchWaitTime);
    }
}

void MatchControl::handleHammerMatch(bool& active) {
    if (hammerPos == NoCell) return;
    const auto [column, row] = std::exchange(hammerPos, NoCell);
    MatchInfoDef info = hitOfBooster(MatchWayHammer);
    const BlockBase* hit = fixedPosHappenEffectMatch(info, column, row, false);
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    ItemBase* ice = m_pool->getItems(column, row)->getBottomOrderItem();
    if (ice && hit && hit == piece && piece->isCollectionTypePieces()) // which lets the hit through
        itemIntoMatchStart(ice, info);
    active = true;
}

void MatchControl::handleCrossMatch(bool& active) {
    if (crossPos == NoCell) return;
    const auto [column, row] = std::exchange(crossPos, NoCell);
    MatchInfoDef info = hitOfBooster(MatchWayCross);
    fixedPosHappenEffectMatch(info, column, row, false);
    effectHorizontalPiecesMatch(column, row, EffectSwapNone, MatchWayCross);
    effectVerticalPiecesMatch(column, row, EffectSwapNone, MatchWayCross);
    active = true;
}

void MatchControl::handleBombPropMatch(bool& active) {
    if (bombPropPos == NoCell) return;
    const auto [column, row] = std::exchange(bombPropPos, NoCell);
    effectBombPropMatch(column, row);
    active = true;
}

void MatchControl::handleRandomPropMatch(bool& active) {
    if (randomPropTargetList.empty()) return;
    startEffect<RandomPropMatchDelay>(std::exchange(randomPropTargetList, {}));
    active = true;
}

// The square of 5 by 5 cells goes at once or, by the tuning, ring by ring from the centre.
BombPropMatchDelay* MatchControl::effectBombPropMatch(int column, int row) {
    auto* bomb = startEffect<BombPropMatchDelay>(column, row, Cof_BombPropMatchWaitTime_1);
    const CoordinateInt center = bomb->getOrigin();
    lockCell(center);
    const std::vector<CoordinateInt> inner = ringAround(m_pool, center, 1);
    const std::vector<CoordinateInt> outer = ringAround(m_pool, center, 2);
    if (Cof_BombPropMatchHandleType == 0) {
        bomb->matchRoundList = {{center}, inner, outer};
    } else {
        bomb->matchPosList = {center};
        for (const auto* ring : {&outer, &inner})
            bomb->matchPosList.insert(bomb->matchPosList.end(), ring->begin(), ring->end());
    }
    bomb->getMatchInfo()->carryJam = m_pool->getItems(column, row)->isHaveFixedItem(EleJam);
    return bomb;
}

void MatchControl::handleBombPropDelayMatch(BombPropMatchDelay* bomb, float dt) {
    if (!bomb->countDown(dt)) return;
    if (bomb->getMatchProcessTag() == 1) {
        unlockCell(bomb->getOrigin());
        unlockCells(bomb->matchPosList);
        for (const std::vector<CoordinateInt>& round : bomb->matchRoundList)
            unlockCells(round);
        return bomb->setMatchComplete(true);
    }
    const bool inRounds = !bomb->matchRoundList.empty();
    const auto round = static_cast<size_t>(bomb->getMatchTimes());
    const std::vector<CoordinateInt>& cells = inRounds ? bomb->matchRoundList[round] : bomb->matchPosList;
    strikeCells(cells, *bomb->getMatchInfo(),
                StrikeFalling | StrikeLock | StrikeFences | (inRounds ? 0u : StrikeHighlight));
    MsgBombPropMatch msg;
    msg.cells = cells;
    MsgDispatch::getInstance()->postMsg(msg);

    bomb->setMatchTimes(bomb->getMatchTimes() + 1);
    const bool isLast = !inRounds || round + 1 == bomb->matchRoundList.size();
    bomb->setMatchProcessTag(isLast ? 1 : 0);
    bomb->setDelayTime(isLast ? Cof_BombPropMatchWaitTime_2 : Cof_BombPropMatchGapTime);
}

void MatchControl::handleRandomMatchPropDelayMatch(RandomPropMatchDelay* prop, float dt) {
    if (!prop->countDown(dt)) return;
    for (const auto& [column, row] : prop->matchPosList) {
        fixedPosHappenEffectMatch(*prop->getMatchInfo(), column, row, false);
        m_pool->decreaseStateAtColumnRow(column, row, StateStrikeTarget, 1);
    }
    prop->setMatchComplete(true);
}
