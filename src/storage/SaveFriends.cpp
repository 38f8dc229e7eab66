#include "storage/DataSave.h"

#include "events/pass/UserDataActivitySorbelPass.h"
#include "social/FBRankData.h"
#include "social/FacebookData.h"
#include "storage/PlayerInfo.h"

// --- The player's Facebook profile ---

void CDataSave::loadFacebookInfo() {
    Common::loadTable(m_sqlite.get(), "facebookinfo",
                      "SELECT facebookid, name, age, gender, email, picture FROM facebookinfo "
                      "WHERE facebookid = ?",
                      loadFacebookInfoCallfunc, {m_playerInfo->social_id});
}

int CDataSave::loadFacebookInfoCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    DataFacebook.facebookid = row.text(0);
    DataFacebook.name = row.text(1);
    DataFacebook.age = row.num(2);
    DataFacebook.gender = row.text(3);
    DataFacebook.email = row.text(4);
    DataFacebook.picture = row.text(5);
    return 0;
}

void CDataSave::increaseFacebookInfo(const std::string& facebookId) {
    execSQL(
        "INSERT INTO facebookinfo(facebookid, name, age, gender, email, picture) SELECT ?, '', 0, '', '', '' "
        "WHERE NOT EXISTS (SELECT * FROM facebookinfo WHERE facebookid = ?)",
        {facebookId, facebookId});
}

void CDataSave::updateFacebookInfoToDB() {
    const StrDataFacebook& profile = DataFacebook;
    if (emptyStr(profile.facebookid)) return;
    increaseFacebookInfo(profile.facebookid);
    execSQL("UPDATE facebookinfo SET name = ?, age = ?, gender = ?, email = ?, picture = ? "
            "WHERE facebookid = ?",
            {profile.name, profile.age, profile.gender, profile.email, profile.picture, profile.facebookid});
}

// --- Friends, as the game server reports them; never saved ---

void CDataSave::updateFriendsRankData(int level, std::vector<FBRankData> ranks) {
    m_friendsRanks[level] = std::move(ranks);
}

// The friends' scores of a level and the player's own, unsorted.
std::vector<FBRankData> CDataSave::getFriendsRankData(int level) {
    const auto found = m_friendsRanks.find(level);
    if (found == m_friendsRanks.end()) return {};
    std::vector<FBRankData> ranks = found->second;
    const int score = getStageScore(level);
    if (score > 0) {
        const bool privilege = UserDataActivitySorbelPass::getInstance()->checkPrivilege();
        ranks.push_back({DataFacebook.name, DataFacebook.picture, score, "", "", privilege});
    }
    return ranks;
}

void CDataSave::clearFriendsRanks() {
    m_friendsRanks.clear();
}

void CDataSave::clearFriendsMaxLevel() {
    m_friendsLevels.clear();
}

std::map<int, std::vector<FBUserData>> CDataSave::getFriendsMaxLevel() const {
    return m_friendsLevels;
}

void CDataSave::setFriendsLevelData(int level, const FBUserData& friendData) {
    m_friendsLevels[level].push_back(friendData);
}

// The friend who is furthest ahead of the player; the player's own picture when nobody is.
FBUserData CDataSave::getMaxLevelFriend() {
    if (!m_friendsLevels.empty()) {
        const auto& [level, friends] = *m_friendsLevels.rbegin();
        if (level > getCurrentMaxUnlockLevel()) return friends.front();
    }
    FBUserData self;
    self.pictureUrl = DataFacebook.picture;
    return self;
}

void CDataSave::resetFriendVipHead() {
    for (auto& [level, ranks] : m_friendsRanks)
        for (FBRankData& entry : ranks)
            entry.privilege = false;
    for (auto& [level, friends] : m_friendsLevels)
        for (FBUserData& entry : friends)
            entry.levelFlag = false;
}
