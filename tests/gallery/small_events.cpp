/*
 * Lists pictures of the smaller events: stories, popups and popups in a particular state. Each row
 * pairs a setup with a function that opens something, and the gallery test applies the setup
 * before it calls the function. That order lets a function write straight into the global event
 * records and then open the popup, which shows a state that would otherwise take days of play. The
 * rows with an empty setup do without an event.
 */
#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/race/UserDataActivityChase.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

rig::Setup with(const char* event) {
    return {.level = 60, .events = {event}};
}

// Returns a function, not an open popup: nothing happens until the test calls it with its game.
auto popup(PopupLayerEnum type) {
    return [type](Game& game) { game.open(type); };
}

// The story is called up directly instead of through game.open. The tap after a second moves the
// dialogue on, so the picture shows what follows the first view.
void gardenStory(Game& game) {
    UserDataActivityNine::getInstance()->showStoryLayer(0, "");
    game.run(1);
    game.tap("dialogBox");
}

void chaseStory(Game& game) {
    UserDataActivityChase::getInstance()->showStoryLayer(DataStoryChase::GuidanceAtStage, 1, "");
    game.run(1);
}

void giftLanding(Game& game) {
    game.open(PopupLayerEnum_ActRankGift);
    game.tap("btnVideo", 0);
    // The count in the record goes up some time after the tap, so the wait is for the count and
    // not for a fixed time. It has to start from 0, as exactly 1 is awaited.
    game.runUntil([] { return DataRandGift.userWatchCount == 1; });
    game.run(0.5);
}

void giftsUsedUp(Game& game) {
    // Written before the popup opens, so that it is built with all its turns already used.
    DataRandGift.userWatchCount = 3;
    game.open(PopupLayerEnum_ActRankGift);
}

void busyDay(Game& game) {
    // A reference, so that the changes reach the global record and not a copy.
    auto& record = DataDailyTasks;
    // The first task is finished and claimed, the second finished but not claimed, and the others
    // stay as they were: three looks in one picture.
    record.tasks[0].count = record.tasks[0].target;
    record.tasks[0].is_claim = true;
    record.tasks[1].count = record.tasks[1].target;
    record.day.activeness = 70;
    record.week.activeness = 470;
    // Day and week each have their first award marked as claimed, while later ones keep their
    // state.
    record.day.awards[0].is_claim = record.week.awards[0].is_claim = true;
    game.open(PopupLayerEnum_ActDailyTasks);
}

// Different grades show a rise, as in balloon(2, 3, 1); equal ones, as in balloon(5, 5, 0), show
// the balloon standing still. All three fields are written before opening.
auto balloon(int from, int to, int progress) {
    return [=](Game& game) {
        DataActivityLuckyBalloon.base_grade = from;
        DataActivityLuckyBalloon.grade = to;
        DataActivityLuckyBalloon.progress = progress;
        game.open(PopupLayerEnum_ActLuckyBalloon, 2.5);
    };
}

auto pig(int gold) {
    return [=](Game& game) {
        DataActivityPiggyBank.saved_gold = gold;
        game.open(PopupLayerEnum_ActPiggyBank);
    };
}

// Only minor_prevent_loss brings its own closing step. For the others the gallery test goes back
// by itself.
const Rows kRows{
    {"minor_story_garden", {}, gardenStory},
    {"minor_story_chase", {}, chaseStory},
    {"minor_centre", {}, popup(PopupLayerEnum_ActivityCenter)},
    {"minor_centre_full", with("all"), popup(PopupLayerEnum_ActivityCenter)},
    {"minor_random_gift", with("randgift"), popup(PopupLayerEnum_ActRankGift)},
    {"minor_random_gift_landing", with("randgift"), giftLanding},
    {"minor_random_gift_used_up", with("randgift"), giftsUsedUp},
    {"minor_prevent_loss", with("prevent_loss"), popup(PopupLayerEnum_ActPreventLoss),
     [](Game& game) { game.tap("btnClaim", 3); }},
    {"minor_nine_post", with("nine"), popup(PopupLayerEnum_ActNinePost)},
    {"minor_endless_greeting", with("endless"), popup(PopupLayerEnum_ActUnlimiteGreet)},
    {"minor_endless_stars", with("endless"), popup(PopupLayerEnum_ActUnlimiteStar)},
    {"minor_promotion", {}, popup(PopupLayerEnum_ActPromotion)},
    {"minor_offline_step", with("offline_step"), popup(PopupLayerEnum_ActOfflineStep)},
    {"savings_tasks", with("dailytasks"), popup(PopupLayerEnum_ActDailyTasks)},
    {"savings_tasks_busy", with("dailytasks"), busyDay},
    {"savings_balloon_start", with("balloon"), balloon(0, 0, 0)},
    {"savings_balloon_risen", with("balloon"), balloon(2, 3, 1)},
    {"savings_balloon_top", with("balloon"), balloon(5, 5, 0)},
    {"savings_pig_saving", with("piggybank"), pig(600)},
    {"savings_pig_full", with("piggybank"), pig(2400)},
};

} // namespace
} // namespace gallery
