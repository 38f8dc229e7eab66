#include "storage/DataSave.h"

void CDataSave::parseGoodsData() {}

void CDataSave::wrapGoodsData() {}

void CDataSave::SaveGoodsDataInDB() {}

int CDataSave::getFixedIdGoodsCount(const std::string&) const {
    return 0;
}

int CDataSave::getFixedTypePropCount(int) const {
    return 0;
}

int CDataSave::increaseFixedIdGoods(std::string, int, bool) {
    return 0;
}

int CDataSave::decreaseFixedIdGoods(std::string, int, bool) {
    return 0;
}

void CDataSave::recordGoodsChange(const std::string&, int, bool) {}

void CDataSave::goodsDataSync(const std::vector<std::pair<std::string, int>>&) {}

void CDataSave::goodsDataSyncWithJson(const rapidjson::Value&) {}

void CDataSave::goodsDataSyncWithStrConfig(const std::string&) {}

void CDataSave::goodsDataSyncWithGold(int) {}

void CDataSave::goodsDataSyncWithSorbelCoin(int) {}
