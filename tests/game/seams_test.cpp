// What one scene leaves for the next: from level to level, and from a login to the map.

#include "app/Navigation.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "map/scene/CSceneStage.h"
#include "platform/JavaEntries.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

namespace level = rig::level;
using engine::TestKit;
using Videos = DesktopJava::Videos;

class SeamTest : public ScreenTest {
protected:
    void await(std::string_view screen) {
        ASSERT_TRUE(runUntil([&] { return shows(screen); }, 20)) << screen << " doesn't come:\n" << dump();
        run(1);
    }
    void openMap() {
        toMap();
        closePopups();
    }
    void play(int number, const std::vector<const char*>& boosters = {}) {
        add(PopupLayerStageInfo::create(number, StageType_Normal));
        for (const char* booster : boosters)
            tap(booster, 0.2);
        tap("btnStart", 0);
        awaitScene("GameScene");
    }
    static std::string button(int number) { return ui::filled("levelBtn_%d", number); }

    void expectMapAroundNewestLevel() {
        const std::string newest = button(save().getCurrentMaxUnlockLevel());
        ASSERT_TRUE(runUntil([&] { return shows(newest) && !find("loadingLayerSprite"); }, 10)) << dump();
        const engine::Vec2 place = TestKit::middle(*find(newest));
        EXPECT_NEAR(place.y, VisibleRect::center().y, 20);
        EXPECT_NEAR(TestKit::middle(*find("selfHead")).distance(place), 108, 0.1);
        EXPECT_TRUE(CSceneStage::getInstance()->getTouchEnable());
        tap(newest);
        EXPECT_TRUE(shows("PopupLayerStageInfo"));
    }
};

// ---- From level to level

TEST_F(SeamTest, boostersOfALevelThatWasLeftInItsLessonStayWithThePlayer) {
    start({.level = 10});
    DesktopJava::setVideos(Videos::NoneReady);
    give("Goods_1=1+Goods_3=1");
    const int stock = save().getFixedTypePropCount(1);
    play(10, {"ItemStartBtn1", "ItemStartBtn3"});
    await("NewGuideLayer");
    dk::MessageCenter::getInstance()->postMessage(Msg_AppDidEnterBackground);
    run(1);
    tap("quit_btn");
    await("LoseLayer");
    tap("LoseLayer/close_btn", 0);
    awaitScene("StageScene");
    run(2);
    closePopups();

    play(9);
    level::awaitTurn(*this);
    run(3);
    EXPECT_EQ(save().getFixedTypePropCount(1), stock);
}

struct Moment {
    const char* name;
    bool nextLevel; // the reward comes there, and else on the win popup
};
class PiggyReward : public SeamTest, public testing::WithParamInterface<Moment> {};

TEST_P(PiggyReward, belongsToTheLevelItWasAskedFor) {
    start({.level = 31, .events = {"piggybank"}});
    for (const char* asked : {"HadRate", "fanPagePost"})
        engine::Settings::setBool(asked, true);
    level::enterFile(*this, "04_thin_ice", 31);
    level::awaitTurn(*this);
    GameDirector::getInstance()->resetStarScore(1, 9'000'000, 9'900'000);
    level::win(*this);
    await("PiggyBankLayer");
    run(6);
    DesktopJava::setVideos(Videos::Silent);
    tap("videoBtn", 12);
    for (int taps = 0; taps < 4 && !shows("WinLayer"); ++taps) {
        kit().tap(VisibleRect::center());
        run(1.5);
    }
    ASSERT_TRUE(shows("starSpr_1") && !shows("starSpr_3"));
    if (GetParam().nextLevel) {
        DesktopJava::setVideos(Videos::NoneReady);
        tap("WinLayer/close_btn", 0);
        awaitScene("StageScene");
        run(6);
        closePopups();
        play(32);
        run(2);
    }
    JavaEntries::RewardVideoonRewarded();
    JavaEntries::RewardVideoClose();
    run(2);
    if (!GetParam().nextLevel) {
        EXPECT_TRUE(shows("starSpr_3"));
        EXPECT_FALSE(shows("starSpr_2"));
    }
    EXPECT_EQ(save().getStageStar(31), 2);
    EXPECT_EQ(save().getStageStar(32), 0);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 32);
}
INSTANTIATE_TEST_SUITE_P(Late, PiggyReward,
                         testing::Values(Moment{"onTheWinPopup", false}, Moment{"inTheNextLevel", true}),
                         [](const auto& each) { return each.param.name; });

// ---- From a login to the map

TEST_F(SeamTest, aLoginOnTheMapLeadsToTheAccountsNewestLevel) {
    start({.level = 20});
    openMap();
    switchAccount();
    run(2);
    closePopups(); // the account's check-in
    expectMapAroundNewestLevel();
}

TEST_F(SeamTest, aLoginWhileTheMapLoadsDoesSoToo) {
    start({.level = 20});
    changeScene(GoToMapScene());
    Phone::switchAccount();
    awaitScene("StageScene");
    run(1);
    closePopups();
    run(1);
    if (shows("SocialLoginLayer/confirmBtn")) tap("SocialLoginLayer/confirmBtn");
    expectMapAroundNewestLevel();
}

TEST_F(SeamTest, aLoginOnTheWinPopupShowsNoUnlockOfTheOtherAccount) {
    start({.level = 29}); // the next level brings a gift
    DesktopJava::setVideos(Videos::NoneReady);
    level::enterFile(*this, "04_thin_ice", 29);
    level::win(*this);
    await("WinLayer");
    Phone::switchAccount();
    awaitScene("StageScene");
    EXPECT_TRUE(CSceneStage::getInstance()->getTouchEnable());
    run(4); // a level tapped before the map has greeted opens the check-in
    if (shows("SocialLoginLayer/confirmBtn")) tap("SocialLoginLayer/confirmBtn");
    closePopups();
    expectMapAroundNewestLevel();
}

// ---- From phone to phone

TEST_F(SeamTest, aNewPhoneShowsWhereThePlayerStands) {
    useDevice("old");
    earlierRun([this] {
        start({.level = 150, .device = {.identity = "player"}});
        settle();
    });
    useDevice("new");
    start({.loggedIn = false, .device = {.identity = "player"}});
    openMap();
    tap(button(1));
    ASSERT_TRUE(shows("PopupLayerStageInfo"));
    ASSERT_TRUE(logIn());
    ASSERT_EQ(save().getCurrentMaxUnlockLevel(), 150);
    EXPECT_FALSE(shows("PopupLayerStageInfo")); // of a level far from where the map stands now
    closePopups();
    expectMapAroundNewestLevel();
}

} // namespace
