#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "ads/AdsControler.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "platform/JavaEntries.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "store/ReportedReceipts.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/platform/phone_test.h"
#include "tests/platform/rooms.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Entries : public PhoneTest {
protected:
    // What the rooms hear of an entry that another thread calls.
    std::vector<std::string> after(const std::function<void()>& entry) {
        std::thread(entry).join();
        EXPECT_THAT(rooms.take(), IsEmpty());
        engine::runFrame();
        return rooms.take();
    }

    Rooms rooms;
};

TEST_F(Entries, ReachTheirRoomsOnTheGameThread) {
    using namespace JavaEntries;
    const struct {
        std::function<void()> entry;
        std::vector<std::string> told;
    } cases[] = {
        {[] { broadcastNotification("Msg_Any"); }, {"Msg_Any"}}, // before the game's first frame
        {[] { PurchaseFailedTaVik("a", "b", "c"); }, {"overlay 4"}},
        {[] { PurchaseFailedShareIt("a", "b", "c"); }, {"overlay 4"}},
        {[] { PurchaseFailedAries("a", "b", "c"); }, {"overlay 4"}},
        {[] { PurchaseFailed("id", 1, "no"); }, {"overlay 8", "Msg_PurchaseFailureSDK"}},
        {[] { PurchaseFailed("id", 7, "no"); }, {"overlay 7", "Msg_PurchaseFailureSDK"}},
        {[] { RestoreFaild(); }, {"Msg_RestoreFaild"}},
        {[] { NativeRestoreFaildAmazon(); }, {"Msg_RestoreFaild"}},
        {[] { LoginFailed("no"); }, {"Msg_LoginFacebookFailed"}},
        {[] { LoginDidCancel(); }, {"Msg_LoginFacebookFailed"}},
        {[] { GetSelfDetailInfo(R"({"id":"me"})"); }, {"Msg_UpdateSelfDetail"}},
        {[] { ShareDidSuccess(); }, {"Msg_OnSharedSuccess"}},
        {[] { RewardVideoPlayStart(); }, {"pauseSound"}},
        {[] { RewardVideoonRewarded(); }, {}},
        {[] { RewardVideoClose(); }, {"resumeMusic", "Msg_AwardVideoRewardSuccess"}},
        {[] { InterstitialDidDismissScreen(); }, {"resumeMusic", "Msg_CloseInterstitial"}},
    };
    for (const auto& test : cases)
        EXPECT_THAT(after(test.entry), testing::ElementsAreArray(test.told));

    EXPECT_THAT(after([] { NativePurchaseFailedAmazon("a", "b"); }), IsEmpty()); // one step later
    engine::runFrame();
    EXPECT_THAT(rooms.take(), ElementsAre("overlay 7", "Msg_PurchaseFailureSDK"));
}

TEST_F(Entries, RecordsOfCodesLinksAndRevenue) {
    using namespace JavaEntries;
    openSave();
    EXPECT_THAT(after([] { ExchangeFailedTaVik("c0de", "expired"); }), ElementsAre("Msg_ExchangeCodeResult"));
    EXPECT_EQ(DataExchangeCode.message, "expired");
    EXPECT_EQ(DataExchangeCode.state, 2);
    EXPECT_THAT(after([] { ExchangeSuccessTaVik("c0de", "gift"); }),
                ElementsAre("delayTimeExchangeCode c0de 3.000000"));
    EXPECT_EQ(DataExchangeCode.partnerData, "gift");
    EXPECT_TRUE(CDataSave::getInstance()->getExchangeCodeExist("c0de"));
    EXPECT_FALSE(CDataSave::getInstance()->getExchangeCodeExist("c0de' or '1'='1"));

    after([] { SetDeeplinkData("A", ""); });
    after([] { SetDeeplinkData("B", "W"); });
    EXPECT_EQ(DataDeepLink.code + DataDeepLink.channel, "AW");

    after([] { FirebaseRemoteConfigCallback("churn", "true"); });
    EXPECT_EQ(RemoteConfigManager::getInstance()->isForecastAway(), 1);
    after([] { RecordAdIncomeInterstitial(0.5); });
    after([] { RecordAdIncomeRewardVideo(0.25); });
    EXPECT_EQ(AdsControler::getInstance()->readAdIncomeInterstitial(), 0.5);
    EXPECT_EQ(AdsControler::getInstance()->readAdIncomeRewardVideo(), 0.25);
    EXPECT_EQ(engine::Settings::getDouble("AdsControler_TotalAdIncome"), 0.5);
}

TEST_F(Entries, ReportsOfSubscriptionsWaitForTheirManager) {
    CDataGame::getInstance()->getTotalIapData(false) = {
        {.type = kSubscriptionType, .id = 2, .identifier = "vip"}};
    after([] {
        JavaEntries::UpdateToken("vip", "token");
        JavaEntries::RestoreSuccess("vip", "order", "paper");
    });
    openSave();
    EXPECT_EQ(CSorbelSubscribeManager::getInstance()->getTransactionId(SubscribeId_2), "order");
    EXPECT_THAT(rows("select * from subscribedata"), ElementsAre("2|order|token|0"));
}

class Receipts : public Entries {
protected:
    static std::vector<std::string> receipts() {
        return rows("select orderid, identifier, receipt, extradata from iaprecord");
    }
};

TEST_F(Receipts, EachStoreOrdersItsArgumentsInItsOwnWay) {
    using namespace JavaEntries;
    openSave();
    EXPECT_THAT(after([] { PurchaseSuccess("gold", "order1", "paper"); }),
                ElementsAre("Msg_PurchaseSuccessSDK gold"));
    EXPECT_THAT(after([] { RestoreSuccess("vip", "order2", "paper"); }), ElementsAre("Msg_RestoreSuccess"));
    after([] { PurchaseSuccessTaVik("order3", "gold"); });
    after([] { PurchaseSuccessShareIt("order4", "gold"); });
    after([] { PurchaseSuccessAries("order5", "gold"); });
    after([] { NativePurchaseSuccessAmazon("order6", "gold", "user", "paper", 1); });
    EXPECT_THAT(after([] { NativeRestoreSuccessAmazon("order7", "vip", "user", "paper", 0); }), IsEmpty());
    EXPECT_THAT(after([] { RestoreSuccess("", "order8", "paper"); }), IsEmpty());
    const std::string level =
        "&max_level=" + std::to_string(CDataSave::getInstance()->getCurrentMaxUnlockLevel()) +
        "&play_stage_type=1&play_level=1";
    EXPECT_THAT(receipts(),
                ElementsAre("order1|gold|paper|" + level, "order2|vip|paper|" + level,
                            "order3|gold||" + level, "order4|gold||" + level, "order5|gold||" + level,
                            "order6|gold|paper|" + level + "&amazonId=user&sandbox=1",
                            "order7|vip|paper|" + level + "&amazonId=user&sandbox=0"));
    after([] { PurchaseSuccess("gold", "", "paper"); });
    after([] { PurchaseSuccess("gold", "", "paper"); });
    EXPECT_EQ(receipts().size(), 9u);
    EXPECT_THAT(receipts().back(), testing::MatchesRegex("Random\\.[A-Z]{32}.gold.*"));
}

TEST_F(Receipts, AKillRightAfterAPurchaseLosesNothing) {
    openSave();
    CDataSave::destroyInstance(); // Java reports before the save is open
    const pid_t child = fork();
    if (child == 0) {
        JavaEntries::PurchaseSuccessShareIt("order1", "gold");
        JavaEntries::NativePurchaseSuccessAmazon("order2", "gold 你好 😀", "user", "\"paper\"", 1);
        kill(getpid(), SIGKILL);
    }
    int status = 0;
    ASSERT_EQ(waitpid(child, &status, 0), child);
    ASSERT_TRUE(WIFSIGNALED(status));

    engine::Settings::reload();
    ReportedReceipts::moveIntoSave(); // the save is not open yet
    CDataSave::getInstance()->openDB();
    CDataSave::getInstance()->loadDataGameStart();
    CDataSave::getInstance()->loadData();
    ReportedReceipts::moveIntoSave();
    ASSERT_EQ(receipts().size(), 2u);
    EXPECT_THAT(receipts()[1], testing::StartsWith("order2|gold 你好 😀|\"paper\"|"));
}

// Every entry, with texts that hold `id` where a room writes it down.
void callAll(const std::string& id) {
    using namespace JavaEntries;
    broadcastNotification("Msg_Any");
    OpenQuitButtonExitGame();
    PurchaseSuccessTaVik("t" + id, "gold");
    PurchaseFailedTaVik("a", "b", "c");
    ExchangeSuccessTaVik(id, "gift");
    ExchangeFailedTaVik(id, "expired");
    PurchaseSuccess("gold", "g" + id, "paper");
    PurchaseFailed("gold", 1, "no");
    RestoreSuccess("gold", "r" + id, "paper");
    RestoreFaild();
    UpdateToken("gold", id);
    HoldonRecover();
    RequestProductSuccess();
    PurchaseSuccessShareIt("s" + id, "gold");
    PurchaseFailedShareIt("a", "b", "c");
    NativeReturnUserIdAmazon(id, 1);
    NativePurchaseSuccessAmazon("n" + id, "gold", "user", "paper", 1);
    NativePurchaseFailedAmazon("a", "b");
    NativeRestoreSuccessAmazon("m" + id, "gold", "user", "paper", 0);
    NativeRestoreFaildAmazon();
    CallbackCurrency("aries", "EUR");
    PurchaseSuccessAries("a" + id, "gold");
    PurchaseFailedAries("a", "b", "c");
    SetDeeplinkData(id, id);
    FirebaseRemoteConfigCallback("spend", "true");
    LoginSuccess(id);
    LoginFailed(id);
    LoginDidCancel();
    GetSelfDetailInfo(id);
    GetFriendsList(id);
    ShareDidSuccess();
    ShareDidFailed(id);
    ShareDidCancel();
    RecordDemandPartnerData("unit", id);
    RecordAdIncomeInterstitial(0.25);
    RecordAdIncomeRewardVideo(0.25);
    RewardVideoonRewarded();
    RewardVideoPlayStart();
    RewardVideoClose();
    InterstitialDidDismissScreen();
}

TEST_F(Entries, FromManyThreadsWhileTheGameRuns) {
    openSave();
    StatisticManager::getInstance()->start();
    constexpr int kThreads = 4, kRounds = 10;
    constexpr size_t kReceipts = 7 * kThreads * kRounds;
    std::vector<std::thread> threads;
    std::atomic<int> running = kThreads;
    std::array<std::string, kThreads> identities;
    for (int t = 0; t < kThreads; ++t)
        threads.emplace_back([&, t] {
            for (int i = 0; i < kRounds; ++i) {
                identities[t] = JavaEntries::GetOpenUUID();
                callAll(std::to_string(t) + "." + std::to_string(i));
            }
            --running;
        });
    while (running > 0)
        engine::runFrame();
    for (std::thread& thread : threads)
        thread.join();
    engine::runFrame();
    engine::runFrame();
    EXPECT_EQ(std::ranges::count(identities, identities[0]), kThreads);
    EXPECT_EQ(AdsControler::getInstance()->readAdIncomeInterstitial(), 0.25);
    EXPECT_EQ(rows("select distinct orderid from iaprecord").size(), kReceipts);
    EXPECT_EQ(rows("select orderid from iaprecord").size(), kReceipts);
    EXPECT_EQ(rows("select id from recordgameusetime").size(), 1u);
    const auto told = rooms.take();
    EXPECT_EQ(std::ranges::count(told, "on another thread:"), 0);
    for (const char* line : {"pauseSound", "Msg_RestoreFaild", "Msg_OnSharedSuccess"})
        EXPECT_GE(std::ranges::count(told, line), kThreads * kRounds) << line;
}

} // namespace
