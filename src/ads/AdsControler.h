#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/ThisDay.h"

class AdsItemBase;

// Every ad begins here. It asks the rule of a placement whether an ad may be
// shown, has the mediation play it, and holds what the running video earns. Beside that it reports how far
// players get with a video offer, and adds up what the day's ads have earned. Game thread only.
class AdsControler : public Singleton<AdsControler> {
public:
    enum AdType : int {
        // Interstitials
        LevelFinish = 1, // no outcome; never allowed
        LevelWon,
        LevelLost,
        LevelQuit,
        // Rewarded videos
        LevelStart,
        LevelInGift,
        PiggyBank,
        Reborn,
        CheckIn,
        DailyTask,
        EnergyShop,
        TurnTable,
        FreeEnergy,
        FreeGold,
        RandGift,
        CoinTask,
    };
    using Action = std::function<void()>;

    // --- AdsControler.cpp: rules and showing ---
    static AdsItemBase* getAdsItem(AdType type);                   // never null
    void parseControlConditionData(const rapidjson::Value& entry); // of the server's list; not all are rules
    void forgetOtherRules(const std::set<int>& named);             // than those in the list
    bool checkNeedShowAd(AdType type) const;                       // the rule alone
    bool checkEnableShowAd(AdType type) const;                     // and an ad is ready; cheap in every frame
    void recordAdCd(AdType type);
    void description(AdType type) const; // to the log, in builds that log more

    // Whether the ad has started; the rule is the caller's to check. When a video has started, exactly one
    // of the two actions runs, once, in a later frame and before the message of the same outcome. They run
    // also when the screen that asked has gone: they grant through the state, and hold what they touch.
    // Only a video that stays silent may run both: `noReward` when it is given up, `reward` if it pays later.
    bool showAd(AdType type, Action reward = {}, Action noReward = {});
    void endVideo(bool rewarded); // the mediation knows the outcome
    void giveUpVideo();           // it doesn't tell: nobody waits any longer, but the reward is still held

    bool isAdPlaying() const { return m_adPlaying; } // from the request until the ad has closed
    void setAdPlaying(bool playing) { m_adPlaying = playing; }
    int getPlayedAdStyle() const { return m_playedAdStyle; }

    void loadADRewardVideo();
    void loadADInterstitial();
    int getCountInterstitialDisplay() const;
    void setAudioMuted(bool muted);

    // --- AdsReports.cpp: the steps from a video button to its reward ---
    void joinLayer(std::string screen, std::vector<std::string> buttons = {""});
    void setLayerEx(std::string button) { m_clickedButton = std::move(button); }
    void quitLayer();
    void recordAdsShow() const;
    void recordAdsLight() const;
    void recordAdsClick() const;
    void recordAdsStart() const;
    void recordAdsSuccess();
    void recordAdsFail();

    // --- AdsReports.cpp: revenue, whose milestones are events that the server names ---
    void recordAdIncomeInterstitial(double revenue); // counts at once
    void recordAdIncomeRewardVideo(double revenue);  // counts when the video has given its reward
    void recordAdIncomeTotal(double revenue);
    double readAdIncomeInterstitial() const { return m_interstitial; }
    double readAdIncomeRewardVideo() const { return m_rewardVideo; }
    void resetAdIncomeInterstitial() { m_interstitial = 0; }
    void resetAdIncomeRewardVideo() { m_rewardVideo = 0; }
    void parseStatisticConditionData(const rapidjson::Value& reply);
    bool checkReceiveStatisticConditionData() const { return thisDay.visit.adMilestonesKnown; }
    void recordDemandPartnerData(const std::string& adUnit, const std::string& partnerData);

private:
    friend class Singleton<AdsControler>;
    AdsControler() = default;

    bool showVideo(Action reward, Action noReward);
    void recordStep(const std::string& button, const char* step) const;

    bool m_adPlaying = false;
    int m_playedAdStyle = -1; // 0 once a video was shown
    Action m_reward;          // of the running video
    Action m_noReward;

    std::string m_screen;
    std::string m_clickedButton;
    std::vector<std::string> m_buttons;

    double m_interstitial = 0;
    double m_rewardVideo = 0;
    std::vector<std::pair<double, std::string>> m_milestones;
};
