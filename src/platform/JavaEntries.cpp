#include "platform/JavaEntries.h"

#include "ads/AdsControler.h"
#include "base/frame.h"
#include "base/log.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "platform/DeviceIdentity.h"
#include "platform/JavaReceivers.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"

using engine::post;

namespace {

// Hands `operation` with its arguments to the room that takes such reports.
template <class Room, class... Parameters, class... Arguments>
void tell(void (Room::*operation)(Parameters...), Arguments... arguments) {
    post([=] { Receiver<Room>::tell([=](Room& room) { (room.*operation)(arguments...); }); });
}

IapManager& store() {
    return *IapManager::getInstance();
}

} // namespace

namespace JavaEntries {

void broadcastNotification(std::string name) {
    engine::logLine("postMessage = %s", name.c_str());
    post([=] { dk::MessageCenter::getInstance()->postMessage(name); });
}

std::string GetOpenUUID() {
    return DKCountly::getOpenUDID();
}

void OpenQuitButtonExitGame() {
    StatisticManager::getInstance()->applicationDidEnterBackground();
}

void PurchaseSuccessTaVik(std::string orderId, std::string identifier) {
    store().purchaseSuccess_TaVik(orderId, identifier);
}

void PurchaseFailedTaVik(std::string a, std::string b, std::string c) {
    store().purchaseFailed_TaVik(a, b, c);
}

void ExchangeSuccessTaVik(std::string code, std::string productId) {
    post([=] {
        constexpr float kDelay = 3;
        DataExchangeCode.code = code;
        DataExchangeCode.partnerData = productId;
        CDataSave::getInstance()->recordExchangeCode(code, productId);
        // Without the map the code waits in the save, where the next try finds it.
        if (auto* map = Receiver<ExchangeCodeSender>::get()) map->delayTimeExchangeCode(code, kDelay);
    });
}

void ExchangeFailedTaVik(std::string code, std::string message) {
    post([=] {
        constexpr int kRefusedByPartner = 2;
        DataExchangeCode.code = code;
        DataExchangeCode.message = message;
        DataExchangeCode.state = kRefusedByPartner;
        dk::MessageCenter::getInstance()->postMessage(Msg_ExchangeCodeResult);
    });
}

void PurchaseSuccess(std::string identifier, std::string orderId, std::string receipt) {
    store().purchaseSuccess_android(identifier, orderId, receipt);
}

void PurchaseFailed(std::string identifier, int code, std::string message) {
    store().purchaseFailed_android(identifier, code, message);
}

void RestoreSuccess(std::string identifier, std::string orderId, std::string receipt) {
    store().restoreSuccess_android(identifier, orderId, receipt);
}

void RestoreFaild() {
    store().restoreFaild_android();
}

void UpdateToken(std::string identifier, std::string token) {
    tell(&SubscriptionReports::setToken, identifier, token);
}

void HoldonRecover() {
    tell(&SubscriptionReports::tryCheckAllAccountState);
}

void RequestProductSuccess() {
    engine::logLine("RequestProductSuccess");
    post([] { store().setLocalizePrice(); });
}

void PurchaseSuccessShareIt(std::string orderId, std::string identifier) {
    store().purchaseSuccess_ShareIt(orderId, identifier);
}

void PurchaseFailedShareIt(std::string a, std::string b, std::string c) {
    store().purchaseFailed_ShareIt(a, b, c);
}

void NativeReturnUserIdAmazon(std::string userId, int value) {
    tell(&SubscriptionReports::setUserId, userId, value);
}

void NativePurchaseSuccessAmazon(std::string orderId, std::string identifier, std::string userId,
                                 std::string receipt, int sandbox) {
    store().purchaseSuccess_Amazon(orderId, identifier, userId, receipt, sandbox);
}

void NativePurchaseFailedAmazon(std::string a, std::string b) {
    post([=] { store().purchaseFailed_Amazon(a, b); });
}

void NativeRestoreSuccessAmazon(std::string orderId, std::string identifier, std::string userId,
                                std::string receipt, int sandbox) {
    store().restoreSuccess_Amazon(orderId, identifier, userId, receipt, sandbox);
}

void NativeRestoreFaildAmazon() {
    store().restoreFaild_Amazon();
}

void CallbackCurrency(std::string channelName, std::string currency) {
    post([=] { CDataGame::getInstance()->updatePrices(channelName, currency); });
}

void PurchaseSuccessAries(std::string orderId, std::string identifier) {
    store().purchaseSuccess_Aries(orderId, identifier);
}

void PurchaseFailedAries(std::string a, std::string b, std::string c) {
    store().purchaseFailed_Aries(a, b, c);
}

void SetDeeplinkData(std::string code, std::string channel) {
    post([=] {
        if (DataDeepLink.code.empty()) DataDeepLink.code = code;
        if (DataDeepLink.channel.empty()) DataDeepLink.channel = channel;
    });
}

void FirebaseRemoteConfigCallback(std::string key, std::string value) {
    post([=] { RemoteConfigManager::getInstance()->setRemoteConfigInfo(key, value); });
}

void LoginSuccess(std::string userId) {
    tell(&FacebookReports::loginSuccess, userId);
}

void LoginFailed(std::string message) {
    tell(&FacebookReports::loginFailed, message);
}

void LoginDidCancel() {
    tell(&FacebookReports::loginDidCancel);
}

void GetSelfDetailInfo(std::string json) {
    tell(&FacebookReports::getSelfDetailInfo, json);
}

void GetFriendsList(std::string json) {
    tell(&FacebookReports::getFriendsList, json);
}

void ShareDidSuccess() {
    tell(&FacebookReports::shareDidSuccess);
}

void ShareDidFailed(std::string message) {
    tell(&FacebookReports::shareDidFailed, message);
}

void ShareDidCancel() {
    tell(&FacebookReports::shareDidCancel);
}

void RecordDemandPartnerData(std::string adUnit, std::string partnerData) {
    tell(&AdReports::recordDemandPartnerData, adUnit, partnerData);
}

void RecordAdIncomeInterstitial(double revenue) {
    post([=] { AdsControler::getInstance()->recordAdIncomeInterstitial(revenue); });
}

void RecordAdIncomeRewardVideo(double revenue) {
    post([=] { AdsControler::getInstance()->recordAdIncomeRewardVideo(revenue); });
}

void RewardVideoonRewarded() {
    tell(&AdReports::didRewardUserWithReward);
}

void RewardVideoPlayStart() {
    tell(&AdReports::rewardVideoStartPlay);
}

void RewardVideoClose() {
    tell(&AdReports::rewardVideoClose);
}

void InterstitialDidDismissScreen() {
    tell(&AdReports::interstitialDidDismissScreen);
}

} // namespace JavaEntries
