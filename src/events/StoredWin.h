#pragma once

#include <string>

// A win as it is stored: who comes back to it later compares it with what is there then.
struct WonLevel {
    std::string playerID;
    int stageType = 0; // a StageTypeEnum
    int levelID = 0;
    int stars = 0;
    int score = 0;

    bool isOf(int type, int level) const { return stageType == type && levelID == level; }
};

// What storing a win has changed, for the screens that follow it. All empty when the file refused the win.
struct StoredWin {
    WonLevel level;
    bool newMapLevel = false;    // the newest level of the map was won for the first time
    bool showsUnlock = false;    // its map has a level to unlock
    std::string unlockedBooster; // the award that came with the next level; granted already

    bool isStored() const { return level.stars > 0; }
};

// Stores the win of the level that is played, with the stars and the score of DataGameOver: progress, awards,
// missions, the energy that is not taken, and all that the events earn. Whole or not at all.
StoredWin storeWin();

// Adds what that level's bonus has brought: the stars and the score of DataGameOver now, and what the events
// have counted since. False when the file refuses it.
bool raiseWin(const StoredWin& win);

// Stores that a win on the map or of an endless level has become this one, and what its new stars count for.
// Their gold is the piggy bank's.
void raiseOnMainRoad(const WonLevel& win, int newStars);
