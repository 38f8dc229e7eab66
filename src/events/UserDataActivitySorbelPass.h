#pragma once

#include <string>

// The player's season pass. Only the questions of the save are answered yet: without the event there is no
// pass on offer.
class UserDataActivitySorbelPass {
public:
    static UserDataActivitySorbelPass* getInstance() {
        static UserDataActivitySorbelPass pass;
        return &pass;
    }

    int getStatus() const { return 0; }           // 2, 4 and 5: wins count
    std::string getIapInfo() const { return ""; } // which season a purchase pays for, "&key=value"
    int checkEnergyMaxLimit() const { return 5; } // more for the owner of its gold track
    bool checkPrivilege() const { return false; } // whether the player is that owner
};
