/*
 * Receives what Java reports and chooses the thread for it. Paid and restored orders go straight
 * to IapManager on the caller's thread, the identity and the play time are dealt with there too,
 * and most other reports become tasks for the game thread, by post, tell or tellSubscriptions.
 * Such a task outlives the call, so it holds copies of its arguments and looks up its manager when
 * it runs.
 */
#include "platform/JavaEntries.h"

#include "ads/AdsControler.h"
#include "ads/MyAdMediation.h"
#include "base/frame.h"
#include "base/log.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "net/ServerDataManager.h"
#include "platform/DeviceIdentity.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"
#include "store/SorbelSubscribeManager.h"

using engine::post;

namespace {

// Hands `operation` with its arguments to its room, on the game thread.
template <class Room, class... Parameters, class... Arguments>
void tell(void (Room::*operation)(Parameters...), Arguments... arguments) {
    // Parameters and arguments are two packs because their types may differ, such as a text copied
    // into the task and then passed as a const reference. getInstance is called inside the task,
    // thus on the game thread.
    post([=] { (Room::getInstance()->*operation)(arguments...); });
}

void tellSubscriptions(CSorbelSubscribeManager::Report report) {
    // The report gets its manager from whenLoaded, not by getInstance as in tell.
    post([=] { CSorbelSubscribeManager::whenLoaded(report); });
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
    // Not posted: the process may end before the game thread comes to it, and the time of this run
    // would be lost.
    StatisticManager::getInstance()->applicationDidEnterBackground();
}

void PurchaseSuccessTaVik(std::string orderId, std::string identifier) {
    // Called directly, like the other stores' successes, so that the receipt is kept before Java
    // hears that the call is over. A posted call could be lost with the process.
    store().purchaseSuccess_TaVik(orderId, identifier);
}

void PurchaseFailedTaVik(std::string a, std::string b, std::string c) {
    store().purchaseFailed_TaVik(a, b, c);
}

void ExchangeSuccessTaVik(std::string code, std::string productId) {
    // The fields and the screens are touched on the game thread, not on Java's. The code is
    // recorded first, then offered to the screens for a send after 3 seconds; if they don't take
    // it, the request goes out at once.
    post([=] {
        constexpr float kDelay = 3;
        DataExchangeCode.code = code;
        DataExchangeCode.partnerData = productId;
        CDataSave::getInstance()->recordExchangeCode(code, productId);
        // A player who isn't logged in tries the code again: the save knows that the partner has accepted it.
        if (!screens().delayTimeExchangeCode(code, kDelay))
            ServerDataManager::getInstance()->requestNetData(RequestNet_ExchangeCode, {{"code", code}});
    });
}

void ExchangeFailedTaVik(std::string code, std::string message) {
    post([=] {
        DataExchangeCode.code = code;
        DataExchangeCode.message = message;
        DataExchangeCode.state = StrDataExchangeCode::RefusedByPartner;
        // Sent last, as its receivers may read the fields set above.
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
    tellSubscriptions([=](CSorbelSubscribeManager& manager) { manager.setToken(identifier, token); });
}

void HoldonRecover() {
    // A static function needs no object, so it is posted as it is, without whenLoaded.
    post(CSorbelSubscribeManager::tryCheckAllAccountState);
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
    tellSubscriptions([=](CSorbelSubscribeManager& manager) { manager.setUserId(userId, value); });
}

void NativePurchaseSuccessAmazon(std::string orderId, std::string identifier, std::string userId,
                                 std::string receipt, int sandbox) {
    store().purchaseSuccess_Amazon(orderId, identifier, userId, receipt, sandbox);
}

void NativePurchaseFailedAmazon(std::string a, std::string b) {
    // The other stores' failures go to IapManager directly; this one takes the way over the game
    // thread.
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
        // Each field keeps the first value that isn't empty: after ("A", "") and then ("B", "x")
        // the code is A and the channel x.
        if (DataDeepLink.code.empty()) DataDeepLink.code = code;
        if (DataDeepLink.channel.empty()) DataDeepLink.channel = channel;
    });
}

void FirebaseRemoteConfigCallback(std::string key, std::string value) {
    post([=] { RemoteConfigManager::getInstance()->setRemoteConfigInfo(key, value); });
}

void LoginSuccess(std::string userId) {
    tell(&SorbelFacebookManager::loginSuccess, userId);
}

void LoginFailed(std::string message) {
    tell(&SorbelFacebookManager::loginFailed, message);
}

void LoginDidCancel() {
    tell(&SorbelFacebookManager::loginDidCancel);
}

void GetSelfDetailInfo(std::string json) {
    tell(&SorbelFacebookManager::getSelfDetailInfo, json);
}

void GetFriendsList(std::string json) {
    tell(&SorbelFacebookManager::getFriendsList, json);
}

void ShareDidSuccess() {
    tell(&SorbelFacebookManager::shareDidSuccess);
}

void ShareDidFailed(std::string message) {
    tell(&SorbelFacebookManager::shareDidFailed, message);
}

void ShareDidCancel() {
    tell(&SorbelFacebookManager::shareDidCancel);
}

void RecordDemandPartnerData(std::string adUnit, std::string partnerData) {
    // Java's ad class reports to two managers: partner data and income go to AdsControler, the
    // course of a video or interstitial to MyAdMediation.
    tell(&AdsControler::recordDemandPartnerData, adUnit, partnerData);
}

void RecordAdIncomeInterstitial(double revenue) {
    tell(&AdsControler::recordAdIncomeInterstitial, revenue);
}

void RecordAdIncomeRewardVideo(double revenue) {
    tell(&AdsControler::recordAdIncomeRewardVideo, revenue);
}

void RewardVideoonRewarded() {
    // A task of its own: the queue keeps Java's order, so a reward told before the close is also
    // handled before it.
    tell(&MyAdMediation::didRewardUserWithReward);
}

void RewardVideoPlayStart() {
    tell(&MyAdMediation::rewardVideoStartPlay);
}

void RewardVideoClose() {
    tell(&MyAdMediation::rewardVideoClose);
}

void InterstitialDidDismissScreen() {
    tell(&MyAdMediation::interstitialDidDismissScreen);
}

} // namespace JavaEntries
