#pragma once

// The player's part in the cup contest. Only the question of the game's rules is answered yet: without the
// event the contest is closed.
class UserDataActivitySorbelCup {
public:
    static UserDataActivitySorbelCup* getInstance() {
        static UserDataActivitySorbelCup cup;
        return &cup;
    }

    int getStatus() const { return 0; } // 2: joined and running
};
