#pragma once

#include <string>

// What storing a win has changed, for the screens that follow it. All empty when the file refused the win.
struct StoredWin {
    bool newMapLevel = false;    // the newest level of the map was won for the first time
    bool showsUnlock = false;    // its map has a level to unlock
    std::string unlockedBooster; // the award that came with the next level; granted already
};

// Stores the win of the level that is played, with the stars and the score of DataGameOver: progress, awards,
// missions, the energy that is not taken, and all that the events earn. Whole or not at all.
StoredWin storeWin();
