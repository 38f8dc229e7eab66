/*
 * Checks a stored second against trueSecond: at now = 1000 and reach = 60, 1060 stays and 1061
 * becomes 1000.
 */
#include "core/time/StoredSecond.h"

#include "base/settings.h"
#include "core/time/ServerClock.h"

namespace dk {

int64_t storedSecond(const char* key, int reach) {
    const auto stored = static_cast<int64_t>(engine::Settings::getDouble(key));
    const int64_t now = trueSecond();
    if (stored <= now + reach) return stored;
    // Stored as well, so that later reads find this fixed second and not a new now each time.
    engine::Settings::setDouble(key, static_cast<double>(now));
    return now;
}

} // namespace dk
