/*
 * Checks the node tree: turning points between local and world space, drawing under position,
 * rotation and scale, places that depend on the parent, calls on entering and leaving, the order
 * of children, and opacity. Each test builds its own TestKit and hangs nodes in the kit's scene,
 * or keeps them outside where being on stage must not matter. Witness nodes append to a string
 * that the test owns, so the order of calls is compared as plain text.
 */
#include <gtest/gtest.h>

#include "apps/folders.h"
#include "base/log.h"
#include "engine/counters.h"
#include "engine/layer.h"
#include "engine/testkit.h"

using namespace engine;

namespace {

// Writes down what happens to it.
class Witness : public Node {
public:
    explicit Witness(std::string* log = nullptr)
        : m_log(log) {}
    // Called by make with its arguments. The log must be set before the node enters or leaves,
    // since both write through the pointer unchecked.
    bool init(std::string_view name, std::string* log) {
        setName(name);
        m_log = log;
        return true;
    }
    // The name is written before Node::onEnter brings in the children, so a parent stands ahead of
    // them in the log. The hook runs last, when the children have entered.
    void onEnter() override {
        *m_log += name() + "+ ";
        Node::onEnter();
        if (atEnter) atEnter();
    }
    // The hook runs first, so whatever it causes is logged ahead of this node's own minus sign.
    // The children leave in Node::onExit, after their parent has been written down.
    void onExit() override {
        if (atExit) atExit();
        *m_log += name() + "- ";
        Node::onExit();
    }
    std::function<void()> atEnter, atExit;

private:
    std::string* m_log;
};

} // namespace

TEST(Node, PointsGoToTheWorldAndBack) {
    TestKit kit;
    auto* parent = make<Node>();
    parent->setPosition(100, 200);
    parent->setRotation(90);
    parent->setScale(2);
    auto* child = make<Node>();
    child->setPosition(10, 0);
    parent->add(child);

    // Rotation is clockwise with y pointing up: (10, 0) is scaled to (20, 0), turned to (0, -20)
    // and moved by (100, 200), which gives (100, 180).
    const Vec2 world = child->toWorld({0, 0}); // off stage, too
    EXPECT_NEAR(world.x, 100, 0.001);
    EXPECT_NEAR(world.y, 180, 0.001);
    const Vec2 back = child->toLocal({100, 180});
    EXPECT_NEAR(back.length(), 0, 0.001);

    auto* mirrored = make<Node>();
    mirrored->setContentSize({100, 50});
    mirrored->setScaleX(-1);
    EXPECT_EQ(mirrored->toWorld({10, 5}), Vec2(-10, 5));
    // Mirroring about x = 0 puts the box from -100 to 0; its width stays positive.
    EXPECT_EQ(mirrored->box(), Rect(-100, 0, 100, 50));
    mirrored->setScaleX(1);
    mirrored->setTurn(180); // about the upright axis: the same look
    EXPECT_NEAR(mirrored->toWorld({10, 5}).x, -10, 0.001);

    // A scale of 0 cannot be undone, so the answer has to be a point far away instead of one that
    // could count as inside.
    mirrored->setScale(0);
    const Vec2 far = mirrored->toLocal({3, 4});
    EXPECT_GT(far.length(), 100000) << "a flat node has no inside";
}

// A square in each of the ways that a place can be given.
TEST(Node, PlacesAsSeen) {
    TestKit kit(400, 400);
    // The size of one window pixel in design units. Multiplying by it lets the test give places
    // and sizes in pixels, whatever the design size is.
    const float unit = 1 / Screen::scale();
    // The carrier is what gets moved, turned and scaled, so the drawing has to take all of it over
    // from the parent, and the pivot is the carrier's own origin.
    const auto square = [&](Color4B color) {
        auto* made = make<ColorLayer>(color, Size{60 * unit, 30 * unit});
        auto* carrier = make<Node>();
        carrier->add(made);
        kit.scene()->add(carrier);
        return carrier;
    };
    const auto at = [&](float x, float y) { return kit.pixel(Vec2{x, y} * unit); };
    square({255, 0, 0})->setPosition(Vec2{100, 100} * unit);
    Node* turned = square({0, 255, 0});
    turned->setPosition(Vec2{100, 90} * unit);
    turned->setRotation(90);
    Node* mirrored = square({0, 0, 255});
    mirrored->setPosition(Vec2{90, 100} * unit);
    mirrored->setScaleX(-1);
    Node* large = square({255, 255, 0});
    large->setPosition(Vec2{200, 200} * unit);
    large->setRotation(-45);
    large->setScale(2);
    // Each point lies near a far corner, so a wrong turn or mirror misses it. Red covers 100 to
    // 160 by 100 to 130. Green, turned clockwise, covers 100 to 130 by 30 to 90. Blue covers 30 to
    // 90 by 100 to 130.
    EXPECT_EQ(at(155, 125), Color4B(255, 0, 0));
    EXPECT_EQ(at(125, 35), Color4B(0, 255, 0));
    EXPECT_EQ(at(35, 125), Color4B(0, 0, 255));
    // The large one measures 120 x 60 along its diagonal axes. This point is about 49 along and 92
    // across, so outside; the next is about 85 along and 28 across, so inside.
    EXPECT_EQ(at(170, 300), Color4B(0, 0, 0));
    EXPECT_EQ(at(240, 280), Color4B(255, 255, 0));
    kit.savePicture(inBuild("pictures/places.png"));
}

TEST(Node, FractionPlacesFollowTheParentUntilAPlaceIsSet) {
    TestKit kit;
    auto* parent = make<Node>();
    parent->setContentSize({100, 100});
    auto* child = make<Node>();
    // Given before there is a parent, and worked out from the parent's size: half of 100 and all
    // of 100 give (50, 100), later half of 400 and all of 60 give (200, 60).
    child->setPositionInParent({0.5f, 1});
    parent->add(child);
    EXPECT_EQ(child->position(), Vec2(50, 100));
    parent->setContentSize({400, 60});
    EXPECT_EQ(child->position(), Vec2(200, 60));
    child->setPosition(1, 2);
    parent->setContentSize({10, 10});
    EXPECT_EQ(child->position(), Vec2(1, 2));
}

TEST(Node, ALayerCoversTheWindowWhateverItsAnchor) {
    TestKit kit(540, 960);
    auto* cover = make<ColorLayer>(Color4B(0, 200, 0));
    cover->setAnchor({0.5f, 0.5f});
    kit.scene()->add(cover);
    const Size size = Screen::size();
    for (const Vec2 at : {Vec2{1, 1}, Vec2{size.width - 2, size.height - 2}})
        EXPECT_EQ(kit.pixel(at), Color4B(0, 200, 0));
    // At half size about its middle the layer covers only the central half of the window, so the
    // corner turns black while the centre stays green.
    cover->setScale(0.5f); // the anchor is the pivot
    EXPECT_EQ(kit.pixel({1, 1}), Color4B(0, 0, 0));
    EXPECT_EQ(kit.pixel({size.width / 2, size.height / 2}), Color4B(0, 200, 0));
    cover->setContentSize({0, 0});
    EXPECT_EQ(kit.pixel({size.width / 2, size.height / 2}), Color4B(0, 0, 0));
}

TEST(Node, EntersAndLeavesOnceAndInOrder) {
    // Declared before the kit and so destroyed after it: a witness that leaves while the kit is
    // torn down can still write here.
    std::string log;
    TestKit kit;
    auto* parent = make<Witness>("p", &log);
    auto* a = make<Witness>("a", &log);
    auto* b = make<Witness>("b", &log);
    parent->add(a);
    parent->add(b);
    // Adding to a parent that is off stage enters nobody.
    EXPECT_EQ(log, "");
    kit.scene()->add(parent);
    EXPECT_EQ(log, "p+ a+ b+ ");

    log.clear();
    parent->leaveParent();
    EXPECT_EQ(log, "p- a- b- ");
    parent->leaveParent(); // without a parent: nothing
    EXPECT_EQ(log, "p- a- b- ");
}

TEST(Node, WhatALeavingNodeOpensDoesNotEnterADyingScene) {
    std::string log;
    TestKit kit;
    auto* popup = make<Witness>("popup", &log);
    kit.scene()->add(popup);
    // Runs inside popup's onExit before its name is written, hence "next+" ahead of "popup-".
    popup->atExit = [&] { kit.scene()->add(make<Witness>("next", &log)); };

    log.clear();
    popup->leaveParent(); // the scene stays: the next one opens
    EXPECT_EQ(log, "next+ popup- ");

    auto* last = static_cast<Witness*>(kit.scene()->child("next"));
    last->atExit = [&] { kit.scene()->add(make<Witness>("late", &log)); };
    log.clear();
    // Now the scene itself is leaving. The "late" node is added during that, and neither "late+"
    // nor "late-" may appear.
    Stage::replace(make<Scene>());
    kit.frame();
    EXPECT_EQ(log, "next- ");
}

TEST(Node, SurvivesEveryRemovalFromInside) {
    std::string log;
    TestKit kit;
    // A child that removes itself, one that removes all, one that removes the parent while entering.
    auto* parent = make<Witness>("p", &log);
    auto* self = make<Witness>("self", &log);
    self->atEnter = [=] { self->leaveParent(); };
    auto* end = make<Witness>("end", &log);
    end->atEnter = [=] { parent->leaveParent(); };
    auto* after = make<Witness>("after", &log);
    for (Node* node : {self, end, after})
        parent->add(node);
    kit.scene()->add(parent);
    // "self" leaves within its own entering and is not told again when the parent goes. "end"
    // takes the parent away, so "p-" comes before "end-". The loop must then stop: "after" never
    // entered, so it logs neither sign.
    EXPECT_EQ(log, "p+ self+ self- end+ p- end- ");
    kit.frame();

    // Exits that remove and add siblings while all are removed.
    log.clear();
    auto* a = make<Witness>("a", &log);
    auto* b = make<Witness>("b", &log);
    kit.scene()->add(a);
    kit.scene()->add(b);
    // While all children are being removed, this takes out a sibling whose turn has not come and
    // adds a new one. b must leave only once, and c, which was not there at the start, stays as
    // the single child.
    a->atExit = [&] {
        b->leaveParent();
        kit.scene()->add(make<Witness>("c", &log));
    };
    log.clear();
    kit.scene()->removeChildren();
    EXPECT_EQ(log, "b- c+ a- ");
    EXPECT_EQ(kit.scene()->children().size(), 1u);
}

TEST(Node, ALiftedChildGoesBackToItsPlace) {
    TestKit kit;
    for (const char* name : {"a", "b", "c"})
        kit.scene()->add(make<Node>(), 0, name);
    Node* lifted = kit.scene()->child("a");
    lifted->setZ(5);
    kit.frame();
    EXPECT_EQ(kit.scene()->children().back().get(), lifted);
    // The list now reads b, c, a. A stable sort by z alone would leave a at the end; it returns to
    // the front only because ties are settled by the order of adding.
    lifted->setZ(0);
    kit.frame();
    EXPECT_EQ(kit.scene()->children().front().get(), lifted) << "equal ones stand in the order of adding";
}

TEST(Node, AStillFrameTouchesNothing) {
    TestKit kit;
    kit.app().setDrawing(true);
    auto* mover = make<Node>();
    for (int i = 0; i < 50; ++i) {
        auto* group = make<Node>();
        // Mixed z values, 0, 1, 2 and again 0, give the first frame something to sort. The
        // counters are copied after that frame, when the new nodes have settled.
        kit.scene()->add(group, i % 3);
        for (int k = 0; k < 10; ++k)
            group->add(make<Node>());
    }
    kit.scene()->add(mover);
    mover->add(make<Node>());
    kit.frame();
    const Counters before = counters;
    kit.run(0.1f);
    EXPECT_EQ(counters.movedNodes, before.movedNodes);
    EXPECT_EQ(counters.sorts, before.sorts);

    mover->setPosition(5, 5); // itself and its child, not its siblings
    kit.frame();
    EXPECT_EQ(counters.movedNodes, before.movedNodes + 2);
}

TEST(Node, ATreeCanBeWrittenDown) {
    TestKit kit;
    auto* panel = make<Node>();
    panel->setPosition(10, 20);
    panel->setContentSize({300, 200});
    panel->setScale(0.5f);
    kit.scene()->add(panel, 2, "panel");
    // A child with negative z is written before its parent, as it is drawn behind it, and the
    // others after. The opacity of 150 comes from the alpha of the colour.
    panel->add(make<ColorLayer>(Color4B(0, 0, 0, 150), Size{5, 5}), -1, "shade");
    panel->add(make<Node>(), 0, "title");
    panel->child("title")->setVisible(false);
    EXPECT_EQ(TestKit::dump(*panel), "  ColorLayer 'shade' (0, 0) 5 x 5 opacity 150 z -1\n"
                                     "Node 'panel' (10, 20) 300 x 200 scale 0.5 z 2\n"
                                     "  Node 'title' (0, 0) 0 x 0 hidden\n");
}

TEST(Node, OpacityReachesChildrenOnlyWhereAsked) {
    TestKit kit(108, 192);
    auto* parent = make<Node>();
    parent->setOpacity(0);
    parent->add(make<ColorLayer>(Color4B(255, 0, 0), Size{100, 100}));
    kit.scene()->add(parent);
    // An opacity of 0 on the parent leaves the child fully red until passing it on is switched on.
    EXPECT_EQ(kit.pixel({50, 50}).r, 255);
    parent->setPassOpacity(true);
    EXPECT_EQ(kit.pixel({50, 50}).r, 0);
}
