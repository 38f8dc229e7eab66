#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "events/StrAwardBox.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

class StrDataEndlessTreasure : public EventRecord<StrDataEndlessTreasure> {
public:
    bool followsSales() const override { return true; }

    struct StrTreasure {
        int index = 0;
        int iap_type = 0; // of the product that opens it; 0: it is free
        int iap_id = 0;
        std::vector<StrAwardBox> award_list;
    };

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int cur_index = 0; // position of the next box to open
    std::vector<StrTreasure> treasure_list;
};

extern StrDataEndlessTreasure DataEndlessTreasure;

// The endless treasure: a chain of boxes that open one after the other, some free and some bought. The server
// alone knows how far the player has come.
class UserDataActivityEndlessTreasure {
public:
    // Answers of tryClaim; any other is the product type of a purchase that has started.
    enum ClaimResult : int { NotSent = -2, NoSuchTreasure = -1, Sent = 0 };

    static UserDataActivityEndlessTreasure* getInstance() {
        return Singleton<UserDataActivityEndlessTreasure>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    void loadTestData(); // for testers: the boxes of a local file in place of the server's

    bool checkShowIcon() const;
    bool checkTipInfo() const;   // once a day, while boxes remain
    bool checkPostLayer() const; // once a cycle
    void recordPostLayer();

    const StrDataEndlessTreasure::StrTreasure* getTreasure(int position) const; // null: there is none
    std::string getTreasureAward(int position) const;
    std::string getIapInfo() const; // the box that a purchase would pay for, as parameters of its receipt

    // A claim that was sent ends in one of the two messages; a purchase only in that of success.
    int tryClaim(int position);
    void requestNet_ClaimAward(const RequestProperty* request, const MessageHttp* message);
    void requestNet_Purchase(const rapidjson::Value& result); // from the reply to a receipt

    static inline bool s_skipPurchase = false; // by the debug panel: paid boxes are claimed like free ones

private:
    void parseTreasureList(const rapidjson::Value& entry);
    void claimSuccess();
    void claimFaild();
};
