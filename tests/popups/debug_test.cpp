/*
 * Works the debug panel as a tester would: it opens the panel from the home screen or the pause,
 * taps rows found by their Chinese text, types into fields and checks the game data behind them. A
 * row's text contains its present state, so a tap must name the state before the change, and the
 * order of taps matters. Later tests carry the switches into real play, where levels are won, lost
 * or played automatically, and on to the layout editor and the map tool.
 */
#include "base/files.h"
#include "board/model/MatchDataPool.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "net/RequestFacts.h"
#include "popups/debug/DebugPanel.h"
#include "popups/debug/SetMapLayer.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "social/AntiAddictionManager.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/nodes/UIEdit.h"

#include "core/PopupLayerEnum.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"

namespace {

namespace level = rig::level;

class DebugPanelTest : public ScreenTest {
protected:
    // Leaves the panel open on the home screen. The test switch goes on first because without it
    // there is no debug button to tap, as the first test below shows.
    void openPanel(rig::Setup setup) {
        Switch_Game_Test = 1;
        start(setup);
        toHome();
        run(1);
        back(); // the invitation to log in
        tap("btnDebug");
    }

    void scrollToEnd(std::string_view list) { static_cast<ScrollView*>(find(list))->jumpToPercent(100); }

    // Rows must be scrolled into view before they can be tapped. Positions in the list run
    // downwards into the negative, so a row at -1500 needs the lower end and one at -300 the
    // upper. The ASSERT leaves this helper alone; the calling test goes on after a missing row.
    void tapRows(std::initializer_list<const char*> rows) {
        for (const char* row : rows) {
            const Node* label = engine::TestKit::findText(row);
            ASSERT_TRUE(label) << row;
            const bool lower = label->parent()->position().y < -1400;
            static_cast<ScrollView*>(find("list"))->jumpToPercent(lower ? 100 : 0);
            tapText(row, 0.1);
        }
    }

    // Returns what the field holds after the keyboard has closed, which can differ from what was
    // typed: "50" may come back as "0050", and refused input as an empty string.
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
    // Both settings are stored as if left over from a debug build: activity 29 off and one switch
    // on. With the test switch at 0 neither may have an effect.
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
    // Going down from 120 also shortens the list of stages, which must then hold 50 entries.
    EXPECT_EQ(save().getStageInfoList().size(), 50u);
    enter("levelField", "200");
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 200);
    // A difference of 3 means that stage 199 was filled in with three stars more than the newly
    // unlocked stage 200.
    EXPECT_EQ(save().getStageStar(199) - save().getStageStar(200), 3);
    EXPECT_EQ(save().getPlayerGold(), gold);
}

TEST_F(DebugPanelTest, RowsCycleAndTheAddressIsCompleted) {
    openPanel({});
    EXPECT_TRUE(Switch_ForceClose_Ads);
    tapText("广告控制：全关", 0);
    EXPECT_TRUE(Switch_Game_AlwaysAds && !Switch_ForceClose_Ads);
    // Each text is the speed before its tap, so the steps are 0.5 and 3.00 is followed by 0.50.
    for (const std::string speed : {"1.00", "1.50", "2.00", "2.50", "3.00", "0.50"})
        tapText("游戏速度：" + speed, 0);
    tapText("AB关卡：默认", 0);
    tapText("AB关卡：A", 0);
    EXPECT_EQ(save().checkLevelTestAorB(), "B");

    // Copied before the first change, since the row has to lead from the custom address back to
    // this one.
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
    // Set to zero first, so that +100 gives exactly 100 whatever the start gave.
    tap("count_Goods_5/清零");
    tap("count_Goods_5/+100");
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), 100);
    for (const std::string row : {"timer_Energy", "timer_Goods_2"})
        tap(row + "/+1h");
    // One hour is 3600 seconds; the limit of 3500 leaves room for the time that passes during the
    // taps.
    EXPECT_TRUE(save().checkEnergyUnLimit() && save().checkUnlimitGoodsRemaining(2) > 3500);
    for (const std::string row : {"timer_Energy", "timer_Goods_2"})
        tap(row + "/清零");
    EXPECT_FALSE(save().checkEnergyUnLimit() || save().checkUnlimitGoodsRemaining(2) > 0);
    tap("PopupLayerDebugInfo/closeBtn");

    tapText("活动开关");
    // Turns all events off, after which activity 2 is switched on alone. The daily challenge
    // therefore stays off and must be invalid after the next fetch, although the setup offers it.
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

TEST_F(DebugPanelTest, TheOtherRowsReachWhatTheyName) {
    openPanel({.level = 60, .events = {"pass"}});
    const std::pair<const char*, const Debug::Switch&> switches[] = {
        {"设置页面显示debug：是", Debug::ButtonInSettings},
        {"防沉迷：关", Debug::AntiAddiction},
        {"热更地址切换：默认", Debug::UpdateTest},
        {"收集翻倍：关", Debug::DoubleCollect}};
    for (const auto& [row, stored] : switches) {
        tapRows({row});
        // Compared with the default rather than with a fixed value, because one tap must move each
        // switch away from where it began.
        EXPECT_NE(stored.isOn(), stored.atFirst) << row;
    }

    // Filled with real text first, so that the empty result below proves getUserInfo() overwrote
    // both.
    std::string name = "Li", number = "42";
    AntiAddictionManager::saveUserInfo(name, number);
    tapRows({"防沉迷账号清除", "无尽宝藏跳过购买：关", "通行证激活：关"});
    AntiAddictionManager::getUserInfo(name, number);
    EXPECT_EQ(name + number, "");
    EXPECT_TRUE(UserDataActivityEndlessTreasure::s_skipPurchase && DataSorbelPass.purchased);

    enter("passLevelField", "2");
    // 9999 is cut to one point below the score of levelAwards[2]. The points added next therefore
    // carry the pass beyond level 2, which is seen after the panel closes.
    EXPECT_EQ(std::stoi(enter("passScoreField", "9999")), DataSorbelPass.levelAwards[2].score - 1);
    EXPECT_EQ(enter("passAddScoreField", "9"), "0006");
    back();
    EXPECT_GT(DataSorbelPass.level, 2);

    tap("btnDebug");
    tapRows({"删除账号"});
    settle();
    EXPECT_EQ(server().heard(Kind::DeleteAccount).size(), 1u);
}

TEST_F(DebugPanelTest, ALevelIsCountedLostContinuedForNothingAndWon) {
    openPanel({.level = 31});
    tapRows({"统计颜色棋子：关", "统计胜利时得分：关", "复活方式：要联网", "复活后：要加道具"});
    engine::Settings::setBool("HadRate", true);
    level::enterFile(*this, "04_thin_ice", 31);
    level::awaitTurn(*this);
    MatchDataPool& board = *GameDirector::getInstance()->getMatchDataPool();
    // Puts the blue goal out of reach of the eight turns, so collecting pieces can't win the level
    // before the panel's own buttons are tried.
    board.missionTargets[MissionBlue] = 999;
    for (int turn = 0; turn < 8; ++turn)
        level::playTurn(*this);
    EXPECT_GT(board.missionCollected[MissionBlue], 0);
    EXPECT_TRUE(says(ui::filled("收集蓝色棋子：%d", board.missionCollected[MissionBlue])));

    const int gold = save().getPlayerGold();
    tapText("失败");
    ASSERT_TRUE(runUntil([] { return shows("btnPlayOn"); }, 10)) << dump();
    run(1);
    tap("btnPlayOn", 4);
    // Playing on is free because of the rows tapped at the start; the turn after it shows that the
    // board accepts moves again.
    EXPECT_EQ(save().getPlayerGold(), gold);
    ASSERT_TRUE(level::playTurn(*this));

    tapText("胜利");
    ASSERT_TRUE(runUntil([] { return says("胜利时得分：10000"); }, 20)) << dump();
    EXPECT_EQ(save().getStageScore(31), 10000);
}

TEST_F(DebugPanelTest, ThePauseLeadsToItAndALevelCanBeShownBare) {
    Switch_Game_Test = 1;
    start();
    toLevel(2);
    level::awaitTurn(*this);
    tap("m_btnSkip");
    tap("pause_btn");
    tap("btnDebug");
    tapRows({"战斗页UI：显示", "速通按钮：显示"});
    back();
    EXPECT_TRUE(shows("quit_btn") && !find("PopupLayerDebugInfo"));

    // The level is entered afresh, so the hidden interface is checked from its first frame on, the
    // guide included.
    toEmptyScene();
    toLevel(1);
    level::playTurn(*this);
    EXPECT_FALSE(shows("scorePanel") || shows("pause_btn") || shows("btnItemHammer") || says("胜利"));
    EXPECT_FALSE(find("NewGuideLayer"));
}

TEST_F(DebugPanelTest, InItsDailyModeAnyLevelIsOpenAndNoWinIsKept) {
    openPanel({.level = 60, .events = {"daily_challenge"}});
    tapRows({"测试每日挑战：关"});
    // Set before the map is built, so that it comes up with the daily buttons. Button 3 must open
    // although no daily level has been won.
    shownMap.stageType = StageType_Daily;
    toMap();
    run(3);
    tap("dailyBtn_3");
    tap("btnStart", 0);
    awaitScene("GameScene");
    level::awaitTurn(*this);
    tapText("胜利");
    ASSERT_TRUE(runUntil([] { return shows("WinLayer"); }, 20));
    // The win layer has been shown, yet no star may be saved in this mode.
    EXPECT_EQ(save().getDailyStar(3), 0);
}

TEST_F(DebugPanelTest, AutoPlayGoesFromTheLevelsPopupToItsEnd) {
    Switch_Game_Test = Switch_AutoPlay = Switch_ForceClose_Ads = true;
    start({.level = 38});
    engine::Settings::setBool("HadRate", true);
    engine::Settings::setBool("fanPagePost", true);
    add(PopupLayerStageInfo::create(38, StageType_Normal), 0);
    awaitScene("GameScene");
    // No tap is given from here on. Whether automatic play wins or loses isn't fixed, so either
    // end will do.
    ASSERT_TRUE(runUntil([] { return shows("WinLayer") || shows("btnPlayOn"); }, 200));
    EXPECT_EQ(Play_LevelID, 38);
}

TEST_F(DebugPanelTest, TheLayoutEditorMovesAPopupsButtonForGoodAndWritesItsFile) {
    Switch_Game_UIEdit = true;
    start();
    open(PopupLayerEnum_ExitGame);
    tapText("Open");
    const Vec2 from = engine::TestKit::middle(*find("cancelBtn")), way{40, -200};
    kit().drag(from, from + way);
    // Closing the editor writes the output file. After that the button must work as a button
    // again, and a newly opened popup must show it at the dragged place, within one unit.
    tapText("Close");
    EXPECT_FALSE(find("messageBox"));
    EXPECT_THAT(engine::Files::readText(CUIEdit::m_strUIConfigOutputPath), testing::HasSubstr("cancelBtn"));

    tap("cancelBtn");
    EXPECT_TRUE(touchGetsThrough());
    open(PopupLayerEnum_ExitGame);
    EXPECT_LT(engine::TestKit::middle(*find("cancelBtn")).distance(from + way), 1);
}

TEST_F(DebugPanelTest, TheMapToolPagesThroughItsLooks) {
    Switch_Game_Test = Switch_SetNewMap = true;
    start();
    toMap();
    run(3);
    // Seven looks in a ring: the eighth check finds 21 again. The number is compared before the
    // tap that turns the page.
    for (const int look : {21, 11, 19, 12, 20, 24, 26, 21}) {
        EXPECT_EQ(find("preview")->tag(), look);
        tap("btnCorner", 0.1);
    }

    // From here the same corner button no longer changes the look but moves the scenery in front
    // of the map's buttons and back.
    static_cast<SetMapLayer*>(find("SetMapLayer"))->initUiEdit();
    for (const bool before : {false, true, false}) {
        EXPECT_EQ(find("SetMapLayer/scenery")->z() > find("btn_1")->z(), before);
        tap("btnCorner", 0.1);
    }
}

} // namespace
