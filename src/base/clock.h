#pragma once

#include <cstdint>
#include <ctime>

namespace engine {

// The only place that asks the system for the time. A test shifts or stops both clocks.
class Clock {
public:
    static int64_t now();       // wall clock, seconds since 1970
    static int64_t nowMs();     // the same in milliseconds
    static double runTime();    // seconds since the device started; goes on in the background
    static std::tm localDate(); // broken-down local time of now()
    static std::tm localDate(int64_t seconds);

    static void shiftWall(int64_t milliseconds);
    static void shiftRun(double seconds);
    static void pass(double seconds);   // shifts both: time goes by
    static void freeze(int64_t wallMs); // both stand still until shifted; the wall clock shows `wallMs`
    static void reset();
};

} // namespace engine
