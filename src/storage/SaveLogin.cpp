#include "storage/DataSave.h"

#include <algorithm>

#include "base/json.h"
#include "base/log.h"
#include "base/misfits.h"
#include "core/kit/BuglyMediation.h"
#include "core/messages/MainThreadHandler.h"
#include "core/time/ServerClock.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SorbelMatchCommon.h"
#include "net/NetDataInAppPurchase.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/DKStatisticsIntegrate.h"
#include "social/FacebookData.h"
#include "storage/AwardKinds.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace json = engine::json;

namespace {

constexpr int kAccountGone = 500000; // "status" of an account that the server has deleted

SocialType socialTypeOf(const std::string& name) {
    if (name == "Facebook") return SocialType_Facebook;
    if (name == "Apple") return SocialType_Apple;
    return name == "Wechat" ? SocialType_Wechat : SocialType(0);
}

// A number won't do: with a false id or key, the player would seem logged in and nothing would get through.
bool hasText(const json::Value& reply, const char* key) {
    const json::Value& value = json::member(reply, key);
    return json::fits(value, value.IsString() && value.GetStringLength() > 0);
}

} // namespace

// The order matters: first whose save it is, then the name, which the new player's record decides, then what
// the server knows of that player, and last the rest of the game.
bool CDataSave::loginSuccess(RequestNetEnum kind, const std::string& body) {
    json::Document reply;
    if (!json::parse(body, reply, "login reply")) return false;
    const json::Value& status = json::member(reply, "status");
    if (status.IsInt() && status.GetInt() == kAccountGone) {
        SorbelMatchCommon::deleteAccount();
        return false;
    }
    const std::string key = json::getText(reply, "pkey");
    if (!hasText(reply, "user_id") || !hasText(reply, "pkey")) {
        engine::logLine("The login reply names no player or has no key");
        return false;
    }
    for (const char* name : {"social_type", "social_id"}) // a false binding would go into every later login
        if (const json::Value& value = json::member(reply, name);
            !json::fits(value, value.IsNull() || value.IsString())) {
            engine::logLine("The login reply's \"%s\" is no text", name);
            return false;
        }
    bool changed = false;
    if (!followAccount(kind, reply, changed)) return false;

    PublicKey = key;
    BuglyMediation::SetUserId(m_playerID);
    json::getBool(reply, "newCreateAccount") ? DKFirebase::setSignUp() : DKFirebase::setLogin();
    DataCommon.fbAward = json::getInt(reply, "fb_award", DataCommon.fbAward);

    followProfile(reply);
    followData(reply);
    if (kind == RequestNet_LoginWithSocialID)
        setConnetedServer(socialTypeOf(json::getText(reply, "social_type")), true);

    const json::Value& created = json::member(reply, "create_time");
    if (created.IsInt64() && json::member(reply, "cur_time").IsInt64())
        DKStatisticsIntegrate::getInstance()->setLoginFirstSecond(created.GetInt64());

    if (changed) handleLoginWithChangeAccount();
    followEndlessMode(reply);
    MainThreadHandler& tasks = *Singleton<MainThreadHandler>::getInstance();
    tasks.newTask([] { ServerDataManager::getInstance()->uploadEnergyTime(); }, "UpLoadEnergyTime", nullptr);
    tasks.newTask([] { ServerDataManager::getInstance()->uploadLevelData(); }, "UpLoadLevelData", nullptr);
    return true;
}

// Makes the account of the reply the current player. An account that the server has just created takes over
// all that the device player has, one that existed only the levels. False when the reply is about a stranger
// or the save can't follow; nothing has changed then.
bool CDataSave::followAccount(RequestNetEnum kind, const rapidjson::Value& reply, bool& changed) {
    const std::string id = json::getText(reply, "user_id");
    const std::string socialType = json::getText(reply, "social_type");
    const std::string socialId = json::getText(reply, "social_id");
    const bool newAccount = json::getBool(reply, "newCreateAccount");
    const bool devicePlayer = m_playerID == "0";
    // A login of the player may answer with another one only when the save had the social service wrong.
    const bool replaced = kind == RequestNet_LoginUser && !devicePlayer && m_playerID != id;
    if (replaced && !getChangeSocialType()) return false;

    Transaction account(getSqliteDataSave());
    if (replaced) execSQL("DELETE FROM player WHERE playerid = ?", {m_playerID});
    if (devicePlayer) {
        changeLocalPlayerID(id, socialType, socialId, !newAccount);
        changed = !newAccount;
    } else if (newAccount || m_playerID != id) {
        if (!isLocalPlayer(id)) increaseLocalPlayerID(id, socialType, socialId);
        m_playerID = id;
        saveCurrentLoginAccount();
        changed = true;
    } else if (emptyStr(m_playerInfo->social_id) && !emptyStr(socialId)) {
        bindPlayer(socialType, socialId);
    }
    if (!account.commit()) return false;
    if (changed) loadData();
    return true;
}

// Name and avatar that the player chose on this device win until the server has them. A bound Facebook
// account lends its picture to all who have no built-in head.
void CDataSave::followProfile(const rapidjson::Value& reply) {
    const json::Value& userName = json::member(reply, "user_name");
    const json::Value& userAvatar = json::member(reply, "avatar");
    const std::string name = userName.IsString() ? json::toText(userName) : m_playerInfo->pet_name;
    const std::string avatar = userAvatar.IsString() ? unpackAvatar(json::toText(userAvatar)) : "";
    const std::string picture = getConnetedServer(SocialType_Facebook) ? DataFacebook.picture : "";
    const auto takesPicture = [&picture](const std::string& head) {
        return !picture.empty() && !head.starts_with("head_icon");
    };
    const std::string ownAvatar = m_playerInfo->head_url;

    if (m_playerInfo->change_name_flag != 0)
        setPlayerProfile(m_playerInfo->pet_name, takesPicture(ownAvatar) ? picture : ownAvatar);
    else if (!avatar.empty() && takesPicture(avatar) && avatar != picture)
        setPlayerProfile(name.empty() ? m_playerInfo->pet_name : name, picture);
    else
        storeProfile(name, userAvatar.IsString() ? avatar : ownAvatar);
}

void CDataSave::followData(const rapidjson::Value& reply) {
    const auto has = [&reply](const char* key) { return !json::member(reply, key).IsNull(); };

    if (const json::Value& avatars = json::member(reply, "puzzle_avatar");
        json::fits(avatars, avatars.IsArray())) {
        std::vector<std::string> ids;
        for (const json::Value& id : json::elements(avatars))
            ids.push_back(json::toText(id));
        refreshPuzzleAvatarData(ids);
    } else if (!avatars.IsNull()) {
        engine::logLine("The avatars of the login reply are no list");
    }
    if (has("ab")) {
        std::vector<std::pair<std::string, std::string>> groups;
        for (const json::Value& test : json::elements(json::member(reply, "ab"))) { // {"name": "group"}
            if (!test.IsObject() || test.ObjectEmpty()) continue;
            groups.emplace_back(json::toText(test.MemberBegin()->name),
                                json::toText(test.MemberBegin()->value));
        }
        refreshAbTestData(groups);
    }
    levelDataSync(json::member(reply, "level"));
    dk::hearServerClock(json::getInt64(reply, "cur_time"));
    energyTimeDataSync(json::member(reply, "energytime"));
    if (has("goods")) goodsDataSyncWithJson(json::member(reply, "goods"));
    goodsDataSyncWithJsonUnlimit(json::member(reply, "unlimit_goods"));
    if (has("purchase_info") && has("sub_award_info"))
        parseSetPersonalIapData(json::member(reply, "purchase_info"), &json::member(reply, "sub_award_info"));
    setPurchaseCount(json::getInt(reply, "count_purchase", getPurchaseCount()));
    if (has("purchase_sum")) {
        setPurchaseSum(static_cast<float>(json::getDouble(reply, "purchase_sum", getPurchaseSum())));
        NetDataInAppPurchase::checkIapsWithPurchaseSum();
    }
    parseSetPersonalActivityData(reply);
}

// Played on another device the mode may have come further than here.
void CDataSave::followEndlessMode(const rapidjson::Value& reply) {
    UserDataActivityUnlimitModel& endless = *UserDataActivityUnlimitModel::getInstance();
    endless.loadLocalData();
    StrDataUnlimitModel& mode = DataUnlimitModel;
    mode.stageLevel =
        std::max(mode.stageLevel, wholeAmount(json::getDouble(reply, "unlimit_stage_level", -1) + 1));
    mode.stageTrophy = std::max(mode.stageTrophy, json::getInt(reply, "unlimit_stage_trophy"));
    const int stars = json::getInt(reply, "unlimit_stage_star");
    if (stars <= mode.stageStar) return;
    mode.stageStar = stars;
    endless.recordGetStar(); // they were shown there
}
