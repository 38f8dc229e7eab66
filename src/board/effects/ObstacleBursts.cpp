/*
 * Starts the strikes of several obstacles and carries two of them, balloons and magic stones,
 * through their later steps. Creating such a burst leaves a record behind; its handler is called
 * with the frame time, counts the record down, strikes when the delay has run out and marks the
 * record complete at the end. Magic box targets and rocket shells become single and line records
 * instead. Bear ice cells gather in a shared list and are struck as one batch, without a record.
 */
#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <utility>

// Balloons, magic stones, magic boxes, rocket shells and the bears under ice: what they strike when they go
// off.

namespace {

// Far more than the obstacles of a playable level strike in one turn.
constexpr int MostObstacleStrikes = 200;

// The stage sent is the step that is just running, because the handler raises the tag only after
// its switch: 0 when the neighbours are locked, 1 when they are struck. The release sends nothing.
void postBalloon(const BalloonMatchDelay* balloon) {
    MsgBalloonBombMatch msg;
    msg.position = {balloon->positionX, balloon->positionY};
    msg.stage = balloon->getMatchProcessTag();
    MsgDispatch::getInstance()->postMsg(msg);
}

} // namespace

void MatchControl::processBalloonBombInMatchChains(const MatchChainList& chains) {
    for (const auto& chain : chains)
        if (Pieces* balloon = chain->getTargetBalloonPieces())
            createBalloonBombMatch(balloon, Cof_BalloonCombineToStartTime);
}

BalloonMatchDelay* MatchControl::createBalloonBombMatch(Pieces* balloon, float delay) {
    const auto [column, row] = balloon->getCell();
    const MatchVec2 position = balloon->getCurrentPos();
    auto* burst = startEffect<BalloonMatchDelay>(column, row, position.x, position.y, delay);
    lockCell({column, row});
    if (!balloon->isEffectNone()) { // it may outlive its burst
        // This lock is given back in the last step of handleBalloonMatchDelayMatch. The record
        // keeps the id and not the pointer, so that a piece removed in the meantime is simply not
        // found.
        balloon->increaseDropLock(1);
        burst->balloonPiecesID = balloon->getObjUUID();
    }
    // Jam is looked up once, before anything is struck, and travels in the record's info to every
    // cell that the burst hits later.
    burst->getMatchInfo()->carryJam = m_pool->getItems(column, row)->isHaveFixedItem(EleJam);
    return burst;
}

void MatchControl::handleBalloonMatchDelayMatch(BalloonMatchDelay* balloon, float dt) {
    enum Step { Starting, Striking, Releasing };
    if (!balloon->countDown(dt)) return;
    // The neighbours are worked out afresh in each step that is due. The first step locks them and
    // the last unlocks them, so both must arrive at the same cells: origin and zone test have to
    // stay as they are in between.
    std::vector<CoordinateInt> cells;
    for (const CoordinateInt& direction : AllDirectionList) {
        const CoordinateInt cell = balloon->getOrigin() + direction;
        if (m_pool->isExistTileMatchZone(cell.column, cell.row)) cells.push_back(cell);
    }
    switch (balloon->getMatchProcessTag()) {
    case Starting:
        for (const CoordinateInt& cell : cells)
            lockCell(cell);
        postBalloon(balloon);
        balloon->setDelayTime(Cof_BalloonStartToBombTime);
        break;
    case Striking:
        // Validity is tested only for the strike. Locking and unlocking go by the whole list, so a
        // cell that is skipped here still gets its lock back.
        for (const CoordinateInt& cell : cells)
            if (m_pool->isMatchValidAtColumnRow(cell.column, cell.row))
                strikeCell(cell, *balloon->getMatchInfo(), StrikeFalling | StrikeHighlight | StrikeFences);
        postBalloon(balloon);
        balloon->setDelayTime(Cof_BalloonBombToEndTime);
        break;
    default:
        // The balloon's own cell was locked in createBalloonBombMatch and not in the Starting
        // step, hence the separate unlock.
        unlockCell(balloon->getOrigin());
        unlockCells(cells);
        if (Pieces* piece = m_pool->getPiecesWithID(balloon->balloonPiecesID);
            piece && piece->isMatchStateNone())
            piece->decreaseDropLock(1);
        balloon->setMatchComplete(true);
    }
    balloon->setMatchProcessTag(balloon->getMatchProcessTag() + 1);
}

bool MatchControl::takeObstacleStrike() {
    // With 199 strikes counted the call still succeeds and makes it 200; from then on it refuses
    // and the count stays.
    if (obstacleStrikes >= MostObstacleStrikes) return false;
    ++obstacleStrikes;
    return true;
}

// An arrow: a bar of four across the stone's direction, three cells one step ahead, one two steps ahead.
void MatchControl::checkMagicStoneShowMagic(ItemMagicStone* stone) {
    if (!stone->getNeedShowMagic()) return;
    // A refused stone loses its request, so it does not ask again on the next check.
    if (!takeObstacleStrike()) return stone->setNeedShowMagic(false);
    constexpr std::pair<int, int> arrow[] = {{0, -2}, {0, -1}, {0, 1}, {0, 2},
                                             {1, -1}, {1, 0},  {1, 1}, {2, 0}}; // steps ahead and aside
    const auto [column, row] = stone->getCell();
    auto* magic = startEffect<MagicStoneMatchDelay>(column, row, stone, Cof_MagicStoneBombGapTime,
                                                    Cof_MagicStoneMatchWaitTime);
    const CoordinateInt ahead = stepOfDirection(stone->getDirection());
    // The arrow is the same on both sides of its axis, so it does not matter which of the two
    // crosswise directions is taken.
    const CoordinateInt aside = ahead.row != 0 ? DirectionRight : DirectionDown;
    // A stone without a direction strikes no cell, but its record still runs and clears the
    // stone's flag at the end.
    if (ahead != CoordinateInt{})
        for (const auto& [steps, side] : arrow) {
            // For a stone at column 4, row 4 with a step ahead of {1, 0}, the pair {2, 0} gives
            // column 6, row 4, and the pairs {0, -2} and {0, 2} give rows 2 and 6 of column 4.
            const CoordinateInt cell{column + ahead.column * steps + aside.column * side,
                                     row + ahead.row * steps + aside.row * side};
            if (!m_pool->isExistTileMatchZone(cell.column, cell.row) ||
                !m_pool->isMatchValidAtColumnRow(cell.column, cell.row))
                continue;
            const MatchItem* stack = m_pool->getItems(cell.column, cell.row);
            // Terrain that occupies the cell shields it, unless the stack also holds an item that
            // needs the effect.
            if (!stack->isHaveOccupyTerrain() || stack->isHaveNeedEffectMatchItem())
                magic->matchPosList.push_back(cell);
        }
    MsgMagicStoneBombStart msg;
    msg.stone = stone;
    msg.cells = magic->matchPosList;
    MsgDispatch::getInstance()->postMsg(msg);
}

void MatchControl::handleMagicStoneBombDelayMatch(MagicStoneMatchDelay* magic, float dt) {
    // The duration runs from the start of the record and not from the strike. With a delay of 0.3
    // and a duration of 1.0 the stone is finished after 1.0 seconds, not 1.3, though never in the
    // same call as the strike.
    magic->setDurationTime(magic->getDurationTime() - dt);
    if (!magic->getBombComplete()) {
        if (!magic->countDown(dt)) return;
        strikeCells(magic->matchPosList, *magic->getMatchInfo(), StrikeFalling);
        magic->setBombComplete(true);
    } else if (magic->getDurationTime() <= 0) {
        if (ItemMagicStone* stone = magic->getMagicStone()) stone->setNeedShowMagic(false);
        magic->setMatchComplete(true);
    }
}

// The cells are already reserved; the strikes release them.
void MatchControl::eleStrikeMatch_MagicBox(const std::vector<std::pair<CoordinateInt, int64_t>>& targets) {
    for (const auto& [cell, piecesID] : targets) {
        auto* strike = startEffect<SingleMatchDelay>(cell.column, cell.row, Cof_MagicBoxHandleMatchTime);
        strike->getMatchInfo()->matchType = MatchTypeMagicBox;
        // Without a piece id, or when the id no longer finds a piece, the strike still starts for
        // the cell and its target stays at -1.
        if (piecesID <= 0) continue;
        if (Pieces* piece = m_pool->getPiecesWithID(static_cast<ObjectId>(piecesID))) {
            piece->increaseDropLock(1);
            strike->setTargetPiecesID(piecesID);
        }
    }
}

void MatchControl::eleStrikeMatch_RocketShell(ItemRocketShell* shell) {
    const auto [column, row] = shell->getCell();
    LineMatchDelay* line = nullptr;
    if (shell->getPlaceType() == PlaceTypeRow)
        line = effectHorizontalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
    else if (shell->getPlaceType() == PlaceTypeColumn)
        line = effectVerticalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
    // The gap is replaced after the line was created, so only lines fired by a shell spread at
    // this pace. Any other place type fires nothing.
    if (line) line->setGapTimeEachSpread(Cof_RocketGapTimeEachSpread);
}

void MatchControl::increaseWaitBearBottomIceMatchPos(const CoordinateInt& cell) {
    waitBearBottomIcePosList.push_back(cell);
}

void MatchControl::handleWaitBearBottomIceMatch() {
    if (waitBearBottomIcePosList.empty()) return;
    // The list is emptied before the strikes, so a cell that is added while they run waits for the
    // next call and does not disturb this loop.
    const std::vector<CoordinateInt> cells = std::exchange(waitBearBottomIcePosList, {});
    MatchInfoDef info;
    info.matchType = MatchTypeBearBottomIce;
    strikeCells(cells, info, 0);
}
