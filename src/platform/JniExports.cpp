/*
 * Makes the C functions that the Java machine looks up by name when Java calls a native method.
 * The macros build the symbol and a body from package, class and method; enter converts the
 * arguments by the fromJava overloads and calls the entry in JavaEntries. JNI's short names carry
 * no parameter types, so a list of arguments that doesn't match Java's declaration is noticed by
 * neither compiler nor linker. JNI_OnLoad runs before all of these, when the library is loaded.
 */
#include <string>
#include <tuple>
#include <utility>

#include "base/java.h"
#include "base/log.h"
#include "core/JavaSide.h"
#include "platform/JavaEntries.h"

// The functions that the app's Java classes declare as native, by JNI's rule for names. Each converts its
// arguments and calls the entry of the same name.

namespace {

// The overloads share the first parameter, used or not, so that enter can convert a mixed list
// with one expression.
std::string fromJava(JNIEnv* env, jstring text) {
    return engine::textFromJava(env, text);
}
int fromJava(JNIEnv*, jint value) {
    return value;
}
double fromJava(JNIEnv*, jdouble value) {
    return value;
}

// Keeps the order in which the arguments are converted: the first one first.
template <class... Parameters, class... Arguments>
void enter(JNIEnv* env, void (*entry)(Parameters...), Arguments... arguments) {
    // Braces evaluate from left to right, which the arguments of a plain call do not promise. The
    // jstrings are local references that end with this native call, so the texts become strings of
    // our own here, before an entry posts them to another thread.
    std::tuple<Parameters...> converted{fromJava(env, arguments)...};
    std::apply(entry, std::move(converted));
}

} // namespace

// ## joins names without expanding them, so APP_PACKAGE_SYMBOL must already be replaced when
// JOIN_NAMES is reached; the steps before it see to that. EXPORT(void, org,
// IapAries_CallbackCurrency) gives Java_org_IapAries_CallbackCurrency. An underscore inside a Java
// name would have to be written as _1.
#define JOIN_NAMES(package, name) Java_##package##_##name
#define EXPORT_NAME(package, name) JOIN_NAMES(package, name)
#define EXPORT(result, package, name) extern "C" JNIEXPORT result JNICALL EXPORT_NAME(package, name)

// By the arguments that Java gives: S a text, I an int, D a double.
#define ENTRY(package, owner, entry)                                                                         \
    EXPORT(void, package, owner##_##entry)(JNIEnv*, jclass) {                                                \
        JavaEntries::entry();                                                                                \
    }
// The entry's name serves in the symbol and in JavaEntries, so both must be spelled alike. One
// that JavaEntries lacks doesn't compile, but a wrong owner shows first when Java makes the call.
#define ENTRY_S(package, owner, entry)                                                                       \
    EXPORT(void, package, owner##_##entry)(JNIEnv * env, jclass, jstring a) {                                \
        enter(env, JavaEntries::entry, a);                                                                   \
    }
#define ENTRY_SS(package, owner, entry)                                                                      \
    EXPORT(void, package, owner##_##entry)(JNIEnv * env, jclass, jstring a, jstring b) {                     \
        enter(env, JavaEntries::entry, a, b);                                                                \
    }
#define ENTRY_SSS(package, owner, entry)                                                                     \
    EXPORT(void, package, owner##_##entry)(JNIEnv * env, jclass, jstring a, jstring b, jstring c) {          \
        enter(env, JavaEntries::entry, a, b, c);                                                             \
    }
#define ENTRY_SSSSI(package, owner, entry)                                                                   \
    EXPORT(void, package, owner##_##entry)                                                                   \
    (JNIEnv * env, jclass, jstring a, jstring b, jstring c, jstring d, jint e) {                             \
        enter(env, JavaEntries::entry, a, b, c, d, e);                                                       \
    }
#define ENTRY_D(package, owner, entry)                                                                       \
    EXPORT(void, package, owner##_##entry)(JNIEnv * env, jclass, jdouble a) {                                \
        enter(env, JavaEntries::entry, a);                                                                   \
    }

// Calls that the Java side still makes and nobody needs.
#define ENTRY_LOGGED(package, owner, entry, ...)                                                             \
    EXPORT(void, package, owner##_##entry)(JNIEnv*, jclass __VA_OPT__(, ) __VA_ARGS__) {                     \
        engine::logLine("%s", __func__);                                                                     \
    }

// The ENTRY_LOGGED lines have no counterpart in JavaEntries. They exist so that Java's calls find
// a function, as a missing one throws UnsatisfiedLinkError.
ENTRY_S(APP_PACKAGE_SYMBOL, AppActivity, broadcastNotification)
ENTRY(APP_PACKAGE_SYMBOL, AppActivity, OpenQuitButtonExitGame)
ENTRY_SS(APP_PACKAGE_SYMBOL, AppActivity, PurchaseSuccessTaVik)
ENTRY_SSS(APP_PACKAGE_SYMBOL, AppActivity, PurchaseFailedTaVik)
ENTRY_SS(APP_PACKAGE_SYMBOL, AppActivity, ExchangeSuccessTaVik)
ENTRY_SS(APP_PACKAGE_SYMBOL, AppActivity, ExchangeFailedTaVik)
ENTRY_LOGGED(APP_PACKAGE_SYMBOL, AppActivity, onPaySucess)
ENTRY_LOGGED(APP_PACKAGE_SYMBOL, AppActivity, onPayFailed)
ENTRY_LOGGED(APP_PACKAGE_SYMBOL, AppActivity, musicOn)
ENTRY_LOGGED(APP_PACKAGE_SYMBOL, AppActivity, musicOff)
ENTRY_LOGGED(APP_PACKAGE_SYMBOL, AppActivity, provideItem, jstring)

EXPORT(jstring, APP_PACKAGE_SYMBOL, AppActivity_GetOpenUUID)(JNIEnv* env, jclass) {
    // May call back into Java on the same thread, when getOpenUDID finds nothing in the settings.
    return engine::textToJava(env, JavaEntries::GetOpenUUID());
}

// The spelling of RestoreFaild is part of the symbol; a change here alone would cut it off from
// Java.
ENTRY_SSS(org, IapGooglePlay, PurchaseSuccess)
ENTRY_SSS(org, IapGooglePlay, RestoreSuccess)
ENTRY(org, IapGooglePlay, RestoreFaild)
ENTRY_SS(org, IapGooglePlay, UpdateToken)
ENTRY(org, IapGooglePlay, HoldonRecover)
ENTRY(org, IapGooglePlay, RequestProductSuccess)

EXPORT(void, org, IapGooglePlay_PurchaseFailed)
(JNIEnv* env, jclass, jstring identifier, jint code, jstring message) {
    // Written out because the int stands between two texts, for which there is no macro.
    enter(env, JavaEntries::PurchaseFailed, identifier, code, message);
}

ENTRY_SS(org, IapShareIt, PurchaseSuccessShareIt)
ENTRY_SSS(org, IapShareIt, PurchaseFailedShareIt)

EXPORT(void, org, IapAmazon_NativeReturnUserIdAmazon)(JNIEnv* env, jclass, jstring userId, jint value) {
    enter(env, JavaEntries::NativeReturnUserIdAmazon, userId, value);
}
ENTRY_SSSSI(org, IapAmazon, NativePurchaseSuccessAmazon)
ENTRY_SS(org, IapAmazon, NativePurchaseFailedAmazon)
ENTRY_SSSSI(org, IapAmazon, NativeRestoreSuccessAmazon)
ENTRY(org, IapAmazon, NativeRestoreFaildAmazon)

ENTRY_SS(org, IapAries, CallbackCurrency)
ENTRY_SS(org, IapAries, PurchaseSuccessAries)
ENTRY_SSS(org, IapAries, PurchaseFailedAries)

ENTRY_SS(APP_PACKAGE_SYMBOL, MyDeepLink, SetDeeplinkData)
ENTRY_SS(org, MyFirebase, FirebaseRemoteConfigCallback)

ENTRY_S(APP_PACKAGE_SYMBOL, EasyPluginFacebook, LoginSuccess)
ENTRY_S(APP_PACKAGE_SYMBOL, EasyPluginFacebook, LoginFailed)
ENTRY(APP_PACKAGE_SYMBOL, EasyPluginFacebook, LoginDidCancel)
ENTRY_S(APP_PACKAGE_SYMBOL, EasyPluginFacebook, GetSelfDetailInfo)
ENTRY_S(APP_PACKAGE_SYMBOL, EasyPluginFacebook, GetFriendsList)
ENTRY(APP_PACKAGE_SYMBOL, EasyPluginFacebook, ShareDidSuccess)
ENTRY_S(APP_PACKAGE_SYMBOL, EasyPluginFacebook, ShareDidFailed)
ENTRY(APP_PACKAGE_SYMBOL, EasyPluginFacebook, ShareDidCancel)

ENTRY_SS(APP_PACKAGE_SYMBOL, MyAdMediation, RecordDemandPartnerData)
ENTRY_D(APP_PACKAGE_SYMBOL, MyAdMediation, RecordAdIncomeInterstitial)
ENTRY_D(APP_PACKAGE_SYMBOL, MyAdMediation, RecordAdIncomeRewardVideo)
ENTRY(APP_PACKAGE_SYMBOL, MyAdMediation, RewardVideoPlayStart)
ENTRY(APP_PACKAGE_SYMBOL, MyAdMediation, RewardVideoClose)
ENTRY(APP_PACKAGE_SYMBOL, MyAdMediation, InterstitialDidDismissScreen)

EXPORT(void, APP_PACKAGE_SYMBOL, MyAdMediation_RewardVideoonRewarded)(JNIEnv*, jclass) {
    // __func__ is the exported name, so the log shows package, class and method of the call.
    engine::logLine("%s", __func__);
    JavaEntries::RewardVideoonRewarded();
}

// The Java machine calls this while it loads the library, before Java can call the functions
// above. The version returned must be one it supports, or the load fails.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*) {
    engine::attachJavaMachine(machine, AppActivity);
    return JNI_VERSION_1_6;
}
