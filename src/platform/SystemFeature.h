#pragma once

#include <string>

namespace Common {

// What the hot update tells its server about this copy of the app, and the way out of it.
class SystemFeature {
public:
    static void GameExit(); // the Java side asks the player first
    static std::string getPackageName();
    static std::string getChannelID();
    static std::string getVersionNameExceptDot(); // 1.2.3 as 123
};

class StatisticsIntegration {
public:
    static void appUpdate(int a, int b); // a hot update is done: 1 and the new data version
};

} // namespace Common

// The partner store checks redeem codes on the Java side. Its answer arrives as an entry of JavaEntries.h.
class FunctionForJava {
public:
    static void ExchangeCode_TaVik(const std::string& code);
};
