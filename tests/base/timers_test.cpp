/*
 * Registers callbacks with Timers for reference-counted targets, moves time on by hand with
 * runFrame and compares what the callbacks noted. Without an argument a frame lasts a sixtieth of
 * a second, otherwise the given seconds. A callback is told the time it stands for: whole
 * intervals for a long interval, the frame's own time for a very short one. Timers are kept
 * outside the fixture, so TearDown has to stop those of its two targets.
 */
#include "base/timers.h"

#include <cmath>

#include <gtest/gtest.h>

#include "base/frame.h"

using namespace engine;

namespace {

struct Target : Ref {
    bool init() { return true; }
};

class TimersTest : public testing::Test {
protected:
    // The callbacks refer to locals of the finished test, so none may be left to run in a later
    // frame.
    void TearDown() override {
        Timers::stopAll(target.get());
        Timers::stopAll(other.get());
    }
    Ptr<Target> target = Ptr<Target>::adopt(new Target), other = Ptr<Target>::adopt(new Target);
};

struct Seen {
    int frame;
    float dt;
    bool operator==(const Seen&) const = default;
};

TEST_F(TimersTest, tellWholeIntervalsOverSteadyFrames) {
    std::vector<Seen> half, second;
    int frame = 0;
    Timers::every(target.get(), "half", 0.5f, [&](float dt) { half.push_back({frame, dt}); });
    Timers::every(target.get(), "second", 1, [&](float dt) { second.push_back({frame, dt}); });
    // The callbacks captured this same variable. It starts at 1, so the first second ends in frame
    // 60 and the sixteenth in frame 960; rounding errors that add up would move a call to a
    // neighbouring frame.
    for (frame = 1; frame <= 60 * 16; ++frame)
        runFrame();

    ASSERT_EQ(half.size(), 32u);
    ASSERT_EQ(second.size(), 16u);
    for (int i = 0; i < 16; ++i)
        EXPECT_EQ(second[i], (Seen{60 * (i + 1), 1.0f}));
    for (int i = 0; i < 32; ++i)
        EXPECT_EQ(half[i], (Seen{30 * (i + 1), 0.5f}));
}

TEST_F(TimersTest, tellWholeIntervalsOverShakyFrames) {
    float counted = 0, wrong = 0;
    double passed = 0, fine = 0;
    int calls = 0;
    Timers::every(target.get(), "second", 1, [&](float dt) {
        ++calls;
        counted += dt;
        if (dt != 1) ++wrong;
    });
    Timers::every(target.get(), "coins", 0.02f, [&](float dt) { fine += dt; });
    for (int i = 0; i < 5000; ++i) {
        // i * 7 % 19 takes the values 0 to 18 in a mixed order, which gives frames of 0.011 to
        // 0.029 seconds, some shorter and some longer than the 0.02 interval.
        const float dt = 0.011f + 0.001f * static_cast<float>(i * 7 % 19);
        passed += dt;
        runFrame(dt);
    }
    EXPECT_EQ(wrong, 0);
    EXPECT_EQ(counted, std::floor(passed));
    EXPECT_NEAR(fine, passed, 0.021) << "the parts add up to the true time";
}

TEST_F(TimersTest, callOncePerFrameHoweverSlowOrShortTheInterval) {
    std::vector<float> second, fast, zero;
    Timers::every(target.get(), "second", 1, [&](float dt) { second.push_back(dt); });
    Timers::every(target.get(), "fast", 1.0f / 60, [&](float dt) { fast.push_back(dt); });
    Timers::every(target.get(), "zero", 0, [&](float dt) { zero.push_back(dt); });
    // For the timer of one second, 3.5 tells 3 and keeps 0.5; 0.01 more makes 0.51, too little;
    // another 0.5 makes 1.01 and tells 1. The timer of a sixtieth acts like the zero one: even the
    // 0.01 frame, shorter than its interval, is told.
    runFrame(3.5f);
    runFrame(0.01f);
    runFrame(0.5f);
    EXPECT_EQ(second, (std::vector<float>{3, 1}));
    EXPECT_EQ(fast, (std::vector<float>{3.5f, 0.01f, 0.5f}));
    EXPECT_EQ(zero, fast);
}

TEST_F(TimersTest, oneTimerForEachKey) {
    int first = 0, second = 0;
    Timers::every(target.get(), "key", 1, [&](float) { ++first; });
    runFrame(0.9f);
    // Replaces the callback and the interval but keeps the 0.9 seconds counted: 1.9 is short of 2,
    // and the next 0.1 reaches it.
    Timers::every(target.get(), "key", 2, [&](float) { ++second; });
    runFrame(1.0f);
    EXPECT_EQ(second, 0);
    runFrame(0.1f);
    EXPECT_EQ(second, 1) << "the time before the change counts";
    EXPECT_EQ(first, 0);
    EXPECT_TRUE(Timers::has(target.get(), "key"));
    EXPECT_FALSE(Timers::has(other.get(), "key"));
    Timers::stop(target.get(), "key");
    EXPECT_FALSE(Timers::has(target.get(), "key"));
    runFrame(5);
    EXPECT_EQ(second, 1);
}

TEST_F(TimersTest, optionsOfATimer) {
    int twice = 0, delayed = 0, paused = 0, once = 0;
    float limited = 0;
    Timers::every(target.get(), "twice", 1, [&](float) { ++twice; }, {.repeat = 2});
    Timers::every(target.get(), "delayed", 1, [&](float) { ++delayed; }, {.delay = 2});
    Timers::every(target.get(), "paused", 1, [&](float) { ++paused; }, {.paused = true});
    Timers::every(target.get(), "limited", 0, [&](float dt) { limited += dt; }, {.longestStep = 0.05f});
    Timers::once(target.get(), "once", 1, [&](float) { ++once; });
    // The delay comes before the first interval, 2 + 1, so delayed is first called in the third
    // frame. Three frames cut to 0.05 each give limited its 0.15.
    runFrame(1);
    runFrame(1);
    EXPECT_EQ(delayed, 0);
    runFrame(1);
    EXPECT_EQ(delayed, 1);
    EXPECT_EQ(twice, 2);
    EXPECT_EQ(once, 1);
    EXPECT_EQ(paused, 0);
    EXPECT_FLOAT_EQ(limited, 0.15f);

    // The three seconds spent paused do not count. 0.6 is counted, the 10 pass while paused, and
    // 0.4 completes the interval of 1.
    Timers::resume(target.get());
    runFrame(0.6f);
    Timers::pause(target.get());
    runFrame(10);
    EXPECT_EQ(paused, 0);
    Timers::resume(target.get());
    runFrame(0.4f);
    EXPECT_EQ(paused, 1) << "goes on from where it stood";
}

TEST_F(TimersTest, updatesRunByPriorityThenRegistration) {
    std::string order;
    const auto third = Ptr<Target>::adopt(new Target);
    Timers::everyFrame(target.get(), [&](float) { order += 'a'; }, 5);
    Timers::everyFrame(other.get(), [&](float) { order += 'b'; });
    Timers::every(third.get(), "c", 0, [&](float) { order += 'c'; });
    // Lower priorities run first: d has -1, b and c share 0 in the order they came, a has 5. A
    // timer made by every takes its place at 0, so e later lands behind c and before a.
    Timers::everyFrame(third.get(), [&](float) { order += 'd'; }, -1);
    runFrame();
    EXPECT_EQ(order, "dbca");
    order.clear();
    Timers::every(third.get(), "e", 0, [&](float) { order += 'e'; });
    runFrame();
    EXPECT_EQ(order, "dbcea") << "also one that comes later";
    // TearDown does not know this target, and its callbacks refer to the local order.
    Timers::stopAll(third.get());
}

TEST_F(TimersTest, mayBeChangedFromInsideACall) {
    int updates = 0, removed = 0, added = 0;
    Timers::everyFrame(target.get(), [&](float) {
        ++updates;
        // The running update removes itself and registers a successor during its own call. The
        // successor adds its 10 only in the next frame, so 1 becomes 11.
        Timers::stopEveryFrame(target.get());
        Timers::everyFrame(target.get(), [&](float) { updates += 10; });
        Timers::stopAll(other.get());
        Timers::every(other.get(), "new", 0, [&](float) { ++added; });
    });
    Timers::every(other.get(), "leaver", 0, [&](float) { ++removed; });
    runFrame();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(removed, 0) << "stopped before its turn";
    EXPECT_EQ(added, 0) << "joiners wait for the next frame";
    runFrame();
    EXPECT_EQ(updates, 11);
    EXPECT_EQ(added, 1);
}

TEST_F(TimersTest, holdTheirTargetOnlyWhileTheyRun) {
    struct Dying : Ref {
        explicit Dying(bool& flag)
            : gone(flag) {}
        ~Dying() override { gone = true; }
        bool& gone;
    };
    bool gone = false, goneInside = false;
    auto* dying = new Dying(gone);
    // The test owns the only reference, as a waiting timer takes none. Releasing it inside the
    // call must not destroy the object there, because the timer holds one while it runs.
    Timers::once(dying, "end", 0, [&, dying](float) {
        dying->release();
        goneInside = gone;
    });
    EXPECT_EQ(dying->refCount(), 1);
    runFrame();
    EXPECT_FALSE(goneInside);
    EXPECT_TRUE(gone);
}

TEST_F(TimersTest, startedWhileAFrameRunsCountFromTheNextOne) {
    float told = 0;
    // The posted function runs inside the next frame, so the timer begins in a frame of 3.5
    // seconds that must not count for it.
    post([&] { Timers::every(target.get(), "x", 1, [&](float dt) { told += dt; }); });
    runFrame(3.5f);
    EXPECT_EQ(told, 0) << "the slow frame that started it is not its own";
    runFrame(1);
    EXPECT_EQ(told, 1);

    // Resumed from a timer whose turn comes earlier in the same frame.
    told = 0;
    Timers::stopAll(target.get());
    Timers::once(other.get(), "first", 0, [&](float) { Timers::resume(target.get()); });
    Timers::every(target.get(), "x", 0, [&](float dt) { told += dt; }, {.paused = true});
    runFrame(3.5f);
    EXPECT_EQ(told, 0);
    runFrame(1);
    EXPECT_EQ(told, 1);
}

} // namespace
