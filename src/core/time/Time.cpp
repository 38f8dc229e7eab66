/*
 * Reads the clock as whole numbers or local calendar parts and formats lengths of time. Each
 * calendar getter asks the clock anew, so parts fetched one after another may belong to different
 * moments. The one-argument NormalizeTimeString picks a mode and leaves the formatting to the
 * other.
 */
#include "core/time/Time.h"

#include <cstdio>

#include "base/clock.h"

namespace Common {

namespace {

constexpr int kMinute = 60, kHour = 3600, kDay = 86400;

template <class... Numbers>
std::string format(const char* pattern, Numbers... numbers) {
    char text[48];
    std::snprintf(text, sizeof text, pattern, numbers...);
    return text;
}

} // namespace

long Time::GetCurrentMS() {
    return static_cast<long>(engine::Clock::nowMs());
}
long Time::GetCurrentInMillSec() {
    return GetCurrentMS();
}
long Time::GetCurrentInSec() {
    return static_cast<long>(engine::Clock::now());
}
// Takes seconds, not milliseconds; negative when t lies ahead.
int Time::GetTimeDiff(long t) {
    return static_cast<int>(GetCurrentInSec() - t);
}

int Time::GetCurrentYear() {
    return engine::Clock::localDate().tm_year + 1900;
}
int Time::GetCurrentMonth() {
    return engine::Clock::localDate().tm_mon + 1;
}
int Time::GetCurrentDay() {
    return engine::Clock::localDate().tm_mday;
}
int Time::GetCurrentHour() {
    return engine::Clock::localDate().tm_hour;
}
int Time::GetCurrentMinute() {
    return engine::Clock::localDate().tm_min;
}
int Time::GetCurrentSecond() {
    return engine::Clock::localDate().tm_sec;
}
int Time::GetCurrentWeek() {
    return engine::Clock::localDate().tm_wday;
}
int Time::GetCurrentDaysInYear() {
    return engine::Clock::localDate().tm_yday;
}

// mktime reads the record as local time and also brings its fields into their normal ranges, so
// the caller's record may change.
long Time::GetMsByTime(tm* t) {
    return static_cast<long>(std::mktime(t));
}

tm* Time::GetTimeByMs(long t) {
    const time_t seconds = t;
    return std::localtime(&seconds);
}

std::string Time::NormalizeTimeString(int seconds) {
    return NormalizeTimeString(seconds, seconds < kHour ? "M" : "H");
}

// 3909 seconds give "01:05:09" in mode "H" and "65:09" in mode "M"; 190800 give "02D:05H" in mode
// "D". Two digits are the least, so 100 hours take three.
std::string Time::NormalizeTimeString(int seconds, const std::string& mode) {
    const int rest = seconds % kMinute;
    if (mode == "D") return format("%02dD:%02dH", seconds / kDay, seconds % kDay / kHour);
    if (mode == "H") return format("%02d:%02d:%02d", seconds / kHour, seconds % kHour / kMinute, rest);
    if (mode == "M") return format("%02d:%02d", seconds / kMinute, rest);
    // Ends after one more step, since that overload passes only "M" or "H".
    return NormalizeTimeString(seconds);
}

} // namespace Common
