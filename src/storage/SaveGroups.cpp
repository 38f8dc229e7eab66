#include "storage/DataSave.h"

void CDataSave::refreshAbTestData(const std::vector<std::pair<std::string, std::string>>&) {}

void CDataSave::parseAbTestData() {}

std::string CDataSave::checkTestAorB(const std::string&) const {
    return {};
}

std::string CDataSave::checkLevelTestAorB() {
    return {};
}

void CDataSave::parseSetPersonalActivityData(const rapidjson::Value&) {}

void CDataSave::increaseActivityInfoInDB(StrDataCollected&) {}

void CDataSave::updateActivityInfoInDB(StrDataCollected&) {}

CDataSave::ActivityInfoRows& CDataSave::queryActivityInfo(int, int) {
    return m_activityInfo;
}

int CDataSave::queryActivityInfoCallfunc(void*, int, char**, char**) {
    return 0;
}

bool CDataSave::getExchangeCodeExist(const std::string& code) {
    return getDataCount("SELECT count(*) FROM exchangecode WHERE code = ?", {code}) > 0;
}

void CDataSave::recordExchangeCode(const std::string& code, const std::string& productid) {
    execSQL("INSERT INTO exchangecode (code, productid) VALUES (?, ?)", {code, productid});
}
