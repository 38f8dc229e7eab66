#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// The general generator, for everything that has no stream of its own. Same seed, same numbers, on
// every machine. Until somebody seeds it, it starts from the system's entropy.
class Random {
public:
    static constexpr int kMax = 0x7fffffff;

    static void seed(uint32_t seed);
    static int next();           // 0 to kMax
    static int below(int count); // 0 to count - 1; 0 when count is below 1
    static int between(int lowest, int highest);
    static float unit(); // from 0 to just below 1

    // Unpredictable bytes from the system, for identities and keys; a test can fix them.
    static void entropy(void* bytes, size_t count);
    static void fixEntropy(uint32_t seed);
};

} // namespace engine
