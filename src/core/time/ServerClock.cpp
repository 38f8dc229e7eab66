#include "core/time/ServerClock.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "base/clock.h"
#include "core/time/Days.h"

namespace {

int64_t s_behind = 0;              // seconds
std::optional<double> s_atRunTime; // the server's second when the device's running time was 0

} // namespace

void dk::hearServerClock(int64_t second) {
    s_atRunTime.reset();
    if (second > 0) s_atRunTime = double(second) - engine::Clock::runTime();
    s_behind = std::clamp<int64_t>(second, currentSecond(), INT_MAX) - currentSecond();
}

std::optional<int64_t> dk::serverSecond() {
    if (!s_atRunTime) return {};
    return std::llround(*s_atRunTime + engine::Clock::runTime());
}

int dk::fromServerClock(int second) {
    return static_cast<int>(std::max<int64_t>(second - s_behind, INT_MIN));
}
