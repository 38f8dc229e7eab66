#include "core/JavaSide.h"
#include "gamedata/GameConfigManager.h"
#include "platform/DesktopJava.h"
#include "tests/storage/save_test.h"

using engine::Files;

namespace {

TEST_F(SaveTest, boostersUnlockByLevel) {
    GameConfigManager& config = *GameConfigManager::getInstance();
    const std::string folderName = folder.path + "package/configpropunlock";
    Files::makeFolders(folderName);
    Files::setPackageRoot(folder.path + "package/");
    const auto use = [&](const std::string& props) {
        Files::write(folderName + "/propunlock_a.json", props);
        config.reloadData();
    };

    use("[[2, 6, \"Goods_2=2\"], [4, 9, \"old\"], [4, \"9\", \"\"], 5, [1, 6, \"Goods_1=1\"], [4, 12, "
        "\"\"]]");
    EXPECT_EQ(config.getPropUnlockLevel(4), 12);
    EXPECT_EQ(config.getPropUnlockLevel(5), 0);
    EXPECT_EQ(config.getPropUnlockAwardAtLevel(6), "Goods_1=1+Goods_2=2");
    EXPECT_EQ(config.getPropUnlockAwardAtLevel(9), "");

    for (const char* broken : {"", "[[1, 6, \"\"]] x", "{}"}) {
        use(broken);
        EXPECT_EQ(config.getPropUnlockLevel(1), 0) << broken;
    }
    Files::write(folderName + "/propunlock_a.json", "[[1, 7, \"\"]]"); // it is asked for until it is there
    EXPECT_EQ(config.getPropUnlockLevel(1), 7);
    config.reloadData();
}

TEST_F(SaveTest, groupBUnlocksByAListOfItsOwn) {
    DesktopJava::install({});
    engine::JavaTable::set(APP_PACKAGE "GameAnalyticsAndroid", "getRemoteConfigsValueAsString",
                           "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;",
                           [](const auto&) { return std::string("B"); });
    const std::string folderName = folder.path + "package/configpropunlock";
    Files::makeFolders(folderName);
    Files::setPackageRoot(folder.path + "package/");
    Files::write(folderName + "/propunlock_a.json", "[[1, 6, \"\"]]");
    Files::write(folderName + "/propunlock_b.json", "[[1, 8, \"\"]]");
    GameConfigManager& config = *GameConfigManager::getInstance();
    config.reloadData();
    EXPECT_EQ(config.getPropUnlockLevel(1), 8);
    Files::remove(folderName + "/propunlock_b.json");
    config.reloadData();
}

} // namespace
