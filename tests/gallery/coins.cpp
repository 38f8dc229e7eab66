/*
 * Adds the rows of the coin event: its tasks, consent, shops, exchange and prize wheel. Most are
 * made by withCoins(), which gives the player a sum, lets the game settle and opens one popup; the
 * rest change the task records or go on tapping from there.
 */
#include "core/PopupLayerEnum.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

const rig::Setup kCoins{.level = 30, .events = {"coin_tasks", "coin_goods", "coin_props", "coin_wheel"}};

// The sum decides the state of the screen: the goods popup appears with 3000 coins in one row and
// with 1 in the row of goods that are too dear.
auto withCoins(int coins, PopupLayerEnum type) {
    return [=](Game& game) {
        game.give("SorbelCoin=" + std::to_string(coins));
        game.settle();
        DataActivityMoment.chosenGoodsIndex = 0;
        game.open(type, 1.5);
    };
}

auto tasks(bool underWay) {
    return [=](Game& game) {
        game.restless = false; // the server still has the free gift
        game.settle();
        auto& record = DataActivitySorbelCoinTask;
        record.freeCoinAward.clear();
        // Covers three states in one list: the first task has reached its target, the second is
        // replaced as a whole, and the third has one step done.
        if (underWay) {
            record.levelCoins = 15;
            record.tasks[0].complete = record.tasks[0].target;
            record.tasks[1] = {2, "SorbelCoin=15", 1, 1, true};
            record.tasks[2].complete = 1;
            DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
            game.run(2);
        }
        game.open(PopupLayerEnum_ActMoment);
    };
}

// Stops 1.1 seconds after the tap to catch the gift in motion. The way out then waits 4 seconds
// more before it presses the back key.
void giftOnItsWay(Game& game) {
    game.open(PopupLayerEnum_ActMoment, 3.2);
    game.tap("claimNode", 1.1);
}

void waitAndGoBack(Game& game) {
    game.run(4);
    game.back();
}

void typedAddress(Game& game) {
    withCoins(3000, PopupLayerEnum_ActMomentGoods)(game);
    // Typing goes to the field that was tapped last, so this tap must come first.
    game.tap("emailInput");
    game.kit().type("me@example.org");
    game.tap("country_0");
}

void wheelPrize(Game& game) {
    withCoins(100, PopupLayerEnum_TurnTableMoment)(game);
    game.tap("stopButton");
    // Waits for the button and not for a fixed time, as the wheel decides when it stops.
    game.runUntil([] { return Game::shows("claimBtn"); });
    game.run(1);
}

void takePrize(Game& game) {
    game.tap("claimBtn");
    game.back();
}

const Rows kRows{
    {"coins_tasks", kCoins, tasks(false)},
    {"coins_tasks_under_way", kCoins, tasks(true)},
    {"coins_tasks_gift", kCoins, giftOnItsWay, waitAndGoBack},
    {"coins_consent", kCoins, withCoins(1, PopupLayerEnum_ActMomentAgreement)},
    {"coins_rules", kCoins, withCoins(1, PopupLayerEnum_ActMomentSpecification)},
    {"coins_shop_goods", kCoins, withCoins(6000, PopupLayerEnum_ShopMaterial)},
    {"coins_shop_props", kCoins, withCoins(80, PopupLayerEnum_ShopProps)},
    {"coins_good", kCoins, typedAddress},
    {"coins_good_too_dear", kCoins, withCoins(1, PopupLayerEnum_ActMomentGoods)},
    {"coins_exchange", kCoins, withCoins(3000, PopupLayerEnum_ActMomentBuy)},
    {"coins_exchange_done", kCoins, withCoins(1, PopupLayerEnum_ActMomentBuySuccess)},
    {"coins_exchange_failed", kCoins, withCoins(1, PopupLayerEnum_ActMomentBuyFail)},
    {"coins_wheel", kCoins, withCoins(100, PopupLayerEnum_TurnTableMoment)},
    {"coins_wheel_prize", kCoins, wheelPrize, takePrize},
};

} // namespace
} // namespace gallery
