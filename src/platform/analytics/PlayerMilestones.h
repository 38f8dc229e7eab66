#pragma once

#include <string>

#include "platform/analytics/MilestoneNames.h"

// When a milestone counts: each time, once for the installation, or first on a day. Marks and sums are
// kept in the settings store and are set even where the service has no name for the event. The screens
// tell both services the same, side by side.
class PlayerMilestones {
public:
    void recordIapTimes(int count); // counts are those of the player's lifetime, this time included
    void recordIapData(int itemType, int itemNumber);
    void recordGoldConsumeSuccess(int gold);
    void recordGoldBuyItemTimes(int count);
    void recordGameLaunch();
    void recordBindFacebook();
    void recordShareToFacebookTimes(int count);
    void recordRateGame();
    void recordWatchAwardVideoTimes(int count);
    void recordWatchInterVideo();
    void recordLoginPlayDays(int day);
    void recordCompleteLevel(int level);
    void recordRebornTimes(int count);
    void recordGameRunningTime(float seconds);

protected:
    explicit PlayerMilestones(std::string keyPrefix)
        : m_prefix(std::move(keyPrefix)) {}
    ~PlayerMilestones() = default;

    virtual void sendName(const std::string& name) = 0;
    void send(Milestone milestone) { sendName(m_names[milestone]); }

    MilestoneNames m_names; // no names until the store channel is known

private:
    void once(const std::string& key, const std::string& name);
    void once(const std::string& key, Milestone milestone) { once(key, m_names[milestone]); }
    void firstOfDay(const std::string& key, Milestone milestone);

    const std::string m_prefix;
    bool m_isLongSession = false; // the one that runs has lasted long enough, and this was told
};

class BrivaneFirebaseManager : public PlayerMilestones {
public:
    static BrivaneFirebaseManager* getInstance();

    void checkFirebaseFlag(); // once, when the store channel is known; then Adjust's twin has run
    void recordIapSuccess(float price);
    void recordIapSubscription();
    void recordRemote(const std::string& name);
    void setUserProperty(const std::string& name, const std::string& value);
    void recordUseItem();

private:
    BrivaneFirebaseManager();
    void sendName(const std::string& name) override;
};

class BrivaneAdjustManager : public PlayerMilestones {
public:
    static BrivaneAdjustManager* getInstance();

    void checkAdjustFlag(); // once, when the store channel is known
    void recordIapSuccess(float price);
    void recordRebornPromotion(int offer);
    void recordSessionStart();
    void addRemoteConfigInfo(const std::string& key, const std::string& value);
    void buyPiggyBank(int pigLevel);

private:
    BrivaneAdjustManager()
        : PlayerMilestones("Adjust_") {}
    void sendName(const std::string& name) override;
};
