/*
 * Drives purchases from the call that starts them to the goods in the save, against a simulated
 * store and server. A test starts the game on a store, sets how the Java side or the server will
 * answer, starts a purchase or hands in a result, and lets time run. It then compares the
 * overlay's state, the gold, the receipts still on record and the difference that the goods check
 * reports. The faults have to be set before the purchase they are meant for. What one earlierRun
 * leaves behind is what the next start finds, and the tests of kills and restarts rest on that.
 */
#include <filesystem>

#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/PlayedLevel.h"
#include "social/AntiAddictionManager.h"
#include "store/Discount.h"
#include "store/ReportedReceipts.h"
#include "tests/store/store_test.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace {

constexpr char kGold[] = "sorbel_gold_2";
// Gold that one purchase of kGold adds. Some tests divide the player's gold by it to count grants,
// which works as long as the gold before the purchase is less than this.
constexpr int kGoldInIt = 1100;

struct Channel {
    const char* store;
    // The overlay right after purchase() returns. The rows with WaitOrder are those whose
    // arguments begin with an order number, which has to be there before the store is called.
    IAPState waitsIn;
    // A regular expression for the whole argument string. As [^,]+ stops at a comma, one argument
    // too many or too few fails the match.
    const char* arguments; // that its Java side gets
    IAPState afterCancel;
    IAPState afterFailure;
};
// The literal values come from what the first test puts into the product: 1.99 is handed over as
// 199, the uuid as 102, and Bar and Of gold are its name and description.
const Channel kChannels[] = {
    {"GooglePlay", IAPState_WaitStore, "sorbel_gold_2, 1", IAPState_Cancelled, IAPState_AccountProblem},
    {"Amazon", IAPState_WaitStore, "sorbel_gold_2", IAPState_AccountProblem, IAPState_AccountProblem},
    {"ShareIt", IAPState_WaitOrder,
     "order-[^,]+, Test_Subject, sorbel_gold_2, [0-9]+, token-[^,]+, http[^,]+, 199",
     IAPState_StoreUnavailable, IAPState_StoreUnavailable},
    {"AriesPs", IAPState_WaitOrder, "order-[^,]+, sorbel_gold_2, 199", IAPState_StoreUnavailable,
     IAPState_StoreUnavailable},
    {"TaVik", IAPState_WaitOrder, "order-[^,]+, sorbel_gold_2, 102, Bar, Of gold, 1, [0-9]+",
     IAPState_StoreUnavailable, IAPState_StoreUnavailable},
};

class EachStore : public StoreTest, public testing::WithParamInterface<Channel> {
protected:
    // Called by the scenarios themselves, because some of them open the same store several times,
    // once for each run of the game.
    void open() { startOn(GetParam().store); }
};
// The store's name becomes part of the test's name, so it has to be unique and may hold letters,
// digits and underscores only.
INSTANTIATE_TEST_SUITE_P(Store, EachStore, testing::ValuesIn(kChannels),
                         [](const auto& info) { return info.param.store; });

// One product is bought in a row with four outcomes: reported once, reported twice, cancelled and
// failed. The gold goes from before to before + 1100, then to before + 2200, and stays there.
TEST_P(EachStore, aPurchaseEndsAsGoodsOnce) {
    open();
    IapConfigData& product = *CDataGame::getInstance()->getFixedIdentifierIapData(kGold);
    product.price = 1.99f;
    product.uuid = 102;
    DataMultiLanguage["sorbel_gold_2.name"].text = "Bar";
    DataMultiLanguage["sorbel_gold_2.desc"].text = "Of gold";
    const int before = save().getPlayerGold();

    iap().purchase(kGold);
    EXPECT_EQ(overlay(), GetParam().waitsIn);
    // Stops at the verification instead of settling, so that the call to the store is already
    // recorded while the goods are still outstanding.
    ASSERT_TRUE(runUntil([] { return overlay() == IAPState_Verifying; }));
    EXPECT_THAT(callsOf("Purchase"), ElementsAre(MatchesRegex(GetParam().arguments)));
    // One of the stores gets the token as an argument, but it must not show up in the log.
    EXPECT_FALSE(engine::logHas("token-"));
    settle();
    EXPECT_EQ(save().getPlayerGold(), before + kGoldInIt);
    EXPECT_EQ(overlay(), IAPState_Idle);
    EXPECT_EQ(screens().take().back(), "setWaiting(0)");

    // The same purchase arrives two times and must count once: the messages of success add up to 2
    // with the purchase before, not to 3.
    DesktopJava::setPurchases(Purchases::ReportedTwice);
    iap().purchase(kGold);
    settle();
    EXPECT_EQ(save().getPlayerGold(), before + 2 * kGoldInIt);
    EXPECT_EQ(posted(Msg_PurchaseSuccess), 2);

    for (const auto& [answer, notice] : {std::pair{Purchases::Cancelled, GetParam().afterCancel},
                                         std::pair{Purchases::Failed, GetParam().afterFailure}}) {
        DesktopJava::setPurchases(answer);
        iap().purchase(kGold);
        settle();
        EXPECT_EQ(overlay(), notice);
    }
    // Neither a cancelled nor a failed purchase may leave a receipt behind, or a later start would
    // try to verify it.
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(save().getPlayerGold(), before + 2 * kGoldInIt);
    EXPECT_EQ(goodsDifference(), "");
}

// The store has taken the money before the first commit that counts here.
TEST_P(EachStore, aPaidPurchaseOutlivesAKillAtEveryCommit) {
    // Brings the game to the point where the store has been called and paid, while the game has
    // not been told yet.
    const auto paidFor = [this] {
        open();
        DesktopJava::setPurchases(Purchases::PaidUnreported);
        iap().purchase(kGold);
        ASSERT_TRUE(runUntil([] { return !callsOf("Purchase").empty(); }));
        // Needed for the count of grants below: with 1100 gold or more to begin with, a lost
        // purchase would look like a granted one.
        ASSERT_LT(save().getPlayerGold(), kGoldInIt);
    };
    const auto report = [this] {
        DesktopJava::deliverPurchases();
        ASSERT_TRUE(runUntil([this] { return posted(Msg_PurchaseSuccess) > 0; }));
    };
    killAtEachCommit(paidFor, report, [this] {
        open();
        // Whole division counts the grants. With 300 gold at first, 300 / 1100 is 0 for a lost
        // purchase, 1400 / 1100 is 1, and 2500 / 1100 is 2 for goods that came twice.
        EXPECT_EQ(save().getPlayerGold() / kGoldInIt, 1);
        EXPECT_EQ(save().getIapRecordSize(), 0);
        EXPECT_EQ(goodsDifference(), "");
    });
}

TEST_P(EachStore, whatTheGameNeverHeardOfComesAtTheNextStart) {
    earlierRun([this] {
        open();
        DesktopJava::setPurchases(Purchases::PaidUnreported);
        iap().purchase(kGold);
        settle();
        EXPECT_LT(save().getPlayerGold(), kGoldInIt);
    });
    const auto check = [this] {
        open();
        EXPECT_EQ(save().getPlayerGold() / kGoldInIt, 1);
        EXPECT_EQ(overlay(), IAPState_Idle);
    };
    // The same check in two successive starts: the first has to bring the goods, the second must
    // find nothing left to grant.
    earlierRun(check);
    check();
}

class Purchase : public StoreTest {};

TEST_F(Purchase, partnerStoresSellByNameInTheirOwnCurrency) {
    // The price text depends on the store the game was started on, hence a run for each.
    for (const auto& [store, price] : {std::pair{"TaVik", "￥14"}, {"ShareIt", "₹159.00"}})
        earlierRun([&, store = store, price = price] {
            startOn(store);
            settle();
            EXPECT_EQ(CDataGame::getInstance()->getFixedIdentifierIapData(kGold)->priceText, price);
        });
    startOn("TaVik");
    CDataGame::loadMultiLanguageConfig();
    // This store is handed the name and description along with a purchase, so a product without
    // one of these texts would be offered with a blank.
    for (const IapConfigData& product : CDataGame::getInstance()->getTotalIapData(false))
        for (const char* part : {".name", ".desc"})
            EXPECT_NE(DataMultiLanguage[product.identifier + part].text, "") << product.identifier << part;
}

TEST_F(Purchase, aPriceOfGooglePlayHoldsUntilTheStoreNamesAnother) {
    // Looks the product up on each call, so no pointer is held across a new catalogue or a new
    // start.
    const auto shown = [] { return CDataGame::getInstance()->getFixedIdentifierIapData(kGold)->priceText; };
    earlierRun([&] {
        start();
        EXPECT_EQ(shown(), "US$1.99");
        storeNames("0,89 €");
        EXPECT_EQ(shown(), "0,89 €");
        skip(standin::kDay); // brings the catalogue again
        // Proves that a second catalogue did arrive. Without it the next line would hold even if a
        // catalogue overwrote the store's price.
        EXPECT_GE(server().heard(Kind::Catalogue).size(), 2u);
        EXPECT_EQ(shown(), "0,89 €");
    });
    start(); // and the store is silent
    EXPECT_EQ(shown(), "0,89 €");
    storeNames("0,99 €");
    EXPECT_EQ(shown(), "0,99 €");
}

TEST_F(Purchase, aSlowServerBringsTheNoticeOfDelayAndThenTheGoods) {
    start();
    const int before = save().getPlayerGold();
    // The reply takes 70 seconds, longer than the overlay waits. The checks at 59 and 61 seconds
    // enclose the moment when it gives up.
    server().setFault(Kind::VerifyReceipt, Fault::slow(70));
    iap().purchase(kGold);
    run(59);
    EXPECT_EQ(overlay(), IAPState_Verifying);
    DataMultiLanguage["shop_delay"].text = "Later";
    // Empties the record of screen calls, so that the next take() returns just what the two
    // seconds in between have brought.
    screens().take();
    run(2);
    EXPECT_THAT(screens().take(), ElementsAre("showFaildLayer(Later)", "setWaiting(0)"));

    // The first purchase is still unanswered, so a second of the same product is turned away. That
    // is why the gold below rises by 1100 and not by 2200.
    iap().purchase(kGold);
    EXPECT_EQ(overlay(), IAPState_SamePending);
    settle();
    EXPECT_EQ(save().getPlayerGold(), before + kGoldInIt);
    EXPECT_EQ(overlay(), IAPState_SamePending); // until the player has read it
}

// The server takes it for one whose reply was lost, and answers as before.
TEST_F(Purchase, aResultThatComesAgainAfterItsVerificationGrantsNothing) {
    start();
    const int before = save().getPlayerGold();
    // Both rounds hand in the same order and receipt and expect the same total, so the second must
    // add nothing.
    for (int delivery = 0; delivery < 2; ++delivery) {
        iap().purchaseSuccess_android(kGold, "order.1", "receipt.1");
        run(1);
        settle();
        EXPECT_EQ(save().getPlayerGold(), before + kGoldInIt);
        EXPECT_EQ(overlay(), IAPState_Idle);
    }
    // Counted over both rounds: one message and 1.99, where a second grant would make it two and
    // 3.98.
    EXPECT_EQ(posted(Msg_PurchaseSuccess), 1);
    EXPECT_FLOAT_EQ(save().getPurchaseSum(), 1.99f);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

// What the store has handed over it won't bring again.
TEST_F(Purchase, aReceiptThatTheSaveRefusesIsNotForgotten) {
    start();
    // Counts the rows of the table itself, since the question is whether the write went through
    // and not what is held in memory.
    const auto stored = [] { return save().getSqliteDataSave()->query("SELECT * FROM iaprecord").size(); };
    ReportedReceipts::add({"order.1", kGold, "receipt.1", ""});
    // Makes SQLite refuse writes on this connection while reads go on working, as a full disk
    // would.
    save().execSQL("PRAGMA query_only = 1");
    ReportedReceipts::moveIntoSave();
    EXPECT_EQ(stored(), 0);
    save().execSQL("PRAGMA query_only = 0");
    // The second call can store the receipt only if the first, whose write failed, has kept it.
    ReportedReceipts::moveIntoSave();
    EXPECT_EQ(stored(), 1);
}

TEST_F(Purchase, oneOnAFullDiskComesWhenThereIsRoomOrAtTheNextStart) {
    // Blocks both places where a purchase could be written down, the settings and the save, then
    // hands in a result. Returns the gold from before it.
    const auto payOnAFullDisk = [this] {
        start();
        const int before = save().getPlayerGold();
        // Writes what is pending before the files are replaced, so that just the purchase meets
        // the blocked disk.
        engine::Settings::flush();
        for (const char* file : {"settings.txt", "settings.journal"}) {
            engine::Files::remove(home() + file);
            // A folder with something in it can be neither opened as a file nor replaced by
            // renaming one onto it, so the settings can't be written either way.
            engine::Files::makeFolders(home() + file + "/full");
        }
        save().execSQL("PRAGMA query_only = 1");
        iap().purchaseSuccess_android(kGold, "order.1", "receipt.1");
        run(5);
        EXPECT_EQ(save().getPlayerGold(), before);
        EXPECT_EQ(account().count("Gold"), before + kGoldInIt); // so a kill costs nothing
        EXPECT_TRUE(save().checkIapRecordData(kGold));          // nor is it sold twice
        return before;
    };
    const int before = payOnAFullDisk();
    // Only the save becomes writable again. The settings files are still folders, so the goods
    // have to get into the save without them.
    save().execSQL("PRAGMA query_only = 0");
    run(5);
    EXPECT_EQ(save().getPlayerGold(), before + kGoldInIt);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Purchase, aPassPaidOnAFullDiskIsThereAfterAKill) {
    const std::string files[] = {home() + "settings.txt", home() + "settings.journal"};
    const auto open = [this] { start({.level = 30, .events = {"pass"}}); };
    earlierRun([&] {
        restless = false; // a list would tell of the purchase
        open();
        UserDataActivitySorbelPass::getInstance()->refresuOldDataStep();
        settle();
        engine::Settings::flush();
        for (const std::string& file : files) {
            // The settings are put aside, not deleted, because the next run is to find them as
            // they were before the purchase.
            if (fs::exists(file)) fs::rename(file, file + ".kept");
            fs::create_directories(file + "/full");
        }
        save().execSQL("PRAGMA query_only = 1");
        iap().purchaseSuccess_android("sorbel_pass", "order.1", "receipt.1");
        run(5);
        EXPECT_FALSE(DataSorbelPass.purchased);
    });
    // The folder has to go first, since a file can't be renamed onto it. After this the settings
    // know nothing of the purchase, and the start below has to learn of it elsewhere.
    for (const std::string& file : files) {
        fs::remove_all(file);
        if (fs::exists(file + ".kept")) fs::rename(file + ".kept", file);
    }
    open();
    EXPECT_TRUE(DataSorbelPass.purchased);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Purchase, oneReportedLateNamesTheLevelInWhichItBegan) {
    start();
    // The level when the purchase begins. It is 9 by the time the store reports, yet the first
    // receipt has to name 7, while the result without a known beginning gets the current 9.
    playedLevel = {.levelID = 7};
    DesktopJava::setPurchases(Purchases::PaidUnreported);
    iap().purchase(kGold);
    run(5);
    playedLevel = {.levelID = 9};
    DesktopJava::deliverPurchases();
    settle();
    iap().purchaseSuccess_android(kGold, "order.later", "receipt.later"); // nobody knows where this one began
    settle();
    EXPECT_EQ(server().heard(Kind::VerifyReceipt).at(0).number("play_level"), 7);
    EXPECT_EQ(server().heard(Kind::VerifyReceipt).back().number("play_level"), 9);
}

TEST_F(Purchase, oneThatIsRefusedForGoodEndsTheWait) {
    start();
    for (const char* refusal : {"errorcode 13005", "errorcode 13006", "errorcode 13009"}) {
        answer(RequestNet_IapVerification, refusal);
        iap().purchase(kGold);
        settle();
        EXPECT_EQ(overlay(), IAPState_AccountProblem) << refusal;
        EXPECT_EQ(save().getIapRecordSize(), 0);
        // A notice stands until it is closed. Left alone, it would already be the state that the
        // next round expects.
        IapLayer::getInstance()->updateState(IAPState_Idle);
    }
}

// What the store reports by itself is verified after the login, for which the player has to tap "Play".
TEST_F(Purchase, onlyWhatThePlayerBeganInThisRunCoversTheScreen) {
    start({.loggedIn = false});
    iap().purchaseSuccess_android(kGold, "order.1", "receipt.1");
    iap().restoreSuccess_android("sorbel_vip_month", "order.2", "receipt.2");
    run(1);
    EXPECT_THAT(screens().take(), IsEmpty());
    const int before = save().getPlayerGold();
    logIn();
    // The login lets both orders through. The sum leaves no room for gold from the subscription or
    // for a second grant.
    EXPECT_EQ(save().getPlayerGold(), before + kGoldInIt);
}

TEST_F(Purchase, aPartnerStoreIsAskedOnceUntilItsScreenIsUp) {
    startOn("ShareIt");
    DesktopJava::setPurchases(Purchases::Unanswered);
    // Buys and waits until the store has been given the order, with the waiting layer still up.
    const auto handOver = [this] {
        iap().purchase(kGold);
        ASSERT_TRUE(runUntil([] { return overlay() == IAPState_HandedOver; }));
        EXPECT_EQ(screens().take().back(), "setWaiting(1)");
    };
    handOver();
    run(2);
    iap().breakPlaying(); // the player comes back
    EXPECT_EQ(screens().take().back(), "setWaiting(0)");
    handOver();
    // Without an answer the overlay gives up by itself between 4 and 6 seconds after the
    // hand-over.
    run(4);
    EXPECT_EQ(overlay(), IAPState_HandedOver);
    run(2);
    EXPECT_EQ(overlay(), IAPState_Idle);
}

TEST_F(Purchase, theTimerOfAnEarlierOneOfTheSameProductDoesNotCount) {
    start();
    iap().purchase(kGold);
    run(50);
    // The second purchase starts at 50 seconds and is answered after 20. At 65 seconds the limit
    // of the first has passed, but the second has waited for 15 and must still be verifying.
    server().setFault(Kind::VerifyReceipt, Fault::slow(20));
    iap().purchase(kGold);
    run(15);
    EXPECT_EQ(overlay(), IAPState_Verifying);
    settle();
    EXPECT_EQ(overlay(), IAPState_Idle);
}

TEST_F(Purchase, oneThatCannotStartEndsInANotice) {
    start();
    // Sets the overlay to Idle first, so that the state it returns comes from this attempt and not
    // from the one before.
    const auto noticeOf = [](const std::function<void()>& attempt) {
        IapLayer::getInstance()->updateState(IAPState_Idle);
        attempt();
        return overlay();
    };
    const auto buy = [] { iap().purchase(kGold); };
    const auto restore = [] { iap().restorePurchase(); };

    EXPECT_EQ(noticeOf([] { iap().purchase("unknown"); }), IAPState_StoreUnavailable);
    DesktopJava::setNetwork(false);
    EXPECT_EQ(noticeOf(buy), IAPState_StoreUnavailable);
    EXPECT_EQ(noticeOf(restore), IAPState_StoreUnavailable);
    DesktopJava::setNetwork(true);

    // The spending limit has its own popup, so the overlay stays Idle here instead of showing a
    // notice.
    AntiAddictionManager::getInstance()->setAnswers({.canPay = false});
    EXPECT_EQ(noticeOf(buy), IAPState_Idle);
    EXPECT_EQ(screens().take().back(), "showSpendingLimit()");
    AntiAddictionManager::getInstance()->setAnswers({});
    // Asked before the Java methods are taken away: none of the attempts so far may have reached
    // the store.
    EXPECT_THAT(callsOf("Purchase"), IsEmpty());

    loseJavaMethods();
    EXPECT_EQ(noticeOf(buy), IAPState_StoreUnavailable);
    EXPECT_EQ(noticeOf(restore), IAPState_StoreUnavailable);
}

TEST_F(Purchase, aPartnerStoreNeedsALoginAndRestoresNothing) {
    start({.loggedIn = false, .device = {.store = "ShareIt"}});
    iap().purchase(kGold);
    EXPECT_EQ(overlay(), IAPState_AccountProblem);
    iap().restorePurchase();
    EXPECT_EQ(overlay(), IAPState_StoreUnavailable);
}

TEST_F(Purchase, aRestoreThatFindsNothingEndsItsWait) {
    start();
    iap().restorePurchase();
    EXPECT_EQ(overlay(), IAPState_WaitStore);
    run(0.2);
    EXPECT_EQ(posted(Msg_RestoreFaild), 1);
    EXPECT_EQ(overlay(), IAPState_Idle);
}

TEST_F(Purchase, theOverlayTakesNoStateTwiceAndNoneOfAVerification) {
    start({.loggedIn = false});
    IapLayer& layer = *IapLayer::getInstance();
    layer.showIapLayer(IAPState_Cancelled);
    screens().take();
    // A repeated state is ignored, and so are the states of a verification, which come through the
    // identifier calls below.
    for (const IAPState state : {IAPState_Cancelled, IAPState_Verifying, IAPState_Verified, IAPState_Delayed})
        layer.showIapLayer(state);
    EXPECT_THAT(screens().take(), IsEmpty());

    // Verifications are tracked by identifier: the overlay stays until the last one running has
    // ended.
    layer.identifierVerifying("first");
    layer.identifierVerifying("second");
    layer.identifierVerifySuccess("first");
    EXPECT_EQ(overlay(), IAPState_Verifying);
    layer.identifierVerifySuccess("second");
    EXPECT_EQ(overlay(), IAPState_Idle);
}

TEST(Discount, everyTwoDigitFactorReadsAsItIsMeant) {
    for (int paid = 0; paid <= 120; ++paid) {
        // Most two-digit factors have no exact float, so a result that is cut off instead of
        // rounded could be one off. A factor of 0.75 gives 25 percent and 7.5 tenths; below 0.10
        // the tenths stay at 1.
        const auto factor = static_cast<float>(paid / 100.0);
        EXPECT_EQ(discountPercent(factor), 100 - paid);
        EXPECT_FLOAT_EQ(std::stof(discountTenths(factor)), std::max(10, paid) / 10.0f) << "promises no more";
    }
    EXPECT_EQ(discountTenths(0.8f), "8");
    EXPECT_EQ(discountTenths(0.75f), "7.5");
    // Half a percent is rounded in the shop's favour: 32.5 off is announced as 32.
    EXPECT_EQ(discountPercent(0.675f), 32);
}

} // namespace
