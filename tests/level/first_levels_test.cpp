#include "base/files.h"
#include "base/settings.h"
#include "board/config/Tuning.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "level/play/LevelPlayer.h"
#include "tests/rig/screens/screen_test.h"

namespace {

constexpr int kGames = 20;

class FirstLevels : public ScreenTest, public testing::WithParamInterface<std::tuple<std::string, int>> {};
INSTANTIATE_TEST_SUITE_P(GroupA, FirstLevels,
                         testing::Combine(testing::Values(TestAB_A), testing::Range(1, 11)));
INSTANTIATE_TEST_SUITE_P(GroupB, FirstLevels, // its first five are those of group A
                         testing::Combine(testing::Values(TestAB_B), testing::Range(6, 11)));

int gamesWon(int number, LevelPlayer::Skill skill) {
    EXPECT_TRUE(Cof_SetConfigData(engine::Files::readText("MatchThreeConfig.yaml")));
    const std::string level = CDataGame::getInstance()->getStageConfig(number, StageType_Normal)->levelData;
    int won = 0;
    for (uint64_t seed = 1; seed <= kGames; ++seed) {
        LevelPlayer player(skill);
        EXPECT_TRUE(player.start(level, seed) && player.playToEnd()) << player.getError();
        won += player.getResult().win;
    }
    return won;
}

// Plain matches win 95 of 100 games up to level 5, and 80 up to level 10. Fewer games leave room for luck.
TEST_P(FirstLevels, areWonWithoutSpecials) {
    const auto& [group, number] = GetParam();
    start();
    Switch_Game_Test = 1;
    engine::Settings::setText(Debug::kLevelGroupKey, group);
    EXPECT_GE(gamesWon(number, LevelPlayer::Skill::Plain), number <= 5 ? 18 : 14);
}

class LaterLevels : public ScreenTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(WithSpreadingOrManyLayers, LaterLevels, testing::Values(15, 20, 22, 35, 37));

// A player of middling skill wins 90 of 100 games at level 12 and 72 at level 37, and a few less on the hard
// levels. Half of so few games leaves room for luck.
TEST_P(LaterLevels, areWonMoreOftenThanNot) {
    start();
    EXPECT_GT(gamesWon(GetParam(), LevelPlayer::Skill::Fair), kGames / 2);
}

} // namespace
