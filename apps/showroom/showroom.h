#pragma once

#include <vector>

#include "engine/stage.h"
#include "engine/widgets/text_button.h"

namespace showroom {

// One demo scene.
struct Room {
    const char* name;
    void (*furnish)(engine::Scene& scene);
};
const std::vector<Room>& rooms();

} // namespace showroom
