#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "tests/ui/stage_test.h"

using namespace ui;

namespace {

constexpr Vec2 kOn{500, 500}, kOff{900, 900};

class ButtonTest : public StageTest {
protected:
    ButtonTest() {
        addFrame("button.png", 200, 100);
        list = scene().group();
        button = list.button("button.png", nullptr).at(kOn);
        button->AddTouchEventListener(
            [this](Ref*, WbxButton::TouchEventType type) { heard += "bmec"[type]; });
    }

    Ui<Node> list;
    Ui<WbxButton> button;
    std::string heard;
};

TEST_F(ButtonTest, clicksOnceWhenTheFingerLiftsInside) {
    kit.down(kOn);
    EXPECT_EQ(button->color(), engine::kGrey);
    EXPECT_THAT(engine::Audio::rehearsed(), testing::Contains(testing::HasSubstr("button.mp3")).Times(1));
    kit.move(kOff);
    EXPECT_EQ(button->color(), Color3B{});
    kit.move(kOn);
    kit.up(kOn);
    EXPECT_EQ(std::exchange(heard, ""), "bmme");

    kit.drag(kOn, kOff, 1);
    EXPECT_EQ(std::exchange(heard, ""), "bm");

    kit.down(kOn);
    engine::Input::cancelTouches();
    EXPECT_EQ(heard, "bc");
    EXPECT_EQ(button->color(), Color3B{});
}

TEST_F(ButtonTest, takesNoTouchWhileHiddenOrDisabled) {
    list.shown(false);
    kit.tap(kOn);
    list.shown(true);
    button->m_bEnable = false;
    kit.tap(kOn);
    EXPECT_EQ(heard, "");
}

TEST_F(ButtonTest, isHitInItsGivenScaleWhateverItShows) {
    button.scale(2)->setScaleX(0.1f);
    kit.tap(kOn + Vec2{195, 95});
    kit.tap(kOn + Vec2{205, 0});
    EXPECT_EQ(heard, "be");

    kit.run(1);
    float widest = 0, narrowest = 9;
    for (int i = 0; i < 90; ++i, kit.frame()) {
        widest = std::max(widest, button->scaleX());
        narrowest = std::min(narrowest, button->scaleX());
    }
    EXPECT_NEAR(narrowest, 2, 0.001);
    EXPECT_NEAR((widest - narrowest) * 200, 6.6, 0.1);
}

TEST_F(ButtonTest, givesNoClickInAListThatHasMoved) {
    for (const bool swallows : {true, false}) {
        button->setSwallowTouch(swallows);
        kit.down(kOn);
        list.at(list->position() + Vec2{0, 1});
        kit.move(kOn);
        kit.up(kOn);
        EXPECT_EQ(std::exchange(heard, ""), swallows ? "bme" : "bm");
    }
}

TEST_F(ButtonTest, inAGlidingListOnlyStopsIt) {
    const auto view = scene().add(make<ScrollView>(Size{1000, 1000}));
    view->setInnerSize({1000, 9000});
    const auto row = view.button("button.png", [this] { heard += "click"; }).inList().at(500, 8000);
    kit.drag({800, 200}, {800, 400}, 10);
    kit.run(0.1f);
    const Vec2 place = engine::TestKit::middle(*row);
    kit.tap(place);
    EXPECT_EQ(heard, "");
    kit.run(0.1f);
    EXPECT_NEAR(engine::TestKit::middle(*row).y, place.y, 0.1);
    kit.tap(place);
    EXPECT_EQ(heard, "click");
}

TEST_F(ButtonTest, aSecondFingerDoesNotGetPastTheLockThatTheFirstHasRaised) {
    int bought = 0;
    button->onClick([&] {
        ++bought;
        beginWait(list);
    });
    kit.down(kOn, 0);
    kit.down(kOn, 1);
    kit.up(kOn, 0);
    kit.up(kOn, 1);
    EXPECT_EQ(bought, 1);
}

// Whatever is touched, a finger that rested there while a lock went up has lost it.
TEST_F(ButtonTest, aRestingFingerLosesWhatALockCovers) {
    const auto plain = scene().add(make<engine::Button>()).at(kOff);
    plain->setContentSize({200, 100});
    plain->setHandler([this](engine::Button*, engine::Button::Event event) { heard += "BMRC"[int(event)]; });
    const auto pane = scene().group({300, 300}).at(0, 0).z(-1);
    onTap(pane, [this] { heard += "tap"; });

    for (const auto& [place, cancelled] : {std::pair{kOn, "bc"}, {kOff, "BC"}, {Vec2{50, 50}, ""}}) {
        kit.down(place);
        lockTouches(scene());
        unlockTouches(scene());
        kit.up(place);
        EXPECT_EQ(std::exchange(heard, ""), cancelled);
        kit.tap(place);
        EXPECT_NE(std::exchange(heard, ""), "");
    }
}

TEST_F(ButtonTest, mayRemoveItselfInItsClick) {
    button->onClick([this, text = std::string(40, 'x')] {
        list->leaveParent();
        heard = text;
    });
    kit.tap(kOn);
    EXPECT_EQ(heard.size(), 40u);
}

TEST_F(ButtonTest, isNamedByItsPath) {
    const auto close = scene().named("scene").group().named("shop").group().named("shop").group().group();
    EXPECT_EQ(WbxButton::cutPostfix(WbxButton::getButtonFullName(close.named("a.jpg.png"))),
              "scene/shop/a.jpg");
}

} // namespace
