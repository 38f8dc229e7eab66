#include "core/time/ServerClock.h"

#include <algorithm>
#include <climits>

#include "core/time/Days.h"

namespace {

int64_t s_behind = 0; // seconds

} // namespace

void dk::hearServerClock(int64_t second) {
    s_behind = std::clamp<int64_t>(second, currentSecond(), INT_MAX) - currentSecond();
}

int dk::fromServerClock(int second) {
    return static_cast<int>(std::max<int64_t>(second - s_behind, INT_MIN));
}
