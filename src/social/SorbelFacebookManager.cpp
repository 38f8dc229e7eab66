/*
 * Passes the game's wishes to Facebook's Java side by method name and signature, and handles what
 * comes back. A login's outcome enters through onLogin(), which either asks the game server to log
 * in with the user id or tells of the failure. A share starts in showShareDialog(), which notes
 * its type. The answers about shares don't name one, so the reward and the statistics rely on that
 * note.
 */
#include "social/SorbelFacebookManager.h"

#include "base/frame.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "gamedata/DataGame.h"
#include "gamedata/SceneFlags.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/FacebookBridge.h"
#include "social/SocialSettings.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/SaveCounters.h"

namespace {

constexpr int kLastChannelWithFacebook = 7;
constexpr char kShareAward[] = "Energy=5";

bool coinsAllowed() {
    return UserDataActivityMoment::getInstance()->checkConsentAgreement();
}

std::string shareLink(ShareDialogEnum type) {
    // In the order of ShareDialogEnum, which starts at 1: ShareDialog_TurnTable is 3, so index 2
    // gives "wheel". A new share type needs its name here and the range check below extended.
    constexpr const char* kNames[] = {"energy", "win",  "wheel", "mission",
                                      "game",   "gift", "daily", "contest"};
    if (type < ShareDialog_Energy || type > ShareDialog_CollectedLine) return "";
    // With consent to the coin events, an energy share links to "coins" in place of "energy".
    const bool withCoins = type == ShareDialog_Energy && coinsAllowed();
    return std::string(ShareAddress) + (withCoins ? "coins" : kNames[type - ShareDialog_Energy]);
}

} // namespace

SorbelFacebookManager::SorbelFacebookManager()
    : SocialProvider("Facebook") {
    engine::Timers::every(this, "update", 1, [this](float dt) { update(dt); });
}

SorbelFacebookManager::~SorbelFacebookManager() {
    // The timer's callback holds this object's address, so it must not outlive it.
    engine::Timers::stopAll(this);
}

// --- The session ---

bool SorbelFacebookManager::isOffered() {
    // The channels are compared by number: 7 still has Facebook, 8 does not.
    return currentIapChannel() <= kLastChannelWithFacebook;
}

bool SorbelFacebookManager::isLoggedIn() {
    // Asks Java on every call, and leaves the answer for isLoggedInLately() to reuse.
    return m_loggedIn.set(FACEBOOK_METHOD("isLoggedIn", "()Z").get(false));
}

bool SorbelFacebookManager::isLoggedInLately() {
    return m_loggedIn.get([this] { return isLoggedIn(); });
}

std::string SorbelFacebookManager::getUserID() {
    return FACEBOOK_METHOD("getUserID", "()Ljava/lang/String;").text();
}

void SorbelFacebookManager::login() {
    // A frame later, as Java would answer: the caller opens the overlay that waits for it only afterwards.
    if (!FACEBOOK_METHOD("login", "()V").call()) engine::post(tellLoginFailed);
}

void SorbelFacebookManager::logout() {
    FACEBOOK_METHOD("logout", "()V").call();
    // Otherwise isLoggedInLately() could go on reporting the session that has just ended.
    m_loggedIn.forget();
}

void SorbelFacebookManager::loginSuccess(const std::string& userId) {
    m_loggedIn.forget();
    // A new session starts with a fresh pause, not with one that has grown during earlier
    // requests.
    m_pause = {};
    if (G_HadEnterGame) requestLogin(userId);
}

void SorbelFacebookManager::onLogin(bool success, const std::string& message) {
    if (!G_HadEnterGame) return;
    if (success)
        loginSuccess(getUserID());
    else
        loginFailed(message);
}

// --- Sharing ---

void SorbelFacebookManager::showShareDialog(ShareDialogEnum type) {
    shareType = type;
    FACEBOOK_METHOD("shareDialog", "(Ljava/lang/String;)V").call({shareLink(type)});
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartShare, {shareType});
}

void SorbelFacebookManager::shareDidSuccess() {
    if (shareType == ShareDialog_Energy) rewardShare();
    dk::MessageCenter::getInstance()->postMessage(Msg_OnSharedSuccess);
    const int shares = CDataSave::getInstance()->addFixedTypeCountTimes(Counter_Shares, 1);
    BrivaneAdjustManager::getInstance()->recordShareToFacebookTimes(shares);
    BrivaneFirebaseManager::getInstance()->recordShareToFacebookTimes(shares);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComShare, {shareType});
    engine::logLine("onSharedSuccess");
}

void SorbelFacebookManager::rewardShare() {
    CDataSave& save = *CDataSave::getInstance();
    // claimOnce() runs only if the save still allows the energy, and the message goes out only if
    // the claim succeeds.
    if (save.checkShareGetEnergy() &&
        save.claimOnce(kShareAward, true, AwardFrom_FacebookShare, CDataSave::recordShareGetEnergy))
        dk::MessageCenter::getInstance()->postMessage(Msg_UpdateEnergyNum);
    // Doesn't depend on the energy: a share that earns none can still count for the coin task.
    if (coinsAllowed()) UserDataActivitySorbelCoinTask::getInstance()->getTaskAward(SorbelCoinTask_Share);
}

void SorbelFacebookManager::shareDidFailed(const std::string& message) {
    engine::logLine("onSharedFailed:%s", message.c_str());
}

void SorbelFacebookManager::shareDidCancel() {
    engine::logLine("onSharedCancel");
}
