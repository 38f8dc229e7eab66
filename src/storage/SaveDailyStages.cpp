#include "storage/DataSave.h"

void CDataSave::loadDailyStageData() {}

int CDataSave::loadDailyStageDataCallfunc(void*, int, char**, char**) {
    return 0;
}

int CDataSave::getDailyStageData(std::vector<DailyStageData>&) const {
    return 0;
}

int CDataSave::getDailyStageMapID(int) const {
    return 0;
}

int CDataSave::getDailyMaxUnlockLevel() const {
    return 0;
}

int CDataSave::getDailyStar(int) const {
    return 0;
}

bool CDataSave::completeDailyStage(int, int) {
    return false;
}

void CDataSave::receiveDailyStageAward(int) {}
