#pragma once

#include <algorithm>

#include "engine/node.h"
#include "ui/nodes/VisibleRect.h"

// The scale of a picture that lies behind a whole screen: its usual one, or more where an unfolded phone is
// wider than that.
inline float backdropScale(const engine::Node* picture, float usual = 1) {
    return std::max(usual, VisibleRect::getVisibleSize().width / picture->contentSize().width);
}
