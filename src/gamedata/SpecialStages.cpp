#include "gamedata/DataGame.h"

std::map<int, SStageConfig> CDataGame::s_mapStageInstant;
std::map<int, SStageConfig> CDataGame::m_mapStageDaily;
std::map<int, SStageConfig> CDataGame::m_mapStageChristmas;

void CDataGame::loadDailyStage() {}

int CDataGame::loadDailyStageCallback(void*, int, char**, char**) {
    return 0;
}

int CDataGame::getTotalDailyChallengeNum() const {
    return 0;
}

int CDataGame::randomGetDailyStageID(int, int) const {
    return 0;
}

void CDataGame::loadDailyAwardConfigData() {}

int CDataGame::loadDailyAwardConfigCallback(void*, int, char**, char**) {
    return 0;
}

std::string CDataGame::randomGetDailyAward(int) const {
    return {};
}

void CDataGame::loadStageChristmas() {}

int CDataGame::loadStageChristmasCallback(void*, int, char**, char**) {
    return 0;
}

SStageConfig* CDataGame::loadStageActNineDataWithLevel(int) {
    return nullptr;
}

int CDataGame::loadStageActNineDataWithLevelCallback(void*, int, char**, char**) {
    return 0;
}

SStageConfig* CDataGame::getStageConfigActivityNine(int) {
    return nullptr;
}

void CDataGame::loadInstantStage() {}
