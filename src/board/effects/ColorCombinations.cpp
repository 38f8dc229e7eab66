#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <array>

// A colour piece swapped with a plain piece takes that colour; with a fish, line or bomb it makes the
// colour's pieces such specials and sets them off; with another colour piece it sweeps the board.

namespace {

constexpr float NoWait = 0.001f;        // seconds; so short a wait is none
constexpr float HoldAutoMatch = 999999; // seconds; until the last piece is handed out

EffectSwapEnum kindWithColor(const Pieces* special) {
    constexpr std::array kinds{EffectSwapNone, EffectSwapColorWithFish, EffectSwapColorWithVertical,
                               EffectSwapColorWithHorizontal, EffectSwapColorWithBomb};
    return kinds[static_cast<size_t>(special->getPiecesEffectType())];
}

// Lines come out in both directions, whichever was swapped.
PiecesEffectType drawEffect(EffectSwapEnum kind) {
    if (kind == EffectSwapColorWithBomb) return EffectBomb;
    if (kind == EffectSwapColorWithFish) return EffectFish;
    return MatchDataPool::RandomInt(1, 100) <= 50 ? EffectHorizontal : EffectVertical;
}

// Whether the combination aims at pieces with `effect`: those that it can change, and those that are already
// what it makes.
bool isAimedWith(PiecesEffectType effect, PiecesEffectType special) {
    const auto isLine = [](PiecesEffectType one) { return one == EffectVertical || one == EffectHorizontal; };
    return effect == EffectNone || effect == EffectChameleon || effect == special ||
           (isLine(effect) && isLine(special));
}

// One part of the ring around two cells, on the side of one of them: the front, then the two flanks from that
// cell's line outward.
std::vector<CoordinateInt> ringPart(const CoordinateInt& cell, const CoordinateInt& outward, int distance) {
    const bool isRow = outward.row == 0;
    const auto at = [&](int ahead, int aside) {
        return isRow ? cell + CoordinateInt{outward.column * ahead, aside}
                     : cell + CoordinateInt{aside, outward.row * ahead};
    };
    std::vector<CoordinateInt> cells;
    for (int aside = -distance; aside <= distance; ++aside)
        cells.push_back(at(distance, aside));
    const int firstFlank = isRow ? distance : -distance; // above, or on the left
    for (int ahead = 0; ahead < distance; ++ahead) {
        cells.push_back(at(ahead, firstFlank));
        cells.push_back(at(ahead, -firstFlank));
    }
    return cells;
}

} // namespace

void MatchControl::swap_effectColorWithNormalMatch(Pieces* colorPieces, Pieces* plainPieces,
                                                   PiecesType color) {
    piecesIntoMatchOfSwapEffect(colorPieces, MatchTypeSwap, EffectSwapColorWithPieces);
    rewardCombination(EffectSwapColorWithPieces, colorPieces, plainPieces);
    effectColorPiecesMatch(colorPieces, color);
    // Another colour effect already takes the colour, so nobody will come for the plain piece.
    if (color == PiecesColourless) plainPieces->setNormalMatchEnable(true);
}

void MatchControl::swap_effectColorWithEffectMatch(Pieces* colorPieces, Pieces* special, PiecesType color) {
    const EffectSwapEnum kind = kindWithColor(special);
    piecesIntoMatchOfSwapEffect(colorPieces, MatchTypeSwap, kind);
    const bool jamSpread = rewardCombination(kind, colorPieces, special);
    const std::vector<Pieces*> aims = findAimsOfCombination(colorPieces, special, color);
    for (Pieces* piece : aims)
        reserveForColorEffect(piece);
    auto* effect = startEffect<ColorWithNormalEffectDelay>(kind, colorPieces->getObjUUID(), aims, color);
    effect->getMatchInfo()->carryJam = jamSpread;

    MsgColorWithNormalEffectMatch msg;
    msg.colorPieces = colorPieces;
    msg.effectPieces = special;
    msg.aims = aims;
    msg.aimType = color;
    MsgDispatch::getInstance()->postMsg(msg);
    colorPieces->setMatchProcessTime(Cof_EffectColorWithEffectWaitTime_1 +
                                     Cof_EffectColorWithEffectEachWaitTime * static_cast<float>(aims.size()) +
                                     Cof_EffectColorWithEffectWaitTime_2 + Cof_PiecesMatchNeedTime);
    setAutoMatchTimeGap(HoldAutoMatch);
}

std::vector<Pieces*> MatchControl::findAimsOfCombination(const Pieces* colorPieces, Pieces* special,
                                                         PiecesType color) const {
    std::vector<Pieces*> aims{special};
    for (int row = MZ_EndRow; row >= MZ_StartRow; --row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (piece && piece != colorPieces && piece != special && piece->getPiecesType() == color &&
                isPiecesCouldAimedByColorEffect(piece) &&
                isAimedWith(piece->getPiecesEffectType(), special->getPiecesEffectType()))
                aims.push_back(piece);
        }
    return aims;
}

void MatchControl::handleColorWithNormalEffectDelayMatch(ColorWithNormalEffectDelay* effect, float dt) {
    if (!effect->countDown(dt)) return;
    do {
        const bool isLast = static_cast<size_t>(effect->aimIndex) + 1 == effect->aimPiecesList.size();
        Pieces* piece = effect->aimPiecesList[static_cast<size_t>(effect->aimIndex++)];
        if (piece && piece->isMatchStateNone()) {
            MsgColorWithNormalEffectMatchInProcess msg;
            msg.pieces = piece;
            msg.fired = handOutNextAim(effect, piece);
            msg.colorPiecesID = effect->getColorPiecesID();
            msg.last = isLast;
            MsgDispatch::getInstance()->postMsg(msg);
        }
        if (isLast) {
            setAutoMatchTimeGap(Cof_EffectColorWithEffectWaitTime_2);
            if (effect->aimPiecesType != PiecesColourless)
                m_pool->colorAimedFlags[static_cast<size_t>(effect->aimPiecesType)] = false;
            return effect->setMatchComplete(true);
        }
    } while (Cof_EffectColorWithEffectEachWaitTime <= NoWait);
    effect->setDelayTime(Cof_EffectColorWithEffectEachWaitTime);
}

// Makes the piece the combination's special and queues it to fire. An item over it that only a hit removes
// takes the hit instead, and the piece is let go.
bool MatchControl::handOutNextAim(ColorWithNormalEffectDelay* effect, Pieces* piece) {
    const auto [column, row] = piece->getCell();
    if (effect->getMatchInfo()->carryJam) tryCreateJamAtColumnRow(column, row, true);
    const auto makeSpecial = [&] {
        if (piece->couldBeCombine()) piece->changePiecesEffect(drawEffect(effect->getEffectSwapType()));
    };
    ItemBase* top = m_pool->getItems(column, row)->getTopOrderItem();
    bool isFree = !top || !top->itemNeedEffectMatch();
    if (isFree) {
        makeSpecial();
    } else {
        MatchInfoDef info;
        info.matchType = MatchTypeColor;
        itemIntoMatchStart(top, info);
        if (!Cof_ColorWithNormalEffectBreakWithTopEle) {
            makeSpecial();
            isFree = top->getItemLevel() < 1;
        }
    }
    if (isFree) {
        piece->setBeColorEffectHit(true);
        piecesIntoAutoMatch(piece);
    } else {
        releaseFromColorEffect(piece);
    }
    return isFree;
}

void MatchControl::swap_effectColorWithEffectColorMatch(Pieces* first, Pieces* second) {
    const bool jamSpread = openCombination(EffectSwapColorWithColor, first, second);
    auto* sweep =
        startEffect<ColorWithColorMatchDelay>(first->getColumn(), first->getRow(), second->getColumn(),
                                              second->getRow(), Cof_ColorWithColorMatchWaitTime);
    sweep->getMatchInfo()->carryJam = jamSpread;
    MsgColorWithColorMatch msg;
    msg.first = first;
    msg.second = second;
    MsgDispatch::getInstance()->postMsg(msg);
}

// Swaps were barred when this one was granted, and are free again after the sweep.
void MatchControl::handleColorWithColorDelayMatch(ColorWithColorMatchDelay* sweep, float dt) {
    if (!sweep->countDown(dt)) return;
    MatchInfoDef& info = *sweep->getMatchInfo();
    if (Cof_ColorWithColorMatchModel == 2) {
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
                strikeCell({column, row}, info, StrikeFalling | StrikeFences);
        sweep->firstHalfDone = sweep->secondHalfDone = true;
    } else {
        const CoordinateInt cells[] = {{sweep->column, sweep->row}, {sweep->otherColumn, sweep->otherRow}};
        const CoordinateInt outward = sweep->sameRow ? DirectionLeft : DirectionUp;
        const bool inOrder = cells[0] - cells[1] == outward; // the left or the upper cell comes first
        const int distance = sweep->getMatchTimes() + 1;
        if (!sweep->firstHalfDone)
            sweep->firstHalfDone =
                !strikeRingPart(ringPart(cells[inOrder ? 0 : 1], outward, distance), info, EleNone);
        if (!sweep->secondHalfDone)
            sweep->secondHalfDone =
                !strikeRingPart(ringPart(cells[inOrder ? 1 : 0], -outward, distance), info, EleNone);
        sweep->setMatchTimes(distance);
        sweep->setDelayTime(Cof_ColorWithColorMatchGapTime);
    }
    if (!sweep->firstHalfDone || !sweep->secondHalfDone) return;
    m_pool->decreaseGlobalSwapLock();
    sweep->setMatchComplete(true);
}

// One part of a growing ring; cells with the spared element are not hit. False once the part lies outside the
// match zone.
bool MatchControl::strikeRingPart(const std::vector<CoordinateInt>& cells, MatchInfoDef& info,
                                  MyElement spared) {
    bool isInside = false;
    for (const CoordinateInt& cell : cells) {
        if (!m_pool->isMatchZoneColumnRow(cell.column, cell.row, true)) continue;
        isInside = true;
        if (!m_pool->getItems(cell.column, cell.row)->isHaveFixedItem(spared))
            strikeCell(cell, info, StrikeFalling);
        strikeFencesAround(cell, info);
    }
    return isInside;
}
