#pragma once

#include <string>
#include <utility>
#include <vector>

#include "gamedata/StrDataBase.h"

// The treat: wins in a row raise its stage, which brings goods into the next level; ActivityManager has its
// rules. The stage lives in the settings, so a reset keeps most fields.
class StrDataSorbelTreat : public StrDataBase {
public:
    StrDataSorbelTreat() { tag = kAccountTag; }
    void reset() override {
        valid = festival = countdown = 0;
        buff.clear();
        stage_raised = stage_dropped = false;
    }

    int festival = 0; // 3: Thanksgiving
    std::string levelKey = "SorbelTreat_Key_Level";
    std::string cycleKey = "SorbelTreat_Key_Cycle";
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
