#include "base/log.h"

#include <cstdarg>
#include <cstdio>
#include <deque>
#include <mutex>
#include <set>

#include "base/text_bytes.h"

namespace engine {

namespace {

constexpr size_t kLongestLine = 16 * 1024;
constexpr size_t kKeptLines = 2000;

struct Log {
    std::mutex lock;
    std::deque<std::string> lines;
    std::set<std::string, std::less<>> subjects;
};

Log& theLog() {
    static Log& log = *new Log;
    return log;
}

std::string formatted(const char* format, va_list arguments) {
    va_list again;
    va_copy(again, arguments);
    char brief[512];
    const int length = std::vsnprintf(brief, sizeof brief, format, arguments);
    std::string line;
    if (length < static_cast<int>(sizeof brief)) {
        line = length < 0 ? format : brief;
    } else {
        line.resize(static_cast<size_t>(length));
        std::vsnprintf(line.data(), line.size() + 1, format, again);
    }
    va_end(again);
    line.resize(wholeCharacters(line, kLongestLine));
    return line;
}

void keep(Log& log, std::string line) {
    std::fprintf(stderr, "%s\n", line.c_str());
    log.lines.push_back(std::move(line));
    if (log.lines.size() > kKeptLines) log.lines.pop_front();
}

} // namespace

void logLine(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::string line = formatted(format, arguments);
    va_end(arguments);

    Log& log = theLog();
    const std::lock_guard guard(log.lock);
    keep(log, std::move(line));
}

void logOnce(std::string_view subject, const char* format, ...) {
    Log& log = theLog();
    {
        const std::lock_guard guard(log.lock);
        if (!log.subjects.emplace(subject).second) return;
    }
    va_list arguments;
    va_start(arguments, format);
    std::string line = formatted(format, arguments);
    va_end(arguments);

    const std::lock_guard guard(log.lock);
    keep(log, std::move(line));
}

std::vector<std::string> recentLog() {
    Log& log = theLog();
    const std::lock_guard guard(log.lock);
    return {log.lines.begin(), log.lines.end()};
}

void clearLog() {
    Log& log = theLog();
    const std::lock_guard guard(log.lock);
    log.lines.clear();
    log.subjects.clear();
}

bool logHas(std::string_view part) {
    Log& log = theLog();
    const std::lock_guard guard(log.lock);
    for (const std::string& line : log.lines)
        if (line.find(part) != std::string::npos) return true;
    return false;
}

} // namespace engine
