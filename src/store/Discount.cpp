#include "store/Discount.h"

#include <algorithm>
#include <cmath>

namespace {

// A factor such as 0.8 has no exact binary form, and its 20 would be cut to 19 without the nudge.
int wholePart(float number) {
    constexpr float kNudge = 0.001f;
    constexpr float kLargest = 1e6f;
    if (std::isnan(number)) return 0;
    return static_cast<int>(std::clamp(number + std::copysign(kNudge, number), -kLargest, kLargest));
}

} // namespace

int discountPercent(float factor) {
    return wholePart((1 - factor) * 100);
}

std::string discountTenths(float factor) {
    const int percent = std::max(10, wholePart(factor * 100));
    const std::string tenths = std::to_string(percent / 10);
    return percent % 10 == 0 ? tenths : tenths + "." + std::to_string(percent % 10);
}
