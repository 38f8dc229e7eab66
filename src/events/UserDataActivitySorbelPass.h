#pragma once

#include <string>

// The player's season pass. Only the question of the save is answered yet: without the event there is no
// pass on offer.
class UserDataActivitySorbelPass {
public:
    static UserDataActivitySorbelPass* getInstance() {
        static UserDataActivitySorbelPass pass;
        return &pass;
    }

    std::string getIapInfo() const { return ""; } // which season a purchase pays for, "&key=value"
};
