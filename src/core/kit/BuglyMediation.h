#pragma once

#include <string>

// Tells the crash reporter of the app's Java side who plays, and leaves breadcrumbs for its reports.
class BuglyMediation {
public:
    static void SetUserId(const std::string& id);
    static void LogError(const std::string& text);
    static void LogWarn(const std::string& text);
    static void LogInfo(const std::string& text);
    static void LogDebug(const std::string& text);
    static void LogVerbose(const std::string& text);
};
