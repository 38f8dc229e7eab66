#pragma once

#include <algorithm>

// Keeps a control busy for some seconds. It counts as run out at the idle limit, which differs
// between controls and decides in which frame the board comes to rest.
class HoldTimer {
public:
    explicit HoldTimer(float idleLimit = 0)
        : m_idleLimit(idleLimit) {}

    void set(float seconds) { m_left = seconds; }
    void raiseTo(float seconds) { m_left = std::max(m_left, seconds); }
    void update(float dt) {
        if (!isIdle()) m_left -= dt;
    }
    bool isIdle() const { return m_left <= m_idleLimit; }

private:
    float m_idleLimit;
    float m_left = 0;
};
