#include "ads/MyAdMediation.h"

#include "ads/AdsControler.h"
#include "base/log.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/JavaSide.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "platform/analytics/DKStatisticsIntegrate.h"

using engine::Timers;

namespace {

#define MEDIATION(name, signature)                                                                           \
    JavaMethod{APP_PACKAGE "MyAdMediation", name, signature, "MyAdMediation/" name " is missing"}

// Some networks report the reward just after the video has closed.
constexpr char kLateCheck[] = "delay_check_reward";
constexpr float kLateSeconds = 0.5f;

// The frames stop behind a video. When they have run for so long without its close, none is showing.
constexpr char kSilenceCheck[] = "check_silence";
constexpr float kSilentSeconds = 10;

AdsControler& ads() {
    return *AdsControler::getInstance();
}

} // namespace

MyAdMediation::~MyAdMediation() {
    Timers::stopAll(this);
}

void MyAdMediation::loadADRewardVideo() {
    MEDIATION("loadADRewardVideo", "()V").call();
}

void MyAdMediation::loadADInterstitial() {
    MEDIATION("loadADInterstitialStatic", "()V").call();
    MEDIATION("loadADInterstitialVideo", "()V").call();
}

bool MyAdMediation::interstitialEnable() {
    return MEDIATION("interstitialEnable", "()I").get(0) > 0;
}

bool MyAdMediation::rewardVideoEnable() {
    return m_videoReady.set(MEDIATION("rewardVideoEnable", "()I").get(0) > 0);
}

bool MyAdMediation::rewardVideoEnableLately() {
    return m_videoReady.get([this] { return rewardVideoEnable(); });
}

bool MyAdMediation::showADInterstitial(bool flag) {
    return MEDIATION("showADInterstitial", "(Z)V").call({flag});
}

bool MyAdMediation::showADRewardVideo() {
    // The video before this one is settled first, or its check would judge the new one.
    if (Timers::has(this, kLateCheck)) checkLateReward();
    ads().recordAdsClick();
    m_rewardGranted = false;
    m_awaitsClose = MEDIATION("showADRewardVideo", "()V").call();
    watchForSilence();
    return m_awaitsClose;
}

int MyAdMediation::getCountInterstitialDisplay() {
    return MEDIATION("getCountInterstitialDisplay", "()I").get(0);
}

void MyAdMediation::setAudioMuted(bool muted) {
    MEDIATION("setAudioMuted", "(Z)V").call({muted});
}

void MyAdMediation::rewardVideoStartPlay() {
    ads().setAdPlaying(true);
    ads().recordAdsStart();
    screens().pauseSound();
}

void MyAdMediation::didRewardUserWithReward() {
    m_rewardGranted = true;
    watchForSilence(); // anew, also after the video has been given up
}

void MyAdMediation::rewardVideoClose() {
    m_awaitsClose = false;
    Timers::stop(this, kSilenceCheck);
    screens().resumeMusic();
    ads().setAdPlaying(false);
    m_videoReady.forget();
    if (m_rewardGranted) {
        ads().recordAdsSuccess();
        payReward();
        return;
    }
    ads().recordAdsFail();
    Timers::once(this, kLateCheck, kLateSeconds, [this](float) { checkLateReward(); });
    dk::post(Msg_AwardVideoWaitReward);
}

void MyAdMediation::watchForSilence() {
    if (!m_awaitsClose) return;
    Timers::once(this, kSilenceCheck, kSilentSeconds,
                 [this](float) { m_rewardGranted ? rewardVideoClose() : giveUpVideo(); });
}

void MyAdMediation::giveUpVideo() {
    engine::logLine("The video has not told of its end");
    screens().resumeMusic();
    ads().setAdPlaying(false);
    ads().giveUpVideo();
    dk::post(Msg_AwardVideoRewardFailed);
}

void MyAdMediation::checkLateReward() {
    Timers::stop(this, kLateCheck);
    dk::post(Msg_AwardVideoCancleWait);
    if (m_rewardGranted) {
        payReward();
        return;
    }
    ads().endVideo(false);
    dk::post(Msg_AwardVideoRewardFailed);
}

void MyAdMediation::payReward() {
    m_rewardGranted = false;
    ads().endVideo(true);
    dk::post(Msg_AwardVideoRewardSuccess);
    DKStatisticsIntegrate::getInstance()->showRewardAd();
}

void MyAdMediation::interstitialDidDismissScreen() {
    ads().setAdPlaying(false);
    screens().resumeMusic();
    dk::post(Msg_CloseInterstitial);
    DKStatisticsIntegrate::getInstance()->showInterstitialAd();
}
