#include "storage/DataSave.h"

void CDataSave::loadFacebookInfo() {}

int CDataSave::loadFacebookInfoCallfunc(void*, int, char**, char**) {
    return 0;
}

void CDataSave::increaseFacebookInfo(const std::string&) {}

void CDataSave::updateFacebookInfoToDB() {}

void CDataSave::updateFriendsRankData(int, std::vector<FBRankData>) {}

std::vector<FBRankData> CDataSave::getFriendsRankData(int) {
    return {};
}

void CDataSave::setFriendsLevelData(int, const FBUserData&) {}

FBUserData CDataSave::getMaxLevelFriend() {
    return {};
}

void CDataSave::resetFriendVipHead() {}
