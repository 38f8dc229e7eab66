#include "base/clock.h"
#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/EventRow.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"

using testing::SizeIs;

namespace {

namespace level = rig::level;
using rig::Fault, rig::Kind;

constexpr char kError[] = "exceptionLayer", kCoinScreen[] = "PopupLayerActMoment";

class EventScreenTest : public ScreenTest {
protected:
    void begin(std::vector<std::string> events, std::string store = "GooglePlay") {
        start({.level = 30, .events = std::move(events), .device{.store = std::move(store)}});
        for (const char* asked : {"HadRate", "fanPagePost"})
            engine::Settings::setBool(asked, true);
    }
    void await(std::string_view screen, double seconds = 20) {
        ASSERT_TRUE(runUntil([&] { return shows(screen); }, seconds)) << screen << " doesn't come:\n"
                                                                      << dump();
        run(1);
    }
    void toQuietMap() {
        toMap();
        run(4);
        closePopups();
    }
    void claimDisplay(std::string_view prompt = "claimNode") {
        await(prompt);
        run(2);
        tap(prompt);
    }
    static void collectPieces(int count) { // in one level
        UserDataActivityCollectPiece& pieces = *UserDataActivityCollectPiece::getInstance();
        pieces.resetWithLevel(save().getCurrentMaxUnlockLevel());
        pieces.addCollect(count);
        pieces.reapPiece();
    }
    void skipToTheEndOf(const std::string& event) { skip(server().event(event).cycle().left + 1); }
    static std::string textOf(std::string_view path) { return static_cast<ui::Label*>(find(path))->string(); }
    static bool covered() { return UiUtils::checkShowWaitingLayer() || find("GoldConsumeLayer"); }
};

class CoinScreensTest : public EventScreenTest {
protected:
    void beginWith(int coins, std::string store = "GooglePlay") {
        entryOf("coin_tasks")["first_get_free"] = m_gift;
        begin({"coin_tasks", "coin_goods", "coin_props", "coin_wheel"}, std::move(store));
        if (coins > 0) give("SorbelCoin=" + std::to_string(coins));
        settle();
    }
    standin::Json& entryOf(const std::string& event) { return server().offer("events/" + event)["entry"]; }
    void setOnlyPrize(const char* award) {
        server().offer("events/coin_wheel")["sectors"] =
            standin::Json::list({{{"award", award}, {"weight", 1}}});
    }
    void openBanner(const char* banner) {
        toQuietMap();
        tap("m_btnActivityCenter");
        tap(banner, 2);
    }
    void expectWayOut() {
        EXPECT_FALSE(covered());
        closePopups();
        EXPECT_TRUE(touchGetsThrough()) << dump();
    }
    static int coins() { return save().getPlayerSorbelCoin(); }
    static int stock(const char* key) { return save().getFixedIdGoodsCount(key); }

    std::string m_gift;
};

TEST_F(CoinScreensTest, ADayFromTheConsentToTheNextTasks) {
    m_gift = "SorbelCoin=50";
    setOnlyPrize("Goods_1=1");
    beginWith(0, "Amazon");
    give("Goods_5=3");
    openBanner("banner_moment");
    tap("noBtn", 2);
    tap("banner_moment", 2);
    tap("yesBtn");
    claimDisplay();
    EXPECT_EQ(coins(), 50);
    EXPECT_EQ(textOf("coinLabel"), "0");
    EXPECT_TRUE(covered());
    run(2);
    EXPECT_EQ(textOf("coinLabel"), "50");

    for (int video = 0; video < 3; ++video)
        tap("taskBtn_3", 8);
    tap("taskBtn_3", 2);
    EXPECT_TRUE(says("Claimed"));
    EXPECT_EQ(textOf("coinLabel"), "75");

    const engine::Vec2 place = find("PopupLayerActMoment/bgpanel")->position();
    tap("rulesBtn");
    EXPECT_FALSE(shows(kCoinScreen));
    back(2);
    EXPECT_EQ(find("PopupLayerActMoment/bgpanel")->position(), place);

    DesktopJava::setVideos(DesktopJava::Videos::NoneReady); // no gift is offered before the level
    tap("taskBtn_5", 2);
    tap("btnStart");
    awaitScene("GameScene");
    level::awaitTurn(*this);
    level::prolong();
    for (int strike = 0; strike < 3; ++strike) {
        run(2);
        tap("btnItemHammer", 0.5);
        level::tapCell(*this, {4, 4});
        run(2);
        level::awaitTurn(*this);
    }
    DesktopJava::setVideos(DesktopJava::Videos::Rewarded);
    run(2);
    level::lose(*this);
    await("btnRevive");
    tap("btnRevive");
    ASSERT_TRUE(runUntil(level::isPlayersTurn, 20));
    level::win(*this);
    await("WinLayer", 60);

    openBanner("banner_moment");
    EXPECT_TRUE(says("1/1"));
    tap("taskBtn_1", 2);
    EXPECT_EQ(coins(), 95);
    const int hammers = stock("Goods_5"), bombs = stock("Goods_1");
    back(2);
    tap("banner_superWhell", 2);
    tap("stopButton");
    await("claimBtn");
    tap("claimBtn");
    back(2);
    const engine::Vec2 middle = VisibleRect::center();
    kit().drag(middle, middle + engine::Vec2{0, 600});
    run(2);
    tap("banner_shopProps", 2);
    tap("buyBtn_0", 2);
    EXPECT_EQ(textOf("PopupLayerShopProps/haveGoldLabel"), "5");
    EXPECT_EQ(stock("Goods_5"), hammers + 1);
    EXPECT_EQ(stock("Goods_1"), bombs + 1);

    // Of what is left over, the level's coins outlive the day and the finished task doesn't.
    openBanner("banner_moment");
    skipToTheEndOf("coin_tasks");
    EXPECT_FALSE(says("Claimed") || says("1/1") || covered() || shows(kError));
    tap("taskBtn_5", 2);
    EXPECT_EQ(coins(), 10);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinScreensTest, AGiftWithoutCoinsBlocksNothing) {
    m_gift = "Gold=5";
    beginWith(0);
    open(PopupLayerEnum_ActMoment);
    claimDisplay();
    EXPECT_THAT(server().heard(Kind::CoinTaskFreeCoins), SizeIs(1));
    back();
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(CoinScreensTest, AnEndWithoutANextCycleIsToldOnceAndAskedAboutOnceAMinute) {
    beginWith(0);
    open(PopupLayerEnum_ActMoment);
    server().setFault(Kind::FirstList, Fault::answers("[]"));
    server().setFault(Kind::CoinTaskRefresh, Fault::answers(R"({"status":0})"));
    skipToTheEndOf("coin_tasks");
    await(kError);
    EXPECT_FALSE(covered());
    back();
    server().setFault(Kind::CoinTaskRefresh, Fault::answers("", 500));
    run(70);
    EXPECT_THAT(server().heard(Kind::CoinTaskRefresh), SizeIs(2));
    EXPECT_FALSE(shows(kError) || covered());
    server().clearFaults();
    await("taskBtn_3", 62);
}

TEST_F(CoinScreensTest, AnEndWithoutANetworkKeepsTheLevelCoinsAndTheEventComesBack) {
    beginWith(0);
    UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_NewLevel);
    open(PopupLayerEnum_ActMoment);
    DesktopJava::setNetwork(false);
    settle();
    skipToTheEndOf("coin_tasks");
    EXPECT_TRUE(shows("PopupLayerException") && !shows("taskBtn_5"));
    expectWayOut();

    DesktopJava::setNetwork(true);
    run(5);
    ASSERT_TRUE(UserDataActivityMoment::getInstance()->checkShowIcon());
    open(PopupLayerEnum_ActMoment);
    tap("taskBtn_5");
    EXPECT_EQ(coins(), 5);
}

TEST_F(CoinScreensTest, TheVideoButtonWaitsForAVideoAndCountsOnlyARewardedOne) {
    beginWith(0);
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    run(2);
    open(PopupLayerEnum_ActMoment);
    EXPECT_TRUE(says("Loading..."));
    DesktopJava::setVideos(DesktopJava::Videos::ClosedEarly);
    run(3);
    EXPECT_FALSE(says("Loading..."));
    tap("taskBtn_3", 10);
    EXPECT_FALSE(says("1/3") || covered());
}

TEST_F(CoinScreensTest, BoostersAreSoldUntilTheCoinsRunOut) {
    beginWith(130);
    const int hammers = save().getFixedIdGoodsCount("Goods_5");
    open(PopupLayerEnum_ShopProps);
    server().setFault(Kind::CoinProps, Fault::answers("errorcode 5").once());
    tap("buyBtn_0", 2);
    tapText("OK");
    for (int attempt = 0; attempt < 3; ++attempt)
        tap("buyBtn_0", 3);
    EXPECT_THAT(server().heard(Kind::CoinProps), SizeIs(3));
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), hammers + 2);
    EXPECT_EQ(textOf("haveGoldLabel"), "10");
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinScreensTest, AGoodIsExchangedWithTheTypedAddress) {
    beginWith(3000);
    for (const auto popup : {PopupLayerEnum_ActMomentGoods, PopupLayerEnum_ActMomentBuy})
        open(popup);
    EXPECT_TRUE(touchGetsThrough()) << "no good is chosen";

    DataActivityMoment.chosenGoodsIndex = 0;
    open(PopupLayerEnum_ActMomentGoods);
    for (const auto& [typed, mark] : {std::pair{"a.b@home.c", "icon_x"}, {"om", "icon_o"}}) {
        tap("emailInput");
        kit().type(typed);
        tap("country_0");
        EXPECT_THAT(engine::TestKit::dump(*find("emailMark")), testing::HasSubstr(mark));
    }
    tap("actionBtn", 2);
    tap("yesBtn", 2);
    EXPECT_TRUE(shows("PopupLayerActMomentBuySuccess"));
    EXPECT_EQ(server().heard(Kind::MomentExchange).back().text("email"), "a.b@home.com");
    back();

    open(PopupLayerEnum_ActMomentBuy);
    tap("yesBtn", 2);
    EXPECT_TRUE(says("You do not have enough coins."));
    EXPECT_EQ(coins(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinScreensTest, TheWheelKeepsItsPrizeOutOfTheBalancesUntilItIsClaimed) {
    setOnlyPrize("SorbelCoin=10");
    beginWith(45);
    open(PopupLayerEnum_TurnTableMoment);
    server().setFault(Kind::CoinWheelSpin, Fault::down().once());
    tap("stopButton", 2);
    EXPECT_EQ(coins(), 45);

    tap("stopButton", 2);
    back();
    EXPECT_EQ(coins(), 25);
    EXPECT_EQ(textOf("haveGoldLabel"), "15");
    await("claimBtn");
    tap("claimBtn", 0);
    tap("stopButton");
    tap("stopButton");
    EXPECT_THAT(server().heard(Kind::CoinWheelSpin), SizeIs(2)) << "the rest is too little for a spin";
    EXPECT_EQ(textOf("haveGoldLabel"), "25");
    back();
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(goodsDifference(), "");
}

// The points of the kills are shared out among a few cases.
class CoinKillsTest : public CoinScreensTest, public testing::WithParamInterface<int> {};
constexpr int kKillSlices = 4;
INSTANTIATE_TEST_SUITE_P(Slice, CoinKillsTest, testing::Range(1, kKillSlices + 1));

// A login would replace the goods with the server's, so the save is looked at before it.
TEST_P(CoinKillsTest, AKillAtAnyCommitLeavesEachStepWholeOrUndone) {
    restless = false; // the first commit is that of a claim, not of a list
    m_gift = "SorbelCoin=100";
    const auto prepare = [this] {
        setOnlyPrize("Goods_7=1");
        beginWith(0);
        for (const char* key : {"Goods_5", "Goods_7"})
            save().decreaseFixedIdGoods(key, stock(key), true);
        for (const auto task : {SorbelCoinTask_ContinueAfterAd, SorbelCoinTask_NewLevel})
            UserDataActivitySorbelCoinTask::getInstance()->completeTask(task);
        settle();
    };
    const auto play = [this] {
        open(PopupLayerEnum_ActMoment);
        claimDisplay();
        run(3);
        tap("taskBtn_2");
        tap("taskBtn_5");
        back();
        open(PopupLayerEnum_ShopProps);
        tap("buyBtn_0");
        back();
        open(PopupLayerEnum_TurnTableMoment);
        tap("stopButton");
    };
    const auto check = [this] {
        using Holdings = std::tuple<int, int, int, int>; // coins, unclaimed level coins, hammers, prizes
        const Holdings steps[] = {{0, 5, 0, 0},   {100, 5, 0, 0}, {115, 5, 0, 0},
                                  {120, 0, 0, 0}, {60, 0, 1, 0},  {30, 0, 1, 1}};
        const auto stepReached = [&] {
            const int levelCoins = EventRow("activity_fourteen_info").read({"task_id_5"}).num(0);
            return std::ranges::find(steps,
                                     Holdings{coins(), levelCoins, stock("Goods_5"), stock("Goods_7")}) -
                   steps;
        };
        start({.level = 30, .events = {"coin_tasks"}, .loggedIn = false});
        EXPECT_LT(stepReached(), std::ssize(steps)) << coins() << " coins";

        // The books may be one step ahead. Level coins that they have paid already aren't paid again.
        ASSERT_TRUE(logIn());
        const int booked = coins();
        EXPECT_EQ(DataActivitySorbelCoinTask.freeCoinAward, "");
        EXPECT_EQ(DataActivitySorbelCoinTask.tasks.at(1).hadClaim, booked != 100);
        if (DataActivitySorbelCoinTask.levelCoins > 0) {
            open(PopupLayerEnum_ActMoment);
            tap("taskBtn_5");
        }
        EXPECT_EQ(coins(), booked == 100 || booked == 115 ? booked + 5 : booked);
        EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 0);
        EXPECT_EQ(goodsDifference(), "");
    };
    killAtEachCommit(prepare, play, check, GetParam(), kKillSlices);
}

TEST_F(CoinScreensTest, EventsWithNothingToOfferAreNotAskedAbout) {
    for (const char* event : {"coin_goods", "coin_props", "coin_wheel"})
        entryOf(event)["deadline"] = 0;
    entryOf("coin_tasks")["task_info"] = standin::Json::list();
    beginWith(0);
    toQuietMap();
    const int left = server().event("coin_tasks").cycle().left;
    server().switchOff("all");
    skip(left + 1);
    closePopups();    // the new day's check-in
    restless = false; // counts requests
    server().forgetHeard();
    tap("m_btnActivityCenter", 130);
    for (const Kind kind : {Kind::FirstList, Kind::CoinTaskUpload, Kind::CoinTaskRefresh, Kind::MomentGoods,
                            Kind::CoinWheelGrandPrize})
        EXPECT_THAT(server().heard(kind), testing::IsEmpty()) << int(kind);

    tap("banner_moment", 130);
    EXPECT_THAT(server().heard(Kind::CoinTaskRefresh), SizeIs(3));
}

TEST_F(CoinScreensTest, ShopsWhoseTimeEndsUnderThePlayerTakeNoCoins) {
    beginWith(3000);
    const std::tuple<const char*, PopupLayerEnum, const char*, const char*> shops[] = {
        {"coin_props", PopupLayerEnum_ShopProps, "buyBtn_0", "PopupLayerException"},
        {"coin_wheel", PopupLayerEnum_TurnTableMoment, "stopButton", "stopButton"},
        {"coin_goods", PopupLayerEnum_ActMomentBuy, "yesBtn", "PopupLayerActMomentBuyFail"}};
    for (const auto& [event, popup, button, outcome] : shops) {
        SCOPED_TRACE(event);
        DataActivityMoment.chosenGoodsIndex = 0;
        open(popup);
        const int left = server().event(event).cycle().left;
        server().switchOff(event);
        skip(left + 1);
        tap(button, 3);
        EXPECT_TRUE(shows(outcome));
        expectWayOut();
        EXPECT_EQ(coins(), 3000);
    }
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinScreensTest, KeysThatAreMissingOrMistypedCostOnlyThemselves) {
    const auto mangle = [](standin::Json& object, const char* members) {
        object.merge(standin::Json::parse(members));
    };
    mangle(entryOf("coin_tasks"), R"({"each_level_get":"5","task_info":[7,{"id":1,"award":5,"target":"3"},
        {"id":3,"award":"SorbelCoin","target":2000000000}]})");
    mangle(entryOf("coin_props"), R"({"exchange_info":[[],{"Goods_5=1":"60","moment_props_hammer":0},
        {"Goods_4=1":80},{"Goods_6=1":60,"moment_props_shuffle":0},{"":-1,"":0}]})");
    mangle(server().offer("events/coin_goods"), R"({"goods":[{"id":"1","goods_icon":3,"tag":9},
        {"id":2,"goods_name":"moment_goods_shirt","sorbelcoin_price":6000}]})");
    mangle(server().offer("events/coin_wheel"), R"({"entry":{"spin_cost":30,"startDate":1},
        "sectors":[{"award":5},{"award":""},{"award":"Gold=10","weight":1}]})");
    beginWith(100);

    open(PopupLayerEnum_ActMoment);
    EXPECT_TRUE(says("0/2000000000") && !shows("taskBtn_5"));
    tap("taskBtn_1", 2);
    expectWayOut();
    open(PopupLayerEnum_ShopMaterial);
    EXPECT_TRUE(says("T-shirt") && says("6,000"));
    expectWayOut();
    open(PopupLayerEnum_ShopProps);
    EXPECT_TRUE(says("Shuffle") && !says("Hammer") && !says("80"));
    tap("buyBtn_0", 2);
    expectWayOut();
    open(PopupLayerEnum_TurnTableMoment);
    tap("stopButton");
    await("claimBtn");
    tap("claimBtn");
    expectWayOut();
    EXPECT_EQ(coins(), 10);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CoinScreensTest, AShopOfGiftsWhoseListWasLostAsksForItAgain) {
    server().setFault(Kind::MomentGoods, Fault::down());
    beginWith(6000);
    open(PopupLayerEnum_ShopMaterial, 3);
    EXPECT_TRUE(shows("PopupLayerException") && !shows("priceBtn_0"));
    tap("PopupLayerException/confirmBtn");
    back(2);

    server().clearFaults();
    open(PopupLayerEnum_ShopMaterial, 3);
    EXPECT_TRUE(shows("priceBtn_0"));
    EXPECT_FALSE(covered());
}

TEST_F(CoinScreensTest, TheGiftsKeepTheirSidesOnASquatScreen) {
    frameHeight = 810;
    beginWith(0);
    open(PopupLayerEnum_ShopMaterial, 2);
    const Node* row = find("priceBtn_0")->parent();
    EXPECT_GT(row->toWorld({}).x, VisibleRect::left().x);
    EXPECT_LT(row->toWorld({row->contentSize().width, 0}).x, VisibleRect::right().x);
}

// The new player's tasks come before or after the popup's next look at the time, by when it was opened.
TEST_F(CoinScreensTest, AnotherAccountGetsItsOwnRowsAndBalance) {
    beginWith(0);
    for (const double phase : {0.0, 0.25, 0.5, 0.75}) {
        SCOPED_TRACE(phase);
        give("SorbelCoin=70");
        UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_ContinueAfterAd);
        run(phase);
        open(PopupLayerEnum_ActMoment);
        ASSERT_TRUE(says("1/1"));
        switchAccount();
        run(3);
        EXPECT_TRUE(says("0/1"));
        EXPECT_EQ(textOf("coinLabel"), "0");
        expectWayOut();
    }
}

TEST_F(CoinScreensTest, APrizeStaysWithTheAccountThatSpun) {
    setOnlyPrize("SorbelCoin=100");
    beginWith(30);
    open(PopupLayerEnum_TurnTableMoment);
    tap("stopButton", 2);
    const standin::Account spinner = account();
    switchAccount();
    await("claimBtn");
    tap("claimBtn", 2);
    EXPECT_EQ(textOf("haveGoldLabel"), "0");
    EXPECT_EQ(spinner.count("SorbelCoin"), 100);
    EXPECT_EQ(goodsDifference(), "");
    expectWayOut();
}

class LineScreensTest : public EventScreenTest {
protected:
    // As if the player had made so many line pieces in this level.
    void enterLevelWithLines(int lines) {
        level::enterFile(*this, "04_thin_ice", save().getCurrentMaxUnlockLevel());
        level::awaitTurn(*this);
        UserDataActivityCollectPiece::getInstance()->addCollect(lines);
        if (DataCommon.lineCountsInLevel) DataCommon.levelLineCount += lines;
    }
    void winWithLines(int lines) {
        enterLevelWithLines(lines);
        level::win(*this);
        settle();
    }
};

TEST_F(LineScreensTest, PiecesOpenTheirGiftsInTurn) {
    begin({"pieces"});
    toQuietMap(); // the check-in comes first
    toMap();
    await("PopupLayerActCollectPiece");
    tap("claimButton", 2);
    EXPECT_TRUE(shows("btnStart"));
    winWithLines(70);
    toQuietMap();
    tap("m_btnCollectPiece");
    EXPECT_TRUE(says("10/10") && says("60/60"));

    server().setFault(Kind::PiecesClaim, Fault::down().once());
    tap("claimButton", 2);
    tapText("OK");
    for (const int target : {10, 30, 60}) {
        tap("claimButton", 3);
        EXPECT_EQ(server().heard(Kind::PiecesClaim).back().number("claimTarget"), target);
        claimDisplay("claimBtn");
    }
    tapText("OK");
    EXPECT_FALSE(shows("PopupLayerActCollectPiece"));
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

class PieceKillsTest : public LineScreensTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Slice, PieceKillsTest, testing::Range(1, kKillSlices + 1));

TEST_P(PieceKillsTest, AKillAmidTheGiftsLeavesEachWithItsMark) {
    restless = false; // likewise
    const auto prepare = [&] {
        begin({"pieces"});
        collectPieces(30);
        open(PopupLayerEnum_ActCollectPiece);
    };
    const auto play = [&] {
        tap("claimButton", 3);
        claimDisplay("claimBtn");
        tap("claimButton", 3);
    };
    const auto check = [&] {
        begin({"pieces"});
        EXPECT_THAT(DataActivityCollectPiece.claimedGifts, testing::Contains(0));
        EXPECT_EQ(goodsDifference(), "");
    };
    killAtEachCommit(prepare, play, check, GetParam(), kKillSlices);
}

TEST_F(LineScreensTest, TheWarningLeadsBackToTheOfferOrOnToTheLoss) {
    constexpr char kWarning[] = "PopupLayerActCLConfirmQuit";
    begin({"pieces"});
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    enterLevelWithLines(4);
    level::lose(*this);
    await("btnPlayOn");
    tap("btnClose");
    await(kWarning);
    EXPECT_GE(std::stoi(textOf("numberLabel")), 4);
    tap("continueBtn");
    await("btnPlayOn");
    tap("btnClose");
    await(kWarning);
    back();
    await("LoseLayer");
    EXPECT_EQ(DataActivityCollectPiece.collectCount, 0);
}

TEST_F(LineScreensTest, AContestFromItsRulesToTheRankAward) {
    begin({"collected_lines"});
    winWithLines(900);
    toQuietMap();
    const int boosters = save().getFixedIdGoodsCount("Goods_3");
    for (int time = 0; time < 2; ++time) {
        open(PopupLayerEnum_ActCLAttendingAward);
        tap("claimBtn", 3);
        EXPECT_TRUE(shows("PopupLayerCollectLineRank/ownRow"));
        EXPECT_LT(find("rankView")->children().size(), 10u);
        back();
    }
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_3"), boosters + 1);

    open(PopupLayerEnum_ActCLDescribe);
    const int gold = save().getPlayerGold();
    skipToTheEndOf("collected_lines");
    await("LayerCheckIn"); // of the new day
    back();
    await("PopupLayerActCLRankAward");
    EXPECT_TRUE(says("You have won the contest!"));
    tap("claimBtn", 3);
    EXPECT_FALSE(shows("PopupLayerCLDescribe") || shows("PopupLayerActCLRankAward"));
    EXPECT_EQ(save().getPlayerGold(), gold + 20 + 300);
    EXPECT_EQ(goodsDifference(), "");
}

// With a fast line his award is there before the list, which has the next contest.
TEST_F(LineScreensTest, WhoComesBackDaysLaterLearnsWhatTheContestHasBrought) {
    begin({"collected_lines"});
    ActivityManager::getInstance()->claimCollectedLineAttendingAward();
    ActivityManager::getInstance()->increaseCollectedLine(900);
    toQuietMap();
    kit().app().goToBackground();
    engine::Clock::pass(4.5 * standin::kDay);
    kit().app().comeToForeground();
    EXPECT_THAT(closePopups(), testing::Contains("PopupLayerActCLRankAward").Times(1));
}

TEST_F(LineScreensTest, TwoContestsShowTheirResultsInTheirOrder) {
    begin({"collected_lines"});
    DataContestResults.unshown = {{.rank = 1, .award = "Gold=1"}, {.rank = 2, .award = "Gold=2"}};
    for (const char* verdict : {"You have won the contest!", "You finished second!"}) {
        open(PopupLayerEnum_ActCLRankAward);
        EXPECT_TRUE(says(verdict));
        tap("claimBtn", 2);
    }
}

TEST_F(LineScreensTest, ARankingThatIsEmptyOrFailsEndsTheSpinner) {
    begin({"collected_lines"});
    for (const auto& [body, errors] :
         {std::pair{R"({"list":[]})", 0}, {R"({"list":[[0],7]})", 0}, {"?", 1}}) {
        server().setFault(Kind::LinesRank, Fault::answers(body));
        open(PopupLayerEnum_ActCLRank, 3);
        EXPECT_FALSE(shows("loadingSprite")) << body;
        EXPECT_EQ(shows("PopupLayerException"), errors) << body;
        for (int popup = 0; popup <= errors; ++popup)
            back();
        EXPECT_TRUE(touchGetsThrough());
    }
}

TEST_F(LineScreensTest, TheRabbitHatchesAndPaysOnce) {
    begin({"redeem_lines"});
    toQuietMap();
    tap("m_btnRedeemWithCL");
    tap("egg", 0.5);
    back(3);
    EXPECT_TRUE(says("0/40"));
    tap("letsgo");
    winWithLines(45);
    toQuietMap();
    tap("m_btnRedeemWithCL");
    EXPECT_TRUE(says("40/40"));

    server().setFault(Kind::RedeemAward, Fault::answers("", 404).once());
    tap("claim", 2);
    tap("GoldConsumeLayer/confirmBtn");
    const int gold = save().getPlayerGold();
    tap("claim", 2);
    EXPECT_EQ(save().getPlayerGold(), gold + 100);
    EXPECT_TRUE(shows("PopupLayerReward") && shows("ok") && says("0/40"));
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(LineScreensTest, AClaimAsTheTimeRunsOutLeavesNoCoverAndIsPaid) {
    begin({"redeem_lines"});
    engine::Settings::setBool("CallRabbit", true);
    skip(server().event("redeem_lines").cycle().left - 9);
    ActivityManager::getInstance()->increaseCollectedLine(40);
    const int gold = save().getPlayerGold();
    open(PopupLayerEnum_ActRedeemWithCL);
    server().setFault(Kind::RedeemAward, Fault::slow(12));
    tap("claim");
    EXPECT_TRUE(covered());
    run(9);
    EXPECT_TRUE(touchGetsThrough());
    settle();
    EXPECT_EQ(save().getPlayerGold(), gold + 100);
}

TEST_F(EventScreenTest, AnAccountThatChangesUnderAClaimLeavesNoLock) {
    server().offer("events/coin_tasks")["entry"]["first_get_free"] = "";
    begin({"coin_tasks", "coin_props", "coin_wheel", "pieces"});
    const std::pair<PopupLayerEnum, const char*> claims[] = {{PopupLayerEnum_ActMoment, "taskBtn_5"},
                                                             {PopupLayerEnum_ShopProps, "buyBtn_0"},
                                                             {PopupLayerEnum_TurnTableMoment, "stopButton"},
                                                             {PopupLayerEnum_ActCollectPiece, "claimButton"}};
    for (const auto& [popup, button] : claims) {
        SCOPED_TRACE(button);
        give("SorbelCoin=100");
        fetchEvents();
        UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_NewLevel);
        collectPieces(10);
        open(popup);
        server().setFault(Fault::slow(20));
        tap(button);
        back();
        ASSERT_FALSE(touchGetsThrough());
        server().clearFaults();
        switchAccount();
        run(4);
        back();
        back();
        EXPECT_TRUE(touchGetsThrough()) << dump();
        settle();
        EXPECT_EQ(goodsDifference(), "") << "the late reply was the other player's";
    }
}

} // namespace
