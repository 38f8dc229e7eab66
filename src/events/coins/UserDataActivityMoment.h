#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

// A good of the exchange shop, or one exchange that the player has made.
struct MomentGoodsInfo {
    int id = 0;
    std::string icon;
    std::string name; // text key
    std::string desc;
    int price = 0; // coins
    int totalNum = 0;
    int exchangeNum = 0;
    int tag = 0; // 1 new, 2 hot
    std::string termValid;
    std::string exchangeDate;
    std::string rewardUrl; // where the player redeems it

    bool isSoldOut() const { return exchangeNum >= totalNum; }
};

class StrDataActivityMoment : public EventRecord<StrDataActivityMoment> {
public:
    enum ListState { NeverAsked, Asked, NotSent, Received };
    static constexpr int kExchangeClosed = 320000, kSoldOut = 320002; // results

    MomentGoodsInfo* chosenGood() { // null while the index names none
        return chosenGoodsIndex >= 0 && chosenGoodsIndex < int(goodsList.size())
                   ? &goodsList[chosenGoodsIndex]
                   : nullptr;
    }

    int countdownId = 0;
    int openLevel = 0;
    std::string startDate;
    std::string endDate;
    std::vector<MomentGoodsInfo> goodsList;
    std::vector<MomentGoodsInfo> exchangeRecords; // newest first
    int chosenGoodsIndex = -1;                    // set by the screen, as is the address
    std::string email;
    int exchangeResult = 0; // of the last exchange: 0 done, -1 no usable answer, else the server's status
    ListState goodsListState = NeverAsked;
    ListState recordsState = NeverAsked;
};
extern StrDataActivityMoment DataActivityMoment;

// The exchange of coins for real goods, and the gate of all coin features: most stores want the player's
// consent first.
class UserDataActivityMoment {
public:
    static UserDataActivityMoment* getInstance() { return Singleton<UserDataActivityMoment>::getInstance(); }

    bool checkShowIcon() const; // the coin tasks are known
    bool checkConsentAgreement() const;
    bool checkLock() const; // by level
    bool checkShowedMomentLayer() const;
    bool checkPostAgreementLayer() const;
    bool checkPostMomentLayer() const;
    bool checkShowSweetGift() const;
    void recordPostAgreementLayer();
    void recordOnsentAgreement();
    void recordShowedMomentLayer();

    void parseActivityData(const rapidjson::Value& entry);
    void requestSweetGift();                              // the goods on offer
    void requestMyGiftData();                             // the player's exchanges
    bool exchangeGoods(int id, const std::string& email); // true: the request went out

    void requestNetMoment_GetSweetGift(const RequestProperty*, const MessageHttp* message);
    void requestNetMoment_GetMyGift(const RequestProperty*, const MessageHttp* message);
    void requestNetMoment_ExchangeGoods(const RequestProperty*, const MessageHttp* message);

private:
    void parseActivityDataSweetGift(const rapidjson::Value& reply);
    void parseActivityDataMyGift(const rapidjson::Value& reply);
};
