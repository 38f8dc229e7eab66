#pragma once

// The endless mode: levels behind the last one of the map, each a normal level made harder. The game
// server sends the list; without it no level is in the list.
class UserDataActivityUnlimitModel {
public:
    static UserDataActivityUnlimitModel* getInstance() {
        static UserDataActivityUnlimitModel mode;
        return &mode;
    }

    void loadLocalData(); // the player's progress, once for each account

    int transNormalLevel(int) const { return -1; } // the normal level that an endless level is made of
    int getSubStep(int) const { return 0; }        // moves taken off
    int getDifficulty(int) const { return 0; }     // 0: not a hard one
};
