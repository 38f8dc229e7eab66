#include "apps/folders.h"
#include "base/files.h"
#include "board/config/MissionTypes.h"
#include "gamedata/SorbelMatchCommon.h"

#include <gtest/gtest.h>

namespace {

constexpr auto iconOf = SorbelMatchCommon::getMissionIconFileName;

TEST(TargetIcons, AreInThePack) {
    EXPECT_EQ(iconOf(MissionColourStone, PiecesBlue), "target_icon_colorstone_blue.png");
    EXPECT_EQ(iconOf(MissionColourStone, 0), "target_icon_colorstone.png");
    EXPECT_EQ(iconOf(MissionPoppingSorbel, 1), "target_icon_marblechoc1.png");
    for (int type : {0, 15, 18, 20, 32})
        EXPECT_EQ(iconOf(type, 1), "") << type;

    engine::Files::setPackageRoot(inBuild("pack/"));
    const std::string frames = engine::Files::readText("autores/target_icon_#0.plist");
    for (int type = MissionRed; type <= MissionCoin; ++type)
        for (int colour = 0; colour <= PiecesPurple; ++colour) {
            const std::string name = iconOf(type, colour);
            EXPECT_TRUE(name.empty() || frames.find(">" + name + "<") != std::string::npos) << name;
        }
}

} // namespace
