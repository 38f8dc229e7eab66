#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

class StrDataTurnTableMoment : public EventRecord<StrDataTurnTableMoment> {
public:
    int countdownId = 0;
    int cycling = 0;
    int spinCost = 0; // coins
    std::string startDate;
    std::string endDate;
    std::string spinAward; // of the last spin, paid for and granted already; the popup takes it to show it
    std::string lastGrandPrizeName;
    std::string lastGrandPrizeAward;
    std::vector<std::string> spinAwardList; // by sector
};
extern StrDataTurnTableMoment DataTurnTableMoment;

// The coin wheel. The server draws the award; its reply takes the coins and grants it in one step.
class UserDataActivityTurnTableMoment {
public:
    static UserDataActivityTurnTableMoment* getInstance() {
        return Singleton<UserDataActivityTurnTableMoment>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    bool spinTurnTable(); // true: the request went out
    void getGrandPrize(); // who won it last

    void requestNet_GetTurnTableData(const RequestProperty*, const MessageHttp* message);
    void requestNet_GetGrandPrizeData(const RequestProperty*, const MessageHttp* message);
};
