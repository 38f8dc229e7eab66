#pragma once

#include "base/clock.h"

// A yes or no of the Java side that screens want in every frame. It is kept for half a second, since each
// call into Java costs time.
class RecentAnswer {
public:
    template <class Ask>
    bool get(Ask ask) {
        const double age = engine::Clock::runTime() - m_askedAt;
        if (!m_known || age < 0 || age >= kSeconds) set(ask());
        return m_answer;
    }
    bool set(bool answer) {
        m_known = true;
        m_askedAt = engine::Clock::runTime();
        return m_answer = answer;
    }
    void forget() { m_known = false; }

private:
    static constexpr double kSeconds = 0.5;

    bool m_known = false;
    bool m_answer = false;
    double m_askedAt = 0;
};
