#include "platform/DesktopJava.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <utility>

#include "base/clock.h"
#include "core/JavaSide.h"
#include "platform/DesktopServices.h"

using engine::JavaResult;
using engine::JavaTable;

namespace {

#define TEXT "Ljava/lang/String;"

std::atomic<bool> s_network = true;

// Methods that answer nothing, and whose effect a desktop doesn't have.
struct Quiet {
    const char* classPath;
    const char* method;
    const char* signature;
};
constexpr Quiet kQuiet[] = {
    {AppActivity, "commentApp", "()V"},
    {AppActivity, "gotoFacebookFanPage", "()V"},
    {AppActivity, "gotoUrl", "(" TEXT ")V"},
    {AppActivity, "CloseApp", "()V"},
    {AppActivity, "Pasteboard", "(" TEXT ")V"},
    {AppActivity, "openQuitAlert", "()V"},
    {AppActivity, "appUpdate", "(II)V"},
    {AppActivity, "IapSuccess", "(" TEXT "D)V"},
    {APP_PACKAGE "LaunchImage", "RemoveStartImage", "()V"},
    {MyAdjust, "AdjustEventIapSuccess", "(" TEXT "D)V"},
    {MyAdjust, "AdjustLogEvent", "(" TEXT ")V"},
    {MyAiHelper, "updateLanguage", "(" TEXT ")V"},
    {MyAiHelper, "showHelp", "(" TEXT TEXT TEXT TEXT TEXT TEXT TEXT ")V"},
    {MyAiHelper, "showFeedback", "(" TEXT TEXT TEXT TEXT TEXT TEXT TEXT ")V"},
    {MyAiHelper, "showMoment", "(" TEXT TEXT TEXT TEXT TEXT TEXT TEXT ")V"},
    {GameAnalyticsAndroid, "addDesignEventWithEventId", "(" TEXT ")V"},
    {GameAnalyticsAndroid, "addDesignEventWithEventId", "(" TEXT "I)V"},
    {GameAnalyticsAndroid, "addBusinessEventWithCurrency", "(" TEXT "I" TEXT TEXT TEXT TEXT ")V"},
    {GameAnalyticsAndroid, "addCustomDimensionsSpend", "(" TEXT ")V"},
    {GameAnalyticsAndroid, "addCustomDimensionsChurn", "(" TEXT ")V"},
    {GameAnalyticsAndroid, "addLevelStart", "(" TEXT TEXT ")V"},
    {GameAnalyticsAndroid, "addLevelComplete", "(" TEXT TEXT "I)V"},
    {GameAnalyticsAndroid, "addLevelFail", "(" TEXT TEXT ")V"},
    {MyFirebase, "FirebaseEventIapSuccess", "(" TEXT "D)V"},
    {MyFirebase, "FirebaseLogEvent", "(" TEXT ")V"},
    {MyFirebase, "setUserProperty", "(" TEXT TEXT ")V"},
    {MyFirebase, "setLevelUp", "(I)V"},
    {MyFirebase, "setEarnVirtualCurrency", "(" TEXT "I)V"},
    {MyFirebase, "setSpendVirtualCurrency", "(" TEXT "I)V"},
    {MyFirebase, "setTutorialBegin", "()V"},
    {MyFirebase, "setTutorialComplete", "()V"},
    {MyFirebase, "setSignUp", "()V"},
    {MyFirebase, "setLogin", "()V"},
};

void answer(const char* classPath, const char* method, const char* signature, JavaResult result) {
    JavaTable::set(classPath, method, signature,
                   [result = std::move(result)](const auto&) { return result; });
}

// Each partner store has a package of its own.
std::string packageOf(const DesktopJava::Device& device) {
    if (device.store == DesktopJava::Device().store) return device.packageName;
    std::string store = device.store;
    std::ranges::transform(store, store.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    return device.packageName + "." + store;
}

void installDevice(const DesktopJava::Device& device) {
    const std::pair<const char*, std::string> texts[] = {
        {"getIapChannel", device.store},    {"getPackName", packageOf(device)},
        {"getVersionName", device.version}, {"getDeviceModle", device.model},
        {"getCountry", device.country},     {"getSystemVersion", device.systemVersion},
        {"getLanguage", device.language},   {"getOpenUDID", device.identity},
        {"getChannelID", device.store},
    };
    for (const auto& [method, text] : texts)
        answer(AppActivity, method, "()" TEXT, text);
    answer(AppActivity, "getDeviceHeight", "()I", device.height);
    answer(AppActivity, "getNotchHeight", "()I", device.notch);
    answer(AppActivity, "commentAvailable", "()I", 1);
    answer(AppActivity, "openApp", "(" TEXT TEXT ")Z", false);
    answer(MyAdjust, "getAdjustAdid", "()" TEXT, std::string());
    answer(MyAdjust, "getAdjustGpsAdid", "()" TEXT, std::string());
    JavaTable::set(AppActivity, "isNetworkAvailable", "()I", [](const auto&) { return s_network ? 1 : 0; });
    JavaTable::set(AppActivity, "getSystemRunTime", "()I",
                   [](const auto&) { return static_cast<int>(engine::Clock::runTime()); });
    JavaTable::set(AppActivity, "getTimeZone", "()I",
                   [](const auto&) { return static_cast<int>(engine::Clock::localDate().tm_gmtoff / 3600); });
    JavaTable::set(GameAnalyticsAndroid, "getRemoteConfigsValueAsString", "(" TEXT TEXT ")" TEXT,
                   [](const auto& arguments) { return std::get<std::string>(arguments[1]); });
}

} // namespace

void DesktopJava::install(const Device& device) {
    s_network = device.network;
    for (const Quiet& method : kQuiet)
        answer(method.classPath, method.method, method.signature, {});
    installDevice(device);
    desktop::installStore(device);
    desktop::installAds();
    desktop::installFacebook(device);
}

void DesktopJava::onCloseApp(std::function<void()> end) {
    JavaTable::set(AppActivity, "CloseApp", "()V", [end = std::move(end)](const auto&) {
        end();
        return JavaResult{};
    });
}

void DesktopJava::setNetwork(bool available) {
    s_network = available;
}
