#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// One line to the engine's log, printf form, UTF-8, cut at 16 KB; from any thread.
void logLine(const char* format, ...) __attribute__((format(printf, 1, 2)));

// The same, but only the first time that `subject` (a file, a picture) is complained about.
void logOnce(std::string_view subject, const char* format, ...) __attribute__((format(printf, 2, 3)));

// The latest lines, oldest first, for tests and reports.
std::vector<std::string> recentLog();
void clearLog();
bool logHas(std::string_view part);

} // namespace engine
