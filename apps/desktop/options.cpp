/*
 * Turns the command line into Options, or prints the usage to stderr and gives nothing. read()
 * walks through the words: --offline stands alone, and each other name takes the word after it,
 * which readValue() checks and stores. The first mistake ends the reading.
 */
#include "options.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "apps/folders.h"
#include "base/files.h"
#include "core/text/Text.h"

namespace {

// An empty XDG_DATA_HOME counts as unset. Without HOME the path is relative, until read() makes it
// absolute.
std::string usersDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::string(data) + "/sorbelmatch";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/sorbelmatch";
}

// False means an unknown name or a bad value, such as "540" for --size or 0 for --level.
bool readValue(Options& options, const std::string& name, const std::string& value) {
    if (name == "--size")
        return std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2 &&
               options.width > 0 && options.height > 0;
    if (name == "--level") return std::sscanf(value.c_str(), "%d", &options.level) == 1 && options.level > 0;
    if (name == "--home") options.home = value;
    if (name == "--events") dk::split(value, options.events, ",");
    return name == "--home" || name == "--events";
}

} // namespace

std::optional<Options> Options::read(int count, char** words) {
    Options options{.home = usersDataFolder()};
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        // The step to the value comes before the test, so a name at the very end is refused before
        // any value is read.
        if (name == "--offline")
            options.offline = true;
        else if (++i == count || !readValue(options, name, words[i])) {
            std::fputs(engine::Files::readText(inProject("apps/desktop/usage.txt")).c_str(), stderr);
            return std::nullopt;
        }
    }
    options.home = std::filesystem::absolute(options.home);
    return options;
}
