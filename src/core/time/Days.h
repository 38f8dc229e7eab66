#pragma once

#include <cstdint>
#include <ctime>
#include <string>

// Seconds and days. A day of the once-a-day rules is a day of UTC.
namespace dk {

inline constexpr int one_hour_second = 3600;
inline constexpr int one_day_second = 86400;

int64_t currentSecond(); // since 1970
int64_t currentMillisecond();
int getDayNowIndex();      // number of the UTC day since 1970
int getCurDayLeftSecond(); // until the next UTC day: 1 to 86400
std::string getDateNow();  // the local date, "2024-3-7"

// Whole days between the dates of two calendar records, negative when `to` is earlier.
int daysBetweenTwoDate(const tm* from, const tm* to);

} // namespace dk
