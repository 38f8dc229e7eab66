/*
 * Runs countdowns that share one repeating timer, started when the first is added. Each update
 * takes off the running time that has really passed and erases those that have ended. Callers hold
 * an id and ask for the rest; an id that is gone reads as 0.
 */
#include "core/time/TimeRecover.h"

#include "base/timers.h"
#include "core/JavaSide.h"

namespace {

constexpr const char* kTimerKey = "TimeRecover";
constexpr float kUpdateInterval = 0.2f;

} // namespace

TimeRecover* TimeRecover::getInstance() {
    return Singleton<TimeRecover>::getInstance();
}

// A running id starts over with the new length and tag; an unknown one is replaced by a new
// number, written back to the caller.
int TimeRecover::addRecover(int& id, int seconds, int tag) {
    if (!m_countdowns.contains(id)) {
        id = ++m_lastId;
        start();
    }
    m_countdowns[id] = {static_cast<double>(seconds), systemRunTime(), tag};
    return id;
}

int TimeRecover::getRemainTime(int id) const {
    const auto countdown = m_countdowns.find(id);
    // Fractions are cut off, so 0 also appears during a countdown's last second.
    return countdown == m_countdowns.end() ? 0 : static_cast<int>(countdown->second.remaining);
}

void TimeRecover::removeRecover(int& id) {
    if (m_countdowns.erase(id)) id = 0;
}

void TimeRecover::removeRecoverWithTag(int tag) {
    std::erase_if(m_countdowns, [&](const auto& entry) { return entry.second.tag == tag; });
}

void TimeRecover::start() {
    if (m_started) return;
    engine::Timers::every(this, kTimerKey, kUpdateInterval, [this](float dt) { update(dt); });
    m_started = true;
}

void TimeRecover::stop() {
    if (!m_started) return;
    engine::Timers::stop(this, kTimerKey);
    m_started = false;
}

void TimeRecover::update(float) {
    if (m_countdowns.empty()) return;
    const double now = systemRunTime();
    for (auto& [id, countdown] : m_countdowns) {
        // Measured by the clock, not by the timer's step, so late or missed updates lose nothing:
        // 10 left at 50.0 is 9.5 at 50.5.
        countdown.remaining -= now - countdown.lastTime;
        countdown.lastTime = now;
    }
    std::erase_if(m_countdowns, [](const auto& entry) { return entry.second.remaining <= 0; });
}
