/*
 * Passes the moments of a level on to the events they concern, with the level's type and number
 * read from the shared Play_ globals. The start clears old stakes, puts up new ones and hands
 * goods to the board; play adds counts; the end pays out or drops the stakes. Several event
 * records live in memory beside the save, so the steps of a win hand them to
 * Transaction::restoreIfUndone before changing them. A bonus comes after its win and repeats just
 * the steps that depend on what it added.
 */
#include "events/Moments.h"

#include <utility>

#include "base/log.h"
#include "board/config/MissionTypes.h"
#include "events/EventRequest.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/AwardKinds.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

namespace Moments {

namespace {

using engine::logLine;
using Balloon = UserDataActivityLuckyBalloon;
using Chase = UserDataActivityChase;
using Cooking = UserDataActivityCooking;
using Cup = UserDataActivitySorbelCup;
using DailyTasks = UserDataActivityDailyTasks;
using Jigsaw = UserDataActivityJigsaw;
using Pass = UserDataActivitySorbelPass;
using Pieces = UserDataActivityCollectPiece;
using PiggyBank = UserDataActivityPiggyBank;

constexpr char kMoves[] = "Goods_2";

StageTypeEnum stageType() {
    return StageTypeEnum(Play_StageType);
}

void bringTreat(StartGoods& goods) {
    constexpr int kColour = 1, kThreeMoves = 8, kBomb = 9; // its items

    ActivityManager& manager = *ActivityManager::getInstance();
    const bool wonBefore =
        stageType() == StageType_Normal && CDataSave::getInstance()->getStageStar(Play_LevelID) > 0;
    // Kept for the win: when raiseTreat runs after a map level, the save has already given that
    // level its stars, and the same question asked again would find it won before.
    DataSorbelTreat.in_treat_level =
        manager.checkSorbelTreatEnable() && isOnMainRoad(Play_StageType) && !wonBefore;
    if (!DataSorbelTreat.in_treat_level) return;
    // levelLost asks for a tag before it lowers the stage, so this is recorded even when the stage
    // brings no goods below.
    manager.recordSorbelTreatTag();

    const int stage = manager.getSorbelTreatCurrentLevel();
    // Stages count from 1 and the list from 0: stage 1 reads buff[0], and a stage outside the list
    // brings nothing.
    if (stage < 1 || stage > std::ssize(DataSorbelTreat.buff)) return;
    for (const auto& [item, count] : DataSorbelTreat.buff[stage - 1]) {
        // This item is worth three moves whatever its count says, while colour pieces and bombs
        // keep theirs. Other items bring nothing.
        if (item == kThreeMoves) goods.emplace_back(kMoves, 3);
        if (item == kColour || item == kBomb) goods.emplace_back(goodsKeyOf(item), count);
    }
}

void bringBalloon(StartGoods& goods) {
    constexpr int kMovesEach = 5;

    const int grade = Balloon::getInstance()->checkBalloonGrade(Play_LevelID, stageType());
    // From 1 on, the grade is itself the index into grade_awards, not shifted by one as the
    // treat's stage is.
    if (grade <= 0) return;
    StartGoods buff;
    // Parsed into a list of its own, because the moves in it still have to be converted: a count
    // of 2 becomes 2 * 5 = 10 single moves, and other goods go over unchanged.
    SorbelMatchCommon::parseConfigData(DataActivityLuckyBalloon.grade_awards[grade], buff, ",", "=");
    for (const auto& [key, count] : buff)
        goods.emplace_back(key, key == kMoves ? wholeAmount(double(count) * kMovesEach) : count);
}

void bringOfflineSteps(StartGoods& goods) {
    StrDataOfflineStep& steps = DataOfflineStep;
    if (!isOnMainRoad(Play_StageType) || secondsLeft(steps.countdown) <= 0 ||
        steps.count_used >= steps.getStep ||
        CDataSave::getInstance()->getCurrentMaxUnlockLevel() < steps.limit_level)
        return;
    // Each use brings one move less. With getStep at 5, the first use gives 5 - 0 = 5 moves and
    // the second 5 - 1 = 4; after the fifth, count_used is 5 and the check above stops it.
    goods.emplace_back(kMoves, steps.getStep - steps.count_used++);
    uploadEventData(RequestNet_OfflineStep_UploadUsedStep);
}

// Its popup tells of the last level alone, and only when that has changed the stage.
void changeTreat(void (ActivityManager::*change)()) {
    StrDataSorbelTreat& treat = DataSorbelTreat;
    treat.previous_stage = treat.stage;
    (ActivityManager::getInstance()->*change)();
    // Both flags are worked out anew with each change, so an attempt that leaves the stage where
    // it was clears them.
    treat.stage_raised = treat.stage > treat.previous_stage;
    treat.stage_dropped = treat.stage < treat.previous_stage;
}

void raiseTreat() {
    if (ActivityManager::getInstance()->checkSorbelTreatEnable() && DataSorbelTreat.in_treat_level)
        changeTreat(&ActivityManager::tryUpgradeSorbelTreat);
}

// The save reads its own data back when a win can't be stored; these records it doesn't know.
void guardRecords() {
    // Has to run ahead of the changes, since a record that is put back must be as it was before
    // the win.
    Transaction::restoreIfUndone(DataSorbelTreat);
    Transaction::restoreIfUndone(DataActivityPiggyBank);
    Transaction::restoreIfUndone(DataActivityLuckyBalloon);
    Transaction::restoreIfUndone(DataCooking);
    Transaction::restoreIfUndone(DataChase);
}

// What a new map level and an endless one have in common, before and after the steps of their own.
void openWin(int stars) {
    guardRecords();
    DailyTasks::getInstance()->completeTask(DailyTasks::TaskType_SuccessPassLevel, 1);
    raiseTreat();
    if (PiggyBank::getInstance()->getStatus(true) != PiggyBank::Off)
        PiggyBank::getInstance()->exchangeGold(stageType(), Play_LevelID, 0, stars);
}

void raiseBalloon() {
    // A win on a level other than the challenged one leaves the balloon as it is.
    if (DataActivityLuckyBalloon.challenge_level == Play_LevelID) Balloon::getInstance()->challengeSuccess();
}

// Shared by boardBuilt and giveUp. The balloon is left out here: giveUp ends its challenge itself,
// and a new board doesn't touch it.
void dropStakes() {
    Cooking::getInstance()->cleanChallengeData();
    Chase::getInstance()->challengeFaild();
    Pass::getInstance()->challengeFaild();
    Cup::getInstance()->challengeFaild();
}

void addJigsawStars(int stars) {
    if (Jigsaw::getInstance()->checkShowIcon()) Jigsaw::getInstance()->addStar(stars);
}

} // namespace

// --- The start ---

// The maps of these two remember where the player was.
void levelChosen(StageTypeEnum type, int level) {
    if (type == StageType_Daily)
        DataDailyChallenge.starsBefore = CDataSave::getInstance()->getDailyStar(level);
    if (type == StageType_ActivityNine) DataActivityNine.showLevel = level;
}

void boardBuilt() {
    dropStakes(); // a level that only asks for a score puts up nothing new
    // Decided once for the whole level; statisticsGathered and anyLevelWon go by this flag and
    // don't ask the manager again.
    DataCommon.lineCountsInLevel =
        isOnMainRoad(Play_StageType) && ActivityManager::getInstance()->checkCollectedLineEnable();
    // Lines from a level that was left without a win would otherwise count towards this one.
    DataCommon.levelLineCount = 0;
    Pieces::getInstance()->resetWithLevel(Play_LevelID);
}

void levelStarts() {
    DailyTasks::getInstance()->completeTask(DailyTasks::TaskType_PassLevel, 1);
}

void targetsShown() {
    if (Balloon::getInstance()->checkEnable(Play_LevelID, stageType()))
        Balloon::getInstance()->startChallenge(Play_LevelID);
    // boardBuilt has dropped the stakes of the level before, so what these four put up belongs to
    // this level.
    Cooking::getInstance()->tryChallenge(stageType(), Play_LevelID);
    Chase::getInstance()->tryChallenge(stageType(), Play_LevelID);
    Pass::getInstance()->tryChallenge(stageType(), Play_LevelID);
    Cup::getInstance()->tryChallenge(stageType(), Play_LevelID);
}

StartGoods firstTurn() {
    StartGoods goods;
    bringTreat(goods);
    bringBalloon(goods);
    // Counts a use with each call, one reason why firstTurn may run only once in a level.
    bringOfflineSteps(goods);
    return goods;
}

void statisticsGathered(const std::map<StatisticTypeEnum, int>& counts) {
    // Lines for the collected-line event wait in levelLineCount until the level is won. The pieces
    // get theirs at once, and anyLevelWon reaps them. A frame without lines has no entry, so both
    // are skipped.
    if (const auto lines = counts.find(StatisticLineMade); lines != counts.end()) {
        if (DataCommon.lineCountsInLevel) DataCommon.levelLineCount += lines->second;
        Pieces::getInstance()->addCollect(lines->second);
    }
    DailyTasks::getInstance()->handleStatistic(counts);
    Cooking::getInstance()->handleStatistic(counts);
}

// --- The end ---

void gameOver() {
    PiggyBank::getInstance()->setFlagWithGameOver();
}

void mapLevelWon(int stars, bool firstTime) {
    // A level won again earns nothing in this block; just the endless mode below is told of it.
    if (firstTime) {
        openWin(stars);
        raiseBalloon();
        if (UserDataActivityMoment::getInstance()->checkConsentAgreement())
            UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_NewLevel);
        Cooking::getInstance()->challengeSuccess();
        addJigsawStars(stars);
        Chase::getInstance()->challengeSuccess();
        Pass::getInstance()->challengeSuccess();
        Cup::getInstance()->challengeSuccess();
    }
    UserDataActivityUnlimitModel::getInstance()->tryUpdateLevel();
}

bool nineLevelWon(int stars, int score) {
    UserDataActivityNine& nine = *UserDataActivityNine::getInstance();
    Transaction::restoreIfUndone(DataActivityNine);
    // Comes before completeLevel, which takes the new stars: 3 stars now against 1 before is a
    // gain of 2.
    DataActivityNine.lastStarGain = stars - nine.getStarWithLevel(Play_LevelID);
    return nine.completeLevel(Play_LevelID, stars, score);
}

// Unlike a first win on the map, this gives the stars to the endless mode too, and neither the
// coin task nor the chase is told.
void endlessLevelWon(int stars) {
    openWin(stars);
    UserDataActivityUnlimitModel::getInstance()->challengeSuccess(stars);
    raiseBalloon();
    Cooking::getInstance()->challengeSuccess();
    addJigsawStars(stars);
    Pass::getInstance()->challengeSuccess();
    Cup::getInstance()->challengeSuccess();
}

void anyLevelWon() {
    logLine("====== GIGameOver::handleGameOver: CollectLine 1");
    if (DataCommon.lineCountsInLevel && DataCommon.levelLineCount > 0) {
        logLine("====== GIGameOver::handleGameOver: CollectLine 2");
        Transaction::restoreIfUndone(DataCommon.levelLineCount);
        // Emptying the count lets this run again after the bonus without paying twice: 12 lines at
        // the win and 3 more in the bonus are handed over as 12, then 3. The line above brings the
        // count back if the win can't be stored.
        ActivityManager::getInstance()->increaseCollectedLine(std::exchange(DataCommon.levelLineCount, 0));
    }
    logLine("====== GIGameOver::handleGameOver: CollectPiece 1");
    if (Pieces::getInstance()->checkCollectEnabel(true)) {
        logLine("====== GIGameOver::handleGameOver: CollectPiece 2");
        Pieces::getInstance()->reapPiece();
    }
}

void bonusOver(int starsBefore, int stars, int score, bool isNew) {
    UserDataActivityNine& nine = *UserDataActivityNine::getInstance();
    // Without stars it is a new cycle's.
    if (stageType() == StageType_ActivityNine && nine.getStarWithLevel(Play_LevelID) > 0) {
        Transaction::restoreIfUndone(DataActivityNine);
        // Adds to the gain that nineLevelWon noted: a gain of 2, with a bonus that lifts 2 stars
        // to 3, becomes 3.
        DataActivityNine.lastStarGain += stars - starsBefore;
        nine.completeLevel(Play_LevelID, stars, score);
    }
    if (isNew) {
        // The bonus is stored in a transaction of its own, so the records need guarding again. The
        // treat, balloon, chase, pass and cup had their success with the win and aren't told a
        // second time.
        guardRecords();
        PiggyBank::getInstance()->raiseGold(stageType(), Play_LevelID, starsBefore, stars);
        Cooking::getInstance()->challengeSuccess();
    }
    anyLevelWon();
}

void giveUp() {
    Balloon::getInstance()->challengeFaild();
    dropStakes();
}

void levelLost() {
    ActivityManager& manager = *ActivityManager::getInstance();
    // Without a tag the stage stays as it is, even on the main road with the event running.
    if (isOnMainRoad(Play_StageType) && manager.checkSorbelTreatEnable() && manager.existSorbelTreatTag())
        changeTreat(&ActivityManager::tryDowngradeSorbelTreat);
}

} // namespace Moments
