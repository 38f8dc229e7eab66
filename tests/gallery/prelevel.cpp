#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "gamedata/DataGame.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "social/SorbelFacebookManager.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

void openLevel(Game& game, int level, StageTypeEnum type = StageType_Normal) {
    game.add(PopupLayerStageInfo::create(level, type));
}

auto level(int number, StageTypeEnum type = StageType_Normal) {
    return [=](Game& game) { openLevel(game, number, type); };
}

void withBoosters(Game& game) {
    game.give("Goods_1=12");
    openLevel(game, 27);
    game.tap("ItemStartBtn1");
}

void hardWithEvents(Game& game) {
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    CDataGame::getInstance()->getStageConfig(60, StageType_Normal)->difficult = 1;
    DataActivityLuckyBalloon.grade = 2;
    openLevel(game, 60);
}

void withFriends(Game& game) {
    SorbelFacebookManager::getInstance()->requestLogin();
    game.run(2);
    game.tap("SocialLoginLayer/confirmBtn");
    game.settle();
    openLevel(game, 8);
}

void freeBooster(Game& game) {
    game.give("Unlimit_Goods_3=0.5");
    openLevel(game, 30);
}

void tapAndLeave(Game& game) {
    game.kit().tap(VisibleRect::center());
    game.back();
}

void clearAll(Game& game) {
    CDataGame::getInstance()->getStageConfig(2, StageType_Normal)->missions = {{11, 999}};
    openLevel(game, 2);
}

void endless(Game& game) {
    openLevel(game, DataUnlimitModel.stageLevel, StageType_Unlimit);
}

void giftOffer(Game& game) {
    game.open(PopupLayerEnum_AdsGift, 1.5);
}

void giftDrawn(Game& game) {
    giftOffer(game);
    game.tap("watchBtn", 6);
}

const Rows kRows{
    {"prelevel_map_level", {.level = 30}, withBoosters},
    {"prelevel_friends", {.level = 30}, withFriends},
    {"prelevel_hard_with_events", {.level = 60, .events = {"balloon", "pass"}}, hardWithEvents},
    {"prelevel_free_booster", {.level = 30}, freeBooster, tapAndLeave},
    {"prelevel_locked_clear_all", {.level = 2, .device{.store = "TaVik"}}, clearAll},
    {"prelevel_timed", {.level = 30}, level(17)},
    {"prelevel_daily", {.level = 60, .events = {"daily_challenge"}}, level(1, StageType_Daily)},
    {"prelevel_endless", {.level = 30, .events = {"endless"}}, endless},
    {"prelevel_gift_offer", {.level = 30}, giftOffer, noWayOut},
    {"prelevel_gift_drawn", {.level = 30}, giftDrawn, noWayOut},
    {"prelevel_daily_introduction", {}, [](Game& game) { game.open(PopupLayerEnum_DescribeDailyStage); }},
};

} // namespace
} // namespace gallery
