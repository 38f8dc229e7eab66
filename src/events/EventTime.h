#pragma once

#include "base/settings.h"
#include "core/time/Days.h"
#include "core/time/TimeRecover.h"

// An event's countdown belongs to the account. `id` is a field of the event's record.
inline void startEventCountdown(int& id, int seconds) {
    TimeRecover::getInstance()->addRecover(id, seconds, TimeRecover::kAccountTag);
}

inline int secondsLeft(int countdown) {
    return TimeRecover::getInstance()->getRemainTime(countdown);
}

// Something that happens once a cycle or once a day, such as an announcement. The settings keep the cycle or
// day in which it last did.
class OnceMark {
public:
    constexpr explicit OnceMark(const char* key, int never = -1)
        : m_key(key)
        , m_never(never) {}

    int last() const { return engine::Settings::getInt(m_key, m_never); }

    bool isDue(int cycle) const { return last() != cycle; }
    void record(int cycle) const { engine::Settings::setInt(m_key, cycle); }

    bool isDueToday() const { return isDue(dk::getDayNowIndex()); }
    void recordToday() const { record(dk::getDayNowIndex()); }

private:
    const char* m_key;
    int m_never;
};
