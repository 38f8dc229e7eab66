/*
 * Declares the singleton that owns the configuration database and the records read from it.
 * loadData opens the database first and then fills the containers table by table through static
 * row callbacks, which reach the object by getInstance. Most lookups then search the containers
 * without touching the database. A reload empties some containers and reads the tables again, so
 * callers should fetch records anew rather than keep pointers to them.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/ConfigRecords.h"
#include "storage/MySQLite.h"

// Levels of each chapter, in order.
extern const std::vector<int> NumberInChapterList;

inline constexpr char DB_Table_StageActNine[] = "stage_config_activitynine";

// The game's configuration, read from the archive "sorbelmatch_game.db" at every start. Getters answer
// pointers into its containers, null when there is no record; they hold until the next reload.
// The comments below name the source file of each group.
class CDataGame final {
public:
    static CDataGame* getInstance() { return Singleton<CDataGame>::getInstance(); }
    static void destroyInstance() { Singleton<CDataGame>::destroyInstance(); } // as at the end of the process

    // --- DataGame.cpp: opening and loading ---
    void loadData();
    // Empties only the map's level records, the product list, the gold prices and the energy shop,
    // and lowers the difficulty flag. The other containers keep their contents, so this does not
    // bring the object back to its initial state.
    void clearData();
    // Runs clearData and then loadData, which also extracts and opens the archive again. Pointers
    // to records from before the call must not be used after it.
    void reLoadData();
    // Closes the current database first. An archive found in the writable directory is checked for
    // the needed tables and for the last level of the chapter list, 5700. If it fails, the
    // packaged one is tried, and the found one stays in use only when that can't be opened. When
    // nothing opens, m_sqlite is null.
    void openDB();
    // Drops the connection before it deletes the extracted database file; the archive stays.
    // Records that are already in the containers remain usable.
    void closeDB();
    bool isOpen() const { return m_sqlite != nullptr; } // not while the disk has no room for it
    // Expects a query whose first column is a number. The result is set to 0 beforehand, so a
    // closed database, a query without rows and a NULL all give 0; of several rows the last one
    // counts.
    int getDataCount(const std::string& sql);
    static int getDataCountCallback(void*, int columns, char** values, char** names);
    // Never null, but the record holds zeros until loadCommonConfigData has read its row.
    CommonConfigData* getCommonConfigData() { return &m_commonConfig; }
    void loadCommonConfigData();
    static int loadCommonConfigCallback(void*, int columns, char** values, char** names);

    // --- Chapters.cpp ---
    int getTotalChapterNum() const;
    // openDB also uses this to judge an archive, so a chapter list that grows needs an archive
    // with the new levels, or the archive counts as incomplete.
    int getTotalLevelCurrentVersion() const;
    // Answers 0 for a level past the last chapter, but 1 for a level of 0 or below.
    int getChapterIDWithLevel(int level) const;
    int getStartLevelWithChapter(int chapter) const;
    // Both ends are inclusive: chapter 10 has 72 levels and gives 433 to 504. An unknown chapter
    // gives 0 and 0.
    void getStartEndLevelWithChapter(int chapter, int& start, int& end) const;
    int getTotalLevelWithChapter(int chapter) const;

    // --- ConfigTables.cpp: prices, awards, missions ---
    void loadGoodsGoldData();
    void loadEnergyShopData();
    void loadCheckInData();
    void loadChristmasAwardData();
    void loadAdsProjectData();
    void loadRebornConfigData();
    void loadMissionConfigData();
    void loadMissionDescribe();
    void loadStageAward();
    void loadTreasureboxAward();
    // These callbacks are static because SQLite takes a plain function pointer, which can't carry
    // an object.
    static int loadGoodsGoldCallback(void*, int columns, char** values, char** names);
    static int loadEnergyShopCallback(void*, int columns, char** values, char** names);
    static int loadCheckInCallback(void*, int columns, char** values, char** names);
    static int loadChristmasAwardCallback(void*, int columns, char** values, char** names);
    static int loadAdsProjectCallback(void*, int columns, char** values, char** names);
    static int loadRebornConfigCallback(void*, int columns, char** values, char** names);
    static int loadMissionConfigCallback(void*, int columns, char** values, char** names);
    static int loadMissionDescribeCallback(void*, int columns, char** values, char** names);
    static int loadStageAwardCallback(void*, int columns, char** values, char** names);
    static int loadTreasureboxAwardCallback(void*, int columns, char** values, char** names);

    void getFixedTypeGoodsGoldData(int goodsType, std::vector<GoodsGoldData>& out) const;
    GoodsGoldData* getFixedTypeNumberGoodsGoldData(int goodsType, int number);
    EnergyShopData* getFixedEnergyShopData(int id);
    std::vector<CheckInData> getFixedTypeCheckInData(int type) const;
    CheckInData* getFixedTypeDayCheckInData(int type, int day);
    std::string getChristmasAward(int key1, int key2) const;
    AdsProjectData* getFixedAdsData(int key1, int key2);
    SRebornConfig* getFixedTimesRebornData(int n);
    MissionConfigData* randomFixedDifficultMission(int difficulty, int level, int excludedId);
    MissionConfigData* getFixedIdMission(int id);
    int getFixedMissionSkipGold(int id, int n) const;
    std::string getMissionDescribe(int type) const;
    std::string getStageAward(int level) const;
    int getStageAwardQuality(int level) const;
    // stars goes in as the player's total and comes out as the rest that the opened boxes have
    // left; the other three are results only.
    void transTreasureboxInfo(int& boxes, int& nextStars, int& stars, std::string& award) const;

    // --- Language.cpp ---
    static void loadMultiLanguageConfig();

    // --- SpecialStages.cpp: daily, christmas, activity-nine and instant levels ---
    void loadDailyStage();
    static int loadDailyStageCallback(void*, int columns, char** values, char** names);
    int getTotalDailyChallengeNum() const;
    bool isDailyStage(int id) const; // the pool has it
    int randomGetDailyStageID(int slot, int excludedId) const;
    void loadDailyAwardConfigData();
    static int loadDailyAwardConfigCallback(void*, int columns, char** values, char** names);
    std::string randomGetDailyAward(int slot) const;
    void loadStageChristmas();
    static int loadStageChristmasCallback(void*, int columns, char** values, char** names);
    SStageConfig* loadStageActNineDataWithLevel(int level);
    static int loadStageActNineDataWithLevelCallback(void*, int columns, char** values, char** names);
    SStageConfig* getStageConfigActivityNine(int level);
    void loadInstantStage();

    // --- StageConfigs.cpp: the levels of the map, and the entry for all kinds ---
    void prepareStageData();
    SStageConfig* getStageConfig(int level, StageTypeEnum kind);
    SStageConfig* getPlayedStage();         // a daily level stays what it was when its day ends
    SStageConfig* getDailyStage(int mapID); // of any day
    void loadStageDataWithLevel(int level);
    static int loadStageDataWithLevelCallback(void*, int columns, char** values, char** names);
    void parseStageData(SStageConfig& config);
    std::map<int, int> getThreeStarScores(int first, int last); // by level; loads no level
    void reLoadStageConfigs();
    void loadStageDifficultTag();
    static int loadStageDifficultTagCallback(void*, int columns, char** values, char** names);
    void tryLoadStageDifficultTag();
    bool isDiffcultLevel(int level) const;
    void writeJsonFileToStageConfig();
    static std::string transStageTypeEnum(StageTypeEnum kind);

    // --- IapCatalogue.cpp: the products of the store ---
    void loadIapConfigData();
    static int loadIapConfigCallback(void*, int columns, char** values, char** names);
    void parseLocalIapConfigData();
    void loadShopIapList();
    void parseShopIapNameList(const rapidjson::Value& value);
    void updateAllIapDataList(std::vector<IapConfigData> list);
    void updatePrices(const std::string& channelName, const std::string& currency);
    std::vector<IapConfigData>& getTotalIapData(bool onlyEnabled);
    std::vector<std::string> getTotalIapIdentifier(bool onlyEnabled);
    IapConfigData* getFixedTypeIDIapData(int type, int id);
    IapConfigData* getFixedIdentifierIapData(const std::string& identifier);
    IapConfigData* getFixedNameIapData(const std::string& name);
    IapConfigData* getFixedUUIDIapData(int uuid);
    bool checkFixedIapDataEnable(const IapConfigData* record) const;
    void getFixedTypeIapData(int type, std::vector<IapConfigData>& out, bool onlyEnabled) const;
    void getShopIapData(const std::string& listName, std::vector<IapConfigData>& out, bool onlyEnabled);
    void getShopIapData(std::vector<IapConfigData>& out, bool onlyEnabled);

private:
    // Singleton needs this to create and destroy the object, as the constructor and destructor are
    // private to keep others from doing so.
    friend class Singleton<CDataGame>;
    CDataGame() = default;
    ~CDataGame() = default;

    SStageConfig& loadedStage(int level, bool report);
    SStageConfig& unlimitStage(int level);

    // Null before openDB and after a failed one. The loaders only borrow the raw pointer;
    // ownership stays here.
    std::unique_ptr<Common::MySQLite> m_sqlite;
    // A map keeps its records in place while others are added, so a pointer to one level survives
    // the loading of another, though not clearData.
    std::map<int, SStageConfig> m_mapStageConfig;
    std::map<int, SStageConfig> m_mapStageActNine;
    SStageConfig m_stageUnlimit;
    std::vector<SDailyAwardConfig> m_vecDailyAward;
    // Keyed by the number of the continue, from 1 without gaps; getFixedTimesRebornData relies on
    // it.
    std::map<int, SRebornConfig> m_mapReborn;
    std::vector<IapConfigData> m_vecIap;
    std::vector<IapConfigData> m_vecIapEnabled;
    std::vector<ShopIapConfigData> m_vecShopIap;
    // Adding to a vector may move its records, so pointers into this one and those below are good
    // only once loading is over.
    std::vector<GoodsGoldData> m_vecGoodsGold;
    std::vector<EnergyShopData> m_vecEnergyShop;
    std::vector<CheckInData> m_vecCheckIn;
    std::vector<AdsProjectData> m_vecAdsProject;
    std::vector<ChristmasAwardConfig> m_vecChristmasAward;
    std::map<int, MissionConfigData> m_mapMission;
    std::map<int, std::string> m_mapMissionDescribe;
    std::map<int, SStageAwardConfig> m_mapStageAward;
    std::vector<STreasureboxAwardConfig> m_vecTreasurebox;
    CommonConfigData m_commonConfig;
    // Carries the number from getDataCountCallback back to getDataCount. There is one for the
    // whole object, so two counts must not overlap.
    int m_dataCount = 0;
    // clearData resets it together with m_mapStageConfig, so it does not outlast the level records
    // of an earlier load.
    bool m_difficultTagLoaded = false;

    // Being static, these three maps outlive destroyInstance, and clearData does not empty them.
    static std::map<int, SStageConfig> s_mapStageInstant;
    static std::map<int, SStageConfig> m_mapStageDaily;
    static std::map<int, SStageConfig> m_mapStageChristmas;
};

// Where this copy of the app was bought: 0 iOS, 1 Google Play, 2 Amazon, 3 Catappult, 4 ShareIt,
// 5 AriesAha, 6 AriesPs, 9 the partner channel, 10 not known yet (IapCatalogue.cpp).
int currentIapChannel();
extern std::string G_IapCurrency; // as last reported by the Aries store

extern int Day_Christmas; // of the christmas event (StageConfigs.cpp)
