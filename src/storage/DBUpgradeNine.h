#pragma once

#include <map>
#include <string>

#include "base/names.h"

// The save's step to version 9: gold, energy and boosters, until then columns and rows of their own,
// become the goods text of each player.
class DBUpgradeNine : public Ref {
public:
    static DBUpgradeNine* getInstance();

    void upgrade(); // inside the transaction of the step

private:
    void loadEnergyGoldData();
    static int loadEnergyGoldCallfunc(void*, int columns, char** values, char** names);
    void loadItemData();
    static int loadItemCallfunc(void*, int columns, char** values, char** names);

    std::map<std::string, std::string> m_goods; // by player id
};
