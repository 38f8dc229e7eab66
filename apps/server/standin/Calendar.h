#pragma once

#include <cstdint>
#include <string>

#include "standin/Books.h"

namespace standin {

inline constexpr int kDay = 86400;

// One run of an event: the one that runs now, or else the last that has ended.
struct Cycle {
    int number = 0; // from 1; 0 before the first
    int64_t start = 0;
    int64_t end = 0;
    bool running = false;
    int left = 0; // seconds until the end; below 0 after it
};

// Says when events run. Days count from the midnight (UTC) before the books were opened, so a new server
// always begins with the same events. An event's plan is the "calendar" of its file:
//
//     {"days": 3, "every_days": 14, "first_day": 4}    runs on days 4 to 6, 18 to 20, ...
//
// Without "every_days" it always runs, cycle after cycle. "rest_days" lie between two cycles also of an event
// that was switched on. Switches are kept in the books.
class Calendar {
public:
    explicit Calendar(Books& books);

    Cycle cycle(const std::string& event, const Json& plan) const;
    int today() const; // from 1
    int secondsToMidnight() const;

    void switchOn(const std::string& event, const Json& plan);  // a whole cycle begins now, others follow it
    void switchOff(const std::string& event, const Json& plan); // its cycle ends now, and none follows
    void cancel(const std::string& event);                      // as if it had never run
    void followPlan(const std::string& event);

private:
    int64_t opened() const;

    Books& m_books;
};

} // namespace standin
