#include "events/Announcements.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/DataGame.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataInAppPurchase.h"
#include "standin/Wire.h"
#include "storage/PlayerInfo.h"
#include "store/IapLayer.h"
#include "store/IapManager.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/net/net_test.h"

namespace {

constexpr char kGold500[] = "sorbel_gold_1";
constexpr char kSubscription[] = "sorbel_vip_month";

class ServerStore : public NetTest {
protected:
    ServerStore() { keepDataOf(Msg_PurchaseSuccess, result); }

    static void paid(const std::string& order, const char* product = kGold500, const char* extras = "") {
        save().addOneIapRecord(order, product, "receipt", extras);
    }
    int timesSent(const std::string& order) {
        return static_cast<int>(
            std::ranges::count(server().heard(Kind::VerifyReceipt), order,
                               [](const auto& query) { return query.text("transaction_id"); }));
    }

    IapVerifyResult result;
};

TEST_F(ServerStore, aVerifiedOneGrantsCountsAndEndsTheOffers) {
    start();
    CDataGame::getInstance()->getFixedIdentifierIapData("sorbel_noobgift")->purchase_limit_cost = 1;
    ASSERT_EQ(DataNoobPurchaseGift.gift_enable, 1); // until 1.00 was spent
    save().getGameSwitchData().ads_interstitial = true;
    EXPECT_EQ(save().getPlayerInfo().hadrecharge, 0);
    paid("a", "sorbel_offer_energy", "&max_level=7&sandbox=1&broken");
    settle();
    EXPECT_EQ(save().getPlayerInfo().hadrecharge, 1);
    EXPECT_EQ(save().getPlayerGold(), 600);
    EXPECT_TRUE(save().checkEnergyUnLimit());
    EXPECT_EQ(result.identifier, "sorbel_offer_energy"); // though nobody waited
    EXPECT_EQ(result.awards, "EnergyTime=5+Gold=300");
    EXPECT_EQ(std::pair(result.iapType, result.iapId), std::pair(3, 2));
    EXPECT_FALSE(save().getGameSwitchData().ads_interstitial);
    EXPECT_EQ(DataNoobPurchaseGift.gift_enable, 1);
    const standin::Query query = server().heard(Kind::VerifyReceipt).at(0);
    EXPECT_EQ(query.text("sandbox") + query.text("max_level") + query.text("shop_version"), "172");
    EXPECT_FALSE(query.has("broken"));

    paid("b");
    settle();
    EXPECT_EQ(DataNoobPurchaseGift.gift_enable, 0);
    EXPECT_EQ(save().getPurchaseCount(), 2);
    EXPECT_EQ(save().getIapTimes(kGold500), 1);
    EXPECT_FLOAT_EQ(save().getPurchaseSum(), 1.98f);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(ServerStore, aPackThatIsSoldOnceIsNotOfferedAgain) {
    start({.level = 30, .events = {"flipped_gifts"}});
    ASSERT_TRUE(FlippedGifts::checkShowIcon());
    paid("a");
    settle();
    EXPECT_TRUE(FlippedGifts::checkShowIcon());
    paid("b", "sorbel_sale_2");
    settle();
    EXPECT_FALSE(FlippedGifts::checkShowIcon());
    EXPECT_EQ(eventsDifference(), "");

    // A sale that is confirmed late doesn't end the next one.
    const auto sellAnew = [this] {
        server().switchOff("flipped_gifts");
        run(1);
        server().switchOn("flipped_gifts");
        GoodsDoubt::getInstance()->readAnew(DataActivityFlippedGifts);
    };
    sellAnew();
    server().setFault(Kind::VerifyReceipt, Fault::replyLost());
    paid("c", "sorbel_sale_2");
    ASSERT_TRUE(runUntil([this] { return server().heard(Kind::VerifyReceipt).size() == 3; }));
    sellAnew();
    run(15);
    ASSERT_TRUE(FlippedGifts::checkShowIcon());
    server().clearFaults();
    run(20);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_TRUE(FlippedGifts::checkShowIcon());
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(ServerStore, aListThatIsOlderThanTheSaleDoesNotOfferASoldPackAgain) {
    start({.level = 30, .events = {"flipped_gifts"}});
    const auto tried = [this] { return !server().heard(Kind::VerifyReceipt).empty(); };
    carrier = [&](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        if (server().heard().back().kind == Kind::FirstList && !tried()) reply.delay = 30;
        return reply;
    };
    GoodsDoubt::getInstance()->readAnew(DataActivityFlippedGifts);
    run(2);
    server().setFault(Kind::VerifyReceipt, Fault::replyLost().once());
    paid("a", "sorbel_sale_2");
    ASSERT_TRUE(runUntil(tried));
    server().setFault(Kind::VerifyReceipt, Fault::answers("errorcode 13005").once());
    run(50);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_FALSE(FlippedGifts::checkShowIcon());
}

TEST_F(ServerStore, whatOneChangesInEventsIsKnownAlsoWhenItsAnswerGarblesIt) {
    start({.level = 30, .events = {"pass", "piggybank", "festival_discount"}});
    carrier = [this](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        if (server().heard().back().kind != Kind::VerifyReceipt) return reply;
        standin::Json sale = standin::Json::parse(standin::unpackReply(reply.body));
        for (const char* event : {"sorbelpass_cycling", "piggybank", "activity_three"})
            if (sale.has(event)) sale[event] = "seven";
        reply.body = sale.write();
        return reply;
    };
    const StrDataFestivalDiscount& festival = DataFestivalDiscount;
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep();
    IapManager::getInstance()->purchase("sorbel_pass");
    paid("b", DataActivityPiggyBank.identifier.c_str());
    paid("c", CDataGame::getInstance()
                  ->getFixedTypeIDIapData(festival.iap_type, festival.iap_id)
                  ->identifier.c_str());
    run(10);
    EXPECT_TRUE(DataSorbelPass.purchased);
    EXPECT_EQ(DataActivityPiggyBank.pig_level, 2);
    EXPECT_EQ(festival.packageLevel, 2);
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(ServerStore, aBoxThatIsConfirmedLateMovesNoLaterChainOn) {
    start({.level = 30, .events = {"treasure"}});
    UserDataActivityEndlessTreasure& treasure = *UserDataActivityEndlessTreasure::getInstance();
    const int& next = DataEndlessTreasure.cur_index;
    while (treasure.getTreasure(next)->iap_type == 0) {
        treasure.tryClaim(next);
        settle();
    }
    server().setFault(Kind::VerifyReceipt, Fault::slow(10).once());
    treasure.tryClaim(next);
    ASSERT_TRUE(runUntil([this] { return sent(RequestNet_IapVerification) == 1; }));
    server().switchOff("treasure");
    run(1);
    server().switchOn("treasure");
    DataActivity.received = false;
    run(15);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(next, 0);
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(ServerStore, eachReplyDecidesWhetherOneStays) {
    const struct {
        const char* body;
        bool stays;
        int gold;
    } cases[] = {
        {"errorcode 13005", false, 0},
        {"errorcode 13006", false, 0},
        {"errorcode 13009", false, 0},
        {"errorcode 13005 ", true, 0},
        {R"({"identifier":"another","goods":"Gold=5"})", true, 0},
        {R"({"goods":"Gold=5","extra":7})", true, 0},
        {R"({"message":"Try again later"})", true, 0},
        {R"({"status":503,"message":"Try again later"})", true, 0},
        {R"({"identifier":null,"goods":"Gold=5","activity_get":"Gold=1","extra":""})", false, 6},
        {R"({"identifier":null,"goods":null,"activity_get":null,"extra":null})", false, 0},
    };
    start();
    for (const auto& [body, stays, gold] : cases) {
        const int before = save().getPlayerGold();
        answer(RequestNet_IapVerification, body);
        paid(body);
        settle();
        EXPECT_EQ(save().getIapRecordSize(), stays ? 1 : 0) << body;
        EXPECT_EQ(save().getPlayerGold() - before, gold) << body;
        save().deleteFixedIapRecord(body);
        finish(RequestNet_IapVerification);
    }
    EXPECT_EQ(posted(Msg_PurchaseSuccess), 2);

    answer(RequestNet_IapVerification, "errorcode 13005", 500);
    paid("a");
    settle();
    EXPECT_EQ(save().getIapRecordSize(), 1);
}

TEST_F(ServerStore, oneThatIsPutOffWaits62RoundsAndHoldsNoOtherBack) {
    restless = false; // counts seconds
    start();
    server().setFault(Kind::VerifyReceipt, Fault::answers("errorcode 13010").once());
    paid("late");
    ASSERT_TRUE(runUntil([this] { return timesSent("late") == 1; }));
    run(1.5);
    paid("next");
    run(60);
    EXPECT_EQ(timesSent("next"), 1);
    EXPECT_EQ(timesSent("late"), 1);
    run(1);
    EXPECT_EQ(timesSent("late"), 2);
    EXPECT_EQ(save().getPlayerGold(), 1300);
}

TEST_F(ServerStore, oneIsGrantedOnceWhereverTheProcessIsKilled) {
    killAtEachCommit(
        [this] {
            start();
            paid("a");
        },
        [this] { settle(); },
        [this] {
            start();
            EXPECT_EQ(save().getPlayerGold(), 800);
            EXPECT_EQ(save().getIapRecordSize(), 0);
            EXPECT_FLOAT_EQ(save().getPurchaseSum(), 0.99f);
            EXPECT_EQ(goodsDifference(), "");
        });
}

TEST_F(ServerStore, oneOutlivesALostReplyAndASaveThatRefuses) {
    restless = false; // a count would bring the gold first
    start();
    server().setFault(Kind::VerifyReceipt, Fault::replyLost().once());
    save().execSQL("CREATE TRIGGER refuse BEFORE DELETE ON iaprecord BEGIN SELECT RAISE(ABORT, 'full'); END");
    paid("a");
    run(5);
    EXPECT_EQ(save().getPlayerGold(), 300);
    EXPECT_EQ(posted(Msg_PurchaseSuccess), 0);

    save().execSQL("DROP TRIGGER refuse");
    settle();
    EXPECT_EQ(save().getPlayerGold(), 800);
    EXPECT_EQ(save().getPurchaseCount(), 1);
    EXPECT_EQ(posted(Msg_PurchaseSuccess), 1);
}

// Its answer was lost, and a count has brought the goods before the next try, which the server refuses.
TEST_F(ServerStore, oneThatACountHasBroughtIsNotCalledRefused) {
    start({.level = 30, .events = {"pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep();
    settle();
    server().setFault(Kind::VerifyReceipt, Fault::replyLost().once());
    IapManager::getInstance()->purchase("sorbel_pass");
    ASSERT_TRUE(runUntil([this] { return sent(RequestNet_IapVerification) == 1; }));
    GoodsDoubt::getInstance()->raise();
    run(15);
    EXPECT_EQ(sent(RequestNet_IapVerification), 2);
    EXPECT_EQ(IapLayer::getInstance()->getState(), IAPState_Idle);
    EXPECT_TRUE(DataSorbelPass.purchased);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(ServerStore, oddOnes) {
    restless = false; // the server hasn't booked what it answers here
    start();
    answer(RequestNet_IapVerification,
           R"({"goods":"Gold=5","activity_three":{"packageLevel":2,"iap_id":"x","discount":"0.5"}})");
    DataFestivalDiscount.iap_id = 4;
    paid("a", "not in the catalogue");
    settle();
    EXPECT_EQ(save().getPlayerGold(), 305);
    EXPECT_EQ(save().getPurchaseSum(), 0);
    EXPECT_EQ(DataFestivalDiscount.packageLevel, 2);
    EXPECT_EQ(DataFestivalDiscount.iap_id, 4);
    EXPECT_EQ(DataFestivalDiscount.discount, "0.5");

    paid("b"); // answered when another player is logged in
    ASSERT_TRUE(runUntil([] { return net().existFixedTypeRequest(RequestNet_IapVerification); }));
    save().changeLocalPlayerID("another", "", "", false);
    finish(RequestNet_IapVerification);
    EXPECT_EQ(save().getPlayerGold(), 305);
    EXPECT_EQ(save().getIapRecordSize(), 0);
}

TEST_F(ServerStore, aSubscriptionCountsOnceAndGivesItsRewardOnceADay) {
    start();
    CSorbelSubscribeManager& subscriptions = *CSorbelSubscribeManager::getInstance();
    for (int shown = 0; shown < 2; ++shown) { // bought, then restored
        save().getGameSwitchData().ads_banner = true;
        paid("a", kSubscription);
        settle();
        EXPECT_FALSE(save().getGameSwitchData().ads_banner);
        EXPECT_FLOAT_EQ(save().getPurchaseSum(), 9.99f);
    }
    EXPECT_EQ(save().getPurchaseCount(), 0);
    EXPECT_EQ(subscriptions.getTransactionId(SubscribeId_1), "a");
    EXPECT_EQ(subscriptions.getState(SubscribeId_1), SubscribeState_Claimable);

    for (int claim = 1; claim <= 2; ++claim) {
        screens().take();
        net().requestGetFreeIap(kSubscription, "a");
        settle();
        EXPECT_THAT(screens().take(), testing::ElementsAre("showConsumeLayer(1)", "showConsumeLayer(2)"));
        EXPECT_EQ(posted(Msg_GetFreeIapSuccess), claim);
        EXPECT_EQ(save().getPlayerGold(), 330);
    }
    EXPECT_EQ(subscriptions.getState(SubscribeId_1), SubscribeState_Claimed);

    DesktopJava::setNetwork(false);
    net().requestGetFreeIap(kSubscription, "a");
    EXPECT_THAT(screens().take(), testing::ElementsAre("showConsumeLayer(3)"));
}

TEST_F(ServerStore, threeStoresSellWhatTheServerHasOrdered) {
    const struct {
        const char* store;
        RequestNetEnum kind;
        const char* withoutNumber;
    } cases[] = {
        {"TaVik", RequestNet_GetCustomOrderId, R"({"status":1,"identifier":"sorbel_gold_1"})"},
        {"ShareIt", RequestNet_ShareItToken, R"({"identifier":"sorbel_gold_1","order_id":""})"},
        {"AriesPs", RequestNet_GetAriesIapOrder, R"({"status":0,"identifier":"sorbel_gold_1","order_id":5})"},
    };
    for (const auto& order : cases) {
        useDevice(order.store);
        earlierRun([&] {
            rig::Setup setup;
            setup.device.store = order.store;
            start(setup);
            server().setFault(order.kind, Fault::answers(order.withoutNumber).once());
            IapManager::getInstance()->purchase(kGold500);
            settle();
            EXPECT_EQ(IapLayer::getInstance()->getState(), IAPState_AccountProblem) << order.store;
            EXPECT_EQ(sent(order.kind), 1);

            IapLayer::getInstance()->updateState(IAPState_Idle);
            IapManager::getInstance()->purchase(kGold500);
            run(10);
            EXPECT_EQ(save().getPlayerGold(), 800) << order.store;
            EXPECT_EQ(IapLayer::getInstance()->getCurIdentifier(), ""); // the wait is over
        });
    }
}

TEST_F(ServerStore, ordersThatAreStillOpenBecomeReceipts) {
    start();
    exchange(RequestNet_GetNoPamentIapOrder, R"({"order_id":[["a","sorbel_gold_1"],["b"],[1,2],"c"]})");
    EXPECT_EQ(save().getIapRecordSize(), 1);
    settle();
    EXPECT_EQ(save().getPlayerGold(), 800);
    EXPECT_EQ(server().heard(Kind::VerifyReceipt).at(0).text("max_level"), "1");
}

TEST_F(ServerStore, aFloodOfOpenOrdersDoesNotStopTheGame) {
    start();
    std::string orders;
    for (int i = 0; i < 2000; ++i)
        orders += (i ? ",[\"" : "[\"") + std::to_string(i) + R"(","sorbel_gold_1"])";
    server().setFault(Kind::VerifyReceipt, Fault::down());
    exchange(RequestNet_GetNoPamentIapOrder, R"({"order_id":[)" + orders + "]}");
    EXPECT_GT(save().getIapRecordSize(), 0);
    EXPECT_LE(save().getIapRecordSize(), 100);
}

TEST_F(ServerStore, theCatalogueIsReadByType) {
    start();
    CDataGame& game = *CDataGame::getInstance();
    const auto receive = [this](const char* body) {
        exchange(RequestNet_GetIAPItemData, body, {{"request_type", "getIAPItemData"}});
    };
    receive(R"({"status":0})");
    EXPECT_TRUE(game.getFixedIdentifierIapData(kGold500));

    receive(R"({"iapdata":[
        {"type":1,"id":2,"identifier":"a","goods":"Gold=1","price":"4.99 $","consumable":1,"discount":"0.5"},
        {"type":1,"id":3,"identifier":7,"goods":"Gold=1"},
        {"type":"1","identifier":"b","price":4.99,"purchase_limit_cost":"1e999"}]})");
    EXPECT_FALSE(game.getFixedIdentifierIapData(kGold500));
    EXPECT_FALSE(game.getFixedTypeIDIapData(1, 3));
    EXPECT_EQ(DataNoobPurchaseGift.gift_enable, 0); // its product is gone
    const IapConfigData *a = game.getFixedTypeIDIapData(1, 2), *b = game.getFixedIdentifierIapData("b");
    ASSERT_TRUE(a && b);
    EXPECT_FLOAT_EQ(a->price, 4.99f);
    EXPECT_EQ(a->discount, 0.5f);
    EXPECT_EQ(b->type + b->consumable, 0);
    EXPECT_EQ(b->price + b->discount + b->purchase_limit_cost, 0);
}

} // namespace
