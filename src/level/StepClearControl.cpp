#include "level/StepClearControl.h"

#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/ScoreControl.h"

void StepClearControl::update(float dt) {
    m_flying.update(dt, [this](BlockBase* block) { completeStepChange(static_cast<Pieces*>(block)); });
}

bool StepClearControl::handleComplete() {
    return m_pool->getRemainStep() == 0 && m_flying.isEmpty();
}

void StepClearControl::clearingOneTimesStep() {
    if (m_pool->getRemainStep() <= 0) return;
    const std::vector<Pieces*> candidates = findCandidates();
    if (candidates.empty()) { // the moves that are left are worth nothing then
        m_pool->setRemainStep(0);
        return;
    }
    m_pool->setRemainStep(m_pool->getRemainStep() - 1);
    const PiecesEffectType effect = drawEffect();
    const int index = MatchDataPool::RandomInt(0, static_cast<int>(candidates.size()) - 1);
    Pieces* piece = candidates[static_cast<size_t>(index)];
    piece->changePiecesEffect(effect);
    MsgBase msg(MsgTypeStepToEffect, piece);
    MsgDispatch::getInstance()->postMsg(msg);
    if (Cof_StepToEffectFlyTime >= 0.001f)
        m_flying.add(piece, Cof_StepToEffectFlyTime);
    else
        completeStepChange(piece);
}

// Plain pieces that could become special by a match, from the top row down.
std::vector<Pieces*> StepClearControl::findCandidates() const {
    std::vector<Pieces*> candidates;
    for (int row = MZ_EndRow; row >= MZ_StartRow; --row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (piece && piece->isBaseColorTypePieces() && piece->couldBeCombine() &&
                !m_pool->getItems(column, row)->isHaveForbidPiecesNormalMatch() &&
                m_pool->isMatchValidAtColumnRow(column, row))
                candidates.push_back(piece);
        }
    return candidates;
}

PiecesEffectType StepClearControl::drawEffect() const {
    int draw = MatchDataPool::RandomInt(1, Cof_StepToEffectVertical + Cof_StepToEffectHorizontal +
                                               Cof_StepToEffectBomb + Cof_StepToEffectFish);
    for (const auto& [effect, weight] : Cof_StepToEffectWeight) {
        draw -= weight;
        if (draw <= 0) return PiecesEffectType(effect);
    }
    return EffectVertical;
}

void StepClearControl::completeStepChange(Pieces* piece) {
    GameDirector* director = GameDirector::getInstance();
    director->getScoreControl()->clearStepGetScore(piece->getColumn(), piece->getRow());
    if (ItemBase* cover = m_pool->getItems(piece->getColumn(), piece->getRow())->getTopOrderItem()) {
        MatchInfoDef hit;
        hit.matchType = MatchTypeStepToEffect;
        director->getMatchControl()->itemIntoMatchStart(cover, hit);
        if (cover->isMatchStateNone()) return; // it held; the piece stays under it
    }
    director->getMatchControl()->piecesIntoAutoMatch(piece);
}
