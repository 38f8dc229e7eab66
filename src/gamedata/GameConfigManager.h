#pragma once

#include <map>
#include <string>
#include <vector>

// When each booster unlocks and what the player gets for it.
struct PropUnlockNode {
    int propType = 0;
    int unlockLevel = 0;
    std::string award;
};

// The booster-unlock table of the player's test group, and the levels after which the game asks for a
// rating or shows its fan page.
class GameConfigManager {
public:
    static GameConfigManager* getInstance();

    void loadConfig_PropUnlock();
    int getPropUnlockLevel(int propType); // 0 without an entry
    std::string getPropUnlockAwardAtLevel(int level);
    void reloadData();

    std::vector<int>& getPopupLayerRateControl();
    std::vector<int>& getPopupLayerPanpageControl();

private:
    std::map<int, PropUnlockNode> m_propUnlock;
};
