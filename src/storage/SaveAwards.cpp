#include "storage/DataSave.h"

void CDataSave::playerGetAward(const std::string&, bool, const std::string&) {}

std::string CDataSave::awardHold(const std::string&) {
    return {};
}

std::string CDataSave::queryHoldAward(const std::string&) const {
    return {};
}

void CDataSave::deleteHoldAward(const std::string&) {}

void CDataSave::handleGetHoldAward() {}
