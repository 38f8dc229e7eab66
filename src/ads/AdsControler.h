#pragma once

#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

// What the ads earn: the revenue of the last ad of each kind, and of the day, whose milestones are
// events that the server names.
class AdsControler {
public:
    static AdsControler* getInstance();

    void recordAdIncomeInterstitial(double revenue); // counts at once
    void recordAdIncomeRewardVideo(double revenue);  // counts when the video has given its reward
    void recordAdIncomeTotal(double revenue);

    double readAdIncomeInterstitial() const { return m_interstitial; }
    double readAdIncomeRewardVideo() const { return m_rewardVideo; }
    void resetAdIncomeInterstitial() { m_interstitial = 0; }
    void resetAdIncomeRewardVideo() { m_rewardVideo = 0; }

    void parseStatisticConditionData(const rapidjson::Value& reply);
    bool checkReceiveStatisticConditionData() const { return m_milestonesReceived; }

private:
    AdsControler();

    double m_interstitial = 0;
    double m_rewardVideo = 0;
    double m_today = 0; // of the day on which the app started
    std::vector<std::pair<double, std::string>> m_milestones;
    bool m_milestonesReceived = false;
};
