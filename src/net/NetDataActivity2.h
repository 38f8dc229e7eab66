#pragma once

#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"

// The second list of events: the season pass and the cup. Only the call of the account switch is there yet.
class NetDataActivity2 {
public:
    static NetDataActivity2* getInstance() {
        static NetDataActivity2 list;
        return &list;
    }

    void resetAllActivity() {
        DataSorbelPass.reset();
        DataSorbelCup.reset();
    }
};
