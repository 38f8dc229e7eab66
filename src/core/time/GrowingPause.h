#pragma once

#include <algorithm>

#include "base/clock.h"

// Between two tries of something that fails: two seconds after the first, then twice as long each time, up to
// a minute. Counted on the device's running time.
class GrowingPause {
public:
    bool isOver() const { return engine::Clock::runTime() >= m_end; }
    bool isLongest() const { return m_length >= kLongest; }
    void begin() {
        m_length = std::clamp(2 * m_length, kFirst, kLongest);
        m_end = engine::Clock::runTime() + m_length;
    }

private:
    static constexpr double kFirst = 2, kLongest = 60;

    double m_length = 0; // seconds
    double m_end = 0;
};
