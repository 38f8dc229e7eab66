#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ItemFenceControl.h"

#include <utility>

// The running effects, and the one way in which all of them strike a cell.

void MatchControl::increaseDelayMatch(std::unique_ptr<MatchEffectDelay> effect) {
    effectDelayList.push_back(std::move(effect));
}

// An effect that another one starts on the way runs in the same frame.
void MatchControl::updateEffectDelayMatch(float dt) {
    for (size_t i = 0; i < effectDelayList.size();) {
        handleEffect(effectDelayList[i].get(), dt);
        if (effectDelayList[i]->getMatchComplete())
            effectDelayList.erase(effectDelayList.begin() + static_cast<std::ptrdiff_t>(i));
        else
            ++i;
    }
}

void MatchControl::handleEffect(MatchEffectDelay* effect, float dt) {
#define HANDLE(kind, Record, handler)                                                                        \
    case kind:                                                                                               \
        return handler(static_cast<Record*>(effect), dt);

    switch (effect->getDelayMatchType()) {
        HANDLE(DelaySingle, SingleMatchDelay, handleSingleDelayMatch)
        HANDLE(DelayFish, FishMatchDelay, handleFishDelayMatch)
        HANDLE(DelayFishRound, FishRoundMatchDelay, handleFishRoundDelayMatch)
        HANDLE(DelayVertical, VerticalMatchDelay, handleVerticalDelayMatch)
        HANDLE(DelayHorizontal, HorizontalMatchDelay, handleHorizontalDelayMatch)
        HANDLE(DelayBomb, BombMatchDelay, handleBombDelayMatch)
        HANDLE(DelayLineWithLine, LineWithLineMatchDelay, handleLineWithLineDelayMatch)
        HANDLE(DelayBombWithLine, BombWithLineMatchDelay, handleBombWithLineDelayMatch)
        HANDLE(DelayBombWithBomb, BombWithBombMatchDelay, handleBombWithBombDelayMatch)
        HANDLE(DelayFishWithLine, FishWithLineMatchDelay, handleFishWithLineDelayMatch)
        HANDLE(DelayFishWithFish, FishWithFishMatchDelay, handleFishWithFishDelayMatch)
        HANDLE(DelayFishWithBomb, FishWithBombMatchDelay, handleFishWithBombDelayMatch)
        HANDLE(DelayColor, ColorMatchDelay, handleColorDelayMatch)
        HANDLE(DelayColorWithNormalEffect, ColorWithNormalEffectDelay, handleColorWithNormalEffectDelayMatch)
        HANDLE(DelayColorWithColor, ColorWithColorMatchDelay, handleColorWithColorDelayMatch)
        HANDLE(DelayJellyCakeBomb, JellyCakeBombMatchDelay, handleJellyCakeBombDelayMatch)
        HANDLE(DelayJellyBombBomb, JellyBombBombMatchDelay, handleJellyBombBombDelayMatch)
        HANDLE(DelayBalloon, BalloonMatchDelay, handleBalloonMatchDelayMatch)
        HANDLE(DelayMagicStone, MagicStoneMatchDelay, handleMagicStoneBombDelayMatch)
        HANDLE(DelayBombProp, BombPropMatchDelay, handleBombPropDelayMatch)
        HANDLE(DelayRandomProp, RandomPropMatchDelay, handleRandomMatchPropDelayMatch)
    }
#undef HANDLE
}

BlockBase* MatchControl::fixedPosHappenEffectMatch(MatchInfoDef& info, int column, int row, bool force) {
    if (!m_pool->isCellInPlay(column, row)) return nullptr;
    setCBMatchTag(column, row, CBMatchTagEffect);
    handleEffectMatchCreateJam(column, row, &info, false);

    const MatchItem* stack = m_pool->getItems(column, row);
    ItemBase* item = stack->getTopOrderItem();
    if (!item) item = stack->getPiecesOrderItem();
    if (!item) {
        Pieces* piece = m_pool->getPiecesWithPos(column, row);
        if (piece && (force || piece->isDropStateNone())) {
            if (piece->couldMatchByEffect()) tryMakePiecesMatch(piece, info);
            return piece;
        }
        item = stack->getBottomOrderItem();
    }
    if (item && item->itemNeedEffectMatch()) itemIntoMatchStart(item, info);
    return item;
}

BlockBase* MatchControl::strikeCell(const CoordinateInt& cell, MatchInfoDef& info, unsigned options) {
    const auto [column, row] = cell;
    if (options & StrikeHighlight) {
        MsgMatchPosHighLight msg;
        msg.column = column;
        msg.row = row;
        msg.matchType = info.matchType;
        MsgDispatch::getInstance()->postMsg(msg);
    }
    if (options & StrikeLock) lockCell(cell);
    BlockBase* hit = fixedPosHappenEffectMatch(info, column, row, options & StrikeFalling);
    if (options & StrikeFences) strikeFencesAround(cell, info);
    return hit;
}

void MatchControl::strikeCells(const std::vector<CoordinateInt>& cells, MatchInfoDef& info,
                               unsigned options) {
    for (const CoordinateInt& cell : cells)
        strikeCell(cell, info, options);
}

void MatchControl::strikeFencesAround(const CoordinateInt& cell, const MatchInfoDef& info) {
    static const std::vector<CoordinateInt> sides(RoundDirectionList.begin(), RoundDirectionList.end());
    GameDirector::getInstance()->getItemFenceControl()->tryMatchItemFence(info, cell.column, cell.row, sides);
}

void MatchControl::lockCell(const CoordinateInt& cell) {
    m_pool->increaseStateAtColumnRow(cell.column, cell.row, StateDropLocked, 1);
}

void MatchControl::unlockCell(const CoordinateInt& cell) {
    m_pool->decreaseStateAtColumnRow(cell.column, cell.row, StateDropLocked, 1);
}

void MatchControl::unlockCells(const std::vector<CoordinateInt>& cells) {
    for (const CoordinateInt& cell : cells)
        unlockCell(cell);
}
