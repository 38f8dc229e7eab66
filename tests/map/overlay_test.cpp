// The overlay of the map, and the popups that open by themselves.

#include <sqlite3.h>

#include "ads/AdsControler.h"
#include "base/clock.h"
#include "base/java.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/ThisDay.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "platform/DesktopJava.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "storage/PlayerInfo.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/map/blank_popups.h"
#include "ui/awards/HiddenAwards.h"

namespace {

using engine::Settings, engine::TestKit;
using testing::ElementsAre;

class OverlayTest : public BlankPopupsTest {
protected:
    // With what is due every day out of the way.
    void begin(const rig::Setup& setup) {
        start(setup);
        useBlankPopups();
        save().playerCheckIn();
        save().setPlayerProfile("Ann", "head_icon_2.png");
        DailyWheel::recordPostLayer();
        setNewPlayerGiftShownAt(dk::currentSecond());
    }

    static void setNewPlayerGiftShownAt(int64_t second) {
        Settings::setInt("Key_Record_NoobGiftTimes", int(second));
    }

    void toQuietMap() {
        toMap();
        closePopups();
        opened();
    }

    Types chain() {
        popups().tryShowPopupLayerAtStageScene(false);
        closePopups();
        return opened();
    }

    static PopupLayerManager& popups() { return *PopupLayerManager::getInstance(); }
    static bool locked() { return ui::touchesLocked(CSceneStage::getInstance()); }
    static std::vector<std::string> textsOf(std::string_view path) { return TestKit::texts(*find(path)); }
    static float heightOf(std::string_view path) { return find(path)->position().y; }
    static void post(const char* message) { dk::MessageCenter::getInstance()->postMessage(message); }
};

TEST_F(OverlayTest, buttonsComeAndGoWithTheirEventsAndCloseTheirGaps) {
    begin({.level = 4});
    toQuietMap();
    EXPECT_EQ(heightOf("m_btnActivityCenter"), -90);
    EXPECT_FALSE(shows("m_balckFridayButton") || shows("m_btnBack") || shows("m_BtnRank"));
    const float giftAlone = heightOf("m_btnNoobGift");

    int& sale = save().getGameSwitchData().iapActivity3RecoverId;
    startEventCountdown(sale, 2 * dk::one_day_second + 4);
    startEventCountdown(DataActitvityEight.countdown, 8);
    run(2);
    EXPECT_THAT(textsOf("m_balckFridayButton"), ElementsAre("02D:00H"));
    EXPECT_EQ(heightOf("m_balckFridayButton"), -280);
    EXPECT_EQ(heightOf("m_btnNoobGift"), giftAlone - 380);
    run(4);
    EXPECT_THAT(textsOf("m_balckFridayButton"), ElementsAre(testing::StartsWith("47:59:5")));
    run(4);
    EXPECT_FALSE(shows("m_btnDiscountActEight"));
    EXPECT_EQ(heightOf("m_btnNoobGift"), giftAlone - 190);

    StageConstantUI& overlay = *StageConstantUI::getInstance();
    overlay.hideSideBtn({10, 10});
    overlay.cancleHideSideBtn({10, 2});
    EXPECT_EQ(heightOf("m_btnNoobGift"), giftAlone);
    overlay.cancleHideSideBtn({10});
    EXPECT_EQ(heightOf("m_balckFridayButton"), -280);
}

TEST_F(OverlayTest, eachButtonOpensItsPopupAndAllStayAwayUntilTheLastHasClosed) {
    begin({.level = 60,
           .events = {"pass", "daily_challenge", "nine", "randgift", "cup", "cooking", "dailytasks",
                      "piggybank", "daily_prepaid", "eighth_offer", "flipped_gifts", "collected_lines"}});
    toQuietMap();
    const std::pair<const char*, int> cases[] = {{"m_btnSetting", 28},
                                                 {"btnEnergy", 17},
                                                 {"btnGold", 5},
                                                 {"m_btnSorbelPass", 96},
                                                 {"btnDailyStage", 21},
                                                 {"m_BtnVip", 51},
                                                 {"m_btnStageActNine", 62},
                                                 {"m_btnVideoGetAward", 60},
                                                 {"m_btnRandGift", 84},
                                                 {"m_btnCollectedLine", 35},
                                                 {"m_btnSorbelCup", 104},
                                                 {"m_btnCooking", 85},
                                                 {"m_btnDailyTasks", 79},
                                                 {"m_BtnRank", 53},
                                                 {"m_btnActivityCenter", 3},
                                                 {"btnLimitTimeBuy", 18},
                                                 {"m_btnDiscountActEight", 42},
                                                 {"m_btnNoobGift", 61},
                                                 {"m_btnFlippedGifts", 72},
                                                 {"m_btnPiggyBank", 63}};
    for (const auto& [button, popup] : cases) {
        tap(button, 0.3);
        EXPECT_EQ(opened(), Types{popup}) << button;
        back(0.4);
    }

    DataCollectedLine.count = 20;
    tap("m_btnCollectedLine", 0.3);
    back(0.4);
    DataCollectedLine.attendingAward = 1;
    tap("m_btnCollectedLine", 0.3);
    EXPECT_EQ(opened(), (Types{PopupLayerEnum_ActCLAttendingAward, PopupLayerEnum_ActCLRank}));
    back(0.4);

    tap("btnGold");
    open(PopupLayerEnum_ExitGame);
    back();
    EXPECT_EQ(find("m_BtnVip")->scale(), 0);
    back();
    EXPECT_NEAR(find("m_BtnVip")->scale(), 1, 0.05);

    DailyChallenge::recordIntroduction();
    tap("btnDailyStage", 2);
    for (const char* button : {"m_btnSorbelPass", "m_btnCollectedLine"})
        EXPECT_GT(heightOf(button), 999);
    tap("m_btnBack", 2);
    EXPECT_EQ(heightOf("m_btnSorbelPass"), -100);
    EXPECT_TRUE(shows("m_btnSetting") && !shows("m_btnBack"));
}

TEST_F(OverlayTest, thePanelsShowEnergyInEachOfItsFormsAndKeepHiddenGoldSecret) {
    restless = false; // the server knows nothing of these goods
    begin({.level = 30, .events = {"pass"}});
    toQuietMap();
    EXPECT_THAT(textsOf("btnEnergy"), ElementsAre("MAX"));
    save().playerGetAward("Energy=2", false, "test");
    run(1.1);
    EXPECT_THAT(textsOf("btnEnergy"), ElementsAre("+2"));
    for (int i = 0; i < 7; ++i) {
        save().consumeEnergy();
        save().handleConsumeEnergy();
    }
    run(2);
    EXPECT_THAT(textsOf("btnEnergy"), ElementsAre(testing::StartsWith("29:5")));
    EXPECT_FALSE(shows("btnEnergy/energy"));

    save().getGameSwitchData().iap_activity_2 = true;
    tap("btnEnergy");
    closePopups();
    EXPECT_EQ(opened(), (Types{PopupLayerEnum_EnergyPost, PopupLayerEnum_EnergyShop}));

    DataSorbelPass.purchased = true;
    save().playerGetAward("Energy=10", false, "test");
    run(1.1);
    EXPECT_THAT(textsOf("btnEnergy"), ElementsAre("8", "+2"));
    save().playerGetAward("EnergyTime=2", false, "test");
    run(2);
    EXPECT_THAT(textsOf("btnEnergy"), ElementsAre(testing::StartsWith("01:59:5")));

    const int gold = save().getPlayerGold();
    ui::hideAward(scene(), "Gold=50");
    save().playerGetAward("Gold=50", false, "test");
    run(2);
    EXPECT_THAT(textsOf("btnGold"), ElementsAre(std::to_string(gold)));
    ui::revealAwards(scene());
    run(2);
    EXPECT_THAT(textsOf("btnGold"), ElementsAre(std::to_string(gold + 50)));
    EXPECT_EQ(find("goldLabel")->scale(), 0.5f); // back from its flash
}

TEST_F(OverlayTest, facesFollowTheirEventsAndTheLanguage) {
    begin({.level = 60, .events = {"treat", "cooking", "pieces", "cup", "piggybank"}});
    toQuietMap();
    restless = false; // the server knows nothing of what follows
    settle();
    DataSorbelTreat.festival = 3;
    UserDataActivityCooking::recordShowPostLayer();
    DataCooking.keep_ui = secondsLeft(DataCooking.countdown);
    DataActivityCollectPiece.giftTargets = {10, 20, 30};
    DataActivityCollectPiece.collectCount = 25;
    DataActivityCollectPiece.claimedGifts = {1};
    EXPECT_THAT(textsOf("m_btnPiggyBank"), testing::Contains("0/2400"));
    DataActivityPiggyBank.saved_gold = DataActivityPiggyBank.max_gold;
    run(1.1);
    EXPECT_THAT(textsOf("m_btnPiggyBank"), testing::Contains(ui::translated("pig.tips.full")));
    EXPECT_TRUE(shows("Thanksgiving/labSorbelTreat"));
    EXPECT_THAT(textsOf("m_btnCooking"), ElementsAre("Time's up"));
    EXPECT_FALSE(shows("m_btnCollectPiece/tipInfo"));

    DataSorbelTreat.festival = 0;
    DataActivityCollectPiece.claimedGifts = {0};
    run(1.1);
    EXPECT_FALSE(find("labSorbelTreat"));
    EXPECT_TRUE(shows("m_btnCollectPiece/tipInfo"));

    DataMultiLanguage["title_activitycenter"].text = "Fêtes";
    post(Msg_RefreshLanguageUI);
    EXPECT_THAT(textsOf("m_btnActivityCenter"), ElementsAre("Fêtes"));
    EXPECT_THAT(textsOf("m_btnCooking"), ElementsAre("Time's up"));
    post(Msg_SorbelCup_ResetData);
    EXPECT_FALSE(shows("m_btnSorbelCup"));
}

TEST_F(OverlayTest, theChainShowsOnePopupAtATimeInItsOrderAndOffersOnceARun) {
    begin({.level = 60});
    toQuietMap();
    for (int* countdown : {&DataFestivalDiscount.countdown, &DataDiscountCommon.countdown,
                           &DataOfflineStep.countdown, &save().getGameSwitchData().limitTimeIapRecoverId})
        startEventCountdown(*countdown, 1000);
    startEventCountdown(DataActitvityEight.countdown, 10); // too short to be worth it
    DataOfflineStep.cycle = DataOfflineStep.getStep = 3;
    setNewPlayerGiftShownAt(0);
    Settings::setInt("ControlRechargetPost", 3);
    DataVersionUpdate.status = 1;
    DataCommon.newestLevelWon = true;
    popups().push(PopupLayerEnum_ExitGame, scene(), 4); // left over: it is dropped

    for (const int popup : {74, 41, 43, 61, 18, 58, 50})
        EXPECT_EQ(chain(), Types{popup});
    EXPECT_EQ(chain(), Types{});
}

TEST_F(OverlayTest, withoutANetworkNothingIsOfferedForMoney) {
    begin({.level = 60,
           .events = {"festival_discount", "eighth_offer", "common_discount", "flipped_gifts",
                      "daily_prepaid"}});
    DesktopJava::setNetwork(false);
    toQuietMap();
    g_ChallengeResult = ChallengeResult_Won;
    setNewPlayerGiftShownAt(0);
    Settings::setInt("ControlRechargetPost", 3);
    EXPECT_EQ(chain(), Types{});
    DesktopJava::setNetwork(true);
    for (const int popup : {72, 41, 42, 43, 61, 18}) {
        EXPECT_EQ(chain(), Types{popup});
        FlippedGifts::recordPostLayer();
    }
}

TEST_F(OverlayTest, eventsAreAnnouncedInTheirOrder) {
    start({.level = 60,
           .events = {"pass", "cooking", "jigsaw", "balloon", "cup", "treasure", "flipped_gifts", "treat",
                      "eighth_offer", "nine", "piggybank", "pieces", "daily_challenge"}});
    useBlankPopups();
    playedLevel.levelID = 60;
    playedLevel.stageType = StageType_Normal;
    toQuietMap();
    g_ChallengeResult = ChallengeResult_Won;
    DataSorbelPass.showPurchaseSuccess = DataSorbelPass.showPurchaseClaim = true;
    DataSorbelTreat.stage_dropped = true;

    // With what the real popup does so as not to come again; the chain itself keeps account of the others.
    const std::pair<int, std::function<void()>> turns[] = {
        {15, [] { save().playerCheckIn(); }},
        {99, [] { DataSorbelPass.showPurchaseSuccess = false; }},
        {100, [] { DataSorbelPass.showPurchaseClaim = false; }},
        {96, [] { UserDataActivitySorbelPass::getInstance()->recordPostLayer(); }},
        {85, UserDataActivityCooking::recordShowPostLayer},
        {88, [] { UserDataActivityJigsaw::getInstance()->recordShowPostLayer(); }},
        {73, [] { UserDataActivityLuckyBalloon::getInstance()->recordJoin(); }},
        {104, [] { UserDataActivitySorbelCup::getInstance()->recordShowGreetLayer(); }},
        {94, [] { UserDataActivityEndlessTreasure::getInstance()->recordPostLayer(); }},
        {72, FlippedGifts::recordPostLayer},
        {56, [] { DataSorbelTreat.stage_dropped = false; }},
        {42, {}},
        {62, {}},
        {63, {}},
        {64, {}},
        {61, {}},
        {29, [] { save().setPlayerProfile("Ann", "head_icon_2.png"); }},
        {26, DailyWheel::recordPostLayer},
        {21, DailyChallenge::recordIntroduction},
    };
    for (const auto& [popup, seen] : turns) {
        EXPECT_EQ(chain(), Types{popup});
        if (seen) seen();
    }
    popups().tryShowPopupLayerAtStageScene(true);
    EXPECT_TRUE(opened().empty() && shows("PopupLayerStageInfo"));
}

// Each with the steps around it. No frame passes, so that the map can't open the contest's award by itself.
TEST_F(OverlayTest, awardsNoticesAndRareOffersHaveTheirPlacesInTheChain) {
    begin({.level = 60, .events = {"pass", "dailytasks"}});
    AdsControler::getInstance()->showAd(AdsControler::LevelWon);
    toQuietMap();
    auto& subscriptions = *CSorbelSubscribeManager::getInstance();
    auto& tasks = *UserDataActivityDailyTasks::getInstance();
    DataSorbelCup.has_pre_user_data = DataSorbelCup.entry_award = true;
    DataSorbelCup.entry_awards = "Gold=7";
    DataSorbelPass.showPurchaseClaim = true;
    subscriptions.setTransactionId(SubscribeId_1, "back");
    subscriptions.setSubAccStateWithTransactionId("back", 1);
    DataSorbelPass.preGold = 5;
    for (int* countdown : {&DataOfflineStep.countdown, &DataPreventLoss.countdown,
                           &DataDiscountCommon.countdown, &save().getGameSwitchData().iapActivity3RecoverId,
                           &save().getGameSwitchData().limitTimeIapRecoverId})
        startEventCountdown(*countdown, 1000);
    DataOfflineStep.cycle = DataOfflineStep.getStep = 3;
    DataPreventLoss.award = "Gold=1";
    RemoteConfigManager::getInstance()->setRemoteConfigInfo("churn", "true");
    Settings::setInt("ControlRechargetPost", 3);
    DataVersionUpdate.status = 1;
    DataContestResults.unshown.emplace_back();
    DataCommon.newestLevelWon = true;
    DataSorbelPass.level = 2;
    DataSorbelPass.shownLevel = 1;
    tasks.completeTask("pass_level", 5);
    const int gold = save().getPlayerGold();

    const std::pair<Types, std::function<void()>> turns[] = {
        {{74}, {}},
        {{103}, [] { DataSorbelCup.has_pre_user_data = false; }},
        {{}, [] { EXPECT_TRUE(shows("PopupLayerBoxAward")); }},
        {{100}, [] { DataSorbelPass.showPurchaseClaim = false; }},
        {{52}, [&] { subscriptions.recordShowAccountHoldonRecover(); }},
        {{96}, [] { DataSorbelPass.preGold = 0; }},
        {{75}, {}},
        {{43}, {}},
        {{34}, {}},
        {{18}, [&] { subscriptions.setStateWithId(SubscribeId_1, SubscribeState_Claimed); }},
        {{58},
         [&] {
             subscriptions.setStateWithId(SubscribeId_1, SubscribeState_None);
             save().setPurchaseSum(0.5f);
         }},
        {{39},
         [] {
             DataContestResults.unshown.clear();
             save().setPurchaseSum(0);
         }},
        {{49}, [] { save().recordIapRemoveAD(); }},
        {{50}, {}},
        {{95}, [] { DataSorbelPass.shownLevel = 2; }},
        {{79}, [&] { tasks.recordShowLayer(); }},
        {{},
         [] {
             DataSorbelPass.preGold = 5;
             thisDay.visit.returnGiftOffered = false;
             DesktopJava::setNetwork(false); // nothing can be claimed now
         }},
        {{}, {}},
    };
    for (const auto& [popup, seen] : turns) {
        popups().tryShowPopupLayerAtStageScene(false);
        EXPECT_EQ(opened(), popup);
        if (seen) seen();
        for (const auto& child : std::vector(CSceneStage::getInstance()->children()))
            if (dynamic_cast<PopupLayerBase*>(child.get())) child->leaveParent();
    }
    EXPECT_EQ(save().getPlayerGold(), gold + 7);
}

TEST_F(OverlayTest, theRateButtonGoesWhenItIsClosedOrHasEarnedItsGift) {
    begin({.level = 30, .device = {.store = "TaVik"}});
    toQuietMap();
    tap("closeRateBtn");
    toQuietMap();
    EXPECT_FALSE(shows("rateButton"));

    engine::Clock::pass(dk::one_day_second);
    toQuietMap();
    tap("rateButton", 7);
    post(Msg_AppWillEnterForeground);
    EXPECT_TRUE(shows("PopupLayerReward"));
    EXPECT_FALSE(shows("rateButton"));
}

TEST_F(OverlayTest, allButtonsFitOnAnyScreenAndNoneCoversAnother) {
    for (const auto& size : {std::pair{108, 240}, {108, 192}, {192, 256}})
        earlierRun([&] {
            std::tie(frameWidth, frameHeight) = size;
            begin({.level = 60, .events = {"all"}});
            toQuietMap();
            std::vector<std::pair<std::string, Rect>> earlier;
            for (const char* group : {"parentOfBtn", "leftColumn", "rightColumn"})
                for (const auto& button : find(group)->children()) {
                    if (!button->visible() || button->contentSize().width == 0) continue;
                    // At rest, and without the clear margin of its picture.
                    const Vec2 half = UiUtils::sizeToVec2(button->contentSize()) * 0.85f / 2;
                    const Vec2 corner = find(group)->toWorld(button->position() - half);
                    const Vec2 end = find(group)->toWorld(button->position() + half);
                    const Rect place(corner, {end.x - corner.x, end.y - corner.y});
                    EXPECT_GE(place.origin.y, VisibleRect::bottom().y) << button->name();
                    for (const auto& [name, other] : earlier)
                        EXPECT_FALSE(place.intersects(other)) << button->name() << " and " << name;
                    earlier.emplace_back(button->name(), place);
                }
            EXPECT_GT(earlier.size(), 20u);
        });
}

TEST_F(OverlayTest, theMapIsLockedUntilTheLastCollectHasEndedAndThenTheChainRunsOnce) {
    begin({.level = 60, .events = {"pass", "cooking", "cup"}});
    auto& pass = *UserDataActivitySorbelPass::getInstance();
    auto& cup = *UserDataActivitySorbelCup::getInstance();
    pass.refresuOldDataStep();
    pass.tryChallenge(StageType_Normal, 60);
    cup.tryChallenge(StageType_Normal, 60);
    pass.challengeSuccess();
    cup.challengeSuccess();
    settle();
    cup.claimEntryAward();
    DataCooking.level_counts = {30, 10, 2};

    toMap();
    run(2.1);
    EXPECT_TRUE(locked()); // by the pass alone
    EXPECT_EQ(opened(), Types{});
    run(0.7);
    EXPECT_FALSE(locked());
    EXPECT_EQ(opened(), Types{PopupLayerEnum_ActCookingPost});
    run(8);
    EXPECT_EQ(opened(), Types{});
    EXPECT_FALSE(find("spine_iconin_tongyong") || find("spine_iconin_score"));
}

TEST_F(OverlayTest, aCollectEndsWithoutItsEventAndWithItsMap) {
    begin({.level = 60, .events = {"cooking", "cup"}});
    DataCooking.level_counts = {1, 0, 0};
    toMap();
    run(0.5);
    ASSERT_TRUE(locked());
    toEmptyScene();
    toQuietMap();
    EXPECT_FALSE(locked());

    UserDataActivitySorbelCup::getInstance()->tryChallenge(StageType_Normal, 60);
    UserDataActivitySorbelCup::getInstance()->challengeSuccess();
    popups().tryShowPopupLayerAtStageScene(false);
    run(0.5);
    find("spine_iconin_tongyong")->pause();
    run(4);
    EXPECT_TRUE(locked());
    run(1);
    EXPECT_FALSE(locked());
}

TEST_F(OverlayTest, starsFillTheTreasureBoxThoughAnEventListArrivesMeanwhile) {
    begin({.level = 5700, .events = {"endless"}});
    int losses = 0;
    save().completeStage(5700, 9000, 3, losses);
    fetchEvents();
    shownMap.stageType = StageType_Unlimit;
    auto& endless = *UserDataActivityUnlimitModel::getInstance();
    endless.addStar(13);
    endless.challengeSuccess(3);
    endless.addStar(1);
    const int gold = save().getPlayerGold();

    toMap();
    run(1);
    EXPECT_THAT(textsOf("m_btnTreasureBox"), ElementsAre("13/15"));
    run(1.6);
    StageConstantUI::getInstance()->tryUpdateUnilimitModel();
    ASSERT_TRUE(runUntil([] { return shows("PopupLayerTreasureBox"); }, 10));
    run(3);
    kit().tap(VisibleRect::center());
    ASSERT_TRUE(runUntil([] { return locked() && !shows("PopupLayerTreasureBox"); }, 5));
    ASSERT_TRUE(runUntil([] { return !locked(); }, 2));
    EXPECT_EQ(save().getPlayerGold(), gold);

    StageConstantUI::getInstance()->tryUpdateUnilimitModel();
    closePopups();
    run(1);
    EXPECT_THAT(textsOf("m_btnTreasureBox"), ElementsAre("2/20"));
    opened();
    tap("m_btnTreasureBox");
    EXPECT_EQ(opened(), Types{PopupLayerEnum_ActUnlimiteStar});
}

TEST_F(OverlayTest, afterALevelRatingFanPageAndGiftEachHaveTheirTurn) {
    begin({.level = 64});
    toLevel(64);
    const struct {
        int stars, ratingsClosed, fanPagesClosed, popup;
    } cases[] = {{3, 0, 0, 45}, {2, 0, 0, 0}, {3, 1, 0, 33}, {3, 3, 1, 0}, {3, -1, 3, 0}};
    for (const auto& [stars, ratingsClosed, fanPagesClosed, popup] : cases) {
        Settings::setInt("Key_Close_RateLayer", ratingsClosed);
        Settings::setInt("Key_Close_FanPagePost", fanPagesClosed);
        EXPECT_EQ(popups().tryShowPopupLayerAtGameWin(stars), popup);
        EXPECT_EQ(opened(), popup ? Types{popup} : Types{});
    }

    EXPECT_EQ(popups().tryShowPopupLayerAtGameFailedClose(), 0); // it has had its turn on the map
    skip(dk::one_day_second);
    EXPECT_EQ(popups().tryShowPopupLayerAtGameFailedClose(), PopupLayerEnum_NoobGift);
    EXPECT_EQ(popups().tryShowPopupLayerAtGameFailedClose(), 0);
    skip(dk::one_day_second);
    EXPECT_EQ(popups().tryShowPopupLayerAtGameFailedClose(), PopupLayerEnum_NoobGift);
}

int g_statements = 0; // but for those with which the statistics log looks for work

int countStatements(sqlite3* connection, char**, const void*) {
    const auto count = [](unsigned, void*, void*, void* sql) {
        const std::string_view text = static_cast<char*>(sql);
        g_statements += text.find("statisticsrecord") == text.npos && text.find("sqlite_master") == text.npos;
        return 0;
    };
    return sqlite3_trace_v2(connection, SQLITE_TRACE_STMT, count, nullptr);
}

TEST_F(OverlayTest, atRestItAsksTheSaveNothingAndJavaLittle) {
    constexpr int kSeconds = 5;
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(countStatements));
    begin({.level = 60, .events = {"all"}});
    toQuietMap();
    restless = false;
    run(3);
    ASSERT_GT(g_statements, 0);
    g_statements = 0;
    engine::JavaTable::clearCalls();
    run(kSeconds);
    EXPECT_EQ(g_statements, 0);
    EXPECT_LE(std::ssize(engine::JavaTable::calls()), 20 * kSeconds);
}

} // namespace
