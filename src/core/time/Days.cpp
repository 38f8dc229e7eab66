/*
 * Derives days from the device's clock. The day index and the seconds left are cut from UTC
 * seconds, while getDateNow uses the local calendar, so they can change day at different moments.
 */
#include "core/time/Days.h"

#include "base/clock.h"

namespace dk {

namespace {

// Counts 365 days and the leap days of all finished years, then adds tm_yday, which must be filled
// in; month and day of month are not read. From 31 December 2023 (738520 + 364) to 1 January 2024
// (738885 + 0) is 1.
int dayNumber(const tm* date) {
    const int years = date->tm_year + 1900 - 1;
    return 365 * years + years / 4 - years / 100 + years / 400 + date->tm_yday;
}

} // namespace

int64_t currentSecond() {
    return engine::Clock::now();
}

int64_t currentMillisecond() {
    return engine::Clock::nowMs();
}

int getDayNowIndex() {
    return static_cast<int>(currentSecond() / one_day_second);
}

int getCurDayLeftSecond() {
    return one_day_second - static_cast<int>(currentSecond() % one_day_second);
}

std::string getDateNow() {
    const tm date = engine::Clock::localDate();
    return std::to_string(date.tm_year + 1900) + "-" + std::to_string(date.tm_mon + 1) + "-" +
           std::to_string(date.tm_mday);
}

int daysBetweenTwoDate(const tm* from, const tm* to) {
    return dayNumber(to) - dayNumber(from);
}

} // namespace dk
