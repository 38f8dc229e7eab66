/*
 * Checks how the design size follows from the shape of the window, and how pixels map to scene
 * points after a resize. An app with its own launch rule is handed to the TestKit. Each shape is
 * drawn in a small window first, then the real size is set and the launch rule called again by
 * hand, without drawing.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "apps/fonts.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/testkit.h"

using namespace engine;

namespace {

// The rule of the phone game: tall screens keep the width, all others the height.
class TallScreenApp : public App {
public:
    // The limit lies just above 1920 / 1080 = 1.77778, so that shape keeps the height. 1080 x 1921
    // gives 1.7787 and keeps the width. For 1440 x 3200 the height becomes 3200 * 1080 / 1440 =
    // 2400; for 1536 x 2048 the width becomes 1536 * 1920 / 2048 = 1440.
    bool onLaunch() override {
        const Size frame = Screen::frame();
        const bool tall = frame.height / frame.width > 1.7778f;
        Screen::setDesign(1080, 1920, tall ? Screen::Keep::Width : Screen::Keep::Height);
        return true;
    }
};

} // namespace

// Drawn in small windows of the same shape: the large ones cost seconds. What depends on the real size is
// asked without a picture.
TEST(Screen, DesignFollowsTheFrameAndReachesItsEdges) {
    usePacksFonts();
    const struct {
        // Must divide both sides without a rest, or the small window has another shape. 1921 / 4
        // would be cut to 480, and 270 x 480 is no longer a tall screen, so that case is drawn in
        // full.
        int width, height, drawnAt; // drawn at this part of the size
        Size design;
    } cases[] = {
        {1080, 1920, 4, {1080, 1920}}, {720, 1280, 4, {1080, 1920}},  {1080, 1921, 1, {1080, 1921}},
        {1080, 2340, 4, {1080, 2340}}, {1440, 3200, 4, {1080, 2400}}, {1536, 2048, 4, {1440, 1920}},
    };
    for (const auto& [width, height, drawnAt, design] : cases) {
        SCOPED_TRACE(testing::Message() << width << " x " << height);
        const int right = width / drawnAt - 1, bottom = height / drawnAt - 1;
        TestKit kit(right + 1, bottom + 1, std::make_unique<TallScreenApp>());
        ASSERT_EQ(Screen::size(), design);
        EXPECT_EQ(kit.scene()->contentSize(), design);

        const Size corner{60, 60};
        const Vec2 far{design.width - corner.width, design.height - corner.height};
        for (const Vec2 at : {Vec2{0, 0}, Vec2{far.x, 0}, Vec2{0, far.y}, far}) {
            auto* square = make<ColorLayer>(Color4B(255, 0, 0), corner);
            square->setPosition(at);
            kit.scene()->add(square);
        }
        auto* title = make<Label>("in the middle", "", 100.0f);
        title->setAnchor({0.5f, 0.5f});
        title->setPositionInParent({0.5f, 0.5f});
        kit.scene()->add(title, -1);
        const Ptr<Image> picture = kit.picture();
        ASSERT_TRUE(picture);
        // The outermost pixel in each corner must be red, so neither a bar nor a gap of one pixel
        // is let through.
        for (const int x : {0, right})
            for (const int y : {0, bottom})
                EXPECT_EQ(picture->pixel(x, y), Color4B(255, 0, 0)) << x << " " << y;
        std::filesystem::create_directories(inBuild("pictures"));
        EXPECT_TRUE(picture->savePng(
            inBuild("pictures/screen-" + std::to_string(width) + "x" + std::to_string(height) + ".png")));

        Screen::setFrame(width, height);
        kit.app().onLaunch();
        EXPECT_EQ(Screen::size(), design);
        const Rect drawn = Screen::viewport(); // whole pixels of it are drawn
        EXPECT_EQ(static_cast<int>(drawn.minX()), 0);
        EXPECT_EQ(static_cast<int>(drawn.minY()), 0);
        EXPECT_EQ(static_cast<int>(drawn.size.width), width);
        EXPECT_EQ(static_cast<int>(drawn.size.height), height);
    }
}

TEST(Screen, AResizedFrameShowsTheWholeSceneBetweenBars) {
    TestKit kit(108, 192, std::make_unique<TallScreenApp>());
    // The design stays as launched and is fitted in whole: 480 / 1920 = 0.25 makes it 270 wide,
    // leaving bars of (1000 - 270) / 2 = 365. Pixels count from the top, so y = 480 is the scene's
    // lower edge.
    Screen::resizeFrame(1000, 480);
    EXPECT_EQ(Screen::size(), Size(1080, 1920));
    EXPECT_EQ(Screen::fromPixels(365, 480), Vec2(0, 0));
    EXPECT_EQ(Screen::fromPixels(635, 0), Vec2(1080, 1920));
    // Now the width decides: 270 / 1080 = 0.25 makes the scene 480 high, with bars of 260 above
    // and below.
    Screen::resizeFrame(270, 1000);
    EXPECT_EQ(Screen::fromPixels(0, 740), Vec2(0, 0));
    EXPECT_EQ(Screen::fromPixels(270, 260), Vec2(1080, 1920));
}
