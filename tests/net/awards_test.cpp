/*
 * Checks that gold spent and awards received are booked once on both the phone and the simulated
 * server, even when answers are refused, unreadable, late or cut off by a kill. Most tests set an
 * answer or fault, make the request, let it settle, and then compare the balance, the posted
 * messages and the global data the screens read. A new player starts with 300 gold, and the
 * expected sums build on that. Where such global data is reused within a test, it is reset first,
 * as old values would look like a result.
 */
#include "core/time/TimeRecover.h"
#include "gamedata/ThisDay.h"
#include "net/NetDataAdsControl.h"
#include "platform/JavaEntries.h"
#include "standin/Wire.h"
#include "storage/PlayerInfo.h"
#include "tests/net/net_test.h"

using testing::ElementsAre;
using testing::StartsWith;

// Gold that is spent, and what the wheel, videos, codes and links give.

namespace {

using ServerAwards = NetTest;

TEST_F(ServerAwards, goldBuysWhatItsTextNames) {
    std::string bought;
    keepDataOf(Msg_ConsumeGoldSuccess, bought);
    start({.level = 30});
    const auto spend = [this](int gold, const std::string& payfor) {
        net().requestConsumeGold(gold, payfor);
        settle();
        return screens().take();
    };
    const int boosters = save().getFixedTypePropCount(2);
    // Two requests before the first is answered. Both show layer 1, but there is one success, one
    // booster and one payment of 50.
    net().requestConsumeGold(50, "Goods_2=1"); // a double tap
    EXPECT_THAT(spend(50, "Goods_2=1"), ElementsAre("showConsumeLayer(1)", "showConsumeLayer(1)",
                                                    StartsWith("showTip"), "showConsumeLayer(2)"));
    EXPECT_EQ(save().getFixedTypePropCount(2), boosters + 1);
    EXPECT_EQ(save().getFixedTypeCountTimes(3), 1);

    EXPECT_THAT(spend(100, "GameReborn"), ElementsAre("showConsumeLayer(1)", "showConsumeLayer(2)"));
    EXPECT_EQ(bought, "GameReborn");

    const int mission = save().getMissionList().at(0).missionid;
    EXPECT_THAT(spend(20, "SkipMission_" + std::to_string(mission)),
                ElementsAre("showConsumeLayer(1)", "showConsumeLayer(2)"));
    // The payfor text carries the id of the mission, and paying removes just that one from the
    // list.
    EXPECT_FALSE(save().getFixedIDMission(mission));
    // 300 less 50, 100 and 20. The counter below stays at 1, since neither the revival nor the
    // skipped mission is a bought booster.
    EXPECT_EQ(save().getPlayerGold(), 130);
    EXPECT_EQ(save().getFixedTypeCountTimes(3), 1);

    account().pay("Gold", 100); // on another device
    EXPECT_THAT(spend(100, "Goods_2=1"), ElementsAre("showConsumeLayer(1)", "showConsumeLayer(3)"));
    // The phone believed in 130 gold, but the server had only 30 left. The refusal brings the
    // phone to the server's balance.
    EXPECT_EQ(save().getPlayerGold(), 30);
    EXPECT_EQ(posted(Msg_ConsumeGoldSuccess), 3);
    EXPECT_EQ(goodsDifference(), "");

    answer(RequestNet_ConsumeGold, R"({"code":10000,"gold":"none","payfor":"Goods_2=1"})");
    EXPECT_THAT(spend(10, "Goods_2=1"), ElementsAre("showConsumeLayer(1)", "showConsumeLayer(3)"));
    DesktopJava::setNetwork(false);
    // Without a network the refusal comes at once, with no layer 1 before it.
    EXPECT_THAT(spend(10, "Goods_2=1"), ElementsAre("showConsumeLayer(3)"));
    EXPECT_EQ(goodsDifference(), "");
}

// The server has taken the gold all the same.
TEST_F(ServerAwards, aPaymentWhoseAnswerCantBeReadWholeStillBuys) {
    const char* garbled = "";
    carrier = [&](const std::string& path, const std::string& body) {
        // The server handles the request first, so the gold is gone there before the answer is
        // spoilt.
        standin::Reply reply = server().handle(path, body);
        if (server().heard().back().kind != Kind::SpendGold) return reply;
        standin::Json answer = standin::Json::parse(standin::unpackReply(reply.body));
        // One field becomes an empty list, a type that none of them expects. The lambda holds
        // garbled by reference, so each round of the loop below spoils another field.
        answer[garbled] = standin::Json::list();
        reply.body = answer.write();
        return reply;
    };
    start({.level = 30});
    for (const char* field : {"code", "gold", "payfor", "price"}) {
        garbled = field;
        messages.clear();
        net().requestConsumeGold(50, "GameReborn");
        settle();
        EXPECT_EQ(posted(Msg_ConsumeGoldSuccess), 1) << field;
        EXPECT_EQ(goodsDifference(), "");
    }
}

TEST_F(ServerAwards, aKillLeavesTheGoldOrWhatItBought) {
    killAtEachCommit([this] { start(); },
                     [this] {
                         net().requestConsumeGold(50, "Goods_5=1");
                         settle();
                     },
                     [this] {
                         start({.loggedIn = false});
                         // Either nothing happened, 300 + 50 * 0, or the purchase is whole, 250 +
                         // 50 * 1. A kill between taking the gold and giving the goods would make
                         // 250 or 350. No login comes before the check, so the phone's own save
                         // has to be right.
                         EXPECT_EQ(save().getPlayerGold() + 50 * save().getFixedTypePropCount(5), 300);
                     });
}

TEST_F(ServerAwards, theWheelPaysAtItsReplyAndThenRests) {
    server().offer("wheel")["pause_seconds"] = 100;
    start();
    ASSERT_EQ(DataSpin.list.size(), 8u);
    ASSERT_EQ(DataSpin.state, 1);
    answer(RequestNet_SpinTurnTable, "", 404);
    ASSERT_TRUE(net().requestSpinTurnTable());
    settle();
    // A failed turn must leave the wheel ready, or the player would lose it for nothing.
    EXPECT_EQ(DataSpin.state, 1);

    server().clearFaults();
    net().requestSpinTurnTable();
    settle();
    EXPECT_THAT(DataSpin.list, testing::Contains(DataSpin.award));
    EXPECT_EQ(DataSpin.state, 0);
    EXPECT_EQ(goodsDifference(), "");

    const int gold = save().getPlayerGold();
    exchange(RequestNet_SpinTurnTable, R"({"state":1,"award":["Gold=7"],"resetTime":100})",
             {{"type", "spin"}});
    EXPECT_EQ(save().getPlayerGold(), gold + 7);
    exchange(RequestNet_SpinTurnTable, R"({"state":2,"award":["Gold=7"],"resetTime":100})",
             {{"type", "spin"}});
    // State 2 pays nothing although the answer names an award, and the award shown before is
    // cleared.
    EXPECT_EQ(save().getPlayerGold(), gold + 7);
    EXPECT_EQ(DataSpin.award, "");
    // One for each of the four turns, the failed one included, so a waiting screen always hears
    // back.
    EXPECT_EQ(posted(Msg_UpdateTurnTable), 4);
    // The wheel rests for the 100 seconds of resetTime: still at 90, ready at 90 + 10.
    skip(90);
    EXPECT_EQ(DataSpin.state, 0);
    skip(10);
    EXPECT_EQ(DataSpin.state, 1);
}

// Like an answer that was lost: it may have turned.
TEST_F(ServerAwards, aWheelWhoseStateCantBeReadIsAskedForAnew) {
    start();
    // Forgets the requests made at the start, so that the one counted below can only come from the
    // bad answer.
    server().forgetHeard();
    // The state is a text here and not a number, which is enough to make the answer unreadable.
    answer(RequestNet_SpinTurnTable, R"({"state":"1","award":["Gold=7"],"resetTime":100})");
    ASSERT_TRUE(net().requestSpinTurnTable());
    settle();
    EXPECT_EQ(server().heard(RequestNet_GetTurnTable).size(), 1u);
}

TEST_F(ServerAwards, aVideoGiftIsGrantedWithItsPackage) {
    // An answer without a status still pays, while a status of 0, the request type 5 or an error
    // pays nothing. In the text, told joins type, award and package with spaces, so empty parts
    // leave the spaces behind.
    const struct {
        const char* body;
        const char* told;
        int gold;
    } cases[] = {
        {R"({"status":1,"requestType":"3","award":"Gold=1","giftPackage":"Gold=2"})", "3 Gold=1 Gold=2", 3},
        {R"({"requestType":"2","award":"Gold=1"})", "2 Gold=1 ", 1},
        {R"({"status":0,"requestType":"3","award":"Gold=1"})", "3  ", 0},
        {R"({"status":1,"requestType":"5","award":"Gold=1"})", "5  ", 0},
        {"errorcode 1", "  ", 0},
    };
    VideoGiftResult gift;
    keepDataOf(Msg_UpdateVideoAward, gift);
    start();
    for (const auto& [body, told, gold] : cases) {
        const int before = save().getPlayerGold();
        exchange(RequestNet_GetAwardVideoGiftData, body, {{"request_type", "3"}});
        EXPECT_EQ(gift.requestType + " " + gift.award + " " + gift.giftPackage, told);
        EXPECT_EQ(save().getPlayerGold() - before, gold) << body;
    }
}

TEST_F(ServerAwards, aRedeemCodePaysOnce) {
    start();
    const auto redeem = [this](const char* code) {
        // Clears the result of the code before, so the state returned belongs to this one.
        DataExchangeCode.reset();
        net().requestNetData(RequestNet_ExchangeCode, {{"code", code}});
        settle();
        return DataExchangeCode.state;
    };
    EXPECT_EQ(redeem("STARTER"), StrDataExchangeCode::Redeemed);
    EXPECT_EQ(DataExchangeCode.reward, "Gold=500");
    EXPECT_EQ(save().getIapTimes("sorbel_gold_1"), 1);
    EXPECT_EQ(redeem("STARTER"), StrDataExchangeCode::RefusedByServer);
    EXPECT_EQ(redeem("NONSENSE"), StrDataExchangeCode::Failed);
    answer(RequestNet_ExchangeCode, R"({"reward":"Gold=5"})");
    // An answer without its expected fields is neither a success nor a refusal; it still posts a
    // result but pays nothing, so the balance stays at 300 + 500.
    EXPECT_EQ(redeem("WELCOME"), StrDataExchangeCode::Untried);
    EXPECT_EQ(posted(Msg_ExchangeCodeResult), 4);
    EXPECT_EQ(save().getPlayerGold(), 800);
}

TEST_F(ServerAwards, aRedeemCodeCountsOnlyItsOwnPurchase) {
    start();
    screens().scene = "GameScene"; // without the map
    for (const char* code : {"STARTER", "WELCOME"}) {
        JavaEntries::ExchangeSuccessTaVik(code, "gift");
        settle();
        EXPECT_EQ(DataExchangeCode.state, StrDataExchangeCode::Redeemed) << code;
        // Only the state is put back, so what STARTER left in the other fields is still there for
        // WELCOME. Its purchase must not be counted again for that.
        DataExchangeCode.state = StrDataExchangeCode::Untried;
    }
    EXPECT_EQ(save().getIapTimes("sorbel_gold_1"), 1);
}

TEST_F(ServerAwards, aDeepLinkFailsAloudOnceAndIsPaidWhenTheServerIsBack) {
    static constexpr int kNone = StrDataDeepLink::kNothingPending;
    start();
    const auto resultOf = [this](const char* code) {
        // Without a code nothing new is opened, and the call just waits up to 5 seconds for the
        // link that is already pending.
        if (code) DataDeepLink.code = code, DataDeepLink.channel = "mail";
        runUntil([] { return DataDeepLink.status != kNone; }, 5);
        return std::exchange(DataDeepLink.status, kNone); // as the director does
    };
    server().setFault(Kind::DeepLink, Fault::answers("<html>busy</html>"));
    EXPECT_EQ(resultOf("SWEETS"), -1);
    // The server still fails, but the player has been told once and the repeats stay silent.
    EXPECT_EQ(resultOf(nullptr), kNone);
    server().clearFaults();
    EXPECT_EQ(resultOf(nullptr), 1);
    EXPECT_EQ(DataDeepLink.award, "Gold=50+Goods_1=1");
    EXPECT_EQ(resultOf(nullptr), kNone);
    EXPECT_EQ(resultOf("SWEETS"), 3);
    EXPECT_EQ(save().getPlayerGold(), 350);

    server().setFault(Kind::DeepLink, Fault::slow(6).once());
    // The answer takes 6 seconds and the wait is 5, so the link is still under way when the next
    // one replaces it.
    EXPECT_EQ(resultOf("SWEETS"), kNone);
    DataDeepLink.code = "LASTYEAR"; // opened while the one before is under way
    run(6);
    // SWEETS was already used and would give 3. The 2 therefore belongs to LASTYEAR, which was not
    // lost behind the slow answer.
    EXPECT_EQ(resultOf(nullptr), 2);
}

TEST_F(ServerAwards, theOfferForNewPlayersCountsDown) {
    start();
    EXPECT_NEAR(TimeRecover::getInstance()->getRemainTime(DataNoobPurchaseGift.countdown), 3 * 86400, 10);
    DataNoobPurchaseGift.reset();
    // Together with the reset this makes the game ask for the offer again, as on a first visit.
    thisDay.visit = {};
    answer(RequestNet_NoobPurchaseGiftData,
           R"({"identifier":"sorbel_noobgift","gift_enable":1,"deadline":50})");
    settle();
    EXPECT_EQ(DataNoobPurchaseGift.status, 0);
    // The answer has a deadline but no status, so the offer stays closed and no countdown starts.
    EXPECT_EQ(DataNoobPurchaseGift.countdown, 0);
}

TEST_F(ServerAwards, thePackForNewPlayersMayBeKnownBeforeTheCatalogueThatSellsIt) {
    start();
    DataNoobPurchaseGift.reset();
    thisDay.visit = {};
    answer(RequestNet_NoobPurchaseGiftData,
           R"({"status":1,"identifier":"sorbel_new","gift_enable":1,"deadline":5000})");
    settle();
    // The answer enables the pack, but the catalogue doesn't know sorbel_new yet, so there is
    // nothing to sell.
    EXPECT_EQ(DataNoobPurchaseGift.gift_enable, 0);
    answer(RequestNet_GetIAPItemData, R"({"iapdata":[{"identifier":"sorbel_new","type":5,"id":9}]})");
    // Makes the game fetch the catalogue again. Once the product is in it, the pack opens with
    // what was learnt before.
    DataIAPItem.received = false;
    settle();
    EXPECT_EQ(DataNoobPurchaseGift.gift_enable, 1);
}

} // namespace
