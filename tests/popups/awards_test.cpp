/*
 * Drives the award popups on a simulated screen: a test creates one, lets game time run, taps,
 * presses back or posts a message, then reads node positions, counters or shown texts. Awards
 * travel as strings such as "Gold=5+Goods_1=1". Claims are observed through two counters of the
 * fixture, one raised by the callback handed to a popup and one by broadcast messages. The closing
 * tests look at the preview bubbles, the gold bar and the label for a booster's free time. start()
 * has to run before the helpers, which work on the current scene.
 */
#include "base/java.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "popups/awards/PopupLayerAwardClaim.h"
#include "popups/awards/PopupLayerAwardCommon.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "popups/awards/PopupLayerPurchaseSuccess.h"
#include "popups/awards/PopupLayerTreasureBox.h"
#include "social/SorbelFacebookManager.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/notices/PopupLayerCollectPreview.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/LayerGoldInfo.h"
#include "ui/widgets/UITimekeepingLabel.h"

using namespace ui;

namespace {

class AwardPopups : public ScreenTest {
protected:
    // goods(3) gives "Goods_1=1+Goods_2=1+Goods_3=1": the plus stands before each item but the
    // first. A count of 0 gives an empty string.
    static std::string goods(int count) {
        std::string award;
        for (int i = 1; i <= count; ++i)
            award += filled(i == 1 ? "Goods_%d=1" : "+Goods_%d=1", i);
        return award;
    }
    // The message is a local, so its address is good only until post() returns; a listener must
    // not keep it.
    static void post(const char* name, void* data = nullptr) {
        dk::MessageBase message(name, data);
        dk::MessageCenter::getInstance()->postMessage(name, &message);
    }
    // Messages counted in one test share the same counter, so `heard` is their sum. The listener
    // is tied to the scene of the moment.
    void count(const char* message) {
        listen(scene(), message, [this] { ++heard; });
    }
    void tapScreen(double thenSeconds) {
        kit().tap(Vec2{540, 500});
        run(thenSeconds);
    }

    int heard = 0, calls = 0;
    const Call call = [this] { ++calls; };
};

TEST_F(AwardPopups, EachPlacesItsRowsByItsOwnRule) {
    start();
    struct Case {
        std::function<Node*()> make;
        const char* award;
        Vec2 place;
    };
    // The expected world positions depend on the number of goods as well as on the popup: a
    // treasure box puts award2 of five at y 1400 but award4 of six at 1300. Names count from 0, so
    // award5 is the last of six.
    const Case cases[] = {
        {[] { return PopupLayerAwardCommon::create({.award = goods(4)}); }, "award3", {540, 1003}},
        {[] { return PopupLayerPurchaseSuccess::create(goods(5)); }, "award0", {412.5f, 1270}},
        {[] { return PopupLayerPurchaseSuccess::create("Gold=5+" + goods(6)); }, "award2", {157.5f, 710}},
        {[] { return PopupLayerFullScreenAward::create(goods(4)); }, "award0", {185.49f, 1100}},
        {[] { return PopupLayerFullScreenAward::create(goods(5)); }, "award3", {540, 960}},
        {[] { return PopupLayerAwardClaim::create(goods(6)); }, "award5", {540, 981.6f}},
        {[] { return PopupLayerBoxAward::create(0, goods(7)); }, "award1", {540, 1320}},
        {[] { return PopupLayerTreasureBox::create(goods(5)); }, "award2", {540, 1400}},
        {[] { return PopupLayerTreasureBox::create(goods(6)); }, "award4", {540, 1300}},
    };
    for (const auto& [make, award, place] : cases) {
        Node* popup = make();
        add(popup, 2);
        SCOPED_TRACE(popup->name());
        EXPECT_NEAR(find(award)->toWorld({}).x, place.x, 0.1);
        EXPECT_NEAR(find(award)->toWorld({}).y, place.y, 0.1);
        // The next popup names its nodes alike, so this one has to leave or find() could return
        // its award.
        popup->leaveParent();
    }
}

TEST_F(AwardPopups, ADisplayIsClaimedOnceAndNotBeforeItsTime) {
    start();
    // The number is the second from which a touch counts. For the 0.5 of the first case the early
    // tap comes at 0.3 s and has to be ignored; the taps after the further second may claim.
    const std::pair<std::function<Node*(Node*)>, double> cases[] = {
        {[&](Node* target) { return PopupLayerFullScreenAward::create("Gold=5", call, target); }, 0.5},
        {[&](Node* target) { return PopupLayerAwardClaim::create("Gold=5", "", call, target); }, 1},
        {[&](Node* target) { return PopupLayerBoxAward::create(3, "Gold=5", "", call, target); }, 2.5},
        {[&](Node* target) { return PopupLayerTreasureBox::create("", "", call, target); }, 2},
    };
    count(Msg_FullScreenAwardClaim);
    count(Msg_Common_GetAward);
    // With the target gone from the tree the popup must still close, but its callback must not
    // run.
    for (const bool targetStays : {true, false})
        for (const auto& [make, seconds] : cases) {
            Node* target = Ui{scene()}.group();
            // The weak pointer turns false when the popup is destroyed, which the checks below
            // rely on; a plain pointer would dangle there.
            const Weak<Node> popup = make(target);
            SCOPED_TRACE(popup->name());
            add(popup, seconds - 0.2);
            if (!targetStays) target->leaveParent();
            tapScreen(1);
            back();
            ASSERT_TRUE(popup);
            kit().tap(Vec2{540, 500});
            // A second tap follows at once to provoke a double claim. The pointer is tested first
            // because the tap before may already have destroyed the popup.
            if (popup && popup->name() != "PopupLayerFullScreenAward") tapScreen(0);
            run(1);
            EXPECT_FALSE(popup);
            EXPECT_EQ(std::exchange(calls, 0), targetStays ? 1 : 0);
        }
    // Eight displays have closed, yet four messages are expected for both names together, so
    // closing and broadcasting don't go hand in hand.
    EXPECT_EQ(heard, 4);
}

TEST_F(AwardPopups, WhatWaitsComesAfterThePopupUnderTheDisplay) {
    start();
    open(PopupLayerEnum_EnergyPost);
    PopupLayerManager& popups = *PopupLayerManager::getInstance();
    // `over` says whether the energy popup is still open beneath the display. In the first pass it
    // is, so the pushed popup keeps waiting after the claim; closePopups() then clears the screen,
    // and in the second pass nothing holds the pushed one back.
    for (const bool over : {true, false}) {
        popups.push(PopupLayerEnum_IapRemoveAD, scene(), PopupLayerBase::kZ);
        add(PopupLayerFullScreenAward::create("Gold=5"));
        tap("claimBtn", 2);
        EXPECT_EQ(popups.waitPopupNum(), over ? 1 : 0);
        closePopups();
    }
}

TEST_F(AwardPopups, TheShareBoxTakesItsOwnTouchesAndSharesOnlyWhenTicked) {
    start();
    const auto shares = [] {
        return std::ranges::count(engine::JavaTable::calls(), "shareDialog",
                                  &engine::JavaTable::Call::method);
    };
    // Two ticks cancel out and one leaves the box ticked, hence ticks % 2. The call log adds up
    // over both passes, so the pass that shares has to come last. Tapping claimBtn afterwards also
    // proves that the ticks didn't claim the display.
    for (const int ticks : {2, 1}) {
        auto* display = PopupLayerFullScreenAward::create("Gold=5");
        display->showShareEnable(ShareDialog_DailyGift);
        add(display);
        for (int i = 0; i < ticks; ++i)
            tap("shareCheckBox");
        tap("claimBtn");
        EXPECT_EQ(shares(), ticks % 2);
    }
}

TEST_F(AwardPopups, AClaimThroughTheServerEndsInSuccessOrInTheErrorPopup) {
    start();
    const auto open = [&] {
        // Counts the claim and then puts the popup into its waiting state, from which a posted
        // message has to release it.
        const auto send = [this](Node* popup) { call(), beginWait(popup); };
        add(PopupLayerAwardCommon::create(
                {.award = "Gold=5", .claimAction = send, .successMessage = "granted"}),
            0.5);
    };
    open();
    // Half a second in, the back key is too early to claim. The later back and tap together must
    // make exactly one claim.
    back(0.5);
    EXPECT_EQ(calls, 0);
    back();
    tapScreen(1);
    EXPECT_EQ(calls, 1);
    post("granted");
    EXPECT_TRUE(touchGetsThrough());

    open();
    run(1);
    tapScreen(1);
    post(Msg_SorbelPass_ClaimFail);
    run(1);
    tap("PopupLayerException/confirmBtn");
    EXPECT_TRUE(touchGetsThrough());

    // The data of the reply decides the outcome: non-null is success, null brings up the exception
    // layer. `this` serves merely as some non-null address. A message of another name must leave
    // the popup waiting.
    for (void* data : {static_cast<void*>(this), static_cast<void*>(nullptr)}) {
        add(PopupLayerBoxAward::create(1, "Gold=5", "", call, {}, scene(), "reply"), 3);
        tapScreen(1);
        post("other", this);
        run(1);
        EXPECT_TRUE(shows("PopupLayerBoxAward"));
        post("reply", data);
        run(1);
        EXPECT_FALSE(shows("PopupLayerBoxAward"));
        EXPECT_EQ(shows("exceptionLayer"), data == nullptr);
    }
    // One claim from each of the two common popups and one from each of the two boxes.
    EXPECT_EQ(calls, 4);
}

TEST_F(AwardPopups, APurchaseTellsOfItsEndInEveryWayButIsClaimedOnlyByATap) {
    start();
    count(Msg_PurchaseSuccessAndClaimed);
    const auto open = [&](const char* award) {
        auto* popup = PopupLayerPurchaseSuccess::create(award);
        popup->whenGone(call);
        add(popup);
    };
    open("SorbelCoin=5");
    open("Gold=5");
    back();
    // Both popups have told of their end after a single back press, and neither counts as claimed.
    EXPECT_EQ(std::pair(calls, heard), std::pair(2, 0));
    open("Gold=5");
    tapScreen(0.1);
    EXPECT_EQ(std::pair(calls, heard), std::pair(3, 1));
    open("Gold=5");
    toEmptyScene();
    // Leaving the scene with the popup open doesn't run its whenGone callback, so the number stays
    // at 3.
    EXPECT_EQ(calls, 3);
}

TEST_F(AwardPopups, ABubbleStaysOnTheScreenAndGoesAtATouchOrWithItsEvents) {
    start({.level = 60, .events = {"pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    PopupLayerAwardPreview::show({.position{50, 500}, .award = goods(2)});
    run(0.5);
    EXPECT_EQ(find("body")->contentSize(), Size(430, 240));
    // A body 430 wide centred on x 50 would begin at -165, off the screen; it has to begin at 10
    // instead.
    EXPECT_NEAR(find("body")->toWorld({}).x, 10, 0.1);
    EXPECT_EQ(find("award1")->position(), Vec2(285, 90));
    tapScreen(0.4);
    EXPECT_TRUE(touchGetsThrough());

    for (const int points : {1, 3}) {
        PopupLayerCollectPreview::show({.position{900, 1500}, .points = points});
        run(0.5);
        EXPECT_EQ(shows("event28"), points == 3);
    }
    // No touch follows, so the bubble must leave by itself once the pass is back at level 0.
    DataSorbelPass.level = 0;
    run(0.4);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(AwardPopups, TheGoldBarLeavesOutWhatIsStillHidden) {
    restless = false; // the number flashes with each count
    start();
    const int before = save().getPlayerGold();
    add(LayerGoldInfo::create(1800));
    const auto wheel = Ui{scene()}.group();
    give("Gold=500");
    // The award is hidden before the update is posted; otherwise the bar would start counting up
    // to the new sum. The hiding is tied to `wheel`, so when that node leaves, the 500 must appear
    // without another message.
    hideAward(wheel, "Gold=500");
    post(Msg_UpdateGoldNum);
    run(2);
    EXPECT_TRUE(says(std::to_string(before)));
    wheel->leaveParent();
    run(2);
    EXPECT_TRUE(says(std::to_string(before + 500)));
    EXPECT_FLOAT_EQ(find("haveGoldLabel")->scale(), 0.6f);
}

TEST_F(AwardPopups, ABoosterShowsItsFreeTimeAndThenItsCountAgain) {
    start({.level = 60}); // free time waits until its booster is unlocked
    const Ui root{scene()};
    const auto keeper =
        root.add(UITimekeepingLabel::create(1, root.label(plain(""), kBody), root.label(plain(""), kBody)));
    keeper->setCallback([this](auto&, auto previous, auto current, int, int) {
        // Adds 1 just for the change from timed to counted, so other state changes leave `calls`
        // alone.
        calls += previous == TimekeepingLabel_Timed && current == TimekeepingLabel_Counted;
    });
    keeper->refreshUI();
    const std::string stock = keeper->getCountLabel()->string();
    EXPECT_NE(stock, "0");
    // The 49 are hours: two seconds later 48 hours and nearly 60 minutes remain, which reads as
    // 02D:00H. The single expected text also proves that the count and the time aren't shown
    // together. Skipping 50 hours then passes the end.
    give("Unlimit_Goods_1=49");
    run(2);
    EXPECT_THAT(engine::TestKit::texts(*scene()), testing::ElementsAre("02D:00H"));
    skip(50 * 3600);
    EXPECT_THAT(engine::TestKit::texts(*scene()), testing::ElementsAre(stock));
    EXPECT_EQ(calls, 1);
}

} // namespace
