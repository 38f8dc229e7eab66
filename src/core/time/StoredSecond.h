#pragma once

#include <cstdint>

namespace dk {

// The `trueSecond` that the settings keep under a key; 0 without one. One that lies further ahead than
// `reach` is of a time when the clock was wrong, and becomes now.
int64_t storedSecond(const char* key, int reach = 0);

} // namespace dk
