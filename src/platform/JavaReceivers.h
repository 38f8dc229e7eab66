#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

// Rooms of the game that the Java side reports to. Each sets itself when it is ready; what has been told
// before waits for it, in order. Game thread only.
template <class Room>
class Receiver {
public:
    using Report = std::function<void(Room&)>;

    static void set(Room* room) {
        s_room = room;
        if (!room) return;
        for (const Report& report : std::exchange(s_waiting, {}))
            report(*room);
    }
    static Room* get() { return s_room; }
    static void tell(Report report) {
        if (s_room)
            report(*s_room);
        else
            s_waiting.push_back(std::move(report));
    }

private:
    static inline Room* s_room = nullptr;
    static inline std::vector<Report> s_waiting;
};

// The cover that lies over the game while a purchase runs.
class PurchaseOverlay {
public:
    enum State { StoreUnavailable = 4, StoreAnswered = 6, AccountProblem = 7, Cancelled = 8 };

    virtual void showIapLayer(int state) = 0;
    virtual void identifierVerifying(const std::string& identifier) = 0;

protected:
    ~PurchaseOverlay() = default;
};

class SubscriptionReports {
public:
    virtual void setToken(const std::string& identifier, const std::string& token) = 0;
    virtual void setUserId(const std::string& userId, int value) = 0;
    virtual void restoreTransactionId(const std::string& identifier, const std::string& orderId) = 0;
    virtual void tryCheckAllAccountState() = 0;

protected:
    ~SubscriptionReports() = default;
};

// Sends a redeem code to the game server after a while. Only the map can, so nobody waits for it.
class ExchangeCodeSender {
public:
    virtual void delayTimeExchangeCode(const std::string& code, float seconds) = 0;

protected:
    ~ExchangeCodeSender() = default;
};

class FacebookReports {
public:
    virtual void loginSuccess(const std::string& userId) = 0;
    virtual void loginFailed(const std::string& message) = 0;
    virtual void loginDidCancel() = 0;
    virtual void getSelfDetailInfo(const std::string& json) = 0;
    virtual void getFriendsList(const std::string& json) = 0;
    virtual void shareDidSuccess() = 0;
    virtual void shareDidFailed(const std::string& message) = 0;
    virtual void shareDidCancel() = 0;

protected:
    ~FacebookReports() = default;
};

class AdReports {
public:
    virtual void recordDemandPartnerData(const std::string& adUnit, const std::string& partnerData) = 0;
    virtual void didRewardUserWithReward() = 0;
    virtual void rewardVideoStartPlay() = 0;
    virtual void rewardVideoClose() = 0;
    virtual void interstitialDidDismissScreen() = 0;

protected:
    ~AdReports() = default;
};
