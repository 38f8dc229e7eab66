/*
 * Keeps a grade that wins raise, mirrored in one row of the save. The entry brings the deadline,
 * the cycle and the table of grades; then the row supplies the player's part, or is begun anew for
 * another cycle. A level calls startChallenge first, which remembers the grade and stores a
 * lowered one, and then challengeSuccess or challengeFaild, which settles whether the remembered
 * pair comes back.
 */
#include "events/savings/UserDataActivityLuckyBalloon.h"

#include <algorithm>

#include "base/log.h"
#include "events/EventJson.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/ConfigRecords.h"
#include "storage/DataSave.h"

StrDataActivityLuckyBalloon DataActivityLuckyBalloon;

namespace {

constexpr EventRow kRow("activity_eighteen_info");

StrDataActivityLuckyBalloon& balloon = DataActivityLuckyBalloon;

// It is -1 while the table is empty, so that tryLevelUp returns before it would index the table.
int lastGrade() {
    return std::ssize(balloon.win_to_upgrade) - 1;
}

// False unless every grade is there in full.
bool readGrades(const rapidjson::Value& entry) {
    const auto buffs = elementsOf(entry, "buff");
    int last = 0;
    if (!readField(entry, "max_level", last) || last < 0 || last >= std::ssize(buffs)) return false;
    balloon.win_to_upgrade.assign(last + 1, 0);
    balloon.grade_awards.assign(last + 1, "");
    // The order of the elements is free, but the range check on the grade has to come before the
    // two reads that index by it.
    return std::ranges::all_of(buffs.first(last + 1), [last](const rapidjson::Value& buff) {
        int grade = 0;
        return readField(buff, "level", grade) && grade >= 0 && grade <= last &&
               readField(buff, "win_to_upgrade", balloon.win_to_upgrade[grade]) &&
               readField(buff, "award", balloon.grade_awards[grade]);
    });
}

void rememberGrade() {
    balloon.base_grade = balloon.grade;
    balloon.base_progress = balloon.progress;
}

} // namespace

void UserDataActivityLuckyBalloon::parseActivityData(const rapidjson::Value& entry) {
    constexpr int kOpenLevel = 50;

    // Taken first, because the reading below overwrites the cycle and loading the row overwrites
    // the remembered pair.
    const int cycle = balloon.cycle, grade = balloon.base_grade, progress = balloon.base_progress;
    int deadline = 0;
    if (!readField(entry, "deadline", deadline) || !readField(entry, "cycle", balloon.cycle) ||
        !readGrades(entry)) {
        engine::logLine("The entry of the lucky balloon is not complete");
        return balloon.reset(); // the next list may do better
    }
    balloon.limit_level = kOpenLevel;
    startEventCountdown(balloon.countdown, deadline);
    loadPlayerActivityData();
    if (balloon.cycle != cycle) return;
    balloon.base_grade = std::min(grade, lastGrade()); // a level may be under way, whose win restores them
    balloon.base_progress = progress;
}

void UserDataActivityLuckyBalloon::loadPlayerActivityData() {
    const auto row = kRow.read({"cycling", "joined", "grade", "progress"});
    if (row.failed) return balloon.reset();
    const bool goesOn = row.isOfCycle(balloon.cycle);
    balloon.joined = goesOn ? row.num(1) : 0;
    // The table may now have fewer grades than when the row was written.
    balloon.grade = goesOn ? std::clamp(row.num(2), 0, lastGrade()) : 0;
    balloon.progress = goesOn ? row.num(3) : 0;
    rememberGrade();
    if (!goesOn) recordData();
}

void UserDataActivityLuckyBalloon::recordData() {
    kRow.write({{"cycling", balloon.cycle},
                {"joined", balloon.joined},
                {"grade", balloon.grade},
                {"progress", balloon.progress}});
}

// With 300 seconds left the icon is still there for a player who has joined, but not for one who
// hasn't.
bool UserDataActivityLuckyBalloon::checkShowIcon() const {
    constexpr int kLastChanceToJoin = 600; // seconds before the end
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= balloon.limit_level &&
           secondsLeft(balloon.countdown) >= (balloon.joined ? 1 : kLastChanceToJoin);
}

bool UserDataActivityLuckyBalloon::checkPost() const {
    const bool endless = UserDataActivityUnlimitModel::getInstance()->checkOpenUnlimitModel();
    if (balloon.joined && !(endless && balloon.base_grade != balloon.grade)) return false;
    return checkEnable(0, endless ? StageType_Unlimit : StageType_Normal); // of the level that comes next
}

void UserDataActivityLuckyBalloon::recordJoin() {
    if (balloon.joined) return;
    balloon.joined = 1;
    kRow.write({{"joined", balloon.joined}});
}

bool UserDataActivityLuckyBalloon::checkEnable(int level, StageTypeEnum type) const {
    const CDataSave& save = *CDataSave::getInstance();
    // A level of 0 stands for the highest one unlocked. A stage that has stars already doesn't
    // count.
    const bool isNew = type == StageType_Normal &&
                       save.getStageStar(level > 0 ? level : save.getCurrentMaxUnlockLevel()) <= 0;
    return (isNew || type == StageType_Unlimit) && checkShowIcon();
}

int UserDataActivityLuckyBalloon::checkBalloonGrade(int level, StageTypeEnum type) const {
    if (!checkEnable(level, type)) return -1;
    // During a level the grade is lowered already, so the remembered one is what applies.
    return balloon.challenge_level != 0 ? balloon.base_grade : balloon.grade;
}

// From grade 2 with progress 1, the row gets grade 1 with progress 0. A win goes back to 2 and 1
// and then counts itself: 2 and 2, or 3 and 0 if grade 2 takes two wins.
void UserDataActivityLuckyBalloon::startChallenge(int level) {
    balloon.challenge_level = level;
    rememberGrade();
    tryLevelDown();
    recordData();
}

// The remembered pair stays as it was, so that checkPost can tell a new grade from the old one.
void UserDataActivityLuckyBalloon::challengeSuccess() {
    balloon.challenge_level = 0;
    balloon.grade = balloon.base_grade;
    balloon.progress = balloon.base_progress;
    tryLevelUp();
    recordData();
}

// Nothing to store: the row has held the lowered grade since the start of the level.
void UserDataActivityLuckyBalloon::challengeFaild() {
    balloon.challenge_level = 0;
    rememberGrade();
}

void UserDataActivityLuckyBalloon::tryLevelUp() {
    if (balloon.grade >= lastGrade()) return;
    if (++balloon.progress < balloon.win_to_upgrade[balloon.grade]) return;
    balloon.progress = 0;
    ++balloon.grade;
}

// At grade 0 only the progress is lost.
void UserDataActivityLuckyBalloon::tryLevelDown() {
    balloon.progress = 0;
    balloon.grade = std::max(balloon.grade - 1, 0);
}
