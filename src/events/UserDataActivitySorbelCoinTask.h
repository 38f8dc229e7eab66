#pragma once

// The tasks that earn premium coins. Only the call of the save is there yet: without the event nothing
// is counted.
class UserDataActivitySorbelCoinTask {
public:
    static UserDataActivitySorbelCoinTask* getInstance() {
        static UserDataActivitySorbelCoinTask tasks;
        return &tasks;
    }

    void completeTask(int) {} // 1: a booster was used
};
