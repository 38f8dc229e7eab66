#include "platform/SystemFeature.h"

#include "platform/JavaSide.h"

namespace Common {

void SystemFeature::GameExit() {
    JavaMethod{AppActivity, "openQuitAlert", "()V", "openQuitAlert error"}.call();
}

std::string SystemFeature::getPackageName() {
    return JavaMethod{AppActivity, "getPackName", "()Ljava/lang/String;", "getPackName error"}.text();
}

std::string SystemFeature::getChannelID() {
    return JavaMethod{AppActivity, "getChannelID", "()Ljava/lang/String;", "getChannelID error"}.text();
}

std::string SystemFeature::getVersionNameExceptDot() {
    std::string version =
        JavaMethod{AppActivity, "getVersionName", "()Ljava/lang/String;", "getVersionName error"}.text();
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
