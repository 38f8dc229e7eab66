#include "net/NetDataFriends.h"

#include <set>

#include "core/Constants.h"
#include "gamedata/ThisDay.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "social/FBRankData.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"

namespace json = engine::json;

namespace {

// One row of either reply.
struct FriendRow {
    explicit FriendRow(const json::Value& row)
        : id(json::toText(json::element(row, 0)))
        , number(json::toInt(json::element(row, 1)))
        , privilege(json::toInt(json::element(row, 4)) != 0) {
        if (!SorbelFacebookManager::isOffered()) return;
        user = SorbelFacebookManager::getInstance()->getFriendDataByID(id);
        user.extraText = json::toText(json::element(row, 2));
        user.headPicture = json::toText(json::element(row, 3));
        user.levelFlag = privilege;
    }

    std::string id;
    int number; // the highest level, or the score
    bool privilege;
    FBUserData user;
};

std::vector<FriendRow> rowsOf(const json::Value& list) {
    const std::span rows = json::elements(list);
    return {rows.begin(), rows.end()};
}

std::string friendsText() {
    return "{\"friends\":" + SorbelFacebookManager::getInstance()->getFriendIDs() + "}";
}

bool isForThisPlayer(const RequestProperty* request, const ServerReply& reply) {
    return reply.readable() && request->userId == CDataSave::getInstance()->getPlayerID();
}

} // namespace

bool ServerDataManager::friendsKnown() {
    return CDataSave::getInstance()->getConnetedServer(SocialType_Facebook) &&
           SorbelFacebookManager::getInstance()->isFriendsRequestSuccess();
}

void ServerDataManager::requestFBFriendsMaxLevel() {
    requestNetData(RequestNet_FriendsMaxLevel, {{"data", friendsText()}});
}

void ServerDataManager::requestFBFriendsLevelScore(int level) {
    if (!friendsKnown() || CDataSave::getInstance()->fixedLevelFriendsRankExist(level)) return;
    requestNetData(RequestNet_FriendsLevelScore, {{"level", std::to_string(level)}, {"data", friendsText()}});
}

void NetDataFriends::handleDataFriendsMaxLevel(const RequestProperty* request, const MessageHttp* message) {
    const ServerReply reply(message);
    if (!isForThisPlayer(request, reply)) return;
    CDataSave& save = *CDataSave::getInstance();
    save.clearFriendsMaxLevel();
    for (const FriendRow& row : rowsOf(reply["friendsLevelInfo"]))
        save.setFriendsLevelData(row.number, row.user);
    thisDay.visit.friendsLevelsReceived = true;
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateFriendsMaxLevel);
}

// An empty list is stored too: the ranking strip watches the save for it.
void NetDataFriends::handleDataFriendsLevelScore(const RequestProperty* request, const MessageHttp* message) {
    const ServerReply reply(message);
    if (!isForThisPlayer(request, reply)) return;
    std::set<std::string> seen;
    std::vector<FBRankData> ranks;
    for (const auto& [id, score, privilege, user] : rowsOf(reply["friendsPoint"])) {
        if (seen.insert(id).second)
            ranks.push_back({user.name, user.pictureUrl, score, user.extraText, user.headPicture, privilege});
    }
    CDataSave::getInstance()->updateFriendsRankData(json::toInt(reply["level"]), std::move(ranks));
}
