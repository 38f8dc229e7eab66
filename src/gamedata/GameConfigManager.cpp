/*
 * Reads the booster-unlock table on first demand and answers from the cached map until reloadData
 * empties it. Both getters start the load themselves, so no caller has to. The two popup lists are
 * handed out by reference, so a change made by a caller lasts.
 */
#include "gamedata/GameConfigManager.h"

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "storage/DataSave.h"

namespace json = engine::json;

GameConfigManager* GameConfigManager::getInstance() {
    static GameConfigManager manager;
    return &manager;
}

void GameConfigManager::loadConfig_PropUnlock() {
    // An empty map stands for "not loaded", so a file that can't be parsed or has no valid entry
    // is read again at the next call. The test group is asked for only while loading, so a change
    // of group shows only after reloadData.
    if (!m_propUnlock.empty()) return;
    const bool groupB = CDataSave::getInstance()->checkLevelTestAorB() == TestAB_B;
    const char* file = groupB ? "configpropunlock/propunlock_b.json" : "configpropunlock/propunlock_a.json";

    json::Document props;
    if (!json::parse(engine::Files::readText(file), props, file)) return;
    for (size_t i = 0; i < json::size(props); ++i) {
        const json::Value& prop = json::element(props, i);
        const json::Value& type = json::element(prop, 0);
        const json::Value& level = json::element(prop, 1);
        const json::Value& award = json::element(prop, 2);
        if (type.IsInt() && level.IsInt() && award.IsString())
            m_propUnlock[type.GetInt()] = {type.GetInt(), level.GetInt(), award.GetString()};
        else
            engine::logLine("%s: entry %zu is no booster", file, i);
    }
}

int GameConfigManager::getPropUnlockLevel(int propType) {
    loadConfig_PropUnlock();
    const auto prop = m_propUnlock.find(propType);
    return prop == m_propUnlock.end() ? 0 : prop->second.unlockLevel;
}

std::string GameConfigManager::getPropUnlockAwardAtLevel(int level) {
    loadConfig_PropUnlock();
    std::string awards;
    for (const auto& [type, prop] : m_propUnlock) {
        // The map is sorted by booster type, so the awards join in that order: "A=1" and "B=2" at
        // the same level give "A=1+B=2".
        if (prop.unlockLevel == level) awards += (awards.empty() ? "" : "+") + prop.award;
    }
    return awards;
}

void GameConfigManager::reloadData() {
    m_propUnlock.clear();
}

std::vector<int>& GameConfigManager::getPopupLayerRateControl() {
    static std::vector<int> levels = {15, 65, 115};
    return levels;
}

std::vector<int>& GameConfigManager::getPopupLayerPanpageControl() {
    static std::vector<int> levels = {35, 85, 135};
    return levels;
}
