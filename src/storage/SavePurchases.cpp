#include "storage/DataSave.h"

void CDataSave::addOneIapRecord(const std::string&, const std::string&, const std::string&, std::string) {}

void CDataSave::loadIapRecordData() {}

int CDataSave::loadIapRecordDataCallfunc(void*, int, char**, char**) {
    return 0;
}

IapRecordData* CDataSave::getOneIapRecord() {
    return nullptr;
}

void CDataSave::deleteFixedIapRecord(const std::string&) {}

bool CDataSave::checkIapRecordData(const std::string&) {
    return false;
}

bool CDataSave::checkIapRecordData(int, int) {
    return false;
}

int CDataSave::getIapRecordSize() {
    return 0;
}

int CDataSave::getIapTimes(const std::string&) const {
    return 0;
}

void CDataSave::increaseIapTimes(const std::string&, int) {}

void CDataSave::resetZeroIapTimes(const std::string&) {}

void CDataSave::parseSetPersonalIapData(const rapidjson::Value&, const rapidjson::Value*) {}

bool CDataSave::checkGoldExistReceive() {
    return false;
}

void CDataSave::setPurchaseSum(float) {}

void CDataSave::addPurchaseSum(float) {}

void CDataSave::setHadRecharge() {}

bool CDataSave::checkIapRemoveAD() {
    return false;
}

void CDataSave::recordIapRemoveAD() {}
