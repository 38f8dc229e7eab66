/*
 * Spends gold on awards and mission skips. requestConsumeGold writes a note of the payment before
 * it asks the server, and the note stays until the outcome is known. Usually the reply reaches
 * handleDataConsumeGold, which sets the balance, delivers the purchase and removes the note. If
 * the answer was lost, settlePayment delivers later, from the note and a fresh count of the goods.
 * Both paths share deliver, announce and recordMilestones, and call the last two only after their
 * commit.
 */
#include "net/NetDataShop.h"

#include "base/misfits.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "core/text/CommonHelper.h"
#include "core/text/Text.h"
#include "gamedata/Texts.h"
#include "net/GoodsDoubt.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/GoldPayment.h"
#include "storage/PlayerInfo.h"
#include "storage/SaveCounters.h"
#include "storage/Transaction.h"

namespace {

constexpr int kSpent = 10000; // "code"

// What the gold was for: an award, "GameReborn" or "SkipMission_12".
struct Purchase {
    std::string text;
    int price = 0;

    bool names(const char* part) const { return text.find(part) != std::string::npos; }
    bool skipsMission() const { return names("SkipMission"); }
    // "SkipMission_12" is split at the underscore and gives 12, so this has a meaning only for a
    // text that skipsMission() accepts.
    int mission() const {
        std::string word, number;
        dk::split(text, word, number, "_");
        return Common::CommonHelper::String2Int(number);
    }
};

// Weak, so it doesn't keep the place alive. After a restart it is empty and counts as expired: a
// "GameReborn" settled then is refunded.
std::weak_ptr<void> s_place; // of the latest purchase in this run

bool hasPlace(const Purchase& purchase) {
    if (purchase.skipsMission()) return CDataSave::getInstance()->getFixedIDMission(purchase.mission());
    return !purchase.names("GameReborn") || !s_place.expired();
}

// False: there is no place for it any more, and the gold comes back. `counted`: the player has the award.
bool deliver(const Purchase& purchase, bool counted) {
    CDataSave& save = *CDataSave::getInstance();
    const bool delivers = hasPlace(purchase);
    // For a price of 900 the refund is the award "Gold=900". With `counted` an ordinary award
    // isn't granted twice, but a mission still has to be skipped here.
    if (!delivers)
        save.playerGetAward("Gold=" + std::to_string(purchase.price), true, AwardFrom_PayWithGold);
    else if (purchase.skipsMission())
        save.skipMission(purchase.mission());
    else if (!counted)
        save.playerGetAward(purchase.text, false, AwardFrom_PayWithGold);
    return delivers;
}

void announce(const Purchase& purchase, const std::string& askedPrice, int balance) {
    if (!purchase.skipsMission()) {
        GameAnalyticsManager::getInstance()->addGoldEventWithPayfor(purchase.text, purchase.price);
        if (!purchase.names("GameReborn"))
            screens().showTip(DataMultiLanguage["common.purchase.success"].text);
    }
    StatisticManager::getInstance()->statisticGoldUse(purchase.text, askedPrice, balance);
    screens().showConsumeLayer(ConsumeState_Done);
    dk::MessageBase success = dk::MessageBase::owning(Msg_ConsumeGoldSuccess, purchase.text);
    dk::MessageCenter::getInstance()->postMessage(Msg_ConsumeGoldSuccess, &success);
}

void recordMilestones(const Purchase& purchase) {
    BrivaneAdjustManager::getInstance()->recordGoldConsumeSuccess(purchase.price);
    BrivaneFirebaseManager::getInstance()->recordGoldConsumeSuccess(purchase.price);
    if (!purchase.names("Goods")) return;
    const int bought = CDataSave::getInstance()->addFixedTypeCountTimes(Counter_GoldItems, 1);
    BrivaneAdjustManager::getInstance()->recordGoldBuyItemTimes(bought);
    BrivaneFirebaseManager::getInstance()->recordGoldBuyItemTimes(bought);
}

} // namespace

void ServerDataManager::requestConsumeGold(int gold, const std::string& payfor,
                                           const std::shared_ptr<void>& place) {
    const bool first = idle(RequestNet_ConsumeGold);
    if (first && GoldPayment::unanswered())
        return coverScreen(NotSent); // until it is known what became of it
    if (first) {
        // Written before the request goes out, so that a run that ends before the answer leaves a
        // trace for settlePayment.
        GoldPayment{payfor, gold}.note();
        // Held until the program ends, so a purchase made without a place doesn't expire in this
        // run.
        static const std::shared_ptr<void> s_lasting = std::make_shared<bool>();
        s_place = place ? place : s_lasting;
    }
    const int result =
        requestNetData(RequestNet_ConsumeGold, {{"gold", std::to_string(gold)}, {"payfor", payfor}});
    // Nothing was sent, so nothing can have been charged. If an earlier request is still under
    // way, the note belongs to that one and stays.
    if (first && result != Sent) GoldPayment::forget();
    coverScreen(result);
}

void NetDataShop::handleDataConsumeGold(const RequestProperty* request, const MessageHttp* message) {
    const engine::json::Misfits misfits;
    const ServerReply reply(message);
    const bool spent = reply.says(kSpent, "code");
    const std::optional<int> balance = reply.integer("gold");
    const Purchase purchase{reply.text("payfor").value_or(""), reply.integer("price").value_or(0)};
    // A missing balance counts as 0 and passes, a negative one doesn't. The note stays for
    // settlePayment if the reply has misfits, or is unreadable and no verdict.
    if (!reply.readable() || misfits.any() || balance.value_or(0) < 0) {
        if (reply.readable())
            GoodsDoubt::getInstance()->raise();
        else if (reply.isVerdict())
            GoldPayment::forget();
        return screens().showConsumeLayer(ConsumeState_StoreUnavailable);
    }

    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    if (balance) save.goodsDataSyncWithGold(*balance); // a refusal tells it too
    if (ServerDataManager::getInstance()->mayBeOutdated()) GoodsDoubt::getInstance()->raise();
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
    const bool delivered = spent && deliver(purchase, false);
    GoldPayment::forget();
    if (!whole.commit() || !delivered) return screens().showConsumeLayer(ConsumeState_StoreUnavailable);

    // extraData1 is the "gold" sent with the request, which the request table keeps for the reply.
    announce(purchase, request->extraData1, balance.value_or(0));
    recordMilestones(purchase);
}

bool NetDataShop::settlePayment() {
    const std::optional<GoldPayment> payment = GoldPayment::unanswered();
    if (!payment) return true;
    const Purchase purchase{payment->purpose, payment->price};
    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    GoldPayment::forget();
    // If the gold was never taken, the note just goes and nothing is delivered. That too is
    // settled, so the result is true.
    const bool delivered = payment->isCharged() && deliver(purchase, true);
    if (!whole.commit()) return false;
    if (!delivered) return true;

    // There is no reply to tell the asked price or the balance, so the noted price and the counted
    // gold take their place.
    announce(purchase, std::to_string(purchase.price), save.getPlayerGold());
    recordMilestones(purchase);
    return true;
}
