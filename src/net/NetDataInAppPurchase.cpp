#include "net/NetDataInAppPurchase.h"

#include <algorithm>
#include <set>

#include "core/Constants.h"
#include "core/text/Text.h"
#include "events/EventJson.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataNoobPurchaseGift.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "storage/SaveCounters.h"
#include "storage/Transaction.h"
#include "store/IapLayer.h"
#include "store/ReportedReceipts.h"
#include "store/SorbelSubscribeManager.h"

namespace json = engine::json;

namespace {

constexpr char kAskLater[] = "errorcode 13010";
constexpr int kAskLaterSeconds = 62;
constexpr std::string_view kRejected[] = {"errorcode 13005", "errorcode 13006", "errorcode 13009"};

// The orders whose goods were granted in this run. A store may report one again, and until the next login the
// server can't tell that from a reply that was lost. Subscriptions are meant to be confirmed again.
std::set<std::string> s_bookedOrders;
// Those that may be booked on the server alone, since the answer was lost or the save has refused the goods.
std::set<std::string> s_unsettledOrders;

// What the answer to a purchase says of an event may be garbled, or older than a cycle that has begun since.
// The lists tell.
void readSoldEventsAnew() {
    ServerDataManager::getInstance()->noteSale();
    DataBaseList().walk([](StrDataBase* record) {
        if (record->followsSales()) GoodsDoubt::getInstance()->readAnew(*record);
    });
}

// The reply that says a receipt is good, and all that follows from it.
class VerifiedReceipt {
public:
    VerifiedReceipt(const RequestProperty& request, const ServerReply& reply);

    bool book(); // false when the save refuses: nothing was granted, and the receipt is still there
    void announce() const;
    void recordAnalytics() const;

private:
    bool isSubscription() const { return m_result.iapType == kSubscriptionType; }
    void grant();
    void followSubscription(bool sameBuyer) const;
    void tellEvents() const;
    void followFestivalOffer() const;
    void switchAdsOff() const;

    CDataSave& m_save = *CDataSave::getInstance();
    const RequestProperty& m_request;
    const ServerReply& m_reply;
    IapVerifyResult m_result;
    float m_price = 0;
    bool m_paid = false; // a new payment of a known price; not so a subscription that is confirmed again
};

VerifiedReceipt::VerifiedReceipt(const RequestProperty& request, const ServerReply& reply)
    : m_request(request)
    , m_reply(reply) {
    m_result.identifier = request.extraData2;
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(m_result.identifier);
    if (!product) return;
    m_result.iapType = product->type;
    m_result.iapId = product->id;
    m_price = product->price;
    m_paid = !isSubscription() || json::toInt(reply["is_first"], 1) != 0;
}

bool VerifiedReceipt::book() {
    Transaction whole(m_save.getSqliteDataSave());
    // After a switch of accounts the goods are the other player's, whose next login brings them.
    const bool sameBuyer = m_request.userId == m_save.getPlayerID();
    if (sameBuyer) grant();
    if (isSubscription()) followSubscription(sameBuyer);
    m_save.deleteFixedIapRecord(m_request.extraData1);
    if (m_paid) {
        m_save.addPurchaseSum(m_price);
        m_save.setHadRecharge();
    }
    if (sameBuyer) tellEvents();
    if (!whole.commit()) return false;

    // These live in memory alone, where a refused commit would not take them back.
    if (m_paid && !isSubscription()) {
        m_save.increaseIapTimes(m_result.identifier, 1);
        m_save.setPurchaseCount(wholeAmount(m_save.getPurchaseCount() + 1.0));
    }
    if (!isSubscription() && !m_request.extraData1.empty()) s_bookedOrders.insert(m_request.extraData1);
    followFestivalOffer();
    switchAdsOff();
    readSoldEventsAnew();
    // A balance that was heard since the lost answer may hold them already.
    if (s_unsettledOrders.contains(m_request.extraData1)) GoodsDoubt::getInstance()->raise();
    return true;
}

void VerifiedReceipt::grant() {
    m_result.awards = m_reply.text("goods").value_or("");
    m_save.playerGetAward(m_result.awards, false, AwardFrom_Purchase);
    const auto grantBonus = [this](const char* key, const std::string& source) {
        const std::string award = m_reply.text(key).value_or("");
        if (award.empty()) return;
        m_save.playerGetAward(award, false, source);
        m_result.awards += (m_result.awards.empty() ? "" : "+") + award; // a pig brings only its bonus
    };
    grantBonus("activity_get", AwardFrom_Purchase);
    grantBonus("extra", std::string(AwardFrom_Purchase) + "_extra");
}

void VerifiedReceipt::followSubscription(bool sameBuyer) const {
    CSorbelSubscribeManager& subscriptions = *CSorbelSubscribeManager::getInstance();
    const auto id = ESubscribeId(m_result.iapId);
    const std::optional<int> state = m_reply.integer("is_award_get");
    if (state && sameBuyer) subscriptions.setStateWithId(id, ESubscribeState(*state));
    const std::string original = json::toText(m_reply["original_transaction_id"]);
    if (!original.empty()) subscriptions.setTransactionId(id, original, m_request.userId);
}

// One pack is sold once only, whoever sold it. The list tells whether a new sale has begun since.
void endSaleOf(const std::string& identifier) {
    StrDataActivityFlippedGifts& once = DataActivityFlippedGifts;
    const IapConfigData* pack = CDataGame::getInstance()->getFixedTypeIDIapData(once.iap_type, once.iap_id);
    if (!pack || pack->identifier != identifier) return;
    once.reset();
    GoodsDoubt::getInstance()->readAnew(once);
}

void VerifiedReceipt::tellEvents() const {
    UserDataActivityPiggyBank::getInstance()->requestNet_Purchase(m_reply["piggybank"]);
    UserDataActivityEndlessTreasure::getInstance()->requestNet_Purchase(m_reply["endless_treasure"]);
    if (const auto cycle = m_reply.integer("sorbelpass_cycling"))
        UserDataActivitySorbelPass::getInstance()->requestNet_Purchase(*cycle);
    endSaleOf(m_result.identifier);
}

// A purchase of the festival offer moves it on to its next package.
void VerifiedReceipt::followFestivalOffer() const {
    const json::Value& next = m_reply["activity_three"];
    StrDataFestivalDiscount& offer = DataFestivalDiscount;
    readField(next, "packageLevel", offer.packageLevel);
    readField(next, "iap_type", offer.iap_type);
    readField(next, "iap_id", offer.iap_id);
    readField(next, "goods", offer.goods);
    readField(next, "discount", offer.discount);
}

void VerifiedReceipt::switchAdsOff() const {
    const auto subscribed = [](ESubscribeId id) {
        return CSorbelSubscribeManager::getInstance()->getState(id) != SubscribeState_None;
    };
    if (!m_paid && !subscribed(SubscribeId_1) && !subscribed(SubscribeId_2)) return;
    SGameSwitchData& switches = m_save.getGameSwitchData();
    switches.ads_banner = switches.ads_interstitial = switches.ads_native = false;
    switches.ads_gift = switches.ads_removeTips = false;
}

void VerifiedReceipt::announce() const {
    dk::MessageBase success = dk::MessageBase::owning(Msg_PurchaseSuccess, m_result);
    dk::MessageCenter::getInstance()->postMessage(Msg_PurchaseSuccess, &success);
    IapLayer::getInstance()->identifierVerifySuccess(m_result.identifier);
}

void VerifiedReceipt::recordAnalytics() const {
    if (!m_paid) return;
    BrivaneAdjustManager& adjust = *BrivaneAdjustManager::getInstance();
    BrivaneFirebaseManager& firebase = *BrivaneFirebaseManager::getInstance();
    if (isSubscription()) return firebase.recordIapSubscription();

    adjust.recordIapSuccess(m_price);
    DKFacebookEvent::IapSuccess(m_result.identifier, m_price);
    firebase.recordIapSuccess(m_price);
    const int purchases = m_save.addFixedTypeCountTimes(Counter_Purchases, 1);
    adjust.recordIapTimes(purchases);
    firebase.recordIapTimes(purchases);
    adjust.recordIapData(m_result.iapType, m_result.iapId);
    firebase.recordIapData(m_result.iapType, m_result.iapId);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_IAP, {m_result.iapType, m_result.iapId});
}

bool verifies(const ServerReply& reply, const std::string& identifier) {
    const auto textOrMissing = [&reply](const char* key) { return reply.textOrMissing(key); };
    const char* const texts[] = {"identifier", "goods", "activity_get", "extra"};
    return reply.readable() && std::ranges::all_of(texts, textOrMissing) &&
           reply.text("identifier").value_or(identifier) == identifier;
}

// A receipt that is neither rejected nor put off goes out again in its next turn.
void handleRefusal(const std::string& orderId, const std::string& identifier, const std::string& body) {
    if (body == kAskLater) return ServerDataManager::getInstance()->delayIapVerification(orderId);
    if (std::ranges::find(kRejected, body) == std::end(kRejected)) return;
    CDataSave::getInstance()->deleteFixedIapRecord(orderId);
    CSorbelSubscribeManager::getInstance()->refuseReceipt(identifier, orderId);
    if (!s_unsettledOrders.contains(orderId))
        return IapLayer::getInstance()->identifierVerifyRefused(identifier);

    // An earlier try got through, and the server takes the goods for delivered: they are in its counts.
    GoodsDoubt::getInstance()->raise();
    readSoldEventsAnew();
    endSaleOf(identifier);
    IapLayer::getInstance()->identifierVerifySuccess(identifier);
}

} // namespace

void ServerDataManager::iapVerification(const std::string& identifier, const std::string& transactionId,
                                        const std::string& receipt, const std::string& extras) {
    Parameters parameters{{"shop_version", Shop_Version},
                          {"identifier", identifier},
                          {"transaction_id", transactionId},
                          {"receipt", receipt}};
    if (currentIapChannel() != IapChannel::Amazon) parameters["sandbox"] = "0"; // Amazon's extras tell it
    std::vector<std::string> pieces;
    dk::split(extras, pieces, "&");
    for (const std::string& piece : pieces) {
        std::string key, value;
        dk::split(piece, key, value, "=");
        if (!key.empty()) parameters[key] = value;
    }
    requestNetData(RequestNet_IapVerification, &parameters);
}

void ServerDataManager::delayIapVerification(const std::string& transactionId) {
    m_delayedVerifications[transactionId] = kAskLaterSeconds;
}

void NetDataInAppPurchase::handleDataIapVerification(const RequestProperty* request,
                                                     const MessageHttp* message) {
    const std::string& identifier = request->extraData2;
    ReportedReceipts::moveIntoSave(); // or one that was verified from memory would come again
    if (s_bookedOrders.contains(request->extraData1)) {
        CDataSave::getInstance()->deleteFixedIapRecord(request->extraData1);
        return IapLayer::getInstance()->identifierVerifySuccess(identifier);
    }
    const ServerReply reply(message);
    VerifiedReceipt receipt(*request, reply);
    if (!verifies(reply, identifier) || !receipt.book()) {
        IapLayer::getInstance()->identifierVerifyFailed(identifier);
        if (reply.isVerdict() && !reply.readable())
            handleRefusal(request->extraData1, identifier, message->responseData);
        else
            s_unsettledOrders.insert(request->extraData1);
        return;
    }
    checkIapsWithPurchaseSum();
    receipt.announce();
    receipt.recordAnalytics();
}

void NetDataInAppPurchase::checkIapsWithPurchaseSum() {
    NetDataNoobPurchaseGift::checkEnable();
    UserDataActivityRebornPromotion::getInstance()->checkCurIapData();
}
