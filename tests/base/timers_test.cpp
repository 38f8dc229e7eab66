#include "base/timers.h"

#include <gtest/gtest.h>

#include "base/frame.h"
#include "base/ref.h"

using namespace engine;

namespace {

struct Target : Ref {
    bool init() { return true; }
};

TEST(Timers, smoke) {
    Ptr<Target> target = make<Target>();
    int calls = 0;
    Timers::every(target.get(), "a", 0.5f, [&](float dt) {
        EXPECT_FLOAT_EQ(dt, 0.5f);
        ++calls;
    });
    for (int i = 0; i < 60; ++i)
        runFrame();
    EXPECT_EQ(calls, 2);
    Timers::stopAll(target.get());
}

} // namespace
