#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/names.h"
#include "core/time/GrowingPause.h"

namespace Common {
class MySQLite;
}
namespace engine {
struct HttpResponse;
}

// What the records of a level say about it: one global, which the level scene fills as the level goes.
struct SStatisLevelInfo {
    int stageType = 1; // a StageTypeEnum
    int levelId = 1;   // of the daily challenge: its map
    std::string lvAb = "a";
    int remainEnergy = 0;
    int remainInfinitTime = 0; // seconds of free play when the level started
    int star = 0;
    int score = 0;
    int missionScore = 0; // when the missions were complete
    int useTime = 0;
    int useStep = 0;
    int remainStep = 0;
    int rebornTime = 0;
    int usedHelperCount = 0;
    std::vector<std::pair<int, int>> targets; // of each mission: required, reached
};
extern SStatisLevelInfo statisLevelInfo;

// Where a rewarded video or an interstitial was shown.
enum class AwardVideoPTType {
    EnergyShop = 1,
    VideoAward = 2,
    VideoAwardSecond = 3, // the popup's other mode
    AdGift = 4,
    CheckInDouble = 5,
    Reborn = 6,
    Moment = 7,
    DailyTask = 8,
    LevelHud = 9,
    PiggyBank = 10,
    PrizeWheel = 11,
    RankGift = 12,
};
enum class InterstitialPTType { Pause = 1, LevelEnd = 2 };
enum class StatisticIapState { Start = 0, Failed = 2 };

// The game's own event log. Each event is a line of text that is stored at once and stays stored until
// the game server has accepted it, so a kill or a day without network loses none; the server may see
// one twice. Beside it the log keeps how long the game was played in this run.
class StatisticManager : public Ref {
public:
    static StatisticManager* getInstance();

    void start(); // once, when the save is open
    void update(float dt);
    void applicationDidEnterBackground(); // also from Java threads
    void applicationWillEnterForeground();

    // --- StatisticRecords.cpp: one for each event ---
    void statisticIapSuccess(const std::string& productId, bool sandbox, float price, int stageType,
                             int levelId);
    void statisticCheckIn(int day);
    void statisticStartLevel(); // these four read statisLevelInfo
    void statisticVictoryLevel();
    void statisticDefeatLevel();
    void statisticQuitLevel();
    void statisticGameReborn(int stageType, int levelId, int rebornTime, const std::string& rebornMode);
    void statisticScoreError(int stageType, int levelId, int target, int result);
    void statisticWatchVideo(AwardVideoPTType videoPt, int adStyle);
    void statisticWatchInterstitial(InterstitialPTType pt);
    void statisticGetGold(const std::string& from, int count, int remain);
    void statisticGeSorbelCoin(const std::string& from, int count, int remain);
    void statisticGetItem(const std::string& from, const std::string& propType, int count, int remain);
    void statisticGoldUse(const std::string& useType, const std::string& count, int remain);
    void statisticSorbelCoinUse(const std::string& useType, int count, int remain);
    void statisticItemUse(int stageType, int levelId, const std::string& itemType, int remain);
    void statisticAbTest(const std::string& abName, const std::string& abValue);

    // Events that are told but not recorded.
    void statisticGameLaunch() {}
    void statisticGameQuit(int, const std::string&) {}
    void statisticIap(StatisticIapState, const std::string&, int, int) {}
    void statisticLevelRate(int, int) {}
    void statisticButtonClick(const std::string&) {}
    void statisticGuidance(const std::string&) {}

    // --- StatisticManager.cpp: the stored rows and their way to the server ---
    void addStatisticRecord(const std::string& text);
    void deleteStatistic(int id);
    void loadStatisticData();
    void onHttpRequestCompleted(const engine::HttpResponse& response); // any thread

    // --- GameRunTime.cpp: the play time of each run ---
    void setNewRunID();
    void recordGameRunTime();
    void loadRecordGameUseTimeData();
    void completeGameRunTimeStatistic(const std::string& exceptId);

private:
    struct SStatisRecord {
        int id = 0;
        std::string message;
        std::string userid;
        int resetuserid = 0; // 1: written before the player had an id, which has to go into the text
        bool inFlight = false;
    };
    struct SGameUseTimeRecord {
        std::string id;
        int usetime = 0;
        std::string recordtime; // milliseconds since 1970
    };

    StatisticManager() = default;

    void sendNext();
    void sendStatisticMessage(const SStatisRecord& record);
    void handleReplies();
    static int loadloadStatisticCallfunc(void*, int columns, char** values, char** names);
    static int loadRecordGameUseTimeDataCallfunc(void*, int columns, char** values, char** names);
    void startRunTime();
    void advanceRunTime(float dt);

    std::vector<SStatisRecord> records; // loaded for sending, in ascending order
    std::mutex mutex_responselist;
    std::vector<std::pair<int, bool>> replyQueue; // record, accepted

    float reloadTimer = 0;
    int lastLoaded = 0; // the id of the newest record that was loaded since the oldest one
    GrowingPause pause; // after a record that wasn't accepted

    std::recursive_mutex m_runTimeMutex;      // all below: the quit button saves them from a Java thread
    std::shared_ptr<Common::MySQLite> m_save; // from start() on
    std::map<std::string, SGameUseTimeRecord> runTimeRecords;
    float runTime = 0;
    std::string runId; // when the run began, in seconds since 1970
    int64_t backgroundTime = 0;
    bool enteredBackground = false;
};
