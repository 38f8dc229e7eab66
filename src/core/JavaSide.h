#pragma once

#include <string>
#include <vector>

#include "base/java.h"
#include "base/log.h"

// The package of the app's Java side, as class paths and as exported function names write it.
#define APP_PACKAGE "com/sorbelmatch/app/"
#define APP_PACKAGE_SYMBOL com_sorbelmatch_app

// One static method of the Java side, and what the log says when it is missing.
struct JavaMethod {
    const char* classPath;
    const char* name;
    const char* signature;
    const char* missing;

    bool call(std::vector<engine::JavaArgument> arguments = {}) const {
        return engine::callJavaVoid(classPath, name, signature, std::move(arguments)) || tellMissing();
    }

    template <class T>
    T get(T otherwise, std::vector<engine::JavaArgument> arguments = {}) const {
        auto result = engine::callJava<T>(classPath, name, signature, std::move(arguments));
        if (!result) tellMissing();
        return result.value_or(otherwise);
    }
    std::string text(std::vector<engine::JavaArgument> arguments = {}) const {
        return get<std::string>("", std::move(arguments));
    }

private:
    bool tellMissing() const {
        engine::logLine("%s", missing);
        return false;
    }
};

inline constexpr char AppActivity[] = APP_PACKAGE "AppActivity";
inline constexpr char GameAnalyticsAndroid[] = APP_PACKAGE "GameAnalyticsAndroid";
inline constexpr char MyAdjust[] = APP_PACKAGE "MyAdjust";
inline constexpr char MyAiHelper[] = APP_PACKAGE "MyAiHelper";
inline constexpr char MyFirebase[] = "org/MyFirebase";
inline constexpr char JAd[] = "com/qovu/ads/JAd";

// Whole seconds, which count on in the background and don't follow the device's clock.
inline double systemRunTime() {
    return JavaMethod{AppActivity, "getSystemRunTime", "()I", "jni: getSystemRunTime 未找到"}.get(0);
}
