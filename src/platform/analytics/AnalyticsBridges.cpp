/*
 * Forwards analytics events from C++ to the Java side, building a JavaMethod for each call from a
 * class, a method name, a JNI signature and an error text, then passing it the arguments. Nothing
 * is queued or remembered here, so the order of events in Java is the order of the calls. The
 * Firebase group goes through callFirebase, which drops everything on the Amazon channel; the
 * other three services are called on every channel. Reading a remote setting is the one call that
 * hands a service's answer back to the caller.
 */
#include "platform/analytics/AnalyticsBridges.h"

#include "core/JavaSide.h"
#include "gamedata/DataGame.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/AdjustTokens.h"

namespace {

constexpr char kText[] = "(Ljava/lang/String;)V";
constexpr char kTwoTexts[] = "(Ljava/lang/String;Ljava/lang/String;)V";
constexpr char kTextInt[] = "(Ljava/lang/String;I)V";
constexpr char kTextDouble[] = "(Ljava/lang/String;D)V";

// The one gate for Firebase, so a new Firebase event should go through here to stay silent on
// Amazon. The channel is read anew for each call. Methods with the signature "()V" leave the
// arguments out and get the empty list.
void callFirebase(const char* method, const char* signature, const char* missing,
                  std::vector<engine::JavaArgument> arguments = {}) {
    if (currentIapChannel() != IapChannel::Amazon)
        JavaMethod{MyFirebase, method, signature, missing}.call(std::move(arguments));
}

} // namespace

void DKGameAnalytics::addDesignEventWithEventId(const std::string& eventId) {
    const JavaMethod method{GameAnalyticsAndroid, "addDesignEventWithEventId", kText,
                            "addDesignEventWithEventId Error 1"};
    // The log line is written only when the call reports success, so it shows events that were
    // handed over, not merely attempted.
    if (method.call({eventId})) engine::logLine("addDesignEventWithEventId = %s", eventId.c_str());
}

// Shares its Java method name with the overload above; only the signature picks the Java version
// with the extra int.
void DKGameAnalytics::addDesignEventWithEventId(const std::string& eventId, int value) {
    JavaMethod{GameAnalyticsAndroid, "addDesignEventWithEventId", kTextInt,
               "addDesignEventWithEventId Error 2"}
        .call({eventId, value});
}

void DKGameAnalytics::addBusinessEventWithCurrency(const std::string& currency, int amount,
                                                   const std::string& itemType, const std::string& itemId,
                                                   const std::string& cartType, const std::string& receipt) {
    // The six arguments must keep the order of the signature: one text, the int, then four texts.
    // The four texts share a type, so swapping two of them would go unnoticed. The amount is in
    // cents when it comes from GameAnalyticsManager: 4.99 dollars arrive as 499.
    JavaMethod{
        GameAnalyticsAndroid, "addBusinessEventWithCurrency",
        "(Ljava/lang/String;ILjava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V",
        "addBusinessEventWithCurrency"}
        .call({currency, amount, itemType, itemId, cartType, receipt});
}

void DKGameAnalytics::addCustomDimensionsSpend(const std::string& value) {
    const JavaMethod method{GameAnalyticsAndroid, "addCustomDimensionsSpend", kText,
                            "addCustomDimensionsSpend Error 1"};
    if (method.call({value})) engine::logLine("addCustomDimensionsSpend = %s", value.c_str());
}

void DKGameAnalytics::addCustomDimensionsChurn(const std::string& value) {
    const JavaMethod method{GameAnalyticsAndroid, "addCustomDimensionsChurn", kText,
                            "addCustomDimensionsChurn Error 1"};
    if (method.call({value})) engine::logLine("addCustomDimensionsChurn = %s", value.c_str());
}

void DKGameAnalytics::addLevelStart(const std::string& progression, const std::string& level) {
    JavaMethod{GameAnalyticsAndroid, "addLevelStart", kTwoTexts, "addLevelStart Error"}.call(
        {progression, level});
}

// The level travels as text and the score as a number, hence a signature of its own instead of
// kTwoTexts.
void DKGameAnalytics::addLevelComplete(const std::string& progression, const std::string& level, int score) {
    JavaMethod{GameAnalyticsAndroid, "addLevelComplete", "(Ljava/lang/String;Ljava/lang/String;I)V",
               "addLevelComplete Error"}
        .call({progression, level, score});
}

void DKGameAnalytics::addLevelFail(const std::string& progression, const std::string& level) {
    JavaMethod{GameAnalyticsAndroid, "addLevelFail", kTwoTexts, "addLevelFail Error"}.call(
        {progression, level});
}

// The signature ends in a String instead of V, so the result is fetched with text() and not
// call(). The default is also passed to Java as the second argument.
std::string DKGameAnalytics::getRemoteConfigsValueAsString(const std::string& key,
                                                           const std::string& defaultValue) {
    return JavaMethod{GameAnalyticsAndroid, "getRemoteConfigsValueAsString",
                      "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;",
                      "getRemoteConfigsValueAsString Error"}
        .text({key, defaultValue});
}

// The event is named after the purchase token on the ShareIt channel and "inAppPurchase"
// elsewhere. On Amazon a name is still chosen, but callFirebase then sends nothing.
void DKFirebase::Event_IapSuccess(double amount) {
    const char* name = currentIapChannel() == IapChannel::ShareIt ? purchaseRevenueToken(IapChannel::ShareIt)
                                                                  : "inAppPurchase";
    callFirebase("FirebaseEventIapSuccess", kTextDouble, "FirebaseEventIapSuccess Error", {name, amount});
}

// An empty name is dropped before the channel is even looked at.
void DKFirebase::LogEvent(const std::string& name) {
    if (!name.empty()) callFirebase("FirebaseLogEvent", kText, "FirebaseLogEvent Error", {name});
}

void DKFirebase::setUserProperty(const std::string& name, const std::string& value) {
    callFirebase("setUserProperty", kTwoTexts, "setUserProperty Error", {name, value});
}

void DKFirebase::setLevelUp(int level) {
    callFirebase("setLevelUp", "(I)V", "setLevelUp Error", {level});
}

void DKFirebase::setEarnVirtualCurrency(const std::string& currency, int amount) {
    callFirebase("setEarnVirtualCurrency", kTextInt, "setEarnVirtualCurrency Error", {currency, amount});
}

// Takes the same arguments as the earning call; the direction lies in the Java method name alone,
// not in the sign of the amount.
void DKFirebase::setSpendVirtualCurrency(const std::string& currency, int amount) {
    callFirebase("setSpendVirtualCurrency", kTextInt, "setSpendVirtualCurrency Error", {currency, amount});
}

void DKFirebase::setTutorialBegin() {
    callFirebase("setTutorialBegin", "()V", "setTutorialBegin Error");
}

void DKFirebase::setTutorialComplete() {
    callFirebase("setTutorialComplete", "()V", "setTutorialComplete Error");
}

void DKFirebase::setSignUp() {
    callFirebase("setSignUp", "()V", "setSignUp Error");
}

void DKFirebase::setLogin() {
    callFirebase("setLogin", "()V", "setLogin Error");
}

// Unlike the Firebase version, this takes the token of whatever channel is current and has no
// exception for Amazon.
void DKAdjust::Event_IapSuccess(double amount) {
    JavaMethod{MyAdjust, "AdjustEventIapSuccess", kTextDouble, "AdjustEventIapSuccess Error"}.call(
        {purchaseRevenueToken(currentIapChannel()), amount});
}

void DKAdjust::LogEvent(const std::string& token) {
    JavaMethod{MyAdjust, "AdjustLogEvent", kText, "AdjustLogEvent Error"}.call({token});
}

// Goes to the app's activity class instead of a class for the service, with the product id in the
// place where the other two send an event name or token.
void DKFacebookEvent::IapSuccess(const std::string& productId, double amount) {
    JavaMethod{AppActivity, "IapSuccess", kTextDouble, "IapSuccess Error"}.call({productId, amount});
}
