#pragma once

#include <string>
#include <vector>

#include "standin/Account.h"
#include "standin/Calendar.h"

namespace standin {

// A row of a ranking: a made-up player, or a real one.
struct Rival {
    std::string id; // a number
    std::string name;
    std::string head;
    bool vip = false;
    int score = 0;
};

// The same number from 0 to `count` - 1 for the same `subject`, on every machine. The server draws with it,
// so that it takes nothing from the game's generators and a repeated run meets the same luck.
int draw(const std::string& subject, int count);
// The place in `list` of an object, drawn by the objects' member "weight".
int drawByWeight(const std::string& subject, const Json& list);

// `count` made-up players, the same for the same `group`, best first. The best has about `best` points.
std::vector<Rival> rivals(const std::string& group, int count, int best);

// A contest of `player` against `count` rivals, whose points grow through the cycle to their final ones.
struct Ranking {
    std::vector<Rival> rows; // best first, with the player, who wins a tie unless without points
    int rank = 0;            // of the player, from 1
};
Ranking contest(const std::string& event, const Cycle& cycle, int count, int best, const Account& player,
                int score);

} // namespace standin
