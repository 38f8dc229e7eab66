#include "events/race/UserDataActivityChase.h"

#include <algorithm>
#include <utility>

#include "events/EventTime.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

StrDataChase DataChase;

namespace {

StrDataChase& race = DataChase;

int newestLevel() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel();
}

int lastLevel() {
    return CDataGame::getInstance()->getTotalLevelCurrentVersion();
}

// Null before the start and after the last catch.
const StrDataChase::ChaseInfo* currentStage() {
    const auto stage = race.chase_index.find(race.cur_stage);
    return stage == race.chase_index.end() ? nullptr : &stage->second;
}

bool isRacing() {
    return race.enabled && race.flag_start && newestLevel() >= race.limit_level;
}

bool isCaught() {
    return race.caught && currentStage();
}

} // namespace

bool UserDataActivityChase::checkShowIcon() const {
    return isRacing() && secondsLeft(race.countdown) > race.keep_ui;
}

bool UserDataActivityChase::checkStartLayer() const {
    constexpr int kShortestRace = 3600; // seconds
    return !race.flag_start && lastLevel() - newestLevel() > race.max_minus_lv &&
           newestLevel() >= race.limit_level && secondsLeft(race.countdown) - kShortestRace > race.keep_ui;
}

void UserDataActivityChase::recordShowStartLayer() {
    race.flag_start = true;
    race.cur_stage = 1;
    race.dest_level = race.shown_level = newestLevel() + 1;
    race.loss_count = 0;
    race.in_race_level = race.caught = false;
    updateData();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ChaseJoin);
}

bool UserDataActivityChase::checkFinishLayer() const {
    const int left = secondsLeft(race.countdown);
    return !race.flag_finish && race.cur_stage > 0 && left > 0 && left < race.keep_ui;
}

void UserDataActivityChase::recordShowFinishLayer() {
    race.flag_finish = true;
    updateData();
}

bool UserDataActivityChase::checkMove() const {
    return checkShowIcon() && race.dest_level > race.shown_level;
}

int UserDataActivityChase::tryMove() {
    if (checkShowIcon()) race.shown_level = race.dest_level;
    return race.dest_level;
}

// She runs at the start, so that a level that is left by any way costs the same. During the level
// shown_level remembers where she stood. Once caught, she waits for the map to pay.
bool UserDataActivityChase::tryChallenge(StageTypeEnum kind, int level) {
    const auto* stage = currentStage();
    const int stood = race.shown_level = race.dest_level;
    race.in_race_level = kind == StageType_Normal && checkShowIcon() && level == newestLevel() &&
                         std::max(stood, level + 1) <= lastLevel() && stage && !isCaught();
    if (!race.in_race_level) return false;

    if (stood <= level)
        race.dest_level = race.shown_level = level + 1; // a login has brought levels beyond her
    if (race.loss_count < stage->max_move_count && race.dest_level < level + stage->init_distance) {
        ++race.dest_level;
        ++race.loss_count;
    }
    if (race.dest_level != stood) updateData();
    return true;
}

void UserDataActivityChase::challengeSuccess() {
    const bool counted = std::exchange(race.in_race_level, false);
    const bool heldBack = counted && race.shown_level != race.dest_level;
    if (heldBack) {
        race.dest_level = race.shown_level;
        --race.loss_count;
        ++race.total_level;
    }
    const bool reached = (counted || checkShowIcon()) && race.dest_level == newestLevel();
    if (reached) race.caught = true;
    if (heldBack || reached) updateData();
}

UserDataActivityChase::FailWarning UserDataActivityChase::checkShowFailLayer() const {
    if (!race.in_race_level) return NoWarning;
    if (race.dest_level > lastLevel()) return SheIsOutOfReach;
    if (race.shown_level == Play_LevelID + 1) return CatchMissed;
    return race.shown_level != race.dest_level ? SheKeepsHerRun : NoWarning;
}

void UserDataActivityChase::challengeFaild() {
    race.in_race_level = false;
}

// A level that began before the race closed can still end in a catch.
bool UserDataActivityChase::checkGetGift() const {
    return isRacing() && secondsLeft(race.countdown) > 0 && isCaught();
}

std::string UserDataActivityChase::tryClaimAward() {
    if (!isCaught()) return "";
    const std::string award = currentStage()->awards;
    const bool granted = CDataSave::getInstance()->claimOnce(award, true, AwardFrom_Chase, race, [this] {
        ++race.cur_stage;
        if (const auto* next = currentStage()) {
            race.loss_count = 0;
            race.dest_level = race.shown_level = newestLevel() + next->init_distance;
        }
        race.caught = false;
        updateData();
    });
    if (!granted) return "";
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ChaseClaim, {race.cur_stage - 1});
    return award;
}
