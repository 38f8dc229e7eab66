/*
 * Plays the minor events through their popups, the map and real levels, then compares what the
 * screens show with the event records and the save. A test starts the game with the events it
 * needs, opens a popup directly or waits for it on the map, and taps widgets by name. The
 * fixture's winLevel, readStory and takeAward all wait through await, which closes other popups in
 * the way. Video states, server faults and skipped days must be set before the tap they are meant
 * for. The records are globals shared with the game, so some tests change them under an open
 * popup.
 */
#include "base/settings.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "map/scene/CSceneStage.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

namespace level = rig::level;
using testing::ElementsAre;

constexpr char kStory[] = "PopupLayerStory", kTasks[] = "PopupLayerActDailyTasks";

class SmallEventsTest : public ScreenTest {
protected:
    // The label must be on screen and must be a ui::Label: the result of find is cast and used
    // unchecked, and find gives null for a missing widget.
    static std::string textOf(std::string_view label) {
        return static_cast<ui::Label*>(find(label))->string();
    }
    static int gold() { return save().getPlayerGold(); }

    // A player whom nothing else interrupts.
    void startQuietly(int level, const char* event) {
        start({.level = level, .events = {event}});
        for (const char* asked : {"HadRate", "fanPagePost"})
            engine::Settings::setBool(asked, true);
        DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
        save().playerCheckIn();
    }

    // Closes whatever else comes first.
    void await(std::string_view screen) {
        // Up to six waits, and after each failed one a back closes the popup on top. Without a
        // modal layer there is nothing to close, and back could leave the map itself.
        for (int i = 0; i < 6 && !runUntil([&] { return shows(screen); }, 8); ++i)
            if (DataCommon.modalLayers > 0) back();
        // Checks again because the last back may have uncovered the screen. It throws, since a
        // gtest ASSERT in a helper would only leave the helper and let the test tap on without its
        // screen.
        if (!shows(screen)) throw std::runtime_error(std::string(screen) + " doesn't come:\n" + dump());
        run(1.2);
    }

    // From its pre-level popup back to the map.
    void winLevel() {
        await("btnStart");
        tap("btnStart", 0);
        awaitScene("GameScene");
        level::win(*this);
        // The bonus after the last move goes on for a while, so the corner is tapped once a round
        // until the win popup is there. After 60 rounds await takes over and throws if it still
        // doesn't come.
        for (int i = 0; i < 60 && !shows("WinLayer"); ++i) {
            kit().tap(VisibleRect::leftBottom() + Vec2{20, 20});
            run(1);
        }
        await("WinLayer");
        tap("WinLayer/close_btn", 0);
        awaitScene("StageScene");
    }

    // Counts the taps until the layer is gone. A tap on a line that is still being typed only
    // completes it, so the count equals the lines only if each is typed out before its tap. The
    // limit of ten ends the loop for a story that never closes.
    int readStory() { // answers its number of lines
        await(kStory);
        int lines = 0;
        for (; shows(kStory) && lines < 10; ++lines)
            tap("dialogBox", 0.6);
        return lines;
    }

    void takeAward() {
        await("PopupLayerAwardClaim");
        tap("claimNode");
    }
};

TEST_F(SmallEventsTest, AStoryTypesByTheWordAndTellsItsEndOnce) {
    start();
    std::vector<std::string> ends;
    // Listens before the first call, so that an end sent for the unknown scene would be caught
    // too. The string behind the tag is copied, as the pointer belongs to the sender.
    ui::listen(scene(), Msg_StoryPlayEnd,
               [&](void* tag) { ends.push_back(*static_cast<std::string*>(tag)); });
    UserDataActivityNine::getInstance()->showStoryLayer(1, "no scene");
    EXPECT_FALSE(find(kStory));

    UserDataActivityNine::getInstance()->showStoryLayer(0, "garden");
    kit().tap(VisibleRect::center()); // too early
    ASSERT_TRUE(runUntil([] { return !textOf("text").empty(); }, 1));
    EXPECT_EQ(textOf("text"), "Oh");
    // The first tap completes the line being typed, and only the second goes on to the next line,
    // which brings in npc_2.
    tap("dialogBox", 0);
    EXPECT_THAT(textOf("text"), testing::EndsWith("this place!"));
    EXPECT_FALSE(shows("npc_2"));
    tap("dialogBox");
    EXPECT_THAT(textOf("text"), testing::StartsWith("The gate"));
    EXPECT_EQ(find("npc_2")->position(), (Vec2{840, 360}));

    // Three ways to finish come in quick succession, yet the end may be told only once: a second
    // message would make the list "garden", "garden".
    kit().tap(Vec2{100, 50});
    kit().tap(Vec2{100, 50});
    back();
    EXPECT_THAT(ends, ElementsAre("garden"));
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(SmallEventsTest, TheGardenIsPlayedThroughWithItsStoriesAndGifts) {
    startQuietly(60, "nine");
    give("EnergyTime=10");
    toMap();
    await("PopupLayerActNinePost");
    tap("playBtn");
    EXPECT_EQ(readStory(), 3);

    // Level number to the number of lines in the story that follows it. The opening story is read
    // before the loop and the closing one after it, so neither is listed.
    const std::map<int, int> linesAfter = {{3, 2}, {7, 2}, {14, 3}, {20, 2}};
    // Read after the opening story, so the 350 gold checked at the end is what the twenty levels
    // and their gifts bring together.
    const int before = gold();
    for (int number = 1; number <= 20; ++number) {
        SCOPED_TRACE(number);
        // Seven levels are played for real: 3, 7, 14 and 20 for their stories, 5, 12 and 20 for
        // their gifts, and 1 as the plain case. The other thirteen are completed directly to save
        // time.
        if (linesAfter.contains(number) || number == 1 || number == 5 || number == 12) {
            tap(ui::filled("level_btn_%d", number));
            winLevel();
        } else { // nothing comes after these
            UserDataActivityNine::getInstance()->completeLevel(number, 3, 1000);
            // Without a played level there is no return from the game scene, so the map to show is
            // chosen by hand.
            shownMap.stageType = StageType_ActivityNine;
            toMap();
        }
        if (linesAfter.contains(number)) {
            EXPECT_EQ(readStory(), linesAfter.at(number));
        }
        // The story check stands before this one because level 20 has both: its story comes first,
        // then the gift, and then the closing story read after the loop.
        if (number == 5 || number == 12 || number == 20) {
            await("PopupLayerFullScreenAward");
            tap("claimBtn");
        }
        run(3);
    }
    EXPECT_EQ(readStory(), 3);
    EXPECT_TRUE(shows("door_1") && shows("door_2") && shows("door_3"));
    // Stories are recorded by level number, with 0 for the opening and 21, one past the last
    // level, for the closing one.
    EXPECT_THAT(DataActivityNine.shownStories, ElementsAre(0, 3, 7, 14, 20, 21));
    EXPECT_EQ(gold(), before + 350);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(SmallEventsTest, TheEndlessModeGreetsAndIsPlayedUntilABoxOpens) {
    startQuietly(5700, "endless");
    int losses = 0;
    save().completeStage(5700, 9000, 3, losses);
    fetchEvents();
    UserDataActivityUnlimitModel& endless = *UserDataActivityUnlimitModel::getInstance();
    const TreasureBoxInfo box = endless.getCurTreasureBoxInfo();
    // Four stars short, so one win of at most three stars can't open the box. With a need of 20
    // the count starts at 16, a three-star win makes it 19, and the loop below has to run.
    endless.addStar(box.need - 4);
    endless.recordGetStar();
    shownMap.levelID = 5700;
    toMap();
    await("PopupLayerActUnlimiteGreet");
    tap("btnStart");
    winLevel();
    EXPECT_EQ(DataUnlimitModel.stageLevel, 2);

    while (DataUnlimitModel.stageStar < box.need) {
        // Bounds the loop by the worst case of one star a win. The win above leaves three stars
        // missing at level 2, then two at level 3 and one at level 4, and the next win opens the
        // box.
        ASSERT_LE(DataUnlimitModel.stageLevel, 4);
        run(8);
        closePopups();
        tap("m_btnTreasureBox");
        EXPECT_TRUE(says("Stars to the next box: " + std::to_string(box.need - DataUnlimitModel.stageStar)));
        tap("btnStart");
        winLevel();
    }
    await("PopupLayerTreasureBox");
    EXPECT_EQ(endless.getCurTreasureBoxInfo().boxesDone, 1);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(SmallEventsTest, TheCentreFollowsTheEventsAndComesBackFromABanner) {
    start({.level = 30, .events = {"promotion"}});
    open(PopupLayerEnum_ActivityCenter);
    EXPECT_TRUE(shows("banner_promotion/lbRemainTime") && shows("banner_turntable/KEY_TIP_INFO"));
    EXPECT_FALSE(shows("banner_shopProps") || shows("banner_map/KEY_TIP_INFO"));
    tap("banner_turntable");
    // The centre's banners are hidden while the popup opened from one of them is up, and back must
    // bring them in again.
    EXPECT_TRUE(shows("PopupLayerTurnTable") && !shows("banner_map"));
    back();
    ASSERT_TRUE(shows("banner_map"));

    // The tip lasts until the banner has been visited, and returns when a new day begins.
    EXPECT_TRUE(shows("banner_promotion/KEY_TIP_INFO"));
    tap("banner_promotion");
    back(2);
    EXPECT_FALSE(shows("banner_promotion/KEY_TIP_INFO"));
    skip(dk::one_day_second);
    EXPECT_TRUE(shows("banner_promotion/KEY_TIP_INFO"));

    // The event ends while the centre is open, so the banner has to go without the centre being
    // opened again.
    DataPromotion.reset();
    run(0.9);
    EXPECT_FALSE(shows("banner_promotion"));
}

TEST_F(SmallEventsTest, EachVideoGivesOneRandomGiftAlsoWhenThePopupIsLeft) {
    start({.level = 30, .events = {"randgift"}});
    // Adds up what is left of the three unlimited goods and rounds up to whole minutes: 599
    // seconds give (599 + 59) / 60 = 10, and nothing left gives 59 / 60 = 0.
    const auto freeMinutes = [] {
        return (save().checkUnlimitGoodsRemaining(1) + save().checkUnlimitGoodsRemaining(2) +
                save().checkUnlimitGoodsRemaining(3) + 59) /
               60;
    };
    // The count is the total of rewarded videos so far, not the number to watch now. A failed
    // ASSERT leaves only this lambda, and the test goes on.
    const auto watch = [this](int count) {
        tap("btnVideo", 0);
        ASSERT_TRUE(runUntil([=] { return DataRandGift.userWatchCount == count; }, 10));
    };
    open(PopupLayerEnum_ActRankGift);
    // A video closed early must give nothing and leave the popup ready for another try.
    DesktopJava::setVideos(DesktopJava::Videos::ClosedEarly);
    tap("btnVideo", 6);
    EXPECT_EQ(freeMinutes(), 0);
    EXPECT_TRUE(shows("lights"));

    DesktopJava::setVideos(DesktopJava::Videos::Rewarded);
    watch(1);
    tap("closeBtn", 0.3); // deaf while the light lands
    EXPECT_EQ(textOf("duration"), "10m");
    takeAward();
    EXPECT_EQ(textOf("duration"), "30m");
    watch(2);
    // The second gift is left unclaimed by closing the popup, but it still counts in the sum
    // below.
    back();
    open(PopupLayerEnum_ActRankGift);
    watch(3);
    takeAward();
    EXPECT_TRUE(shows("btnUsedUp"));
    // The labels above announce 10 and then 30 minutes, which leaves 60 for the third gift. The
    // tolerance is for the time that runs off during the test.
    EXPECT_NEAR(freeMinutes(), 100, 1);
    // One claim for each rewarded video, and none for the one closed early.
    EXPECT_EQ(server().heard(Kind::RandGiftClaim).size(), 3u);
    skip(dk::one_day_second);
    EXPECT_FALSE(find("PopupLayerActRankGift"));
}

TEST_F(SmallEventsTest, TheGiftAgainstLeavingEndsInTheGiftOrInAnError) {
    start({.level = 30, .events = {"prevent_loss"}});
    const int before = gold();
    // Only the first claim gets this refusal; the second one, after the popup is opened again, is
    // answered normally.
    server().setFault(Kind::PreventLossClaim, Fault::answers(R"({"status":0})").once());
    open(PopupLayerEnum_ActPreventLoss);
    // Back doesn't close this popup: the claim button must still be there for the next tap.
    back();
    tap("btnClaim", 3);
    EXPECT_TRUE(shows("PopupLayerException") && !find("btnClaim"));
    back();
    open(PopupLayerEnum_ActPreventLoss);
    tap("btnClaim", 3);
    EXPECT_EQ(gold(), before + 50);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(SmallEventsTest, ADayOfTasksFromTheFirstLevelToItsEnd) {
    startQuietly(30, "dailytasks");
    toMap();
    closePopups();
    // The task's button starts a level as long as the task is unfinished, and the hint counts from
    // 0/2 to 1/2. After the second win the same button claims.
    for (int wins = 0; wins < 2; ++wins) {
        tap("m_btnDailyTasks");
        EXPECT_EQ(textOf("success_pass_level/lbHint"), std::to_string(wins) + "/2");
        tap("success_pass_level/btnRight");
        winLevel();
        run(4);
        closePopups();
    }
    tap("m_btnDailyTasks");
    EXPECT_TRUE(shows("btnLoadingAd"));
    // The first claim fails on the connection. It must leave the task claimable, so the next tap
    // on the same button earns the 20 points.
    server().setFault(Kind::DailyTasksActiveness, Fault::down().once());
    tap("success_pass_level/btnRight", 2);
    EXPECT_TRUE(shows("exceptionLayer"));
    back();
    tap("success_pass_level/btnRight", 3);
    EXPECT_TRUE(shows("success_pass_level/spFlag"));
    EXPECT_EQ(textOf("todayCounter"), "20");
    // With 20 points the gift is still out of reach, so the tap only previews it. The ten points
    // of the video task below make it claimable.
    tap("todayGift_0");
    EXPECT_TRUE(shows("PopupLayerAwardPreview"));
    back();

    DesktopJava::setVideos(DesktopJava::Videos::Rewarded);
    await("watch_ad/btnRight");
    EXPECT_THAT(engine::TestKit::texts(*find("watch_ad/btnRight")), ElementsAre("Watch"));
    server().setFault(Kind::DailyTasksActiveness, Fault::down().once());
    tap("watch_ad/btnRight", 8);
    EXPECT_TRUE(shows("exceptionLayer"));
    back();
    back();
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady); // the one that was watched is enough
    tap("m_btnDailyTasks");
    tap("watch_ad/btnRight", 3);
    EXPECT_TRUE(shows("watch_ad/spFlag") && !shows("btnLoadingAd"));
    // The 20 points of the level task and 10 of the video task.
    EXPECT_EQ(textOf("weekCounter"), "30");
    const int before = gold();
    tap("todayGift_0");
    takeAward();
    EXPECT_EQ(gold(), before + 10);
    EXPECT_TRUE(shows("todayGift_0/spClaimed"));

    skip(dk::one_day_second);
    EXPECT_FALSE(find(kTasks));
    closePopups();
    tap("m_btnDailyTasks");
    // A new day clears the day's points, while the week keeps its 30.
    EXPECT_EQ(textOf("todayCounter") + " " + textOf("weekCounter"), "0 30");
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(SmallEventsTest, TheTasksOutliveTheirRecord) {
    start({.level = 30, .events = {"dailytasks"}});
    UserDataActivityDailyTasks::getInstance()->completeTask("pass_level", 3);
    DataDailyTasks.tasks[0].icon = "of_a_later_version.png";
    open(PopupLayerEnum_ActDailyTasks);
    // The popup is already built from these lists, so any tap that still indexes into them would
    // read past their end.
    DataDailyTasks.tasks.clear();
    DataDailyTasks.day.awards.clear();
    tap("todayGift_2");
    tap("pass_level/btnRight");
    EXPECT_TRUE(shows("PopupLayerException"));
    back();
    back();

    // Opens the popup once more with the record back at its defaults; it must not leave a layer
    // behind that swallows touches.
    DataDailyTasks.reset();
    open(PopupLayerEnum_ActDailyTasks);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(SmallEventsTest, TheBalloonShowsEachChangeOnce) {
    start({.level = 60, .events = {"balloon"}});
    UserDataActivityLuckyBalloon& balloon = *UserDataActivityLuckyBalloon::getInstance();
    const auto win = [&balloon] { balloon.startChallenge(60), balloon.challengeSuccess(); };
    for (int wins = 0; wins < 5; ++wins)
        win();
    // The steps of the five wins are still being animated at 1.9, and the selection appears only
    // when they are over, by 2.3.
    open(PopupLayerEnum_ActLuckyBalloon, 1.9);
    EXPECT_FALSE(shows("selection"));
    run(0.4);
    EXPECT_TRUE(shows("balloon_3/selection") && shows("balloon_4/progress"));
    tap("btnContinue");
    // Seen changes are not announced again.
    EXPECT_FALSE(balloon.checkPost());

    win();
    open(PopupLayerEnum_ActLuckyBalloon, 1.2);
    // The label starts from the old state and then moves to the new one, so the sixth win is seen
    // as a step from 0/3 to 1/3.
    EXPECT_EQ(textOf("progress"), "0/3");
    run(0.4);
    EXPECT_EQ(textOf("progress"), "1/3");
    // The event runs out under the open popup, which must not leave the screen blocked.
    skip(4 * dk::one_day_second);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(SmallEventsTest, APigIsFilledByAWinAndBought) {
    // Changed before the start, so that the game gets the lowered minimum with its event data.
    server().offer("events/piggybank")["pigs"].items().at(0)["buy_min_gold"] = 50; // less than one win brings
    startQuietly(30, "piggybank");
    const StrDataActivityPiggyBank& pig = DataActivityPiggyBank;
    toMap();
    await("PopupLayerActPiggyBank");
    tap("m_PurchaseBtn");
    // The pig is still below its minimum, so the tap must not reach the server.
    EXPECT_THAT(server().heard(Kind::PiggyCheck), testing::IsEmpty());
    closePopups();
    CSceneStage::getInstance()->openStageInfoWithMaxLevel();
    winLevel();
    run(4);
    closePopups();

    // Both are read right before the purchase, because buying empties the pig: the player's gold
    // must grow by exactly what was saved.
    const int before = gold(), saved = pig.saved_gold;
    tap("m_btnPiggyBank");
    tap("m_PurchaseBtn");
    await("PopupLayerPurchaseSuccess");
    EXPECT_FALSE(find("PopupLayerActPiggyBank"));
    EXPECT_EQ(gold(), before + saved);
    EXPECT_EQ(pig.saved_gold, 0);
    EXPECT_THAT(callsOf("AdjustLogEvent"), testing::Contains("main41")); // the first pig
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

} // namespace
