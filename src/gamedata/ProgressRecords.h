#pragma once

#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "events/StrAwardBox.h"
#include "gamedata/AppRecords.h"
#include "gamedata/StrDataBase.h"

// Records of the events in which the player makes progress level by level. "Countdown" is an id of
// TimeRecover; an event runs while its countdown has time left.

// Its treat level lives in the settings store, so a reset keeps most fields.
class StrDataSorbelTreat : public StrDataBase {
public:
    StrDataSorbelTreat() { tag = kAccountTag; }
    void reset() override;

    int festival = 0; // 3: Thanksgiving
    std::string levelKey = "SorbelTreat_Key_Level";
    std::string cycleKey = "SorbelTreat_Key_Cycle";
    int maxLevel = 3;
    int requiredLevel = 50;
    int countdown = 0;
    std::vector<std::vector<std::pair<int, int>>> buff; // per treat level: item and count
    int droppedLevel = 0;
    bool raisedShown = false;
    bool droppedShown = false;
    bool appliesToLevel = false;
};

class StrDataActivityPiggyBank : public EventRecord<StrDataActivityPiggyBank> {
public:
    int countdown = 0;
    int limit_stage_level = 0;
    int pig_level = 0;
    int buy_min_gold = 0;
    int max_gold = 0;
    int saved_gold = 0;
    std::string identifier;
    std::vector<int> normalGold; // by stars
    std::vector<int> hardGold;
    int giftIndex = 0;
    int adIndex = 0;
    int adsPerGift = 5;
    std::vector<std::string> adGifts;
};

class StrDataActivityLuckyBalloon : public EventRecord<StrDataActivityLuckyBalloon> {
public:
    int countdown = 0;
    int requiredLevel = 0;
    int cycle = 0;
    int max_level = 0;
    int joined = 0;     // 1: the player has opened the balloon popup in this cycle
    bool shown = false; // the popup was opened from the map
    int grade = 0;
    int progress = 0;
    int savedGrade = 0;
    int savedProgress = 0;
    int challengeLevel = 0;
    std::vector<int> winToUpgrade;
    std::vector<std::string> awards;
};

class StrDataDailyTasks : public EventRecord<StrDataDailyTasks> {
public:
    struct TaskInfo {
        std::string task_id;
        int task_type = 0;
        int target = 0;
        int count = 0;
        int activeness = 0;
        std::string icon;
        std::string desc; // text key
        bool is_claim = false;
    };
    struct AwardInfo {
        int award_id = 0;
        std::string awards;
        int require_activeness = 0;
        bool is_claim = false;
    };

    int countdown = 0;
    int unlock_level = 0;
    int dayCountdown = 0;
    int day = 0;
    int cur_activeness = 0;
    int dayMaxActiveness = 0;
    int weekCountdown = 0;
    int week = 0;
    int weekActiveness = 0;
    int weekMaxActiveness = 0;
    std::vector<TaskInfo> tasks;
    std::vector<AwardInfo> dayAwards;
    std::vector<AwardInfo> weekAwards;
};

class StrDataCooking : public EventRecord<StrDataCooking> {
public:
    static constexpr int kMaterials = 3; // red, blue, yellow

    struct OrderInfo {
        int score = 0;
        std::array<int, kMaterials> pieces = {};
    };
    struct LevelInfo {
        int target_score = 0;
        std::string awards;
        std::vector<int> order;
        std::vector<int> timed_positions; // in `order`
    };

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int cur_level = 0;
    int score = 0;
    int orderTime = 1800; // seconds of a timed order
    int keep_ui = 0;
    std::vector<int> order_timers; // of the timed orders: -1 not started, 0 over, else a countdown
    std::array<int, kMaterials> level_counts = {};    // gathered in the level being played
    std::array<int, kMaterials> chess_collected = {}; // in stock
    std::vector<int> order_finish;                    // of each order of the level, 1: done
    std::map<int, OrderInfo> orders;
    std::map<int, LevelInfo> levels;
};

class StrDataChase : public EventRecord<StrDataChase> {
public:
    struct ChaseInfo {
        int init_distance = 0;
        int max_move_count = 0;
        std::string awards;
    };

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int max_minus_lv = 99999;
    int keep_ui = 0;
    std::map<int, ChaseInfo> chaseInfos;
    bool enabled = false; // for this player in this cycle
    int cur_stage = 0;
    int dest_level = 0;
    int shown_level = 0; // follows dest_level when the map shows the move
    int loss_count = 0;
    int total_level = 0;
    bool in_race_level = false;
    bool flag_start = false;
    bool flag_finish = false;
};

class StrDataEndlessTreasure : public EventRecord<StrDataEndlessTreasure> {
public:
    struct StrTreasure {
        int index = 0;
        int iap_type = 0; // 0: free
        int iap_id = 0;
        std::vector<StrAwardBox> award_list;
    };

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int cur_index = 0;
    std::vector<StrTreasure> treasures;
};

extern StrDataSorbelTreat DataSorbelTreat;
extern StrDataActivityPiggyBank DataActivityPiggyBank;
extern StrDataActivityLuckyBalloon DataActivityLuckyBalloon;
extern StrDataDailyTasks DataDailyTasks;
extern StrDataCooking DataCooking;
extern StrDataChase DataChase;
extern StrDataEndlessTreasure DataEndlessTreasure;
