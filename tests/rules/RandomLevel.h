#pragma once

#include <cstdint>
#include <random>
#include <string>

// Numbers for tests that try things at random: the same on every machine.
class Dice {
public:
    explicit Dice(uint64_t seed)
        : m_numbers(static_cast<uint32_t>(seed * 2654435761u + 1)) {}
    int below(int count) { return static_cast<int>(m_numbers() % static_cast<unsigned>(count)); }
    int between(int lowest, int highest) { return lowest + below(highest - lowest + 1); }
    bool once(int in) { return below(in) == 0; } // one time in so many

private:
    std::mt19937 m_numbers;
};

// A playable level document with a handful of elements of any kind, where chance puts them.
std::string randomLevel(Dice& dice);
