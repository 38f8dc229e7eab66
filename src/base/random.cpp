#include "base/random.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <unistd.h>

namespace engine {

namespace {

// A counter that is mixed well: one atomic addition a number, so every thread may draw, and no
// library or processor has a say in the result.
class Stream {
public:
    explicit Stream(uint64_t start)
        : m_counter(start) {}

    void restart(uint64_t start) { m_counter = start; }
    uint64_t draw() {
        uint64_t z = m_counter.fetch_add(kStep, std::memory_order_relaxed) + kStep;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
        z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
        return z ^ (z >> 31);
    }

private:
    static constexpr uint64_t kStep = 0x9e3779b97f4a7c15u;
    std::atomic<uint64_t> m_counter;
};

uint64_t systemEntropy() {
    uint64_t bits = 0;
    Random::entropy(&bits, sizeof bits);
    return bits;
}

Stream& general() {
    static Stream stream(systemEntropy());
    return stream;
}

std::atomic<bool> entropyFixed = false;
Stream fixedEntropy(0);

} // namespace

void Random::seed(uint32_t seed) {
    general().restart(seed);
}

int Random::next() {
    return static_cast<int>(general().draw() >> 33);
}

int Random::below(int count) {
    if (count < 1) return 0;
    return static_cast<int>((general().draw() >> 32) * static_cast<uint64_t>(count) >> 32);
}

int Random::between(int lowest, int highest) {
    if (highest <= lowest) return lowest;
    const uint64_t count = static_cast<uint64_t>(int64_t{highest} - lowest + 1);
    return static_cast<int>(lowest + static_cast<int64_t>((general().draw() >> 32) * count >> 32));
}

float Random::unit() {
    return static_cast<float>(general().draw() >> 40) * 0x1p-24f;
}

void Random::entropy(void* bytes, size_t count) {
    auto* out = static_cast<uint8_t*>(bytes);
    constexpr size_t kMost = 256; // that the system gives at a time
    while (count > 0) {
        size_t part = std::min(count, kMost);
        if (entropyFixed) {
            part = std::min(part, sizeof(uint64_t));
            const uint64_t bits = fixedEntropy.draw();
            std::memcpy(out, &bits, part);
        } else if (getentropy(out, part) != 0) {
            continue;
        }
        out += part;
        count -= part;
    }
}

void Random::fixEntropy(uint32_t seed) {
    fixedEntropy.restart(seed);
    entropyFixed = true;
}

} // namespace engine
