/*
 * Holds the coin shop's state in the global DataActivityMoment, answers which coin screens may
 * open, and handles the shop's requests and replies. An event entry goes to parseActivityData,
 * which empties both lists and asks for the goods at once; the player's records wait until
 * requestMyGiftData is called. A reply handler updates the shop first and posts its message last,
 * so listeners find the new state. An exchange is charged when its reply is accepted, not when the
 * request goes out.
 */
#include "events/coins/UserDataActivityMoment.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventTime.h"
#include "events/coins/SorbelCoins.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "gamedata/DataGame.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

StrDataActivityMoment DataActivityMoment;

namespace {

using engine::Settings;

// These keys name flags kept in Settings. Under a changed key an already stored flag would no
// longer be found.
constexpr char kAgreementPosted[] = "UserDataActivityMoment_POST_AGREEMENT_LAYER";
constexpr char kConsentGiven[] = "UserDataActivityMoment_CONSENT_AGREEMENTED";
constexpr char kCoinScreenShown[] = "UserDataActivityMoment_SHOWED_MOMENT_LAYER";
constexpr int kAppleStore = 0, kGooglePlay = 1, kAmazon = 2;

StrDataActivityMoment& shop = DataActivityMoment;

// Consent is wanted on Amazon and on every channel number other than 0 and 1, so a newly added
// store falls under it too.
bool storeWantsConsent() {
    const int channel = currentIapChannel();
    return channel != kAppleStore && channel != kGooglePlay;
}

// openLevel is 0 until an entry brings one, and until then a level from 0 up passes.
bool levelReached() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= shop.openLevel;
}

// The state tells a screen whether an answer can still come. The parsers replace Asked with
// Received once the list is there.
StrDataActivityMoment::ListState askForList(RequestNetEnum kind, const char* type) {
    return sendEventRequest(kind, {{"request_type", type}}) ? shop.Asked : shop.NotSent;
}

// Reads what goods and records share. The id, the counts and the tag are read for the goods list
// alone, so a record from the server keeps their defaults.
MomentGoodsInfo readGood(const rapidjson::Value& element) {
    MomentGoodsInfo good;
    readField(element, "goods_icon", good.icon);
    readField(element, "goods_name", good.name);
    readField(element, "goods_desc", good.desc);
    readField(element, "sorbelcoin_price", good.price);
    return good;
}

// The record is taken by value, so the voucher's fields go into a copy and the good in the shop's
// list stays as it was.
MomentGoodsInfo withVoucher(MomentGoodsInfo record, const rapidjson::Value& voucher) {
    readField(voucher, "term_valid", record.termValid);
    readField(voucher, "exchange_date", record.exchangeDate);
    readField(voucher, "reward_url", record.rewardUrl);
    return record;
}

// The server has booked it. Even when the list has changed meanwhile, the player must get the voucher.
void bookExchange(const rapidjson::Value& reply) {
    int price = 0;
    readField(reply, "sorbelcoin_price", price);
    MomentGoodsInfo* good = shop.chosenGood();
    // Counts up to the total and no further: 4 of 5 becomes 5 of 5, then isSoldOut holds and the
    // count stays.
    if (good && !good->isSoldOut()) ++good->exchangeNum;
    // Goes in at the front to keep the newest first. If no good is chosen any more, the record
    // still holds the price and the voucher from the reply.
    shop.exchangeRecords.insert(shop.exchangeRecords.begin(),
                                withVoucher(good ? *good : MomentGoodsInfo{.price = price}, reply));

    Transaction whole(CDataSave::getInstance()->getSqliteDataSave());
    // Spends the price that the server booked, which need not be the one in the list shown.
    spendSorbelCoins(price, "exchange_goods");
    whole.commit();
}

} // namespace

// The task record's cycling is -1 until the server's tasks have been read.
bool UserDataActivityMoment::checkShowIcon() const {
    return DataActivitySorbelCoinTask.cycling >= 0;
}

// Apple and Google pass at once. Elsewhere the player must have agreed and the coin tasks must be
// known.
bool UserDataActivityMoment::checkConsentAgreement() const {
    return !storeWantsConsent() || (Settings::getBool(kConsentGiven) && checkShowIcon());
}

// On Amazon consent opens the coins below the level too. With openLevel 20 and a player at 12,
// Google stays locked, while Amazon opens once consent is given and the tasks are known.
bool UserDataActivityMoment::checkLock() const {
    return !levelReached() && !(currentIapChannel() == kAmazon && checkConsentAgreement());
}

bool UserDataActivityMoment::checkShowedMomentLayer() const {
    return Settings::getBool(kCoinScreenShown);
}

// Holds until recordPostAgreementLayer sets the flag, so the agreement is offered by itself just
// once.
bool UserDataActivityMoment::checkPostAgreementLayer() const {
    return storeWantsConsent() && !Settings::getBool(kAgreementPosted) && levelReached() && checkShowIcon();
}

bool UserDataActivityMoment::checkPostMomentLayer() const {
    return currentIapChannel() != kAmazon && !checkShowedMomentLayer() && levelReached() && checkShowIcon();
}

bool UserDataActivityMoment::checkShowSweetGift() const {
    return secondsLeft(shop.countdownId) > 0 && levelReached();
}

void UserDataActivityMoment::recordPostAgreementLayer() {
    Settings::setBool(kAgreementPosted, true);
}

void UserDataActivityMoment::recordOnsentAgreement() {
    Settings::setBool(kConsentGiven, true);
}

void UserDataActivityMoment::recordShowedMomentLayer() {
    Settings::setBool(kCoinScreenShown, true);
}

// goodsListState needs no reset here, since requestSweetGift sets it at the end. recordsState
// does, as nothing asks for the records yet.
void UserDataActivityMoment::parseActivityData(const rapidjson::Value& entry) {
    shop.goodsList.clear();
    shop.exchangeRecords.clear();
    shop.recordsState = shop.NeverAsked;
    // An entry without a deadline leaves the running countdown alone.
    if (int seconds = 0; readField(entry, "deadline", seconds))
        startEventCountdown(shop.countdownId, seconds);
    readField(entry, "startDate", shop.startDate);
    readField(entry, "endDate", shop.endDate);
    readField(entry, "open_level", shop.openLevel);
    requestSweetGift();
}

void UserDataActivityMoment::requestSweetGift() {
    shop.goodsListState = askForList(RequestNet_Moment_GetSweetGift, "getGoodsInfo");
}

void UserDataActivityMoment::requestMyGiftData() {
    shop.recordsState = askForList(RequestNet_Moment_GetMyGift, "getExchangeRecord");
}

bool UserDataActivityMoment::exchangeGoods(int id, const std::string& email) {
    return sendEventRequest(RequestNet_Moment_ExchangeGoods,
                            {{"request_type", "exchangeGoods"}, {"id_shop", id}, {"email", email}});
}

void UserDataActivityMoment::requestNetMoment_GetSweetGift(const RequestProperty*,
                                                           const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.saysOrOmits(0)) parseActivityDataSweetGift(reply.root());
    reply.post(Msg_Moment_GetSweetGift, reply.saysOrOmits(0));
}

void UserDataActivityMoment::parseActivityDataSweetGift(const rapidjson::Value& reply) {
    // Without an array the known goods stay and the state isn't set to Received. An empty array
    // does count: it empties the shop.
    if (!engine::json::member(reply, "shopInfo").IsArray()) return;
    shop.goodsList.clear();
    for (const rapidjson::Value& element : elementsOf(reply, "shopInfo")) {
        MomentGoodsInfo& good = shop.goodsList.emplace_back(readGood(element));
        readField(element, "id", good.id);
        readField(element, "total_num", good.totalNum);
        readField(element, "exchange_num", good.exchangeNum);
        readField(element, "tag", good.tag);
    }
    shop.goodsListState = shop.Received;
}

void UserDataActivityMoment::requestNetMoment_GetMyGift(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.saysOrOmits(0)) parseActivityDataMyGift(reply.root());
    reply.post(Msg_Moment_GetMyGift, reply.saysOrOmits(0));
}

void UserDataActivityMoment::parseActivityDataMyGift(const rapidjson::Value& reply) {
    if (!engine::json::member(reply, "data").IsArray()) return;
    shop.exchangeRecords.clear();
    for (const rapidjson::Value& element : elementsOf(reply, "data"))
        shop.exchangeRecords.push_back(withVoucher(readGood(element), element));
    shop.recordsState = shop.Received;
}

void UserDataActivityMoment::requestNetMoment_ExchangeGoods(const RequestProperty*,
                                                            const MessageHttp* message) {
    const ServerReply reply(message);
    // Set before the message is posted, so that a listener can tell the reasons for a failure
    // apart.
    shop.exchangeResult = reply.result(0).value_or(-1);
    if (reply.saysOrOmits(0)) {
        bookExchange(reply.root());
    } else if (shop.exchangeResult == shop.kSoldOut) {
        // The server knows of exchanges that this list has missed. A good at 7 of 10 becomes 10 of
        // 10, which makes isSoldOut true.
        if (MomentGoodsInfo* good = shop.chosenGood()) good->exchangeNum = good->totalNum;
    } else if (shop.exchangeResult == shop.kExchangeClosed) {
        // Drops the countdown that checkShowSweetGift asks about.
        TimeRecover::getInstance()->removeRecover(shop.countdownId);
    }
    reply.post(Msg_Moment_ExchangeGoods, reply.saysOrOmits(0));
}
