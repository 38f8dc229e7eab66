#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

rig::Setup with(const char* event) {
    return {.level = 60, .events = {event}};
}

// At this level, with some of everything in stock; then maybe a tap, and some seconds.
auto kitchen(int level, const char* button = nullptr, double seconds = 0) {
    return [=](Game& game) {
        DataCooking.cur_level = level;
        DataCooking.score = level == 3 ? 20 : 0;
        DataCooking.fitListsToLevel();
        if (level == 3) DataCooking.order_finish[0] = 1;
        DataCooking.chess_collected = {120, 8, 64};
        game.open(PopupLayerEnum_ActCookingMain, 2);
        if (button) game.tap(button, seconds);
    };
}

auto guideAfter(int taps, double seconds = 1) {
    return [=](Game& game) {
        game.open(PopupLayerEnum_ActCookingMain, 2);
        for (int i = 1; i <= taps; ++i)
            game.tap("PopupLayerActGuide/bgpanel", i == taps ? seconds : 1);
    };
}

void leaveKitchen(Game& game) {
    for (int i = 0; i < 2; ++i) {
        game.run(6);
        game.back();
    }
    game.run(6);
    game.back();
    game.tap("closeBtn");
}

auto chase(int round, int lead, const char* button = nullptr) {
    return [=](Game& game) {
        UserDataActivityChase::getInstance()->recordShowStartLayer();
        DataChase.cur_stage = round;
        DataChase.dest_level = 60 + lead;
        game.open(PopupLayerEnum_ActChaseMain);
        if (button) game.tap(button, 2);
    };
}

void backTwice(Game& game) {
    game.back();
    game.back();
}

auto treasure(int current) {
    return [=](Game& game) {
        DataEndlessTreasure.cur_index = current;
        game.open(PopupLayerEnum_ActEndlessTreasure);
    };
}

auto treat(int stage, int festival) {
    return [=](Game& game) {
        DataSorbelTreat.stage = stage;
        DataSorbelTreat.festival = festival;
        game.open(PopupLayerEnum_ActSorbelTreat);
    };
}

void treatWarning(Game& game) {
    DataSorbelTreat.stage = 3;
    rig::level::enterFile(game, "04_thin_ice", 60);
    rig::level::awaitTurn(game);
    game.open(PopupLayerEnum_ActSTConfirmQuit);
}

const Rows kRows{
    {"cooking_post", with("cooking"), [](Game& game) { game.open(PopupLayerEnum_ActCookingPost); }},
    {"cooking_orders", with("cooking"), kitchen(3), leaveKitchen},
    {"cooking_lacking", with("cooking"), kitchen(3, "order2/card", 1), leaveKitchen},
    {"cooking_dropping", with("cooking"), kitchen(3, "makeBtn", 0.5), leaveKitchen},
    {"cooking_making", with("cooking"), kitchen(3, "makeBtn", 2), leaveKitchen},
    {"cooking_coins", with("cooking"), kitchen(3, "makeBtn", 4), leaveKitchen},
    {"cooking_complete", with("cooking"), kitchen(6), leaveKitchen},
    {"cooking_help", with("cooking"), kitchen(3, "helpBtn", 2), leaveKitchen},
    {"cooking_guide_orders", with("cooking"), guideAfter(0), leaveKitchen},
    {"cooking_guide_stock", with("cooking"), guideAfter(1), leaveKitchen},
    {"cooking_guide_button", with("cooking"), guideAfter(2), leaveKitchen},
    {"cooking_guide_card", with("cooking"), guideAfter(3, 7), leaveKitchen},
    {"chase_first_round", with("chase"), chase(1, 1)},
    {"chase_second_round", with("chase"), chase(2, 4)},
    {"chase_last_round", with("chase"), chase(5, 8)},
    {"chase_all_caught", with("chase"), chase(6, 0)},
    {"chase_help", with("chase"), chase(4, 3, "helpBtn"), backTwice},
    {"treasure_first", with("treasure"), treasure(0)},
    {"treasure_boxes", with("treasure"), treasure(4)},
    {"treasure_end", with("treasure"), treasure(9)},
    {"treat_stages", with("treat"), treat(2, 0)},
    {"treat_thanksgiving", with("treat"), treat(0, 3)},
    {"treat_warning", with("treat"), treatWarning, noWayOut},
};

} // namespace
} // namespace gallery
