// Cooking, chase, treasure and treat, by touches.

#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/EventTime.h"
#include "events/Moments.h"
#include "events/StoredWin.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "map/scene/MapPopups.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataActivity.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"

namespace {

using rig::Fault, rig::Kind;
using testing::ElementsAre;

class RaceScreenTest : public ScreenTest {
protected:
    void startWith(const char* event) {
        start({.level = 60, .events = {event}});
        save().playerCheckIn();
    }
    testing::AssertionResult comes(const char* path, double seconds = 15) {
        if (!runUntil([=] { return shows(path); }, seconds))
            return testing::AssertionFailure() << path << " didn't come:\n" << dump();
        run(1);
        return testing::AssertionSuccess();
    }
    static std::vector<std::string> textsOf(const char* path) { return engine::TestKit::texts(*find(path)); }
    static int gold() { return save().getFixedIdGoodsCount("Gold"); }
    void tapMiddle(double thenSeconds) {
        kit().tap(VisibleRect::center());
        run(thenSeconds);
    }
    void openBox() {
        ASSERT_TRUE(comes("PopupLayerBoxAward"));
        run(2);
        tapMiddle(0.5);
    }
    void expectBooksAgree() {
        run(70);
        EXPECT_EQ(goodsDifference(), "");
    }
};

TEST_F(RaceScreenTest, theHelpTakesOneTapOnceItIsIn) {
    start();
    open(PopupLayerEnum_ActChaseHelp, 0.1);
    EXPECT_FALSE(says("How to play"));
    run(0.6);
    tapMiddle(2);
    ASSERT_TRUE(says("How to play"));
    tapMiddle(0.5);
    tapMiddle(0.5);
    EXPECT_TRUE(touchGetsThrough());
}

// ---- cooking

class KitchenTest : public RaceScreenTest {
protected:
    static constexpr char kKitchen[] = "PopupLayerActCookingMain", kGuide[] = "PopupLayerActGuide";

    void enterAt(int level) {
        startWith("cooking");
        DataCooking.cur_level = level;
        DataCooking.fitListsToLevel();
        stock({500, 500, 500});
        open(PopupLayerEnum_ActCookingMain, 2);
    }
    void stock(const StrDataCooking::Materials& materials) {
        DataCooking.chess_collected = materials;
        UserDataActivityCooking::getInstance()->updateData();
        settle();
    }
    void awaitIdle() {
        ASSERT_TRUE(runUntil([] { return !UiUtils::checkShowWaitingLayer(); }, 10));
        run(0.3);
    }
    void make() {
        tap("makeBtn");
        awaitIdle();
    }
};

TEST_F(KitchenTest, fromTheAnnouncementThroughTheGuidesToTheLastAward) {
    startWith("cooking");
    const int before = gold();
    toMap();
    ASSERT_TRUE(comes("PopupLayerActCookingPost"));
    tap("startBtn");
    ASSERT_TRUE(comes(kGuide));
    for (int step = 0; step < 3; ++step) {
        EXPECT_EQ(DataCooking.score, 0);
        tapMiddle(0.5);
    }
    ASSERT_TRUE(comes(kGuide));
    EXPECT_TRUE(says("10/50"));
    tapMiddle(0.5);

    EXPECT_THAT(textsOf("box1"), ElementsAre("0/", "40"));
    tap("makeBtn", 2);
    EXPECT_TRUE(shows("PopupLayerActCookingHelp"));
    EXPECT_EQ(DataCooking.score, 10);
    back();
    back();
    ASSERT_TRUE(shows(kKitchen));

    stock({2000, 2000, 2000});
    tap("order2/card");
    EXPECT_THAT(textsOf("box1"), ElementsAre("2000/", "-"));
    for (int orders = 0; orders < 20; ++orders) {
        make();
        if (!shows("PopupLayerBoxAward")) continue;
        if (DataCooking.cur_level == 2) {
            EXPECT_TRUE(says("50/50"));
        }
        openBox();
        awaitIdle();
    }
    EXPECT_TRUE(says("All orders are done. Thank you!") && says("270/270"));
    EXPECT_FALSE(shows("giftBtn"));
    EXPECT_EQ(gold() - before, 280);
    tap("PopupLayerActCookingMain/closeBtn");
    EXPECT_FALSE(shows(kKitchen));
    expectBooksAgree();
}

TEST_F(KitchenTest, whatALevelHasGatheredOutlivesAListInItsMiddle) {
    startWith("cooking");
    DataCooking.level_counts = {3, 2, 1};
    NetDataActivity::readAnew();
    settle();
    EXPECT_THAT(DataCooking.level_counts, ElementsAre(3, 2, 1));
}

TEST_F(KitchenTest, twoFingersTakeTheGuideOneStepOn) {
    startWith("cooking");
    open(PopupLayerEnum_ActCookingMain, 2);
    ASSERT_TRUE(shows(kGuide));
    for (const int finger : {0, 1})
        kit().down(VisibleRect::center(), finger);
    for (const int finger : {0, 1}) {
        kit().up(VisibleRect::center(), finger);
        run(finger * 0.7);
    }
    int panels = 0;
    scene()->inDrawingOrder([&](Node& node) { panels += node.name() == "NewGuideLayer"; });
    EXPECT_EQ(panels, 1);
    tapMiddle(0.5);
    EXPECT_TRUE(shows(kGuide)) << "the third step is still to be read";
    tapMiddle(0.1);
    EXPECT_FALSE(shows(kGuide));
}

TEST_F(KitchenTest, theBackKeyEndsTheGuideWhichMakesNothingThatIsNotInStock) {
    startWith("cooking");
    stock({10, 9, 10});
    open(PopupLayerEnum_ActCookingMain, 2);
    ASSERT_TRUE(shows(kGuide));
    back(8);
    EXPECT_FALSE(shows(kGuide));
    EXPECT_THAT(DataCooking.chess_collected, ElementsAre(10, 9, 10));
    tap("makeBtn", 2);
    EXPECT_TRUE(shows("PopupLayerActCookingHelp"));
    back();
    tap("closeBtn");
    open(PopupLayerEnum_ActCookingMain, 2);
    EXPECT_FALSE(shows(kGuide));
}

TEST_F(KitchenTest, whatIsCookedLeavesTheStock) {
    enterAt(2);
    const auto sumOf = [](int column) {
        int sum = 0;
        for (const char* box : {"box1", "box2", "box3"})
            sum += std::atoi(textsOf(box).at(column).c_str());
        return sum;
    };
    const int stock = sumOf(0), needed = sumOf(1);
    ASSERT_GT(needed, 0);
    tap("makeBtn", 1.8); // the food is on the table, but not served yet
    EXPECT_EQ(sumOf(0), stock - needed);
}

TEST_F(KitchenTest, anOrderWhoseTimeEndsCannotBeMadeUntilItIsBackWithoutItsBonus) {
    enterAt(2); // 20, 30 with a bonus of 10, 40
    tap("order2/card");
    EXPECT_THAT(textsOf("order2"), ElementsAre("40", testing::StartsWith("29:5")));
    skip(1790);
    ASSERT_TRUE(runUntil([] { return UserDataActivityCooking::getInstance()->getRemainTime(1) == 0; }));
    run(0.1);
    tap("makeBtn", 8);
    EXPECT_EQ(DataCooking.score, 0);
    EXPECT_THAT(textsOf("order3"), ElementsAre("30"));
    for (const int score : {20, 60, 90}) {
        make();
        EXPECT_EQ(DataCooking.score, score);
    }
    make(); // the filler
    EXPECT_TRUE(shows("PopupLayerBoxAward"));
}

TEST_F(KitchenTest, theEndOfTheEventInTheMiddleOfCookingLeavesNoCover) {
    enterAt(2);
    skip(secondsLeft(DataCooking.countdown) - 600);
    EXPECT_TRUE(says("Time's up"));
    awaitIdle();
    tap("makeBtn");
    TimeRecover::getInstance()->addRecover(DataCooking.countdown, 1, 0);
    run(5);
    EXPECT_THAT(DataCooking.chess_collected, ElementsAre(500, 500, 500));
    EXPECT_TRUE(touchGetsThrough()) << dump();
}

TEST_F(KitchenTest, soDoesAChangeOfTheAccountWhileTheCoinsFly) {
    enterAt(2);
    tap("makeBtn", 3.5);
    save().handleLoginWithChangeAccount();
    run(3);
    EXPECT_TRUE(touchGetsThrough());
}

// ---- chase

class ChaseScreenTest : public RaceScreenTest {
protected:
    static constexpr char kChase[] = "PopupLayerActChaseMain";

    void skipStory() {
        ASSERT_TRUE(comes("PopupLayerStory"));
        kit().tap({100, 60});
        run(0.5);
    }
    void joinRace() {
        startWith("chase");
        toMap();
        skipStory();
        skipStory();
        ASSERT_TRUE(comes("PopupLayerActChaseHelp"));
        back();
    }
    // As the level's scene would tell the events.
    static void winUnseen() {
        playedLevel.stageType = StageType_Normal;
        playedLevel.levelID = save().getCurrentMaxUnlockLevel();
        Moments::targetsShown();
        DataGameOver.stars = 1;
        storeWin();
    }
};

TEST_F(ChaseScreenTest, everyCatchTellsItsStoriesAndPaysOnce) {
    joinRace();
    EXPECT_TRUE(says(ui::translated("naughtyfairy_dialog3")));
    tap("chaseBtn");
    EXPECT_TRUE(shows("btnStart"));
    back();

    int round = 0;
    for (const int award : {20, 30, 0, 60, 120}) {
        SCOPED_TRACE(++round);
        while (!UserDataActivityChase::getInstance()->checkGetGift())
            winUnseen();
        const int before = gold();
        showPopupsDueOnMap(false);
        run(0.5);
        back(0); // the bar is growing
        skipStory();
        EXPECT_EQ(gold() - before, award);
        openBox();
        skipStory();
        EXPECT_FALSE(shows("giftBox" + std::to_string(round)));
        EXPECT_EQ(says("You have caught me every time! Well played!"), round == 5);
        tap("chaseBtn", 6);
        EXPECT_FALSE(shows(kChase) || shows("btnStart"));
        EXPECT_EQ(shows("chaseGirl"), round < 5);
    }
    expectBooksAgree();
}

TEST_F(ChaseScreenTest, afterALostLevelSheTellsOfHerRunAndMovesOn) {
    restless = true;
    joinRace();
    rig::level::enterFile(*this, "04_thin_ice", 60);
    rig::level::lose(*this);
    ASSERT_TRUE(comes("btnPlayOn", 30));
    tap("btnClose");
    tap("giveUpBtn");
    toMap();
    skipStory();
    run(5);
    tap("m_btnChase");
    EXPECT_THAT(textsOf("hint"), testing::Contains(" 2"));
    EXPECT_EQ(DataChase.shown_level, 62);
}

TEST_F(ChaseScreenTest, closingItInTheLastHoursTellsTheEnd) {
    joinRace();
    skip(secondsLeft(DataChase.countdown) - 600);
    save().playerCheckIn();
    back();
    skipStory();
    EXPECT_TRUE(DataChase.flag_finish);
    EXPECT_FALSE(shows("chaseGirl"));
}

// ---- treasure

class TreasureScreenTest : public RaceScreenTest {
protected:
    void enter() {
        startWith("treasure");
        open(PopupLayerEnum_ActEndlessTreasure);
    }
    void claim(int position, double thenSeconds = 5) {
        tap("treasure" + std::to_string(position) + "/claimBtn", thenSeconds);
    }
    const int& current = DataEndlessTreasure.cur_index;
};

TEST_F(TreasureScreenTest, theChainOpensInOrderFreeOrBought) {
    startWith("treasure");
    save().playerCheckIn();
    toMap();
    ASSERT_TRUE(comes("PopupLayerActEndlessTreasure"));
    const int before = gold();
    claim(1, 0.5);
    EXPECT_TRUE(says("Claim the treasure before it first"));
    EXPECT_THAT(server().heard(Kind::TreasureClaim), testing::IsEmpty());

    for (int position = 0; position < 10; ++position) {
        SCOPED_TRACE(position);
        const std::string panel = "treasure" + std::to_string(position);
        EXPECT_FALSE(shows(panel + "/lock"));
        claim(position, 0);
        ASSERT_TRUE(runUntil([&] { return current == position + 1; }, 20));
        back(4); // it isn't heard while the claim is shown
        EXPECT_EQ(shows(panel + "/tick"), position >= 7);
    }
    EXPECT_EQ(gold() - before, 2450);
    back();
    EXPECT_FALSE(shows("PopupLayerActEndlessTreasure"));
    expectBooksAgree();
}

TEST_F(TreasureScreenTest, aClaimThatFailsSaysSoAndLeavesNoCover) {
    enter();
    for (const Fault& fault : {Fault::down(), Fault::answers("[1"), Fault::answers(R"({"status":"0"})"),
                               Fault::answers(R"({"status":0,"cur_index":4})")}) {
        server().setFault(Kind::TreasureClaim, fault);
        claim(0, 0);
        ASSERT_TRUE(comes("PopupLayerException", 60));
        back();
    }
    run(15);
    EXPECT_TRUE(shows("treasure0") && !shows("treasure0/lock")) << "the server has booked none of them";
    back();
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(TreasureScreenTest, purchasesThatComeToNothingLeaveItOpenToTouches) {
    enter();
    claim(0);
    claim(1);
    DesktopJava::setPurchases(DesktopJava::Purchases::Cancelled);
    for (const bool network : {true, false, false}) {
        DesktopJava::setNetwork(network);
        claim(2);
        EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
        if (shows("PopupLayerPurchaseFaild")) back(); // the same notice doesn't come twice
    }
    DataEndlessTreasure.treasure_list[2].iap_id = 99; // no such product
    claim(2);
    ASSERT_TRUE(shows("PopupLayerException"));
    back();
    EXPECT_EQ(current, 2);
    tap("PopupLayerActEndlessTreasure/closeBtn");
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(TreasureScreenTest, aTreasureThatTheServerSellsAfterAllNoLongerReadsFree) {
    enter();
    server().offer("events/treasure")["entry"]["treasure_list"].items()[0].merge(
        {{"iap_type", 11}, {"iap_id", 1}});
    GoodsDoubt::getInstance()->readAnew(DataEndlessTreasure);
    run(5);
    ASSERT_EQ(DataEndlessTreasure.treasure_list.at(0).iap_type, 11);
    EXPECT_THAT(textsOf("treasure0/claimBtn"), ElementsAre("US$0.99"));
}

TEST_F(TreasureScreenTest, aListThatComesWhileAClaimIsShownShowsAfterIt) {
    enter();
    claim(0, 1);
    server().offer("events/treasure")["entry"]["treasure_list"].items()[1].merge(
        {{"iap_type", 11}, {"iap_id", 1}});
    GoodsDoubt::getInstance()->keep(DataEndlessTreasure); // to be filled anew from this list
    DataActivity.received = false;
    ASSERT_TRUE(runUntil([] { return DataEndlessTreasure.treasure_list.at(1).iap_type == 11; }, 2));
    EXPECT_TRUE(shows("treasure1/lock"));
    run(5);
    EXPECT_THAT(textsOf("treasure1/claimBtn"), ElementsAre("US$0.99"));
}

TEST_F(TreasureScreenTest, timeThatRunsOutUnderARequestLosesNothing) {
    enter();
    const int before = gold();
    server().setFault(Kind::TreasureClaim, Fault::slow(4));
    TimeRecover::getInstance()->addRecover(DataEndlessTreasure.countdown, 2, 0);
    claim(0, 3);
    EXPECT_TRUE(touchGetsThrough());
    settle();
    EXPECT_EQ(gold() - before, 10);
}

// ---- treat

TEST_F(RaceScreenTest, theTreatWarnsBeforeALossAndThenShowsItsFall) {
    startWith("treat");
    for (int wins = 0; wins < 2; ++wins)
        ActivityManager::getInstance()->tryUpgradeSorbelTreat();
    rig::level::enterFile(*this, "04_thin_ice", 60);
    rig::level::lose(*this);
    for (const bool givesUp : {false, true}) {
        ASSERT_TRUE(comes("btnPlayOn", 30));
        tap("btnClose");
        ASSERT_TRUE(comes("PopupLayerActSTConfirmQuit"));
        EXPECT_EQ(ActivityManager::getInstance()->getSorbelTreatCurrentLevel(), 2);
        givesUp ? back() : tap("keepGoingBtn");
    }
    ASSERT_TRUE(comes("retry_btn"));
    tap("retry_btn", 0);
    ASSERT_TRUE(runUntil([] { return shows("marker"); }));
    EXPECT_NEAR(find("marker")->position().y / find("m_ProgressTimer")->contentSize().height, 0.667, 0.01);
    run(1.5);
    EXPECT_EQ(find("marker")->position().y, 0);
    EXPECT_FALSE(DataSorbelTreat.stage_dropped);
    tap("btn_Continue");
    EXPECT_TRUE(shows("btnStart"));
}

TEST_F(RaceScreenTest, theTreatLeadsFromTheMapToTheNewestLevelAndClosesWithItsTime) {
    startWith("treat");
    save().playerCheckIn();
    toMap();
    ASSERT_TRUE(comes("PopupLayerActSorbelTreat"));
    tap("btn_Continue");
    EXPECT_TRUE(shows("btnStart"));
    back();
    open(PopupLayerEnum_ActSorbelTreat);
    skip(secondsLeft(DataSorbelTreat.countdown));
    EXPECT_FALSE(shows("PopupLayerActSorbelTreat") || shows("btnStart"));
}

} // namespace
