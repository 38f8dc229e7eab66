#include <cmath>
#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "apps/folders.h"
#include "base/files.h"
#include "engine/screen.h"
#include "engine/testkit.h"
#include "tests/base/folder.h"
#include "ui/nodes/CircleMoveTo.h"
#include "ui/nodes/ElasticSprite.h"
#include "ui/nodes/KqrGlobal.h"
#include "ui/nodes/ShaderBase.h"
#include "ui/nodes/SwallowTouchLayer.h"

using namespace engine;

namespace {

TEST(SwallowTouchLayerTest, letsOnlyTouchesInsidePass) {
    TestKit kit;
    int touches = 0;
    listenForTouches(kit.scene(), false, [&](Touch*, Event*) { return ++touches > 0; });
    SwallowTouchLayer* guard = SwallowTouchLayer::create(Size{100, 100});
    guard->setPosition(200, 200);
    kit.scene()->add(guard);
    kit.tap({250, 250});
    EXPECT_EQ(touches, 1);
    kit.tap({50, 50});
    kit.tap({250, 350});
    EXPECT_EQ(touches, 1);

    guard->setContentSize({0, 0});
    kit.tap({200, 200});
    EXPECT_EQ(touches, 1);
    guard->leaveParent();
    kit.tap({50, 50});
    EXPECT_EQ(touches, 2);
    EXPECT_EQ(SwallowTouchLayer::create(Color4B(1, 2, 3, 150))->opacity(), 150);
}

TEST(ElasticSpriteTest, breathesAroundItsScale) {
    TestKit kit;
    auto* sprite = ElasticSprite::createWithSpriteFrame(Frames::get("any"));
    sprite->setScale(2);
    sprite->setBounceAmplitude(0.1f);
    kit.scene()->add(sprite);
    float least = 9, most = 0;
    for (int i = 0; i < 240; ++i) {
        kit.frame();
        least = std::min(least, sprite->scaleX());
        most = std::max(most, sprite->scaleX());
        EXPECT_NEAR(std::hypot(sprite->scaleX() - 2.1f, sprite->scaleY() - 2.1f), 0.1f, 0.001f);
    }
    EXPECT_NEAR(least, 2, 0.001f);
    EXPECT_NEAR(most, 2.2f, 0.001f);
    sprite->setBounceEnable(false);
    const float shown = sprite->scaleX();
    kit.run(0.3f);
    EXPECT_EQ(sprite->scaleX(), shown);
    EXPECT_FALSE(ElasticSprite::createWithSpriteFrameName("missing"));
    EXPECT_FALSE(ElasticSprite::create("missing.png"));
}

TEST(CircleMoveToTest, carriesClockwise) {
    TestKit kit;
    auto* node = make<Node>();
    node->setPosition(0, 100);
    node->setRotation(10);
    kit.scene()->add(node);
    node->run(CircleMoveTo::create(1, {0, 0}, 90));
    kit.run(1.1f);
    EXPECT_NEAR(node->position().x, 100, 0.01f);
    EXPECT_NEAR(node->position().y, 0, 0.01f);
    EXPECT_FLOAT_EQ(node->rotation(), 100);
}

// A backdrop, a swollen picture on it, and one that has gone a quarter of a circle; for people to look at
// too.
TEST(NodesTest, areDrawn) {
    Screen::setDesign(400, 400, Screen::Keep::Width);
    TestKit kit(400, 400);
    kit.scene()->add(SwallowTouchLayer::create(Color4B(0, 0, 255, 255)));
    const Ptr<Image> image = Image::create(40, 40, {255, 0, 0});
    const Ptr<Texture2D> red = make<Texture2D>(image.get());

    auto* elastic = make<ElasticSprite>(red.get());
    elastic->setBounceAmplitude(0.5f);
    elastic->setPosition(200, 200);
    kit.scene()->add(elastic);
    auto* turning = make<Sprite>(red.get());
    turning->setPosition(200, 350);
    kit.scene()->add(turning);
    turning->run(CircleMoveTo::create(0.5f, {200, 200}, 90));
    kit.run(0.6f);

    std::filesystem::create_directories(inBuild("pictures"));
    EXPECT_TRUE(kit.savePicture(inBuild("pictures/core-nodes.png")));
    EXPECT_EQ(kit.pixel({10, 10}), Color4B(0, 0, 255));
    EXPECT_EQ(kit.pixel({200, 228}), Color4B(255, 0, 0)); // beyond the natural size of 20 to each side
    EXPECT_EQ(kit.pixel({350, 200}), Color4B(255, 0, 0));
    EXPECT_EQ(kit.pixel({200, 350}), Color4B(0, 0, 255));
}

TEST(ShaderBaseTest, needsItsFile) {
    const TestFolder folder;
    Files::setPackageRoot(folder.path);
    ShaderBase shader;
    EXPECT_FALSE(shader.initGLProgramState("grey.fsh"));
    std::ofstream(folder.path + "wave.fsh") << "void main() { gl_FragColor = vec4(1.0); }";
    EXPECT_TRUE(shader.initGLProgramState("wave.fsh"));
    EXPECT_EQ(shader.getGLProgramState()->program(), "wave.fsh");
}

TEST(KqrGlobalTest, findsWhenAPointMeetsAnEllipse) {
    const struct {
        Vec2 point, motion, ellipseMotion;
        float angle;
        bool hits;
        float time;
    } cases[] = {
        {{-10, 0}, {16, 0}, {0, 0}, 0, true, 0.5f}, // the long axis reaches to -2
        {{-10, 0}, {8, 0}, {-8, 0}, 0, true, 0.5f},
        {{-10, 0}, {18, 0}, {0, 0}, 90, true, 0.5f}, // upright it reaches to -1
        {{-10, 0}, {7, 0}, {0, 0}, 0, false, 0},     // too slow
        {{-10, 0}, {-16, 0}, {0, 0}, 0, false, 0},
        {{-10, 3}, {20, 0}, {0, 0}, 0, false, 0},
        {{1, 0}, {50, 0}, {0, 0}, 0, true, 0}, // inside already
        {{1, 0}, {3, 3}, {3, 3}, 0, true, 0},
        {{0, 1.5f}, {0, 0}, {0, 0}, 0, false, 0},
    };
    for (const auto& [point, motion, ellipseMotion, angle, hits, time] : cases) {
        float hitTime = -1;
        EXPECT_EQ(KqrGlobal::movingPointHitMovingEllipse(point, motion, {0, 0}, 2, 1, angle, ellipseMotion,
                                                         hitTime),
                  hits);
        EXPECT_NEAR(hitTime, time, 0.0001f);
    }
}

TEST(KqrGlobalTest, measuresTheScreen) {
    TestKit kit;
    const KqrGlobal& global = *KqrGlobal::shared();
    EXPECT_EQ(global.visibleSize, Screen::visible().size);
    EXPECT_EQ(global.visibleCenter.y * 2, global.visibleOrigin.y * 2 + global.visibleSize.height);
    EXPECT_FLOAT_EQ(global.scaleFactor, global.visibleSize.width / 1365);
}

} // namespace
