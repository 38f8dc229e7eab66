/*
 * Answers questions about the board, the missions and the score, mostly by forwarding to the pool
 * or to the control in charge. The lookups of pieces, items and tiles by cell go through isOnBoard
 * first, so a cell off the board or a level that is not loaded gives null or false without
 * reaching the pool. A few methods also act: a tap on a special spends a move and sets the board
 * running, and mission targets can grow during play. Controls held in m_elements may be absent,
 * and are tested before use.
 */
#include "level/GameDirector.h"

#include "board/items/Furniture.h"
#include "board/items/LayeredBlockers.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/OverSizeChessboardControl.h"
#include "level/PiecesOperateControl.h"
#include "level/elements/BlackSorbelControl.h"
#include "level/elements/CollectPiecesControl.h"
#include "level/elements/ItemCurtainControl.h"
#include "level/play/SwapChooser.h"

// What the scene and the match engine ask of the driver.

bool GameDirector::isOnBoard(int column, int row) const {
    return m_levelLoaded && MatchDataPool::isValidColumnRow(column, row);
}

Pieces* GameDirector::piecesAtColumnRow(int column, int row) {
    return isOnBoard(column, row) ? m_pool->getPiecesWithPos(column, row) : nullptr;
}

MatchItem* GameDirector::itemsAtColumnRow(int column, int row) {
    return isOnBoard(column, row) ? m_pool->getItems(column, row) : nullptr;
}

bool GameDirector::tilesExistAtColumnRow(int column, int row) {
    return isOnBoard(column, row) && m_pool->getTile(column, row);
}

MatchVec2 GameDirector::pointForColumnRow(int column, int row) {
    // Unlike the lookups above, this asks the pool without the isOnBoard check.
    return m_pool->pointForColumnRow(column, row);
}

bool GameDirector::isValidColumnRow(const int& column, const int& row) {
    return MatchDataPool::isValidColumnRow(column, row);
}

Pieces* GameDirector::getPiecesWithID(ObjectId id) {
    return m_pool->getPiecesWithID(id);
}

ItemBase* GameDirector::getClickRespondItemAtColumnRow(int column, int row) {
    // The order counts: the pool is asked about the cell only once it is known to lie on the
    // board.
    if (!isOnBoard(column, row) || !m_pool->isMatchValidAtColumnRow(column, row)) return nullptr;
    return m_pool->getItems(column, row)->getClickRespondItemAtColumnRow(column, row);
}

void GameDirector::getTransBoardList(std::vector<const ItemTransBoard*>& out) {
    // Emptied first, so the caller gets the belts of now and nothing from an earlier call. The
    // cast below relies on the EleTransBoard list holding nothing but ItemTransBoard.
    out.clear();
    for (const BlockBase* block : m_pool->getElementList(EleTransBoard))
        out.push_back(static_cast<const ItemTransBoard*>(block));
}

std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>> GameDirector::getTwinBlackSorbelList() {
    if (!m_elements.blackSorbel) return {};
    return m_elements.blackSorbel->getTwinBlackSorbelList();
}

bool GameDirector::isCurrrentSwapPiecesEnable() {
    return m_piecesOperateControl->isCurrrentSwapPiecesEnable();
}

void GameDirector::trySwapPieces(int column1, int row1, int column2, int row2) {
    m_piecesOperateControl->trySwapPieces(column1, row1, column2, row2, false);
}

bool GameDirector::isExistSwapEnablePieces(int column, int row) {
    // Asking has a side effect: checkAllMissionComplete latches m_allComplete as soon as the goal
    // is reached. Off the board the pool is then asked about a null piece.
    if (m_pool->isGlobalSwapLocked() || checkAllMissionComplete()) return false;
    return m_pool->isPiecesCouldSwap(piecesAtColumnRow(column, row));
}

const MatchSwap* GameDirector::randomSwapOnce() {
    return m_matchControl->randomSwapOnce();
}

std::optional<std::pair<CoordinateInt, CoordinateInt>> GameDirector::randomSwapOnceAI() {
    if (!isAwaitingPlayer()) return {};
    if (const MatchSwap* best = chooseSwap(*m_pool))
        return {{best->firstPieces->getCell(), best->secondPieces->getCell()}};
    const MatchSwap* tap = randomSwapOnce(); // all that is left are specials by themselves
    if (!tap) return {};
    // The same cell twice stands for a tap: a special at (3, 4) comes back as (3, 4) and (3, 4),
    // so a caller has to compare the two before it swaps.
    return {{tap->firstPieces->getCell(), tap->firstPieces->getCell()}};
}

bool GameDirector::tryClickEffectPiecesMatch(int column, int row) {
    // Evaluation stops at the first failure, so the match control gets the tap only in the
    // player's turn and on a visible cell.
    if (m_state != GameState::PlayerTurn || !m_pool->isExistTileMatchZone(column, row) || // nobody sees it
        !m_matchControl->tryClickEffectPiecesMatch(piecesAtColumnRow(column, row)))
        return false;
    // A tap that fires costs a move like a swap, hence false for withoutMove.
    operatePiecesStrikeMatch(false);
    return true;
}

MissionLimitTypeEnum GameDirector::getMissionLimitType() {
    return m_pool->getMissionLimitType();
}

int GameDirector::getMoveStep() {
    return m_pool->getMoveStep();
}

int GameDirector::getRemainStep() {
    return m_pool->getRemainStep();
}

float GameDirector::getRemainTime() {
    return m_pool->getRemainTime();
}

int GameDirector::getCurrentScore() {
    return m_pool->getCurrentScore();
}

int GameDirector::getOneStarScore() {
    return m_pool->getOneStarScore();
}

const std::map<int, int>& GameDirector::getMissionTarget() {
    return m_pool->missionTargets;
}

const std::map<int, int>& GameDirector::getMissionProgress() {
    return m_pool->missionCollected;
}

void GameDirector::addMissionTargetNum(MissionTypeEnum mission, int count) {
    // A mission without a target starts from 0 here. The first target in an otherwise empty map
    // also changes the goal, because checkAllMissionComplete goes by the score only while there
    // are no targets.
    m_pool->missionTargets[mission] += count;
    if (m_elements.window) m_elements.window->addMissionTargetNum(mission, count);
}

// Curtains count every matched piece; nothing else does.
void GameDirector::completeMatchCollectPiecesWithChain(MatchChain* chain) {
    if (m_elements.curtain) m_elements.curtain->completePiecesCollectWithChain(chain);
}

void GameDirector::completeMatchCollectPieces(Pieces* piece) {
    if (m_elements.curtain) m_elements.curtain->completePiecesCollect(piece);
}

void GameDirector::updatePiecesMoveComplete() {
    m_collectPiecesControl->checkCollect();
}
