#pragma once

#include <string>

// The tasks of the day. Only the call of the save is there yet: without the event nothing is counted.
class UserDataActivityDailyTasks {
public:
    static constexpr char TaskType_PropBeforeLevel[] = "prop_before_level";
    static constexpr char TaskType_PropInLevel[] = "prop_in_level";

    static UserDataActivityDailyTasks* getInstance() {
        static UserDataActivityDailyTasks tasks;
        return &tasks;
    }

    void completeTask(const std::string&, int) {}
};
