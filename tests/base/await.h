#pragma once

#include <chrono>
#include <thread>

// For what other threads do: runs `frame` until it is true, as long as a busy machine may take.
template <class Done, class Frame>
bool await(const Done& done, const Frame& frame) {
    using std::chrono::steady_clock;
    const auto end = steady_clock::now() + std::chrono::minutes(2);
    while (!done() && steady_clock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        frame();
    }
    return done();
}
