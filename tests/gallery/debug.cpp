/*
 * Adds the rows of the debug tools. The switches that reveal a tool are set before the scene or
 * popup that shows it is opened, and each function then taps its way to the state to be pictured.
 */
#include "core/PopupLayerEnum.h"
#include "gamedata/DebugSwitches.h"
#include "popups/debug/SetMapLayer.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"
#include "ui/nodes/UIEdit.h"

namespace gallery {
namespace {

// Without a page the panel's first view is pictured; otherwise the entry with that text is tapped.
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

void mapScenery(Game& game) {
    mapTool(game);
    game.run(3);
    // The cast is unchecked, so the layer must exist by now; mapTool() and the 3 seconds bring it
    // up.
    static_cast<SetMapLayer*>(Game::find("SetMapLayer"))->initUiEdit();
    game.tap("btnCorner");
}

void levelTools(Game& game) {
    Switch_Game_Test = 1;
    engine::Settings::setBool(Debug::ColorsStatistics.key, true);
    rig::level::enterFile(game, "04_thin_ice");
    for (int turn = 0; turn < 3; ++turn)
        rig::level::playTurn(game);
}

void layoutEditor(Game& game) {
    // Editing is enabled first, so that the popup opens with it on.
    CUIEdit::enableUIEdit(true);
    game.open(PopupLayerEnum_ExitGame);
    game.tapText("Open");
    game.tap("cancelBtn");
}

void inSettings(Game& game) {
    Switch_Game_Test = 1;
    game.open(PopupLayerEnum_SettingStage);
}

const Rows kRows{
    {"debug_panel", {}, panel()},
    {"debug_goods", {}, panel("修改道具")},
    {"debug_events", {}, panel("活动开关")},
    {"debug_map_tool", {}, mapTool},
    {"debug_map_scenery", {}, mapScenery},
    {"debug_level_tools", {.level = 30}, levelTools},
    {"debug_layout_editor", {}, layoutEditor, noWayOut},
    {"debug_in_settings", {}, inSettings},
};

} // namespace
} // namespace gallery
