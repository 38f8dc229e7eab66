#pragma once

#include <functional>
#include <string_view>

#include "base/ref.h"

namespace engine {

struct TimerOptions {
    static constexpr int kForever = -1;

    int repeat = kForever; // calls in all
    float delay = 0;       // before the first interval starts to count
    bool paused = false;
    float longestStep = 0; // counts at most this much of a frame's dt; 0: all of it
};

// Calls that repeat on the game thread, for any object. The target is not held: it stops its timers
// before it dies (nodes do that in their clean-up).
//
// An interval of up to one frame is called once per frame with the frame's dt. A longer one is called
// at most once per frame, first after one whole interval, with dt = the whole intervals that have
// passed; the rest is carried over. What is started while a frame runs counts from the next one on.
class Timers {
public:
    using Call = std::function<void(float dt)>;

    // One timer for each target and key: the same key again changes interval and function, and the
    // time that has passed counts on. A one-shot of the same key begins anew.
    static void every(Ref* target, std::string_view key, float interval, Call call,
                      TimerOptions options = {});
    static void once(Ref* target, std::string_view key, float delay, Call call);
    // Lower priorities first.
    static void everyFrame(Ref* target, Call call, int priority = 0, TimerOptions options = {});

    static bool has(const Ref* target, std::string_view key);
    static void stop(const Ref* target, std::string_view key);
    static void stopEveryFrame(const Ref* target);
    static void stopAll(const Ref* target);
    static void pause(const Ref* target);
    static void resume(const Ref* target);

    static size_t count(); // that run or are paused

    static void frameBegins(); // told by runPosts()
};

} // namespace engine
