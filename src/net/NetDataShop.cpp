#include "net/NetDataShop.h"

#include "core/Constants.h"
#include "core/Screens.h"
#include "core/text/CommonHelper.h"
#include "core/text/Text.h"
#include "gamedata/Texts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

namespace {

constexpr int kSpent = 10000;        // "code"
constexpr int kItemsBoughtCount = 3; // the save's counter

// What the gold was for: an award, "GameReborn" or "SkipMission_12".
struct Purchase {
    std::string text;
    int price = 0;

    bool names(const char* part) const { return text.find(part) != std::string::npos; }
    bool skipsMission() const { return names("SkipMission"); }
};

void deliver(const Purchase& purchase) {
    CDataSave& save = *CDataSave::getInstance();
    if (purchase.skipsMission()) {
        std::string word, mission;
        dk::split(purchase.text, word, mission, "_");
        save.skipMission(Common::CommonHelper::String2Int(mission));
    } else {
        save.playerGetAward(purchase.text, false, AwardFrom_PayWithGold);
    }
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
    const int bought = CDataSave::getInstance()->addFixedTypeCountTimes(kItemsBoughtCount, 1);
    BrivaneAdjustManager::getInstance()->recordGoldBuyItemTimes(bought);
    BrivaneFirebaseManager::getInstance()->recordGoldBuyItemTimes(bought);
}

} // namespace

void ServerDataManager::requestConsumeGold(int gold, const std::string& payfor) {
    coverScreen(requestNetData(RequestNet_ConsumeGold, {{"gold", std::to_string(gold)}, {"payfor", payfor}}));
}

void NetDataShop::handleDataConsumeGold(const RequestProperty* request, const MessageHttp* message) {
    const ServerReply reply(message);
    const std::optional<int> balance = reply.integer("gold");
    const bool badBalance = reply.has("gold") && balance.value_or(-1) < 0;
    if (!reply.readable() || badBalance || !reply.textOrMissing("payfor"))
        return screens().showConsumeLayer(ConsumeState_StoreUnavailable);

    const bool spent = reply.says(kSpent, "code");
    const Purchase purchase{reply.text("payfor").value_or(""), reply.integer("price").value_or(0)};
    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    if (balance) save.goodsDataSyncWithGold(*balance); // a refusal tells it too
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
    if (spent) deliver(purchase);
    if (!whole.commit() || !spent) return screens().showConsumeLayer(ConsumeState_StoreUnavailable);

    announce(purchase, request->extraData1, balance.value_or(0));
    recordMilestones(purchase);
}
