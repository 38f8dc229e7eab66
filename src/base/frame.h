#pragma once

#include <functional>

#include "base/ref.h"

namespace engine {

// The game thread is the one that runs frames. Any thread hands it functions; each runs once, in
// order, in the next frame, and is destroyed there. What is posted while they run waits a frame.
// Works before the first frame and while frames stand still.
void post(std::function<void()> function);
void post(Ref* held, std::function<void()> function); // holds the object until the function has run

bool onGameThread(); // true for the thread that ran the last frame, and for all before the first one

// The steps of a frame that need no engine, for the app's loop.
void runPosts();
void runTimers(float dt); // see timers.h
void endPool();           // lets go of what make() gave out in this frame

// A whole frame for programs and tests without an engine: posts, timers, pool.
void runFrame(float dt = 1.0f / 60);

} // namespace engine
