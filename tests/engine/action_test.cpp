#include <gtest/gtest.h>

#include "apps/folders.h"
#include "base/log.h"
#include "engine/action.h"
#include "engine/layer.h"
#include "engine/testkit.h"

using namespace engine;

namespace {

constexpr float kFrame = 1.0f / 60;

class Actions : public testing::Test {
protected:
    Actions() {
        node = make<Node>();
        kit.scene()->add(node.get());
    }
    std::string log;
    TestKit kit;
    Ptr<Node> node;
};

// A class that pulses: the scale actions must call what it overrides.
struct Pulsing : Node {
    int calls = 0;
    void setScaleX(float x) override {
        ++calls;
        Node::setScaleX(x);
    }
};

} // namespace

TEST_F(Actions, MovesAddUpAndFollowPlacesSetInBetween) {
    node->run(act::moveBy(1, {100, 0}));
    node->run(act::moveBy(0.5f, {0, 50}));
    kit.run(0.5f);
    EXPECT_NEAR(node->position().x, 50, 0.01);
    EXPECT_NEAR(node->position().y, 50, 0.01);
    node->setPosition(node->position() + Vec2{1000, 0});
    kit.run(0.5f);
    EXPECT_NEAR(node->position().x, 1100, 0.01);
    EXPECT_EQ(node->runningActions(), 0);

    auto* there = act::moveBy(0.2f, {-100, 7});
    node->run(act::sequence({there, there->reverse()}));
    kit.run(0.4f);
    EXPECT_NEAR(node->position().x, 1100, 0.01);
}

TEST_F(Actions, EachMotionEndsExactlyAtItsAim) {
    node->run(act::rotateTo(0.1f, 1080)); // three turns
    node->run(act::scaleTo(0.1f, 2, 0.5f));
    node->run(act::fadeOut(0.1f));
    kit.run(0.05f);
    EXPECT_NEAR(node->rotation(), 540, 0.1);
    kit.run(0.05f);
    EXPECT_EQ(node->rotation(), 1080);
    EXPECT_EQ(node->scaleX(), 2);
    EXPECT_EQ(node->scaleY(), 0.5f);
    EXPECT_EQ(node->opacity(), 0);

    node->run(act::jumpTo(0.1f, {90, 0}, 30, 1));
    kit.run(0.05f);
    EXPECT_NEAR(node->position().x, 45, 0.01);
    EXPECT_NEAR(node->position().y, 30, 0.01);
    kit.run(0.05f);
    EXPECT_EQ(node->position(), Vec2(90, 0));
    node->run(act::bezierTo(0.1f, {90, 100}, {0, 100}, {0, 0}));
    kit.run(0.05f);
    EXPECT_NEAR(node->position().y, 75, 0.01);
    kit.run(0.05f);
    EXPECT_EQ(node->position(), Vec2(0, 0));

    auto* pulsing = make<Pulsing>();
    node->add(pulsing);
    pulsing->run(act::scaleTo(0.1f, 3));
    kit.run(0.1f);
    EXPECT_EQ(pulsing->calls, 6);
}

TEST_F(Actions, SequencesPassTimeOnWithoutDrift) {
    // A bounce of eight steps of a frame each, under frames that are three times as long.
    std::vector<Action*> steps;
    for (int i = 0; i < 8; ++i)
        steps.push_back(act::moveBy(kFrame, {0, i % 2 ? -10.0f : 10.0f}));
    steps.push_back(act::call([&] { log += "landed "; }));
    node->run(act::sequence(steps));
    for (int i = 0; i < 2; ++i)
        kit.frame(3 * kFrame);
    EXPECT_EQ(log, "");
    kit.frame(3 * kFrame);
    EXPECT_EQ(log, "landed ");
    EXPECT_NEAR(node->position().y, 0, 0.001);

    // A loop keeps true time; one without duration makes one round in each frame.
    int rounds = 0, spins = 0;
    node->run(act::forever(act::sequence({act::delay(0.1f), act::call([&] { ++rounds; })})));
    node->run(act::forever(act::call([&] { ++spins; })));
    kit.run(10);
    EXPECT_EQ(rounds, 100);
    EXPECT_EQ(spins, 600);
    node->stopAll();

    // Repeats, and parts that run together until the longest is over.
    int calls = 0;
    node->run(act::sequence({act::together({act::repeat(act::call([&] { ++calls; }), 3), act::delay(0.1f)}),
                             act::call([&] { log = "after " + std::to_string(calls); })}));
    kit.run(0.1f - kFrame);
    EXPECT_EQ(log, "landed ");
    kit.frame();
    EXPECT_EQ(log, "after 3");
}

// Five moments of a jump with an easing, one picture.
TEST_F(Actions, AStripOfAJump) {
    node->setPosition(100, 100);
    node->run(act::together({act::jumpTo(1, {900, 100}, 400, 1), act::rotateBy(1, 360)}));
    for (int i = 0; i < 5; ++i) {
        auto* trace = make<ColorLayer>(Color4B(255, static_cast<uint8_t>(50 * i), 0), Size{100, 100});
        trace->setPosition(node->position());
        trace->setRotation(node->rotation());
        kit.scene()->add(trace);
        kit.run(0.25f);
    }
    EXPECT_EQ(kit.scene()->children().at(3)->position(), Vec2(500, 500));
    EXPECT_TRUE(kit.savePicture(inBuild("pictures/jump.png")));
}

TEST_F(Actions, MayStopThemselvesAndRemoveTheirNodes) {
    constexpr int kTag = 7;
    Action* action = act::sequence({act::call([&] {
                                        log += "a ";
                                        node->stop(kTag);
                                    }),
                                    act::call([&] { log += "never "; })});
    action->setTag(kTag);
    node->run(action);
    EXPECT_TRUE(node->runs(kTag));
    kit.frame();
    EXPECT_FALSE(node->runs(kTag));

    // A child that removes its parent from its own step, then two that were due in the same frame.
    auto* child = make<Node>();
    node->add(child);
    child->run(act::sequence({act::call([&] {
                                  log += "b ";
                                  node->leaveParent();
                              }),
                              act::call([&] { log += "never "; })}));
    node->run(act::call([&] { log += "never "; }));
    kit.scene()->run(act::call([&] { log += "c "; }));
    kit.frame();
    EXPECT_EQ(log, "a b c ");
    EXPECT_EQ(ActionRunner::count(), 0u);
}

TEST_F(Actions, GoOnUnderANewParent) {
    auto* other = make<Node>();
    kit.scene()->add(other);
    node->run(act::sequence({act::delay(0.05f), act::call([&] {
                                 const Ptr<Node> held(node);
                                 node->leaveParent(false);
                                 other->add(node.get());
                             }),
                             act::moveTo(0.1f, {9, 9})}));
    kit.run(0.2f);
    EXPECT_EQ(node->parent(), other);
    EXPECT_EQ(node->position(), Vec2(9, 9));
}

TEST_F(Actions, CanBeKeptAndRunAgain) {
    const Ptr<Action> kept = act::sequence({act::moveBy(0.05f, {10, 0}), act::call([&] { log += "x"; })});
    auto* second = make<Node>();
    kit.scene()->add(second);
    node->run(kept.get());
    second->run(kept.get()); // still busy: a clone
    EXPECT_TRUE(logHas("cloned"));
    kit.run(0.05f);
    EXPECT_EQ(second->position(), Vec2(10, 0));
    node->run(kept.get());
    kit.run(0.05f);
    EXPECT_NEAR(node->position().x, 20, 0.001);
    EXPECT_EQ(log, "xxx");
    EXPECT_EQ(kept->refCount(), 1);
}

TEST(Easing, StartsAndEndsExactly) {
    const struct {
        Ease ease;
        float parameter, half;
    } cases[] = {
        {Ease::SineIn, 0, 0.2929f},
        {Ease::SineOut, 0, 0.7071f},
        {Ease::SineInOut, 0, 0.5f},
        {Ease::BackIn, 0, -0.0877f},
        {Ease::BackOut, 0, 1.0877f},
        {Ease::BackInOut, 0, 0.5f},
        {Ease::In, 3, 0.125f},
        {Ease::Out, 3, 0.875f},
        {Ease::ElasticOut, 0.3f, 1.0156f},
        {Ease::ElasticOut, 0.5f, 0.9688f},
    };
    for (const auto& [ease, parameter, half] : cases) {
        SCOPED_TRACE(static_cast<int>(ease));
        EXPECT_EQ(eased(ease, 0, parameter), 0);
        EXPECT_EQ(eased(ease, 1, parameter), 1);
        EXPECT_NEAR(eased(ease, 0.5f, parameter), half, 0.0001);
    }
}

TEST_F(Actions, EasingsNestAndWrapCombinations) {
    node->run(act::ease(Ease::SineOut, act::ease(Ease::BackOut, act::moveTo(0.1f, {100, 0}))));
    float furthest = 0;
    for (int i = 0; i < 6; ++i) {
        kit.frame();
        furthest = std::max(furthest, node->position().x);
    }
    EXPECT_GT(furthest, 105);
    EXPECT_EQ(node->position(), Vec2(100, 0));

    node->run(
        act::ease(Ease::In, act::sequence({act::moveBy(0.1f, {100, 0}), act::moveBy(0.1f, {0, 100})}), 2));
    kit.run(0.1f); // a quarter of the whole way
    EXPECT_NEAR(node->position().x, 150, 0.1);
    kit.run(0.1f);
    EXPECT_NEAR(node->position().x, 200, 0.01);
    EXPECT_NEAR(node->position().y, 100, 0.01);
}
