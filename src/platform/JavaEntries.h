#pragma once

#include <string>

// What the app's Java side tells the game. Java's own functions (JniExports.cpp) convert their arguments
// and call these, and so do tests.
//
// They may come at any time after the library is loaded, on any thread. Three things are done when they
// return: a paid receipt is on disk, the play time is saved, the identity is answered. All else is handed
// to the game thread, in order.
//
// The stores do not agree on the order of their arguments: Google Play names the product first, the
// others the order.
namespace JavaEntries {

// AppActivity
void broadcastNotification(std::string name);
std::string GetOpenUUID();
void OpenQuitButtonExitGame();
void PurchaseSuccessTaVik(std::string orderId, std::string identifier);
void PurchaseFailedTaVik(std::string, std::string, std::string);
void ExchangeSuccessTaVik(std::string code, std::string productId);
void ExchangeFailedTaVik(std::string code, std::string message);

// org/IapGooglePlay
void PurchaseSuccess(std::string identifier, std::string orderId, std::string receipt);
void PurchaseFailed(std::string identifier, int code, std::string message);
void RestoreSuccess(std::string identifier, std::string orderId, std::string receipt);
void RestoreFaild();
void UpdateToken(std::string identifier, std::string token);
void HoldonRecover();
void RequestProductSuccess();

// org/IapShareIt
void PurchaseSuccessShareIt(std::string orderId, std::string identifier);
void PurchaseFailedShareIt(std::string, std::string, std::string);

// org/IapAmazon
void NativeReturnUserIdAmazon(std::string userId, int value);
void NativePurchaseSuccessAmazon(std::string orderId, std::string identifier, std::string userId,
                                 std::string receipt, int sandbox);
void NativePurchaseFailedAmazon(std::string, std::string);
void NativeRestoreSuccessAmazon(std::string orderId, std::string identifier, std::string userId,
                                std::string receipt, int sandbox);
void NativeRestoreFaildAmazon();

// org/IapAries
void CallbackCurrency(std::string channelName, std::string currency);
void PurchaseSuccessAries(std::string orderId, std::string identifier);
void PurchaseFailedAries(std::string, std::string, std::string);

// MyDeepLink, org/MyFirebase
void SetDeeplinkData(std::string code, std::string channel);
void FirebaseRemoteConfigCallback(std::string key, std::string value);

// EasyPluginFacebook
void LoginSuccess(std::string userId);
void LoginFailed(std::string message);
void LoginDidCancel();
void GetSelfDetailInfo(std::string json);
void GetFriendsList(std::string json);
void ShareDidSuccess();
void ShareDidFailed(std::string message);
void ShareDidCancel();

// MyAdMediation
void RecordDemandPartnerData(std::string adUnit, std::string partnerData);
void RecordAdIncomeInterstitial(double revenue);
void RecordAdIncomeRewardVideo(double revenue);
void RewardVideoonRewarded();
void RewardVideoPlayStart();
void RewardVideoClose();
void InterstitialDidDismissScreen();

} // namespace JavaEntries
