#include <chrono>
#include <thread>

#include "base/log.h"
#include "base/settings.h"
#include "core/messages/NotificationCenter.h"
#include "tests/ui/stage_test.h"
#include "ui/resources/AutoResourceLoader.h"
#include "ui/resources/ResourceCache.h"
#include "ui/resources/SpineCache.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/resources/VoiceControl.h"

using namespace Common;
using namespace engine;

namespace {

class ResourcesTest : public StageTest {
protected:
    // As the scene between two others does it.
    void beginScene(const std::string& name, AutoResourceLoader::Names custom) {
        loader.SetCustomRes(std::move(custom));
        book.ClearResCount();
        loader.UnloadResource();
        book.SetLoadTotalCount(loader.GetResourceCount(name + ".plist"));
        loader.LoadResource(name);
    }
    void finish() {
        waitFor([this] { return book.IsLoadingComplete(); });
    }

    ResourceCache& book = *ResourceCache::GetInstance();
    AutoResourceLoader& loader = *AutoResourceLoader::GetInstance();
};

TEST_F(ResourcesTest, tellsKindsOfNamesApart) {
    for (const char* sheet : {"Tile_#0", "Tile_#1", "Tile_#3", "both", "both0"})
        writeSheet(sheet);
    for (const char* picture : {"icon.PNG", "icon.jpg", "bg_0.png", "bg_1.png"})
        writePicture(picture);
    const struct {
        const char* name;
        ResourceType type;
        uint64_t count;
    } cases[] = {{"Tile_#.plist", ResourceType_PlistGroup, 2},
                 {"Tile_#%d.plist", ResourceType_PlistGroup, 2},
                 {"Tile_#0.plist", ResourceType_PlistSingle, 1},
                 {"both.plist", ResourceType_PlistSingle, 1},
                 {"icon.PNG", ResourceType_TextureSingle, 1},
                 {"bg_%d.png", ResourceType_TextureGroup, 2},
                 {"icon.jpg", ResourceType_None, 0},
                 {"gone.webp", ResourceType_None, 0}};
    for (const auto& [name, type, count] : cases) {
        EXPECT_EQ(book.GetResourceType(name), type) << name;
        EXPECT_EQ(book.GetLoadCount(name), count) << name;
    }
}

TEST_F(ResourcesTest, everyChangeOfSceneEndsWhateverIsMissingAndKeepsOnlyWhatIsCommon) {
    for (const char* sheet : {"Home0", "Home1", "AutoCommon0", "Waiting_#0", "extra_0", "extra_1"})
        writeSheet(sheet);
    writeSheet("broken", false);
    writePicture("flash.webp");
    loader.SetPermanentRes({"Waiting_#.plist", "gone.plist"});

    for (int round = 0; round < 2; ++round) {
        beginScene("Home", {"extra_%d.plist", "flash.webp", "gone.webp", "broken.plist", ""});
        finish();
        EXPECT_EQ(book.GetLoadedCount(), round == 0 ? 8u : 6u);
        Textures::removeUnused(); // a popup has closed
        EXPECT_TRUE(inCache("flash.webp"));
        EXPECT_TRUE(Frames::find("Home1.png") && Frames::find("extra_1.png"));
        EXPECT_FALSE(Frames::find("broken.png"));

        beginScene("Nowhere", {});
        finish();
        EXPECT_FALSE(Frames::find("Home1.png") || Frames::find("extra_1.png") || inCache("Home0.webp") ||
                     inCache("flash.webp"));
        EXPECT_TRUE(Frames::find("AutoCommon0.png") && Frames::find("Waiting_#0.png"));
    }
    EXPECT_TRUE(logHas("loaded res failed:gone.webp"));
}

TEST_F(ResourcesTest, aLoadInTheBackgroundEndsWithItsScene) {
    for (const char* sheet : {"chapter", "Game0"})
        writeSheet(sheet);
    bool called = false;
    loader.loadCustomRes({"chapter.plist"}, "Map", [&] { called = true; });
    beginScene("Game", {});
    waitFor([] { return Frames::find("Game0.png"); });
    kit.run(0.5f);

    EXPECT_TRUE(book.IsLoadingComplete()) << "the late chapter was counted";
    EXPECT_FALSE(called || Frames::find("chapter.png") || inCache("chapter.webp"));
}

TEST_F(ResourcesTest, aSecondLoadWaitsForWhatTheFirstHasStartedAndMayStartAThird) {
    writeSheet("chapter");
    std::vector<std::string> calls;
    loader.loadCustomRes({"chapter.plist"}, "Map", [&] { calls.push_back("first"); });
    loader.loadCustomRes({"chapter.plist"}, "Other", [&] {
        calls.push_back("second");
        loader.loadCustomRes({}, "Map", [&] { calls.push_back("third"); });
    });
    EXPECT_FALSE(book.IsLoadingComplete());
    waitFor([&] { return calls.size() >= 2; });
    EXPECT_THAT(calls, ElementsAre("second", "third"));
    EXPECT_TRUE(Frames::find("chapter.png"));
    EXPECT_EQ(CacheStatistics::GetInstance()->GetResTryLoadTimes("chapter.plist"), 1);

    loader.unloadCustionRes({"unknown.plist", "chapter.plist"});
    EXPECT_FALSE(Frames::find("chapter.png") || book.IsCached("chapter.plist"));
}

TEST_F(ResourcesTest, makesSpritesFromFramesAndSingleFiles) {
    Files::makeFolders(folder.path + "single");
    writePicture("single/btn_close.webp");
    addFrame("star.png", 20, 10);
    const SpriteFactory& factory = *SpriteFactory::GetInstance();
    EXPECT_EQ(factory.CreateAuto("single/btn_close.png")->contentSize(), (Size{8, 8}));
    EXPECT_EQ(factory.CreateAuto("star.png")->contentSize(), (Size{20, 10}));
    EXPECT_EQ(factory.CreateAuto("single/gone.png"), nullptr);
    EXPECT_EQ(factory.GenResName("plain"), "plain");
}

TEST_F(ResourcesTest, keepsASkeletonsSheetUntilItsLastUserClearsIt) {
    writeSheet("girl#0");
    int told = 0;
    const Observer observer("spine_girl", [&](auto...) { ++told; });
    SpineCache::shared()->preload("girl", true);
    waitFor([&] { return told == 1; });
    SpineCache::shared()->preload("girl", true);
    EXPECT_EQ(told, 2);
    SpineCache::shared()->clear("girl");
    EXPECT_TRUE(Frames::find("girl#0.png"));
    SpineCache::shared()->clearAll();
    EXPECT_FALSE(Frames::find("girl#0.png"));
}

using SoundTest = StageTest;

TEST_F(SoundTest, noisyEffectsCoolDownInTheLevelsTime) {
    VoiceControl& voice = *VoiceControl::shared();
    const auto plays = [&](int number) {
        Audio::rehearsed();
        voice.playEffect(number);
        return !Audio::rehearsed().empty();
    };
    EXPECT_TRUE(plays(0) && plays(0) && plays(112) && plays(31));
    voice.handleUpdate(0.06f);
    EXPECT_FALSE(plays(31) || plays(113) || plays(-1));
    voice.handleUpdate(0.06f);
    EXPECT_TRUE(plays(31));

    voice.playMatchEffectWithBouns(0);
    voice.playMatchEffectWithBouns(1);
    voice.playMatchEffectWithBouns(9);
    EXPECT_THAT(Audio::rehearsed(),
                ElementsAre(testing::HasSubstr("combo_sound1.mp3"), testing::HasSubstr("combo_sound6.mp3")));

    voice.setEffectEnable(false);
    EXPECT_FALSE(plays(0));
    EXPECT_FALSE(Settings::getBool("Option_Effect", true));
}

TEST_F(SoundTest, onlyWhoWantsEffectsHasThemDecoded) {
    VoiceControl& voice = *VoiceControl::shared();
    bool prepared = false;
    const auto prepares = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20)); // another thread does it
        for (const std::string& call : Audio::rehearsed())
            prepared |= call.starts_with("prepare");
        return prepared;
    };
    voice.setEffectEnable(false);
    voice.prepareBoardEffects(); // at the start
    EXPECT_FALSE(prepares());
    voice.setEffectEnable(true);
    waitFor(prepares);
}

TEST_F(SoundTest, musicStartsWhenItIsSwitchedOnAndThenOnlyPauses) {
    Settings::setBool("Option_Music", false);
    VoiceControl& voice = *VoiceControl::shared();
    EXPECT_FALSE(voice.playMusic(2));
    voice.resumeMusic();
    EXPECT_THAT(Audio::rehearsed(), ElementsAre(testing::HasSubstr("music volume")));

    voice.setMusicEnable(true);
    EXPECT_THAT(Audio::rehearsed(), ElementsAre(testing::HasSubstr("bgm03.mp3")));
    voice.setMusicEnable(false);
    voice.setMusicEnable(true);
    voice.resumeMusic();
    EXPECT_THAT(Audio::rehearsed(), ElementsAre(testing::HasSubstr("pause"), testing::HasSubstr("resume")));
}

} // namespace
