#pragma once

#include <optional>

#include "Dice.h"
#include "tests/rig/screens/game.h"

// Who plays a run, and what phone and server hold for him at each start of the game.
struct Player {
    void complete(Dice& dice, rig::Game& game); // what the command line has left open

    // Before a start: takes a phone, and lets the server choose its offers.
    rig::Setup beginDay(rig::Game& game, Dice& dice, int appUpdates) const;

    int level = 0;
    std::vector<std::string> events;
    std::string store;
    std::optional<bool> pays; // else he backs out of every purchase
    std::string language;     // of his phones
    bool shortPass = false;   // its track can be finished in one sitting
};
