#include "base/settings.h"
#include "platform/JavaEntries.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/store/store_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int kDay = 86400;

class Subscription : public StoreTest {
protected:
    static CSorbelSubscribeManager& vip() { return *CSorbelSubscribeManager::getInstance(); }

    void buy(ESubscribeId id) {
        vip().purchase(id);
        settle();
    }
    int claim() { // the gold that it brings
        const int before = save().getPlayerGold();
        vip().ClaimAward(SubscribeId_1);
        settle();
        return save().getPlayerGold() - before;
    }
    void setAccountState(int state) {
        account().change("subscriptions")[vip().getTransactionId(SubscribeId_1)]["sub_account_type"] = state;
    }
};

class SubscriptionOn : public Subscription, public testing::WithParamInterface<const char*> {
protected:
    void open(const std::string& device = "phone") {
        useDevice(device);
        start({.device = {.store = GetParam(), .storeBooks = home() + "../buyer.txt"}});
        run(21); // Amazon has named the buyer by then
        settle();
    }
};
INSTANTIATE_TEST_SUITE_P(Store, SubscriptionOn, testing::Values("GooglePlay", "Amazon"),
                         [](const auto& info) { return info.param; });

TEST_P(SubscriptionOn, itIsBoughtAndPaysOnceADay) {
    earlierRun([this] {
        open();
        EXPECT_EQ(vip().getAddSteps(), 0);
        EXPECT_EQ(sent(RequestNet_GetSubscribeState), 0);
        buy(SubscribeId_1);
        EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimable);
        EXPECT_EQ(vip().getAddSteps(), 3);
        EXPECT_EQ(claim(), 30);
        EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimed);
        EXPECT_EQ(claim(), 0);
        buy(SubscribeId_2);
        skip(kDay);
    });
    open();
    EXPECT_EQ(sent(RequestNet_GetSubscribeState), 1); // for both
    EXPECT_EQ(vip().getAddSteps(), 6);
    EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimable);
    EXPECT_EQ(claim(), 30);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_P(SubscriptionOn, itPaysTheNextDayWhileTheGameStaysOpen) {
    useDevice("phone");
    start({.events = {"daily_challenge"},
           .device = {.store = GetParam(), .storeBooks = home() + "../buyer.txt"}});
    run(21);
    buy(SubscribeId_1);
    EXPECT_EQ(claim(), 30);
    skip(kDay);
    EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimable);
    EXPECT_EQ(claim(), 30);
}

TEST_P(SubscriptionOn, itIsRestoredOnAnotherDeviceAndRunsOut) {
    earlierRun([this] {
        open();
        buy(SubscribeId_1);
    });
    earlierRun([this] {
        open("tablet");
        EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_None);
        iap().restorePurchase();
        settle();
        EXPECT_EQ(overlay(), IAPState_Idle);
        EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimable);
        EXPECT_EQ(claim(), 30);
        skip(31 * kDay);
    });
    open("tablet");
    EXPECT_EQ(vip().getAddSteps(), 0);
    EXPECT_EQ(sent(RequestNet_GetSubscribeState), 1);
}

TEST_F(Subscription, oneWithoutATokenIsCheckedWhenTheStoreHasNamedIt) {
    earlierRun([this] {
        start();
        buy(SubscribeId_1);
        save().execSQL("UPDATE subscribedata SET tokenid = ''");
    });
    start();
    EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_None);
    run(32);
    EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_Claimable);
    const auto rows = save().getSqliteDataSave()->query("SELECT tokenid FROM subscribedata");
    EXPECT_THAT(rows, ElementsAre(ElementsAre("token." + vip().getTransactionId(SubscribeId_1))));
}

TEST_F(Subscription, itIsFoundByAManagerThatWasMadeBeforeTheSaveWasOpen) {
    earlierRun([this] {
        start();
        buy(SubscribeId_1);
    });
    earlierRun([this] {
        vip();
        start();
        EXPECT_EQ(vip().getAddSteps(), 3);
        buy(SubscribeId_2);
    });
    start();
    EXPECT_EQ(vip().getAddSteps(), 6);
}

TEST_F(Subscription, itStaysWithItsAccount) {
    start();
    buy(SubscribeId_1);
    ASSERT_EQ(vip().getAddSteps(), 3);
    switchAccount();
    settle();
    EXPECT_EQ(vip().getAddSteps(), 0);

    vip().purchase(SubscribeId_2); // verified for the first player, answered for the next
    server().setFault(Kind::VerifyReceipt, Fault::slow(5));
    ASSERT_TRUE(runUntil([] { return net().existFixedTypeRequest(RequestNet_IapVerification); }));
    switchAccount();
    settle();
    EXPECT_EQ(vip().getAddSteps(), 0);
}

TEST_F(Subscription, anotherAccountHasNoneUntilTheServerNamesIt) {
    const auto nameNone = [this] { answer(RequestNet_GetSubscribeState, R"({"status":0,"sub_info":[]})"); };
    earlierRun([&] {
        start();
        buy(SubscribeId_1);
        nameNone();
        switchAccount();
        run(3);
        EXPECT_EQ(vip().getAddSteps(), 0);

        vip().purchase(SubscribeId_2); // verified for this account, answered for the next
        server().setFault(Kind::VerifyReceipt, Fault::slow(5));
        ASSERT_TRUE(runUntil([] { return net().existFixedTypeRequest(RequestNet_IapVerification); }));
        switchAccount();
        run(15);
        EXPECT_EQ(vip().getState(SubscribeId_2), SubscribeState_None);
    });
    nameNone();
    start();
    run(10);
    EXPECT_EQ(vip().getAddSteps(), 0);
    EXPECT_EQ(sent(RequestNet_GetSubscribeState), 1);
}

TEST_F(Subscription, oneThatIsOlderThanItsHolderBelongsToTheAccountThatIsThere) {
    earlierRun([this] {
        start();
        buy(SubscribeId_1);
        engine::Settings::remove("SubscriptionHolder_1");
    });
    answer(RequestNet_GetSubscribeState, R"({"status":0,"sub_info":[]})");
    start();
    EXPECT_EQ(vip().getAddSteps(), 3);
    switchAccount();
    run(3);
    EXPECT_EQ(vip().getAddSteps(), 0);
}

TEST_F(Subscription, aServerThatNamesNoneIsAskedEverMoreRarely) {
    start();
    buy(SubscribeId_1);
    answer(RequestNet_GetSubscribeState, R"({"status":0,"sub_info":[]})");
    CSorbelSubscribeManager::tryCheckAllAccountState();
    server().forgetHeard();
    run(300);
    EXPECT_THAT(sent(RequestNet_GetSubscribeState), testing::AllOf(testing::Ge(5), testing::Le(10)));
}

TEST_F(Subscription, aRefusedReceiptLeavesNoMembership) {
    start();
    answer(RequestNet_IapVerification, "errorcode 13005");
    vip().restoreTransactionId("sorbel_vip_month", "order.1");
    iap().restoreSuccess_android("sorbel_vip_month", "order.1", "receipt.1");
    settle();
    vip().setStateWithId(SubscribeId_2, SubscribeState_Checking); // as its screen does
    buy(SubscribeId_2);
    run(3);
    EXPECT_EQ(vip().getAddSteps(), 0);
    EXPECT_EQ(vip().getTransactionId(SubscribeId_1), "");
}

TEST_F(Subscription, itCountsAsHeldWhileTheServerDoesNotAnswerForIt) {
    start();
    vip().setToken("sorbel_vip_month_plus", "to\"ken");
    vip().restoreTransactionId("sorbel_vip_month_plus", "or\"der");
    answer(RequestNet_GetSubscribeState, R"({"status":0,"sub_info":[{"is_award_get":1},7]})");
    run(3);
    EXPECT_GT(sent(RequestNet_GetSubscribeState), 1);
    EXPECT_EQ(vip().getState(SubscribeId_1), SubscribeState_None);
    EXPECT_EQ(vip().getState(SubscribeId_2), SubscribeState_Checking);
    EXPECT_EQ(vip().getAddSteps(), 3);
    server().clearFaults();
    run(10); // the server names the transaction only if it could read the list
    EXPECT_EQ(vip().getAddSteps(), 0);
}

TEST_F(Subscription, eachChangeOfTheStoreAccountIsToldOnce) {
    earlierRun([this] {
        start();
        buy(SubscribeId_1);
        setAccountState(5);
        CSorbelSubscribeManager::tryCheckAllAccountState();
        settle();
        EXPECT_THAT(vip().checkAccountHoldon(), ElementsAre(SubscribeId_1));
        vip().recordShowAccountHoldon();
        EXPECT_THAT(vip().checkAccountHoldon(), IsEmpty());
    });
    start();
    EXPECT_EQ(sent(RequestNet_GetSubscribeState), 1);
    EXPECT_THAT(vip().checkAccountHoldon(), IsEmpty());
    setAccountState(1);
    JavaEntries::HoldonRecover();
    settle();
    EXPECT_THAT(vip().checkAccountHoldonRecover(), ElementsAre(SubscribeId_1));
}

} // namespace
