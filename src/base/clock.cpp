/*
 * Answers wall time, time since boot and local date, with offsets that tests can set. Readers and
 * setters share one Shifts under its mutex; now and localDate build on nowMs.
 */
#include "base/clock.h"

#include <chrono>
#include <mutex>

namespace engine {

namespace {

// What a test has done to the clocks; in a running game all of it stays at zero.
struct Shifts {
    std::mutex lock;
    int64_t wallMs = 0;
    double run = 0;
    bool frozen = false;
    int64_t frozenWallMs = 0;
    double frozenRun = 0;
};
Shifts shifts;

int64_t systemWallMs() {
    const auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(since1970).count();
}

double systemRunTime() {
    timespec now{};
    // This clock also counts time asleep and ignores changes of the wall clock.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

} // namespace

int64_t Clock::now() {
    const int64_t ms = nowMs();
    // Rounds down for times before 1970 as well: -1 ms gives -1000 / 1000 = -1, where plain
    // division would give 0.
    return (ms >= 0 ? ms : ms - 999) / 1000;
}

int64_t Clock::nowMs() {
    const std::lock_guard guard(shifts.lock);
    return (shifts.frozen ? shifts.frozenWallMs : systemWallMs()) + shifts.wallMs;
}

double Clock::runTime() {
    const std::lock_guard guard(shifts.lock);
    return (shifts.frozen ? shifts.frozenRun : systemRunTime()) + shifts.run;
}

std::tm Clock::localDate() {
    return localDate(now());
}

std::tm Clock::localDate(int64_t seconds) {
    const auto moment = static_cast<std::time_t>(seconds);
    std::tm date{};
    localtime_r(&moment, &date);
    return date;
}

void Clock::shiftWall(int64_t milliseconds) {
    const std::lock_guard guard(shifts.lock);
    shifts.wallMs += milliseconds;
}

void Clock::shiftRun(double seconds) {
    const std::lock_guard guard(shifts.lock);
    shifts.run += seconds;
}

void Clock::pass(double seconds) {
    // Adding 0.5 rounds to the nearest millisecond. The two calls lock one after the other; pass
    // must not hold the mutex itself, as it isn't recursive.
    shiftWall(static_cast<int64_t>(seconds * 1000 + 0.5));
    shiftRun(seconds);
}

void Clock::freeze(int64_t wallMs) {
    const std::lock_guard guard(shifts.lock);
    // A second freeze changes the wall time but keeps the run time of the first.
    if (!shifts.frozen) shifts.frozenRun = systemRunTime();
    shifts.frozen = true;
    shifts.frozenWallMs = wallMs;
    // Drops earlier shifts, so that nowMs answers exactly wallMs; later shifts still add to it.
    shifts.wallMs = 0;
}

void Clock::reset() {
    const std::lock_guard guard(shifts.lock);
    shifts.frozen = false;
    shifts.wallMs = 0;
    shifts.run = 0;
}

} // namespace engine
