/*
 * Carries out boosters, bonus pieces and continues on behalf of the scene. Each booster checks for
 * the player's turn, lets the match or swap control do the work and, except for the forced swap,
 * which is handed over whole, sets the delay that leads to Running itself. Continues add moves or
 * seconds and go straight back to the player's turn.
 */
#include "level/GameDirector.h"

#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/PiecesOperateControl.h"

// Boosters, and all else that moves the board without a swap. A booster leaves the player's turn
// through a delay, costs no move, and the board then runs as after a move.

namespace {

// Nothing strikes a piece on its way in a swap: the booster would be spent for nothing.
bool isBeingSwapped(const Pieces* piece) {
    return piece && piece->getBeInSwapping();
}

} // namespace

void GameDirector::useShuffleItem() {
    if (m_state != GameState::PlayerTurn) return;
    postOperateAccepted();
    MsgShuffle msg;
    msg.cause = 1;
    // Without a shuffle the state stays the player's turn and no message goes out. On success the
    // call has filled msg.pieces, which is why the message is posted last.
    if (!m_matchControl->shuffle(msg.pieces)) return;
    intoDelayToNextState(GameState::Running, Cof_UseItemShuffleWaitTime);
    MsgDispatch::getInstance()->postMsg(msg);
}

bool GameDirector::checkUseHammerEnable(int column, int row) {
    // The board check comes first and shields the calls behind it. An empty cell counts as not
    // being swapped, so the match control decides about it.
    return isOnBoard(column, row) && !isBeingSwapped(piecesAtColumnRow(column, row)) &&
           m_matchControl->checkHammerEnableAtColumnRow(column, row);
}

void GameDirector::useHammerItem(int column, int row) {
    // Checks again by itself, so a target that started to swap since the scene asked is still
    // refused.
    if (m_state != GameState::PlayerTurn || !checkUseHammerEnable(column, row)) return;
    postOperateAccepted();
    intoDelayToNextState(GameState::Running, Cof_UsePropSingleMatchWaitTime);
    m_matchControl->useHammerMatchAtColumnRow(column, row);
}

bool GameDirector::checkUseCrossMatchEnable(int column, int row) {
    return isOnBoard(column, row) && !isBeingSwapped(piecesAtColumnRow(column, row)) &&
           m_matchControl->checkCrossMatchEnableAtColumnRow(column, row);
}

void GameDirector::useCrossMatchItem(int column, int row) {
    if (m_state != GameState::PlayerTurn || !checkUseCrossMatchEnable(column, row)) return;
    postOperateAccepted();
    intoDelayToNextState(GameState::Running, Cof_UsePropCrossMatchWaitTime);
    m_matchControl->useCrossMatchAtColumnRow(column, row);
}

void GameDirector::useForceSwapItem(int column1, int row1, int column2, int row2) {
    if (m_state == GameState::PlayerTurn)
        m_piecesOperateControl->trySwapPieces(column1, row1, column2, row2, true);
}

bool GameDirector::randomChangeToEffectPieces(std::vector<std::pair<int, int>>& effects,
                                              const std::vector<CoordinateInt>* excluded) {
    if (m_state != GameState::PlayerTurn) return false;
    MsgRandomChangeToEffectPieces msg;
    msg.pieces = m_matchControl->randomAddPiecesEffect(effects, excluded);
    // No piece changed means no message and no delay: the player keeps the turn.
    if (msg.pieces.empty()) return false;
    MsgDispatch::getInstance()->postMsg(msg);
    intoDelayToNextState(GameState::Running, Cof_RandomChangeToEffectWaitTime);
    return true;
}

void GameDirector::increaseStep(int moves) {
    // On a timed level moves become seconds: 5 moves add 15.
    if (m_pool->getMissionLimitType() == MissionLimitTime)
        m_pool->setRemainTime(m_pool->getRemainTime() + static_cast<float>(moves * kSecondsOfMove));
    else
        m_pool->setRemainStep(m_pool->getRemainStep() + moves);
}

void GameDirector::increaseStepToContinue(int moves) {
    // A level that can no longer be won gets neither the moves nor another turn.
    if (m_noContinue) return;
    increaseStep(moves);
    setGameMatchState(GameState::PlayerTurn);
}

void GameDirector::increaseTimeToContinue(int seconds) {
    if (m_noContinue) return;
    // Adds to the clock only; moves left are not touched.
    m_pool->setRemainTime(m_pool->getRemainTime() + static_cast<float>(seconds));
    setGameMatchState(GameState::PlayerTurn);
}

void GameDirector::increaseAllCompleteTime(float seconds) {
    // Dropped in any other state, so a late call can't alter the timer there.
    if (m_state == GameState::AllComplete) m_stateTimer += seconds;
}
