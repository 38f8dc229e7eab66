#include "board/model/MatchDataPool.h"

#include "board/config/Tuning.h"

int MatchDataPool::S_TotalColor = 0;

MatchDataPool::MatchDataPool() {
    clearElementRecords();
    TotalNumColumns = 9;
    TotalNumRows = 9;
    S_StartColumn = S_StartRow = 0;
    S_EndColumn = TotalNumColumns - 1;
    S_EndRow = TotalNumRows - 1;
    expandMatchZoneToWholeChessbard();
}

MatchDataPool::~MatchDataPool() {
    deleteData();
}

void MatchDataPool::initData() {
    deleteData();
    S_StartColumn = S_StartRow = 0;
    S_EndColumn = TotalNumColumns - 1;
    S_EndRow = TotalNumRows - 1;
    expandMatchZoneToWholeChessbard();

    const auto cells = static_cast<size_t>(TotalNumColumns * TotalNumRows);
    pieces.resize(cells);
    tiles.resize(cells);
    items.resize(cells);
    cellStates.resize(cells);
    curtains.resize(cells);
    for (int column = 0; column < TotalNumColumns; ++column)
        for (int row = 0; row < TotalNumRows; ++row) {
            tiles[codeOf(column, row)] = std::make_unique<MatchTile>(column, row);
            items[codeOf(column, row)] = std::make_unique<MatchItem>();
        }
    clearSettings();
}

// Every setting that a level document may leave out.
void MatchDataPool::clearSettings() {
    levelFault.clear();
    currentFocusIndex = 0;
    skillStartCollectedPieces = 0;
    setCoinLevel(false);
    setNeedCreateCollectNum(0);
    setMoveStep(0);
    setTimeLimit(0);
    setStepLimit(0);
    setOneStarScore(0);
    setTwoStarScore(0);
    setThreeStarScore(0);
    setCurrentScore(0);
    setCollectMinNum(1);
    setEggCreateNum(4);
    globalDropLock.reset();
    globalSwapLock.reset();
    setIsCollectMission(false);
    setDoubleAmountFish(false);
    setHavePiecesObstacleMatched(false);
    setNeedRemoveAllChocolate(false);
    setNeedRemoveAllMarshmallow(false);
    setExistFenceThisRound(false);
    setSkillStrikedThisRound(false);
    setChameleonNum(0);
    setChameleonStep(0);
    setExistJamNum(0);
    setMissionMaxPriority(MissionNone);
    setFenceMatchEnable(Cof_FenceMatchEnable);
    setFenceBreakMatch(Cof_FenceBreakNormalRoundMatch);

    const auto clear = [](auto&... lists) { (lists.clear(), ...); };
    clear(presetEffectCells, randomEffectList, emptyStartCells, presetPiecesCells, colorWeights,
          missionTargets, collectExpect, collectOnBoard, magicboxPriority, fixedDrop, randomBearConfig,
          randomBearCells, collectionCreatorCells, giftRandomElements, fishFixedTargets, elementDropControl,
          focusPoints, multiRandomElements, skillFixedPos);
    clear(missionCollected, giftPieces, scoreRecords, missionRecords, statistics, finalPositions,
          totalMoveLines);
    enabledColors.fill(false);
    colorAimedFlags.fill(false);
}

void MatchDataPool::deleteData() {
    for (Pieces*& piece : pieces)
        delete piece;
    for (BlockBase* copy : transmitCopies)
        delete copy;
    pieces.clear();
    transmitCopies.clear();
    tiles.clear();
    items.clear();
    cellStates.clear();
    curtains.clear();
    clearElementRecords();
}

void MatchDataPool::increaseStateAtColumnRow(int column, int row, ChessBoardStateEnum kind, int n) {
    cellStates[codeOf(column, row)][kind - 1].increase(n);
}

void MatchDataPool::decreaseStateAtColumnRow(int column, int row, ChessBoardStateEnum kind, int n) {
    LockCount& count = cellStates[codeOf(column, row)][kind - 1];
    count.decrease(std::min(n, count.getCount()));
}

bool MatchDataPool::getExistStateAtColumnRow(int column, int row, ChessBoardStateEnum kind) const {
    return cellStates[codeOf(column, row)][kind - 1].isLocked();
}
