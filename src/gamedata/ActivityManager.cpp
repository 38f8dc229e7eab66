#include "gamedata/ActivityManager.h"

void ActivityManager::start() {}
void ActivityManager::update(float) {}

void ActivityManager::updateSpin() {}
bool ActivityManager::checkSpinEnable() const {
    return false;
}

bool ActivityManager::checkCollectedLineEnable() const {
    return false;
}
void ActivityManager::increaseCollectedLine(int) {}
void ActivityManager::claimCollectedLineAttendingAward() {}
void ActivityManager::claimCollectedLineRankAward() {}
void ActivityManager::updateCLRankAward() {}

bool ActivityManager::checkSorbelTreatEnable() const {
    return false;
}
int ActivityManager::getSorbelTreatCurrentLevel() const {
    return 0;
}
void ActivityManager::recordSorbelTreatTag() {}
bool ActivityManager::existSorbelTreatTag() const {
    return false;
}
void ActivityManager::deleteSorbelTreatTag() {}
void ActivityManager::tryUpgradeSorbelTreat() {}
void ActivityManager::tryDowngradeSorbelTreat() {}

int ActivityManager::checkCollectCount(StageTypeEnum, int) {
    return 0;
}
std::vector<int> ActivityManager::checkCollectActivitys() const {
    return {};
}
