#include "gamedata/DataGame.h"

#include "base/log.h"
#include "platform/PlatformInterface.h"

std::string G_IapCurrency;

int currentIapChannel() {
    const int channel = G_IapChannel;
    if (channel == IapChannel::FLAG_Error) engine::logLine("currentIapChannel is IapChannel::FLAG_Error!");
    return channel;
}

void CDataGame::loadIapConfigData() {}

int CDataGame::loadIapConfigCallback(void*, int, char**, char**) {
    return 0;
}

void CDataGame::parseLocalIapConfigData() {}

void CDataGame::loadShopIapList() {}

void CDataGame::parseShopIapNameList(const rapidjson::Value&) {}

void CDataGame::updateAllIapDataList(std::vector<IapConfigData>) {}

void CDataGame::updatePrices(const std::string&, const std::string&) {}

std::vector<IapConfigData>& CDataGame::getTotalIapData(bool) {
    return m_vecIap;
}

std::vector<std::string> CDataGame::getTotalIapIdentifier(bool) {
    return {};
}

IapConfigData* CDataGame::getFixedTypeIDIapData(int, int) {
    return nullptr;
}

IapConfigData* CDataGame::getFixedIdentifierIapData(const std::string&) {
    return nullptr;
}

IapConfigData* CDataGame::getFixedNameIapData(const std::string&) {
    return nullptr;
}

IapConfigData* CDataGame::getFixedUUIDIapData(int) {
    return nullptr;
}

bool CDataGame::checkFixedIapDataEnable(const IapConfigData*) const {
    return false;
}

void CDataGame::getFixedTypeIapData(int, std::vector<IapConfigData>&, bool) const {}

void CDataGame::getShopIapData(const std::string&, std::vector<IapConfigData>&, bool) {}

void CDataGame::getShopIapData(std::vector<IapConfigData>&, bool) {}
