#include "storage/DataSave.h"

void CDataSave::loadCurrentLoginAccount() {}

void CDataSave::saveCurrentLoginAccount() {}

void CDataSave::loadCoonectedState() {}

bool CDataSave::getConnetedServer(SocialType) const {
    return false;
}

void CDataSave::setConnetedServer(SocialType, bool) {}

void CDataSave::logoutClear(SocialType) {}

void CDataSave::increaseLocalPlayerID(const std::string&, const std::string&, const std::string&) {}

void CDataSave::changeLocalPlayerID(const std::string&, const std::string&, const std::string&, bool) {}

void CDataSave::handleLoginWithChangeAccount() {}

bool CDataSave::loginSuccess(RequestNetEnum, const std::string&) {
    return false;
}

void CDataSave::setPlayerProfile(const std::string&, const std::string&) {}

void CDataSave::tryUploadPlayerProfile() {}
