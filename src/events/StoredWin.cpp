/*
 * Stores a win in two steps, each in a transaction of its own. storeWin picks the steps for the
 * stage type, lets the events earn their share and returns what the later screens need. raiseWin
 * takes that result after the bonus, compares it with the shared game-over record and stores the
 * difference. Uploads and analytics are queued with afterCommit, so they don't tell of a win that
 * the file has refused.
 */
#include "events/StoredWin.h"

#include <utility>

#include "base/log.h"
#include "events/Moments.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/DKStatisticsIntegrate.h"
#include "platform/analytics/PlayerMilestones.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

namespace {

StrDataGameOver& result = DataGameOver;

CDataSave& save() {
    return *CDataSave::getInstance();
}

constexpr DailyMissionType kLevelsWon = 23, kStarsWon = 24;

void countNewLevel() {
    result.newLevel = 1;
    save().completeMission(kStarsWon, result.stars);
    save().completeMission(kLevelsWon, 1);
}

void uploadProgress() {
    ServerDataManager::getInstance()->uploadLevelData();
}

void reportNewMapLevel() {
    DKFirebase::setLevelUp(Play_LevelID);
    BrivaneAdjustManager::getInstance()->recordCompleteLevel(Play_LevelID);
    BrivaneFirebaseManager::getInstance()->recordCompleteLevel(Play_LevelID);
    DKStatisticsIntegrate::getInstance()->passNormalLevel(Play_LevelID);
}

StoredWin winMapLevel() {
    StoredWin win;
    win.newMapLevel = save().completeStage(Play_LevelID, result.score, result.stars, result.failedAttempts);
    if (win.newMapLevel) {
        // The award hangs on the level that opens next: winning level 9 looks up level 10.
        win.unlockedBooster = GameConfigManager::getInstance()->getPropUnlockAwardAtLevel(Play_LevelID + 1);
        if (!win.unlockedBooster.empty())
            save().playerGetAward(win.unlockedBooster, true, AwardFrom_UnlockProp);
        countNewLevel();
        win.showsUnlock = save().getCurrentMaxUnlockLevel() != Play_LevelID; // else it was the last of all
        Transaction::afterCommit(reportNewMapLevel);
    }
    save().deleteConsumeEnergy();
    Moments::mapLevelWon(result.stars, win.newMapLevel);
    Transaction::afterCommit(uploadProgress);
    return win;
}

StoredWin winDailyLevel() {
    // Has to be asked before completeDailyStage stores the new stars, or a first win would look
    // like a repeated one and not be counted.
    if (save().getDailyStar(Play_LevelID) == 0)
        Transaction::afterCommit([] {
            DKGameAnalytics::addDesignEventWithEventId(
                "Count_DailyStage_Level" + std::to_string(Play_LevelID), 1);
        });
    return {.showsUnlock = save().completeDailyStage(Play_LevelID, result.stars)};
}

StoredWin winGardenLevel() {
    const StoredWin win{.showsUnlock = Moments::nineLevelWon(result.stars, result.score)};
    save().deleteConsumeEnergy();
    return win;
}

void winEndlessLevel() {
    countNewLevel();
    save().deleteConsumeEnergy();
    Moments::endlessLevelWon(result.stars);
    Transaction::afterCommit(uploadProgress);
}

} // namespace

// The board still moves, so no frame waits for the disk; raiseWin does.
StoredWin storeWin() {
    Transaction whole(save().getSqliteDataSave(), Transaction::Outlives::Kill);
    // countNewLevel sets newLevel in this shared record, which must not stay set when the win is
    // refused.
    Transaction::restoreIfUndone(result);
    StoredWin win;
    if (Play_StageType == StageType_Normal) win = winMapLevel();
    if (Play_StageType == StageType_Daily) win = winDailyLevel();
    if (Play_StageType == StageType_ActivityNine) win = winGardenLevel();
    if (Play_StageType == StageType_Unlimit) winEndlessLevel();
    Moments::anyLevelWon();
    // Filled for each stage type, also for those without steps of their own above. raiseWin relies
    // on the player's id and the old stars in it.
    win.level = {save().getPlayerID(), Play_StageType, Play_LevelID, result.stars, result.score};
    if (whole.commit()) return win;

    engine::logLine("The win of level %d could not be stored", Play_LevelID);
    Moments::gameOver();          // the piggy bank has no gold to show after all
    save().deleteConsumeEnergy(); // the player may have to end the game before there is room
    return {};
}

bool raiseWin(const StoredWin& stored) {
    WonLevel win = stored.level;
    // Counts as done, because there is nothing to store for the account that is here now.
    if (save().getPlayerID() != win.playerID) return true; // another account has come
    // Puts the raised stars into the copy and keeps the old ones: with 2 stored and 3 now,
    // starsBefore is 2 and one star is new.
    const int starsBefore = std::exchange(win.stars, result.stars);
    // winEndlessLevel returns nothing, so newMapLevel stays false for an endless level and its
    // type has to be asked.
    const bool isNew = stored.newMapLevel || win.stageType == StageType_Unlimit;
    win.score = result.score;

    Transaction whole(save().getSqliteDataSave());
    if (win.stageType == StageType_Daily && save().getDailyStar(win.levelID) > 0) // else it was yesterday's
        save().completeDailyStage(win.levelID, win.stars);
    // A level won again passes 0: its better stars and score are still stored, but they earn
    // nothing for the missions or the jigsaw.
    raiseOnMainRoad(win, isNew ? win.stars - starsBefore : 0);
    Moments::bonusOver(starsBefore, win.stars, win.score, isNew);
    return whole.commit();
}

void raiseOnMainRoad(const WonLevel& win, int newStars) {
    if (!isOnMainRoad(win.stageType)) return;
    // The failed attempts went in with storeWin, so this second call for the same win brings none.
    int losses = 0;
    if (win.stageType == StageType_Normal) save().completeStage(win.levelID, win.score, win.stars, losses);
    if (newStars > 0) {
        if (win.stageType == StageType_Unlimit)
            UserDataActivityUnlimitModel::getInstance()->addStar(newStars);
        UserDataActivityJigsaw::getInstance()->addStar(newStars);
        save().completeMission(kStarsWon, newStars);
    }
    Transaction::afterCommit(uploadProgress);
}
