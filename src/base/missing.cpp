#include "base/missing.h"

#include <mutex>
#include <set>

#include "base/log.h"

namespace engine {

namespace {

struct Missing {
    std::mutex lock;
    std::set<std::string> entries;
};

Missing& missing() {
    static Missing& all = *new Missing; // threads may report while the program ends
    return all;
}

} // namespace

void reportMissing(std::string_view kind, std::string_view name) {
    const std::string what(kind), which(name);
    logOnce(name, "%s missing or broken: %s", what.c_str(), which.c_str());
    const std::lock_guard guard(missing().lock);
    missing().entries.insert(what + " " + which);
}

std::vector<std::string> missingResources() {
    const std::lock_guard guard(missing().lock);
    return {missing().entries.begin(), missing().entries.end()};
}

void forgetMissing() {
    const std::lock_guard guard(missing().lock);
    missing().entries.clear();
}

} // namespace engine
