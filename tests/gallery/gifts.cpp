/*
 * Adds the rows of the free gifts: daily check-in, missions, the wheel, links, codes and videos.
 * Each function first puts the save or the event data into the wanted state and then opens the
 * popup, so the popup starts from that state. The time after the last tap decides which frame is
 * pictured.
 */
#include "ads/screens/PopupLayerActFinishTips.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "gamedata/AppRecords.h"
#include "storage/PlayerInfo.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

auto popup(PopupLayerEnum type) {
    return [type](Game& game) { game.open(type); };
}

auto checkInOn(int day, bool claimed) {
    return [=](Game& game) {
        // Day 4 needs three check-ins, each followed by a skip of one day; for day 1 the loop does
        // nothing.
        for (int before = 1; before < day; ++before) {
            game.save().playerCheckIn();
            game.skip(dk::one_day_second);
        }
        game.open(PopupLayerEnum_CheckIn, 3.5);
        if (claimed) game.tap("doubleButton", 6);
    };
}

void missions(Game& game) {
    // Progress is written straight into the first part of the first two missions, so both must
    // exist in the list.
    game.save().getMissionList()[0].parts[0].second = 1000;
    game.save().getMissionList()[1].parts[0].second = 2;
    game.open(PopupLayerEnum_Mission);
}

void wheelRuns(Game& game) {
    game.open(PopupLayerEnum_TurnTable);
    game.tap("stopButton", 6);
}

void wheelPrize(Game& game) {
    game.open(PopupLayerEnum_TurnTable);
    game.tap("stopButton");
    game.runUntil([] { return Game::shows("claimButton"); });
    game.run(1);
}

// Serves both wheel rows: where the wheel still turns it waits for the button, and where the prize
// already shows it goes straight on.
void takePrize(Game& game) {
    game.runUntil([] { return Game::shows("claimButton"); });
    game.tap("claimButton");
    game.back();
}

void wheelUsed(Game& game) {
    DataSpin.state = 0;
    game.open(PopupLayerEnum_TurnTable);
}

auto link(int status, const char* award = "") {
    return [=](Game& game) {
        DataDeepLink.status = status;
        DataDeepLink.award = award;
        game.open(PopupLayerEnum_DeepLinkAward);
    };
}

void typedCode(Game& game) {
    game.open(PopupLayerEnum_Exchange);
    game.tap("editBoxInput");
    game.kit().type("WELCOME");
    game.tap("contentSprite");
}

void afterEnergyVideo(Game& game) {
    game.open(PopupLayerEnum_VideoGetAward);
    game.tap("btn_Video_Energy", 6);
    game.tap("claimBtn", 2);
    // The videos run out only now, because the taps above need one to play. The 2 seconds let the
    // popup follow.
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    game.run(2);
}

const Rows kRows{
    {"gifts_check_in_stage", {}, checkInOn(1, false)},
    {"gifts_check_in_doubled", {}, checkInOn(4, true)},
    {"gifts_check_in_last_day", {}, checkInOn(7, true)},
    {"gifts_missions", {.level = 30}, missions},
    {"gifts_wheel", {.level = 30}, popup(PopupLayerEnum_TurnTable)},
    {"gifts_wheel_running", {.level = 30}, wheelRuns, takePrize},
    {"gifts_wheel_prize", {.level = 30}, wheelPrize, takePrize},
    {"gifts_wheel_used", {.level = 30}, wheelUsed},
    {"gifts_link", {}, link(1, "Gold=50+Goods_1=1+EnergyTime=2")},
    {"gifts_link_failed", {}, link(-1)},
    {"gifts_code", {}, typedCode},
    {"gifts_videos", {.level = 30}, popup(PopupLayerEnum_VideoGetAward)},
    {"gifts_videos_paused", {.level = 30}, afterEnergyVideo},
    {"gifts_videos_closed", {}, [](Game& game) { game.add(engine::make<PopupLayerActFinishTips>()); }},
};

} // namespace
} // namespace gallery
