#pragma once

#include <map>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

enum StatisticTypeEnum : int;
struct MessageHttp;
struct RequestProperty;

class StrDataDailyTasks : public EventRecord<StrDataDailyTasks> {
public:
    struct TaskInfo {
        std::string task_id; // what it counts
        int task_type = 0;
        int target = 0;
        int count = 0;
        int activeness = 0; // for claiming it
        std::string icon;
        std::string desc; // text key
        bool is_claim = false;

        bool isClaimable() const { return !is_claim && count >= target; }
    };
    struct AwardInfo {
        int award_id = 0;
        std::string awards;
        int require_activeness = 0;
        bool is_claim = false;
    };
    // The day or the week: the activeness of claimed tasks unlocks its gifts.
    struct Period {
        int countdown = 0;
        int time_id = 0; // the server's number of it
        int activeness = 0;
        int max_activeness = 0;        // what the last gift needs
        std::vector<AwardInfo> awards; // by what they need
    };

    int countdown = 0;
    int unlock_level = 0;
    Period day;
    Period week;
    std::vector<TaskInfo> tasks;
};

extern StrDataDailyTasks DataDailyTasks;

// The tasks of the day. The game counts, and keeps the counts over a restart; the server sets the tasks and
// knows what was claimed.
class UserDataActivityDailyTasks {
public:
    static constexpr char TaskType_PassLevel[] = "pass_level";
    static constexpr char TaskType_SuccessPassLevel[] = "success_pass_level";
    static constexpr char TaskType_PropBeforeLevel[] = "prop_before_level";
    static constexpr char TaskType_PropInLevel[] = "prop_in_level";
    static constexpr char TaskType_EliminateRed[] = "eliminate_red";
    static constexpr char TaskType_EliminateWhite[] = "eliminate_white";
    static constexpr char TaskType_EliminateBlue[] = "eliminate_blue";
    static constexpr char TaskType_EliminateGreen[] = "eliminate_green";
    static constexpr char TaskType_EliminatePurple[] = "eliminate_purple";
    static constexpr char TaskType_SyntheticRocket[] = "synthetic_rocket";
    static constexpr char TaskType_syntheticBoom[] = "synthetic_boom";
    static constexpr char TaskType_SyntheticRainbow[] = "synthetic_rainbow";
    static constexpr char TaskType_SyntheticProp[] = "synthetic_prop";
    static constexpr char TaskType_SyntheticProp2[] = "synthetic_prop_2";
    static constexpr char TaskType_WatchAd[] = "watch_ad";

    static UserDataActivityDailyTasks* getInstance() {
        return Singleton<UserDataActivityDailyTasks>::getInstance();
    }

    // --- UserDataActivityDailyTasks.cpp: counting and claiming ---
    bool checkShowIcon() const;
    bool checkTipInfo() const;
    bool checkPostLayer() const; // at most once a day
    void recordShowLayer();

    void completeTask(const std::string& taskId, int n);
    void handleStatistic(const std::map<StatisticTypeEnum, int>& counts); // of one frame

    // By position in the record's list. True when the request went out; its reply is posted then, with the
    // document after a success. The replies grant.
    bool claimTaskActiveness(int index);
    bool claimTodayGift(int index);
    bool claimWeekGift(int index);
    void requestNet_ClaimTaskActiveness(const RequestProperty* request, const MessageHttp* message);
    void requestNet_ClaimTodayGift(const RequestProperty* request, const MessageHttp* message);
    void requestNet_ClaimWeekGift(const RequestProperty* request, const MessageHttp* message);

    // --- DailyTasksData.cpp: the server's entry, the player's row and the upload ---
    void parseActivityData(const rapidjson::Value& entry);
    bool checkDayEnd();        // true: it is over, the record is emptied and the next day is being fetched
    void tryUpdateTaskInfos(); // uploads the counts when they have changed
    void requestNet_TasksData(const RequestProperty* request, const MessageHttp* message);

    std::string wrapCompletedData() const; // "pass_level=2+watch_ad=0"
    static std::map<std::string, int> parseCompletedData(const std::string& text);

private:
    void loadPlayerActivityData();
    void synchronousTask();

    std::string uploaded_tasks = "[]"; // as they were last sent
};
