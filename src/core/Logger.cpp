/*
 * Formats each message, stamps it with level and local time, puts it in one in-memory list and
 * passes it to the engine's log. A full list is written to a file and emptied before the next line
 * is added. Saving goes through FileOperation, which logs its own failures here, so a dump can
 * re-enter the logger; a flag ends that loop.
 */
#include "core/Logger.h"

#include <cstdio>

#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "core/FileOperation.h"
#include "core/time/Days.h"

namespace Common {

using Commmon::LogFilterType;
using Commmon::s_loggerInfo;

std::vector<s_loggerInfo> MemLogCache::s_entries;
LogFilterType MemLogCache::s_filter = Commmon::LogAll;

namespace {

constexpr const char* kFolder = "log/";
constexpr int kLongestMessage = 16380;

const char* tagOf(LogFilterType level) {
    constexpr const char* kTags[] = {"|null|", "|verbose|", "|debug|", "|info|",
                                     "|warn|", "|error|",   "|assert|"};
    // The tags follow the order of the enum, so a new level needs its tag at the same place.
    // LogAll and values out of range get the null tag.
    return level >= Commmon::LogVerbose && level <= Commmon::LogAssert ? kTags[level] : kTags[0];
}

// "2025-3-7 9:5:3:042", with the given sign between the parts of the time.
std::string timeText(char separator) {
    const tm time = engine::Clock::localDate();
    const std::string milliseconds = std::to_string(engine::Clock::nowMs());
    // Cutting the last three digits from the whole count keeps their leading zeros: 1234042 gives
    // 042.
    return dk::getDateNow() + " " + std::to_string(time.tm_hour) + separator + std::to_string(time.tm_min) +
           separator + std::to_string(time.tm_sec) + separator + milliseconds.substr(milliseconds.size() - 3);
}

} // namespace

void Logger::_log(LogFilterType level, const char* format, va_list args) {
    // The extra character is for the closing NUL; vsnprintf cuts longer messages, and c_str()
    // below drops the unused rest.
    std::string message(kLongestMessage + 1, '\0');
    std::vsnprintf(message.data(), message.size(), format, args);
    MemLogCache::logInfo({level, timeText(':'), message.c_str()});
}

// A macro, because va_start must run in the variadic function itself.
#define LOG_AT(level)                                                                                        \
    va_list args;                                                                                            \
    va_start(args, format);                                                                                  \
    _log(level, format, args);                                                                               \
    va_end(args)

void Logger::log_debug(const char* format, ...) {
    LOG_AT(Commmon::LogDebug);
}
void Logger::log_info(const char* format, ...) {
    LOG_AT(Commmon::LogInfo);
}
void Logger::log_warn(const char* format, ...) {
    LOG_AT(Commmon::LogWarn);
}
void Logger::log_error(const char* format, ...) {
    LOG_AT(Commmon::LogError);
}
void Logger::log_assert(const char* format, ...) {
    LOG_AT(Commmon::LogAssert);
}

void Logger::printToFile(LogFilterType filter) {
    MemLogCache::s_filter = filter;
    MemLogCache::dumpInfo();
}

void MemLogCache::logInfo(const s_loggerInfo& entry) {
    if (s_entries.size() == kMostEntries) dumpInfo();
    // Still full while that very write fails and says so: the line then only goes to the engine's log.
    if (s_entries.size() < kMostEntries) s_entries.push_back(entry);
    engine::logLine("%s", entry.message.c_str());
}

void MemLogCache::dumpInfo() {
    static bool s_writing = false;
    // Reached again when the save below fails and logs an error; without this return a full list
    // would start dump after dump.
    if (s_writing) return;
    s_writing = true;
    printToFile(getFileName(), s_filter);
    // This also drops the lines that the filter kept out of the file.
    clear();
    s_writing = false;
}

std::string MemLogCache::getFileName() {
    const std::string folder = engine::Files::writablePath() + kFolder;
    engine::Files::makeFolders(folder);
    return folder + timeText('-') + "_log";
}

void MemLogCache::printToFile(const std::string& path, LogFilterType filter) {
    std::string text;
    for (const s_loggerInfo& entry : s_entries)
        if (filter == Commmon::LogAll || entry.level == filter)
            text += tagOf(entry.level) + entry.time + " " + entry.message + " \n";
    // The text is complete before saving, since a failed save may add an entry to the list walked
    // above.
    FileOperation::SaveFile(path, text);
}

void MemLogCache::clear() {
    s_entries.clear();
}

} // namespace Common
