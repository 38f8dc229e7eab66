#include "level/PiecesOperateControl.h"

#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array AllCorners{CornerTopLeft, CornerTopRight, CornerBottomRight, CornerBottomLeft};

} // namespace

void postOperateAccepted() {
    MsgBase msg(MsgTypeOperateAccepted);
    MsgDispatch::getInstance()->postMsg(msg);
}

PiecesOperateControl::PiecesOperateControl(MatchDataPool* pool)
    : BaseControl(pool) {}

PiecesOperateControl::~PiecesOperateControl() = default;

bool PiecesOperateControl::isCurrrentSwapPiecesEnable() {
    const GameState state = GameDirector::getInstance()->getGameMatchState();
    if (Cof_SwapInMatching == 1) return state == GameState::PlayerTurn && m_pending.empty();
    if (Cof_SwapInMatching == 2) return state == GameState::PlayerTurn || state == GameState::Running;
    return true;
}

bool PiecesOperateControl::trySwapPieces(int column1, int row1, int column2, int row2, bool force) {
    GameDirector* director = GameDirector::getInstance();
    Pieces* first = director->piecesAtColumnRow(column1, row1);
    Pieces* second = director->piecesAtColumnRow(column2, row2);
    if (!isCurrrentSwapPiecesEnable() || m_pool->isGlobalSwapLocked() ||
        director->checkAllMissionComplete() ||
        !MatchDataPool::checkTwoPosAdjacent(column1, row1, column2, row2) ||
        !m_pool->isPiecesCouldSwap(first))
        return false;
    if (!isSwapPossible(first, second, column2, row2)) {
        postOperateAccepted();
        MsgPiecesSwapBeObstruct msg; // the view shakes the piece toward its neighbour
        msg.pieces = first;
        msg.columnStep = column2 - column1;
        msg.rowStep = row2 - row1;
        MsgDispatch::getInstance()->postMsg(msg);
        return false;
    }

    auto swap = std::make_unique<MatchSwap>(first, second);
    swap->isForceSwap = force;
    swap->remainTime = force ? Cof_ForceSwapTime : Cof_SwapPiecesTime;
    setBeInSwapping(swap.get(), true);
    if (!force) processColorMatchReady(swap.get());
    MsgSwapPieces msg;
    msg.first = first;
    msg.second = second;
    msg.forced = force;
    msg.sameKind = swap->isSamePiecesType();
    MatchSwap* granted = m_pending.emplace_back(std::move(swap)).get();
    postOperateAccepted();
    m_pool->performSwap(granted);
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

// The checks whose failure the player is shown.
bool PiecesOperateControl::isSwapPossible(Pieces* first, Pieces* second, int column2, int row2) {
    if (!m_pool->isMatchZoneColumnRow(column2, row2, true) || !m_pool->isPiecesCouldSwap(second))
        return false;
    const CoordinateInt step = second->getCell() - first->getCell();
    if (m_pool->getExistFenceThisRound() &&
        m_pool->checkItemFenceExist(first->getColumn(), first->getRow(), step))
        return false;
    if (m_pool->getMissionLimitType() == MissionLimitTime) return !m_pool->checkLimitOver();
    // Each pending swap may cost a move.
    if (m_pool->getMissionLimitType() != MissionLimitSteps) return true;
    const int moves = m_pool->getRemainStep();
    return moves > 0 && static_cast<int>(m_pending.size()) < moves;
}

// Settles which colour a colour piece will aim at, and holds those pieces in place until it fires.
void PiecesOperateControl::processColorMatchReady(MatchSwap* swap) {
    if (swap->isColorEffectWithColorEffect()) return m_pool->increaseGlobalSwapLock();
    const bool withSpecial = swap->isColorEffectWithNormalEffect();
    if (!withSpecial && !swap->isColorEffectWithNormalPieces()) return;

    const bool firstIsColor = swap->firstPieces->getPiecesEffectType() == EffectColor;
    PiecesType aim = (firstIsColor ? swap->secondPieces : swap->firstPieces)->getPiecesType();
    if (withSpecial && aim == PiecesColourless) {
        aim = GameDirector::getInstance()->getMatchControl()->getColorAimPiecesType(true, true);
        if (aim == PiecesColourless) return;
    } else if (m_pool->colorAimedFlags[static_cast<size_t>(aim)]) {
        return; // another colour piece already takes them
    }
    swap->aimPiecesType = aim;
    m_pool->colorAimedFlags[static_cast<size_t>(aim)] = true;
    colorPiecesLockSwap(swap);
}

void PiecesOperateControl::colorPiecesLockSwap(MatchSwap* swap) {
    if (swap->aimPiecesType == PiecesColourless) return;
    const MatchControl* matchControl = GameDirector::getInstance()->getMatchControl();
    swap->lockedPieces.clear();
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!piece || piece->getPiecesType() != swap->aimPiecesType ||
                !matchControl->isPiecesCouldAimedByColorEffect(piece))
                continue;
            piece->increaseSwapLock();
            swap->lockedPieces.push_back(piece);
        }
}

void PiecesOperateControl::setBeInSwapping(MatchSwap* swap, bool value) {
    if (swap->firstPieces) swap->firstPieces->setBeInSwapping(value);
    if (swap->secondPieces) swap->secondPieces->setBeInSwapping(value);
}

void PiecesOperateControl::update(float dt) {
    // A swap that is granted while these are handled joins at the end.
    for (size_t i = 0; i < m_pending.size(); ++i) {
        m_pending[i]->remainTime -= dt;
        if (m_pending[i]->remainTime <= 0) handleSwapPieces(i);
    }
    std::erase_if(m_pending, [](const auto& swap) { return !swap || swap->phase == MatchSwap::Finished; });
}

// The time of the swap at this place of the list has run out.
void PiecesOperateControl::handleSwapPieces(size_t index) {
    MatchSwap* swap = m_pending[index].get();
    setBeInSwapping(swap, false); // else the two would not count as matching
    const bool complete = swap->firstPieces && swap->secondPieces;
    if (swap->phase == MatchSwap::SwappingBack || !complete) {
        swap->phase = MatchSwap::Finished;
        return;
    }
    GameDirector* director = GameDirector::getInstance();
    const bool forced = swap->isForceSwap;
    if (isSwapTriggerMatch(swap)) {
        swap->phase = MatchSwap::Finished;
        MatchControl* matchControl = director->getMatchControl();
        matchControl->setPiecesCombieFirst(swap->firstPieces);
        matchControl->setPiecesCombieFirst(swap->secondPieces);
        if (swap->isEffectSwap) {
            matchControl->increaseEffectSwapWaitMatch(std::move(m_pending[index]));
            matchControl->setMatchBonus(0);
        }
        director->operatePiecesStrikeMatch(forced);
    } else if (forced && !swap->isSamePiecesType()) { // the booster leaves them exchanged
        swap->phase = MatchSwap::Finished;
        director->operatePiecesStrikeMatch(true);
    } else {
        swapBack(swap);
    }
}

void PiecesOperateControl::swapBack(MatchSwap* swap) {
    setBeInSwapping(swap, true);
    m_pool->performSwap(swap);
    MsgSwapPieces msg;
    msg.first = swap->firstPieces;
    msg.second = swap->secondPieces;
    msg.swapBack = true;
    MsgDispatch::getInstance()->postMsg(msg);
    swap->phase = MatchSwap::SwappingBack;
    swap->remainTime = Cof_SwapBackPiecesTime;
}

bool PiecesOperateControl::isSwapTriggerMatch(MatchSwap* swap) {
    if (!swap->isForceSwap && isSwapOfSpecials(swap)) return true;
    const auto isMatched = [this](const Pieces* piece) {
        return isExistNormalMatchThreeAtColumnRow(piece->getColumn(), piece->getRow());
    };
    return isMatched(swap->firstPieces) || isMatched(swap->secondPieces);
}

// Specials that fire because they are swapped; notes on the record which.
bool PiecesOperateControl::isSwapOfSpecials(MatchSwap* swap) {
    const Pieces* first = swap->firstPieces;
    const Pieces* second = swap->secondPieces;
    const auto isColorWithPlain = [](const Pieces* color, const Pieces* plain) {
        return color->getPiecesEffectType() == EffectColor && plain->isCouldNormalMatchType();
    };
    if (isColorWithPlain(first, second) || isColorWithPlain(second, first) ||
        (first->couldSwapMatchDirectly() && second->couldSwapMatchDirectly()))
        return swap->isEffectSwap = true;
    if (Cof_EffectWithColor != 2) return false;
    for (const Pieces* piece : {first, second})
        if (piece->isNormalEffectPieces()) {
            swap->effectPieces = piece;
            return swap->isEffectSwap = swap->isSingleEffectSwap = true;
        }
    return false;
}

bool PiecesOperateControl::isExistNormalMatchThreeAtColumnRow(int column, int row) {
    const MatchControl* matchControl = GameDirector::getInstance()->getMatchControl();
    if (matchControl->hasChainAtColumnRow(column, row)) return true;
    return Cof_MatchSquare == 2 && std::ranges::any_of(AllCorners, [&](SquareCornerTypeEnum corner) {
               return matchControl->hasSquareAtColumnRow(column, row, corner);
           });
}
