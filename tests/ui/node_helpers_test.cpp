#include <gtest/gtest.h>

#include "engine/input.h"
#include "engine/testkit.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/SorbelMatchDirector.h"

using namespace engine;

namespace {

TEST(NodeHelpersTest, blocksAllTouches) {
    TestKit kit;
    int touches = 0;
    listenForTouches(kit.scene(), false, [&](Touch*, Event*) { return ++touches > 0; });
    SorbelMatchDirector::getInstance()->setGameTouchEnable(true);
    SorbelMatchDirector::getInstance()->setGameTouchEnable(false);
    SorbelMatchDirector::getInstance()->setGameTouchEnable(false);
    kit.tap({100, 100});
    EXPECT_EQ(touches, 0);
    SorbelMatchDirector::getInstance()->setGameTouchEnable(true);
    kit.tap({100, 100});
    EXPECT_EQ(touches, 1);

    auto* layer = make<Node>();
    kit.scene()->add(layer);
    SorbelMatchCommon::addTouchSwallow(layer);
    kit.tap({100, 100});
    EXPECT_EQ(touches, 1);
}

TEST(NodeHelpersTest, movesNodesToOtherParents) {
    TestKit kit;
    auto* from = make<Node>();
    from->setPosition(100, 50);
    from->setScale(2);
    auto* to = make<Node>();
    to->setPosition(30, 30);
    to->setRotation(90);
    auto* node = make<Node>();
    node->setPosition(10, 10);
    int calls = 0;
    node->every(0.1f, "still counts", [&](float) { ++calls; });
    kit.scene()->add(from);
    kit.scene()->add(to);
    from->add(node, 5);

    SorbelMatchCommon::switchNodeParent(node, to);
    EXPECT_EQ(node->parent(), to);
    const Vec2 place = to->toWorld(node->position());
    EXPECT_NEAR(place.x, 120, 0.01f);
    EXPECT_NEAR(place.y, 70, 0.01f);
    kit.run(0.5f);
    EXPECT_GT(calls, 0);
}

} // namespace
