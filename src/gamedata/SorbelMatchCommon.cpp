#include "gamedata/SorbelMatchCommon.h"

std::string SorbelMatchCommon::getMissionIconFileName(int, int) {
    return {};
}

std::string SorbelMatchCommon::getGoodsIconFileName(int) {
    return {};
}

std::string SorbelMatchCommon::getFileNameWithAwardString(const std::string&) {
    return {};
}

std::string SorbelMatchCommon::getSmalllFileWithAwardString(const std::string&) {
    return {};
}

int SorbelMatchCommon::getItemTypeWithGoodsStr(const std::string&) {
    return 0;
}

std::string SorbelMatchCommon::geItemBgNameWithItemType(int) {
    return {};
}

std::string SorbelMatchCommon::getLockedItemBgNameWithItemType(int) {
    return {};
}

std::string SorbelMatchCommon::getMapBgWithID(int) {
    return {};
}

void SorbelMatchCommon::getMapSpineWithID(int, std::string&, std::string&) {}

std::vector<std::string> SorbelMatchCommon::getResourceWithMapID(int) {
    return {};
}

std::vector<std::string> SorbelMatchCommon::getResourceWithChapter(int) {
    return {};
}

bool SorbelMatchCommon::deleteAccount() {
    return false;
}
