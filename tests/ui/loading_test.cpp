#include <algorithm>
#include <chrono>
#include <fstream>
#include <sstream>
#include <thread>

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/http.h"
#include "engine/sprite.h"
#include "engine/testkit.h"
#include "tests/base/folder.h"
#include "ui/resources/ImageFromNetwork.h"
#include "ui/resources/MemoryManager.h"
#include "ui/resources/ParallelLoad.h"

using namespace engine;

namespace {

// A screen without a window, and a folder for its pictures.
class LoadingTest : public testing::Test {
protected:
    LoadingTest() { Files::setPackageRoot(folder.path); }
    ~LoadingTest() override { HttpClient::clearScript(); }

    void writePicture(const std::string& file) {
        ASSERT_TRUE(Image::create(8, 8, {255, 0, 0})->savePng(folder.path + file));
    }
    // "x.plist" with the frame "x.png"; its picture is "x.webp".
    void writeSheet(const std::string& name, bool withPicture = true) {
        std::ofstream(folder.path + name + ".plist")
            << "<plist version=\"1.0\"><dict><key>frames</key><dict><key>" << name
            << ".png</key><dict><key>frame</key><string>{{0,0},{4,4}}</string></dict></dict></dict></plist>";
        if (withPicture) writePicture(name + ".webp");
    }
    static bool inCache(const std::string& file) {
        return Textures::report().find("/" + file) != std::string::npos;
    }
    // Pictures are decoded on another thread, so frames alone are not enough.
    void waitFor(const std::function<bool()>& done) {
        for (int i = 0; i < 1000 && !done(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            kit.frame();
        }
        EXPECT_TRUE(done());
    }

    TestFolder folder;
    TestKit kit;
};

TEST_F(LoadingTest, keepsSharedPicturesUntilTheLastOwnerLeaves) {
    writeSheet("shop");
    Node *first = make<Node>(), *second = make<Node>();
    for (Node* owner : {first, first, second}) {
        if (!owner->parent()) kit.scene()->add(owner);
        MemoryManager::resourceLoad(owner, "shop.plist", "shop.webp");
    }
    first->leaveParent();
    EXPECT_TRUE(Frames::find("shop.png") && inCache("shop.webp"));
    second->leaveParent();
    EXPECT_FALSE(Frames::find("shop.png") || inCache("shop.webp"));

    auto* third = make<Node>();
    MemoryManager::resourceLoad(third, "shop.plist", "");
    EXPECT_TRUE(Frames::find("shop.png"));
    kit.frame(); // nobody has taken it
    EXPECT_FALSE(Frames::find("shop.png"));
}

TEST_F(LoadingTest, loadsSheetsBesideTheGame) {
    for (const char* name : {"map_0", "map_1", "map_3"})
        writeSheet(name);
    writeSheet("bare", false);
    writePicture("alone.png");
    EXPECT_TRUE(ParallelLoad::isOK());
    ParallelLoad::parallelLoadSingle("alone.png");
    ParallelLoad::parallelLoadPlist("bare.plist");
    EXPECT_EQ(ParallelLoad::parallelLoadPlist("map_%d.plist"),
              (std::deque<std::string>{"bare.plist", "map_0.plist", "map_1.plist"}));
    EXPECT_FALSE(ParallelLoad::isOK());
    waitFor(ParallelLoad::isOK);
    waitFor([] { return inCache("alone.png"); });
    EXPECT_TRUE(ParallelLoad::isOK());
    EXPECT_TRUE(Frames::find("map_1.png"));
    EXPECT_FALSE(Frames::find("map_3.png"));

    EXPECT_EQ(ParallelLoad::unLoad().size(), 3u);
    EXPECT_FALSE(Frames::find("map_1.png"));
    EXPECT_FALSE(inCache("map_1.webp"));
    EXPECT_TRUE(ParallelLoad::unLoad().empty());

    EXPECT_EQ(ParallelLoad::loadPlist("map_%d.plist").size(), 2u);
    EXPECT_TRUE(Frames::find("map_0.png"));
    ParallelLoad::unloadSpeRes({"map_%d.plist"});
    EXPECT_FALSE(Frames::find("map_0.png"));
}

// The first batch ends while its texture is being handed round, and the next one begins at once.
TEST_F(LoadingTest, countsNoTextureOfAnEarlierBatch) {
    writeSheet("old");
    writeSheet("new");
    Textures::loadInBackground("old.webp", [](Texture2D*) {
        ParallelLoad::unLoad();
        ParallelLoad::parallelLoadPlist("new.plist");
    });
    ParallelLoad::parallelLoadPlist("old.plist");
    waitFor([] { return Frames::find("new.png") != nullptr; });
    EXPECT_TRUE(ParallelLoad::isOK());
    EXPECT_EQ(ParallelLoad::hasLoadedVec, std::deque<std::string>{"new.plist"});
    EXPECT_FALSE(inCache("old.webp"));
    ParallelLoad::unLoad();
}

TEST_F(LoadingTest, asksForPicturesUntilTheyCome) {
    ImageFromNetwork& images = *ImageFromNetwork::getInstance();
    HttpClient::script({.urlPart = "face", .status = -1, .body = {}, .answer = {}});
    images.addRequest("me", "http://host/face.png");
    const size_t before = HttpClient::sent().size();
    kit.run(1.5f);
    EXPECT_EQ(HttpClient::sent().size(), before);
    kit.run(1);
    EXPECT_EQ(HttpClient::sent().size(), before + 1);
    kit.run(3);
    EXPECT_EQ(HttpClient::sent().size(), before + 1); // the pause has grown
    EXPECT_FALSE(images.getFixedIdTexture("me"));

    writePicture("face.png");
    std::ostringstream picture;
    picture << std::ifstream(folder.path + "face.png").rdbuf();
    HttpClient::clearScript();
    HttpClient::script({.urlPart = "face", .body = picture.str(), .answer = {}});
    kit.run(2);
    ASSERT_TRUE(images.getFixedIdTexture("me"));
    EXPECT_EQ(images.getFixedIdTexture("me")->pixelWidth(), 8);
    ASSERT_EQ(kit.scene()->children().size(), 1u);
    EXPECT_EQ(kit.scene()->children()[0]->position(), Vec2(200, 200));
    EXPECT_EQ(kit.scene()->children()[0]->scale(), 2);

    images.addRequest("me", "http://host/other.png");
    EXPECT_FALSE(images.getFixedIdTexture("me"));
}

} // namespace
