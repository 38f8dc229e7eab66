#include "storage/DataSave.h"

int Days_PlayGame = 0;

void CDataSave::getCheckInData(bool&, int&, int&) {}

bool CDataSave::getCheckInEnable() {
    return false;
}

int CDataSave::playerCheckIn() {
    return 0;
}

int CDataSave::getWatchAwardVideoCountToday() {
    return 0;
}

void CDataSave::increaseWatchAwardVideoCountToday(int) {}

void CDataSave::checkGameStartDays() {}
