/*
 * Keeps the progress of each level in m_stages and mirrors it in the table stage. The map is
 * sorted by level, so its last key is the furthest level reached; a record means that the level is
 * unlocked, and 0 stars that it isn't won yet. Changes go to the map first, and the row is then
 * written from it. A win and a merge with the server's copy each gather their writes in one
 * transaction.
 */
#include "storage/DataSave.h"

#include <algorithm>
#include <vector>

#include "base/json.h"
#include "base/log.h"
#include "base/random.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/Transaction.h"

namespace json = engine::json;

namespace {

// Far above what the game will ever have; a reply with more is broken, and the gap below it endless.
constexpr int kHighestLevel = 100'000;

// Lives as long as the program, so stageInfo can return a reference to it.
constexpr SStageInfo kNoProgress;

} // namespace

void CDataSave::initStageData() {
    Common::loadTable(m_sqlite.get(), "stage",
                      "SELECT level, score, star, losingstreak, playerid FROM stage WHERE playerid = ?",
                      loadStageData, {m_playerID});
}

int CDataSave::loadStageData(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    // Takes the first four columns of the query by position.
    getInstance()->m_stages[row.num(0)] = {row.num(0), row.num(1), row.num(2), row.num(3)};
    return 0;
}

// --- What is reached ---

int CDataSave::getCurrentMaxUnlockLevel() const {
    if (m_stages.empty()) return 1;
    // completeStage opens the next level even after the last one, hence the limit: with 120 levels
    // in the game, a record for 121 gives 120.
    return std::min(m_stages.rbegin()->first, CDataGame::getInstance()->getTotalLevelCurrentVersion());
}

int CDataSave::getCurrentMaxCompleteLevel() const {
    if (m_stages.empty()) return 0;
    const auto& [level, stage] = *m_stages.rbegin();
    // The furthest record may be merely unlocked: 41 with 0 stars gives 40, with 2 stars 41.
    return stage.star == 0 ? level - 1 : level;
}

int CDataSave::getHaveGetStarWithChapter(int chapter) const {
    int first, last, stars = 0;
    CDataGame::getInstance()->getStartEndLevelWithChapter(chapter, first, last);
    // Starts at the first record that exists in the chapter, so gaps do no harm; both ends belong
    // to it.
    for (auto stage = m_stages.lower_bound(first); stage != m_stages.end() && stage->first <= last; ++stage)
        stars += stage->second.star;
    return stars;
}

// Looks up without inserting. m_stages[level] would create a record, and with it unlock the level.
const SStageInfo& CDataSave::stageInfo(int level) const {
    const auto found = m_stages.find(level);
    return found == m_stages.end() ? kNoProgress : found->second;
}

int CDataSave::getGetStarWithLevel(int level) const {
    return stageInfo(level).star;
}

int CDataSave::getStageStar(int level) const {
    return stageInfo(level).star;
}

int CDataSave::getStageScore(int level) const {
    return stageInfo(level).score;
}

int CDataSave::getFixedLevelLosingStreak(int level) const {
    return stageInfo(level).losingstreak;
}

int CDataSave::getTotalStar() const {
    double stars = DataUnlimitModel.stageStar;
    for (const auto& [level, stage] : m_stages)
        stars += stage.star;
    return wholeAmount(stars);
}

bool CDataSave::checkLevelUnlock(int level) const {
    return m_stages.contains(level);
}

bool CDataSave::checkChapterUnlock(int chapter) const {
    return checkLevelUnlock(CDataGame::getInstance()->getStartLevelWithChapter(chapter));
}

// --- Records and their rows ---

void CDataSave::addStageData(int level, int score, int star, int losingstreak) {
    // For a level that has no row yet, as the row is inserted, not updated.
    m_stages[level] = {level, score, star, losingstreak};
    addPlayerStageDataInDB(level);
}

void CDataSave::addPlayerStageDataInDB(int level) {
    const SStageInfo& stage = stageInfo(level);
    execSQL("INSERT INTO stage(playerid, level, score, star, losingstreak) VALUES(?, ?, ?, ?, ?)",
            {m_playerID, stage.level, stage.score, stage.star, stage.losingstreak});
}

void CDataSave::updatePlayerStageDataInDB(int level) {
    // The record must be in m_stages by now; otherwise the empty one is used, with its level in
    // the condition.
    const SStageInfo& stage = stageInfo(level);
    execSQL("UPDATE stage SET score = ?, star = ?, losingstreak = ? WHERE playerid = ? AND level = ?",
            {stage.score, stage.star, stage.losingstreak, m_playerID, stage.level});
}

void CDataSave::deletPlayerStageDataInDB(int level) {
    execSQL("DELETE FROM stage WHERE playerid = ? AND level = ?", {m_playerID, level});
}

void CDataSave::deleteStageData(int level) {
    m_stages.erase(level);
    deletPlayerStageDataInDB(level);
}

// --- Playing ---

// True when the win has unlocked the next level, whose award is granted with it.
bool CDataSave::completeStage(int level, int score, int star, int& losingStreakOut) {
    if (star <= 0) return false;

    Transaction win(getSqliteDataSave());
    // Gives the update below a row to find when the level was played without a record.
    if (!checkLevelUnlock(level)) addStageData(level, 0, 0, 0);
    SStageInfo& stage = m_stages[level];
    losingStreakOut = stage.losingstreak;
    // Score and stars keep their own best: 900 with 2 stars, then 700 with 3, leaves 900 with 3.
    // The losing streak ends, so it was handed out before.
    stage = {level, std::max(stage.score, score), std::max(stage.star, star), 0};
    updatePlayerStageDataInDB(level);

    // Must be asked before the next level gets its record. A level won again finds that record
    // there and brings no second award.
    const bool unlocks = !checkLevelUnlock(level + 1);
    if (unlocks) {
        addStageData(level + 1, 0, 0, 0);
        const std::string award = CDataGame::getInstance()->getStageAward(level + 1);
        if (!award.empty()) {
            playerGetAward(award, true, AwardFrom_StageAward);
            GameAnalyticsManager::getInstance()->recordGetEveryGoods("Stage", award);
        }
    }
    return win.commit() && unlocks;
}

// Answers the streak with this loss included: after 2 losses it returns 3.
int CDataSave::loseStage(int level) {
    if (!checkLevelUnlock(level)) addStageData(level, 0, 0, 0);
    const int losses = ++m_stages[level].losingstreak;
    updatePlayerStageDataInDB(level);
    return losses;
}

// --- The server's copy ---

// Takes over what the server knows better, and counts every level below the furthest one as won.
void CDataSave::levelDataSync(const rapidjson::Value& levels) {
    std::map<int, bool> changed; // true: a new record
    for (size_t i = 0; i < json::size(levels); ++i) {
        const json::Value& entry = json::element(levels, i);
        // An entry is a list of level, score and stars. A level that can't be read becomes -1 and
        // is refused below.
        const int level = json::toInt(json::element(entry, 0), -1);
        if (json::size(entry) < 3 || level < 0 || level > kHighestLevel) {
            engine::logLine("Level progress from the server: entry %zu is left out", i);
            continue;
        }
        const int score = json::toInt(json::element(entry, 1));
        const int star = std::clamp(json::toInt(json::element(entry, 2)), 0, SStageInfo::kMostStars);
        const auto [stage, isNew] = m_stages.try_emplace(level, SStageInfo{level, score, star, 0});
        // Score and stars are taken over as a pair, and only for a higher score: own 500 against
        // 500 stays untouched, stars included. The player's losing streak remains.
        if (!isNew && stage->second.score >= score) continue;
        stage->second.score = score;
        stage->second.star = star;
        // try_emplace keeps the first mark. A level that comes twice in the reply, new and then
        // better, still needs an insert.
        changed.try_emplace(level, isNew);
    }
    // Level 0 passes the check above and is dropped here, from the player's own records too;
    // taking it out of changed keeps it from being written again.
    const bool stray = m_stages.erase(0) > 0;
    changed.erase(0);
    const bool filled = fillSkippedStages(changed);
    if (changed.empty() && !stray) return;

    Transaction merge(getSqliteDataSave());
    if (stray) deletPlayerStageDataInDB(0);
    // A better score on a known level alone doesn't count as news for the map.
    bool news = stray || filled;
    for (const auto& [level, isNew] : changed) {
        isNew ? addPlayerStageDataInDB(level) : updatePlayerStageDataInDB(level);
        news |= isNew;
    }
    if (news) showNewestLevel();
    merge.commit();
}

void CDataSave::showNewestLevel() const {
    // The fields not named here go back to their defaults.
    shownMap = {.levelID = getCurrentMaxUnlockLevel()};
    dk::MessageCenter::getInstance()->postMessage(Msg_SyncLevelGetNewLevel);
}

// Gives each level before the last one that has no star three of them, and a score that fits.
bool CDataSave::fillSkippedStages(std::map<int, bool>& changed) {
    std::vector<int> skipped;
    const int last = m_stages.empty() ? 0 : m_stages.rbegin()->first;
    // The last level is left out, as it may be unlocked but not won: with records for 1, won, and
    // 4, levels 2 and 3 are filled and 4 stays.
    for (int level = 1; level < last; ++level)
        if (stageInfo(level).star <= 0) skipped.push_back(level);
    // Also keeps front() and back() from being called on an empty list.
    if (skipped.empty()) return false;

    auto threeStars = CDataGame::getInstance()->getThreeStarScores(skipped.front(), skipped.back());
    for (const int level : skipped) {
        const auto [stage, isNew] = m_stages.try_emplace(level, SStageInfo{level});
        stage->second.score = threeStars[level] + 200 + engine::Random::below(500);
        stage->second.star = SStageInfo::kMostStars;
        // A level that the server sent without stars is already marked as new, and that mark must
        // win over the false found here.
        changed.try_emplace(level, isNew);
    }
    return true;
}
