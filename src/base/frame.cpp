#include "base/frame.h"

#include <atomic>
#include <cassert>
#include <mutex>
#include <thread>
#include <vector>

#include "base/timers.h"

namespace engine {

namespace {

struct Posts {
    std::mutex lock;
    std::vector<std::function<void()>> waiting;
};

// Never destroyed: threads may still post while the program ends.
Posts& posts() {
    static Posts& all = *new Posts;
    return all;
}

std::vector<Ref*>& pool() {
    static std::vector<Ref*>& objects = *new std::vector<Ref*>;
    return objects;
}

std::atomic<std::thread::id> gameThread;

} // namespace

void post(std::function<void()> function) {
    Posts& all = posts();
    const std::lock_guard guard(all.lock);
    all.waiting.push_back(std::move(function));
}

void post(Ref* held, std::function<void()> function) {
    post([object = Ptr<Ref>(held), function = std::move(function)] { function(); });
}

bool onGameThread() {
    const std::thread::id known = gameThread.load(std::memory_order_relaxed);
    return known == std::thread::id() || known == std::this_thread::get_id();
}

void runPosts() {
    gameThread.store(std::this_thread::get_id(), std::memory_order_relaxed);
    Timers::frameBegins();

    std::vector<std::function<void()>> due;
    {
        Posts& all = posts();
        const std::lock_guard guard(all.lock);
        due.swap(all.waiting);
    }
    for (auto& function : due) {
        if (function) function();
        function = nullptr;
    }
}

void releaseAtFrameEnd(Ref* object) {
    assert(onGameThread());
    pool().push_back(object);
}

void endPool() {
    std::vector<Ref*> leaving;
    leaving.swap(pool());
    for (Ref* object : leaving)
        object->release();
}

void runFrame(float dt) {
    runPosts();
    runTimers(dt);
    endPool();
}

} // namespace engine
