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

const Rows kRows{
    boardOf("05_heart"),         boardOf("06_first_snow"),  boardOf("09_vines"),
    boardOf("10_way_out"),       boardOf("12_fences"),      boardOf("14_chocolate_shop"),
    boardOf("15_sweet_shop"),    boardOf("19_jam_roll"),    boardOf("20_flies"),
    boardOf("22_frozen_pond"),   boardOf("23_layer_cake"),  boardOf("24_egg_hunt"),
    boardOf("25_marshmallows"),  boardOf("29_magic_boxes"), boardOf("30_rockets"),
    boardOf("34_honey_bears"),   boardOf("35_popping"),     boardOf("42_magic_stones"),
    boardOf("43_black_sorbels"), boardOf("45_portals"),     boardOf("47_mushroom_wood"),
    boardOf("50_grand_feast"),
};

} // namespace
} // namespace gallery
