#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "net/RequestFacts.h"
#include "popups/debug/DebugPanel.h"
#include "tests/rig/screens/screen_test.h"

#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"

namespace {

class DebugPanelTest : public ScreenTest {
protected:
    void openPanel(rig::Setup setup) {
        Switch_Game_Test = 1;
        start(setup);
        toHome();
        run(1);
        back(); // the invitation to log in
        tap("btnDebug");
    }

    void scrollToEnd(std::string_view list) { static_cast<ScrollView*>(find(list))->jumpToPercent(100); }

    std::string enter(std::string_view field, const char* text) {
        auto* box = static_cast<engine::EditBox*>(find(field));
        box->setString("");
        tap(field, 0.1);
        kit().type(text);
        box->closeKeyboard();
        return box->string();
    }
};

TEST_F(DebugPanelTest, AReleaseBuildHasNoWayInAndHeedsNoSwitch) {
    Switch_Game_Test = 0;
    start({.level = 30, .events = {"daily_challenge"}});
    engine::Settings::setInt(Debug::activityKey(29), 0);
    engine::Settings::setBool(Debug::RebornNoNet.key, true);
    toHome();
    addDebugButton(scene());
    EXPECT_FALSE(find("btnDebug") || Debug::RebornNoNet.isOn() || Switch_ForceClose_Ads);
    EXPECT_TRUE(Debug::checkActivityEnable(29));
}

TEST_F(DebugPanelTest, TheLevelMovesBothWaysWithoutAwards) {
    openPanel({.level = 120});
    const int gold = save().getPlayerGold();
    EXPECT_EQ(enter("levelField", "-3"), "");
    EXPECT_EQ(enter("levelField", "50"), "0050");
    EXPECT_EQ(save().getStageInfoList().size(), 50u);
    enter("levelField", "200");
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 200);
    EXPECT_EQ(save().getStageStar(199) - save().getStageStar(200), 3);
    EXPECT_EQ(save().getPlayerGold(), gold);
}

TEST_F(DebugPanelTest, RowsCycleAndTheAddressIsCompleted) {
    openPanel({});
    EXPECT_TRUE(Switch_ForceClose_Ads);
    tapText("广告控制：全关", 0);
    EXPECT_TRUE(Switch_Game_AlwaysAds && !Switch_ForceClose_Ads);
    for (const std::string speed : {"1.00", "1.50", "2.00", "2.50", "3.00", "0.50"})
        tapText("游戏速度：" + speed, 0);
    tapText("AB关卡：默认", 0);
    tapText("AB关卡：A", 0);
    EXPECT_EQ(save().checkLevelTestAorB(), "B");

    const std::string usual = Url_HttpClient;
    tapText("网络地址：内网", 0);
    EXPECT_EQ(enter("urlField", "Test.Example"), "http://test.example");
    enter("urlField", "https://test.example");
    EXPECT_EQ(Url_HttpClient, "https://test.example");
    tapText("网络地址：自定义", 0);
    EXPECT_EQ(Url_HttpClient, usual);
}

TEST_F(DebugPanelTest, ItsPagesChangeGoodsEventsAndThePass) {
    openPanel({.level = 60, .events = {"daily_challenge", "pass"}});
    tapText("修改道具");
    tap("count_Goods_5/清零");
    tap("count_Goods_5/+100");
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), 100);
    for (const std::string row : {"timer_Energy", "timer_Goods_2"})
        tap(row + "/+1h");
    EXPECT_TRUE(save().checkEnergyUnLimit() && save().checkUnlimitGoodsRemaining(2) > 3500);
    for (const std::string row : {"timer_Energy", "timer_Goods_2"})
        tap(row + "/清零");
    EXPECT_FALSE(save().checkEnergyUnLimit() || save().checkUnlimitGoodsRemaining(2) > 0);
    tap("PopupLayerDebugInfo/closeBtn");

    tapText("活动开关");
    tapText("一键全关");
    tap("activity_2");
    EXPECT_TRUE(Debug::checkActivityEnable(2));
    back();
    scrollToEnd("list");
    EXPECT_EQ(enter("passLevelField", "3"), "0003");
    EXPECT_EQ(enter("passGoldField", "50"), "0000");
    tap("PopupLayerDebugInfo/closeBtn");
    EXPECT_TRUE(says("测试版本") && !find("PopupLayerDebugInfo"));
    EXPECT_EQ(DataSorbelPass.level, 3);
    fetchEvents();
    EXPECT_FALSE(DataDailyChallenge.valid);
}

TEST_F(DebugPanelTest, TheMapToolPagesThroughItsLooks) {
    Switch_Game_Test = Switch_SetNewMap = true;
    start();
    toMap();
    run(3);
    for (const int look : {21, 11, 19, 12, 20, 24, 26, 21}) {
        EXPECT_EQ(find("preview")->tag(), look);
        tap("btnNext", 0.1);
    }
}

} // namespace
