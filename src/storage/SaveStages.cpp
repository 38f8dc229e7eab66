#include "storage/DataSave.h"

void CDataSave::initStageData() {}

int CDataSave::loadStageData(void*, int, char**, char**) {
    return 0;
}

int CDataSave::getCurrentMaxUnlockLevel() const {
    return 0;
}

int CDataSave::getCurrentMaxCompleteLevel() const {
    return 0;
}

int CDataSave::getHaveGetStarWithChapter(int) const {
    return 0;
}

int CDataSave::getGetStarWithLevel(int) const {
    return 0;
}

int CDataSave::getStageStar(int) const {
    return 0;
}

int CDataSave::getStageScore(int) const {
    return 0;
}

int CDataSave::getFixedLevelLosingStreak(int) const {
    return 0;
}

int CDataSave::getTotalStar() const {
    return 0;
}

bool CDataSave::checkLevelUnlock(int) const {
    return false;
}

bool CDataSave::checkChapterUnlock(int) const {
    return false;
}

void CDataSave::addStageData(int, int, int, int) {}

void CDataSave::addPlayerStageDataInDB(int) {}

void CDataSave::updatePlayerStageDataInDB(int) {}

void CDataSave::deletPlayerStageDataInDB(int) {}

void CDataSave::deleteStageData(int) {}

bool CDataSave::completeStage(int, int, int, int&) {
    return false;
}

int CDataSave::loseStage(int) {
    return 0;
}

void CDataSave::levelDataSync(const rapidjson::Value&) {}
