#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

// The kind of level that is played.
enum StageTypeEnum : int {
    StageType_Normal = 1,
    StageType_Christmas = 2,
    StageType_Daily = 3,
    StageType_ActivityNine = 4,
    StageType_Unlimit = 5, // endless mode
    StageType_Instant = 6,
};

// The levels of the map and the endless ones behind them: the player's way, along which most events count.
constexpr bool isOnMainRoad(int type) {
    return type == StageType_Normal || type == StageType_Unlimit;
}

// What a level asks for and starts with.
struct SStageConfig {
    int id = 0;
    int stageType = 1;
    std::string levelData;  // the level document; empty until it is loaded
    int difficult = 0;      // above 0: a hard level. Daily records keep their slot here
    std::string seed = "0"; // "0": none
    bool parsed = false;    // limits and missions are taken from the document
    int timeLimit = 0;
    int stepLimit = 0;
    int star1 = 0, star2 = 0, star3 = 0; // scores
    std::map<int, int> missions;         // target type to count
};

struct SDailyAwardConfig {
    int id = 0;
    int slot = 0;
    std::string award;
};

// An amount of one booster for gold.
struct GoodsGoldData {
    int goodsType = 0;
    int number = 0;
    int gold = 0;
    float discount = 0; // the part of the price that is paid
};

struct EnergyShopData {
    int id = 0;
    int gold = 0;
    std::string award;
    std::vector<std::pair<std::string, std::string>> awardList;
};

struct CheckInData {
    int type = 0;
    int day = 0;
    std::string award;
};

struct ChristmasAwardConfig {
    int key1 = 0;
    int key2 = 0;
    std::string award;
};

struct AdsProjectData {
    int values[9] = {};
};
extern AdsProjectData default_AdsProjectData;

// What a player gets for gold to continue a lost level.
struct SRebornConfig {
    int times = 0; // 1: the first continue in the level
    int addSteps = 0;
    int addSeconds = 0;
    int gold = 0;
    std::string bonus;
    std::vector<std::pair<std::string, int>> bonusList;
};

struct MissionConfigData {
    int id = 0;
    std::string targets;
    int difficulty = 0;
    std::string award;
    std::string skipGold;
    int unlockLevel = 0;
    std::string title; // text key
    std::vector<int> skipGoldList;
    std::vector<std::pair<int, int>> targetList;
};

struct SStageAwardConfig {
    int level = 0;
    std::string award;
    int quality = 0;
};

struct STreasureboxAwardConfig {
    int id = 0;
    int stars = 0;
    std::string award;
};

struct CommonConfigData {
    int first = 0;
    int resetHour = 0;      // of the check-in day, local time
    int maxCheckInType = 0; // after it come the awards of type 1 again
};

// One product of the store.
struct IapConfigData {
    int type = 0; // family; the popups ask by type and id
    int id = 0;
    int uuid = 0; // the partner channel's own number
    std::string identifier;
    std::string goods;
    std::string extra;
    float price = 0;
    int tag = 0;
    int consumable = 1;
    float discount = 1;
    std::string name;
    std::string logo;
    std::string title;
    float purchase_limit_cost = 0; // above 0: only for players who have spent less
    std::string priceText;
    std::vector<std::pair<std::string, std::string>> goodsList;
    std::vector<std::pair<std::string, std::string>> extraList;
    std::map<std::string, float> currencyPrices;
    std::map<std::string, std::string> currencyPriceTexts;
};

struct ShopIapConfigData {
    std::string listName;
    std::vector<std::string> productNames;
};
