/*
 * Runs the state machine that decides whether a player may go on playing. Calls towards the
 * service set a pending state, and the Callback_ entries move it on from there. Once the service
 * is ready, a timer calls update() every half second, which compares the remaining time in the
 * stored answers with the state. Screens learn of changes through posted messages and popups.
 */
#include "social/AntiAddictionManager.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>
#include <string_view>

#include "base/timers.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataGame.h"
#include "gamedata/Texts.h"
#include "net/RequestFacts.h"
#include "platform/PlatformInterface.h"

namespace {

constexpr float kUpdateSeconds = 0.5f;
constexpr float kLongestWait = 3; // for the service to grant a minor some time
constexpr float kYuanPerDollar = 6;

bool isMinor(int userType) {
    return userType >= 1 && userType <= 3;
}

// Converting a double outside the range of int is undefined, so the amount is clamped first; NaN,
// which clamping wouldn't catch, becomes 0.
int wholePart(double amount) {
    return std::isnan(amount) ? 0 : static_cast<int>(std::clamp<double>(amount, INT_MIN, INT_MAX));
}

// Hours and minutes, or minutes and seconds.
std::string playTimeText(int seconds) {
    // 3725 seconds give 1 and 2 for hours and minutes; 125 seconds give 2 and 5 for minutes and
    // seconds.
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    std::string text =
        DataMultiLanguage[hours > 0 ? "realname_playtime_time_1" : "realname_playtime_time_2"].text;
    // Each number takes the first "%s" still left, so the larger unit goes in first. A text with
    // fewer places drops the rest.
    for (const int number : {hours > 0 ? hours : minutes, hours > 0 ? minutes : seconds % 60})
        if (const size_t place = text.find("%s"); place != std::string::npos)
            text.replace(place, 2, std::to_string(number));
    return text;
}

} // namespace

// The timer's callback holds this object, so it must not outlive it.
AntiAddictionManager::~AntiAddictionManager() {
    engine::Timers::stopAll(this);
}

// --- Towards the service ---

void AntiAddictionManager::tryCompletion() {
    if (currentIapChannel() == IapChannel::AppStore && G_Country == "CN") completion();
}

void AntiAddictionManager::completion() {
    m_userId.clear();
    m_state = Created;
}

// The name and number are only held here; Callback_regist() stores them once a new registration
// has succeeded.
void AntiAddictionManager::regist(const std::string& name, const std::string& idNumber) {
    m_userName = name;
    m_idNumber = idNumber;
    m_state = Registering;
}

void AntiAddictionManager::login() {
    dk::post(Msg_Home_Waiting);
    m_state = LoggingIn;
}

// --- From the service ---

void AntiAddictionManager::Callback_completion(bool ok) {
    m_state = ok ? ServiceReady : Unlimited;
    if (!ok) return;
    m_userId = getUserId();
    engine::Timers::every(this, "update", kUpdateSeconds, [this](float dt) { update(dt); });
}

// A new registration saves the identity and reports the result to its screen. A repeated one goes
// straight on to login, or, when refused, wipes the stored identity and asks the player to
// register again.
void AntiAddictionManager::Callback_regist(bool ok) {
    if (!m_reRegist) {
        if (ok) saveUserInfo(m_userName, m_idNumber);
        auto result = dk::MessageBase::owning(Msg_AntiAddiction_Regist, ok);
        dk::MessageCenter::getInstance()->postMessage(Msg_AntiAddiction_Regist, &result);
    } else if (ok) {
        login();
    } else {
        m_reRegist = false;
        clearUserInfo();
        screens().showPopup(PopupLayerEnum_AntiAddictionRegist, kPopupOrder);
    }
}

void AntiAddictionManager::Callback_login(bool ok) {
    // Drops a reply that comes when no login is pending, so it can't overturn a later state.
    if (m_state != LoggingIn) return;
    dk::post(Msg_AntiAddiction_Login);
    if (!ok) {
        m_state = LoginFailed;
        clearUserInfo();
        return;
    }
    m_userType = getUserType();
    if (!isMinor(m_userType)) {
        m_state = Unlimited;
        dk::post(Msg_AntiAddiction_RegistLayerClose);
    } else if (getLeftTime() > 0) {
        m_state = Limited;
        screens().showPopup(PopupLayerEnum_AntiAddictionAfterLogin, kPopupOrder);
    } else {
        // The wait starts from zero at each login; update() then either starts play or ends it.
        m_state = WaitingForTime;
        m_waitTime = 0;
        dk::post(Msg_Home_Waiting);
    }
}

void AntiAddictionManager::Callback_timeReachLimit() {
    if (m_state != TimeOver) endPlay();
}

void AntiAddictionManager::update(float dt) {
    const bool timeLeft = getLeftTime() > 0;
    if (m_state == Limited) {
        if (timeLeft)
            dk::post(Msg_AntiAddiction_Hart);
        else
            endPlay();
    } else if (m_state == WaitingForTime) {
        // The limit must be exceeded, not just reached: with steps of exactly 0.5 the sixth makes
        // 3.0 and still waits, the seventh makes 3.5 and ends play.
        if (timeLeft)
            startLimitedPlay();
        else if ((m_waitTime += dt) > kLongestWait)
            endPlay();
    }
}

void AntiAddictionManager::startLimitedPlay() {
    m_state = Limited;
    dk::post(Msg_AntiAddiction_Login);
    screens().showPopup(PopupLayerEnum_AntiAddictionAfterLogin, kPopupOrder);
}

void AntiAddictionManager::endPlay() {
    m_state = TimeOver;
    dk::post(Msg_AntiAddiction_Over);
    screens().showPopup(PopupLayerEnum_AntiAddictionTimeOut, kPopupOrder);
}

// --- For screens and store ---

std::string AntiAddictionManager::getSpendTimeStr() const {
    return playTimeText(getMaxTime() - getLeftTime());
}

std::string AntiAddictionManager::getLeftTimeStr() const {
    return playTimeText(getLeftTime());
}

// Prefers the store's own price text when it is in yuan: "¥6.00" gives 600. Otherwise the price is
// converted and rounded up to a whole yuan: 0.99 becomes 5.94, then 6, and so 600.
int AntiAddictionManager::getPrice(const std::string& identifier) {
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(identifier);
    if (!product) return 0;
    constexpr std::string_view kYuan = "¥";
    if (product->priceText.starts_with(kYuan))
        return wholePart(std::atof(product->priceText.c_str() + kYuan.size()) * 100);
    return wholePart(std::ceil(product->price * kYuanPerDollar) * 100);
}

void AntiAddictionManager::tipPlayExceed(int price) {
    screens().showSpendingLimit(price);
}
