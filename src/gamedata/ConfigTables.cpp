#include "gamedata/DataGame.h"

void CDataGame::loadGoodsGoldData() {}

void CDataGame::loadEnergyShopData() {}

void CDataGame::loadCheckInData() {}

void CDataGame::loadChristmasAwardData() {}

void CDataGame::loadAdsProjectData() {}

void CDataGame::loadRebornConfigData() {}

void CDataGame::loadMissionConfigData() {}

void CDataGame::loadMissionDescribe() {}

void CDataGame::loadStageAward() {}

void CDataGame::loadTreasureboxAward() {}

int CDataGame::loadGoodsGoldCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadEnergyShopCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadCheckInCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadChristmasAwardCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadAdsProjectCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadRebornConfigCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadMissionConfigCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadMissionDescribeCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadStageAwardCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::loadTreasureboxAwardCallback(void*, int, char**, char**) {
    return 0;
}

void CDataGame::getFixedTypeGoodsGoldData(int, std::vector<GoodsGoldData>&) const {}

GoodsGoldData* CDataGame::getFixedTypeNumberGoodsGoldData(int, int) {
    return nullptr;
}

EnergyShopData* CDataGame::getFixedEnergyShopData(int) {
    return nullptr;
}

std::vector<CheckInData> CDataGame::getFixedTypeCheckInData(int) const {
    return {};
}

CheckInData* CDataGame::getFixedTypeDayCheckInData(int, int) {
    return nullptr;
}

std::string CDataGame::getChristmasAward(int, int) const {
    return {};
}

AdsProjectData* CDataGame::getFixedAdsData(int, int) {
    return nullptr;
}

SRebornConfig* CDataGame::getFixedTimesRebornData(int) {
    return nullptr;
}

MissionConfigData* CDataGame::randomFixedDifficultMission(int, int, int) {
    return nullptr;
}

MissionConfigData* CDataGame::getFixedIdMission(int) {
    return nullptr;
}

int CDataGame::getFixedMissionSkipGold(int, int) const {
    return 0;
}

std::string CDataGame::getMissionDescribe(int) const {
    return {};
}

std::string CDataGame::getStageAward(int) const {
    return {};
}

int CDataGame::getStageAwardQuality(int) const {
    return 0;
}

void CDataGame::transTreasureboxInfo(int&, int&, int&, std::string&) const {}
