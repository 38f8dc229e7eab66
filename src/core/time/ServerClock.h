#pragma once

#include <cstdint>
#include <optional>

namespace dk {

// The server's clock. A device's may be wrong, for minutes or for years, and be set back to use something
// twice.
void hearServerClock(int64_t second);  // as a login tells it
std::optional<int64_t> serverSecond(); // now, whatever the device's clock shows; once a login has told it

// Likewise, and before the login by what the device's clock last differed. What the player was given for a
// time runs by it.
int64_t trueSecond();

// Whether a `trueSecond` that has gone back by so much is right, so that what was left of a time stays. Once
// the server has told it, it is; before, only a small step is one.
bool isCorrection(int64_t back);

} // namespace dk
