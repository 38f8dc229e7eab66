/*
 * Keeps the server's time as an offset to the device's running time, which a change of the
 * device's clock does not move. The offset to that clock goes into the settings, where trueSecond
 * finds it as long as no server time is known.
 */
#include "core/time/ServerClock.h"

#include <climits>
#include <cmath>

#include "base/clock.h"
#include "base/settings.h"
#include "core/time/Days.h"

namespace {

constexpr char kAhead[] = "ServerClock_Ahead"; // of the device's, in seconds

std::optional<double> s_atRunTime; // the server's second when the device's running time was 0

} // namespace

void dk::hearServerClock(int64_t second) {
    // An unusable second also drops the former offset, but leaves the stored difference.
    s_atRunTime.reset();
    if (second <= 0 || second > INT_MAX) return;
    // Second 1000 heard at running time 40 is kept as 960; at running time 100 serverSecond gives
    // 1060.
    s_atRunTime = double(second) - engine::Clock::runTime();
    engine::Settings::setDouble(kAhead, double(second - currentSecond()));
}

std::optional<int64_t> dk::serverSecond() {
    if (!s_atRunTime) return {};
    return std::llround(*s_atRunTime + engine::Clock::runTime());
}

bool dk::isCorrection(int64_t back) {
    constexpr int kMostByThePhone = 600;
    return back > 0 && (back <= kMostByThePhone || s_atRunTime);
}

int64_t dk::trueSecond() {
    return serverSecond().value_or(currentSecond() + int64_t(engine::Settings::getDouble(kAhead)));
}
