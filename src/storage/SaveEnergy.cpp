#include "storage/DataSave.h"

int Energy_MaxLimit = 5;
int Energy_RecoverTime = 1800;
int Energy_RecoverRemain = 0;
int Energy_UnLimitRemain = 0;
int Energy_VideoRemain = 0;

int CDataSave::getEnergyMaxLimit() {
    return 0;
}

int CDataSave::getPlayerEnergy() {
    return 0;
}

void CDataSave::checkEnergyRecover() {}

bool CDataSave::consumeEnergy() {
    return false;
}

void CDataSave::handleConsumeEnergy() {}

void CDataSave::deleteConsumeEnergy() {}

void CDataSave::checkUnLimitConsume() {}

void CDataSave::increaseEnergyUnlimitTime(float) {}

void CDataSave::syncUnlimitConsumeInDB() {}

bool CDataSave::checkVideoGetEnergy() {
    return false;
}

void CDataSave::recordVideoGetEnergy() {}

bool CDataSave::checkShareGetEnergy() {
    return false;
}

void CDataSave::energyTimeDataSync(const rapidjson::Value&) {}
