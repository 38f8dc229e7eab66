/*
 * Runs a level frame by frame: matchGameLoop acts on the current state, and while the board runs,
 * handleAfterMatchRunning waits until the controls have finished and then decides between a
 * further action, a shuffle, the bonus, the end and a new turn. Actions that need time go through
 * intoDelayToNextState and usually come back to Running, so the decision is taken again from the
 * top. The turn marks stop belts, flies and colour changes from repeating on those passes, and
 * completeCurrentTurn clears them. m_bonusStep follows the bonus at the end: 0 before it, 1 once
 * the specials were set off, 2 once the left-over moves are being spent.
 */
#include "level/GameDirector.h"

#include "board/config/Tuning.h"
#include "board/match/BoardCheck.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/OverSizeChessboardControl.h"
#include "level/PiecesOperateControl.h"
#include "level/StepClearControl.h"
#include "level/elements/BearBottomIceControl.h"
#include "level/elements/BearInHoneyControl.h"
#include "level/elements/EggControl.h"
#include "level/elements/ItemControl.h"
#include "level/elements/JellyBombControl.h"
#include "level/elements/JellyCakeControl.h"

#include <algorithm>
#include <utility>

// The state machine of a level: one step a frame, and the decision what comes next whenever the board
// has come to rest.

void GameDirector::matchGameLoop(float dt, bool clockRuns) {
    // The flag turns away a nested call, for instance from a message receiver, which would
    // otherwise run a second step in the middle of the first.
    if (m_state == GameState::Idle || m_inLoop) return;
    m_inLoop = true;
    if (clockRuns) m_pool->decreaseRemainTime(dt); // also while the board runs
    switch (m_state) {
    case GameState::Idle:
        break;
    case GameState::PlayerTurn:
        stepPlayerTurn(dt);
        break;
    case GameState::Running:
        stepRunning(dt);
        break;
    case GameState::Delay:
        stepDelay(dt);
        break;
    case GameState::AllComplete:
        stepAllComplete(dt);
        break;
    case GameState::ClearingSteps:
        stepClearing(dt);
        break;
    case GameState::GameOver:
        stepGameOver();
        break;
    }
    if (!m_exitPending) flushMessages();
    m_inLoop = false;
    // Leaving waits until the step is over and the flag is released, so nothing of the loop runs
    // after exitGame. The gains of that last frame are not sent.
    if (m_exitPending) exitGame();
}

void GameDirector::stepPlayerTurn(float dt) {
    m_piecesOperateControl->update(dt);
    // Time ran out while the player was thinking: the decision at the board's rest ends the level.
    const bool timeIsUp = m_pool->getMissionLimitType() == MissionLimitTime && m_pool->checkLimitOver();
    // While the operate control is still busy the switch waits for a later frame, so a swap under
    // way is not cut off by the clock.
    if (timeIsUp && isAwaitingPlayer()) setGameMatchState(GameState::Running);
}

bool GameDirector::isAwaitingPlayer() const {
    return m_state == GameState::PlayerTurn && m_piecesOperateControl->handleComplete();
}

void GameDirector::stepRunning(float dt) {
    for (const auto& control : m_controls)
        control->update(dt);
    handleAfterMatchRunning();
}

void GameDirector::stepDelay(float dt) {
    m_stateTimer -= dt;
    if (m_stateTimer > 0) return;
    m_stateTimer = 0;
    // Whoever hears of the change may start the next delay, so this one's values are taken out first.
    const GameState next = std::exchange(m_nextState, GameState::Idle);
    const auto callback = std::exchange(m_delayCallback, nullptr);
    // The state changes before the callback runs, so the callback already finds the new state and
    // can set the timer for it, as intoMissionAllComplete does.
    setGameMatchState(next);
    if (callback) callback();
}

void GameDirector::stepAllComplete(float dt) {
    m_stateTimer -= dt;
    if (m_stateTimer > 0) return;
    m_stateTimer = 0;
    intoShowTime();
}

void GameDirector::stepClearing(float dt) {
    m_stepClearControl->update(dt);
    // With no moves left the timer no longer counts; the clearing control just has to finish.
    // Running then follows with m_bonusStep at 2, so the next rest of the board leads through
    // intoShowTime to the game over.
    if (getRemainStep() <= 0) {
        if (!m_stepClearControl->handleComplete()) return;
        m_matchControl->setAutoMatchTimeGap(Cof_Time_StepToEffectOverWait);
        setGameMatchState(GameState::Running);
        return;
    }
    m_stateTimer -= dt;
    if (m_stateTimer > 0) return;
    m_stateTimer = 0;
    m_stepClearControl->clearingOneTimesStep();
    if (getRemainStep() > 0) m_stateTimer = Cof_StepToEffectGapTime;
}

void GameDirector::stepGameOver() {
    MsgGameOver msg;
    msg.win = m_allComplete;
    if (msg.win) {
        msg.stars = starsOfWin();
        const int score = m_pool->getCurrentScore();
        const int oneStar = m_pool->getOneStarScore();
        // A won level does not end below the one-star score. With 800 points and a mark of 1000,
        // scoreBeforeRaise is 800 and the message reports 1000.
        if (score < oneStar) {
            msg.scoreBeforeRaise = score;
            m_pool->setCurrentScore(oneStar);
        }
    }
    msg.score = m_pool->getCurrentScore();
    msg.usedSteps = m_pool->getMoveStep();
    msg.remainSteps = m_pool->getRemainStepCompleteMission();
    MsgDispatch::getInstance()->postMsg(msg);
    // A receiver may have taken a continue at once, which has opened a new turn.
    if (m_state == GameState::GameOver) setGameMatchState(GameState::Idle);
}

int GameDirector::starsOfWin() const {
    const int score = m_pool->getCurrentScore();
    // A win is worth one star even below the first mark. With marks at 1000, 2000 and 3000, a
    // score of 800 or 1500 gives 1, 2000 gives 2 and 3000 gives 3.
    if (score < m_pool->getOneStarScore()) return 1;
    return score >= m_pool->getThreeStarScore() ? 3 : score >= m_pool->getTwoStarScore() ? 2 : 1;
}

// What was gained in this frame, in one message for each kind.
void GameDirector::flushMessages() {
    // The messages point at the pool's own lists, which are emptied right after posting. A
    // receiver that wants to keep records has to copy them while it handles the message.
    MsgDispatch* dispatch = MsgDispatch::getInstance();
    if (!m_pool->scoreRecords.empty()) {
        MsgScoreUpdate msg;
        msg.score = m_pool->getCurrentScore();
        msg.records = &m_pool->scoreRecords;
        dispatch->postMsg(msg);
        m_pool->scoreRecords.clear();
    }
    if (!m_pool->missionRecords.empty()) {
        MsgMissionUpdate msg;
        msg.records = &m_pool->missionRecords;
        dispatch->postMsg(msg);
        m_pool->missionRecords.clear();
    }
    if (!m_pool->statistics.empty()) {
        MsgStatisticUpdate msg;
        msg.statistics = &m_pool->statistics;
        dispatch->postMsg(msg);
        m_pool->statistics.clear();
    }
    // The flag is touched only once the missions are complete, so the win is told a single time,
    // at the end of the frame in which it was noticed and ahead of the bonus.
    if (m_allComplete && !std::exchange(m_winTold, true)) tellWin();
}

void GameDirector::tellWin() {
    MsgLevelWon msg;
    msg.stars = starsOfWin();
    // stepGameOver raises a low score later on; the maximum announces that same floor already now.
    msg.score = std::max(m_pool->getCurrentScore(), m_pool->getOneStarScore());
    MsgDispatch::getInstance()->postMsg(msg);
}

void GameDirector::setGameMatchState(GameState next) {
    if (next == m_state) return;
    MsgGameStateChange msg;
    // The new state is in place before the message goes out, so a receiver that asks sees the new
    // one and may change it again. Code after a call of this method cannot take the state for
    // granted.
    msg.previous = static_cast<int>(std::exchange(m_state, next));
    msg.current = static_cast<int>(next);
    MsgDispatch::getInstance()->postMsg(msg);
}

void GameDirector::intoDelayToNextState(GameState next, float seconds, std::function<void()> callback) {
    // There is room for one delay. A second call before the first has run out replaces its state,
    // callback and time.
    m_nextState = next;
    m_delayCallback = std::move(callback);
    setGameMatchState(GameState::Delay);
    m_stateTimer = seconds;
}

bool GameDirector::consumeStep() {
    m_pool->consumeStep();
    for (const auto& control : m_controls)
        control->happenConsumeStep();
    // Opens the belts, the flies and the colour change for this turn; they stay still in a turn
    // that cost no move.
    m_moveSpent = true;
    return true;
}

void GameDirector::operatePiecesStrikeMatch(bool withoutMove) {
    // A free strike leaves m_moveSpent alone. The state changes only from the player's turn, so a
    // strike during Running or a delay does not disturb what is going on.
    if (!withoutMove) consumeStep();
    if (m_state == GameState::PlayerTurn) setGameMatchState(GameState::Running);
}

bool GameDirector::checkMatchComplete() {
    return std::all_of(m_controls.begin(), m_controls.end(),
                       [](const auto& control) { return control->handleComplete(); });
}

bool GameDirector::triggerAfterHandleComplete() {
    bool started = false;
    for (const auto& control : m_controls)
        started |= control->afterHandleComplete(); // each one is asked
    return started;
}

// At most one of these steps acts in a frame.
void GameDirector::handleAfterMatchRunning() {
    checkAllMissionComplete(); // even while the board moves: the last move may complete the missions
    if (!checkMatchComplete()) return;
    // From here on the board is at rest. A step that returns true has started something, and the
    // frame ends there because the steps below need a board that is at rest again.
    if (triggerAfterHandleComplete()) return;
    if (checkHandleElementFunction()) return;

    // The window moves on before missions and swaps are judged. Honey gets its chance first, and
    // the short delay leads back here for a fresh decision after the move.
    if (m_elements.window && m_elements.window->isWillChangeFocus()) {
        if (checkHandleElementWhenCompleteMissionOrBeforeChangeFocus()) return;
        intoDelayToNextState(GameState::Running, 0.01f);
        m_elements.window->checkMoveChessboardFocus();
        return;
    }
    BoardCheck::atRest(*m_pool);
    // With the missions complete no further swap is needed, so neither the search for one nor a
    // shuffle takes place.
    if (checkAllMissionComplete()) {
        if (checkHandleElementWhenCompleteMissionOrBeforeChangeFocus()) return;
    } else if (!checkExistCouldSwaps()) {
        tryChessBoardShuffle();
        return;
    }
    // During the bonus there are no more turns, so a board at rest goes back to intoShowTime for
    // its next stage.
    if (m_bonusStep != 0) return intoShowTime();

    completeCurrentTurn();
    // The win is checked before the two ways to lose: a last move that completes the missions also
    // uses up the limit, and must count as a win.
    if (checkAllMissionComplete())
        return intoDelayToNextState(GameState::AllComplete, Cof_Time_DelayIntoAllComplete,
                                    [this] { intoMissionAllComplete(); });
    if (!checkCompleteMissionPossible()) return;
    if (checkStepOrTimeUseUp()) return;
    intoNextTurn();
}

bool GameDirector::checkHandleElementWhenCompleteMissionOrBeforeChangeFocus() {
    return m_elements.bearInHoney && m_elements.bearInHoney->strikeHoneyAutoMatch();
}

// Elements that act when the board has come to rest.
bool GameDirector::checkHandleElementFunction() {
    // Where a constant ending in Immediately is set, its step is left out here.
    if (!Cof_IceBearCollectImmediately && m_elements.bearBottomIce &&
        m_elements.bearBottomIce->checkBearBottomIceCollect())
        return true;
    if (!Cof_JellyBombTriggerImmediately && checkJellyTrigger()) return true;
    if (m_moveSpent && checkItemMoves()) return true;
    if (!Cof_EggBroodImmediately && m_elements.egg && m_elements.egg->checkEggBrood()) {
        intoDelayToNextState(GameState::Running, Cof_EggBroodWaitTime);
        return true;
    }
    if (checkColorChange()) return true;
    if (m_itemControl->checkFlyBreakDown()) {
        intoDelayToNextState(GameState::Running, std::max(0.0f, Cof_Time_FlyBreakDown));
        return true;
    }
    return false;
}

bool GameDirector::checkJellyTrigger() {
    return (m_elements.jellyCake && m_elements.jellyCake->checkJellyCakeTrigger()) ||
           (m_elements.jellyBomb && m_elements.jellyBomb->checkJellyBombTrigger());
}

// Belts, then flies, each once a turn.
bool GameDirector::checkItemMoves() {
    // The mark is set by the asking, not by the success, so belts that had nothing to move are not
    // asked again this turn. If they did move, the flies get their chance on the pass after the
    // delay.
    if (!std::exchange(m_transBoardDone, true) && m_itemControl->checkTransBoard()) {
        intoDelayToNextState(GameState::Running, Cof_TransBoardWaitTime);
        return true;
    }
    if (!std::exchange(m_flyJumpDone, true) && m_itemControl->checkFlyJump()) {
        intoDelayToNextState(GameState::Running, Cof_FlyJumpWaitTime);
        return true;
    }
    return false;
}

bool GameDirector::checkColorChange() {
    if (std::exchange(m_colorChangeDone, true) || !m_moveSpent || !m_matchControl->picesChameleon())
        return false;
    // The colour change and the breaking down of flies share one pause, the longer of the two. The
    // lower bound keeps a negative tuning value from becoming the wait.
    float wait = std::max(0.0f, Cof_Time_PiecesChangeColor);
    if (m_itemControl->checkFlyBreakDown()) wait = std::max(wait, Cof_Time_FlyBreakDown);
    intoDelayToNextState(GameState::Running, wait);
    return true;
}

bool GameDirector::checkExistCouldSwaps() {
    // The answer below rests on the list of possible swaps, so that is refreshed for the board as
    // it now lies.
    m_matchControl->detectPossibleSwaps();
    return m_matchControl->isExistCouldSwaps();
}

bool GameDirector::tryChessBoardShuffle() {
    MsgShuffle msg;
    // Without a playable arrangement the level is over, and m_noContinue marks that going on is no
    // choice.
    if (!m_matchControl->shuffle(msg.pieces)) {
        setGameMatchState(GameState::GameOver);
        m_noContinue = true;
        return false;
    }
    intoDelayToNextState(GameState::Running, Cof_ShuffleWaitTime);
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

bool GameDirector::checkCompleteMissionPossible() {
    if (m_pool->checkMissionPossible()) return true;
    setGameMatchState(GameState::GameOver);
    m_noContinue = true;
    return false;
}

bool GameDirector::checkStepOrTimeUseUp() {
    // Unlike a failed shuffle or a mission out of reach, this end leaves m_noContinue alone.
    if (!m_pool->checkLimitOver()) return false;
    setGameMatchState(GameState::GameOver);
    return true;
}

bool GameDirector::checkAllMissionComplete() {
    // Once reached, the goal stays reached, whatever happens to the board or the score later.
    // Until then it depends on the level: a coin level is done when its limit is used up, one
    // without targets at the one-star score, the others when the pool finds the missions complete.
    if (m_allComplete) return true;
    if (m_pool->getCoinLevel()) // collects what it can until the moves or the time run out
        m_allComplete = m_pool->checkLimitOver();
    else if (m_pool->missionTargets.empty())
        m_allComplete = m_pool->getCurrentScore() >= m_pool->getOneStarScore();
    else
        m_allComplete = m_pool->checkMissionComplete();
    return m_allComplete;
}

void GameDirector::completeCurrentTurn() {
    MsgEncourageMatchCombo msg;
    msg.combo = m_matchControl->getMatchBonus();
    // The combo and this flag belong to the turn that ends, so both are read before the lines
    // below prepare the next one. A turn in which a skill struck gets no combo message.
    const bool skillStruck = m_pool->getSkillStrikedThisRound();
    m_matchControl->prepareIntoNextTurn();
    m_pool->setSkillStrikedThisRound(false);
    resetTurnMarks();
    m_pool->setExistFenceThisRound(m_pool->checkElementExistInRecord(EleFence));
    if (!skillStruck) MsgDispatch::getInstance()->postMsg(msg);
}

void GameDirector::resetTurnMarks() {
    m_moveSpent = false;
    m_transBoardDone = false;
    m_flyJumpDone = false;
    m_colorChangeDone = false;
}

void GameDirector::intoNextTurn() {
    setGameMatchState(GameState::PlayerTurn);
    MsgBase msg(MsgTypeNewTurn);
    MsgDispatch::getInstance()->postMsg(msg);
}

void GameDirector::intoMissionAllComplete() {
    // As the callback of the delay this finds the state already set, and the call changes nothing.
    setGameMatchState(GameState::AllComplete);
    m_stateTimer = Cof_ShowAllCompleteTime;
    // Noted before the bonus spends the moves, because stepGameOver reports this number as the
    // steps left.
    m_pool->setRemainStepCompleteMission(m_pool->getRemainStep());
    MsgBase msg(MsgTypeMissionAllComplete);
    MsgDispatch::getInstance()->postMsg(msg);
}

// The end-of-level bonus: first the specials on the board fire, then the moves left over turn into
// specials and fire too.
void GameDirector::intoShowTime() {
    // A win with specials on the board and moves left passes here three times: stage 0 fires the
    // specials and runs the board, stage 1 starts the clearing of moves, and stage 2 falls through
    // to the game over. If no special starts, stage 0 goes straight on to the moves.
    if (m_bonusStep == 0) {
        if (Cof_MaxColorWhenComplete == 2) {
            // Drops the level's own colour weights and enables the normal kinds except the balloon
            // for what falls during the bonus.
            m_pool->colorWeights.clear();
            for (const PiecesType kind : NormalPiecesTypeOrder)
                if (kind != PiecesBalloon) m_pool->enabledColors[kind] = true;
        }
        if (!m_matchControl->checkNeedIntoShowTime()) return setGameMatchState(GameState::GameOver);
        m_matchControl->setIntoFinalMatching(true);
        m_bonusStep = 1;
        if (m_matchControl->startMatchCouldAutoMatchPieces(true))
            return setGameMatchState(GameState::Running);
    }
    if (m_bonusStep == 1 && getRemainStep() > 0) {
        m_bonusStep = 2;
        setGameMatchState(GameState::ClearingSteps);
        m_stateTimer = Cof_StepToEffectGapTime;
        return;
    }
    setGameMatchState(GameState::GameOver);
}
