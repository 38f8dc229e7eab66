#pragma once

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

class StrDataActivityRebornPromotion : public EventRecord<StrDataActivityRebornPromotion> {
public:
    enum Unit { Days, Seconds };

    int countdown = 0;
    int limitLevel = 0;
    Unit cdType = Seconds; // of the cool-down after a purchase
    int purchaseCd = 0;    // its full length
    int cdLeft = 0;        // what it runs for when it is next started
    int cdCountdown = 0;
};

extern StrDataActivityRebornPromotion DataActivityRebornPromotion;

// The package that is offered to a player who has run out of moves. After a purchase it rests for a while.
class UserDataActivityRebornPromotion {
public:
    static UserDataActivityRebornPromotion* getInstance() {
        return Singleton<UserDataActivityRebornPromotion>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    void getPromotionData(); // asks the server for the settings again
    void requestNetRebornPromotion_GetData(const RequestProperty* request, const MessageHttp* message);

    void checkCurIapData();         // chooses the package anew: the cheapest that the player may buy
    IapConfigData* getCurIapData(); // null: there is none
    bool checkShowGift();
    void resetRecoverCdTime(); // it was bought

private:
    void startRecoverCdTime();

    IapConfigData m_package;
};
