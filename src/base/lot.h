#pragma once

#include "base/random.h"

namespace engine {

// 0 to count - 1, and nobody can tell which: the general generator follows the seed of the last level.
inline uint32_t drawLot(size_t count) {
    uint32_t lot = 0;
    Random::entropy(&lot, sizeof lot);
    return count > 0 ? lot % count : 0;
}

} // namespace engine
