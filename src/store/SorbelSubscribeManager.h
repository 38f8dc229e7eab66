#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "core/time/GrowingPause.h"

namespace Common {
class MySQLite;
}

// The id of each subscription among the catalogue's products of type kSubscriptionType.
enum ESubscribeId : int { SubscribeId_1 = 1, SubscribeId_2 = 2 };
inline constexpr int kSubscriptionType = 4;

// As the game server numbers it; other values of its are kept as they come.
enum ESubscribeState : int {
    SubscribeState_None = 0,
    SubscribeState_Claimable = 1, // today's reward waits
    SubscribeState_Claimed = 2,
    SubscribeState_Checking = 10000,
};

// The two subscriptions: what the store calls each, which is kept in the save, and what the game server says
// about it, which is asked anew in every run. Game thread only.
class CSorbelSubscribeManager : public Singleton<CSorbelSubscribeManager> {
public:
    ~CSorbelSubscribeManager();

    // --- For the screens ---
    ESubscribeState getState(ESubscribeId id) const;
    int getAddSteps() const; // more moves at the start of each level
    bool checkShowIcon() const;
    void recordPostLayer();
    void purchase(ESubscribeId id);
    void ClaimAward(ESubscribeId id);

    // Those whose store account has gone on hold, or has recovered, without the player having been told.
    std::vector<ESubscribeId> checkAccountHoldon() const { return untold(kOnHold); }
    std::vector<ESubscribeId> checkAccountHoldonRecover() const { return untold(kRecovered); }
    void recordShowAccountHoldon() { recordTold(kOnHold); }
    void recordShowAccountHoldonRecover() { recordTold(kRecovered); }

    // --- From the game server ---
    void setStateWithId(ESubscribeId id, ESubscribeState state);
    void setStateWithIdentifier(const std::string& identifier, ESubscribeState state);
    void setStateWithTransactionId(const std::string& transactionId, ESubscribeState state);
    void setSubAccStateWithTransactionId(const std::string& transactionId, int accountState);
    std::string getTransactionId(ESubscribeId id) const;
    // Without a `holder` it is the current player's.
    void setTransactionId(ESubscribeId id, const std::string& transactionId, const std::string& holder = "");
    void handleSubscribeState(const rapidjson::Value& reply);
    void refuseReceipt(const std::string& identifier, const std::string& orderId); // for good
    void changeAccount(); // the server tells which of them the new player has

    // --- From the store, which may report before the save is open: that waits until it is ---
    using Report = std::function<void(CSorbelSubscribeManager&)>;
    static void whenLoaded(Report report);
    void restoreTransactionId(const std::string& identifier, const std::string& transactionId);
    void setToken(const std::string& identifier, const std::string& token) { tokens[identifier] = token; }
    std::string getSubToken(const std::string& identifier) const;
    void setUserId(const std::string& id, int) { userId = id; }

    // --- Keeping up to date ---
    void handleWithCycle_1S();
    void tryCheckVipState();
    void checkAllAccountState();
    static void tryCheckAllAccountState(); // only when the manager stands and has read the save
    static void checkSubToken(const std::string& identifier);

private:
    friend class Singleton<CSorbelSubscribeManager>;
    CSorbelSubscribeManager();

    // States of a store account that the player gets a notice of.
    static constexpr int kRecovered = 1;
    static constexpr int kOnHold = 5;

    struct SubscribeInfo {
        std::string transactionId;
        std::string tokenId;  // Google Play only
        int accountState = 0; // of the last notice
        int subAccState = 0;  // as the server has told in this run
        ESubscribeState state = SubscribeState_None;
        bool needCheck = false; // until a reply names the transaction
    };

    void loadData(); // does nothing before the save is open; tried again every second
    void readTable(Common::MySQLite& save);
    static bool canBeChecked(const SubscribeInfo& info);
    void nameHolders() const;
    void store(ESubscribeId id) const;
    void fetchTokens();
    std::vector<ESubscribeId> untold(int accountState) const;
    void recordTold(int accountState);
    // Both answer 0 for none.
    ESubscribeId idOfProduct(const std::string& identifier) const;
    ESubscribeId idOfTransaction(const std::string& transactionId) const;

    std::string userId; // at Amazon
    int cycleCount = 0;
    std::map<ESubscribeId, SubscribeInfo> subscribeInfos{{SubscribeId_1, {}}, {SubscribeId_2, {}}};
    std::map<std::string, std::string> tokens; // by product
    bool loaded = false;                       // the save's table could be read
    GrowingPause m_checkPause;                 // while the server doesn't answer for a transaction
};
