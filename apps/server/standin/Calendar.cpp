/*
 * Works out which run of an event is current from the clock, the event's plan and the switches in
 * the books. `cycle` picks the source: a switch with an end is a fixed run, one without an end
 * repeats from its start, and with no switch the plan repeats from the opening day. The switching
 * methods just rewrite that entry, so their effect shows at the next `cycle`.
 */
#include "standin/Calendar.h"

#include <algorithm>

#include "base/clock.h"

using engine::Clock;

namespace standin {

namespace {

constexpr char kPage[] = "calendar";

int64_t seconds(const Json& days, double otherwise = 0) {
    return static_cast<int64_t>(days.real(otherwise) * kDay);
}

Cycle between(int number, int64_t start, int64_t end) {
    const int64_t now = Clock::now();
    // The end is exclusive, and number 0 never runs, whatever its times.
    return {number, start, end, number > 0 && start <= now && now < end, Json(end - now).number()};
}

// Cycle `first` begins at `start`, the next ones each `period` later.
Cycle repeating(int first, int64_t start, int64_t length, int64_t period) {
    if (Clock::now() < start) return between(first - 1, 0, 0);
    // With `first` 1, a period of 14 days and a length of 3, day 30 after the start gives 2
    // periods passed: cycle 3, from day 28 to day 31.
    const int64_t passed = (Clock::now() - start) / period;
    return between(first + static_cast<int>(passed), start + passed * period,
                   start + passed * period + length);
}

} // namespace

Calendar::Calendar(Books& books)
    : m_books(books) {
    if (!books.read(Books::kHouse, kPage).has("opened"))
        books.change(Books::kHouse, kPage)["opened"] = Clock::now() / kDay * kDay;
}

int64_t Calendar::opened() const {
    return m_books.read(Books::kHouse, kPage)["opened"].number64();
}

int Calendar::today() const {
    return static_cast<int>(std::max<int64_t>(0, Clock::now() - opened()) / kDay) + 1;
}

int Calendar::secondsToMidnight() const {
    return kDay - static_cast<int>(Clock::now() % kDay);
}

Cycle Calendar::cycle(const std::string& event, const Json& plan) const {
    // At least a second, since the period built on it is a divisor.
    const int64_t length = std::max<int64_t>(1, seconds(plan["days"], 1));
    const int64_t shortest = length + seconds(plan["rest_days"]);
    const Json& switched = m_books.read(Books::kHouse, kPage)["switched"][event];
    const int number = switched["number"].number();
    const int64_t start = switched["start"].number64();
    if (switched.has("end")) return between(number, start, switched["end"].number64());
    if (!switched.isNull()) return repeating(number, start, length, shortest);
    // The larger period wins, so cycles don't overlap when "every_days" is too small or absent.
    return repeating(1, opened() + seconds(plan["first_day"]), length,
                     std::max(shortest, seconds(plan["every_days"])));
}

// A cycle that runs by the plan keeps its number, and with it what the players have reached.
void Calendar::switchOn(const std::string& event, const Json& plan) {
    const Cycle last = cycle(event, plan);
    Json& switched = m_books.change(Books::kHouse, kPage)["switched"][event];
    // Already switched on: its start stays, so repeating the call changes nothing.
    if (!switched.isNull() && !switched.has("end")) return;
    // A run numbered 3 that has ended is followed by 4; one still running stays 3 but starts anew.
    switched = {{"number", last.number + (last.running ? 0 : 1)}, {"start", Clock::now()}};
}

void Calendar::cancel(const std::string& event) {
    m_books.change(Books::kHouse, kPage)["switched"][event] = {{"number", 0}, {"end", 0}};
}

void Calendar::switchOff(const std::string& event, const Json& plan) {
    const Cycle last = cycle(event, plan);
    m_books.change(Books::kHouse, kPage)["switched"][event] = {
        {"number", last.number}, {"start", last.start}, {"end", std::min(last.end, Clock::now())}};
}

void Calendar::followPlan(const std::string& event) {
    m_books.change(Books::kHouse, kPage)["switched"].erase(event);
}

} // namespace standin
