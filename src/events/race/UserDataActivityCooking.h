#pragma once

#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

enum StageTypeEnum : int;
enum StatisticTypeEnum : int;

class StrDataCooking : public EventRecord<StrDataCooking> {
public:
    static constexpr int kMaterials = 3;   // red, blue, yellow
    static constexpr int kFillerOrder = 1; // its coins are also the bonus of an order that is done in time
    static constexpr int kNotStarted = -1, kOver = 0; // a timer that is no countdown
    using Materials = std::array<int, kMaterials>;

    struct OrderInfo {
        int score = 0;
        Materials pieces = {};
    };
    struct LevelInfo {
        int target_score = 0; // all its orders with all their bonuses
        std::string awards;
        std::vector<int> order;           // by slot; `orders` has each of them
        std::vector<int> timed_positions; // slots
    };

    const LevelInfo* currentLevel() const; // null after the last one
    void fitListsToLevel();                // a flag for each of its orders, a timer for each timed one

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int cur_level = 0;
    int score = 0;               // coins of this level
    int order_time_limit = 1800; // seconds
    int keep_ui = 0;             // seconds before the end from which levels gather nothing
    std::vector<int> order_timers;
    Materials level_counts = {};    // gathered in the level being played; the map shows and clears them
    Materials stocked_counts = {};  // those of them that are in stock already
    Materials chess_collected = {}; // in stock
    std::vector<int> order_finish;  // by slot, 1: done
    std::map<int, OrderInfo> orders;
    std::map<int, LevelInfo> levels;
};

extern StrDataCooking DataCooking;

// The cooking event: won levels bring materials, materials fill orders, and the orders' coins finish cooking
// levels, each with its award. A slot is an order's place in its level.
class UserDataActivityCooking {
public:
    static constexpr int kFillerSlot = -1;
    using ShownOrders = std::vector<std::pair<int, int>>; // slot and order id

    static UserDataActivityCooking* getInstance() {
        return Singleton<UserDataActivityCooking>::getInstance();
    }

    // --- UserDataActivityCooking.cpp: the rules ---
    static bool checkShowIcon();
    static bool checkEnable();    // it shows, and the player has begun
    static bool checkPostLayer(); // the announcement is due
    static void recordShowPostLayer();

    bool tryChallenge(StageTypeEnum type, int level); // true: the level gathers materials
    void handleStatistic(const std::map<StatisticTypeEnum, int>& counts);
    void challengeSuccess(); // at the win, and again when its bonus is over
    void cleanChallengeData();

    // These two put the level in order first: they may end timers or finish it. Not for every frame.
    ShownOrders getShowOders();
    bool checkTipInfo();

    bool checkTimeOrder(int slot) const;
    int getRemainTime(int slot) const; // -1: not started; 0: over, or not timed
    void remainTimeOrder(int slot);    // starts the timer, once
    void overTimeOrder(int slot);

    int checkCoins(int slot, int orderId) const;
    void completeOrder(int slot, bool bonus); // whoever calls has checked the stock
    bool tryLevelUp();                        // true: the level's award was granted
    std::string getLevelAward() const;

    bool collecting = false; // the level being played gathers materials

    // --- CookingData.cpp: the server's entry and the player's row ---
    void parseActivityData(const rapidjson::Value& entry);
    void updateData(); // stores and uploads the progress

    static std::string vectorIntToStringInt(const std::vector<int>& numbers); // "[1,0]"
    static std::vector<int> stringIntToVectorInt(const std::string& text);

private:
    void loadPlayerActivityData();
    void writeRow();
    void recordTimeOrder();
    void endTimers(int count);
};
