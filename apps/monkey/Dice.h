#pragma once

#include <initializer_list>
#include <random>

// The monkey's own chance, which the game's doesn't disturb. The same seed gives the same throws everywhere.
class Dice {
public:
    explicit Dice(uint32_t seed)
        : m_random(seed) {}

    uint32_t seed() { return m_random(); } // for other dice
    int below(size_t count) { return static_cast<int>(m_random() % count); }
    bool oneIn(int count) { return below(count) == 0; }
    template <class T>
    T oneOf(std::initializer_list<T> choices) {
        return choices.begin()[below(choices.size())];
    }

private:
    std::mt19937 m_random;
};
