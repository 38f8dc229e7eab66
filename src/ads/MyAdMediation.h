#pragma once

#include "base/ref.h"
#include "core/Singleton.h"
#include "platform/RecentAnswer.h"

// The native end of the ad mediation, which loads and plays ads on the Java side. From its reports, which
// come in no fixed order, this decides whether a video has earned its reward, and tells the ad controller
// and the screens. Game thread only.
class MyAdMediation : public engine::Ref, public Singleton<MyAdMediation> {
public:
    ~MyAdMediation() override;

    // --- To Java; where a method is missing, no ad is ready and none starts ---
    void loadADRewardVideo();
    void loadADInterstitial();
    bool interstitialEnable();
    bool rewardVideoEnable();
    bool rewardVideoEnableLately(); // the answer may be half a second old
    bool showADInterstitial(bool flag);
    bool showADRewardVideo();
    int getCountInterstitialDisplay();
    void setAudioMuted(bool muted);

    // --- From Java ---
    void rewardVideoStartPlay();
    void didRewardUserWithReward();
    void rewardVideoClose();
    void interstitialDidDismissScreen();

private:
    void watchForSilence();
    void giveUpVideo();
    void checkLateReward();
    void payReward();

    bool m_awaitsClose = false;   // of the video that was asked for last
    bool m_rewardGranted = false; // for that video
    RecentAnswer m_videoReady;
};
