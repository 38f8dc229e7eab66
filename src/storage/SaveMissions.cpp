#include "storage/DataSave.h"

void CDataSave::loadMissionData() {}

int CDataSave::loadMissionDataCallfunc(void*, int, char**, char**) {
    return 0;
}

MissionData* CDataSave::getFixedIDMission(int) {
    return nullptr;
}

void CDataSave::completeMission(DailyMissionType, int) {}

void CDataSave::saveMissionDataInDB() {}

bool CDataSave::checMissionkExistReceive() {
    return false;
}

void CDataSave::claimMissionAward(int) {}

void CDataSave::changeMission(int, bool) {}
