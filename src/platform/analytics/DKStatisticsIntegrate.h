#pragma once

#include <cstdint>
#include <string>

#include "base/names.h"

// How fast a new player gets into the game: events of the account's first two days. Windows count from
// the account's creation, which the login reply tells; until then every "within" window is open.
class DKStatisticsIntegrate : public Ref {
public:
    static DKStatisticsIntegrate* getInstance(); // the first call starts the clock

    void setLoginFirstSecond(int64_t creationSecond);

    void passNormalLevel(int level);
    void rebornTimes(int count); // continues for gold in the player's lifetime
    void showRewardAd();
    void showInterstitialAd();

    void update(float dt);

private:
    struct StatisticsLogData {
        std::string adjustToken; // "" for none
        std::string firebaseName;
    };

    DKStatisticsIntegrate() = default;
    void init();

    void handleWithCycle_1S();
    void handleWithCycle_10S();
    void calculateTimes(int seconds);
    void saveTimes();
    void statisticsOnline();

    static bool checkAndSetUserDefault(const std::string& key); // true the first time
    static void LogEvent(const StatisticsLogData& event);

    int m_onlineSeconds = -1; // over all runs; -1 before the login
    int64_t m_creationSecond = -1;
    int64_t m_elapsedSeconds = -1;
    int m_elapsedDays = -1;
    float m_partOfSecond = 0;
    int m_secondCount = 0;
};
