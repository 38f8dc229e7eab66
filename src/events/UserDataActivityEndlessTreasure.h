#pragma once

#include <string>

// The player's way along the endless treasure, an event that sells boxes. Only the question of the save
// is answered yet: without the event there is no box on offer.
class UserDataActivityEndlessTreasure {
public:
    static UserDataActivityEndlessTreasure* getInstance() {
        static UserDataActivityEndlessTreasure treasure;
        return &treasure;
    }

    std::string getIapInfo() const { return ""; } // which box a purchase pays for, "&key=value"
};
