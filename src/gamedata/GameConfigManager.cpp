#include "gamedata/GameConfigManager.h"

GameConfigManager* GameConfigManager::getInstance() {
    static GameConfigManager manager;
    return &manager;
}

void GameConfigManager::loadConfig_PropUnlock() {}

int GameConfigManager::getPropUnlockLevel(int) {
    return 0;
}

std::string GameConfigManager::getPropUnlockAwardAtLevel(int) {
    return {};
}

void GameConfigManager::reloadData() {}

std::vector<int>& GameConfigManager::getPopupLayerRateControl() {
    static std::vector<int> levels;
    return levels;
}

std::vector<int>& GameConfigManager::getPopupLayerPanpageControl() {
    static std::vector<int> levels;
    return levels;
}
