#pragma once

#include <ctime>
#include <string>

namespace Common {

// The clock as calendar parts in local time, and the texts of countdowns.
class Time {
public:
    static long GetCurrentMS(); // milliseconds since 1970
    static long GetCurrentInMillSec();
    static long GetCurrentInSec();
    static int GetTimeDiff(long t); // seconds that have passed since t

    static int GetCurrentYear();
    static int GetCurrentMonth(); // 1 to 12
    static int GetCurrentDay();
    static int GetCurrentHour();
    static int GetCurrentMinute();
    static int GetCurrentSecond();
    static int GetCurrentWeek();       // 0 for Sunday
    static int GetCurrentDaysInYear(); // 0 for 1 January

    static long GetMsByTime(tm* t); // seconds, in spite of the name
    static tm* GetTimeByMs(long t); // of seconds; a record that the next call overwrites

    // "05:09", and from one hour on "01:05:09".
    static std::string NormalizeTimeString(int seconds);
    // Mode "D": "02D:05H"; "H": hours, minutes, seconds; "M": all minutes, seconds; else as above.
    static std::string NormalizeTimeString(int seconds, const std::string& mode);
};

} // namespace Common
