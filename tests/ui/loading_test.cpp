#include <fstream>
#include <sstream>

#include "base/http.h"
#include "tests/ui/stage_test.h"
#include "ui/resources/ImageFromNetwork.h"
#include "ui/resources/MemoryManager.h"
#include "ui/resources/ParallelLoad.h"

using namespace engine;

namespace {

class LoadingTest : public StageTest {
protected:
    ~LoadingTest() override { HttpClient::clearScript(); }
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
