#include "base/files.h"
#include "board/config/Tuning.h"
#include "gamedata/DataGame.h"
#include "level/play/LevelPlayer.h"
#include "tests/rig/screens/screen_test.h"

namespace {

class FirstLevels : public ScreenTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Level, FirstLevels, testing::Range(1, 11));

// Plain matches win 95 of 100 games up to level 5, and 80 up to level 10. Fewer games leave room for luck.
TEST_P(FirstLevels, areWonWithoutSpecials) {
    constexpr int kGames = 20;
    start();
    ASSERT_TRUE(Cof_SetConfigData(engine::Files::readText("MatchThreeConfig.yaml")));
    const std::string level =
        CDataGame::getInstance()->getStageConfig(GetParam(), StageType_Normal)->levelData;
    int won = 0;
    for (uint64_t seed = 1; seed <= kGames; ++seed) {
        LevelPlayer player(LevelPlayer::Skill::Plain);
        ASSERT_TRUE(player.start(level, seed) && player.playToEnd()) << player.getError();
        won += player.getResult().win;
    }
    EXPECT_GE(won, GetParam() <= 5 ? 18 : 14);
}

} // namespace
