#include "gamedata/Switches.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

auto panel(const char* page = nullptr) {
    return [page](Game& game) {
        Switch_Game_Test = 1;
        game.toHome();
        game.run(1);
        game.back(); // the invitation to log in
        game.tap("btnDebug");
        if (page) game.tapText(page);
    };
}

void mapTool(Game& game) {
    Switch_Game_Test = Switch_SetNewMap = true;
    game.toMap();
}

const Rows kRows{
    {"debug_panel", {}, panel()},
    {"debug_goods", {}, panel("修改道具")},
    {"debug_events", {}, panel("活动开关")},
    {"debug_map_tool", {}, mapTool},
};

} // namespace
} // namespace gallery
