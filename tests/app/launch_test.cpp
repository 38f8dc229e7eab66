/*
 * Starts the whole game on the test rig and checks what has to hold from the launch to the first
 * scenes: screen sizes, loaded data, background and return, scene changes and resources.
 * ScreenTest supplies the device, the server and the clock; a test calls start(), moves on with
 * toMap, toLevel or open, and lets time pass with run. Where a result must outlast the process,
 * earlierRun holds the first start and the test body makes the next one. Resources that couldn't
 * be found are gathered along the way and fail a test at its end.
 */
#include <sqlite3.h>
#include <zip.h>

#include <set>

#include "app/GameApplication.h"
#include "app/Navigation.h"
#include "app/SceneFactory.h"
#include "app/StartUp.h"
#include "apps/folders.h"
#include "base/files.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/audio.h"
#include "engine/texture.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "net/RequestFacts.h"
#include "storage/BuildKeys.h"
#include "store/IapManager.h"
#include "tests/base/folder.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"
#include "ui/UiUtils.h"
#include "ui/nodes/ScreenScale.h"
#include "ui/resources/AutoResourceLoader.h"

using namespace engine;

namespace {

// The pack's configuration archive, changed by a statement.
std::string configurationAfter(const char* sql) {
    constexpr char kEntry[] = "sorbelmatch_game.sqlite";
    const TestFolder folder;
    const std::string database = folder.path + kEntry, archive = folder.path + "changed.db";

    zip_t* packed = zip_open(inBuild("pack/data/sorbelmatch_game.db").c_str(), ZIP_RDONLY, nullptr);
    zip_stat_t entry;
    zip_stat(packed, kEntry, 0, &entry);
    // Sized from the entry's record, so that a single read takes the whole database.
    std::string bytes(entry.size, '\0');
    zip_file_t* file = zip_fopen_encrypted(packed, kEntry, 0, ArchivePassword);
    zip_fread(file, bytes.data(), bytes.size());
    zip_fclose(file);
    zip_close(packed);
    Files::write(database, bytes);

    sqlite3* connection = nullptr;
    sqlite3_open(database.c_str(), &connection);
    EXPECT_EQ(sqlite3_exec(connection, sql, nullptr, nullptr, nullptr), SQLITE_OK);
    // Closed before packing, so that the file libzip reads is complete.
    sqlite3_close(connection);

    zip_t* changed = zip_open(archive.c_str(), ZIP_CREATE, nullptr);
    // Only the path is noted here. libzip reads the database in zip_close, so the file has to stay
    // until then.
    const auto index = zip_file_add(changed, kEntry, zip_source_file(changed, database.c_str(), 0, 0), 0);
    zip_file_set_encryption(changed, index, ZIP_EM_TRAD_PKWARE, ArchivePassword);
    zip_close(changed);
    return Files::readText(archive);
}

class LaunchTest : public ScreenTest {
protected:
    // Puts scenes that have nothing but a name in place of the real ones. Tests of the change
    // itself can still tell by the name where they are, without building any screen.
    static void useBareScenes() {
        Common::SceneFactory::GetInstance()->SetCustomFactory([](const std::string& name) {
            auto* scene = make<Scene>();
            scene->setName(name);
            return scene;
        });
    }
};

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

TEST_F(LaunchTest, fetchesAPublishedConfigurationOnceAndPlaysByItFromTheNextStart) {
    const std::string archive = configurationAfter("UPDATE rebornconfig SET steps = 77");
    // The offer has to be published before the start, which is when the game asks for it.
    const auto startWithTheUpdateOnOffer = [&] {
        server().publish(348, {{"data/sorbelmatch_game.db", archive}});
        start();
    };
    const auto movesOfAContinue = [] {
        return CDataGame::getInstance()->getFixedTimesRebornData(1)->addSteps;
    };
    earlierRun([&] {
        startWithTheUpdateOnOffer();
        EXPECT_EQ(server().heard(rig::Kind::UpdateFile).size(), 1u);
        // The new archive has arrived, but this run opened the old one and keeps its 5 moves. The
        // next start reads 77, fetches nothing and logs in with version 348.
        EXPECT_EQ(movesOfAContinue(), 5);
    });
    startWithTheUpdateOnOffer();
    EXPECT_EQ(server().heard(rig::Kind::UpdateFile).size(), 0u);
    EXPECT_EQ(movesOfAContinue(), 77);
    EXPECT_EQ(server().heard(rig::Kind::Login).at(0).text("dataversion"), "348");
}

TEST_F(LaunchTest, tellsOfTheBackgroundOnlyOnceTheDataIsLoaded) {
    start();
    int told = 0;
    ui::listen(scene(), Msg_AppDidEnterBackground, [&] { ++told; });
    ui::listen(scene(), Msg_AppWillEnterForeground, [&] { ++told; });
    // told isn't set back between the rounds, so the order matters: nothing is heard while the
    // flag is false, then one message for each way makes 2.
    for (const bool loaded : {false, true}) {
        G_DataLoadComplete = loaded;
        kit().app().goToBackground();
        kit().app().comeToForeground();
        run(0.1);
        EXPECT_EQ(told, loaded ? 2 : 0);
    }
}

TEST_F(LaunchTest, theMusicGoesOnWhenTheGameComesBack) {
    start();
    toMap();
    // Throws away what was played up to here, so that the check below sees only the pause and the
    // return.
    Audio::rehearsed();
    kit().app().goToBackground();
    kit().app().comeToForeground();
    run(0.1);
    EXPECT_THAT(Audio::rehearsed(), testing::IsSupersetOf({testing::HasSubstr("pause music"),
                                                           testing::HasSubstr("resume music")}));
}

TEST_F(LaunchTest, whoComesBackFromAPartnersStoreCanTapAtOnce) {
    start({.device = {.store = "ShareIt"}});
    DesktopJava::setPurchases(DesktopJava::Purchases::Unanswered);
    toMap();
    closePopups();
    IapManager::getInstance()->purchase("sorbel_gold_2");
    run(1);
    // The purchase gets no answer, so the waiting layer would stay. Coming back to the foreground
    // is what takes it away.
    ASSERT_TRUE(UiUtils::checkShowWaitingLayer());
    kit().app().goToBackground();
    kit().app().comeToForeground();
    run(0.5);
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
}

TEST_F(LaunchTest, onlyTheOutermostStartLetsTheFramesGoOn) {
    start();
    EngineLoopControl& loop = *EngineLoopControl::getInstance();
    // A start while the loop is running isn't saved up. The two stops after it need two starts:
    // after the first the frame count stands still, after the second it grows by 60 in a second.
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
    useBareScenes();
    changeScene(GoToHomeScene());
    // At 1.3 seconds the loading layer must still be there and hold back touches; at 1.6 the new
    // scene must be in place.
    run(1.3);
    EXPECT_TRUE(shows("UILoadingLayer"));
    EXPECT_FALSE(touchGetsThrough());
    run(0.3);
    EXPECT_EQ(scene()->name(), "HomeScene");
}

// What is missing fails the test at its end.
TEST_F(LaunchTest, thePackHasAllThatTheScenesListsName) {
    start({.device = {.store = "TaVik"}});
    useBareScenes();
    toMap();
    std::set<int> elements;
    for (int level = 1; level <= 200; ++level) {
        const SStageConfig* config = CDataGame::getInstance()->getStageConfig(level, StageType_Normal);
        Play_ElementTypeList.clear();
        GameDirector::getInstance()->loadElementTypeWithData(config->levelData, Play_ElementTypeList);
        const size_t known = elements.size();
        for (const auto& [element, count] : Play_ElementTypeList)
            elements.insert(element);
        // Opens a level only if it brings an element not seen before. So each element is shown at
        // least once without playing all 200 levels.
        if (elements.size() > known) toLevel(level);
    }
    // Guards the loop itself: if the levels no longer brought these elements, it would find
    // nothing missing because it had looked at too little.
    EXPECT_THAT(elements,
                testing::IsSupersetOf({-1, 21, 24, 25, 26, 28, 30, 32, 33, 34, 35, 37, 38, 39, 40, 43, 44}));

    // Proves that a missing resource is really noticed, with a name that doesn't exist. The record
    // is then emptied, or this deliberate miss would fail the test.
    Common::AutoResourceLoader::GetInstance()->loadCustomRes({"no_such_#.plist"}, "GameScene", [] {});
    EXPECT_THAT(missingResources(), testing::ElementsAre("resource no_such_#.plist"));
    forgetMissing();
}

TEST_F(LaunchTest, aPopupKeepsItsSheetWhenItsTwinLeaves) {
    start();
    open(PopupLayerEnum_Shop);
    // Both popups use the same sheet. It must survive the first one's leaving and go with the
    // second, so its users have to be counted.
    open(PopupLayerEnum_Shop);
    back();
    EXPECT_NE(Frames::find("shop_guang.png"), nullptr);
    back();
    EXPECT_EQ(Frames::find("shop_guang.png"), nullptr);
}

} // namespace
