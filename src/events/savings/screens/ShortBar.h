#pragma once

#include <algorithm>

#include "engine/node.h"

// Gives the stretched fill of a bar its width. Below `narrowest`, where its round ends would meet, it is
// squeezed instead.
inline void setFillWidth(engine::Node* fill, float width, float narrowest) {
    fill->setContentSize({std::max(width, narrowest), fill->contentSize().height});
    fill->setScale(std::clamp(width / narrowest, 0.0f, 1.0f), 1);
}
