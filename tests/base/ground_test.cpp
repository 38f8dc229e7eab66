/*
 * Checks geometry, clocks, random numbers and the log against results worked out beforehand.
 * Clocks, generator and log are state shared by the whole process, so the tests first freeze, seed
 * or clear what they are about to measure.
 */
#include <cstring>
#include <numbers>

#include <gtest/gtest.h>

#include "base/clock.h"
#include "base/geom.h"
#include "base/log.h"
#include "base/random.h"

using namespace engine;

namespace {

void expectNear(Vec2 point, Vec2 wanted) {
    EXPECT_NEAR(point.x, wanted.x, 0.001f);
    EXPECT_NEAR(point.y, wanted.y, 0.001f);
}

TEST(Geometry, turnsCounterClockwiseAndCountsTheEdges) {
    // (2,1) lies one to the right of the pivot (1,1); a quarter turn puts it one above, at (1,2).
    expectNear(Vec2{2, 1}.rotated({1, 1}, std::numbers::pi_v<float> / 2), {1, 2});
    const Rect rect(1, 2, 3, 4);
    EXPECT_TRUE(rect.contains({1, 2}));
    // The rectangle spans x 1 to 4 and y 2 to 6, and the far corner still belongs to it.
    EXPECT_TRUE(rect.contains({4, 6}));
    EXPECT_FALSE(rect.contains({4.01f, 6}));
    EXPECT_TRUE(rect.intersects({4, 6, 1, 1}));
    EXPECT_EQ(rect.united({0, 5, 1, 10}), Rect(0, 2, 4, 13));
}

TEST(Geometry, matricesChainAndTurnBack) {
    const Affine quarter{0, 1, -1, 0, 0, 0}, moved{2, 0, 0, 3, 10, 20};
    const Affine both = moved * quarter;
    // The right-hand matrix acts first: quarter takes (1,0) to (0,1), then moved scales that to
    // (0,3) and shifts it to (10,23).
    expectNear(both.apply({1, 0}), {10, 23});
    expectNear(both.inverse().apply(both.apply({5, -7})), {5, -7});
    EXPECT_EQ(quarter.apply(Rect(0, 0, 2, 1)), Rect(-1, 0, 1, 2));

    const Vec2 lost = Affine{0, 0, 0, 0, 5, 5}.inverse().apply({5, 5});
    EXPECT_GT(lost.x, 1e6f) << "a flat matrix answers a far-away point";
}

TEST(Clocks, standStillAndPassOnRequest) {
    Clock::freeze(1'700'000'000'999);
    const double run = Clock::runTime();
    // Whole seconds are cut, not rounded, so the 999 milliseconds vanish here but count again in
    // nowMs() after the pass.
    EXPECT_EQ(Clock::now(), 1'700'000'000);
    Clock::pass(1.5);
    EXPECT_EQ(Clock::nowMs(), 1'700'000'002'499);
    EXPECT_NEAR(Clock::runTime() - run, 1.5, 1e-6);
    Clock::shiftWall(-86'400'000);
    EXPECT_EQ(Clock::now(), 1'699'913'602);
    EXPECT_NEAR(Clock::runTime() - run, 1.5, 1e-6) << "a changed wall clock leaves the running time";
    Clock::reset();
    EXPECT_GT(Clock::now(), 1'700'000'002);
}

TEST(RandomNumbers, areTheSameOnEveryMachine) {
    Random::seed(1);
    // A braced list is evaluated from left to right, so the four draws happen in the order
    // written.
    const int drawn[] = {Random::next(), Random::next(), Random::below(100), Random::between(-5, 5)};
    Random::seed(1);
    EXPECT_EQ(Random::next(), drawn[0]);
    const int known[] = {1216681718, 1601554128, 97, -1};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(drawn[i], known[i]) << i;
}

TEST(RandomNumbers, fillTheirRangeEvenly) {
    Random::seed(7);
    int counts[10] = {};
    // Both ends are included: -4 to 5 makes ten values, and adding 4 turns them into the indices 0
    // to 9, with about 10000 hits each.
    for (int i = 0; i < 100000; ++i)
        ++counts[Random::between(-4, 5) + 4];
    for (const int count : counts)
        EXPECT_NEAR(count, 10000, 500);
    EXPECT_EQ(Random::below(0), 0);
    EXPECT_EQ(Random::below(-3), 0);
    EXPECT_EQ(Random::between(3, 2), 3);
    for (int i = 0; i < 1000; ++i) {
        const float unit = Random::unit();
        ASSERT_TRUE(unit >= 0 && unit < 1);
    }
}

TEST(RandomNumbers, entropyCanBeFixed) {
    uint8_t a[300], b[300];
    Random::entropy(a, sizeof a);
    Random::entropy(b, sizeof b);
    EXPECT_NE(0, memcmp(a, b, sizeof a));
    Random::fixEntropy(3);
    Random::entropy(a, sizeof a);
    // Fixing the same number again restarts the bytes, so b repeats a.
    Random::fixEntropy(3);
    Random::entropy(b, sizeof b);
    EXPECT_EQ(0, memcmp(a, b, sizeof a));
}

TEST(Log, keepsWholeCharactersOfLongLines) {
    clearLog();
    std::string accents = "x";
    for (int i = 0; i < 10000; ++i)
        accents += "é";
    logLine("%s", accents.c_str());
    ASSERT_EQ(recentLog().size(), 1u);
    // One byte for x and two for each é give odd lengths only: 1 + 2 * 8191 = 16383. One byte more
    // would split a character.
    EXPECT_EQ(recentLog()[0].size(), 16383u);

    logOnce("a.png", "missing %s", "a.png");
    logOnce("a.png", "missing %s", "a.png");
    logOnce("b.png", "missing %s", "b.png");
    // The long line, a.png once and b.png: the repeated key adds nothing.
    EXPECT_EQ(recentLog().size(), 3u);
    EXPECT_TRUE(logHas("missing b.png"));
}

} // namespace
