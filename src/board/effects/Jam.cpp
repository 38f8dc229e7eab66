/*
 * Lays jam on cells and decides when it spreads. A normal match hands over its cells at once and
 * all of them are considered if one has jam. A running effect instead asks cell by cell and
 * remembers in carryJam of its match info whether it brings jam along. Both ways end in layJam,
 * which creates the element and reports it to the mission, followed by a message with the new
 * items.
 */
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"

#include <algorithm>

// Jam spreads with whatever passes over it: chains, combinations, and the hits of running effects.

namespace {

bool isLine(const MatchInfoDef& info) {
    return info.matchType == MatchTypeHorizontal || info.matchType == MatchTypeVertical;
}

void postJam(std::vector<ItemBase*> jam) {
    MsgCreateJam msg;
    msg.items = std::move(jam);
    MsgDispatch::getInstance()->postMsg(msg);
}

} // namespace

// Tests nothing itself, so callers must have ruled out cells that already have jam or that block
// it. It posts no message either, which lets tryCreateJamWithPos gather several items into one.
ItemBase* MatchControl::layJam(int column, int row) {
    BlockBase* jam = m_pool->createElementAtColumnRow(column, row, EleJam, 1, 0, 0, 0, 0);
    GameDirector::getInstance()->getMissionControl()->completeFixedTypeMission(MissionJam, column, row);
    return static_cast<ItemBase*>(jam);
}

void MatchControl::tryCreateJamAtColumnRow(int column, int row, bool check) {
    const MatchItem* stack = m_pool->getItems(column, row);
    // With check false the tests are skipped, as handleEffectMatchCreateJam has made its own. The
    // tile is tested first, so the stack is not read where there is none.
    if (check &&
        (!m_pool->getTile(column, row) || stack->isHaveFixedItem(EleJam) || stack->isHaveBreakJamSpread()))
        return;
    postJam({layJam(column, row)});
}

void MatchControl::tryCreateJamWithPos(const std::vector<CoordinateInt>& cells) {
    std::vector<ItemBase*> created;
    for (const auto& [column, row] : cells) {
        // Unsuitable cells are passed over one by one and do not keep the rest from getting jam.
        if (!m_pool->isExistTileMatchZone(column, row) || !m_pool->isMatchValidAtColumnRow(column, row))
            continue;
        const MatchItem* stack = m_pool->getItems(column, row);
        if (!stack->isHaveFixedItem(EleJam) && !stack->isHaveBreakJamSpread())
            created.push_back(layJam(column, row));
    }
    if (!created.empty()) postJam(std::move(created));
}

bool MatchControl::handleNormalMatchCreateJam(const std::vector<CoordinateInt>& cells) {
    const bool hasJam = std::ranges::any_of(cells, [this](const CoordinateInt& cell) {
        return m_pool->getItems(cell.column, cell.row)->isHaveFixedItem(EleJam);
    });
    // One cell with jam is enough for the whole match. The result tells whether jam was there, not
    // whether new jam was laid.
    if (hasJam) tryCreateJamWithPos(cells);
    return hasJam;
}

bool MatchControl::isJamStopped(int column, int row, bool lollipopPasses) const {
    const Pieces* piece = m_pool->getPiecesWithPos(column, row);
    // The exception for the lollipop covers only the piece; an item in the stack that breaks the
    // spread stops jam in either case.
    const bool passes =
        !piece || !piece->isBreakJamSpread() || (piece->getPiecesType() == PiecesLollipop && lollipopPasses);
    return !passes || m_pool->getItems(column, row)->isHaveBreakJamSpread();
}

// A line takes jam along from the first cell that has some up to the next obstacle. Other effects carry jam
// from the start or never.
void MatchControl::handleEffectMatchCreateJam(int column, int row, MatchInfoDef* info, bool lollipopPasses) {
    if (!m_pool->isCellInPlay(column, row)) return;
    const bool hasJam = m_pool->getItems(column, row)->isHaveFixedItem(EleJam);
    if (!hasJam && !info->carryJam) return;
    if (isJamStopped(column, row, lollipopPasses)) {
        // Traced for a line over plain, jam, plain, obstacle, plain: it picks jam up at the second
        // cell, lays it on the third, loses it at the fourth and leaves the fifth without. An
        // effect that is no line keeps its flag at an obstacle and goes on beyond it.
        if (isLine(*info)) info->carryJam = false;
    } else if (!info->carryJam) {
        // Reached only if the cell has jam itself, so nothing needs laying here.
        info->carryJam = isLine(*info);
    } else if (!hasJam && m_pool->getTile(column, row)) {
        tryCreateJamAtColumnRow(column, row, false);
    }
}

void MatchControl::handleHorVerMatchStart(int column, int row, LineMatchDelay* line) {
    MatchInfoDef& info = line->firstInfo();
    handleEffectMatchCreateJam(column, row, &info, info.matchWay == MatchWayCross);
    // The origin is handled once, with the first info, and the outcome copied, so both halves set
    // out in the same state. Later each half changes only its own flag.
    line->secondInfo().carryJam = info.carryJam;
}
