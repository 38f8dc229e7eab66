#pragma once

#include <algorithm>

// Keeps a control busy for some seconds. It counts as run out at the idle limit, which differs
// between controls and decides in which frame the board comes to rest.
class HoldTimer {
public:
    explicit HoldTimer(float idleLimit = 0)
        : idleLimit(idleLimit) {}

    void set(float seconds) { left = seconds; }
    void raiseTo(float seconds) { left = std::max(left, seconds); }
    void update(float dt) {
        if (!isIdle()) left -= dt;
    }
    bool isIdle() const { return left <= idleLimit; }

private:
    float idleLimit;
    float left = 0;
};
