#include "boardview/BoardShow.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

namespace level = rig::level;

Row boardOf(const std::string& file) {
    return {"board_" + file.substr(3), {.level = 30}, [file](Game& game) {
                level::enterStage(game, file);
                level::awaitTurn(game);
                game.run(1);
            }};
}

Row momentOf(const std::string& name, double seconds, void (*act)(Game&, CSceneGame&)) {
    return {"board_" + name, {.level = 30}, [=](Game& game) {
                level::enterStage(game, "04_thin_ice");
                level::awaitTurn(game);
                act(game, boardview::scene());
                game.run(seconds);
            }};
}

void explode(Game&, CSceneGame& scene) {
    scene.addEffectDelayTime({.effectKind = ShowEffectDelay::Row, .position = level::pointOf({4, 6})});
    scene.addEffectDelayTime({.effectKind = ShowEffectDelay::Bomb, .position = level::pointOf({2, 2})});
    scene.showTileLight(7, 1);
    MsgEncourageMatchCombo praise;
    praise.combo = 7;
    MsgDispatch::getInstance()->postMsg(praise);
}

const Rows kRows{
    momentOf("at_selection", 0,
             [](Game& game, CSceneGame&) {
                 level::tapCell(game, {4, 4});
             }),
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
