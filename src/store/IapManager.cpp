#include "store/IapManager.h"

#include "base/frame.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "store/IapLayer.h"
#include "store/ReportedReceipts.h"
#include "store/SorbelSubscribeManager.h"

namespace {

enum class Revenue { None, BeforeOverlay, AfterMessage }; // when the analytics service hears of it

IapLayer& overlay() {
    return *IapLayer::getInstance();
}

// Without `begun` in this run the player does something else meanwhile, and may not even be logged in.
void showVerifying(const std::string& identifier, const std::string& begun) {
    if (!IapManager::getInstance()->begunSince(0, begun)) return;
    overlay().showIapLayer(IAPState_StoreAnswered);
    overlay().identifierVerifying(identifier);
}

void tellPurchase(const std::string& identifier, const std::string& receipt, Revenue revenue) {
    // A product that the catalogue no longer has counts as free.
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(identifier);
    const float price = product ? product->price : 0;
    const auto tellRevenue = [&](Revenue now) {
        if (revenue == now)
            GameAnalyticsManager::getInstance()->addBusinessEventWithCurrency(identifier, price, receipt);
    };
    tellRevenue(Revenue::BeforeOverlay);
    showVerifying(identifier, identifier);
    auto message = dk::MessageBase::owning(Msg_PurchaseSuccessSDK, identifier);
    dk::MessageCenter::getInstance()->postMessage(Msg_PurchaseSuccessSDK, &message);
    tellRevenue(Revenue::AfterMessage);
    StatisticManager::getInstance()->statisticIapSuccess(identifier, false, price, Play_StageType,
                                                         Play_LevelID);
}

void purchaseSucceeded(const ReportedReceipt& receipt, Revenue revenue) {
    ReportedReceipts::add(receipt);
    engine::post([receipt, revenue] {
        ReportedReceipts::moveIntoSave();
        tellPurchase(receipt.identifier, receipt.receipt, revenue);
    });
}

void restoreSucceeded(const ReportedReceipt& receipt, const char* message) {
    if (receipt.identifier.empty()) return;
    ReportedReceipts::add(receipt);
    engine::post([receipt, message] {
        ReportedReceipts::moveIntoSave();
        CSorbelSubscribeManager::whenLoaded([receipt](CSorbelSubscribeManager& subscriptions) {
            subscriptions.restoreTransactionId(receipt.identifier, receipt.orderId);
        });
        showVerifying(receipt.identifier, "");
        if (message) dk::post(message);
    });
}

void failed(IAPState state, const char* message = nullptr) {
    engine::post([state, message] {
        overlay().showIapLayer(state);
        if (message) dk::post(message);
    });
}

void restoreFailed() {
    engine::post([] {
        if (overlay().getState() == IAPState_WaitStore) overlay().showIapLayer(IAPState_Idle);
        dk::post(Msg_RestoreFaild);
    });
}

// Google Play leaves it out for some test purchases; receipts are told apart by it.
std::string someOrderId(const std::string& orderId) {
    return orderId.empty() ? "Random." + dk::randStr(32) : orderId;
}

std::string amazonData(const std::string& userId, int sandbox) {
    return "&amazonId=" + userId + "&sandbox=" + std::to_string(sandbox);
}

} // namespace

IapManager* IapManager::getInstance() {
    static auto* manager = new IapManager();
    return manager;
}

void IapManager::purchaseSuccess_android(std::string identifier, std::string orderId, std::string receipt) {
    purchaseSucceeded({someOrderId(orderId), identifier, receipt, ""}, Revenue::BeforeOverlay);
}

void IapManager::purchaseFailed_android(std::string, int code, std::string) {
    constexpr int kCancelled = 1;
    failed(code == kCancelled ? IAPState_Cancelled : IAPState_AccountProblem, Msg_PurchaseFailureSDK);
}

void IapManager::restoreSuccess_android(std::string identifier, std::string orderId, std::string receipt) {
    restoreSucceeded({someOrderId(orderId), identifier, receipt, ""}, Msg_RestoreSuccess);
}

void IapManager::restoreFaild_android() {
    restoreFailed();
}

void IapManager::purchaseSuccess_TaVik(std::string orderId, std::string identifier) {
    purchaseSucceeded({orderId, identifier, "", ""}, Revenue::None);
}

void IapManager::purchaseFailed_TaVik(std::string, std::string, std::string) {
    failed(IAPState_StoreUnavailable);
}

void IapManager::purchaseSuccess_ShareIt(std::string orderId, std::string identifier) {
    purchaseSucceeded({orderId, identifier, "", ""}, Revenue::AfterMessage);
}

void IapManager::purchaseFailed_ShareIt(std::string, std::string, std::string) {
    failed(IAPState_StoreUnavailable);
}

void IapManager::purchaseSuccess_Aries(std::string orderId, std::string identifier) {
    purchaseSucceeded({orderId, identifier, "", ""}, Revenue::AfterMessage);
}

void IapManager::purchaseFailed_Aries(std::string, std::string, std::string) {
    failed(IAPState_StoreUnavailable);
}

void IapManager::purchaseSuccess_Amazon(std::string orderId, std::string identifier, std::string userId,
                                        std::string receipt, int sandbox) {
    purchaseSucceeded({orderId, identifier, receipt, amazonData(userId, sandbox)}, Revenue::AfterMessage);
}

void IapManager::purchaseFailed_Amazon(std::string, std::string) {
    failed(IAPState_AccountProblem, Msg_PurchaseFailureSDK);
}

void IapManager::restoreSuccess_Amazon(std::string orderId, std::string identifier, std::string userId,
                                       std::string receipt, int sandbox) {
    restoreSucceeded({orderId, identifier, receipt, amazonData(userId, sandbox)}, nullptr);
}

void IapManager::restoreFaild_Amazon() {
    restoreFailed();
}
