#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/pass/screens/LoopListSorbelPassItem.h"
#include "gamedata/AppRecords.h"
#include "level/GameDirector.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

using rig::Fault, rig::Kind;
using standin::Json;

namespace {

constexpr char kMain[] = "PopupLayerActSorbelPassMain", kPost[] = "PopupLayerActSorbelPassPost",
               kHelp[] = "PopupLayerActSorbelPassHelp", kOffer[] = "PopupLayerActSorbelPassPurchase",
               kBought[] = "PopupLayerActSorbelPassPurchaseSuccess",
               kGifts[] = "PopupLayerActSorbelPassPurchaseClaim",
               kAllItems[] = "PopupLayerActSorbelPassAllItems", kSafe[] = "PopupLayerActSorbelPassFinishBox",
               kAwards[] = "PopupLayerAwardCommon", kError[] = "PopupLayerException",
               kGuide[] = "LayerGuidance";
constexpr int kToTheTop = 32; // points

class PassScreens : public ScreenTest {
protected:
    Json& entry() { return server().offer("events/pass")["entry"]; }
    void begin() {
        start({.level = 30, .events = {"pass"}});
        for (const char* asked : {"HadRate", "fanPagePost"})
            engine::Settings::setBool(asked, true);
        save().playerCheckIn();
    }
    void join(int points = 0) {
        begin();
        pass.refresuOldDataStep();
        pass.recordGuidance();
        pass.addScore(points);
        pass.refresuOldDataAll();
        settle();
    }
    void buy() {
        open(PopupLayerEnum_ActSorbelPassPurchase);
        tap("buyBtn");
        await(kBought);
        tap("okBtn");
        watchGifts();
    }
    void watchGifts() {
        await(kGifts);
        run(5.5);
        tap("tapHint", 2);
        EXPECT_FALSE(shows(kGifts));
    }
    void await(std::string_view screen) {
        ASSERT_TRUE(runUntil([&] { return shows(screen); }, 15)) << screen << " doesn't come:\n" << dump();
        run(1);
    }
    void awaitReplay() {
        ASSERT_TRUE(runUntil([] { return !UiUtils::checkShowWaitingLayer(); }, 60))
            << "the replay never ends";
        EXPECT_FALSE(pass.refresuOldDataAll()) << "progress is left unshown";
        run(0.1);
    }
    void openMain() {
        open(PopupLayerEnum_ActSorbelPassMain, 0.1);
        awaitReplay();
    }
    void leaveAll() {
        closePopups();
        ASSERT_TRUE(touchGetsThrough()) << dump();
    }
    void endSeason() { skip(server().event("pass").cycle().left + 1); }
    static std::string textOf(std::string_view label) {
        return static_cast<engine::Label*>(find(label))->string();
    }
    static LoopListSorbelPassView& track() { return *static_cast<LoopListSorbelPassView*>(find("track")); }
    static int gold() { return save().getPlayerGold(); }

    UserDataActivitySorbelPass& pass = *UserDataActivitySorbelPass::getInstance();
};

TEST_F(PassScreens, AWholeSeasonFromItsAnnouncementToWhatIsLeft) {
    begin();
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    toMap();
    await(kPost);
    tap("startBtn");
    await(kGuide);
    EXPECT_EQ(DataSorbelPass.level, 1);
    back();
    tap("PopupLayerActSorbelPassMain/closeBtn");
    ASSERT_TRUE(shows(kMain)) << "the guidance can't be left";
    tap("row0/freeBtn", 0);
    tap("row0/freeBtn", 2);
    EXPECT_EQ(server().heard(Kind::PassLevelAward).size(), 1u);
    EXPECT_TRUE(shows("row0/freeBtn/check"));
    tap("keyBtn", 0.5);
    back(1);
    ASSERT_TRUE(shows(kHelp)) << "not before it has been shown";
    back();
    tap("row0/goldBtn");
    EXPECT_TRUE(shows(kOffer) && !shows(kGuide) && shows("track/row0"));
    back();
    back();
    EXPECT_FALSE(shows(kMain));

    rig::level::enterFile(*this, "04_thin_ice", 30);
    rig::level::win(*this);
    await("WinLayer");
    tap("WinLayer/close_btn", 0);
    awaitScene("StageScene");
    run(6);
    EXPECT_THAT(closePopups(), testing::ElementsAre("PopupLayerNoobGift"));
    EXPECT_EQ(pass.getStatus(), PassStatus_NewLevel);
    tap("m_btnSorbelPass");
    awaitReplay();
    EXPECT_EQ(textOf("levelText"), "3") << "a hard level gives three points";
    kit().drag({540, 1100}, {540, 200});
    run(3);
    int before = gold();
    tap("row1/freeBtn", 2);
    EXPECT_EQ(gold(), before + 20);
    tap("row1/goldBtn");
    EXPECT_EQ(gold(), before + 20) << "locked";
    EXPECT_TRUE(shows("PopupLayerAwardPreview"));
    kit().tap({540, 1800});
    run(1);

    tap("purchaseBtn");
    tap("buyBtn");
    await(kBought);
    tap("okBtn");
    watchGifts();
    EXPECT_TRUE(shows("purchasedPanel") && shows("row1/goldBtn/claimBadge") && !shows("row1/goldBtn/lock"));
    EXPECT_EQ(save().getPlayerEnergy(), 8);
    before = gold();
    tap("row1/goldBtn", 2);
    EXPECT_EQ(gold(), before + 100);

    pass.addScore(kToTheTop + 1); // with the three that are there, two steps of gold
    settle();
    endSeason();
    await(kPost);
    EXPECT_TRUE(shows("finish") && !shows(kMain));
    before = gold();
    tap("startBtn", 0.6);
    ASSERT_TRUE(shows(kSafe));
    kit().tap(VisibleRect::center());
    run(3);
    EXPECT_EQ(gold(), before) << "not while it opens";
    tap("claimNode");
    await(kAwards);
    EXPECT_EQ(gold(), before + 100);
    run(1);
    tap("claimNode", 2);
    settle();
    EXPECT_FALSE(shows(kAwards) || UiUtils::checkShowWaitingLayer());
    EXPECT_GT(gold(), before + 1000);
    EXPECT_LT(pass.getStatus(), PassStatus_GoldBoxLeft);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(PassScreens, EveryKindOfProgressIsReplayedToItsEnd) {
    join();
    const struct {
        int points;
        const char *level, *key, *box; // no level: the badge shows gold
        bool milestone;
    } steps[] = {
        {3, "3", "1/2", nullptr, false},
        {1, "4", "0/2", nullptr, false},
        {1, "4", "1/2", nullptr, false},
        {3, "6", "0/2", nullptr, true},
        {kToTheTop - 8 + 7, nullptr, "1/2", "150/500", true},
        {1, nullptr, "0/2", "200/500", false},
        {40, nullptr, "Done!", "500/500", true},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.points);
        pass.addScore(step.points);
        openMain();
        EXPECT_EQ(shows("levelText") ? textOf("levelText") : "", step.level ? step.level : "");
        EXPECT_EQ(textOf("keyText"), step.key);
        EXPECT_EQ(shows("boxText") ? textOf("boxText") : "", step.box ? step.box : "");
        back();
        ASSERT_EQ(shows(kAllItems), step.milestone);
        if (step.milestone) back();
    }
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(PassScreens, NoughtsInTheConfigurationLockNothingAndLevelNumbersAreOnlyAnOrder) {
    entry().merge(Json::parse(R"({"level_award": [{"level":1, "score":0, "free_award":"Gold=1"},
        {"level":2, "score":0, "free_award":"Gold=2"}, {"level":3, "score":1, "free_box":"9_0"}],
        "final_award": {"level_score":0, "level_gold":0, "max_gold":10}})"));
    join();
    pass.addScore(5);
    openMain();
    track().jumpToPercent(0);
    run(0.1);
    const int before = gold();
    tap("row1/freeBtn", 2);
    EXPECT_EQ(gold(), before + 2);
}

TEST_F(PassScreens, TheTrackKeepsOnlyTheRowsInViewAndPreviewsWhatLiesAhead) {
    join();
    openMain();
    for (int percent = 0; percent <= 200; percent += 5) {
        track().jumpToPercent(float(100 - std::abs(100 - percent)));
        run(0.05);
    }
    const auto isRow = [](const auto& node) {
        return dynamic_cast<LoopListSorbelPassItem*>(node.get()) != nullptr;
    };
    EXPECT_LE(std::ranges::count_if(track().children(), isRow), 5);
    EXPECT_TRUE(shows("row0/goldBtn/purchaseGift"));
    tap("row1/freeBtn");
    EXPECT_TRUE(shows("PopupLayerAwardPreview"));
    EXPECT_THAT(server().heard(Kind::PassLevelAward), testing::IsEmpty());
}

TEST_F(PassScreens, AFailedClaimEndsTheGuidanceAndCanBeTriedAgain) {
    begin();
    openMain();
    server().setFault(Kind::PassLevelAward, Fault::answers("{}", 500).once());
    tap("row0/freeBtn");
    await(kError);
    EXPECT_FALSE(shows(kGuide));
    back();
    tap("track/row0/freeBtn", 2);
    EXPECT_TRUE(shows("row0/freeBtn/check"));
    back();
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(PassScreens, TheEndOfTheSeasonUnderTheReplayOrTheGuidanceLeavesNoLock) {
    begin();
    open(PopupLayerEnum_ActSorbelPassMain, 6.5);
    ASSERT_TRUE(shows(kGuide));
    endSeason();
    await(kPost);
    back();
    EXPECT_TRUE(touchGetsThrough());

    ASSERT_EQ(pass.claimAllAward(), pass.ClaimSent);
    settle();
    fetchEvents();
    open(PopupLayerEnum_ActSorbelPassMain, 1.5); // the rows fly by
    ASSERT_TRUE(UiUtils::checkShowWaitingLayer());
    endSeason();
    await(kPost);
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
}

TEST_F(PassScreens, NoScreenOfOneSeasonStaysOverTheNext) {
    join();
    pass.claimAllAward(); // with nothing left, the next season follows at once
    settle();
    openMain();
    tap("purchaseBtn");
    endSeason();
    ASSERT_EQ(DataSorbelPass.cycling, 2);
    EXPECT_FALSE(shows(kMain) || shows(kOffer));
}

TEST_F(PassScreens, ALoginIntoAnotherAccountUnderAnyScreenLeavesNoLockAndNothingOfTheOldOne) {
    begin();
    for (const Kind claim : {Kind::PassLevelAward, Kind::PassGoldBox, Kind::PassAllAwards})
        server().setFault(claim, Fault::slow(5));
    const auto member = [this](int points, bool bought) {
        pass.refresuOldDataStep();
        pass.addScore(points);
        pass.refresuOldDataAll();
        if (bought) pass.requestNet_Purchase(DataSorbelPass.cycling);
    };
    const auto opening = [&](PopupLayerEnum popup, double seconds, bool bought = false) -> ui::Call {
        return [=, this] {
            member(7, bought);
            open(popup, seconds);
        };
    };
    const std::pair<const char*, ui::Call> moments[] = {
        {"the guidance", [&] { open(PopupLayerEnum_ActSorbelPassMain, 6.5), await(kGuide); }},
        {"the joining", [&] { open(PopupLayerEnum_ActSorbelPassMain, 1.5); }},
        {"a replay",
         [&] {
             member(0, false);
             pass.addScore(7);
             open(PopupLayerEnum_ActSorbelPassMain, 1);
         }},
        {"a claim", [&] { member(1, false), openMain(), tap("row1/freeBtn", 0.1); }},
        {"the announcement", opening(PopupLayerEnum_ActSorbelPassPost, 1)},
        {"the help", opening(PopupLayerEnum_ActSorbelPassHelp, 0.5)},
        {"the offer", opening(PopupLayerEnum_ActSorbelPassPurchase, 1)},
        {"the overview", opening(PopupLayerEnum_ActSorbelPassAllItems, 0.2)},
        {"the confirmation", opening(PopupLayerEnum_ActSorbelPassPurchaseSuccess, 1, true)},
        {"the gifts", opening(PopupLayerEnum_ActSorbelPassPurchaseClaim, 1, true)},
    };
    for (const auto& [name, reach] : moments) {
        SCOPED_TRACE(name);
        reach();
        switchAccount();
        EXPECT_FALSE(shows(kMain) || shows(kOffer) || shows(kAllItems) || UiUtils::checkShowWaitingLayer());
        settle();
        EXPECT_EQ(pass.getStatus(), PassStatus_CanJoin);
        EXPECT_FALSE(DataSorbelPass.purchased);
        EXPECT_EQ(gold(), 0);
        leaveAll();
    }
}

TEST_F(PassScreens, WhatOneAccountHasLeftIsNotClaimedForAnother) {
    begin();
    const auto toSafe = [this] {
        pass.refresuOldDataStep();
        pass.addScore(kToTheTop + 2);
        buy();
        endSeason();
        open(PopupLayerEnum_ActSorbelPassFinishBox, 3);
    };
    const auto switchAndLeave = [this] {
        switchAccount();
        settle();
        server().clearFaults();
        server().forgetHeard();
        leaveAll();
        EXPECT_THAT(server().heard(Kind::PassGoldBox), testing::IsEmpty());
        EXPECT_THAT(server().heard(Kind::PassAllAwards), testing::IsEmpty());
        EXPECT_EQ(gold(), 0);
    };
    for (const bool underWay : {false, true}) {
        SCOPED_TRACE(underWay);
        toSafe();
        server().setFault(Kind::PassGoldBox, Fault::slow(5));
        if (underWay) tap("claimNode", 0.1);
        switchAndLeave();

        toSafe();
        tap("claimNode");
        await(kAwards);
        run(1);
        server().setFault(Kind::PassAllAwards, Fault::slow(5));
        if (underWay) tap("claimNode", 0.1);
        switchAndLeave();
    }
}

TEST_F(PassScreens, ALevelOfThousandsOfPointsIsReplayedInSeconds) {
    entry().merge(Json::parse(R"({"level_award": [{"level":0}, {"level":1, "score":5000},
        {"level":2, "score":9000}]})"));
    join();
    pass.addScore(4998); // never looked at
    pass.addScore(2);
    open(PopupLayerEnum_ActSorbelPassMain, 3.5);
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
    EXPECT_EQ(textOf("keyText"), "0/9000");
}

TEST_F(PassScreens, TheSafeStaysUnclaimedWhenTheServerFails) {
    join(kToTheTop + 2);
    buy();
    endSeason();
    const int before = gold();
    server().setFault(Kind::PassGoldBox, Fault::down().once());
    open(PopupLayerEnum_ActSorbelPassFinishBox, 0.1);
    back();
    await(kError);
    EXPECT_FALSE(shows(kSafe));
    back();
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(pass.getStatus(), PassStatus_GoldBoxLeft);
    EXPECT_EQ(gold(), before);
}

TEST_F(PassScreens, NothingIsSoldWithoutAProduct) {
    entry()["iap_id"] = 77;
    join();
    open(PopupLayerEnum_ActSorbelPassPurchase);
    EXPECT_TRUE(shows(kOffer) && !shows("buyBtn"));
}

TEST_F(PassScreens, ACancelledPurchaseKeepsTheOfferAndTheLastSecondsSellNothing) {
    join();
    DesktopJava::setPurchases(DesktopJava::Purchases::Cancelled);
    open(PopupLayerEnum_ActSorbelPassPurchase);
    tap("buyBtn", 3);
    if (DataCommon.modalLayers > 1) back(); // the store's notice
    ASSERT_TRUE(shows(kOffer));

    DesktopJava::setPurchases(DesktopJava::Purchases::Succeed);
    skip(server().event("pass").cycle().left - 30);
    runUntil([] { return ui::timeLeftOf(DataSorbelPass.countdownId)() <= 5; });
    tap("buyBtn", 2);
    EXPECT_FALSE(shows(kOffer) || DataSorbelPass.purchased);
}

TEST_F(PassScreens, BoughtInALostLevelItRevivesAndItsGiftsWaitForTheMap) {
    join();
    restless = true;
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    rig::level::enterFile(*this, "04_thin_ice", 30);
    rig::level::lose(*this);
    await("PopupLayerSelectContinue");
    run(1);
    tap("LoopPagePurchase/buyBtn");
    EXPECT_TRUE(shows("PopupLayerActSorbelPassPurchase/reviveBanner"));
    tap("PopupLayerActSorbelPassPurchase/buyBtn");
    await(kBought);
    tap("okBtn");
    ASSERT_TRUE(runUntil(rig::level::isPlayersTurn, 20)) << dump();
    EXPECT_GT(GameDirector::getInstance()->getRemainStep(), 0);
    toMap();
    watchGifts();
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(PassScreens, AKillAroundATappedClaimGrantsOnce) {
    const auto claim = [this] {
        openMain();
        tap("row1/freeBtn", 2);
    };
    const auto prepare = [this] {
        join(1);
        engine::Settings::setInt("goldBefore", gold());
        settle();
    };
    const auto check = [&] {
        begin();
        claim();
        settle();
        EXPECT_TRUE(shows("row1/freeBtn/check"));
        EXPECT_EQ(gold(), engine::Settings::getInt("goldBefore") + 20);
    };
    killAtEachCommit(prepare, claim, check);
}

} // namespace
