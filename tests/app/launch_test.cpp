#include "app/GameApplication.h"
#include "app/Navigation.h"
#include "app/SceneFactory.h"
#include "app/StartUp.h"
#include "core/Constants.h"
#include "engine/texture.h"
#include "gamedata/AppRecords.h"
#include "net/RequestFacts.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"
#include "ui/nodes/ScreenScale.h"

using namespace engine;

namespace {

using LaunchTest = ScreenTest;

TEST_F(LaunchTest, fitsEveryScreen) {
    const struct {
        int width, height;
        Size design;
    } screens[] = {{108, 192, {1080, 1920}},
                   {108, 234, {1080, 2340}},
                   {144, 320, {1080, 2400}},
                   {192, 256, {1440, 1920}}};
    for (const auto& screen : screens)
        earlierRun([&] {
            frameWidth = screen.width;
            frameHeight = screen.height;
            start({.loggedIn = false});
            EXPECT_EQ(Screen::size(), screen.design) << screen.width << " by " << screen.height;
            EXPECT_FLOAT_EQ(G_LongScreeScale, screen.design.height / 1920);
        });
}

TEST_F(LaunchTest, loadsEverythingAndLogsIn) {
    start();
    EXPECT_TRUE(G_DataLoadComplete);
    EXPECT_EQ(G_DataVersion, 347);
    EXPECT_NE(PublicKey, "");
    EXPECT_NE(Frames::find("Waiting_1.png"), nullptr);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(LaunchTest, tellsOfTheBackgroundOnlyOnceTheDataIsLoaded) {
    start();
    int told = 0;
    ui::listen(scene(), Msg_AppDidEnterBackground, [&] { ++told; });
    ui::listen(scene(), Msg_AppWillEnterForeground, [&] { ++told; });
    for (const bool loaded : {false, true}) {
        G_DataLoadComplete = loaded;
        kit().app().goToBackground();
        kit().app().comeToForeground();
        run(0.1);
        EXPECT_EQ(told, loaded ? 2 : 0);
    }
}

TEST_F(LaunchTest, onlyTheOutermostStartLetsTheFramesGoOn) {
    start();
    EngineLoopControl& loop = *EngineLoopControl::getInstance();
    loop.startAnimation();
    loop.stopAnimation();
    loop.stopAnimation();
    const uint32_t stopped = Stage::frame();
    loop.startAnimation();
    run(1);
    EXPECT_EQ(Stage::frame(), stopped);
    loop.startAnimation();
    run(1);
    EXPECT_EQ(Stage::frame(), stopped + 60);
}

TEST_F(LaunchTest, aTransferSwallowsTouchesAndTakesItsTime) {
    start();
    Common::SceneFactory::GetInstance()->SetCustomFactory([](const std::string& name) {
        auto* scene = make<Scene>();
        scene->setName(name);
        return scene;
    });
    changeScene(GoToHomeScene());
    run(1.3);
    EXPECT_TRUE(shows("UILoadingLayer"));
    EXPECT_FALSE(touchGetsThrough());
    run(0.3);
    EXPECT_EQ(scene()->name(), "HomeScene");
}

} // namespace
