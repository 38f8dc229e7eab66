#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "tests/rig/screens/game.h"

// The table of all screens, each in the states that matter. The program `gallery` saves a picture of each
// row; a test opens and closes each. Every file of this folder adds the rows of one subject:
//
//     const gallery::Rows kRows{
//         {"quit", {}, [](Game& game) { game.open(PopupLayerEnum_ExitGame); }},
//         {"jigsaw_main", {.level = 30, .events = {"jigsaw"}}, openJigsaw, [](Game& game) {
//         game.tap("close"); }},
//     };
namespace gallery {

using rig::Game;

struct Row {
    std::string name; // letters, digits and "_"; begins with its subject
    rig::Setup setup;
    std::function<void(Game&)> show; // begins on the empty scene; the picture is taken when it returns
    // The player's way out. None: the back key on the empty scene, and any other scene is simply left.
    std::function<void(Game&)> close = {};
};

// For `close`: this screen has no way out, so the test takes its scene away.
inline void noWayOut(Game& game) {
    game.toEmptyScene();
}

inline std::vector<Row>& rows() {
    static std::vector<Row> all;
    return all;
}

struct Rows {
    Rows(std::initializer_list<Row> more) { rows().insert(rows().end(), more); }
};

} // namespace gallery
