#include "platform/DesktopServices.h"

#include "base/timers.h"
#include "core/JavaSide.h"
#include "core/Singleton.h"
#include "platform/JavaEntries.h"

using namespace JavaEntries;
using Videos = DesktopJava::Videos;

namespace {

constexpr char Mediation[] = APP_PACKAGE "MyAdMediation";
constexpr double kVideoRevenue = 0.02;
constexpr double kInterstitialRevenue = 0.01;

// Its ads take no time: start, reward and close reach the game together, as they do behind a real one.
struct Player : engine::Ref, Singleton<Player> {
    Videos answer = Videos::Rewarded;
    int interstitials = 0;

    void playVideo() {
        RewardVideoPlayStart();
        if (answer == Videos::Silent) return;
        RecordAdIncomeRewardVideo(kVideoRevenue);
        if (answer == Videos::Rewarded) RewardVideoonRewarded();
        RewardVideoClose();
        if (answer == Videos::RewardedLate || answer == Videos::RewardedTooLate)
            engine::Timers::once(this, "reward", answer == Videos::RewardedLate ? 0.2f : 2,
                                 [](float) { RewardVideoonRewarded(); });
    }

    void playInterstitial() {
        ++interstitials;
        RecordAdIncomeInterstitial(kInterstitialRevenue);
        InterstitialDidDismissScreen();
    }
};

Player& player() {
    return *Player::getInstance();
}

} // namespace

void desktop::installAds() {
    player().answer = Videos::Rewarded;
    player().interstitials = 0;
    for (const char* method : {"loadADRewardVideo", "loadADInterstitialStatic", "loadADInterstitialVideo"})
        onCall(Mediation, method, "()V", [](const Arguments&) {});
    for (const char* method : {"complyWithGDPR", "dontFollowGDPR"})
        onCall(JAd, method, "()V", [](const Arguments&) {});
    onCall(Mediation, "setAudioMuted", "(Z)V", [](const Arguments&) {});
    onCall(Mediation, "showADRewardVideo", "()V", [](const Arguments&) { player().playVideo(); });
    onCall(Mediation, "showADInterstitial", "(Z)V", [](const Arguments&) { player().playInterstitial(); });
    for (const char* method : {"rewardVideoEnable", "interstitialEnable"})
        engine::JavaTable::set(Mediation, method, "()I",
                               [](const Arguments&) { return player().answer == Videos::NoneReady ? 0 : 1; });
    engine::JavaTable::set(Mediation, "getCountInterstitialDisplay", "()I",
                           [](const Arguments&) { return player().interstitials; });
}

void DesktopJava::setVideos(Videos answer) {
    player().answer = answer;
}
