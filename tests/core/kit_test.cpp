#include <fstream>
#include <memory>

#include <gtest/gtest.h>

#include "base/files.h"
#include "core/kit/EntityManager.h"
#include "core/kit/GameCommonConfig.h"
#include "core/kit/iniFileLoaderBase.h"
#include "core/messages/NotificationCenter.h"
#include "core/text/DirtyWordsManager.h"
#include "tests/base/folder.h"

using namespace Common;

namespace {

class PackageTest : public testing::Test {
protected:
    void SetUp() override { engine::Files::setPackageRoot(folder.path); }
    void write(const std::string& name, const std::string& text) {
        std::ofstream(folder.path + name) << text;
    }

    TestFolder folder;
};

TEST_F(PackageTest, findsForbiddenWords) {
    write("DirtyWords.txt", "Abc\nlong word " + std::string(300, 'x') + "\nhäß\n");
    const DirtyWordsManager& words = *DirtyWordsManager::getInstance();
    for (const char* text : {"", "ab c", "ab", "Xyz"})
        EXPECT_TRUE(words.checkWord(text)) << text;
    for (const std::string& text :
         {std::string("xxABCyy"), "LONG word " + std::string(301, 'X'), std::string("häß!")})
        EXPECT_FALSE(words.checkWord(text)) << text;
    DirtyWordsManager none;
    none.loadData("Missing.txt");
    EXPECT_TRUE(none.checkWord("abc"));
}

constexpr const char* kConfig = R"({"GameTag": {"Name": "n", "ID": "7", "Version": "1.2"},
    "DesignResolution": {"Width": 1080, "Height": 1920},
    "Debug": {"DebugMode": true, "DebugInfo": false, "DebugPay": false, "PayResult": %, "DeviceID": "d"}})";

std::string configWith(const std::string& payResult) {
    return std::string(kConfig).replace(std::string(kConfig).find('%'), 1, payResult);
}

TEST_F(PackageTest, readsTheGameInfo) {
    write("game_info_config.json", configWith("true"));
    const GameCommonConfig* config = GameCommonConfig::GetInstance();
    ASSERT_TRUE(config);
    EXPECT_EQ(config->version, "1.2");
    EXPECT_EQ(config->designHeight, 1920);
    EXPECT_TRUE(config->payResult);
    EXPECT_EQ(config->deviceId, "d");
}

TEST_F(PackageTest, refusesAGameInfoWithAWrongType) {
    write("game_info_config.json", configWith("\"yes\""));
    EXPECT_FALSE(GameCommonConfig::GetInstance());
    write("game_info_config.json", configWith("true"));
    EXPECT_FALSE(GameCommonConfig::GetInstance());
}

TEST_F(PackageTest, readsParameterFiles) {
    write("params.ini", "/ sizes\n\nWidth = 100 / a comment\r\nSize = 3, 4\nName\n;;\na,b;c / d\n, x");
    iniFileLoaderBase values("params.ini");
    for (const char* value : {"100", "3", "", "b", "", ""})
        EXPECT_EQ(values.GetNextParameter(), value);
    iniFileLoaderBase words("params.ini");
    for (const char* word : {"Width", "100", "Size", "3", "4", "Name", "a", "b", "c", "x", "", ""})
        EXPECT_EQ(words.GetNextToken(), word);
    EXPECT_EQ(iniFileLoaderBase("missing.ini").GetNextToken(), "");
}

TEST(NotificationCenterTest, calls) {
    NotificationCenter& centre = *NotificationCenter::getInstance();
    std::string heard;
    const auto listener = [&](std::string id) {
        return [&heard, id](MsgType type, std::string name, void* data) {
            heard += id + std::to_string(type) + name + (data ? "!" : "") + " ";
        };
    };
    Observer b("spine_b", listener("b")), a("spine_a", listener("a")), a2("spine_a", listener("A"));
    EXPECT_FALSE(centre.registerObserver("spine_a", &a));
    EXPECT_FALSE(centre.registerObserver("", &a));
    EXPECT_FALSE(centre.registerObserver("x", nullptr));
    EXPECT_TRUE(centre.registerObserver("spine_c", &a));
    centre.notify("spine_a", &centre);
    centre.notify("", nullptr);
    centre.notify("nobody", nullptr);
    EXPECT_EQ(std::exchange(heard, ""), "a0spine_a! A0spine_a! ");
    centre.broadcast(nullptr);
    EXPECT_EQ(heard, "a1 A1 b1 a1 ");
}

TEST(NotificationCenterTest, staysWithItsNameWhenACallbackRegistersTheNextOne) {
    std::unique_ptr<Observer> later;
    const Observer first("spine_a", [&](MsgType, std::string, void*) {
        later =
            std::make_unique<Observer>("spine_b", [](MsgType, std::string name, void*) { FAIL() << name; });
    });
    NotificationCenter::getInstance()->notify("spine_a", nullptr);
    EXPECT_TRUE(later);
}

TEST(NotificationCenterTest, letsObserversDieWhileTheyAreCalled) {
    std::unique_ptr<Observer> first, second;
    int calls = 0;
    first = std::make_unique<Observer>("n", [&](MsgType, std::string, void*) {
        ++calls;
        second.reset();
        first.reset();
    });
    second = std::make_unique<Observer>("n", [&](MsgType, std::string, void*) { calls += 100; });
    NotificationCenter& centre = *NotificationCenter::getInstance();
    centre.registerObserver("another name", second.get());
    centre.notify("n", nullptr);
    centre.broadcast(nullptr);
    EXPECT_EQ(calls, 1);
}

TEST(EntityManagerTest, findsEntitiesById) {
    BaseGameEntity five(5), three(3), other(3);
    EXPECT_EQ(BaseGameEntity::m_NextValidID, 4);
    EntityManager& manager = *EntityManager::instance();
    manager.registerEntity(&three);
    manager.registerEntity(&other);
    EXPECT_EQ(manager.getEntityFromID(3), &three);
    EXPECT_EQ(manager.getEntityFromID(5), nullptr);
    manager.removeEntity(&five);
    manager.removeEntity(&three);
    EXPECT_EQ(manager.getEntityFromID(3), nullptr);
}

} // namespace
