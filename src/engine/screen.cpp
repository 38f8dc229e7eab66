/*
 * Keeps the one mapping between window pixels and design units in static state that all callers
 * share. A new frame or design goes through fit(), which sets scale and size together;
 * resizeFrame() changes the scale alone. Viewport and touch places are worked out from that state
 * when asked for.
 */
#include "engine/screen.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

Size s_frame{1080, 1920}, s_size{1080, 1920};
float s_scale = 1;

Size s_design{1080, 1920};
Screen::Keep s_keep = Screen::Keep::Width;

// Design 1080 wide, frame 2160 x 4001: the scale is 2 and 2000.5 units become 2001. The viewport
// is then a pixel higher than the frame and starts at -0.5.
void fit() {
    if (s_keep == Screen::Keep::Width) {
        s_scale = s_frame.width / s_design.width;
        s_size = {s_design.width, std::ceil(s_frame.height / s_scale)};
    } else {
        s_scale = s_frame.height / s_design.height;
        s_size = {std::ceil(s_frame.width / s_scale), s_design.height};
    }
}

} // namespace

void Screen::setFrame(int widthInPixels, int heightInPixels) {
    if (widthInPixels <= 0 || heightInPixels <= 0) return;
    s_frame = {static_cast<float>(widthInPixels), static_cast<float>(heightInPixels)};
    fit();
}

void Screen::setDesign(float width, float height, Keep keep) {
    s_design = {width, height};
    s_keep = keep;
    fit();
}

void Screen::resizeFrame(int widthInPixels, int heightInPixels) {
    const Size frame{static_cast<float>(widthInPixels), static_cast<float>(heightInPixels)};
    if (frame.width <= 0 || frame.height <= 0 || frame == s_frame) return;
    s_frame = frame;
    // The smaller ratio lets both sides fit: 1080 x 1920 units in 1920 x 1920 pixels get scale 1
    // and bars of 420 left and right.
    s_scale = std::min(frame.width / s_size.width, frame.height / s_size.height);
}

Size Screen::frame() {
    return s_frame;
}
Size Screen::size() {
    return s_size;
}
Rect Screen::visible() {
    return {{0, 0}, s_size};
}
float Screen::scale() {
    return s_scale;
}

Rect Screen::viewport() {
    const Size area = s_size * s_scale;
    return {{(s_frame.width - area.width) / 2, (s_frame.height - area.height) / 2}, area};
}

// Turns y upwards first, as the viewport counts from below. A place in the bars gives units
// outside visible().
Vec2 Screen::fromPixels(float x, float yFromTop) {
    return (Vec2{x, s_frame.height - yFromTop} - viewport().origin) / s_scale;
}

} // namespace engine
