#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

class StrDataRandGift : public EventRecord<StrDataRandGift> {
public:
    // What one of the day's videos pays: one of `awards`, drawn by weight.
    struct RandGiftInfo {
        int watchCount = 0;
        int time = 0; // minutes
        int totalWeight = 0;
        std::vector<std::pair<std::string, int>> awards;
    };

    int countdown = 0;
    int limitLevel = 0;
    int userWatchCount = 0; // gifts given today
    std::string curDate;    // the server's name of the day
    std::map<int, RandGiftInfo> awardsConfig;
};

extern StrDataRandGift DataRandGift;

// The random gift: a few videos a day, each of which makes one booster free for a while. The server alone
// keeps the day's count.
class UserDataActivityRandGift {
public:
    static UserDataActivityRandGift* getInstance() {
        return Singleton<UserDataActivityRandGift>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);

    bool checkShowIcon(); // also forgets an event that has ended, and has the list fetched again
    bool checkTipInfo();

    bool hasNextGift() const; // another video would be paid
    // The reward of a video: draws the next gift, grants, counts and reports it. Answers it for the popup to
    // show; empty when there was none.
    std::string grantNextGift();

    void claimGift(); // counts it and tells the server
    void requestNet_ClaimGift(const RequestProperty* request, const MessageHttp* message);
};
