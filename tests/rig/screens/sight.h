#pragma once

#include <set>
#include <string>
#include <vector>

#include "base/geom.h"

namespace rig {

// One look at the running scene, for players who don't know the game's screens by name.
struct Sight {
    struct Button {
        std::string name; // with that of its screen
        engine::Vec2 middle;
    };

    static Sight take();

    std::set<std::string> screens; // the scene, and the classes of the layers on it that hear the back key
    std::string front;             // the one of them that is drawn last
    std::set<std::string> layers;  // the classes of all other layers
    std::vector<Button> buttons;   // in drawing order
    size_t firstInFront = 0;       // the first button that the front screen doesn't cover
};

} // namespace rig
