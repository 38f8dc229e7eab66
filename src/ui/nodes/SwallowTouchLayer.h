#pragma once

#include "engine/layer.h"

// Blocks touches: those outside its rectangle end here, those inside pass on to what lies below. With a
// size of 0 by 0 it blocks them all; it is then added under the name "swallowTouchLayer", by which it is
// found again.
class SwallowTouchLayer : public engine::ColorLayer {
public:
    static SwallowTouchLayer* create(); // as big as the screen, invisible
    static SwallowTouchLayer* create(engine::Size size);
    static SwallowTouchLayer* create(engine::Color4B color);

    bool init(engine::Color4B color);
};
