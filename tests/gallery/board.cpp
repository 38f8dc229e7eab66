/*
 * Adds the rows that picture the board: whole stages at rest, moments in the middle of an action,
 * and a sheet of all mission targets. Each row enters a stage and waits for the player's turn
 * before it does anything else, since the scene, the director and the item pool are taken from the
 * running level. How long the game then runs decides which frame the picture catches.
 */
#include "board/config/MissionTypes.h"
#include "board/items/Items.h"
#include "board/model/MatchDataPool.h"
#include "board/model/PiecesElements.h"
#include "boardview/BoardShow.h"
#include "boardview/PiecesSprite.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

namespace level = rig::level;

Row boardOf(const std::string& file) {
    // Dropping three characters removes the number and its underscore, so 05_heart gives
    // board_heart. The file name must have at least those three.
    return {"board_" + file.substr(3), {.level = 30}, [file](Game& game) {
                level::enterStage(game, file);
                level::awaitTurn(game);
                game.run(1);
            }};
}

// The action is a plain function pointer, so a lambda passed here cannot capture anything. The
// seconds pick the frame after it: 0 shows the selection at once, 0.47 the hammer in its swing.
Row momentOf(const std::string& name, double seconds, void (*act)(Game&, CSceneGame&)) {
    return {"board_" + name, {.level = 30}, [=](Game& game) {
                level::enterStage(game, "04_thin_ice");
                level::awaitTurn(game);
                act(game, boardview::scene());
                game.run(seconds);
            }};
}

// Triggers the effects directly instead of making a match, so they start together wherever the
// pieces happen to lie.
void explode(Game&, CSceneGame& scene) {
    scene.addEffectDelayTime({.effectKind = ShowEffectDelay::Row, .position = level::pointOf({4, 6})});
    scene.addEffectDelayTime({.effectKind = ShowEffectDelay::Bomb, .position = level::pointOf({2, 2})});
    scene.showTileLight(7, 1);
    MsgEncourageMatchCombo praise;
    praise.combo = 7;
    MsgDispatch::getInstance()->postMsg(praise);
}

// What a mission counts, as it lies on the board.
engine::Node* missionPiece(const MissionKind& kind, int level) {
    if (const PiecesType pieces = piecesOfElement(kind.element); pieces != PiecesColourless)
        return PiecesSprite::create(pieces, EffectNone, level);
    // For these effects the level only changes the colour, PiecesRed + 1 or + 2; the colour effect
    // has no colour of its own and takes PiecesClear.
    for (const PiecesEffectType effect : {EffectVertical, EffectBomb, EffectColor})
        if (missionTypeOfEffect(effect) == kind.mission)
            return PiecesSprite::create(effect == EffectColor ? PiecesClear : PiecesRed + level, effect, 1);
    // What is neither a piece nor an effect is an item. One is borrowed from the pool just to draw
    // it, and goes back once its sprite is made.
    auto* pool = GameDirector::getInstance()->getMatchDataPool();
    auto* item =
        static_cast<ItemBase*>(pool->createElementAtColumnRow(0, 0, kind.element, level, level, 0, 0, 0));
    engine::Node* node = CSceneGame::createItemSprite(item);
    pool->deleteItem(item);
    return node;
}

// Every target's picture in the size of the HUD, and beside it what counts, at its first two levels.
void showTargets(Game& game) {
    level::enterStage(game, "04_thin_ice");
    level::awaitTurn(game);
    const auto page = ui::Ui{Game::scene()}.add(ui::make<engine::ColorLayer>(Color4B(59, 58, 134, 255)), 999);
    int index = 0;
    for (const MissionKind& kind : allMissionKinds()) {
        const std::string icon = SorbelMatchCommon::getMissionIconFileName(kind.mission, 0);
        // The index does not advance here, so a mission without an icon leaves no gap.
        if (icon.empty()) continue;
        // Three columns, filled row by row: index 4 is column 1 of row 1, at x 425 and y 1630.
        const engine::Vec2 place{70.f + 355 * float(index % 3), 1800.f - 170 * float(index / 3)};
        page.picture(icon).at(place);
        for (const int level : {1, 2}) {
            const auto piece = page.add(missionPiece(kind, level));
            piece.at(place + engine::Vec2{112.f * float(level), 0});
            // Tall pieces shrink to a height of 110: one of 220 is scaled to 0.5 at most. The
            // lower bound of 1 avoids a division by zero.
            piece.scale(std::min(PiecesSprite::kScale, 110 / std::max(piece->contentSize().height, 1.f)));
        }
        ++index;
    }
    game.run(0.1);
}

const Rows kRows{
    {"board_targets", {.level = 30}, showTargets},
    momentOf("at_selection", 0, [](Game& game, CSceneGame&) { level::tapCell(game, {4, 4}); }),
    momentOf("at_match", 0.6, [](Game& game, CSceneGame&) { level::makeGoodSwap(game); }),
    momentOf("at_explosions", 0.2, explode),
    momentOf("at_hammer", 0.47, [](Game&, CSceneGame& scene) { scene.useHammerItem(4, 4); }),
    momentOf("at_cross", 0.55, [](Game&, CSceneGame& scene) { scene.useCrossMatchItem(4, 4); }),
    boardOf("05_heart"),
    boardOf("06_first_snow"),
    boardOf("09_vines"),
    boardOf("10_way_out"),
    boardOf("11_fences"),
    boardOf("12_chocolate_shop"),
    boardOf("13_sweet_shop"),
    boardOf("16_jam_roll"),
    boardOf("18_flies"),
    boardOf("19_frozen_pond"),
    boardOf("20_layer_cake"),
    boardOf("21_egg_hunt"),
    boardOf("22_marshmallows"),
    boardOf("23_sleeping_bears"),
    boardOf("24_magic_boxes"),
    boardOf("25_rockets"),
    boardOf("26_honey_bears"),
    boardOf("27_popping"),
    boardOf("32_magic_stones"),
    boardOf("33_black_sorbels"),
    boardOf("34_portals"),
    boardOf("36_mushroom_wood"),
    boardOf("37_grand_feast"),
};

} // namespace
} // namespace gallery
