#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "events/EventTime.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/savings/OfferRecords.h"
#include "storage/PlayerInfo.h"
#include "store/BuyItem.h"
#include "store/IapLayer.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

using Show = std::function<void(Game&)>;

Show opens(PopupLayerEnum popup, Show prepare = {}) {
    return [=](Game& game) {
        if (prepare) prepare(game);
        game.open(popup, 1.5);
    };
}

void makePayer(Game&) {
    Game::save().setPurchaseSum(5);
}

void joinPass(Game&) {
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep();
}

void showMore(Game& game) {
    game.open(PopupLayerEnum_Shop);
    game.tap("moreBtn");
}

void watchEnergyVideo(Game& game) {
    for (int level = 0; level < 3; ++level) {
        Game::save().consumeEnergy();
        Game::save().handleConsumeEnergy();
    }
    game.open(PopupLayerEnum_EnergyShop);
    game.tap("btnVideo", 8);
}

Show subscribes(ESubscribeState first, ESubscribeState second) {
    return [=](Game&) {
        CSorbelSubscribeManager::getInstance()->setStateWithId(SubscribeId_1, first);
        CSorbelSubscribeManager::getInstance()->setStateWithId(SubscribeId_2, second);
    };
}

Show accountIs(int state) {
    return [=](Game&) {
        CSorbelSubscribeManager::getInstance()->setTransactionId(SubscribeId_2, "order");
        CSorbelSubscribeManager::getInstance()->setSubAccStateWithTransactionId("order", state);
    };
}

void showDelay(Game& game) {
    IapLayer::getInstance()->updateState(IAPState_Delayed);
    game.run(1);
}

void startSale(Game&) {
    startEventCountdown(Game::save().getGameSwitchData().iapActivity3RecoverId, 3 * dk::one_day_second);
}

rig::Setup with(const char* event) {
    return {.level = 30, .events = {event}};
}

const Rows kRows{
    {"shop_gold_offers", with("pass"), opens(PopupLayerEnum_Shop, joinPass)},
    {"shop_gold_more", {}, showMore},
    {"shop_gold_payer", {}, opens(PopupLayerEnum_Shop, makePayer)},
    {"shop_failure", {}, showDelay},
    {"shop_energy", {.level = 30}, opens(PopupLayerEnum_EnergyShop)},
    {"shop_energy_pause", {.level = 30}, watchEnergyVideo},
    {"shop_energy_unlimited",
     {},
     opens(PopupLayerEnum_EnergyShop, [](Game& game) { game.give("EnergyTime=2"); })},
    {"shop_energy_raised", with("pass"),
     opens(PopupLayerEnum_EnergyShop, [](Game&) { DataSorbelPass.purchased = true; })},
    {"shop_boosters", {}, opens(PopupLayerEnum_ItemShop, [](Game&) { Show_BuyItemType = 1; })},
    {"shop_energy_post", {}, opens(PopupLayerEnum_EnergyPost)},
    {"shop_energy_explained", {}, opens(PopupLayerEnum_IapGetEnergy)},
    {"shop_new_player", {}, opens(PopupLayerEnum_NoobGift)},
    {"shop_no_ads", {}, opens(PopupLayerEnum_IapRemoveAD)},
    {"shop_sale", {}, opens(PopupLayerEnum_BlackFriday, startSale)},

    {"vip_offered", {}, opens(PopupLayerEnum_Vip)},
    {"vip_connecting",
     {},
     opens(PopupLayerEnum_Vip, subscribes(SubscribeState_Claimable, SubscribeState_Checking))},
    {"vip_member",
     {},
     opens(PopupLayerEnum_Vip, subscribes(SubscribeState_Claimed, SubscribeState_Claimable))},
    {"vip_restore", {}, opens(PopupLayerEnum_Restore)},
    {"vip_on_hold", {}, opens(PopupLayerEnum_VipAccountChange, accountIs(5))},
    {"vip_recovered", {}, opens(PopupLayerEnum_VipAccountChange, accountIs(1))},

    {"offer_eighth", with("eighth_offer"), opens(PopupLayerEnum_ActEight)},
    {"offer_common", with("common_discount"), opens(PopupLayerEnum_ActEasterSale)},
    {"offer_limited", with("daily_prepaid"), opens(PopupLayerEnum_LimitTimeIap)},
    {"offer_flipped", with("flipped_gifts"), opens(PopupLayerEnum_ActFlippedGifts)},
    {"offer_festival", with("festival_discount"), opens(PopupLayerEnum_ActFestivalDiscount)},
    {"offer_christmas", with("festival_discount"),
     opens(PopupLayerEnum_ActFestivalDiscount, [](Game&) { DataFestivalDiscount.festival = 1; })},
    {"offer_halloween", with("halloween_discount"), opens(PopupLayerEnum_DiscountHallowen)},
};

} // namespace
} // namespace gallery
