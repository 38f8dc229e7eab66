/*
 * Keeps a player's progress in the nine event: stars and scores by level, stories told, gift boxes
 * claimed. The state itself lives in DataActivityNine; loadPlayerActivityData merges the device's
 * stored row into it, and completeLevel changes it, then stores and uploads it. Row and state
 * belong together only within one cycle, so a row of another cycle is overwritten. checkEnable
 * weighs time, map level and what is left to do to decide whether the event is offered.
 */
#include "events/minor/UserDataActivityNine.h"

#include <algorithm>
#include <set>

#include "base/json.h"
#include "core/text/Text.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "events/minor/DataStoryGarden.h"
#include "storage/DataSave.h"

namespace json = engine::json;

StrDataActivityNine DataActivityNine;

namespace {

constexpr EventRow kRow("activity_nine_info");
constexpr OnceMark kJoined("UserDataActivityNine_Key_Cycling", 0);
constexpr OnceMark kPosted("UserDataActivityNinePost_Key_Cycling", 0);
constexpr int kOpenLevel = 30;       // of the map
constexpr int kTooLateToJoin = 1800; // seconds before the end

StrDataActivityNine& event = DataActivityNine;

bool isShown(int story) {
    return std::ranges::count(event.shownStories, story) > 0;
}

// Merges by position and never lowers anything. If [1,500,2] is known and [[1,400,3],[2,0,0]] is
// stored, level 1 ends with 500 points and 3 stars, and level 2 is added.
void mergeProgress(const std::string& text) {
    json::Document stored;
    json::parse(text, stored, "progress of the nine event");
    for (size_t i = 0; i < json::size(stored); ++i) {
        const auto number = [&](size_t n) { return json::toInt(json::element(json::element(stored, i), n)); };
        // The list grows in step with i, so the entry at i exists from here on.
        if (i == event.levelProgress.size()) event.levelProgress.push_back({.level = number(0)});
        SStageInfo& entry = event.levelProgress[i];
        entry.score = std::max(entry.score, number(1));
        entry.star = std::max(entry.star, number(2));
    }
}

// Each counts once. Earlier versions stored some of them thousands of times.
void readShownStories(const std::string& text) {
    dk::split(text, event.shownStories, "+");
    // The set drops repeats and sorts as well: "5+5+2" leaves 2 and 5.
    const std::set<int> each(event.shownStories.begin(), event.shownStories.end());
    event.shownStories.assign(each.begin(), each.end());
}

} // namespace

void UserDataActivityNine::loadPlayerActivityData() {
    const auto stored = kRow.read({"cycling", "level_progress", "had_show_story"});
    // After a failed read nothing is written, so whatever the row holds is not replaced by an
    // empty state.
    if (stored.failed) return event.reset();
    if (stored.isOfCycle(event.cycle)) {
        const std::string known = getLevelDataWithJson();
        mergeProgress(stored.text(1));
        // A difference means that the device knew of better results than the event data did, so
        // they are sent up.
        if (getLevelDataWithJson() != known) uploadProgress();
        readShownStories(stored.text(2));
    } else {
        recordDataInDB();
    }
    markPassedStories();
    // Comes after markPassedStories so that the stories it has just added are stored too.
    recordShowStory();
}

// What was played on another device isn't told again.
void UserDataActivityNine::markPassedStories() {
    const std::vector<int> stories = DataStoryGarden::getInstance()->getStoryInLevel();
    // No story is known as shown, yet the box of the last level is claimed: the event was played
    // to its end, so all of them count as told.
    if (event.shownStories.empty() && getGiftBoxHadCliam(event.totalLevel)) {
        event.shownStories = stories;
        return;
    }
    const int highestShown = event.shownStories.empty() ? 0 : std::ranges::max(event.shownStories);
    int highestWon = 0;
    for (const SStageInfo& entry : event.levelProgress)
        if (entry.star > 0) highestWon = std::max(highestWon, entry.level);
    // Stories go by their level. With 5 as the highest shown and 12 as the highest won, one at 8
    // is marked as told, but one at 12 is not, as the highest level won is left out and its story
    // can still come.
    for (const int story : stories)
        if (story >= highestShown && story < highestWon && !isShown(story))
            event.shownStories.push_back(story);
}

bool UserDataActivityNine::checkEnable() const {
    if (CDataSave::getInstance()->getCurrentMaxUnlockLevel() < kOpenLevel) return false;
    // Joining needs more than half an hour to be left; a player who has joined may go on until the
    // countdown ends.
    if (secondsLeft(event.countdown) <= (kJoined.isDue(event.cycle) ? kTooLateToJoin : 0)) return false;

    using std::ranges::all_of;
    // Over only when all three hold: boxes claimed, stories shown and full stars on each level in
    // the list. A newly opened level enters with no stars and so keeps the event going.
    const bool done =
        all_of(event.giftBoxes, [this](const auto& box) { return getGiftBoxHadCliam(box.first); }) &&
        all_of(DataStoryGarden::getInstance()->getStoryInLevel(), isShown) &&
        all_of(event.levelProgress,
               [](const SStageInfo& entry) { return entry.star >= SStageInfo::kMostStars; });
    return !done;
}

bool UserDataActivityNine::checkPostLayer() const {
    return checkEnable() && kPosted.isDue(event.cycle);
}

void UserDataActivityNine::recordPostLayer() {
    kPosted.record(event.cycle);
}

void UserDataActivityNine::recordJoin() {
    kJoined.record(event.cycle);
}

int UserDataActivityNine::maxVictoryLevel() const {
    const int newest = maxUnlockLevel();
    // The newest level usually has no stars yet, and then the one before it is the last won: 7
    // open gives 6. Only the final level keeps its place as the newest after a win. With none open
    // the answer is 0.
    return getStarWithLevel(newest) > 0 ? newest : std::max(newest - 1, 0);
}

int UserDataActivityNine::getStarWithLevel(int level) const {
    // Level 1 sits at index 0, so the range is checked before the list is touched.
    return level >= 1 && level <= maxUnlockLevel() ? event.levelProgress[level - 1].star : 0;
}

bool UserDataActivityNine::isOpen(int level) const {
    return secondsLeft(event.countdown) > 0 && level <= maxUnlockLevel();
}

// Answers whether this win opened the next level, not whether anything improved. Stars and score
// are kept as separate bests, so they may come from different attempts.
bool UserDataActivityNine::completeLevel(int level, int stars, int score) {
    if (level < 1 || level > maxUnlockLevel()) return false; // the account changed during the level
    SStageInfo& best = event.levelProgress[level - 1];
    // A number of stars above the maximum is ignored, not cut down to it.
    const bool moreStars = stars > best.star && stars <= SStageInfo::kMostStars;
    const bool unlocks = level == maxUnlockLevel() && level < event.totalLevel;
    if (!moreStars && score <= best.score && !unlocks) return false;

    if (moreStars) best.star = stars;
    best.score = std::max(best.score, score);
    // Has to follow the changes to best: growing the list can move its entries and leave that
    // reference dangling.
    if (unlocks) event.levelProgress.push_back({.level = level + 1});
    recordDataInDB();
    uploadProgress();
    return unlocks;
}

void UserDataActivityNine::uploadProgress() {
    // The parameters are put together when the function is called, from the progress as it stands
    // then.
    uploadEventData(RequestNet_UploadActNineLevel, [this] {
        return EventParameters{{"request_type", "upload_level"},
                               {"cycling", event.cycle},
                               {"level_progress", getLevelDataWithJson()}};
    });
}

std::string UserDataActivityNine::getGiftContentWithLevel(int level) const {
    for (const auto& [boxLevel, award] : event.giftBoxes)
        if (boxLevel == level) return award;
    return "";
}

bool UserDataActivityNine::getGiftBoxHadCliam(int level) const {
    return std::ranges::count(event.claimedGiftBoxes, level) > 0;
}

// Only sends the request, with the progress alongside. The box counts as claimed once its level is
// in claimedGiftBoxes, which isn't changed here.
int UserDataActivityNine::requestClaimGiftBox(int level) {
    return ServerDataManager::getInstance()->requestNetData(RequestNet_ClaimGiftBoxActNine,
                                                            {{"request_type", "claim_giftbox"},
                                                             {"cycling", std::to_string(event.cycle)},
                                                             {"level", std::to_string(level)},
                                                             {"level_progress", getLevelDataWithJson()}});
}

void UserDataActivityNine::recordShowStory() {
    // Writes the one column and relies on recordDataInDB for the cycle of the row.
    if (event.valid) kRow.write({{"had_show_story", dk::join(event.shownStories, "+")}});
}

// Gives "[[1,500,3],[2,0,0]]", each entry as level, score and stars, or "[]" when there are none.
// mergeProgress reads them by this order, so the two must change together.
std::string UserDataActivityNine::getLevelDataWithJson() const {
    std::string levels;
    for (const SStageInfo& entry : event.levelProgress)
        levels += (levels.empty() ? "[" : ",[") + dk::join({entry.level, entry.score, entry.star}, ",") + "]";
    return "[" + levels + "]";
}

void UserDataActivityNine::recordDataInDB() {
    // The cycle goes in with the progress, since loadPlayerActivityData uses it to tell whether
    // the row still counts.
    kRow.write({{"cycling", event.cycle},
                {"level_progress", getLevelDataWithJson()},
                {"had_show_story", dk::join(event.shownStories, "+")}});
}
