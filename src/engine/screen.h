#pragma once

#include "base/geom.h"

namespace engine {

// How the frame's pixels and the design's units fit together: one side of the design is kept, the other
// follows the frame and is rounded up to a whole unit, and the whole is centred.
class Screen {
public:
    enum class Keep { Width, Height };

    static void setFrame(int widthInPixels, int heightInPixels);
    static void setDesign(float width, float height, Keep keep);
    // Scenes are laid out once: in a frame that changes under them they keep their units, between bars.
    static void resizeFrame(int widthInPixels, int heightInPixels);

    static Size frame(); // pixels
    static Size size();  // design units
    static Rect visible();
    static float scale();   // pixels for each unit
    static Rect viewport(); // pixels, from the lower left
    static Vec2 fromPixels(float x, float yFromTop);
};

} // namespace engine
