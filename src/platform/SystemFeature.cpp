#include "platform/SystemFeature.h"

#include "core/JavaSide.h"
#include "platform/PlatformInterface.h"

namespace Common {

void SystemFeature::GameExit() {
    JavaMethod{AppActivity, "openQuitAlert", "()V", "openQuitAlert error"}.call();
}

std::string SystemFeature::getPackageName() {
    return PlatformInterface::getPackageName();
}

std::string SystemFeature::getChannelID() {
    return JavaMethod{AppActivity, "getChannelID", "()Ljava/lang/String;", "getChannelID error"}.text();
}

std::string SystemFeature::getVersionNameExceptDot() {
    std::string version = PlatformInterface::getAppVersion();
    std::erase(version, '.');
    return version;
}

void StatisticsIntegration::appUpdate(int a, int b) {
    JavaMethod{AppActivity, "appUpdate", "(II)V", "appUpdate error"}.call({a, b});
}

} // namespace Common

void FunctionForJava::ExchangeCode_TaVik(const std::string& code) {
    JavaMethod{AppActivity, "ExchangeWithCode", "(Ljava/lang/String;)V",
               "Can not find method ExchangeWithCode..."}
        .call({code});
}
