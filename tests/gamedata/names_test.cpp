#include "base/frame.h"
#include "base/java.h"
#include "core/FileOperation.h"
#include "core/JavaSide.h"
#include "gamedata/SorbelMatchCommon.h"
#include "tests/storage/save_test.h"

using Names = SorbelMatchCommon;
using engine::Files;

namespace {

TEST(NamesTest, knowsTheIrregularNames) {
    EXPECT_EQ(Names::getFileNameWithAwardString("Unlimit_Goods_5"), "");
    EXPECT_EQ(Names::getSmalllFileWithAwardString("Goods_5"), "common_coin_item_hammer.png");
    EXPECT_EQ(Names::getItemTypeWithGoodsStr("Unlimit_Goods_7"), 7);
    for (const char* key : {"Goods_0", "Goods_12", "Gold"})
        EXPECT_EQ(Names::getItemTypeWithGoodsStr(key), 0);

    EXPECT_EQ(Names::getResourceWithChapter(0), Names::getResourceWithMapID(46));
    EXPECT_EQ(Names::getResourceWithChapter(47), Names::getResourceWithMapID(46));
    std::string json = "kept", atlas;
    Names::getMapSpineWithID(47, json, atlas);
    EXPECT_EQ(json, "kept");
    Names::getMapSpineWithID(26, json, atlas);
    EXPECT_EQ(json + atlas, "spine_gamemap_wall.jsonspine_gamemap_jellybeancity_#0.atlas");
}

TEST_F(SaveTest, hasAFileForEachName) {
    std::vector<std::string> names = {Names::getLockedItemBgNameWithItemType(1)};
    for (int type = 1; type <= 7; ++type) {
        names.push_back(Names::getGoodsIconFileName(type));
        names.push_back(Names::geItemBgNameWithItemType(type));
        names.push_back(Names::getFileNameWithAwardString("Unlimit_Goods_" + std::to_string(type)));
    }
    for (const char* key : {"Gold", "Energy", "EnergyTime", "EnergyMaxLimit", "SorbelCoin"}) {
        names.push_back(Names::getFileNameWithAwardString(key));
        names.push_back(Names::getSmalllFileWithAwardString(key));
    }
    for (int map = 1; map <= 46; ++map) {
        std::string json, atlas;
        Names::getMapSpineWithID(map, json, atlas);
        names.insert(names.end(), {json, atlas, Names::getMapBgWithID(map)});
        for (const std::string& name : Names::getResourceWithMapID(map))
            names.push_back(name);
    }
    const std::string frames = Files::readText("autores/AutoCommon0.plist");
    for (const std::string& name : names) {
        const bool single = name.starts_with("single/");
        const std::string file = single ? name.substr(0, name.rfind('.')) + ".webp" : name;
        EXPECT_TRUE(name.empty() || frames.find(">" + name + "<") != std::string::npos ||
                    Files::exists("autores/" + file) || Files::exists("autores/single/" + file) ||
                    Files::exists("autospine/" + file))
            << name;
    }
}

TEST_F(SaveTest, deletesTheAccount) {
    start();
    engine::Settings::setInt("key", 1);
    engine::JavaTable::clearCalls();
    EXPECT_TRUE(Names::deleteAccount());
    EXPECT_FALSE(engine::Settings::has("key"));
    EXPECT_TRUE(Common::FileOperation::getDirAllFiles(folder.path + "data").empty());

    for (int i = 0; i < 12; ++i)
        engine::runFrame();
    ASSERT_EQ(engine::JavaTable::calls().size(), 1u);
    EXPECT_EQ(engine::JavaTable::calls()[0].classPath, AppActivity);
}

} // namespace
