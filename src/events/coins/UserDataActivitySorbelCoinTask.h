#pragma once

#include <map>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

enum SorbelCoinTaskId : int {
    SorbelCoinTask_UseProp = 1,
    SorbelCoinTask_ContinueAfterAd,
    SorbelCoinTask_WatchAd,
    SorbelCoinTask_Share,    // in no list: a share claims it at once
    SorbelCoinTask_NewLevel, // in no list: each new level adds to levelCoins
};

struct SorbelCoinTaskInfo {
    int id = 0;
    std::string award;
    int target = 0;
    int complete = 0;
    bool hadClaim = false;

    bool isClaimable() const { return complete >= target && !hadClaim; }
};

class StrDataActivitySorbelCoinTask : public EventRecord<StrDataActivitySorbelCoinTask> {
public:
    int countdownId = 0;       // until the next cycle
    int cycling = -1;          // -1: the server has not been heard
    bool resetArmed = false;   // the tasks are the server's and will end with the countdown
    std::string freeCoinAward; // the welcome gift, until it is taken
    int eachLevelGet = 0;
    int levelCoins = 0; // earned and not claimed; they outlive the cycle
    std::vector<SorbelCoinTaskInfo> tasks;
};
extern StrDataActivitySorbelCoinTask DataActivitySorbelCoinTask;

// The tasks that earn coins. The game counts the steps; the server says what they are worth.
class UserDataActivitySorbelCoinTask {
public:
    static UserDataActivitySorbelCoinTask* getInstance() {
        return Singleton<UserDataActivitySorbelCoinTask>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);
    void monitorStaleData(); // begins the next cycle when this one is over

    SorbelCoinTaskInfo* findTask(int id) const; // until the next reply; null when the list has none
    void completeTask(SorbelCoinTaskId id);
    bool hasCompleteTask() const; // there is something to claim

    bool getTaskAward(int taskID); // true: the request went out
    bool claimFreeCoin();
    void refreshTask();

    void requestNetSorbelCoinTask_UploadTaskInfo(const RequestProperty* request, const MessageHttp* message);
    void requestNetSorbelCoinTask_ReceiveTaskAward(const RequestProperty* request,
                                                   const MessageHttp* message);
    void requestNetSorbelCoinTask_GetNewestTask(const RequestProperty*, const MessageHttp* message);
    void requestNetSorbelCoinTask_GetFreeCoin(const RequestProperty*, const MessageHttp* message);

private:
    void loadActivityDataTask();
    void uploadActivityDataTask(int taskID);
    void storeCounts() const;

    // Counts by task that the server has heard since the last list or claim. Should it keep a lower one,
    // its reply must not set off the same upload again.
    std::map<int, int> m_uploaded;
};
