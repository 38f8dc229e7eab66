/*
 * Runs the functions that objects have asked to be called again after some time. Each timer is in
 * two places: byTarget, where it is looked up by its object and key, and inOrder, which runTimers
 * walks once per frame by priority. Stopping takes a timer out of the first at once but merely
 * marks it in the second, so calls may start and stop timers during the walk. The sorting and the
 * removal of marked timers happen before and after the walk.
 */
#include "base/timers.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/frame.h"
#include "base/walk_list.h"

namespace engine {

namespace {

constexpr double kFrame = 1.0 / 60;
// The float 0.1 is slightly more than six frames of 1/60 second; without this the call would come
// a frame late.
constexpr double kTolerance = 0.0001; // seconds that rounding may take from an interval
// Shares the keys of the target's other timers, so has() and stop() with this text reach the
// per-frame timer.
constexpr std::string_view kUpdateKey = "(every frame)";

struct Timer : Ref {
    Ref* target = nullptr;
    std::string key;
    int priority = 0;
    double interval = 0;
    double elapsed = 0;
    double delay = 0;
    double longestStep = 0;
    int repeat = TimerOptions::kForever;
    bool paused = false;
    // Steps count from 1, so 0 sits out none.
    uint64_t sitsOut = 0; // the step that it does not count, having started or resumed in its frame
    bool stopped = false;
    std::shared_ptr<const Timers::Call> call; // a running call keeps its own hold

    bool everyFrame() const { return interval <= kFrame + kTolerance; }
};

struct All {
    WalkList<Ptr<Timer>> inOrder;
    std::unordered_map<const Ref*, std::vector<Ptr<Timer>>> byTarget;
    int highestPriority = 0; // of all that ever started
    bool sorted = true;
    bool anyStopped = false;
    uint64_t step = 1;
    bool inFrame = false; // from its posts to the end of its timers

    // Outside a frame nothing has to be sat out: the next step is already the next frame's.
    uint64_t stepToSitOut() const { return inFrame ? step : 0; }
};

All& all() {
    static All& timers = *new All;
    return timers;
}

Timer* find(const Ref* target, std::string_view key) {
    const auto found = all().byTarget.find(target);
    if (found == all().byTarget.end()) return nullptr;
    for (const auto& timer : found->second)
        if (timer->key == key) return timer.get();
    return nullptr;
}

// The list drops it after the next step; what its function holds is let go at once.
void end(Timer& timer) {
    timer.stopped = true;
    timer.call.reset();
    all().anyStopped = true;
}

void start(Ref* target, std::string_view key, int priority, double interval, Timers::Call call,
           const TimerOptions& options) {
    // A new Timer already has its one reference. Ptr's ordinary constructor would add a second
    // that nobody gives back.
    const auto timer = Ptr<Timer>::adopt(new Timer);
    timer->target = target;
    timer->key = key;
    timer->priority = priority;
    timer->interval = interval;
    timer->delay = options.delay;
    timer->longestStep = options.longestStep;
    timer->repeat = options.repeat;
    timer->paused = options.paused;
    timer->sitsOut = all().stepToSitOut();
    timer->call = std::make_shared<const Timers::Call>(std::move(call));
    all().byTarget[target].push_back(timer);
    all().inOrder.add(timer);
    // Appending keeps the order unless something higher was started before: after 0 and 5, a 3
    // calls for sorting, another 5 doesn't.
    if (priority < all().highestPriority) all().sorted = false;
    all().highestPriority = std::max(all().highestPriority, priority);
}

// How much time a call is to be told of, 0 or more; less than 0: no call in this frame.
double due(Timer& timer, double dt) {
    if (timer.longestStep > 0) dt = std::min(dt, timer.longestStep);
    if (timer.delay > 0) {
        timer.delay -= dt;
        if (timer.delay > kTolerance) return -1;
        // What the frame has left after the delay counts towards the first interval. With a delay
        // of 0.5 and frames of 0.2, the third frame leaves 0.1.
        dt = std::max(0.0, -timer.delay);
        timer.delay = 0;
        // A per-frame timer has its first call in the frame after the delay, with that frame's
        // full dt.
        if (timer.everyFrame()) return -1;
    }
    if (timer.everyFrame()) return dt;
    timer.elapsed += dt;
    // With an interval of 0.5 and 1.2 elapsed, two intervals are reported as one call with 1.0,
    // and 0.2 is carried over.
    const double intervals = std::floor((timer.elapsed + kTolerance) / timer.interval);
    if (intervals < 1) return -1;
    timer.elapsed -= intervals * timer.interval;
    return intervals * timer.interval;
}

void step(Timer& timer, double dt) {
    if (timer.stopped || timer.paused || timer.sitsOut == all().step) return;
    const double passed = due(timer, dt);
    if (passed < 0) return;

    // The call may stop this timer or release its target, so both the target and the function are
    // held until it returns.
    const Ptr<Ref> target = timer.target;
    const auto call = timer.call;
    // The last call's timer is stopped beforehand, so that the function can start the same key
    // again without losing the new timer. One call counts once, however many intervals it covers.
    if (timer.repeat > 0 && --timer.repeat == 0) Timers::stop(timer.target, timer.key);
    if (*call) (*call)(static_cast<float>(passed));
}

} // namespace

void Timers::every(Ref* target, std::string_view key, float interval, Call call, TimerOptions options) {
    if (options.repeat == 0) return;
    if (Timer* known = find(target, key)) {
        // Delay, pause and longest step of the options are not taken over by a timer that already
        // runs.
        known->interval = interval;
        known->repeat = options.repeat;
        known->call = std::make_shared<const Call>(std::move(call));
        return;
    }
    start(target, key, 0, interval, std::move(call), options);
}

void Timers::once(Ref* target, std::string_view key, float delay, Call call) {
    // Without this the time that an earlier timer of the key has counted would not matter, but
    // there would be two of them.
    stop(target, key);
    start(target, key, 0, delay, std::move(call), {.repeat = 1});
}

void Timers::everyFrame(Ref* target, Call call, int priority, TimerOptions options) {
    stopEveryFrame(target);
    start(target, kUpdateKey, priority, 0, std::move(call), options);
}

bool Timers::has(const Ref* target, std::string_view key) {
    return find(target, key) != nullptr;
}

void Timers::stop(const Ref* target, std::string_view key) {
    const auto found = all().byTarget.find(target);
    if (found == all().byTarget.end()) return;
    std::vector<Ptr<Timer>>& timers = found->second;
    const auto timer =
        std::find_if(timers.begin(), timers.end(), [&](const auto& t) { return t->key == key; });
    if (timer == timers.end()) return;
    // Keeps the timer alive through the erase. The tables are in order before end() destroys the
    // function, as that may release objects whose clean-up stops timers too.
    const Ptr<Timer> leaver = *timer;
    timers.erase(timer);
    if (timers.empty()) all().byTarget.erase(found);
    end(*leaver);
}

void Timers::stopEveryFrame(const Ref* target) {
    stop(target, kUpdateKey);
}

void Timers::stopAll(const Ref* target) {
    // Taken out of the table as a whole, so a stop() that is set off by a destroyed function can't
    // change the list being walked.
    const auto leavers = all().byTarget.extract(target);
    if (leavers.empty()) return;
    for (const auto& timer : leavers.mapped())
        end(*timer);
}

void Timers::pause(const Ref* target) {
    const auto found = all().byTarget.find(target);
    if (found == all().byTarget.end()) return;
    for (const auto& timer : found->second)
        timer->paused = true;
}

void Timers::resume(const Ref* target) {
    const auto found = all().byTarget.find(target);
    if (found == all().byTarget.end()) return;
    // Timers that were not paused keep counting in this frame.
    for (const auto& timer : found->second)
        if (std::exchange(timer->paused, false)) timer->sitsOut = all().stepToSitOut();
}

size_t Timers::count() {
    size_t sum = 0;
    for (const auto& [target, timers] : all().byTarget)
        sum += timers.size();
    return sum;
}

void Timers::frameBegins() {
    // Functions posted to the frame run before its timers; what they start must wait for the next
    // frame as well.
    all().inFrame = true;
}

void runTimers(float dt) {
    All& timers = all();
    timers.inFrame = true;
    // The flag is set before the walk, so a timer started during it can ask for sorting in the
    // next frame.
    if (!std::exchange(timers.sorted, true))
        timers.inOrder.sort([](const auto& a, const auto& b) { return a->priority < b->priority; });
    timers.inOrder.walk([dt](const Ptr<Timer>& timer) { step(*timer, dt); });
    if (std::exchange(timers.anyStopped, false))
        timers.inOrder.removeIf([](const auto& timer) { return timer->stopped; });
    timers.inFrame = false;
    // From here on the timers that sat out this step count.
    ++timers.step;
}

} // namespace engine
