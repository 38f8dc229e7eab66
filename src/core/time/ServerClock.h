#pragma once

#include <cstdint>
#include <optional>

namespace dk {

// The server's times are by its own clock. On a device whose clock is behind, or was set back, they would
// last longer, and longer again with each login.
void hearServerClock(int64_t second);  // as a login tells it
std::optional<int64_t> serverSecond(); // now, whatever the device's clock shows; once a login has told it
int fromServerClock(int second);       // one of its times, by the device's clock

} // namespace dk
