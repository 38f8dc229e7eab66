/*
 * Adds the rows of the display around the board and of the guides that lie over it. Nearly all
 * enter a level and wait for the player's turn, then change the level through its layer and
 * director or play some swaps. Goods are given before the level is entered. The last run of each
 * function is short where an animation has to be caught halfway.
 */
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "level/screens/scene/UIGameLayer.h"
#include "popups/guide/NewGuideLayer.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

namespace level = rig::level;

void enter(Game& game, const char* file) {
    level::enterFile(game, file);
    level::awaitTurn(game);
    game.run(0.5);
}

// Does not wait for the turn as enter() does, since the banner would be gone by then.
void banner(Game& game) {
    level::enterFile(game, "05_heart");
    game.run(1.2);
}

void playing(Game& game) {
    game.give("Goods_5=3+Goods_4=12");
    enter(game, "50_grand_feast");
    for (int turn = 0; turn < 4; ++turn)
        level::playTurn(game);
    uiGameLayer->addLevelinProps("Goods_7=2");
    game.run(3);
}

// The counters of two events, the gift box at its place, and the last moves.
void withExtras(Game& game) {
    enter(game, "04_thin_ice");
    // Brings the remaining moves to exactly 6 from either side: with 20 left it adds -14.
    GameDirector::getInstance()->increaseStep(6 - GameDirector::getInstance()->getRemainStep());
    game.run(0.1);
    level::playTurn(game);
    uiGameLayer->increaseActCollectLine(3);
    uiGameLayer->increaseActCollectPiece(12);
    // The gift box may refuse to come, so it is tried up to 100 times, with the move step set to
    // 20 after each refusal. The limit keeps a picture from hanging.
    for (int draw = 0; draw < 100 && !uiGameLayer->tryMakeLevelinProps(VisibleRect::center()); ++draw)
        GameDirector::getInstance()->getMatchDataPool()->setMoveStep(20);
    game.run(2);
    // Started last, so that 0.4 seconds later the added moves are still in flight.
    uiGameLayer->playIncreaseStepAnimate(5);
    game.run(0.4);
}

void picking(Game& game) {
    game.give("Goods_5=3");
    enter(game, "05_heart");
    game.tap("btnItemHammer", 0.2);
}

void paused(Game& game) {
    game.save().consumeEnergy(); // so that quitting shows its price
    enter(game, "05_heart");
    game.tap("pause_btn");
    game.tap("BtnSound");
}

void bonus(Game& game) {
    game.toLevel(1);
    // Swaps until the skip button of the bonus appears. The second condition ends the loop when
    // the level finishes without one.
    while (!Game::shows("skip_btn") && !level::isOver()) {
        level::makeGoodSwap(game);
        game.run(0.5);
    }
}

// The guide of a level, after some touches on a node or, without one, some good swaps.
Row guide(const char* name, int number, int touches = 0, const char* node = nullptr) {
    return {std::string("guide_") + name, {.level = number}, [=](Game& game) {
                game.toLevel(number);
                level::awaitTurn(game);
                game.run(1);
                for (int touch = 0; touch < touches; ++touch) {
                    // Both arms must have the same type, so the result of the swap is cast to
                    // void.
                    node ? game.tap(node, 0) : void(level::makeGoodSwap(game));
                    level::awaitTurn(game);
                    game.run(2);
                }
            }};
}

void demonstration(Game& game) {
    enter(game, "05_heart");
    NewGuideLayer* lesson = NewGuideLayer::create(6);
    uiGameLayer->add(lesson, 999, "newGuideLayer");
    lesson->showGuideUseItemInGame(uiGameLayer->getFixedPropWorldPos(5));
    game.run(1);
}

void swapDemonstration(Game& game) {
    game.give("Goods_4=1");
    enter(game, "04_thin_ice");
    // The guide type is set before the tap, which is what starts the demonstration.
    Play_GuideType = kForceSwap.guideType;
    game.tap(kForceSwap.buttonName);
}

void matchDemonstration(Game& game) {
    enter(game, "04_thin_ice");
    // Three neighbouring cells in one line, set before the guide that points at them is created.
    NeophytyGuidePosList = {{3, 3}, {4, 3}, {5, 3}};
    Play_GuideType = 0;
    ui::Ui{uiGameLayer}.add(NewGuideLayer::create(0), 999)->showGuideThreeMatch(true);
    game.run(1);
}

void timed(Game& game) {
    enter(game, "18_race");
    uiGameLayer->playIncreaseStepAnimate(5);
    game.run(0.5);
}

// The same level gives several rows by its number of touches: level 1 shows its first swap after
// 0, the targets after 1 and the moves after 2.
const Rows kRows{
    {"hud_target_banner", {.level = 30}, banner},
    {"hud_playing", {.level = 30}, playing},
    {"hud_extras", {.level = 30, .events = {"pieces", "collected_lines"}}, withExtras},
    {"hud_timed", {.level = 30}, timed},
    {"hud_picking", {.level = 30}, picking},
    {"hud_pause", {.level = 30}, paused, [](Game& game) { game.tap("retry_btn"); }},
    {"hud_bonus", {.level = 30, .events = {"pieces", "collected_lines"}}, bonus},
    guide("first_swap", 1),
    guide("targets", 1, 1),
    guide("moves", 1, 2),
    guide("bomb", 3, 1),
    guide("obstacle", 6),
    guide("hammer", 7),
    guide("hammer_target", 7, 1, "btnItemHammer"),
    {"guide_before_level",
     {.level = 9},
     [](Game& game) { game.add(PopupLayerStageInfo::create(9, StageType_Normal), 2); }},
    {"guide_demonstration", {.level = 30}, demonstration},
    {"guide_demonstration_swap", {.level = 30}, swapDemonstration},
    {"guide_demonstration_match", {.level = 30}, matchDemonstration},
};

} // namespace
} // namespace gallery
