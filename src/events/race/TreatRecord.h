#pragma once

#include <utility>
#include <vector>

#include "gamedata/StrDataBase.h"

// The treat: wins in a row raise its stage, which brings goods into the next level; ActivityManager has its
// rules. A reset keeps what belongs to the level being played.
class StrDataSorbelTreat : public StrDataBase {
public:
    StrDataSorbelTreat() { tag = kAccountTag; }
    void reset() override {
        valid = festival = countdown = cycle = stage = 0;
        buff.clear();
        stage_raised = stage_dropped = false;
    }

    int festival = 0; // 3: Thanksgiving
    int cycle = 0;
    int stage = 0; // 0: no goods
    int maxLevel = 3;
    int requiredLevel = 50;
    int countdown = 0;
    std::vector<std::vector<std::pair<int, int>>> buff; // for each stage: item and count
    int previous_stage = 0;                             // before the last win or loss
    bool stage_raised = false;                          // the popup has yet to show it
    bool stage_dropped = false;
    bool in_treat_level = false; // the level being played counts
};

inline StrDataSorbelTreat DataSorbelTreat;
