#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "storage/MySQLite.h"
#include "storage/StageInfo.h"
#include "storage/Transaction.h"

class StrDataCollected;
struct DailyStageData;
struct FBRankData;
struct FBUserData;
struct IapRecordData;
struct MissionData;
struct SChristmasRecord;
struct SGameSwitchData;
struct SGoodsChangeRecord;
struct SPlayerCommonData;
struct SPlayerInfo;
enum GoodsTypeEnum : int;
enum RequestNetEnum : int;

enum SocialType : int { SocialType_Facebook = 1, SocialType_Apple = 2, SocialType_Wechat = 3 };

// State of the monthly subscription's award, as the server numbers it.
enum MonthVipState : int { MonthVipState_0 = 0, MonthVipState_1 = 1, MonthVipState_2 = 2 };

// An action that missions count; the numbers stand in the mission configuration.
using DailyMissionType = int;

// The groups of an A/B test.
inline constexpr char TestAB_A[] = "A";
inline constexpr char TestAB_B[] = "B";

// The player's save: what the current local player owns and has reached, in memory and in the keyed
// database "data/sorbelmatch_save.sqlite". Every change is written before its operation returns.
// First comes what screens use, last the loaders; the comments name the source file of each group. An event
// keeps its table in its own class and adds nothing here.
class CDataSave final {
public:
    static CDataSave* getInstance() { return Singleton<CDataSave>::getInstance(); }
    static void destroyInstance() { Singleton<CDataSave>::destroyInstance(); } // as at the end of the process

    // --- The player ---
    SPlayerInfo& getPlayerInfo() { return *m_playerInfo; }
    SGameSwitchData& getGameSwitchData() { return *m_gameSwitch; }
    SPlayerCommonData& getPlayerCommonData() { return *m_commonData; }
    virtual int getGiftAddStep() const; // these four and what is selected lie in gamedata/PlayedLevel.h
    virtual void setGiftAddStep(int step);
    virtual std::string getGiftAddAward() const;
    virtual void setGiftAddAward(std::string award);
    virtual bool getFirstStartApp() const { return m_firstStartApp; }
    virtual void setFirstStartApp(bool first) { m_firstStartApp = first; }
    virtual int getVideoGetEnergyEnd() const { return m_videoGetEnergyEnd; }
    virtual void setVideoGetEnergyEnd(int second) { m_videoGetEnergyEnd = second; }
    virtual std::string getPlayerID() const { return m_playerID; }
    virtual void setPlayerID(std::string id) { m_playerID = std::move(id); }
    virtual MonthVipState getMonthVipState() const { return m_monthVipState; }
    virtual void setMonthVipState(MonthVipState state) { m_monthVipState = state; }
    virtual bool getPlayerIapDataEnable() const { return m_playerIapDataEnable; }
    virtual void setPlayerIapDataEnable(bool enable) { m_playerIapDataEnable = enable; }
    virtual int getPurchaseCount() const { return m_purchaseCount; }
    virtual void setPurchaseCount(int count) { m_purchaseCount = count; }
    virtual bool getChangeSocialType() const { return m_changeSocialType; }
    virtual void setChangeSocialType(bool changed) { m_changeSocialType = changed; }
    void setMonthVipStateWithServerData(int state);
    static bool emptyStr(const std::string& text) { return text.empty() || text == "0"; }

    // --- SaveGoods.cpp: counts of gold, coins, energy and boosters ---
    void SaveGoodsDataInDB();
    int getFixedIdGoodsCount(const std::string& key) const;
    int getPlayerGold() const { return getFixedIdGoodsCount("Gold"); }
    int getPlayerSorbelCoin() const { return getFixedIdGoodsCount("SorbelCoin"); }
    int getFixedTypePropCount(int type) const;
    int increaseFixedIdGoods(std::string key, int n, bool record);
    int decreaseFixedIdGoods(std::string key, int n, bool record);
    void recordGoodsChange(const std::string& key, int value, bool absolute);
    void goodsDataSync(const std::vector<std::pair<std::string, int>>& serverGoods);
    void goodsDataSyncWithJson(const rapidjson::Value& goods);
    void goodsDataSyncWithStrConfig(const std::string& goods);
    void goodsDataSyncWithGold(int gold);
    void goodsDataSyncWithSorbelCoin(int coins);

    // --- SaveAwards.cpp ---
    // `record`: the server has to learn of it. False when the file refused: then nothing was granted, in
    // memory either.
    bool playerGetAward(const std::string& award, bool record, const std::string& source);
    // Grants an award together with the mark that it was granted, which `mark` sets: after a kill the
    // player has both or neither. Whoever calls has checked the mark.
    bool claimOnce(const std::string& award, bool record, const std::string& source,
                   const std::function<void()>& mark);
    // For a mark in an event's record, which is as before when the file refuses.
    template <class Record>
    bool claimOnce(const std::string& award, bool record, const std::string& source, Record& event,
                   const std::function<void()>& mark) {
        Transaction claim(getSqliteDataSave());
        Transaction::restoreIfUndone(event);
        claimOnce(award, record, source, mark);
        return claim.commit();
    }
    std::string awardHold(const std::string& award); // its key; "" when the file refused
    std::string queryHoldAward(const std::string& key) const;
    void deleteHoldAward(const std::string& key);
    void handleGetHoldAward();

    // --- SaveEnergy.cpp ---
    int getEnergyMaxLimit();
    int getPlayerEnergy();
    void checkEnergyRecover();
    bool consumeEnergy();
    void handleConsumeEnergy();
    void deleteConsumeEnergy();
    bool checkEnergyUnLimit() const;
    void checkUnLimitConsume();
    void increaseEnergyUnlimitTime(float hours);
    void syncUnlimitConsumeInDB();
    bool checkVideoGetEnergy();
    void recordVideoGetEnergy();
    bool checkShareGetEnergy();
    static void recordShareGetEnergy();
    void energyTimeDataSync(const rapidjson::Value& energyTime);

    // --- SaveUnlimited.cpp: free use of boosters, and taking boosters into a level ---
    void syncUnlimitGoodsInDB();
    int increaseUnlimitGoodsTime(const std::string& key, float hours);
    int checkUnlimitGoodsRemaining(const std::string& key);
    int checkUnlimitGoodsRemaining(int type);
    void goodsDataSyncWithJsonUnlimit(const rapidjson::Value& unlimitGoods);
    bool isPropUnlimit(GoodsTypeEnum type);
    void setUnlimitPropWithLevel(int stageType, int level);
    static bool checkUseLimittimeGoods(int type);
    static std::map<int, int> getSelectItemTakeInGame();
    std::vector<int> consumeItemTakeInGame(); // the types that could be paid; only these come into the level
    bool consumeFixedTypeProp(int type, int n);

    // --- SaveStages.cpp: progress on the map ---
    std::map<int, SStageInfo>& getStageInfoList() { return m_stages; }
    int getCurrentMaxUnlockLevel() const;
    int getCurrentMaxCompleteLevel() const;
    int getHaveGetStarWithChapter(int chapter) const;
    int getGetStarWithLevel(int level) const;
    int getStageStar(int level) const;
    int getStageScore(int level) const;
    int getFixedLevelLosingStreak(int level) const;
    int getTotalStar() const;
    bool checkLevelUnlock(int level) const;
    bool checkChapterUnlock(int chapter) const;
    void addStageData(int level, int score, int star, int losingstreak);
    void addPlayerStageDataInDB(int level);
    void updatePlayerStageDataInDB(int level);
    void deletPlayerStageDataInDB(int level);
    void deleteStageData(int level);
    bool completeStage(int level, int score, int star, int& losingStreakOut);
    int loseStage(int level);
    void levelDataSync(const rapidjson::Value& levels);

    // --- SaveDailyStages.cpp: the daily challenge ---
    int getDailyStageData(std::vector<DailyStageData>& out) const;
    int getDailyStageMapID(int level) const;
    int getDailyMaxUnlockLevel() const;
    int getDailyStar(int n) const;
    bool completeDailyStage(int level, int star);
    void receiveDailyStageAward(int level);

    // --- SaveMissions.cpp ---
    std::vector<MissionData>& getMissionList() { return m_missions; }
    MissionData* getFixedIDMission(int missionid);
    void completeMission(DailyMissionType kind, int n);
    void saveMissionDataInDB();
    bool checMissionkExistReceive();
    void claimMissionAward(int missionid);
    void changeMission(int missionid, bool skip);
    void skipMission(int missionid) { changeMission(missionid, true); }

    // --- SaveCheckIn.cpp: daily check-in and day counters ---
    void getCheckInData(bool& enable, int& day, int& type);
    bool getCheckInEnable();
    int playerCheckIn();
    int getWatchAwardVideoCountToday();
    void increaseWatchAwardVideoCountToday(int n);
    void checkGameStartDays();

    // --- SavePurchases.cpp: receipts, purchase counts, spending ---
    void addOneIapRecord(const std::string& orderid, const std::string& identifier,
                         const std::string& receipt, std::string extradata);
    IapRecordData* getOneIapRecord();
    void deleteFixedIapRecord(const std::string& orderid);
    bool checkIapRecordData(const std::string& identifier);
    bool checkIapRecordData(int type, int id);
    int getIapRecordSize();
    int getIapTimes(const std::string& identifier) const;
    void increaseIapTimes(const std::string& identifier, int n);
    void resetZeroIapTimes(const std::string& identifier);
    void parseSetPersonalIapData(const rapidjson::Value& purchaseInfo, const rapidjson::Value* subAwardInfo);
    bool checkGoldExistReceive();
    float getPurchaseSum() const;
    void setPurchaseSum(float sum);
    void addPurchaseSum(float amount);
    void setHadRecharge();
    bool checkIapRemoveAD();
    void recordIapRemoveAD();

    // --- SaveAccount.cpp: player ids, name and avatar ---
    void saveCurrentLoginAccount();
    bool getConnetedServer(SocialType type) const;
    void setConnetedServer(SocialType type, bool bound);
    void logoutClear(SocialType type);
    void increaseLocalPlayerID(const std::string& id, const std::string& socialType,
                               const std::string& socialId);
    void changeLocalPlayerID(const std::string& id, const std::string& socialType,
                             const std::string& socialId, bool reset);
    void handleLoginWithChangeAccount();
    void setPlayerProfile(const std::string& name, const std::string& avatar);
    void tryUploadPlayerProfile();
    void uploadPlayerProfileSuccess();

    // --- SaveFriends.cpp: the Facebook profile and friends' progress ---
    void increaseFacebookInfo(const std::string& facebookId);
    void updateFacebookInfoToDB();
    bool fixedLevelFriendsRankExist(int level) const { return m_friendsRanks.contains(level); }
    void updateFriendsRankData(int level, std::vector<FBRankData> ranks);
    std::vector<FBRankData> getFriendsRankData(int level);
    void clearFriendsMaxLevel();
    void clearFriendsRanks();
    void setFriendsLevelData(int level, const FBUserData& friendData);
    std::map<int, std::vector<FBUserData>> getFriendsMaxLevel() const;
    FBUserData getMaxLevelFriend();
    void resetFriendVipHead();

    // --- SavePuzzleAvatars.cpp ---
    void refreshPuzzleAvatarData(const std::vector<std::string>& ids);
    void addPuzzleAvatarData(const std::string& id);

    // --- SaveGroups.cpp: A/B groups, server switches, event periods, exchange codes ---
    using ActivityInfoRows = std::vector<std::map<std::string, std::string>>;
    void refreshAbTestData(const std::vector<std::pair<std::string, std::string>>& groups);
    std::string checkTestAorB(const std::string& name) const;
    std::string checkLevelTestAorB();
    void parseSetPersonalActivityData(const rapidjson::Value& reply);
    void increaseActivityInfoInDB(StrDataCollected& record);
    void updateActivityInfoInDB(StrDataCollected& record);
    void closeContest(int period);                              // its rank award has come, or there is none
    ActivityInfoRows& queryActivityInfo(int actid, int period); // valid until the next query
    bool getExchangeCodeExist(const std::string& code);
    void recordExchangeCode(const std::string& code, const std::string& productid);

    // --- SaveCounters.cpp: type counters, common data, christmas records ---
    int getFixedTypeCountTimes(int type) const;
    int addFixedTypeCountTimes(int type, int n);
    void setCommonDataVipId(const std::string& transactionId);

    // --- SaveGoodsLog.cpp: changes that the server has not confirmed ---
    void increaseGoodsChangeRecord(const std::string& record);
    void increaseGoodsChangeRecord(const std::vector<std::string>& records);
    std::string getOneGoodsChangeRecordJson();
    void markGoodsChangesSent();
    // Those that were sent or stem from an earlier run, oldest first. The server may have booked them, up to
    // any of them.
    std::vector<std::string> getUnconfirmedGoodsChanges() const;
    void deleteGoodsChangeRecord(int64_t timeid);
    void deleteGoodsChangeRecord(const std::vector<int64_t>& timeids);
    void deleteGoodsChangeRecordSegment(std::vector<int64_t>& timeids);

    // --- SaveLogin.cpp: the login reply ---
    bool loginSuccess(RequestNetEnum kind, const std::string& body); // whether it was applied

    // --- DataSave.cpp: statements, also for those who keep a table of their own ---
    Common::MySQLite* getSqliteDataSave() const { return m_sqlite.get(); }
    // For other threads, which may still hold it when the save is closed; it refuses statements then.
    std::shared_ptr<Common::MySQLite> shareSqliteDataSave() const { return m_sqlite; }
    // Runs a statement of the save; false when it failed or the save is not open.
    bool execSQL(const std::string& sql, const Common::SqlValues& values = {});
    // Sets columns of the current player's row; it fails when there is none.
    bool updatePlayer(std::initializer_list<std::pair<const char*, Common::SqlValue>> columns);
    int getDataCount(const std::string& sql, const Common::SqlValues& values = {}); // a "count(*)" statement
    static int getDataCountCallback(void*, int columns, char** values, char** names);

    // --- SaveDatabase.cpp: opening, version and upgrade ---
    void openDB();
    void closeDB();
    void deleteDB();      // the next openDB() starts afresh
    bool loadDBVersion(); // false: it could not be read
    static int loadDBVersionCallfunc(void*, int columns, char** values, char** names);
    void tryUpgradeDB();
    int getDBVersion() const { return m_dbVersion; }

    // --- Loading: DataSave.cpp, and each subject in its own file ---
    void loadDataGameStart(); // what belongs to the device
    void loadData();          // what belongs to the current player
    void clearData();

    void loadPlayerData();
    static int loadPlayerDataCallfunc(void*, int columns, char** values, char** names);
    void parseGoodsData();
    void wrapGoodsData();
    void wrapUnlimitGoodsData();
    void parseUnlimitGoodsData();
    void initStageData();
    static int loadStageData(void*, int columns, char** values, char** names);
    void loadDailyStageData();
    static int loadDailyStageDataCallfunc(void*, int columns, char** values, char** names);
    void loadMissionData();
    static int loadMissionDataCallfunc(void*, int columns, char** values, char** names);
    void loadIapRecordData();
    static int loadIapRecordDataCallfunc(void*, int columns, char** values, char** names);
    void loadCurrentLoginAccount();
    void loadCoonectedState();
    void loadFacebookInfo();
    static int loadFacebookInfoCallfunc(void*, int columns, char** values, char** names);
    void parsePuzzleAvatarData();
    void parseAbTestData();
    static int queryActivityInfoCallfunc(void*, int columns, char** values, char** names);
    void loadCountWithTypeData();
    static int loadCountWithTypeDataCallfunc(void*, int columns, char** values, char** names);
    void loadPlayerCommonData();
    static int loadPlayerCommonDataCallfunc(void*, int columns, char** values, char** names);
    void loadPlayerChristmasData();
    static int loadPlayerChristmasCallfunc(void*, int columns, char** values, char** names);
    void loadGoodsChangeRecrodData();
    static int loadGoodsChangeRecrodCallfunc(void*, int columns, char** values, char** names);

private:
    friend class Singleton<CDataSave>;
    CDataSave();
    ~CDataSave();

    void giveGiftToUnlockLevel();
    bool upgradeDB(int to, const rapidjson::Value& statements);
    void correctSocialType();
    static std::string unpackAvatar(const std::string& stored);
    const SStageInfo& stageInfo(int level) const; // zeros for a level that is not reached
    bool fillSkippedStages(std::map<int, bool>& changed);
    bool isClaimable(MissionData& mission) const;

    void loadPlayer();
    void readBack();
    static bool isDayPast(const char* key); // since the second in this setting; true when there is none

    bool isLocalPlayer(const std::string& id); // has a row on this device
    void bindPlayer(const std::string& socialType, const std::string& socialId);
    void storeProfile(const std::string& name, const std::string& avatar);
    void showNewestLevel() const; // on the map, now or when it next enters
    bool followAccount(RequestNetEnum kind, const rapidjson::Value& reply, bool& changed);
    void followProfile(const rapidjson::Value& reply);
    void followData(const rapidjson::Value& reply);
    static void followEndlessMode(const rapidjson::Value& reply);

    bool m_readingBack = false;
    bool m_playerFound = false;   // by the last reading of the table
    int64_t m_refillRefused = -1; // second in which the file refused an energy refill
    bool m_firstStartApp = false;
    int m_videoGetEnergyEnd = -1;
    std::string m_playerID = "0";
    MonthVipState m_monthVipState = MonthVipState_0;
    bool m_playerIapDataEnable = false;
    int m_purchaseCount = 0;
    bool m_changeSocialType = false;

    std::shared_ptr<Common::MySQLite> m_sqlite;
    int m_dbVersion = 0;
    std::map<int, SStageInfo> m_stages;
    std::vector<SChristmasRecord> m_christmas;
    std::vector<DailyStageData> m_dailyStages;
    std::vector<IapRecordData> m_iapRecords;
    std::vector<MissionData> m_missions;
    std::map<std::string, int> m_iapTimes;
    std::map<int, int> m_typeCounts;
    std::vector<SGoodsChangeRecord> m_goodsChanges;
    std::map<int, std::vector<FBRankData>> m_friendsRanks;
    std::map<int, std::vector<FBUserData>> m_friendsLevels;
    std::map<GoodsTypeEnum, bool> m_unlimitProps;
    int m_dataCount = 0;
    int m_holdSlot = 0;
    const std::unique_ptr<SPlayerInfo> m_playerInfo;
    const std::unique_ptr<SGameSwitchData> m_gameSwitch;
    const std::unique_ptr<SPlayerCommonData> m_commonData;
    ActivityInfoRows m_activityInfo;
};

// Energy, shared with the screens that show it (SaveEnergy.cpp).
extern int Energy_MaxLimit;      // without the season pass
extern int Energy_RecoverTime;   // seconds for one unit
extern int Energy_RecoverRemain; // until the next unit; 0 at the cap
extern int Energy_UnLimitRemain; // seconds of unlimited energy left
extern int Energy_VideoRemain;   // until energy for a video is offered again

// Counts the days of play, from 1 for a new player (SaveCheckIn.cpp).
extern int Days_PlayGame;
