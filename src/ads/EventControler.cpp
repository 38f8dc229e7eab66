#include "ads/EventControler.h"

#include "base/settings.h"
#include "net/ServerDataManager.h"
#include "storage/DataSave.h"

namespace {

// From where on a player counts as stuck.
constexpr int kStuckLevel = 10;
constexpr int kStuckLosses = 3;

std::string usedBoosterKey() {
    return "UseItem_" + CDataSave::getInstance()->getPlayerID();
}

} // namespace

bool EventControler::checkFirstCondition(EventControlEnum event) {
    if (event == EventControl_EnergyVideoPaid) return true;
    const CDataSave& save = *CDataSave::getInstance();
    const int level = save.getCurrentMaxUnlockLevel();
    return level >= kStuckLevel && save.getFixedLevelLosingStreak(level) >= kStuckLosses;
}

bool EventControler::markEventControl(EventControlEnum event) {
    if (!checkFirstCondition(event)) return false;
    thisDay.markedSituations.insert(event);
    return true;
}

void EventControler::triggeringEvent(EventControlEnum event) {
    if (thisDay.markedSituations.erase(event) == 0) return;
    ServerDataManager::getInstance()->updateControlCondition("Event_ControlAds_" + std::to_string(event));
}

void EventControler::recordBoosterUse() {
    engine::Settings::setBool(usedBoosterKey(), true);
}

void EventControler::checkControlAds_6() {
    if (engine::Settings::getBool(usedBoosterKey())) return;
    markEventControl(EventControl_LostWithoutBooster);
    triggeringEvent(EventControl_LostWithoutBooster);
}
