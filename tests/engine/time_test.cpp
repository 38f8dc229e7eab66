/*
 * Pins down when things run: posted calls, actions, timers and scene changes, each in its frame
 * and order. A TestKit advances time by hand, by one frame or by a stretch of seconds, and
 * callbacks append to a string or counter that is compared afterwards. Expected strings therefore
 * fix the order as well as the number of calls.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/frame.h"
#include "base/timers.h"
#include "engine/action.h"
#include "engine/testkit.h"

using namespace engine;

namespace {

constexpr float kFrame = 1.0f / 60;

// An owner of timers that is not a node, so no scene pauses it or shortens its steps.
struct Clockwork : Ref {
    bool init() { return true; }
};

} // namespace

// Who is called in which frame, and with which dt.
TEST(Time, EachCallComesInItsFrame) {
    std::string log;
    TestKit kit;
    int frame = 0;
    const auto note = [&](const std::string& who) { log += std::to_string(frame) + who + " "; };
    const auto next = [&](float dt = kFrame) {
        // Counted up before the frame runs, so a note carries the number of the frame it was made
        // in.
        ++frame;
        kit.frame(dt);
    };

    Scene* scene = kit.scene();
    scene->run(act::sequence({act::delay(0), act::call([&] { note("zero"); })}));
    scene->run(act::sequence({act::call([&] { note("one"); }), act::call([&] { note("two"); })}));
    post([&] {
        note("post");
        post([&] { note("inner"); });
        scene->run(act::call([&] { note("fromPost"); }));
    });
    // Joined before the first frame, so this post is surely queued second and the expected order
    // is fixed.
    std::thread([&] { post([&] { note("thread"); }); }).join();

    const Ptr<Node> late = make<Node>(); // built off stage: sleeps until the frame after it enters
    late->run(act::call([&] { note("late"); }));
    for (int i = 0; i < 2; ++i)
        next();
    scene->add(late.get());
    for (int i = 0; i < 2; ++i)
        next();
    // Posts run before actions. What a post itself posts or starts waits for frame 2. Delays of
    // zero and calls in a sequence take no frame of their own. The late node enters after frame 2
    // and acts in frame 3, though its action was started before frame 1.
    EXPECT_EQ(log, "1post 1thread 1zero 1one 1two 2inner 2fromPost 3late ");
}

TEST(Time, TimersTellTrueTime) {
    TestKit kit;
    const Ptr<Clockwork> clockwork = make<Clockwork>();
    double frames = 0, fine = 0, half = 0, second = 0;
    int halfCalls = 0, secondCalls = 0;
    kit.scene()->every(0, "frame", [&](float dt) { frames += dt; });
    kit.scene()->every(0.02f, "fine", [&](float dt) { fine += dt; });
    kit.scene()->every(0.5f, "half", [&](float dt) {
        half += dt;
        ++halfCalls;
        EXPECT_FLOAT_EQ(dt, 0.5f);
    });
    Timers::every(clockwork.get(), "second", 1, [&](float dt) {
        second += dt;
        ++secondCalls;
    });
    kit.run(0.49f);
    EXPECT_EQ(halfCalls, 0);
    kit.run(2.52f);
    EXPECT_NEAR(frames, 3, 0.02);
    // Calls come on frames, so up to one interval of 0.02 s may not have been told yet.
    EXPECT_NEAR(fine, 3, 0.021);
    // 3.01 s have passed: six halves and three whole seconds.
    EXPECT_EQ(halfCalls, 6);
    EXPECT_EQ(secondCalls, 3);

    // A frame of 3.5 s: objects that are no nodes get all of it, in one call; nodes a short step.
    const double before = frames;
    kit.frame(3.5f);
    EXPECT_EQ(secondCalls, 4);
    // After 6.51 s the reported time is 6: three calls of 1 s, then a single one of 3 s. The rest
    // is not reported yet.
    EXPECT_FLOAT_EQ(static_cast<float>(second), 6);
    EXPECT_NEAR(frames - before, 0.05, 0.0001);
    // The callback refers to locals of this test, so it is stopped before they go.
    Timers::stopAll(clockwork.get());
}

TEST(Time, NodesStandStillWhilePausedOrAway) {
    TestKit kit;
    auto* node = make<Node>();
    // Keeps the node alive while it is out of the scene.
    const Ptr<Node> held(node);
    int calls = 0;
    node->every(0, "count", [&](float) { ++calls; });
    node->run(act::moveBy(1, {60, 0}));
    kit.run(0.1f);
    EXPECT_EQ(calls, 0);

    kit.scene()->add(node);
    kit.frame(); // the first steps come now
    const float x = node->position().x;
    EXPECT_NEAR(x, 1, 0.01);
    node->pause();
    kit.run(0.1f);
    // Without clean-up, so the action and the timer stay with the node, unlike leaveParent() at
    // the end.
    kit.scene()->removeChildren(false);
    kit.scene()->add(node); // entering does not undo the pause
    kit.run(0.1f);
    EXPECT_EQ(node->position().x, x);
    EXPECT_EQ(calls, 1);
    node->resume();
    kit.run(1.1f);
    EXPECT_FLOAT_EQ(node->position().x, 60);

    std::string rings; // a second call for the same key begins anew
    node->once(0.5f, "bell", [&] { rings += "early "; });
    kit.run(0.4f);
    node->once(0.5f, "bell", [&] { rings += "ring "; });
    kit.run(0.4f);
    // The first bell was due after 0.5 s. Asked for anew at 0.4 s, it is due at 0.9 s, and just
    // 0.8 s have passed.
    EXPECT_EQ(rings, "");
    kit.run(1);
    EXPECT_EQ(rings, "ring ");

    node->leaveParent(); // with clean-up: for good
    kit.scene()->add(node);
    calls = 0;
    kit.run(0.1f);
    EXPECT_EQ(calls, 0);
}

TEST(Time, ScenesChangeAtTheEndOfTheFrame) {
    std::string log;
    TestKit kit;
    // Writes down entering, leaving and being freed, with a 1 if it is the current scene at that
    // moment. The log pointer has to be set before the scene enters.
    struct Noted : Scene {
        std::string* log = nullptr;
        void onEnter() override {
            Scene::onEnter();
            *log += "in" + std::to_string(Stage::scene() == this) + name() + " ";
        }
        void onExit() override {
            Scene::onExit();
            *log += "out" + std::to_string(Stage::scene() == this) + name() + " ";
        }
        ~Noted() override { *log += "free" + name() + " "; }
    };
    const auto scene = [&](std::string_view name) {
        auto* made = make<Noted>();
        made->log = &log;
        made->setName(name);
        return made;
    };
    kit.scene()->run(act::call([&] {
        Stage::replace(scene("lost"));
        Stage::replace(scene("A"));
        log += "asked ";
    }));
    kit.frame();
    EXPECT_EQ(Stage::sceneName(), "A");
    Stage::replace(scene("B"));
    kit.frame();
    // The scene named "lost" was replaced before its turn, so it is freed without entering or
    // leaving. A leaves while still current, B enters, and A is freed last.
    EXPECT_EQ(log, "asked in1A freelost out1A in1B freeA ");
    log.clear();
    // Lets B leave in an ordinary frame, not while the kit is taken down.
    Stage::replace(make<Scene>());
    kit.frame();
}

TEST(Time, NothingRunsWhileTheLoopStands) {
    TestKit kit;
    int posts = 0, steps = 0;
    kit.scene()->every(0, "step", [&](float) { ++steps; });
    kit.frame();
    steps = 0;
    kit.app().stopLoop();
    for (int i = 0; i < 100; ++i)
        post([&] { ++posts; });
    kit.run(1);
    EXPECT_EQ(posts + steps, 0);
    kit.app().startLoop();
    // The posts have piled up and all run in this frame. Timers do not make up for the time stood
    // still, so there is one step.
    kit.frame();
    EXPECT_EQ(posts, 100);
    EXPECT_EQ(steps, 1);
}
