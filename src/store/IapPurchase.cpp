#include "store/IapManager.h"

#include <utility>

#include "base/clock.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/JavaSide.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "events/PurchaseNote.h"
#include "gamedata/DataGame.h"
#include "gamedata/Texts.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "social/AntiAddictionManager.h"
#include "storage/DataSave.h"
#include "store/IapLayer.h"

namespace {

#define TEXT "Ljava/lang/String;"

constexpr char GooglePlay[] = "org/IapGooglePlay";
constexpr char Amazon[] = "org/IapAmazon";

// What the game server gives a partner store's purchase on its way.
struct Order {
    std::string id;
    std::string token;
    std::string callbackUrl;
};

void show(IAPState state) {
    IapLayer::getInstance()->showIapLayer(state);
}

// Nobody would end the wait for a store that was never asked.
void callStore(IAPState meanwhile, const JavaMethod& method,
               std::vector<engine::JavaArgument> arguments = {}) {
    show(meanwhile);
    if (!method.call(std::move(arguments))) show(IAPState_StoreUnavailable);
}

// The reply calls purchase() again, with the order.
void requestOrder(RequestNetEnum kind, Parameters parameters) {
    const bool sent =
        ServerDataManager::getInstance()->requestNetData(kind, &parameters) == ServerDataManager::Sent;
    show(sent ? IAPState_WaitOrder : IAPState_AccountProblem);
}

void logPurchase(const char* channel, const IapConfigData& product, const std::string& more = "") {
    engine::logLine("++++++<%s>IapManager::purchase-->identifier=%s%s", channel, product.identifier.c_str(),
                    more.c_str());
}

std::string priceKey(const std::string& identifier) {
    return "StorePrice_" + identifier;
}

// Cut, not rounded, and in single precision: the stores compare it with the server's order.
int hundredths(float price) {
    const float amount = price * 100;
    return static_cast<int>(amount);
}

void purchase_android(const IapConfigData& product) {
    callStore(IAPState_WaitStore, {GooglePlay, "Purchase", "(" TEXT "I)V", "Purchase error"},
              {product.identifier, product.consumable});
}

void purchase_Amazon(const IapConfigData& product) {
    logPurchase("IAP_CHANNEL_AMAZON", product);
    callStore(IAPState_WaitStore, {Amazon, "Purchase", "(" TEXT ")V", "IapAmazon/Purchase 未找到"},
              {product.identifier});
}

void purchase_TaVik(const IapConfigData& product, const Order& order) {
    logPurchase("IAP_CHANNEL_TAVIK", product, "\tcustomOrderId=" + order.id);
    if (order.id.empty())
        return requestOrder(RequestNet_GetCustomOrderId, {{"identifier", product.identifier}});
    callStore(IAPState_HandedOver,
              {AppActivity, "Purchase_Tavik", "(" TEXT TEXT TEXT TEXT TEXT "II)V", "Purchase_Tavik 未找到"},
              {order.id, product.identifier, std::to_string(product.uuid),
               DataMultiLanguage[product.identifier + ".name"].text,
               DataMultiLanguage[product.identifier + ".desc"].text, static_cast<int>(product.price),
               CDataSave::getInstance()->getPlayerGold()});
}

void purchase_ShareIt(const IapConfigData& product, const Order& order) {
    const std::string token = order.token.empty() ? "" : "***"; // it authorises a payment
    logPurchase("IAP_CHANNEL_SHAREIT", product,
                "\tcustomOrderId=" + order.id + "\ttoken=" + token + "\tcallbackUrl=" + order.callbackUrl);
    if (order.id.empty())
        return requestOrder(RequestNet_ShareItToken,
                            {{"request_type", "create_order"}, {"identifier", product.identifier}});
    callStore(
        IAPState_HandedOver,
        {"org/IapShareIt", "Purchase", "(" TEXT TEXT TEXT TEXT TEXT TEXT "I)V", "IapShareIt/Purchase 未找到"},
        {order.id, std::string("Test_Subject"), product.identifier, CDataSave::getInstance()->getPlayerID(),
         order.token, order.callbackUrl, hundredths(product.price)});
}

void purchase_Aries(const IapConfigData& product, const Order& order) {
    logPurchase("IAP_CHANNEL_ARIES", product, "\tcustomOrderId=" + order.id);
    if (order.id.empty())
        return requestOrder(RequestNet_GetAriesIapOrder,
                            {{"request_type", "create_order"}, {"identifier", product.identifier}});
    callStore(IAPState_HandedOver,
              {"org/IapAries", "Purchase", "(" TEXT TEXT "I)V", "IapAries/Purchase 未找到"},
              {order.id, product.identifier, hundredths(product.price)});
}

} // namespace

void IapManager::purchase(const std::string& identifier, std::string customOrderId, std::string token,
                          std::string callbackUrl) {
    if (!screens().hasRoomToSave()) return show(IAPState_Idle); // what is paid could not be granted
    if (!PlatformInterface::nextWorkEnable()) return show(IAPState_StoreUnavailable);
    AntiAddictionManager& minors = *AntiAddictionManager::getInstance();
    if (const int price = minors.getPrice(identifier); !minors.checkCanPay(price))
        return minors.tipPlayExceed(price);
    if (CDataSave::getInstance()->checkIapRecordData(identifier)) return show(IAPState_SamePending);
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(identifier);
    if (!product) return show(IAPState_StoreUnavailable);

    m_begun[identifier] = engine::Clock::runTime();
    notePlayedLevel(identifier);
    const Order order{std::move(customOrderId), std::move(token), std::move(callbackUrl)};
    switch (currentIapChannel()) {
    case IapChannel::TaVik:
        return purchase_TaVik(*product, order);
    case IapChannel::Amazon:
        return purchase_Amazon(*product);
    case IapChannel::ShareIt:
        return purchase_ShareIt(*product, order);
    case IapChannel::AriesAha:
    case IapChannel::AriesPs:
        return purchase_Aries(*product, order);
    default:
        return purchase_android(*product);
    }
}

bool IapManager::begunSince(double runTime, const std::string& identifier) const {
    const auto found = m_begun.find(identifier);
    return found != m_begun.end() && found->second >= runTime;
}

bool IapManager::canRestore() {
    return currentIapChannel() == IapChannel::GooglePlay || currentIapChannel() == IapChannel::Amazon;
}

void IapManager::restorePurchase() {
    const int channel = currentIapChannel();
    m_begun[""] = engine::Clock::runTime();
    if (!PlatformInterface::nextWorkEnable())
        show(IAPState_StoreUnavailable);
    else if (channel == IapChannel::GooglePlay)
        callStore(IAPState_WaitStore, {GooglePlay, "restorePurchase", "()V", "restorePurchase 未找到"});
    else if (channel == IapChannel::Amazon)
        callStore(IAPState_WaitStore, {Amazon, "RestorePurchase", "()V", "RestorePurchase 未找到"});
    else
        show(IAPState_StoreUnavailable);
}

void IapManager::breakPlaying() {
    IapLayer::getInstance()->endHandOver();
    if (currentIapChannel() == IapChannel::GooglePlay)
        JavaMethod{GooglePlay, "breakPlaying", "()V", "breakPlaying 未找到"}.call();
}

void IapManager::requestProducts() {
    if (currentIapChannel() != IapChannel::GooglePlay) return;
    JavaMethod{GooglePlay, "RequestProducts", "(Ljava/lang/Object;)V", "RequestProducts 未找到"}.call(
        {CDataGame::getInstance()->getTotalIapIdentifier(false)});
}

std::string IapManager::getLocalizePrice(const std::string& identifier) {
    return JavaMethod{GooglePlay, "GetLocalizePrice", "(" TEXT ")" TEXT, "GetLocalizePrice 未找到"}.text(
        {identifier});
}

void IapManager::setLocalizePrice() {
    bool changed = false;
    for (IapConfigData& product : CDataGame::getInstance()->getTotalIapData(false)) {
        const std::string price = getLocalizePrice(product.identifier);
        if (price.empty()) continue;
        if (price != knownPrice(product.identifier))
            engine::Settings::setText(priceKey(product.identifier), price);
        changed |= std::exchange(product.priceText, price) != price;
    }
    if (changed) dk::post(Msg_GetIapConfig);
}

std::string IapManager::knownPrice(const std::string& identifier) {
    return engine::Settings::getText(priceKey(identifier));
}
