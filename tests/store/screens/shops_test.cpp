/*
 * Plays the shop screens the way a player uses them: a test starts the game, opens a popup, taps
 * buttons by their node names and then reads what is on screen, how much gold there is and what
 * counts as bought. Shops holds the shared steps, and the fixtures for the limited offers and the
 * festival build on it. A purchase with goods to show ends in a success page, and what lies behind
 * it follows once claim() or the back key has removed that page. How the store and server answer
 * is set before the tap, because the tap runs the purchase.
 */
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/EventTime.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataLogin.h"
#include "storage/PlayerInfo.h"
#include "store/BuyItem.h"
#include "store/IapLayer.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/full_storage.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

namespace {

using engine::TestKit;
using Purchases = DesktopJava::Purchases;

// Node names of the two popups in which a purchase can end, the page with the goods and the notice
// of a failure.
constexpr char kSuccess[] = "PopupLayerPurchaseSuccess", kNotice[] = "PopupLayerPurchaseFaild";

class Shops : public ScreenTest {
protected:
    static int gold() { return save().getPlayerGold(); }
    static int timesBought(const char* identifier) { return save().getIapTimes(identifier); }
    static bool saysKey(const char* key) { return says(ui::translated(key)); }

    // Goes through to the end of the purchase. Tests that look at a state in between use tap()
    // with a time of their own.
    void buy(std::string_view button) {
        tap(button);
        settle();
    }
    // Queues two popups behind whatever the test opens next. Tests compare waiting() with these 2
    // to see whether one has come out too early.
    static void letWait() {
        for (const PopupLayerEnum popup : {PopupLayerEnum_IapRemoveAD, PopupLayerEnum_EnergyPost})
            PopupLayerManager::getInstance()->push(popup, engine::Stage::scene(), PopupLayerBase::kZ);
    }
    static int waiting() { return PopupLayerManager::getInstance()->waitPopupNum(); }
    // Takes away all gold before giving the amount, so the player has exactly this much and a
    // price can be tested to the coin.
    void haveGold(int amount) {
        save().decreaseFixedIdGoods("Gold", gold(), true);
        give("Gold=" + std::to_string(amount));
        settle();
    }
    // Plays won levels until the pig is neither saving nor for sale, which leaves it full. It also
    // ends at once when the event isn't running, so tests may call it for other events.
    static void fillPig() {
        UserDataActivityPiggyBank& pig = *UserDataActivityPiggyBank::getInstance();
        while (pig.getStatus(false) == pig.Saving || pig.getStatus(false) == pig.ForSale)
            pig.exchangeGold(StageType_Normal, 1, 0, 3);
    }
    // Leaves the success page by a touch on a fixed point, not on a button. The last second gives
    // the screens behind the page time to take up the new gold and list.
    void claim() {
        ASSERT_TRUE(shows(kSuccess));
        run(3);
        kit().tap(Vec2{540, 300});
        ASSERT_TRUE(runUntil([] { return !shows(kSuccess); }, 10));
        run(1);
    }
};

// Until the first purchase the shop shows a short list with a button for more. The purchase
// replaces it with the whole list, in which bundle_2 can be found.
TEST_F(Shops, aFirstPurchaseOpensTheWholeListAndItsGoldShowsAfterTheClaim) {
    start();
    const int before = gold();
    open(PopupLayerEnum_Shop);
    EXPECT_TRUE(shows("noAdsStrip") && shows("noobGift") && shows("special_offer") && shows("moreBtn"));
    EXPECT_FALSE(shows("bundle_2") || shows("gold_2"));

    buy("gold_1/buyBtn");
    EXPECT_EQ(gold(), before + 500);
    // The save has the gold already, but the label keeps the old amount until the page is left.
    EXPECT_TRUE(says(std::to_string(before)));
    claim();
    EXPECT_TRUE(says(std::to_string(before + 500)));
    EXPECT_FALSE(shows("noAdsStrip") || shows("moreBtn") || shows("special_offer"));

    buy("bundle_2/buyBtn"); // a bar has the same id
    claim();
    EXPECT_EQ(timesBought("sorbel_bundle_2"), 1);
    EXPECT_EQ(goodsDifference(), "");
    back();
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(Shops, goldAndListAlsoFollowAPurchaseWhosePageIsLeftByTheBackKey) {
    start();
    open(PopupLayerEnum_Shop);
    buy("gold_1/buyBtn");
    back(2);
    EXPECT_FALSE(shows(kSuccess));
    // The 300 gold of a new player and the 500 of gold_1. The label has to follow although nobody
    // tapped the page.
    EXPECT_TRUE(says("800"));
    EXPECT_FALSE(shows("noAdsStrip") || shows("special_offer"));
}

TEST_F(Shops, theListScrollsFromABuyButtonAndButtonsOutsideItAreDead) {
    start();
    open(PopupLayerEnum_Shop, 0.1);
    // The key must do nothing at this moment, for the steps below need the shop to be open still.
    back(); // while the items slide in
    tap("moreBtn");
    // The drag begins on a buy button. It has to move the list by most of its 150 and must not
    // count as a tap.
    const Vec2 from = TestKit::middle(*find("special_offer/buyBtn"));
    kit().drag(from, from + Vec2{0, 150});
    run(3);
    EXPECT_GT(TestKit::middle(*find("special_offer/buyBtn")).y, from.y + 100);

    engine::Node* item = find("special_offer");
    const Vec2 strip = TestKit::middle(*find("noAdsStrip"));
    // Shifts the item by the distance between the strip and its button, so the button ends up at
    // the height of the strip, outside the visible part of the list.
    item->setPosition(item->position() + Vec2{0, strip.y - TestKit::middle(*find("special_offer/buyBtn")).y});
    buy("special_offer/buyBtn");
    // Covers both touches of this test: neither the drag nor the tap outside the list may have
    // bought anything.
    EXPECT_EQ(save().getPurchaseSum(), 0);
}

TEST_F(Shops, theNewPlayersGiftLeavesTheListBeforeItsPopupCloses) {
    start();
    // The list drops its entry some seconds before the popup goes, so for a while the popup alone
    // offers the gift.
    startEventCountdown(DataNoobPurchaseGift.countdown, 9);
    open(PopupLayerEnum_Shop);
    open(PopupLayerEnum_NoobGift);
    EXPECT_TRUE(shows("noobGift"));
    run(3);
    EXPECT_FALSE(shows("noobGift"));
    EXPECT_TRUE(shows("PopupLayerNoobGift"));
    run(6);
    EXPECT_FALSE(shows("PopupLayerNoobGift"));
}

TEST_F(Shops, theOffersOfTheListGoOnceTheyAreBought) {
    start({.level = 30, .events = {"pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    open(PopupLayerEnum_Shop);
    EXPECT_TRUE(says(UserDataActivitySorbelPass::getInstance()->getProduct()->priceText));
    buy("noobGift/buyBtn");
    claim();
    EXPECT_EQ(timesBought("sorbel_noobgift"), 1);
    EXPECT_FALSE(shows("noobGift"));
    EXPECT_TRUE(shows("sorbelPass"));

    // The button in the list only leads to the popup of the pass, where the purchase is made. The
    // pass brings no success page, so there is nothing to claim.
    tap("sorbelPass/buyBtn");
    buy("PopupLayerActSorbelPassPurchase/buyBtn");
    EXPECT_EQ(timesBought("sorbel_pass"), 1);
    EXPECT_FALSE(shows("sorbelPass") || shows(kSuccess));
}

TEST_F(Shops, theGiftBoughtInALevelLeadsToTheMapHoweverItsPageLeaves) {
    // Each case plays on a device of its own, because the gift can be bought once and would be
    // missing in the next case.
    const auto buyInALevel = [this](const char* device) {
        useDevice(device);
        start({.level = 30});
        toLevel(30);
        run(5);
        open(PopupLayerEnum_NoobGift);
        tap("PopupLayerNoobGift/buyBtn", 0);
        ASSERT_TRUE(runUntil([] { return !shows("PopupLayerNoobGift"); }, 20));
        EXPECT_EQ(timesBought("sorbel_noobgift"), 1);
    };
    for (const bool tapped : {true, false})
        earlierRun([&] {
            buyInALevel(tapped ? "tapped" : "back key");
            run(5);
            // The level has to stay until the page is left, even with the purchase long done.
            EXPECT_EQ(engine::Stage::sceneName(), "GameScene");
            tapped ? claim() : back(0);
            awaitScene("StageScene");
        });

    // The answer holds nothing that the success page could show. The way to the map must not
    // depend on the page then.
    server().setFault(Kind::VerifyReceipt, Fault::answers(R"({"goods": "SorbelCoin=5"})"));
    buyInALevel("nothing to show");
    awaitScene("StageScene");
}

TEST_F(Shops, everyStoreSellsAtItsOwnPrices) {
    const auto isOffered = [](const char* product) {
        CDataGame& game = *CDataGame::getInstance();
        return game.checkFixedIapDataEnable(game.getFixedIdentifierIapData(product));
    };
    for (const auto& [store, price, monthly] : {std::tuple{"Amazon", "US$0.99", "US$14.99"},
                                                {"ShareIt", "₹79.00", "₹1199.00"},
                                                {"AriesAha", "USD1.0", "USD15.0"},
                                                {"AriesPs", "USD1.0", "USD15.0"},
                                                {"TaVik", "￥7", "￥105"}})
        earlierRun([&] {
            // A separate device keeps the gold and subscription of one store out of the next
            // store's run.
            useDevice(store);
            start({.device{.store = store}});
            const int before = gold();
            open(PopupLayerEnum_Shop);
            EXPECT_TRUE(says(price));
            buy("gold_1/buyBtn");
            claim();
            EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
            EXPECT_EQ(gold(), before + 500);
            back();
            open(PopupLayerEnum_Vip);
            EXPECT_TRUE(says(ui::translated("vip_month", monthly)));
            // The first tap subscribes, the second on the same button claims the day's 60 gold.
            // With the 500 from before that makes 560.
            buy("vipPanel_2/buyBtn");
            buy("vipPanel_2/buyBtn");
            EXPECT_EQ(gold(), before + 560);
            tap("infoBtn", 2);
            EXPECT_EQ(shows("restoreBtn"), store == std::string("Amazon"));
            EXPECT_FALSE(isOffered("sorbel_noobgift"));
            EXPECT_FALSE(isOffered("sorbel_reborn_1"));
            EXPECT_TRUE(isOffered("sorbel_reborn_2"));
        });
}

TEST_F(Shops, anOpenScreenFollowsTheStoresPrices) {
    start({.level = 30, .events = {"piggybank", "treasure", "eighth_offer", "halloween_discount", "pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    fillPig();
    // Every popup gets a price of its own, from 0,11 € to 0,19 €, so a text left from the one
    // before can't satisfy the check.
    int cents = 10;
    for (const PopupLayerEnum popup :
         {PopupLayerEnum_EnergyPost, PopupLayerEnum_NoobGift, PopupLayerEnum_Shop, PopupLayerEnum_ActEight,
          PopupLayerEnum_DiscountHallowen, PopupLayerEnum_ActPiggyBank, PopupLayerEnum_ActSorbelPassPurchase,
          PopupLayerEnum_ActEndlessTreasure, PopupLayerEnum_Vip}) {
        // Opened before the prices change, since the point is that a screen already standing is
        // updated.
        open(popup);
        const std::string price = "0," + std::to_string(++cents) + " €";
        nameAllPrices(price);
        run(0.2);
        // The subscription's popup puts the price into a sentence, so that wording counts as well.
        EXPECT_TRUE(says(price) || says(ui::translated("vip_month", price))) << popup << dump();
        closePopups();
    }
}

// The sold popup closes with the purchase. Both waiting ones must hold back while the success page
// stands, and after it one comes and one goes on waiting.
TEST_F(Shops, whatWaitsBehindASoldPopupComesOneByOneAfterTheSuccessPage) {
    for (const auto& [popup, event, button, tapped] :
         {std::tuple{PopupLayerEnum_NoobGift, "pass", "PopupLayerNoobGift/buyBtn", true},
          {PopupLayerEnum_NoobGift, "treasure", "PopupLayerNoobGift/buyBtn", false},
          {PopupLayerEnum_EnergyPost, "reborn", "LayerEnergyPost/buyBtn", true},
          {PopupLayerEnum_ActPiggyBank, "piggybank", "m_PurchaseBtn", true}})
        earlierRun([&] {
            useDevice(event);
            start({.level = 31, .events = {event}});
            fillPig();
            letWait();
            open(popup);
            buy(button);
            EXPECT_EQ(waiting(), 2);
            tapped ? claim() : back(2);
            EXPECT_FALSE(shows(kSuccess));
            EXPECT_EQ(waiting(), 1);
            // The one on screen and the last one from the queue.
            EXPECT_THAT(closePopups(), testing::SizeIs(2));
        });
}

// Unlike a popup that sells one thing, the gold shop stays open after a purchase, so the queue
// must remain at 2 each time.
TEST_F(Shops, whatWaitsBehindTheGoldShopStaysThereThroughTwoPurchasesInARow) {
    start();
    letWait();
    open(PopupLayerEnum_Shop);
    for (const bool tapped : {true, false}) {
        // The order matters: bundle_2 is in the list only after a first purchase.
        buy(tapped ? "gold_1/buyBtn" : "bundle_2/buyBtn");
        tapped ? claim() : back(2);
        EXPECT_FALSE(shows(kSuccess));
        EXPECT_TRUE(says(std::to_string(gold())));
        EXPECT_EQ(waiting(), 2);
    }
    // The shop itself and the two that waited behind it.
    EXPECT_THAT(closePopups(), testing::SizeIs(3));
}

TEST_F(Shops, aFailureIsToldAndANewNoticeOutlivesTheOneThatIsLeaving) {
    start();
    open(PopupLayerEnum_EnergyPost);
    DesktopJava::setPurchases(Purchases::Cancelled);
    buy("buyBtn");
    EXPECT_TRUE(saysKey("shop_cancel"));
    // Just a tenth of a second, so the old notice is still on its way out when the next state is
    // shown. Its end must not take the new notice with it.
    tap("PopupLayerPurchaseFaild/confirmBtn", 0.1);
    EXPECT_EQ(IapLayer::getInstance()->getState(), IAPState_Idle);
    IapLayer::getInstance()->showIapLayer(IAPState_AccountProblem);
    run(1);
    EXPECT_TRUE(saysKey("shop_account"));
    back();
    EXPECT_FALSE(shows(kNotice));
    EXPECT_EQ(IapLayer::getInstance()->getState(), IAPState_Idle);

    DesktopJava::setPurchases(Purchases::Succeed);
    server().setFault(rig::Kind::VerifyReceipt, rig::Fault::slow(70));
    tap("buyBtn", 30);
    // While the receipt is being verified the back key must close neither the waiting layer nor
    // the popup beneath it.
    back();
    EXPECT_TRUE(UiUtils::checkShowWaitingLayer() && shows("LayerEnergyPost"));
    // The tap has run 30 seconds, so this reaches the minute after which the delay is told. The
    // reply after 70 seconds still brings the goods.
    run(30);
    EXPECT_TRUE(saysKey("shop_delay"));
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
    settle();
    EXPECT_TRUE(save().checkEnergyUnLimit());
}

TEST_F(Shops, aFullPhoneSaysSoBeforeThePlayerPays) {
    start({.level = 30, .events = {"piggybank"}});
    fillPig();
    // A receipt at the server means that the player has paid, so this count has to stay at zero.
    const auto paidOrders = [this] { return server().heard(rig::Kind::VerifyReceipt).size(); };
    for (const auto& [popup, button] :
         {std::pair{PopupLayerEnum_Shop, "gold_1/buyBtn"}, {PopupLayerEnum_ActPiggyBank, "m_PurchaseBtn"}}) {
        // Filled after the start and before the tap, so the purchase is the first thing to find no
        // room.
        rig::fillStorage(true);
        open(popup);
        buy(button);
        EXPECT_EQ(paidOrders(), 0u);
        tap("PopupLayerException/confirmBtn");
        EXPECT_FALSE(shows("PopupLayerException") || UiUtils::checkShowWaitingLayer());
        // Room is made again before the next round opens its popup.
        rig::fillStorage(false);
        back();
    }
}

TEST_F(Shops, aNoticeThatLeavesWithItsSceneComesAgainOnTheNext) {
    start();
    DesktopJava::setNetwork(false);
    // The scene takes the notice with it without a tap on its button. If the overlay kept that
    // state, the same failure in the next scene would be ignored, as it takes no state twice.
    for (int scene = 1; scene <= 2; ++scene) {
        open(PopupLayerEnum_EnergyPost);
        buy("buyBtn");
        EXPECT_TRUE(saysKey("operate_result_storeunavailable")) << scene;
        toEmptyScene();
    }
}

TEST_F(Shops, theEnergyShopWaitsUntilTheGoldShopHasClosed) {
    start({.level = 30, .events = {"pass"}});
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep(); // joins
    // One coin short of the price of five energy, so the tap leads to the gold shop.
    haveGold(99);
    open(PopupLayerEnum_EnergyShop);
    tap("btn5Energy", 2);
    // The energy shop is to come back when the gold shop closes and not when some other popup
    // above it does.
    const auto onlyTheGoldShopShows = [] { return shows("ShopLayer") && !shows("PopupLayerEnergyShop"); };
    buy("gold_1/buyBtn");
    claim();
    EXPECT_TRUE(onlyTheGoldShopShows());
    tap("sorbelPass/buyBtn", 2);
    EXPECT_TRUE(shows("PopupLayerActSorbelPassPurchase"));
    back(2);
    EXPECT_TRUE(onlyTheGoldShopShows());
    open(PopupLayerEnum_AntiAddictionBeforePurchase);
    back(2);
    EXPECT_TRUE(onlyTheGoldShopShows());
    tap("ShopLayer/closeBtn", 2);
    EXPECT_TRUE(shows("PopupLayerEnergyShop"));
}

TEST_F(Shops, whoLacksGoldForEnergyGoesByTheGoldShopAndComesBack) {
    start();
    haveGold(99);
    open(PopupLayerEnum_EnergyShop);
    EXPECT_FALSE(shows("btnVideo"));
    // With full energy the popup says so and offers no video.
    EXPECT_TRUE(saysKey("energyshop.energy.max"));
    tap("btn5Energy", 2);
    EXPECT_FALSE(shows("PopupLayerEnergyShop"));
    // Stands for a purchase in the gold shop: the energy shop comes back to a player who can now
    // pay the exact price.
    haveGold(100);
    tap("ShopLayer/closeBtn");
    buy("btn5Energy");
    EXPECT_EQ(gold(), 0);
    EXPECT_TRUE(says("+5"));
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Shops, aVideoGivesOneEnergyAndThenPauses) {
    start({.level = 30});
    const int before = save().getPlayerEnergy();
    open(PopupLayerEnum_EnergyShop);
    tap("btnVideo", 8);
    EXPECT_TRUE(shows("videoRemain") && saysKey("energy_video_processing"));
    // Within the pause the button must do nothing, so the energy stays at before + 1.
    tap("btnVideo", 8);
    EXPECT_EQ(save().getPlayerEnergy(), before + 1);

    // After 360 seconds the pause is over and the next video counts again.
    skip(360);
    EXPECT_FALSE(shows("videoRemain"));
    tap("btnVideo", 8);
    EXPECT_EQ(save().getPlayerEnergy(), before + 2);
}

TEST_F(Shops, boostersCostTheirPriceAndNotACoinLess) {
    start();
    // Chooses the booster that the popup sells, the one counted as Goods_5 below. It has to be set
    // before the popup opens.
    Show_BuyItemType = 5;
    const int before = save().getFixedIdGoodsCount("Goods_5");
    // Exactly the price of bundle3. One coin more charged would prevent the purchase, one less
    // would leave gold over.
    haveGold(250);
    open(PopupLayerEnum_ItemShop);
    EXPECT_TRUE(says("-25%"));
    EXPECT_FALSE(shows("bundle1/sale"));
    buy("bundle3/buyButton");
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_5"), before + 3);
    EXPECT_EQ(gold(), 0);

    // Too little even for the smallest bundle: the tap opens the gold shop and must not take
    // anything.
    haveGold(99);
    tap("bundle1/buyButton", 2);
    EXPECT_TRUE(shows("ShopLayer"));
    back();
    EXPECT_TRUE(shows("LayerBuyProp"));
    EXPECT_EQ(gold(), 99);
}

TEST_F(Shops, announcementsLeadToTheGoldShop) {
    start();
    startEventCountdown(save().getGameSwitchData().iapActivity3RecoverId, 100);
    for (const PopupLayerEnum popup :
         {PopupLayerEnum_IapGetEnergy, PopupLayerEnum_IapRemoveAD, PopupLayerEnum_BlackFriday}) {
        open(popup);
        tap("btnContinue", 2);
        tap("ShopLayer/closeBtn");
        // After the shop is closed no invisible layer may be left to swallow touches.
        EXPECT_TRUE(touchGetsThrough());
    }
    // One of the popups advertises the removal of ads. Looking at it must not grant it.
    EXPECT_FALSE(save().checkIapRemoveAD());
}

TEST_F(Shops, aSubscriptionIsBoughtClaimedAndRestored) {
    start({.level = 30});
    const int before = gold();
    open(PopupLayerEnum_Vip);
    tap("infoBtn", 2);
    buy("restoreBtn");
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer()); // there was nothing to restore
    back(2);

    const float lowerY = find("vipPanel_1")->position().y;
    // Delays only the first verification, so the texts of the wait can be read while later answers
    // come at once.
    server().setFault(rig::Kind::VerifyReceipt, rig::Fault::slow(5).once());
    tap("vipPanel_2/buyBtn");
    EXPECT_TRUE(saysKey("vip_connecting") && saysKey("vip_everyday"));
    settle();
    EXPECT_TRUE(saysKey("vip_two_add"));
    // The panel of the other subscription makes room once this one is bought.
    EXPECT_EQ(find("vipPanel_1")->position().y, lowerY + 110);
    // The panel is subscribed already, so the first tap claims and the second finds the day's gold
    // gone: 60 and not 120.
    buy("vipPanel_2/buyBtn");
    buy("vipPanel_2/buyBtn");
    EXPECT_EQ(gold(), before + 60);
    EXPECT_TRUE(saysKey("VIP_claimed") && shows("vipPanel_2/spFlag"));

    tap("infoBtn", 2);
    // No time is spent on the tap itself, as the message of success may be gone again by the time
    // everything has settled.
    tap("restoreBtn", 0);
    EXPECT_TRUE(runUntil([] { return saysKey("restore.1"); }, 10));
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Shops, eachLinkOfTheSubscriptionsTermsLeadsToItsPage) {
    start();
    open(PopupLayerEnum_Restore);
    // The links are tapped from first to last, and the recorded calls are compared in that order.
    for (int link = 0; link < 3; ++link)
        tap(ui::filled("itemLabel_%d", link), 0);
    using testing::EndsWith;
    EXPECT_THAT(callsOf("gotoUrl"), testing::ElementsAre(EndsWith("privacy.html"), EndsWith("terms.html"),
                                                         EndsWith("subscriptions")));
}

TEST_F(Shops, bothAccountNoticesComeOnceTheRecoveryFirst) {
    start();
    CSorbelSubscribeManager& subscriptions = *CSorbelSubscribeManager::getInstance();
    // The held subscription is entered first, yet the popup has to begin with the one that came
    // back. State 1 leads to VIP_prompt_2 with the second title, state 5 to VIP_prompt_1 with the
    // first.
    subscriptions.setTransactionId(SubscribeId_1, "held");
    subscriptions.setSubAccStateWithTransactionId("held", 5);
    subscriptions.setTransactionId(SubscribeId_2, "back");
    subscriptions.setSubAccStateWithTransactionId("back", 1);
    open(PopupLayerEnum_Vip, 2);
    EXPECT_TRUE(says(ui::translated("VIP_prompt_2", ui::translated("vvip_title_2"))));
    tap("confirmBtn", 2);
    EXPECT_TRUE(says(ui::translated("VIP_prompt_1", ui::translated("vip_title_1"))));
    tap("confirmBtn", 2);
    back();
    // With both notices confirmed one back key is enough, so neither of them has come a second
    // time.
    EXPECT_TRUE(touchGetsThrough());
}

// ---- the limited offers

struct Offer {
    const char* event;
    PopupLayerEnum popup;
    const char *button, *product;
    // Whether the popup still shows its button after the purchase. The one row with false closes
    // instead.
    bool staysOpen = true;
};
// Pairs each event with the popup that sells it and the product expected from its button. The
// event name also serves as the name of the test.
const Offer kOffers[] = {
    {"eighth_offer", PopupLayerEnum_ActEight, "buyBtn", "sorbel_sale_1"},
    {"common_discount", PopupLayerEnum_ActEasterSale, "buyBtn", "sorbel_sale_2"},
    {"daily_prepaid", PopupLayerEnum_LimitTimeIap, "buyBtn", "sorbel_offer_limited"},
    {"flipped_gifts", PopupLayerEnum_ActFlippedGifts, "buyBtn", "sorbel_sale_2", false},
    {"festival_discount", PopupLayerEnum_ActFestivalDiscount, "buyBtn", "sorbel_sale_1"},
    {"halloween_discount", PopupLayerEnum_DiscountHallowen, "buyBtn_2", "sorbel_sale_2"},
};

class EachOffer : public Shops, public testing::WithParamInterface<Offer> {};
INSTANTIATE_TEST_SUITE_P(Shops, EachOffer, testing::ValuesIn(kOffers),
                         [](const auto& info) { return info.param.event; });

TEST_P(EachOffer, isBoughtOnce) {
    start({.level = 30, .events = {GetParam().event}});
    open(GetParam().popup);
    buy(GetParam().button);
    claim(); // no second tap reaches the button before it is seen what came
    EXPECT_EQ(timesBought(GetParam().product), 1);
    EXPECT_EQ(save().getPurchaseCount(), 1);
    EXPECT_EQ(shows(GetParam().button), GetParam().staysOpen);
    EXPECT_EQ(goodsDifference(), "");
}

// Whoever looks into the shop next finds nothing as good for that price.
TEST_P(EachOffer, isBetterThanTheShop) {
    // No event is needed, as the test compares the products themselves and opens no popup.
    start({.level = 30});
    const IapConfigData& offer = *CDataGame::getInstance()->getFixedIdentifierIapData(GetParam().product);
    for (const char* list : {"default", "purchase_more_0.99"}) {
        std::vector<IapConfigData> shop;
        CDataGame::getInstance()->getShopIapData(list, shop, false);
        // An empty list would let the loop below pass without comparing anything.
        ASSERT_FALSE(shop.empty());
        // The discount is the part still to be paid, so less is better. A shop product that costs
        // no more than the offer has to be clearly worse: at 0.8 in the shop the offer must be
        // below 0.72.
        for (const IapConfigData& product : shop)
            EXPECT_TRUE(product.price > offer.price || offer.discount < 0.9f * product.discount)
                << product.name;
    }
}

TEST_P(EachOffer, aLongPriceStaysOnItsButton) {
    start({.level = 30, .events = {GetParam().event}, .device = {.price = "COP 419.900,00"}});
    open(GetParam().popup);
    const engine::Node* button = find(GetParam().button);
    const engine::Node* price = find(std::string(GetParam().button) + "/priceLabel");
    ASSERT_TRUE(price);
    EXPECT_TRUE(says("COP 419.900,00"));
    // The size of the content doesn't include the scale, which has to be multiplied in to get the
    // width on screen. On a button 200 wide the price may take less than 180.
    EXPECT_LT(price->contentSize().width * price->scaleX(), 0.9f * button->contentSize().width);
}

TEST_P(EachOffer, withoutProductAndTimeSellsNothingAndClosesAfterASecond) {
    start({.level = 30});
    // Leaves the popups without a product, while the next line marks every event record as valid
    // though none has been started.
    CDataGame::getInstance()->getTotalIapData(false).clear();
    DataBaseList().walk([](StrDataBase* record) { record->valid = 1; });
    open(GetParam().popup, 0.5);
    // Falls within the first second, while the popup is still there: the tap must not start
    // anything. The check one second later finds it closed, except for the one popup that stays.
    tap(GetParam().button, 0.2);
    EXPECT_TRUE(shows(GetParam().button));
    run(1);
    EXPECT_EQ(shows(GetParam().button), GetParam().popup == PopupLayerEnum_ActFlippedGifts);
    EXPECT_EQ(shows(kNotice), GetParam().popup == PopupLayerEnum_ActEasterSale);
}

// The next sale can begin while the popup of the last one is open.
TEST_P(EachOffer, sellsWhatItShowsAlsoWhenTheServerOffersSomethingElseByThen) {
    start({.level = 30, .events = {GetParam().event}});
    open(GetParam().popup);
    const std::string other = "sorbel_gold_1";
    const IapConfigData& product = *CDataGame::getInstance()->getFixedIdentifierIapData(other);
    // Changes the offers behind the open popup. The purchase has to use the product that was on
    // show when it opened, not what the data names at the time of the tap.
    DataActitvityEight.identifier = DataDiscountCommon.identifier = other;
    DataDiscountHalloween.identifiers = {other, other};
    DataFestivalDiscount.iap_type = product.type;
    DataFestivalDiscount.iap_id = product.id;
    buy(GetParam().button);
    EXPECT_EQ(timesBought(GetParam().product), 1);
    EXPECT_EQ(timesBought(other.c_str()), 0);
}

TEST_F(Shops, aPackThatIsSoldOnceLeavesWithItsPopupWhenAnotherComes) {
    start({.level = 30, .events = {"flipped_gifts"}});
    open(PopupLayerEnum_ActFlippedGifts, 5);
    EXPECT_TRUE(shows("buyBtn"));
    // Puts another pack on the server, and readAnew fetches it while the popup is open. The popup
    // must go, since what it shows is no longer for sale.
    server().offer("events/flipped_gifts")["entry"]["iap_id"] = 3;
    GoodsDoubt::getInstance()->readAnew(DataActivityFlippedGifts);
    run(5);
    EXPECT_FALSE(shows("buyBtn"));
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(Shops, aPackThatIsSoldOnceStaysWhenAnotherPurchaseEnds) {
    start({.level = 30, .events = {"flipped_gifts"}});
    open(PopupLayerEnum_ActFlippedGifts);
    // A finished sale of another product than the one this popup sells. The popup must compare the
    // identifier before it takes the message for its own.
    auto sale = dk::MessageBase::owning(Msg_PurchaseSuccessSDK, std::string("sorbel_sale_1"));
    dk::MessageCenter::getInstance()->postMessage(Msg_PurchaseSuccessSDK, &sale);
    run(1);
    EXPECT_TRUE(shows("buyBtn"));
    EXPECT_TRUE(DataActivityFlippedGifts.valid);
}

class Festival : public Shops {
protected:
    void openFestival() {
        start({.level = 30, .events = {"festival_discount"}});
        open(PopupLayerEnum_ActFestivalDiscount);
    }
    // Needs the popup to be still open. The second pack is known by its 60, where the first shows
    // 55, and by the product that its button buys.
    void expectSecondPack() {
        EXPECT_TRUE(says("60"));
        buy("buyBtn");
        EXPECT_EQ(timesBought("sorbel_sale_2"), 1);
    }
};

TEST_F(Festival, aPackStaysForSaleAfterACancelledPurchaseWhateverFollowsIt) {
    openFestival();
    // After this the record leads to no product, so the popup can sell the first pack only if it
    // has kept it through the cancelled purchase.
    DataFestivalDiscount.iap_id = 99; // no such product
    dk::MessageCenter::getInstance()->postMessage(Msg_PurchaseCanceled);
    buy("buyBtn");
    EXPECT_EQ(timesBought("sorbel_sale_1"), 1);
}

TEST_F(Festival, aPackThatIsBeingVerifiedStaysOffWhenAListComes) {
    openFestival();
    server().setFault(rig::Kind::VerifyReceipt, rig::Fault::slow(5).once());
    tap("buyBtn");
    ASSERT_TRUE(saysKey("free_LOADING"));
    // The list would normally refresh the button. During a verification that would make the pack
    // look for sale again.
    dk::MessageCenter::getInstance()->postMessage(Msg_ActivityUpdate);
    EXPECT_TRUE(saysKey("free_LOADING"));
}

TEST_F(Festival, movesOnToItsNextPackInTheOpenPopup) {
    openFestival();
    EXPECT_TRUE(says("55"));
    // Five seconds are enough to see the button in its loading state before the goods arrive.
    server().setFault(rig::Kind::VerifyReceipt, rig::Fault::slow(5).once());
    tap("buyBtn");
    EXPECT_TRUE(saysKey("free_LOADING"));
    settle();
    claim();
    expectSecondPack();
}

// The server takes the goods for delivered then, and only its list names the next pack.
TEST_F(Festival, movesOnAlsoWhenALoginFollowsALostAnswer) {
    openFestival();
    server().setFault(rig::Kind::VerifyReceipt, rig::Fault::replyLost().once());
    tap("buyBtn", 0);
    // The login may be repeated only after the server has heard the receipt. Earlier its list
    // would still name the first pack.
    ASSERT_TRUE(runUntil([this] { return server().heard(rig::Kind::VerifyReceipt).size() == 1; }));
    NetDataLogin::getInstance()->repeat();
    settle();
    run(5);
    expectSecondPack();
}

// An answer to a purchase may leave the next pack to the list.
TEST_F(Festival, followsItsList) {
    openFestival();
    // Changes the pack on the server alone, without a purchase, so the new one can reach the popup
    // only through the list that is read next.
    server().offer("events/festival_discount")["packs"].items().at(0)["iap_id"] = 2;
    GoodsDoubt::getInstance()->readAnew(DataFestivalDiscount);
    run(5);
    expectSecondPack();
}

} // namespace
