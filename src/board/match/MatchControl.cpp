/*
 * Drives the match engine frame by frame. Each update first advances running matches, then takes
 * in swaps, taps and boosters, resolves chains, moves the delayed effects on and fires the
 * specials that were recorded on the way. Once the final matching is on, it also collects the
 * remaining specials in a waiting list, moves them into a queue and fires them one at a time with
 * a pause between. A piece's tag mirrors its place in that queue. The tags of the cells live for
 * one frame and are wiped at the end of update, and initData has to run before any of this.
 */
#include "board/match/MatchControl.h"

#include "board/config/Tuning.h"
#include "board/match/FishControl.h"
#include "board/match/RoundControls.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <utility>

// The frame and the turn of the match engine, and the automatic matches at the end of a won level.

namespace {

MatchControl* running = nullptr;

constexpr int QueuedTag = 1; // a piece that waits for its automatic match

size_t codeOf(int column, int row) {
    return static_cast<size_t>(MatchDataPool::getEncodeColumnRow(column, row));
}

// A fish goes before all others; otherwise the board is read like a page, from its top left.
int autoMatchScore(const Pieces* piece) {
    // Higher rows lie further up. Row 8, column 2 scores 798, column 3 beside it 797, and row 7,
    // column 0 only 700. The 1000 lifts a fish at row 0, column 8 to 992, still above another
    // piece at row 9, column 0 with 900.
    const int forFish = piece->getPiecesEffectType() == EffectFish ? 1000 : 0;
    return forFish + 100 * piece->getRow() - piece->getColumn();
}

} // namespace

MatchControl::MatchControl(MatchDataPool* pool)
    : BaseControl(pool)
    , fishControl(std::make_unique<FishControl>(pool))
    , chainRoundControl(std::make_unique<EliminateChainRoundControl>(pool))
    , effectRoundControl(std::make_unique<EliminateEffectRoundControl>(pool)) {
    running = this;
}

MatchControl::~MatchControl() {
    // A new controller may be built before the old one is destroyed; the check keeps the old one
    // from wiping out its successor.
    if (running == this) running = nullptr;
}

MatchControl* MatchControl::getInstance() {
    return running;
}

void MatchControl::initData() {
    hammerPos = crossPos = bombPropPos = NoCell;
    randomPropTargetList.clear();
    setMatchBonus(0);
    setIntoFinalMatching(false);
    firstMatchWave = true;
    setAutoMatchTimeGap(0);
    // The tag methods index this list unchecked, so they work only between initData and
    // deleteData, which empties it.
    cbMatchTags.assign(static_cast<size_t>(TotalNumColumns * TotalNumRows), 0);
}

void MatchControl::deleteData() {
    const auto clear = [](auto&... lists) { (lists.clear(), ...); };
    clear(effectDelayList, swapEnableData, effectSwapWaitList, doubleClickWaitList, waitBearBottomIcePosList);
    clear(autoMatchPiecesList, autoMatchWaitList, combineFirstPiecesIDs, effectPiecesMatchRecord,
          effectRoundRecordList, cbMatchTags);
}

// The order matters: effects that strike in this frame can still add to the two record lists
// before these are handled, and the cell tags must outlast every step that reads them.
void MatchControl::update(float dt) {
    updateElementMatchState(dt);

    bool fired = false;
    handleEffectSwapMatches(fired);
    handleEffectDoubleClickMatches(fired);
    handleHammerMatch(fired);
    handleCrossMatch(fired);
    handleBombPropMatch(fired);
    handleRandomPropMatch(fired);
    if (fired) firstMatchWave = false;

    handleNormalMatches();
    resetCombieFirst();
    handleWaitBearBottomIceMatch();
    updateEffectDelayMatch(dt);
    updateWaitMatchPieces(dt);
    effectRoundControl->handleEffectRoundEliminate(effectRoundRecordList);
    handleEffectPiecesMatchRecord();
    if (Cof_NeedCombineProcess) updatePiecesCombineState(dt);
    if (getIntoFinalMatching()) {
        checkCouldAutoMatchPiecesIntoWait();
        // Runs each frame, so the gap must not be reset here; otherwise the pause would be zero
        // every time and the specials would fire without a break.
        startMatchCouldAutoMatchPieces(false);
    }
    clearCurrentCBMatchState();
}

// Tells whether the board has come to rest. Pieces are checked on the whole board, items only
// inside the match zone, and an empty place counts as resting. Chains that could still match are
// looked for last, once nothing moves any more.
bool MatchControl::handleComplete() {
    if (!autoMatchPiecesList.empty() || !effectDelayList.empty() || !waitBearBottomIcePosList.empty())
        return false;
    const auto isAtRest = [](const BlockBase* block) {
        return !block || (block->isMatchStateNone() && block->isMatchRecoverStateNone());
    };
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            const Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!isAtRest(piece) || (piece && piece->getBeInCombining())) return false;
            if (!m_pool->isMatchZoneColumnRow(column, row, true)) continue; // items wait for their window
            const MatchItem* stack = m_pool->getItems(column, row);
            if (!isAtRest(stack->getTopOrderItem()) || !isAtRest(stack->getPiecesOrderItem()) ||
                !isAtRest(stack->getBottomOrderItem()))
                return false;
        }
    return !isExistCouldMatchs();
}

void MatchControl::prepareIntoNextTurn() {
    setMatchBonus(0);
    firstMatchWave = true;
    obstacleStrikes = 0;
    m_pool->setHadChocolateMatched(false);
    m_pool->setHadMarshmallowMatched(false);
    m_pool->setHadWhiteChocMatched(false);
    m_pool->setCreateChocolateNum(0);
    m_pool->setCreateWhiteChocNum(0);
    m_pool->setHavePiecesObstacleMatched(false);
}

// Adds the tag's bits to those already set, so one cell can carry several tags in the same frame.
void MatchControl::setCBMatchTag(int column, int row, CBMatchTagEnum tag) {
    cbMatchTags[codeOf(column, row)] |= static_cast<uint32_t>(tag);
}

bool MatchControl::getCBMatchTagExist(int column, int row, CBMatchTagEnum tag) const {
    return cbMatchTags[codeOf(column, row)] & static_cast<uint32_t>(tag);
}

void MatchControl::clearCurrentCBMatchState() {
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
            cbMatchTags[codeOf(column, row)] = 0;
}

// The tag keeps a piece from being queued twice: a second call returns false and changes nothing.
// Tag and list must change together, as they do in removeFromAutoMatch.
bool MatchControl::piecesIntoAutoMatch(Pieces* piece) {
    if (piece->getTag() == QueuedTag) return false;
    piece->setTag(QueuedTag);
    autoMatchPiecesList.push_back(piece);
    return true;
}

void MatchControl::removeFromAutoMatch(Pieces* piece) {
    if (piece->getTag() != QueuedTag) return;
    piece->setTag(0);
    std::erase_if(autoMatchPiecesList, [&](const PiecesRef& queued) { return queued == piece; });
}

// Builds the waiting list anew, without the pieces already queued. A piece must be at rest, able
// to match directly and not held by an item on its cell.
void MatchControl::checkCouldAutoMatchPiecesIntoWait() {
    autoMatchWaitList.clear();
    for (int row = MZ_EndRow; row >= MZ_StartRow; --row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            const Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (piece && piece->getTag() != QueuedTag && piece->isMatchStateNone() &&
                piece->couldSwapMatchDirectly() &&
                !m_pool->getItems(column, row)->isHaveForbidPiecesNormalMatch() &&
                m_pool->isMatchValidAtColumnRow(column, row))
                autoMatchWaitList.push_back(piece);
        }
}

bool MatchControl::startMatchCouldAutoMatchPieces(bool resetGap) {
    if (autoMatchWaitList.empty()) return false;
    for (Pieces* piece : autoMatchWaitList)
        if (piece) piecesIntoAutoMatch(piece);
    autoMatchWaitList.clear();
    if (resetGap) setAutoMatchTimeGap(0);
    return true;
}

// Leaves the waiting list filled, so startMatchCouldAutoMatchPieces can follow without another
// scan. Steps left over in a level limited by steps are reason enough on their own.
bool MatchControl::checkNeedIntoShowTime() {
    checkCouldAutoMatchPiecesIntoWait();
    if (!autoMatchWaitList.empty()) return true;
    return m_pool->getMissionLimitType() == MissionLimitSteps && m_pool->getRemainStep() > 0;
}

void MatchControl::updateWaitMatchPieces(float dt) {
    if (getAutoMatchTimeGap() > 0) {
        // A gap of 0.05 with a frame of 0.06 becomes 0, and the next piece fires in this same
        // frame.
        setAutoMatchTimeGap(std::max(getAutoMatchTimeGap() - dt, 0.0f));
        if (getAutoMatchTimeGap() > 0) return;
    }
    // An element may have taken a queued piece off the board.
    std::erase_if(autoMatchPiecesList, [](const PiecesRef& piece) { return !piece; });

    Pieces* next = nullptr;
    for (Pieces* piece : autoMatchPiecesList) {
        if (!piece->isDropStateNone() || piece->getBeInCombining()) continue;
        if (!next || autoMatchScore(piece) > autoMatchScore(next)) next = piece;
    }
    // When all queued pieces are falling or combining, the gap stays at 0 and the next frame tries
    // again.
    if (!next) return;
    MatchInfoDef info;
    info.matchType = next->getMatchTypeWhenStriked();
    info.matchWay = MatchWayAuto;
    tryMakePiecesMatch(next, info);
    setAutoMatchTimeGap(Cof_AutoMatchTimeGap);
}
