#include "boardview/BoardShow.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

namespace level = rig::level;

Row boardOf(const std::string& file) {
    return {"board_" + file.substr(3), {.level = 30}, [file](Game& game) {
                level::enterFile(game, file);
                level::awaitTurn(game);
                game.run(1);
            }};
}

Row momentOf(const std::string& name, double seconds, void (*act)(Game&, CSceneGame&)) {
    return {"board_" + name, {.level = 30}, [=](Game& game) {
                level::enterFile(game, "04_thin_ice");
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
    boardOf("12_fences"),
    boardOf("14_chocolate_shop"),
    boardOf("15_sweet_shop"),
    boardOf("19_jam_roll"),
    boardOf("20_flies"),
    boardOf("22_frozen_pond"),
    boardOf("23_layer_cake"),
    boardOf("24_egg_hunt"),
    boardOf("25_marshmallows"),
    boardOf("29_magic_boxes"),
    boardOf("30_rockets"),
    boardOf("34_honey_bears"),
    boardOf("35_popping"),
    boardOf("42_magic_stones"),
    boardOf("43_black_sorbels"),
    boardOf("45_portals"),
    boardOf("47_mushroom_wood"),
    boardOf("50_grand_feast"),
};

} // namespace
} // namespace gallery
