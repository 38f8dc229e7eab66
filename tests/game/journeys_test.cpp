/*
 * Plays through the game as a player would, by touches on what is visible, from the launch over
 * home and map into levels and the shop. The helpers in Journey wait for a button before touching
 * it and name exactly the popups that may greet the player, so an extra or missing one fails the
 * test. Journeys with an earlierRun launch the game a second time and check what was kept. The
 * same journeys are repeated with different network lines and screen sizes.
 */
#include "base/settings.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"

// The whole game from its launch on, by touches. A day of an event is played in small_events_test.cpp.

using namespace engine;

namespace {

constexpr char kCheckIn[] = "PopupLayerCheckIn", kInvitation[] = "PopupLayerSocialLogin",
               kOffer[] = "PopupLayerNoobGift", kNextLevel[] = "PopupLayerStageInfo";

class Journey : public ScreenTest {
protected:
    using Names = std::vector<std::string>;

    void press(std::string_view path) {
        // Waits up to 20 seconds, because answers may be slow; the dump shows what was there
        // instead.
        ASSERT_TRUE(runUntil([&] { return shows(path); }, 20)) << path << " doesn't come:\n" << dump();
        run(1);
        // A button whose middle lies off the screen could still be tapped by name here, but no
        // player could reach it.
        EXPECT_TRUE(VisibleRect::getVisibleRect().contains(TestKit::middle(*find(path)))) << path;
        tap(path, 0);
    }
    // Each journey says who may greet the player, and nobody else may.
    void arriveOnTheMap(const std::string& greeter) {
        awaitScene("StageScene");
        EXPECT_EQ(closePopups(), Names{greeter});
    }
    // Used for first and later launches alike. Popups closed at home come first in the list and
    // those on the map after them, and both names and order have to match.
    void launchToTheMap(const Names& greeters) {
        startAsPlayer({.level = 32});
        DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
        Settings::setBool("HadRate", true);
        run(1);
        // Only asked for when it is there, as a later launch may not show it.
        if (shows("acceptButton")) press("acceptButton");
        Names seen = closePopups();
        press("start_game_btn");
        awaitScene("StageScene");
        run(3); // the first greeting waits for what it needs
        std::ranges::copy(closePopups(), std::back_inserter(seen));
        EXPECT_EQ(seen, greeters);
    }
    // Goes through the level's popup as a player does, so no other popup may be in the way.
    void enterLevel(int level) {
        press("levelBtn_" + std::to_string(level));
        press("PopupLayerStageInfo/btnStart");
        awaitScene("GameScene");
    }
    static std::string goldOnTheMap() { return static_cast<Label*>(find("btnGold/goldLabel"))->string(); }
};

TEST_F(Journey, aNewPlayerPlaysTheFirstThreeLevelsAndIsInStepWithTheServer) {
    startAsPlayer();
    press("acceptButton");
    awaitScene("GameScene");
    // A new player comes straight into level 1 without seeing the map. Each round starts inside a
    // level and ends inside the next one, so after the third, level 4 is open but not played.
    for (int level = 1; level <= 3; ++level) {
        ASSERT_EQ(Play_LevelID, level);
        ASSERT_TRUE(rig::level::playToEnd(*this)) << level;
        press("WinLayer/close_btn");
        awaitScene("StageScene");
        run(6);                            // the head walks on
        if (level == 3) press("claimBtn"); // the gift on level 4
        // Level 1 is followed by PopupLayerTurnTable, levels 2 and 3 by the popup of the next
        // level. That one is closed here and opened again by enterLevel.
        arriveOnTheMap(level == 1 ? "PopupLayerTurnTable" : kNextLevel);
        enterLevel(level + 1);
    }
    // Lets what is still under way reach the server before both sides are compared.
    settle();
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 4);
    EXPECT_EQ(goodsDifference(), "");
}

// A phone's line is slow, and brings lists, catalogue and counts anew whatever the player is doing.
struct LineOfPhone {
    // Becomes the last part of the test's name, so it has to be unique and made of letters, digits
    // or underscores.
    const char* name;
    double answerSeconds;
    bool restless;
};

class JourneyOnEachLine : public Journey, public testing::WithParamInterface<LineOfPhone> {
protected:
    void SetUp() override {
        // Set before the test body launches the game, so the line is like this from the first
        // request on.
        answerSeconds = GetParam().answerSeconds;
        restless = GetParam().restless;
    }
};

INSTANTIATE_TEST_SUITE_P(Of, JourneyOnEachLine,
                         testing::Values(LineOfPhone{"quick", 0, false}, LineOfPhone{"slow", 0.3, false},
                                         LineOfPhone{"restless", 0, true}),
                         [](const auto& each) { return each.param.name; });

TEST_P(JourneyOnEachLine, aLostLevelGoesOnForGoldAndIsWonWithoutCostingEnergy) {
    decoding = Textures::Decoding::Usual; // from other threads, as on a phone
    earlierRun([&] {
        launchToTheMap({kCheckIn});
        // Energy must be full at the start; otherwise the comparison after the second launch would
        // say nothing about what the level cost.
        ASSERT_EQ(save().getPlayerEnergy(), save().getEnergyMaxLimit());
        const int gold = save().getPlayerGold();
        enterLevel(32);
        rig::level::lose(*this);
        press("PopupLayerSelectContinue/btnPlayOn");
        ASSERT_TRUE(runUntil(rig::level::isPlayersTurn, 20)) << dump();
        // Playing on gives five more steps, and the gold seen on the map later is 90 less.
        EXPECT_EQ(GameDirector::getInstance()->getRemainStep(), 5);
        rig::level::win(*this);
        press("WinLayer/close_btn");
        arriveOnTheMap(kOffer);
        EXPECT_EQ(goldOnTheMap(), std::to_string(gold - 90));
        EXPECT_EQ(goodsDifference(), "");
    });

    launchToTheMap({kInvitation}); // a start takes the energy of a level that was left open
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 33);
    EXPECT_EQ(save().getPlayerEnergy(), save().getEnergyMaxLimit());
}

TEST_P(JourneyOnEachLine, goldIsBoughtFromTheMapAndIsThereAtTheNextLaunch) {
    earlierRun([&] {
        launchToTheMap({kCheckIn});
        const int gold = save().getPlayerGold();
        press("btnGold");
        press("gold_1/buyBtn");
        ASSERT_TRUE(runUntil([] { return shows("PopupLayerPurchaseSuccess"); }, 20)) << dump();
        press("PopupLayerPurchaseSuccess/goldIcon");
        press("ShopLayer/closeBtn");
        run(2);
        EXPECT_EQ(goldOnTheMap(), std::to_string(gold + 500));
        // The local variable ends with the earlier run, so the expected sum is kept in the
        // settings for the second launch to read.
        Settings::setInt("gold", gold + 500);
    });

    launchToTheMap({kInvitation});
    EXPECT_EQ(goldOnTheMap(), std::to_string(Settings::getInt("gold")));
    // One purchase must be counted once, even though the game was launched again after it.
    EXPECT_EQ(save().getIapTimes("sorbel_gold_1"), 1);
    EXPECT_EQ(goodsDifference(), "");
}

class JourneyOnEachScreen : public Journey, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(JourneyOnEachScreen, leadsFromTheLaunchOverHomeAndMapIntoALevelAndBack) {
    // The size has to be set before the launch, as the screens are laid out for it.
    std::tie(frameWidth, frameHeight) = GetParam();
    launchToTheMap({kCheckIn});
    enterLevel(32);
    rig::level::win(*this);
    press("WinLayer/close_btn");
    arriveOnTheMap(kOffer);
    // After the win the head has to stand at level 33, the next one, whatever the screen's shape.
    // Only the horizontal place is compared.
    EXPECT_NEAR(TestKit::middle(*find("selfHead")).x, TestKit::middle(*find("levelBtn_33")).x, 0.1);
    EXPECT_NEAR(find("btnGold")->scale(), 1, 0.05);
}

// Width to height is about 0.46, 0.56 and 0.75, from a long phone to a tablet.
INSTANTIATE_TEST_SUITE_P(TallWideAndTablet, JourneyOnEachScreen,
                         testing::Values(std::pair{108, 234}, std::pair{108, 192}, std::pair{192, 256}));

} // namespace
