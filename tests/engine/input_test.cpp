#include <gtest/gtest.h>

#include "apps/folders.h"
#include "engine/events.h"
#include "engine/layer.h"
#include "engine/testkit.h"

using namespace engine;

namespace {

class Touches : public testing::Test {
protected:
    // A node whose listener claims all, or nothing, and says so.
    Node* listener(const char* name, bool claims, bool swallows = false, int z = 0) {
        auto* node = make<ColorLayer>(Color4B(255, 255, 255), Size{100, 100});
        kit.scene()->add(node, z, name);
        listen(node, name, claims, swallows);
        return node;
    }
    TouchListener* listen(Node* node, std::string name, bool claims, bool swallows = false) {
        TouchListener* made = listenForTouches(node, swallows, [this, name, claims](Touch*, Event*) {
            log += name + " ";
            return claims;
        });
        made->ended = [this, name](Touch*, Event*) { log += name + "End "; };
        made->cancelled = [this, name](Touch*, Event*) { log += name + "Gone "; };
        return made;
    }
    std::string log;
    TestKit kit;
};

} // namespace

TEST_F(Touches, GoInDrawingOrderFromTheTop) {
    Node* back = listener("back", true);
    listener("hidden", true)->setVisible(false);
    listener("deaf", false, true); // does not claim, so it cannot swallow
    Node* under = make<Node>();
    back->add(under, -1);
    listen(under, "under", true);
    listen(back, "newer", true);
    kit.tap({5, 5});
    EXPECT_EQ(log, "deaf hidden newer back under hiddenEnd newerEnd backEnd underEnd ");
}

TEST_F(Touches, ACoverLeavesOnlyTheLiftedNode) {
    for (const char* name : {"one", "two", "three"})
        listener(name, true, true);
    kit.scene()->child("two")->setGlobalZ(10);
    auto* cover = make<ColorLayer>(Color4B(0, 0, 0, 150));
    kit.scene()->add(cover);
    listen(cover, "cover", true, true);
    kit.scene()->child("one")->setPosition(0, 0);
    kit.scene()->child("two")->setPosition(200, 0);
    kit.scene()->child("three")->setPosition(400, 0);
    EXPECT_EQ(kit.pixel({250, 50}).r, 255);
    EXPECT_LT(kit.pixel({50, 50}).r, 120);
    kit.savePicture(inBuild("pictures/cover-and-lifted-node.png"));
    kit.tap({250, 50});
    EXPECT_EQ(log, "two twoEnd ");
    log.clear();
    kit.scene()->child("two")->setGlobalZ(0);
    kit.tap({250, 50});
    EXPECT_EQ(log, "cover coverEnd ");
}

TEST_F(Touches, SwallowingIsReadAfterTheHandler) {
    Node* below = listener("below", true);
    Node* top = make<Node>();
    kit.scene()->add(top);
    TouchListener* hole = listen(top, "hole", true);
    hole->began = [&](Touch* touch, Event* event) {
        hole->swallows = touch->point().x > 50;
        EXPECT_EQ(event->target(), top);
        return true;
    };
    kit.tap({5, 5});
    kit.tap({500, 5});
    EXPECT_EQ(log, "below holeEnd belowEnd holeEnd ");
    below->leaveParent();
}

TEST_F(Touches, EachFingerGoesItsOwnWay) {
    listener("pane", true, true);
    kit.down({5, 5}, 0);
    kit.down({50, 50}, 1);
    kit.up({5, 5}, 0);
    int keys = 0;
    listenForKeys(kit.scene(), [&](Key, Event*) { ++keys; });
    Input::key(Key::Back);
    Input::touch(Input::Phase::Began, 2, {5, 5});
    kit.app().goToBackground();
    EXPECT_EQ(log, "pane pane paneEnd paneGone ");
    kit.app().comeToForeground();
    kit.up({50, 50}, 1);
    EXPECT_EQ(log, "pane pane paneEnd paneGone ");
    EXPECT_EQ(keys, 1) << "only touches are lost";
}

TEST_F(Touches, ANodeThatLeavesLosesItsTouch) {
    Node* first = listener("first", true);
    Node* second = listener("second", true);
    const Ptr<Node> held(first);
    kit.down({5, 5});
    first->leaveParent(false);
    kit.scene()->add(first);                              // comes back, but the touch is gone
    TouchListener* newcomer = listen(first, "new", true); // starts with the next touch
    kit.up({5, 5});
    EXPECT_EQ(log, "second first secondEnd ");

    // A handler that removes the node of the next one.
    log.clear();
    newcomer->began = [&](Touch*, Event*) {
        second->leaveParent();
        return false;
    };
    kit.tap({5, 5});
    EXPECT_EQ(log, "first firstEnd ");
}

TEST_F(Touches, PrioritiesComeBeforeAndAfterTheTree) {
    Node* node = listener("tree", true);
    listen(node, "last", true)->priority = 1;
    listen(node, "first", true)->priority = -1;
    kit.down({5, 5});
    EXPECT_EQ(log, "first tree last ");
}

TEST_F(Touches, KeysAndNamedEventsReachAll) {
    for (const char* name : {"a", "b"}) {
        auto* node = make<Node>();
        kit.scene()->add(node, 0, name);
        listenForKeys(node, [this](Key key, Event* event) {
            log += event->target()->name() + std::to_string(static_cast<int>(key)) + " ";
        });
    }
    kit.key(Key::Back);
    kit.key(Key::Home);
    EXPECT_EQ(log, "b6 a6 b21 a21 ");

    log.clear();
    NamedEvents::dispatch("DONE");
    NamedEvents::listen("DONE", 2, [this](std::string_view) { log += "2"; });
    NamedEvents::listen("DONE", 1, [this](std::string_view name) {
        log += "1";
        NamedEvents::removeAll(name);
    });
    NamedEvents::dispatch("DONE");
    NamedEvents::dispatch("DONE");
    EXPECT_EQ(log, "1");
}
