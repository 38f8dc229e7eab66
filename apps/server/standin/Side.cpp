/*
 * Connects sides to the server's table of answers and gives events their shared behaviour: list
 * entries, the check of a cycle and the claiming of awards. The cycle is asked of the calendar at
 * each call and not kept.
 */
#include "standin/Side.h"

#include <ctime>

#include "standin/Server.h"

namespace standin {

void Side::on(Kind kind, std::function<Json(Call&)> answer) {
    m_server.m_answers[kind] = std::move(answer);
}

// `m_name` is declared before `m_offer`, whose path needs it.
Event::Event(Server& server, std::string name)
    : Side(server)
    , m_name(std::move(name))
    , m_offer(server.offer("events/" + m_name)) {}

Cycle Event::cycle() const {
    return m_server.calendar().cycle(m_name, m_offer["calendar"]);
}

void Event::list(Call& call, Json& entries) {
    const bool second = m_offer["list"].number() == 2;
    // An event with "list" 2 answers only the second list; any other value means the first.
    if (second != (call.kind == Kind::SecondList) || !listed(call)) return;

    const Cycle now = cycle();
    Json entry = {{second ? "event_id" : "id", m_offer["id"]},
                  {second ? "left_time" : "deadline", now.left},
                  {m_offer["cycle_key"].text("cycling"), now.number}};
    entry.merge(m_offer["entry"]);
    // Comes last, so that it sees the complete entry.
    describe(call, entry);
    entries.push(std::move(entry));
}

bool Event::current(const Call& call, std::string_view key) const {
    const Cycle now = cycle();
    return now.running && call.number(key) == now.number;
}

bool Event::claim(Account& account, Json& claimed, const Json& mark, const std::string& award) {
    if (claimed.contains(mark)) return false;
    claimed.push(mark);
    account.give(award);
    return true;
}

std::string dateText(int64_t second) {
    const std::time_t time = second;
    std::tm date{};
    char text[32] = "";
    // Stays empty if the time can't be converted.
    if (gmtime_r(&time, &date)) std::strftime(text, sizeof text, "%Y-%m-%d", &date);
    return text;
}

} // namespace standin
