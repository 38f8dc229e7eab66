#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "events/StrAwardBox.h"
#include "events/UserDataActivity2Base.h"
#include "gamedata/AppRecords.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;
enum StageTypeEnum : int;

// One cycle of the cup contest. The second list of events resets it, and so may any reply: screens copy
// what they list.
class StrDataSorbelCup : public EventRecord<StrDataSorbelCup> {
public:
    int countdown_id = 0; // runs to the end of the result period
    int cycling = 0;
    int limit_level = 0;           // open above it
    int limit_time_before_end = 0; // nobody joins in so many last seconds
    int time_for_resulting = 0;    // seconds in which the server settles the ranking
    int self_rank = 0;             // from 1; 0: not known
    int previous_score = 0;        // before the last win, until the map has shown that
    int score = 0;                 // 0: not joined
    bool entry_award = false;      // is due
    bool settled = false; // the result was claimed, or there was none: the next list brings what follows
    bool join_failed = false;
    std::string entry_awards;
    std::vector<StrAwardBox> rank_awards; // by rank
    std::vector<RankCellInfo> rank_info;

    // The result of the cycle before, which is settled first.
    int pre_cycling = 0;
    int pre_countdown_id = 0;
    bool has_pre_user_data = false;
};
extern StrDataSorbelCup DataSorbelCup;

enum CupStatus : int {
    CupStatus_Closed,
    CupStatus_CanJoin,
    CupStatus_Running,
    CupStatus_Resulting,
    CupStatus_AwardDue,
    CupStatus_Refused,
    CupStatus_PreviousResulting,
    CupStatus_PreviousAwardDue,
};

// The cup contest: the points of new levels climb a ranking of the server, which ends in an award by rank.
class UserDataActivitySorbelCup final : public UserDataActivity2Base {
public:
    static UserDataActivitySorbelCup* getInstance() {
        return Singleton<UserDataActivitySorbelCup>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    bool checkDataUpdateNow() override;
    void resetData() override { DataSorbelCup.reset(); }
    int secondsToPlay() const override;
    void clearCycleData(); // done with this cycle: the list is read again within a second

    CupStatus getStatus() const;
    bool checkPostGreetLayer() const;
    void recordShowGreetLayer();
    bool checkPostGreetAwardLayer() const;
    bool claimEntryAward();               // grants entry_awards when they are due
    bool checkPostRankAwardLayer() const; // a result waits, and the server can be asked for it

    int checkChallengeScore(StageTypeEnum type, int level) const;
    int tryChallenge(StageTypeEnum type, int level);
    void challengeSuccess();
    void challengeFaild() { m_pendingPoints = 0; }
    void checkChallengeInfo(int& points, bool& doubled) const; // points are never doubled

    void getRankInfo();
    bool getRankAward(bool withRankInfo); // true: the request went out
    void requestNet_UploadData(const RequestProperty*, const MessageHttp* message);
    void requestNet_GetRank(const RequestProperty*, const MessageHttp* message);
    void requestNet_ClaimAward(const RequestProperty*, const MessageHttp* message);

private:
    void compareLocalData();
    void recordLocalData();
    void recordGetEntryAward();
    void uploadData();
    void joinFaild();

    int m_pendingPoints = 0; // of the level being played; they stay after the win, for the map
};
