#pragma once

#include <functional>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "core/text/Text.h"
#include "events/StrAwardBox.h"
#include "events/UserDataActivity2Base.h"
#include "gamedata/StrDataBase.h"

class ServerReply;
struct IapConfigData;
struct MessageHttp;
struct RequestProperty;
enum StageTypeEnum : int;

// One cycle of the season pass and the player's way through it. The second list of events resets it.
class StrDataSorbelPass : public EventRecord<StrDataSorbelPass> {
public:
    bool followsSales() const override { return true; }

    // Claims and screens name an entry by its position; `level` only orders the table.
    struct StrLevelAward {
        int level = 0;
        int score = 0; // points from the level before
        bool freeClaimed = false;
        bool goldClaimed = false;
        StrAwardBox freeBox;
        StrAwardBox goldBox;
    };

    int levelCount() const { return int(levelAwards.size()); }

    int countdownId = 0;
    int cycling = 0;
    int limitLevel = 0;    // of the map
    int limitJoinTime = 0; // nobody joins in so many last seconds
    int iapType = 0;
    int iapId = 0;
    bool purchased = false;
    bool showPurchaseSuccess = false;
    bool showPurchaseClaim = false;
    int level = 0;      // entries reached; 0: not joined
    int score = 0;      // toward the next level; behind the last one, toward the next gold
    int shownLevel = 0; // -1: the main popup has yet to let the player join
    int shownScore = 0;
    int levelScore = 0; // behind the last level, so many points give levelGold
    int levelGold = 0;
    int maxGold = 0;
    int gold = 0; // in the gold box
    int shownGold = 0;
    bool goldBoxClaimed = false;
    std::vector<StrLevelAward> levelAwards;
    std::vector<int> tipsLevel; // milestones
    std::vector<int> tipsGold;

    // What the cycle before has left unclaimed.
    int preCycling = 0;
    int preGold = 0;
    std::string preAwards;
    std::string preFreeFlags;
    std::string preGoldFlags;

    // Reached and not claimed; made by checkAward().
    dk::AwardList levelFreeAward;
    dk::AwardList levelGoldAward; // whether the track is bought or not
    dk::AwardList levelAllAward;  // what the player can claim
};
extern StrDataSorbelPass DataSorbelPass;

enum PassStatus : int {
    PassStatus_None,
    PassStatus_CanJoin,
    PassStatus_Running,
    PassStatus_CanJoinFirstTime, // the guidance was never shown
    PassStatus_NewScore,         // to be shown by the main popup
    PassStatus_NewLevel,         // or new gold
    PassStatus_Full,
    PassStatus_GoldBoxLeft = 8, // of a cycle that is over
    PassStatus_AwardsLeft,
};

// The data of the three messages that tell of a granted claim.
struct StrClaimResult {
    int cycling = 0;
    int level = 0; // position in the table
    bool isFree = false;
    std::string awards;
};

// The season pass: wins earn points, points climb a table of levels with a free and a gold award each, and
// behind the last level they fill a gold box. The gold track is sold once a cycle.
class UserDataActivitySorbelPass final : public UserDataActivity2Base {
public:
    enum ClaimStart { ClaimSent = 0, NothingToClaim = -1, ClaimNotSent = -2 };

    static UserDataActivitySorbelPass* getInstance() {
        return Singleton<UserDataActivitySorbelPass>::getInstance();
    }

    // --- UserDataActivitySorbelPass.cpp: the cycle ---
    void parseActivityData(const rapidjson::Value& entry);
    bool checkDataUpdateNow() override;
    void resetData() override;
    int secondsToPlay() const override;

    PassStatus getStatus() const;
    bool checkCollecting() const; // wins earn points
    bool checkInActivityTime() const;
    bool checkPrivilege() const;
    int checkEnergyMaxLimit() const;
    bool checkTipInfo() const { return !DataSorbelPass.levelAllAward.empty(); }
    bool checkPostLayer() const;
    void recordPostLayer();
    bool checkGuidance() const;
    void recordGuidance();

    // Flags are one character for each level, '1' when its award is claimed.
    void setLevelAwardClaimFlag(const std::string& flags, bool isFree, bool overwrite);
    std::string getLevelAwardFlag(bool isFree) const;

    // --- PassPoints.cpp: points, and the awards that they reach ---
    int tryChallenge(StageTypeEnum type, int level);
    int checkChallengeScore(StageTypeEnum type, int level) const;
    void challengeSuccess() { addScore(m_challengeScore); }
    void challengeFaild() { m_challengeScore = 0; }
    bool checkChallengeInfo(int& points, bool& doubled) const; // points are never doubled
    void resetChallengeInfo() { m_challengeScore = 0; }
    bool addScore(int points);

    bool refresuOldDataAll();  // takes all progress as shown; true when some was not
    bool refresuOldDataStep(); // takes one step as shown; false when none is left. The first call joins

    void checkAward();
    const StrAwardBox* getAwardBox(int index, bool isFree) const; // null outside the table
    dk::AwardList getLevelFreeAward() const { return DataSorbelPass.levelFreeAward; }
    dk::AwardList getLevelGoldAward() const { return DataSorbelPass.levelGoldAward; }
    dk::AwardList getLevelAllAward() const { return DataSorbelPass.levelAllAward; }
    std::string getLevelFreeAwardStr() const { return dk::mergeAward(DataSorbelPass.levelFreeAward); }
    std::string getLevelGoldAwardStr() const { return dk::mergeAward(DataSorbelPass.levelGoldAward); }
    std::string getLevelAllAwardStr() const { return dk::mergeAward(DataSorbelPass.levelAllAward); }
    int getWaitClaimGold() const;
    std::string getWaitClaimLeveAward() const;
    std::vector<StrAwardBox> getGoldAwardBoxs() const; // what buying the gold track would bring now

    // --- PassClaims.cpp: the server and the store ---
    void saveData();
    ClaimStart claimLevelAward(int index, bool isFree);
    ClaimStart claimAllAward(); // those of the cycle before go first
    ClaimStart claimGoldBox();
    void requestNet_ClaimLevelAward(const RequestProperty*, const MessageHttp* message);
    void requestNet_ClaimAllAward(const RequestProperty*, const MessageHttp* message);
    void requestNet_ClaimGoldBox(const RequestProperty*, const MessageHttp* message);

    const IapConfigData* getProduct() const; // the gold track; null when the catalogue lacks it
    bool checkCanPurchase() const;
    void recordPurchaseStart();     // before the store is asked: it may answer when the cycle is out of sight
    std::string getIapInfo() const; // which cycle a receipt pays for
    void requestNet_Purchase(int cycling);

private:
    void parseSorbelPassInfo(const rapidjson::Value& entry);
    void parseUserInfo(const rapidjson::Value& userData);
    void parseLastCyclingInfo(const rapidjson::Value& preUserData);
    bool compareLocalData(); // false when the row can't be read
    void keepUnshown(const StrDataSorbelPass& before);

    void uploadData();
    std::string getClaimLevelAwardFlag(bool isFree, int index) const;
    std::string getClaimAllAwardFlag() const;
    void grantClaim(const ServerReply& reply, const char* success, const std::function<bool()>& mark);
    void claimSuccess(const char* message);
    void claimFaild();

    StrClaimResult m_claimResult;
    int m_challengeScore = 0; // of the level being played; stays after the win, for the map
};
