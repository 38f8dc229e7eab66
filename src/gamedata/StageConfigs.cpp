#include "gamedata/DataGame.h"

int Day_Christmas = 0;

void CDataGame::prepareStageData() {}

SStageConfig* CDataGame::getStageConfig(int, StageTypeEnum) {
    return nullptr;
}

void CDataGame::loadStageDataWithLevel(int) {}

int CDataGame::loadStageDataWithLevelCallback(void*, int, char**, char**) {
    return 0;
}

void CDataGame::parseStageData(SStageConfig&) {}

void CDataGame::reLoadStageConfigs() {}

void CDataGame::loadStageDifficultTag() {}

int CDataGame::loadStageDifficultTagCallback(void*, int, char**, char**) {
    return 0;
}

void CDataGame::tryLoadStageDifficultTag() {}

bool CDataGame::isDiffcultLevel(int) const {
    return false;
}

void CDataGame::writeJsonFileToStageConfig() {}

std::string CDataGame::transStageTypeEnum(StageTypeEnum kind) {
    switch (kind) {
    case StageType_Normal:
        return "Normal";
    case StageType_Christmas:
        return "Christmas";
    case StageType_Daily:
        return "Daily";
    case StageType_ActivityNine:
        return "ActivityNine";
    case StageType_Unlimit:
        return "Unlimit";
    default:
        return "Unknow";
    }
}
