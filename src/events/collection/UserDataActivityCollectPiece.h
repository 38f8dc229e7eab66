#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

class StrDataActivityCollectPiece : public EventRecord<StrDataActivityCollectPiece> {
public:
    int countdownId = 0;
    int limitStageLevel = 0;
    int cycling = 0;
    int collectCount = 0;
    int claimingIndex = -1;              // the gift that was asked for last
    std::vector<int> giftTargets;        // one for each gift, in the server's order
    std::vector<std::string> giftAwards; // the same
    std::vector<int> claimedGifts;       // indices
};
extern StrDataActivityCollectPiece DataActivityCollectPiece;

// The event in which the line pieces made in new levels are collected: a win adds them to a total, and
// gifts open at its marks.
class UserDataActivityCollectPiece {
public:
    static UserDataActivityCollectPiece* getInstance() {
        return Singleton<UserDataActivityCollectPiece>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    bool checkPopupLayer() const; // worth opening by itself

    // The level being played.
    void resetWithLevel(int level);
    bool checkCollectEnabel(bool withCount) const; // withCount: and it has collected something
    void addCollect(int n);
    int getCollectCount() const { return m_levelCollectCount; }
    void reapPiece(); // at the win, and again when its bonus is over

    bool claimGift(int index); // true: the request went out
    void requestClaimGift(const RequestProperty*, const MessageHttp* message);
    bool checkClaimed(int index) const;

private:
    void loadActivityData();
    void recordDataInDB();
    void uploadCollectCount();

    bool m_collectEnabled = false;
    int m_levelCollectCount = 0;
};
