#include "platform/PlatformInterface.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

#include "core/JavaSide.h"
#include "gamedata/DataGame.h"

namespace {

constexpr char LaunchImage[] = APP_PACKAGE "LaunchImage";
constexpr char kText[] = "()Ljava/lang/String;";

struct StoreChannel {
    int channel;
    const char* name; // as the Java side reports it
    const char* platform;
};
constexpr StoreChannel kStoreChannels[] = {
    {IapChannel::AppStore, nullptr, "AS"},  {IapChannel::GooglePlay, "GooglePlay", "GP"},
    {IapChannel::Amazon, "Amazon", "AM"},   {IapChannel::Catappult, "Catappult", "CA"},
    {IapChannel::ShareIt, "ShareIt", "SI"}, {IapChannel::AriesAha, "AriesAha", "AHA"},
    {IapChannel::AriesPs, "AriesPs", "PS"}, {IapChannel::TaVik, "TaVik", "TV"},
};

} // namespace

std::atomic<int> G_IapChannel = IapChannel::FLAG_Error;

void PlatformInterface::checkIapChannel() {
    const std::string name = JavaMethod{AppActivity, "getIapChannel", kText, "getIapChannel error"}.text();
    const auto* found = std::ranges::find_if(
        kStoreChannels, [&](const StoreChannel& store) { return store.name && name == store.name; });
    if (found != std::end(kStoreChannels)) G_IapChannel = found->channel;
}

std::string PlatformInterface::getPlatform() {
    const auto* found = std::ranges::find(kStoreChannels, currentIapChannel(), &StoreChannel::channel);
    return found == std::end(kStoreChannels) ? "Error" : found->platform;
}

bool PlatformInterface::nextWorkEnable() {
    return JavaMethod{AppActivity, "isNetworkAvailable", "()I", "jni: isNetworkAvailable 未找到"}.get(0) != 0;
}

double PlatformInterface::getSystemRunTime() {
    return systemRunTime();
}

void PlatformInterface::loadDataFromAndroid() {
    JavaMethod{AppActivity, "loadAfterOnCreate", "()V", "loadAfterOnCreate error"}.call();
}

std::string PlatformInterface::getDeviceModle() {
    return JavaMethod{AppActivity, "getDeviceModle", kText, "getDeviceModle error"}.text();
}

std::string PlatformInterface::getDeviceEmail() {
    return "";
}

std::string PlatformInterface::getSystemVersion() {
    return JavaMethod{AppActivity, "getSystemVersion", kText, "getSystemVersion error"}.text();
}

std::string PlatformInterface::getPackageName() {
    return JavaMethod{AppActivity, "getPackName", kText, "getPackName error"}.text();
}

std::string PlatformInterface::getAppVersion() {
    return JavaMethod{AppActivity, "getVersionName", kText, "getVersionName error"}.text();
}

std::string PlatformInterface::getCountry() {
    return JavaMethod{AppActivity, "getCountry", kText, "getCountry error"}.text();
}

std::string PlatformInterface::getLanguage() {
    const std::string language = JavaMethod{AppActivity, "getLanguage", kText, "getLanguage error"}.text();
    std::printf("===Language:%s\n", language.c_str());
    return language;
}

int PlatformInterface::getTimeZone() {
    return JavaMethod{AppActivity, "getTimeZone", "()I", "getTimeZone error"}.get(0);
}

int PlatformInterface::getDeviceHeight() {
    return JavaMethod{AppActivity, "getDeviceHeight", "()I", "getDeviceHeight error"}.get(0);
}

int PlatformInterface::getNotchTop() {
    return JavaMethod{AppActivity, "getNotchHeight", "()I", "getNotchHeight error"}.get(0);
}

int PlatformInterface::getNotchBottom() {
    return 0;
}

int PlatformInterface::getTotalMemorySize() {
    return 0;
}

std::string PlatformInterface::getAdjustAdid() {
    return JavaMethod{MyAdjust, "getAdjustAdid", kText, "getAdjustAdid error"}.text();
}

std::string PlatformInterface::getAdjustGpsAdid() {
    return JavaMethod{MyAdjust, "getAdjustGpsAdid", kText, "getAdjustGpsAdid error"}.text();
}

std::string PlatformInterface::getAdjustIdfa() {
    return "";
}

bool PlatformInterface::rateAvailable() {
    if (currentIapChannel() != IapChannel::TaVik) return true;
    return JavaMethod{AppActivity, "commentAvailable", "()I", "jni: can not find method commentAvailable"}
               .get(0) == 1;
}

void PlatformInterface::gotoRate() {
    JavaMethod{AppActivity, "commentApp", "()V", "commentApp error"}.call();
}

void PlatformInterface::gotoFacebookFanPage() {
    JavaMethod{AppActivity, "gotoFacebookFanPage", "()V", "gotoFacebookFanPage error"}.call();
}

bool PlatformInterface::openApp(const std::string& package, const std::string& url) {
    return JavaMethod{AppActivity, "openApp", "(Ljava/lang/String;Ljava/lang/String;)Z", "openApp error"}.get(
        false, {package, url});
}

void PlatformInterface::gotoUrl(const std::string& url) {
    JavaMethod{AppActivity, "gotoUrl", "(Ljava/lang/String;)V", "gotoUrl error"}.call({url});
}

void PlatformInterface::Pasteboard(const std::string& text) {
    JavaMethod{AppActivity, "Pasteboard", "(Ljava/lang/String;)V", "Can not find method Pasteboard..."}.call(
        {text});
}

void PlatformInterface::removeLaunchImage() {
    JavaMethod{LaunchImage, "RemoveStartImage", "()V", "Can not find method RemoveStartImage..."}.call();
}

void PlatformInterface::CloseApp() {
    JavaMethod{AppActivity, "CloseApp", "()V", "CloseApp error"}.call();
}
