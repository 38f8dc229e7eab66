#include <algorithm>

#include "engine/skeleton_data.h"

namespace engine {

namespace {

float bezier(float from, float c1, float c2, float to, float t) {
    const float u = 1 - t;
    return u * u * u * from + 3 * u * u * t * c1 + 3 * u * t * t * c2 + t * t * t * to;
}

// Time only grows along a curve, so halving finds the point.
float onCurve(float time, float fromTime, float toTime, float from, float to, const float* control) {
    float low = 0, high = 1;
    constexpr int kHalvings = 14;
    for (int i = 0; i < kHalvings; ++i) {
        const float middle = (low + high) / 2;
        (bezier(fromTime, control[0], control[2], toTime, middle) < time ? low : high) = middle;
    }
    return bezier(from, control[1], control[3], to, (low + high) / 2);
}

} // namespace

bool Timeline::at(float time, float* result) const {
    const auto after = std::upper_bound(keys.begin(), keys.end(), time,
                                        [](float t, const Key& key) { return t < key.time; });
    if (after == keys.begin()) return false;
    const auto index = static_cast<size_t>(after - keys.begin() - 1);
    const Key& key = keys[index];
    const float* from = &values[index * channels];
    if (after == keys.end() || key.curve == kStepped) {
        std::copy_n(from, channels, result);
        return true;
    }
    const float* to = from + channels;
    const float share = (time - key.time) / (after->time - key.time);
    for (int i = 0; i < channels; ++i)
        result[i] = key.curve == kStraight
                        ? from[i] + (to[i] - from[i]) * share
                        : onCurve(time, key.time, after->time, from[i], to[i], &curves[key.curve + i * 4]);
    return true;
}

} // namespace engine
