#include "core/PopupLayerEnum.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/end/EventFailWarnings.h"
#include "level/screens/end/GameLoseLayer.h"
#include "level/screens/end/GameWinLayer.h"
#include "level/screens/end/LayerWinCelebrate.h"
#include "level/screens/end/PiggyBankLayer.h"
#include "level/screens/end/UnlockPropGetAwardLayer.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/PlatformInterface.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

constexpr int kLevel = 30;

// A level that is over, with nothing but its backdrop left; then `show`, and some seconds.
auto atTheEnd(std::function<void(Game&)> show, double seconds = 1.5, const char* file = "04_thin_ice") {
    return [=](Game& game) {
        rig::level::enterFile(game, file, kLevel);
        rig::level::awaitTurn(game);
        CSceneGame::getInstance()->setGameSceneState(GameSceneState_GameOver);
        CSceneGame::getInstance()->hideGameDisplay();
        show(game);
        game.run(seconds);
    };
}

void put(Node* screen) {
    CSceneGame::getInstance()->add(screen, CSceneGame::kPopupZ);
}

auto won(int stars, int channel, StageTypeEnum type = StageType_Normal) {
    return atTheEnd(
        [=](Game&) {
            G_IapChannel = channel;
            playedLevel.stageType = type;
            put(GameWinLayer::create(kLevel, stars, 48260, 0));
        },
        2.5);
}

auto lost(int channel, StageTypeEnum type = StageType_Normal) {
    return atTheEnd([=](Game& game) {
        G_IapChannel = channel;
        playedLevel.stageType = type;
        if (type != StageType_Daily) game.save().consumeEnergy();
        put(GameLoseLayer::create(kLevel, 1200, false));
    });
}

auto offer(PopupLayerEnum popup, int number, double seconds = 1.5, const char* file = "04_thin_ice") {
    return atTheEnd(
        [=](Game& game) {
            Times_RebornNoAd = number;
            UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins the pass, when one runs
            game.open(popup, 0);
        },
        seconds, file);
}

auto piggyBank(int stars) {
    return atTheEnd(
        [=](Game&) {
            DataGameOver.stars = stars;
            DataActivityPiggyBank.ad_index = 2;
            UserDataActivityPiggyBank::getInstance()->exchangeGold(StageType_Normal, kLevel, 0, stars);
            PiggyBankLayer::checkShowWinLayer();
        },
        3);
}

auto chase(int stood, int stands) {
    return atTheEnd(
        [=](Game&) {
            DataChase.in_race_level = true;
            DataChase.cur_stage = 4;
            DataChase.shown_level = stood;
            DataChase.dest_level = stands;
            LayerChaseFail::checkShowFaildLayer();
        },
        2);
}

auto pass(int level) {
    return atTheEnd([=](Game&) {
        DataSorbelPass.level = level;
        put(engine::make<LayerSorbelPassFail>());
    });
}

void celebrate(Game&) {
    playedLevel.stageType = StageType_Unlimit;
    put(engine::make<LayerWinCelebrate>());
}

void unlockBooster(Game&) {
    UnlockPropGetAward = "Goods_5=3";
    put(UnlockPropGetAwardLayer::create());
}

void balloon(Game&) {
    DataActivityLuckyBalloon.limit_level = kLevel;
    DataActivityLuckyBalloon.grade = 3;
    put(engine::make<LayerLuckyBalloonFail>());
}

void cooking(Game&) {
    DataCooking.level_counts = {12, 30, 7};
    put(engine::make<LayerCookingFail>());
}

rig::Setup with(std::vector<std::string> events = {}) {
    return {.level = kLevel, .events = std::move(events)};
}

const Rows kRows{
    {"end_celebration", with(), atTheEnd(celebrate)},
    {"end_unlocked_booster", with(), atTheEnd(unlockBooster, 1.5)},
    {"end_won_connect", with(), won(3, 1)},
    {"end_won_alone", with(), won(2, 0)},
    {"end_won_daily", with(), won(1, 1, StageType_Daily)},
    {"end_lost_connect", with(), lost(1)},
    {"end_lost_endless", with(), lost(1, StageType_Unlimit)},
    {"end_continue_gold", with(), offer(PopupLayerEnum_SelectContinue, 1)},
    {"end_continue_gift_bag", with({"reborn", "pass"}), offer(PopupLayerEnum_SelectContinue, 4)},
    {"end_continue_pass", with({"reborn", "pass"}), offer(PopupLayerEnum_SelectContinue, 2, 6.5)},
    {"end_continue_timed", with(), offer(PopupLayerEnum_SelectContinue, 3, 1.5, "18_race")},
    {"end_continue_timed_gift_bag", with({"reborn", "pass"}),
     offer(PopupLayerEnum_SelectContinue, 4, 1.5, "18_race")},
    {"end_continue_timed_pass", with({"reborn", "pass"}),
     offer(PopupLayerEnum_SelectContinue, 2, 6.5, "18_race")},
    {"end_continue_timed_video", with(), offer(PopupLayerEnum_SelectContinueAd, 1, 2, "18_race")},
    {"end_continue_video", with(), offer(PopupLayerEnum_SelectContinueAd, 1, 2)},
    {"end_piggy_bank", with({"piggybank"}), piggyBank(3)},
    {"end_piggy_bank_video", with({"piggybank"}), piggyBank(2)},
    {"end_warning_balloon", with({"balloon"}), atTheEnd(balloon)},
    {"end_warning_cooking", with({"cooking"}), atTheEnd(cooking)},
    {"end_warning_pass_level", with({"pass"}), pass(4)},
    {"end_warning_pass_gold", with({"pass"}), pass(15)},
    {"end_warning_chase_run", with({"chase"}), chase(kLevel + 2, kLevel + 3)},
    {"end_warning_chase_award", with({"chase"}), chase(kLevel + 1, kLevel + 2)},
    {"end_warning_chase_gone", with({"chase"}), chase(kLevel + 2, 99999)},
};

} // namespace
} // namespace gallery
