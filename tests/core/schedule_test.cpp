#include <vector>

#include <gtest/gtest.h>

#include "base/clock.h"
#include "base/frame.h"
#include "core/messages/MainThreadHandler.h"
#include "core/time/TimeRecover.h"
#include "platform/DesktopJava.h"

namespace {

constexpr float kFrame = 0.0625f; // sums up exactly

TEST(MainThreadHandlerTest, runsOneTaskEachTenthOfASecond) {
    MainThreadHandler& queue = *Singleton<MainThreadHandler>::getInstance();
    float time = 0;
    std::vector<std::pair<std::string, float>> ran;
    const auto add = [&](std::string name) {
        queue.newTask(nullptr, std::move(name),
                      [&](std::string argument) { ran.emplace_back(std::move(argument), time); });
    };
    const auto frames = [&](int count, float dt = kFrame) {
        for (int i = 0; i < count; ++i) {
            time += dt;
            engine::runFrame(dt);
        }
    };
    add("one");
    queue.newTask([&] { add("three"); }, "", nullptr);
    add("two");
    frames(30);
    using Ran = std::vector<std::pair<std::string, float>>;
    // The first comes after 1.1 seconds, the others at every second frame; the queued work takes a turn.
    EXPECT_EQ(ran, (Ran{{"one", 1.125f}, {"two", 1.375f}, {"three", 1.5f}}));

    ran.clear();
    time = 0;
    add("four");
    add("five");
    frames(1, 0.5f);
    EXPECT_EQ(ran.size(), 1u);
    frames(2);
    EXPECT_EQ(ran, (Ran{{"four", 0.5f}, {"five", 0.625f}}));
}

class TimeRecoverTest : public testing::Test {
protected:
    void pass(double seconds) {
        engine::Clock::shiftRun(seconds);
        engine::runFrame(0.2f);
        engine::runFrame(0.2f);
    }
    void SetUp() override {
        DesktopJava::install({});
        engine::Clock::freeze(1'700'000'000'000);
    }
    void TearDown() override { engine::Clock::reset(); }

    TimeRecover& countdowns = *TimeRecover::getInstance();
};

TEST_F(TimeRecoverTest, countsOnTheRunningTime) {
    int offer = 0, video = 0;
    EXPECT_EQ(countdowns.addRecover(offer, 100, 0), offer);
    countdowns.addRecover(video, 10, TimeRecover::kAccountTag);
    EXPECT_NE(offer, video);
    engine::Clock::shiftWall(50'000); // a changed wall clock does not matter
    pass(4);
    EXPECT_EQ(countdowns.getRemainTime(offer), 96);
    EXPECT_EQ(countdowns.getRemainTime(video), 6);

    const int before = video;
    countdowns.addRecover(video, 20, TimeRecover::kAccountTag);
    EXPECT_EQ(video, before);
    pass(20);
    EXPECT_EQ(countdowns.getRemainTime(video), 0);
    EXPECT_EQ(countdowns.getRemainTime(offer), 76);
    countdowns.addRecover(video, 20, TimeRecover::kAccountTag);
    EXPECT_NE(video, before);
}

TEST_F(TimeRecoverTest, removesByIdAndByTag) {
    int feedback = 0, event = 0, ended = 0, unknown = 77;
    countdowns.addRecover(feedback, 120, 0);
    countdowns.addRecover(event, 120, TimeRecover::kAccountTag);
    countdowns.addRecover(ended, -1, 0);
    pass(0);
    countdowns.removeRecover(unknown);
    EXPECT_EQ(unknown, 77);
    countdowns.removeRecoverWithTag(TimeRecover::kAccountTag);
    EXPECT_EQ(countdowns.getRemainTime(event), 0);
    EXPECT_EQ(countdowns.getRemainTime(feedback), 120);
    countdowns.removeRecover(feedback);
    EXPECT_EQ(feedback, 0);
    const int old = ended;
    countdowns.removeRecover(ended); // ran out meanwhile
    EXPECT_EQ(ended, old);
}

} // namespace
