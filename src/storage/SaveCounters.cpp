#include "storage/DataSave.h"

void CDataSave::loadCountWithTypeData() {}

int CDataSave::loadCountWithTypeDataCallfunc(void*, int, char**, char**) {
    return 0;
}

int CDataSave::getFixedTypeCountTimes(int) const {
    return 0;
}

int CDataSave::addFixedTypeCountTimes(int, int) {
    return 0;
}

void CDataSave::loadPlayerCommonData() {}

int CDataSave::loadPlayerCommonDataCallfunc(void*, int, char**, char**) {
    return 0;
}

void CDataSave::setCommonDataVipId(const std::string&) {}

void CDataSave::loadPlayerChristmasData() {}

int CDataSave::loadPlayerChristmasCallfunc(void*, int, char**, char**) {
    return 0;
}
