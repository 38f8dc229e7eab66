#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "map/friends/FriendsRankView.h"
#include "map/scene/CSceneStage.h"
#include "social/FacebookData.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

// Without the popups that greet a player on the map.
void showMap(Game& game, StageTypeEnum type = StageType_Normal) {
    shownMap.stageType = type;
    game.toMap();
    game.closePopups();
    game.run(1.5); // the gold's number is back from its flash
}

void showChapter(Game& game) {
    showMap(game);
}

void showFriends(Game& game) {
    for (const int level : {17, 22, 22, 22})
        Game::save().setFriendsLevelData(level,
                                         {.headPicture = ui::filled("head_icon_%d.png", level % 7 + 2)});
    showMap(game);
}

void showRival(Game& game) {
    UserDataActivityChase::getInstance()->recordShowStartLayer();
    showMap(game);
}

void showRivalLeaving(Game& game) {
    showRival(game);
    CSceneStage::getInstance()->moveChaseGirl(47, 50);
    game.run(2);
}

void showEndless(Game& game) {
    int losses = 0;
    Game::save().completeStage(5700, 9000, 3, losses);
    game.fetchEvents();
    showMap(game, StageType_Unlimit);
}

void showDaily(Game& game) {
    Game::save().completeDailyStage(1, 3);
    Game::save().completeDailyStage(2, 1);
    showMap(game, StageType_Daily);
    game.closePopups(); // the day's check-in greets here too
    game.run(1);
}

auto showGardenAfter(int levels) {
    return [levels](Game& game) {
        for (int level = 1; level <= levels; ++level)
            UserDataActivityNine::getInstance()->completeLevel(level, level % 3 + 1, 5000);
        DataActivityNine.shownStories = {0, 3, 7, 14};
        showMap(game, StageType_ActivityNine);
    };
}

void showStrip(Game& game) {
    Game::save().updateFriendsRankData(9, {{"a", "", 8200, "Annabelle Marie Lou", "head_icon_2.png"},
                                           {"", "", 9100},
                                           {"b", "", 12400, "Bob", "head_icon_3.png", true},
                                           {"c", "", -1, "น้ำผึ้งหวานอร่อย", "head_icon_5.png"}});
    auto* strip = FriendsRankView::create({1040, 330});
    strip->setPosition(20, 800);
    strip->updateData(9);
    game.add(strip);
}

const Rows kRows{
    {"map_first_level", {}, showChapter},
    {"map_friends", {.level = 20}, showFriends},
    {"map_chapter_start", {.level = 145}, showChapter},
    {"map_long_chapter", {.level = 1250}, showChapter},
    {"map_last_level", {.level = 5700}, showChapter},
    {"map_endless", {.level = 5700, .events = {"endless"}}, showEndless},
    {"map_rival", {.level = 44, .events = {"chase"}}, showRival},
    {"map_rival_leaves", {.level = 44, .events = {"chase"}}, showRivalLeaving},
    {"map_daily", {.level = 30, .events = {"daily_challenge"}}, showDaily},
    {"map_garden", {.level = 60, .events = {"nine"}}, showGardenAfter(8)},
    {"map_garden_gate", {.level = 60, .events = {"nine"}}, showGardenAfter(19)},
    {"map_select", {.level = 150}, [](Game& game) { game.open(PopupLayerEnum_MapSelect); }},
    {"map_strip", {.level = 5}, showStrip, noWayOut},
};

} // namespace
} // namespace gallery
