#pragma once

#include <set>

// What the running game has asked for and been told. Some phones keep the game running for weeks, so a day
// begins like a start: beginDay() makes the record anew, whole, and nobody clears a single mark. Others end
// the game after each visit, so what was shown or announced today stands in the settings:
// events/Announcements.h.

inline constexpr int kLongAway = 1800; // seconds; who comes back later begins another visit

// What a start asks for, and whether it has come. Each visit asks for it. What is known stays until the
// answer is here. Both lists of events and the products have records of their own.
struct Visit {
    bool forceUpdateKnown = false;
    bool versionKnown = false;
    bool wheelKnown = false;
    bool newPlayerGiftKnown = false;
    bool adMilestonesKnown = false;
    bool friendsLevelsReceived = false;
    bool playerInfoUploaded = false;
    std::set<int> answeredContests; // periods whose rank award the server has decided on
    bool greeted = false;           // the map has waited for what it may greet with
    bool checkInFailed = false;     // it is still due, and waits for a return to the game
    bool passBought = false;        // lists that lag behind the sale may not know of it
    bool returnGiftOffered = false; // it comes with each visit until it is claimed: no button leads to it
    float seconds = 0;              // in the foreground
};

struct ThisDay {
    int number = 0; // of the day, by the server's clock; 0 until a login has told it
    Visit visit;
    std::set<int> markedSituations; // of a stuck player, each an EventControlEnum
    bool hasLeftHome = false;       // the home scene no longer shows the notice of an update by itself
};
inline ThisDay thisDay;
