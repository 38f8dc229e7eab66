#pragma once

#include <map>
#include <set>

// What the running game has shown, asked for and announced. Phones keep the game running for weeks, so a day
// begins like a start: beginDay() makes the record anew, whole, and nobody clears a single mark. What belongs
// to an event's cycle lies in that event's record, and what must outlast a restart in the settings.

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
    float seconds = 0;              // in the foreground
};

struct ThisDay {
    int number = 0; // of the day, by the server's clock; 0 until a login has told it
    Visit visit;

    // By the number of its popup, the countdown with which each offer was announced: a new cycle within the
    // day has another one.
    std::map<int, int> announced;
    bool versionUpdateShown = false;

    bool versionUpdateOpened = false; // its button needs no dot any more
    bool freeGiftsOpened = false;     // likewise
    bool randGiftOpened = false;
    bool rateGuideClosed = false;
    std::set<int> markedSituations; // of a stuck player, each an EventControlEnum
    bool hasLeftHome = false;       // the home scene no longer shows the notice of an update by itself
};
inline ThisDay thisDay;
