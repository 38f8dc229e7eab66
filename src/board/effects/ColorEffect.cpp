#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"

#include <utility>

// A colour piece takes every piece of one colour: it holds them in place, marks them one after the other,
// leaves them a frame to match by themselves, and breaks the rest.

namespace {

constexpr float NoWait = 0.001f; // seconds; so short a wait is none

} // namespace

bool MatchControl::isPiecesCouldAimedByColorEffect(const Pieces* piece) const {
    if (!piece || !piece->isMatchStateNone() || piece->getBeInSwapping() || piece->getBeInCombining() ||
        piece->isBeEffectMatchLocked() || !piece->isCouldNormalMatchType())
        return false;
    const auto [column, row] = piece->getCell();
    return m_pool->isMatchValidAtColumnRow(column, row) &&
           !m_pool->getItems(column, row)->isHaveOverCoverPieces();
}

PiecesType MatchControl::getColorAimPiecesType(bool skipMissionColors, bool skipBalloon) {
    colorAimCount.fill(0);
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
            const Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!isPiecesCouldAimedByColorEffect(piece)) continue;
            const auto kind = static_cast<size_t>(piece->getPiecesType());
            if (!m_pool->colorAimedFlags[kind]) ++colorAimCount[kind];
        }
    const MissionControl* missions = GameDirector::getInstance()->getMissionControl();
    size_t best = PiecesColourless; // nothing aimable is colourless, so its count is 0
    for (size_t kind = 0; kind < colorAimCount.size(); ++kind) {
        if (colorAimCount[kind] <= colorAimCount[best] || (skipBalloon && kind == PiecesBalloon)) continue;
        if (!skipMissionColors || !missions->checkPiecesTypeInMission(PiecesType(kind))) best = kind;
    }
    return PiecesType(best);
}

void MatchControl::reserveForColorEffect(Pieces* piece) {
    piece->setNormalMatchEnable(false);
    piece->increaseDropLock(1);
    piece->increaseSwapLock();
    if (Cof_ColorEffectMatchForbidTargetBeMatch) piece->increaseBeEffectMatchLock();
}

void MatchControl::releaseFromColorEffect(Pieces* piece) {
    piece->setNormalMatchEnable(true);
    piece->decreaseDropLock(1);
    piece->decreaseSwapLock();
    if (Cof_ColorEffectMatchForbidTargetBeMatch) piece->decreaseBeEffectMatchLock();
}

ColorMatchDelay* MatchControl::effectColorPiecesMatch(Pieces* colorPieces, PiecesType color) {
    std::vector<RecordColorMatch> aims;
    for (int row = MZ_EndRow; color != PiecesColourless && row >= MZ_StartRow; --row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!piece || piece->getPiecesType() != color || !isPiecesCouldAimedByColorEffect(piece))
                continue;
            aims.push_back(
                {column, row, piece->getObjUUID(), m_pool->getItems(column, row)->isHaveTopOrderItem()});
            reserveForColorEffect(piece);
        }
    const auto [column, row] = colorPieces->getCell();
    // The colour piece stays, breaking, until its effect is over.
    colorPieces->setMatchProcessTime(Cof_ColorEffectMatchWaitTime_1 +
                                     Cof_ColorEffectMatchEachWaitTime * static_cast<float>(aims.size()) +
                                     Cof_ColorEffectMatchWaitTime_2 + Cof_PiecesMatchNeedTime);

    MsgColorMatch msg;
    msg.colorPieces = colorPieces;
    msg.aims = aims;
    msg.aimType = color;
    auto* effect = startEffect<ColorMatchDelay>(column, row, color, colorPieces->getObjUUID(),
                                                std::move(aims), Cof_ColorEffectMatchWaitTime_1);
    effect->getMatchInfo()->carryJam = m_pool->getItems(column, row)->isHaveFixedItem(EleJam);
    MsgDispatch::getInstance()->postMsg(msg);
    return effect;
}

void MatchControl::handleColorDelayMatch(ColorMatchDelay* effect, float dt) {
    enum Step { Marking, Combining, Matching };
    if (!effect->countDown(dt)) return;
    const auto count = static_cast<int>(effect->aimList.size());
    if (effect->processStep == Marking && count > 0) {
        do {
            markNextAim(effect);
            if (++effect->aimIndex == count) {
                effect->processStep = Combining;
                effect->setDelayTime(Cof_ColorEffectMatchWaitTime_2 > NoWait ? Cof_ColorEffectMatchWaitTime_2
                                                                             : 0);
                return;
            }
        } while (Cof_ColorEffectMatchEachWaitTime <= NoWait);
        return effect->setDelayTime(Cof_ColorEffectMatchEachWaitTime);
    }
    if (effect->processStep == Combining && Cof_ColorEffectMatchCombineEnable) {
        for (const RecordColorMatch& aim : effect->aimList)
            if (Pieces* piece = m_pool->getPiecesWithID(aim.piecesID)) piece->setNormalMatchEnable(true);
        effect->processStep = Matching;
        return;
    }
    if (count > 0) matchAims(effect);
    if (effect->getPiecesType() != PiecesColourless)
        m_pool->colorAimedFlags[static_cast<size_t>(effect->getPiecesType())] = false;
    effect->setMatchComplete(true);
}

void MatchControl::markNextAim(ColorMatchDelay* effect) {
    const auto index = static_cast<size_t>(effect->aimIndex);
    Pieces* piece = m_pool->getPiecesWithID(effect->aimList[index].piecesID);
    if (!piece || !piece->isMatchStateNone()) return;
    const auto [column, row] = piece->getCell();
    if (effect->getMatchInfo()->carryJam) tryCreateJamAtColumnRow(column, row, true);
    const ItemBase* top = m_pool->getItems(column, row)->getTopOrderItem();
    if (top && top->getElementType() == EleFly) tryMatchFlyAtColumnRow(column, row, *effect->getMatchInfo());
    piece->setBeColorEffectHit(true);

    MsgColorMatchInProcess msg;
    msg.pieces = piece;
    msg.blocked = top && top->isMatchStateNone();
    msg.colorPiecesID = effect->getColorPiecesID();
    msg.last = index + 1 == effect->aimList.size();
    MsgDispatch::getInstance()->postMsg(msg);
}

void MatchControl::matchAims(ColorMatchDelay* effect) {
    MsgColorMatchEnd msg;
    for (const RecordColorMatch& aim : effect->aimList) {
        Pieces* piece = m_pool->getPiecesWithID(aim.piecesID);
        if (!piece || !piece->isMatchStateNone()) continue;
        msg.pieces.push_back(aim.piecesID);
        releaseFromColorEffect(piece);
        if (!piece->getBeInCombining()) tryMakePiecesMatch(piece, *effect->getMatchInfo());
        if (piece->isMatchStateNone()) piece->setBeColorEffectHit(false);
    }
    MsgDispatch::getInstance()->postMsg(msg);
}
