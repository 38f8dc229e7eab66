#include "storage/DataSave.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/text/Text.h"
#include "core/time/Days.h"
#include "core/time/TimeRecover.h"
#include "gamedata/EventRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/ThisDay.h"
#include "net/NetDataActivity2.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "social/FBRankData.h"
#include "social/SorbelFacebookManager.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"
#include "store/SorbelSubscribeManager.h"

using engine::Settings;

namespace {

constexpr char kCurrentAccount[] = "currentLoginAccount";

// Where it is noted that the account is bound to a social service.
struct Binding {
    SocialType type;
    bool StrDataCommon::* flag;
    const char* key;
};
constexpr Binding kBindings[] = {
    {SocialType_Facebook, &StrDataCommon::boundFacebook, "ConnetedServer"},
    {SocialType_Apple, &StrDataCommon::boundApple, "ConnetedServerApple"},
    {SocialType_Wechat, &StrDataCommon::boundWechat, "ConnetedServerWechat"},
};

// Tables whose rows follow the player to a new id. Level progress does so in any case; the rest is
// dropped when the new id is an account that has its own.
struct OwnedTable {
    const char* name;
    const char* owner = "playerid";
    bool log = false; // rows of the device player only, marked so that the id in their text is replaced too
};
constexpr OwnedTable kOwnedTables[] = {
    {"goodspackage"},
    {"mission"},
    {"dailystage"},
    {"goodschangerecord"},
    {"statisticsrecord", "userid", true},
    {"statisticsrecord_intranet", "userid", true},
    // Progress in events. A player whom the server no longer knows gets a new id and keeps it.
    {"activityinfo", "userid"},
    {"activity_sorbelcup"},
    {"activity_sorbeltreat"},
    {"activity_nine_info"},
    {"activity_twentyfour_info"},
    {"activity_cooking"},
    {"activity_chase"},
    {"activity_fourteen_info"},
    {"activity_jigsaw"},
    {"activity_eleven_info"},
    {"activity_ten_info"},
    {"activity_twentyseven_info"},
    {"activity_sorbelpass"},
    {"activity_eighteen_info"},
};

void moveRows(CDataSave& save, const OwnedTable& table, const std::string& from, const std::string& to) {
    const std::string owner = table.owner;
    const std::string update = std::string("UPDATE ") + table.name + " SET " + owner + " = ?";
    if (table.log)
        save.execSQL(update + ", resetuserid = 1 WHERE " + owner + " = '0'", {to});
    else
        save.execSQL(update + " WHERE " + owner + " = ?", {to, from});
}

void dropRows(CDataSave& save, const OwnedTable& table, const std::string& player) {
    save.execSQL(std::string("DELETE FROM ") + table.name + " WHERE " + table.owner + " = ?", {player});
}

// The better result of both on each level.
void mergeStages(CDataSave& save, const std::string& from, const std::string& to) {
    save.execSQL("INSERT INTO stage(playerid, level, score, star, losingstreak) "
                 "SELECT NULL, level, max(score), max(star), min(losingstreak) FROM stage "
                 "WHERE playerid IN (?, ?) GROUP BY level",
                 {from, to});
    save.execSQL("DELETE FROM stage WHERE playerid IN (?, ?)", {from, to});
    save.execSQL("UPDATE stage SET playerid = ? WHERE playerid IS NULL", {to});
}

} // namespace

// --- The current player and the services that the account is bound to ---

void CDataSave::loadCurrentLoginAccount() {
    m_playerID = Settings::getText(kCurrentAccount, "0");
}

void CDataSave::saveCurrentLoginAccount() {
    Transaction::settle(kCurrentAccount, m_playerID);
}

void CDataSave::loadCoonectedState() {
    for (const Binding& binding : kBindings)
        DataCommon.*binding.flag = Settings::getBool(binding.key);
}

bool CDataSave::getConnetedServer(SocialType type) const {
    for (const Binding& binding : kBindings)
        if (binding.type == type) return DataCommon.*binding.flag;
    return false;
}

void CDataSave::setConnetedServer(SocialType type, bool bound) {
    for (const Binding& binding : kBindings) {
        if (binding.type != type) continue;
        DataCommon.*binding.flag = bound;
        Settings::setBool(binding.key, bound);
    }
}

void CDataSave::logoutClear(SocialType type) {
    setConnetedServer(type, false);
    if (type != SocialType_Facebook) return;
    m_friendsLevels.clear();
    m_friendsRanks.clear();
    thisDay.visit.friendsLevelsReceived = false;
}

// --- Local players ---

bool CDataSave::isLocalPlayer(const std::string& id) {
    return getDataCount("SELECT count(*) FROM player WHERE playerid = ?", {id}) > 0;
}

void CDataSave::increaseLocalPlayerID(const std::string& id, const std::string& socialType,
                                      const std::string& socialId) {
    const SPlayerInfo fresh;
    Transaction create(getSqliteDataSave());
    execSQL(
        "INSERT INTO player(playerid, social_type, social_id, name, energy, gold, sorbel_coin, "
        "getenergystart, lastcheckintime, checkindays, checkintype, unlimitenergystart, unlimitenergyend, "
        "unlimitenergy, hadusegold, hadrecharge, limitbuy, limitbuyend, goldsync, createtime, goods) "
        "VALUES(?, ?, ?, ?, 0, 0, 0, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 1, ?, ?)",
        {id, socialType, socialId, fresh.name, fresh.getenergystart, fresh.lastcheckintime, fresh.checkindays,
         fresh.checkintype, fresh.unlimitenergystart, fresh.unlimitenergyend, fresh.unlimitenergy,
         fresh.hadusegold, fresh.hadrecharge, fresh.limitbuy, fresh.limitbuyend, dk::currentSecond(),
         fresh.goods});
    // An account that was replaced here lost its player row only; its levels are still there.
    execSQL("INSERT INTO stage(playerid, level, score, star, losingstreak) SELECT ?, 1, 0, 0, 0 "
            "WHERE NOT EXISTS (SELECT * FROM stage WHERE playerid = ? AND level = 1)",
            {id, id});
    create.commit();
}

// Gives the current player another id. With `reset` the id is an account whose goods the server knows, so
// only the levels stay. An id that has played on this device before keeps what it has and gets the better
// levels of both.
void CDataSave::changeLocalPlayerID(const std::string& id, const std::string& socialType,
                                    const std::string& socialId, bool reset) {
    const std::string old = m_playerID;
    if (id == old) return;

    Transaction rename(getSqliteDataSave());
    const bool known = isLocalPlayer(id);
    for (const OwnedTable& table : kOwnedTables) {
        if (!m_sqlite || !m_sqlite->tableIsExist(table.name)) continue; // an old save may lack one
        if (reset || (known && !table.log))
            dropRows(*this, table, old);
        else
            moveRows(*this, table, old, id);
    }
    if (known) {
        execSQL("DELETE FROM player WHERE playerid = ?", {old});
    } else {
        if (reset) {
            updatePlayer({{"unlimitenergystart", 0},
                          {"unlimitenergyend", 0},
                          {"unlimitenergy", 0},
                          {"goods", ""},
                          {"purchase_sum", 0}});
        }
        updatePlayer({{"playerid", id}});
    }
    mergeStages(*this, old, id);
    m_playerID = id;
    saveCurrentLoginAccount();
    bindPlayer(socialType, socialId);
    if (!rename.commit()) return;

    m_playerInfo->playerid = id;
    if (known) loadPlayer();
}

void CDataSave::bindPlayer(const std::string& socialType, const std::string& socialId) {
    m_playerInfo->social_type = socialType;
    m_playerInfo->social_id = socialId;
    updatePlayer({{"social_type", socialType}, {"social_id", socialId}, {"goldsync", 1}});
}

// What belongs to one account carries its tag, wherever it lives.
void CDataSave::handleLoginWithChangeAccount() {
    ServerDataManager::getInstance()->deleteFixedTagRequest(StrDataBase::kAccountTag);
    TimeRecover::getInstance()->removeRecoverWithTag(TimeRecover::kAccountTag);
    DataBaseList().walk([](StrDataBase* record) {
        if (record->tag == StrDataBase::kAccountTag) record->reset();
    });
    NetDataActivity2::getInstance()->resetAllActivity();
    CSorbelSubscribeManager::getInstance()->changeAccount();
    SorbelFacebookManager::getInstance()->handleLoginWithChangeAccount();
    loadFacebookInfo(); // the manager has emptied the new player's profile too
    thisDay = {.number = thisDay.number};
    playedLevel.dropGoods();
    showNewestLevel();
    // The server names no coins for a player who never had any, so nothing else tells that balance.
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateSorbelCoinNum);
}

// --- Name and avatar ---

void CDataSave::storeProfile(const std::string& name, const std::string& avatar) {
    m_playerInfo->pet_name = name;
    m_playerInfo->head_url = avatar;
    updatePlayer({{"pet_name", name}, {"head_url", dk::strZipCompressBase64(avatar)}});
}

void CDataSave::setPlayerProfile(const std::string& name, const std::string& avatar) {
    Transaction profile(getSqliteDataSave());
    storeProfile(name, avatar);
    m_playerInfo->change_name_flag = 1;
    updatePlayer({{"change_name_flag", 1}});
    profile.commit();
    tryUploadPlayerProfile();
}

void CDataSave::tryUploadPlayerProfile() {
    ServerDataManager& server = *ServerDataManager::getInstance();
    if (m_playerInfo->change_name_flag == 0 || !PlatformInterface::nextWorkEnable() ||
        server.existFixedTypeRequest(RequestNet_Playerinfo_Profile)) {
        return;
    }
    std::map<std::string, std::string> parameters = {
        {"request_type", "friends_rank_star"},
        {"user_name", m_playerInfo->pet_name},
        {"avatar", dk::strZipCompressBase64(m_playerInfo->head_url)},
    };
    server.requestNetData(RequestNet_Playerinfo_Profile, &parameters);
}

void CDataSave::uploadPlayerProfileSuccess() {
    m_playerInfo->change_name_flag = 0;
    updatePlayer({{"change_name_flag", 0}}); // or the next start would undo a name from another device
}
