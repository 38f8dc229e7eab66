#pragma once

#include <cstdint>

namespace engine {

// What costs time, counted since the start, so that tests can see that a still frame does nothing.
struct Counters {
    uint64_t movedNodes = 0; // world places made anew
    uint64_t sorts = 0;      // of children
    uint64_t textLayouts = 0;
    uint64_t newGlyphs = 0;
    int64_t liveNodes = 0;
    int64_t textureBytes = 0; // of all that live, with the pages of glyphs
};
inline Counters counters;

} // namespace engine
