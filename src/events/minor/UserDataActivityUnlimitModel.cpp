/*
 * Keeps a player's progress in the endless mode and the list of levels that the server has sent
 * for it. Progress lives in DataUnlimitModel and in a database row: loadLocalData reads the row,
 * and gain is the one place that raises the numbers and writes them back. The level list belongs
 * to the singleton and is addressed relative to its start level. A win adds to the progress first
 * and then checks whether more levels have to be fetched.
 */
#include "events/minor/UserDataActivityUnlimitModel.h"

#include <algorithm>

#include "base/misfits.h"
#include "core/Screens.h"
#include "events/EventJson.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

StrDataUnlimitModel DataUnlimitModel;

namespace {

constexpr EventRow kRow("activity_twentyfour_info");
constexpr OnceMark kGreeted("UserDataActivityUnlimitModel_MaxRecordLevel", 0); // by the map's last level

StrDataUnlimitModel& mode = DataUnlimitModel;

int newestMapLevel() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel();
}

void raise(int& number, int by) {
    // Two ints can't overflow when added as doubles; wholeAmount turns the sum back into an int.
    number = wholeAmount(double(number) + by);
}

// Stores the gain together with the box that it fills, and answers that box's award. However many stars
// come at once, they open one box.
std::string gain(int levels, int stars) {
    const auto boxAt = UserDataActivityUnlimitModel::transTreasureBoxInfo;
    const TreasureBoxInfo box = boxAt(mode.stageStar);
    // Compares the boxes done before and after the gain. If a box needs 20 stars and holds 18, 3
    // more raise the number of boxes done and bring its award; 1 more doesn't, and the award stays
    // empty.
    const bool filled = boxAt(wholeAmount(double(mode.stageStar) + stars)).boxesDone != box.boxesDone;
    const std::string award = filled ? box.award : "";
    const bool stored = CDataSave::getInstance()->claimOnce(award, true, AwardFrom_UnlimitModel, mode, [&] {
        raise(mode.stageLevel, levels);
        raise(mode.stageTrophy, levels);
        raise(mode.stageStar, stars);
        if (!mode.localLoaded) return; // the row may hold more
        kRow.write({{"stage_level", mode.stageLevel},
                    {"stage_trophy", mode.stageTrophy},
                    {"stage_star", mode.stageStar}});
    });
    return stored ? award : "";
}

} // namespace

void UserDataActivityUnlimitModel::loadLocalData() {
    if (mode.localLoaded) return;
    const auto stored = kRow.read({"stage_level", "stage_trophy", "stage_star"});
    // A failed read leaves this false. The next call then tries again, and until one succeeds gain
    // doesn't write the row.
    mode.localLoaded = !stored.failed;
    if (stored.found) {
        mode.stageLevel = stored.num(0);
        mode.stageTrophy = stored.num(1);
        mode.stageStar = stored.num(2);
    } else if (!stored.failed) {
        kRow.write({{"stage_level", 1}, {"stage_trophy", 0}, {"stage_star", 0}});
    }
    // Makes the previous and the current box equal, so that stars from an earlier session don't
    // look newly won.
    recordGetStar();
}

int UserDataActivityUnlimitModel::parseActivityData(const rapidjson::Value& entry) {
    const rapidjson::Value& levels = engine::json::member(entry, "unlimitLevelInfo");
    // An entry with a level array replaces the list; one without it leaves the list alone and can
    // only change needUpdate.
    if (engine::json::fits(levels, levels.IsArray())) {
        m_levels.clear();
        for (const rapidjson::Value& element : engine::json::elements(levels)) {
            UnlimitLevelInfo& level = m_levels.emplace_back();
            readField(element, "id", level.normalLevel);
            readField(element, "ss", level.subStep);
            readField(element, "dl", level.difficulty);
        }
        // The start level and the list belong together, as levelInfo subtracts one to index the
        // other. The player's level is moved up to the start if it lies below, but never back.
        if (readField(entry, "start_level", m_startLevel))
            mode.stageLevel = std::max(mode.stageLevel, m_startLevel);
        screens().tryUpdateUnilimitModel();
    } else {
        readField(entry, "need_update", mode.needUpdate);
    }
    return mode.stageStar;
}

bool UserDataActivityUnlimitModel::checkOpenUnlimitModel() const {
    // Stars on the newest map level mean that it has been won.
    return CDataSave::getInstance()->getStageStar(newestMapLevel()) > 0 && secondsLeft(mode.countdown) > 0;
}

void UserDataActivityUnlimitModel::tryUpdateLevel() {
    constexpr int kReserve = 5; // levels
    // The level to be played next counts as left. With 20 levels from 101 and the player at 117,
    // 20 - 16 = 4 are left, and the list is fetched again.
    const int64_t left = std::ssize(m_levels) - (int64_t(mode.stageLevel) - m_startLevel);
    if (checkOpenUnlimitModel() && left < kReserve) DataActivity.received = false;
}

bool UserDataActivityUnlimitModel::checkToUnlimitLevelLayer() const {
    return kGreeted.isDue(newestMapLevel()) && checkOpenUnlimitModel();
}

void UserDataActivityUnlimitModel::recordToUnlimitLevelLayer() {
    kGreeted.record(newestMapLevel());
}

bool UserDataActivityUnlimitModel::checkChallengeLevel() const {
    return Play_StageType == StageType_Unlimit;
}

UnlimitLevelInfo UserDataActivityUnlimitModel::levelInfo(int level) const {
    // With a start level of 101, level 103 is at position 2. Level 100 gives -1 and gets the
    // placeholder, whose moves and difficulty are 0.
    const int64_t position = int64_t(level) - m_startLevel;
    return position >= 0 && position < std::ssize(m_levels) ? m_levels[position]
                                                            : UnlimitLevelInfo{.normalLevel = -1};
}

int UserDataActivityUnlimitModel::transNormalLevel(int level) const {
    return levelInfo(level).normalLevel;
}

int UserDataActivityUnlimitModel::getSubStep(int level) const {
    return levelInfo(level).subStep;
}

int UserDataActivityUnlimitModel::getDifficulty(int level) const {
    return levelInfo(level).difficulty;
}

void UserDataActivityUnlimitModel::challengeSuccess(int stars) {
    // Has to come before gain, or the box before the win would already include its stars.
    recordGetStar(); // the map counts up from here
    const std::string award = gain(1, stars);
    if (!award.empty()) GameAnalyticsManager::getInstance()->recordGetEveryGoods("Unlimit", award);
    tryUpdateLevel();
}

void UserDataActivityUnlimitModel::addStar(int stars) {
    // Leaves the recorded stars alone, so the map's box still shows the state before this gain.
    gain(0, stars);
}

TreasureBoxInfo UserDataActivityUnlimitModel::transTreasureBoxInfo(int stars) {
    TreasureBoxInfo box;
    // Goes in as the total number of stars and comes back as those in the box being filled.
    box.starsInBox = stars;
    CDataGame::getInstance()->transTreasureboxInfo(box.boxesDone, box.need, box.starsInBox, box.award);
    return box;
}
