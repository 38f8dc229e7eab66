#include "storage/DataSave.h"

void CDataSave::wrapUnlimitGoodsData() {}

void CDataSave::syncUnlimitGoodsInDB() {}

void CDataSave::parseUnlimitGoodsData() {}

int CDataSave::increaseUnlimitGoodsTime(const std::string&, float) {
    return 0;
}

int CDataSave::checkUnlimitGoodsRemaining(const std::string&) {
    return 0;
}

int CDataSave::checkUnlimitGoodsRemaining(int) {
    return 0;
}

void CDataSave::goodsDataSyncWithJsonUnlimit(const rapidjson::Value&) {}

bool CDataSave::isPropUnlimit(GoodsTypeEnum) {
    return false;
}

void CDataSave::setUnlimitPropWithLevel(int, int) {}

void CDataSave::recordLimittimeGoods(std::vector<int>) {}

bool CDataSave::checkUseLimittimeGoods(int) const {
    return false;
}

void CDataSave::selectItemTakeInGame(int, int) {}

void CDataSave::consumeItemTakeInGame() {}

bool CDataSave::consumeFixedTypeProp(int, int) {
    return false;
}
