#include "storage/DataSave.h"

void CDataSave::increaseGoodsChangeRecord(const std::string&) {}

void CDataSave::increaseGoodsChangeRecord(const std::vector<std::string>&) {}

void CDataSave::loadGoodsChangeRecrodData() {}

int CDataSave::loadGoodsChangeRecrodCallfunc(void*, int, char**, char**) {
    return 0;
}

std::string CDataSave::getOneGoodsChangeRecordJson() {
    return {};
}

void CDataSave::deleteGoodsChangeRecord(int64_t) {}

void CDataSave::deleteGoodsChangeRecord(const std::vector<int64_t>&) {}

void CDataSave::deleteGoodsChangeRecordSegment(std::vector<int64_t>&) {}
