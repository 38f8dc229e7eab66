#pragma once

#include <cstdarg>
#include <string>
#include <vector>

namespace Commmon {

enum LogFilterType {
    LogAll = 0, // as a filter only
    LogVerbose,
    LogDebug,
    LogInfo,
    LogWarn,
    LogError,
    LogAssert,
};

struct s_loggerInfo {
    LogFilterType level;
    std::string time;
    std::string message;
};

} // namespace Commmon

namespace Common {

// The log with levels of files, archives, databases and codes. Each line also goes to the engine's
// log; the latest ones are kept in memory and written to a file when there are too many. Game thread
// only.
class Logger {
public:
    static void log_debug(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void log_info(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void log_warn(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void log_error(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void log_assert(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void _log(Commmon::LogFilterType level, const char* format, va_list args);

    // Writes what is kept to a file at once; from now on files hold only lines of that level.
    static void printToFile(Commmon::LogFilterType filter);
};

// The lines kept in memory.
class MemLogCache {
public:
    static constexpr size_t kMostEntries = 999;

    static void logInfo(const Commmon::s_loggerInfo& entry);
    static void dumpInfo(); // to a new file; the store is empty afterwards
    static std::string getFileName();
    static void printToFile(const std::string& path, Commmon::LogFilterType filter);
    static void clear();

private:
    friend class Logger;

    static std::vector<Commmon::s_loggerInfo> s_entries;
    static Commmon::LogFilterType s_filter;
};

} // namespace Common
