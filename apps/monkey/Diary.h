#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What the monkey has done and seen. It lies in memory that all processes of a run share, so that it outlives
// every kill and every crash.
class Diary {
public:
    static Diary& create();

    void step(std::string_view what);
    void printLastSteps() const;

    uint32_t fingerprint() const { return m_fingerprint; } // of all steps and their times

    // Counts by name: "reached ...", "button ...", "did ...".
    void count(std::string_view name);
    int countOf(std::string_view name) const;
    void printCounts(std::string_view prefix) const;

    double seconds = 0; // played so far

private:
    static constexpr size_t kSteps = 40, kNames = 1 << 14, kLength = 160;
    struct Counter {
        char name[kLength];
        int count;
    };
    size_t placeOf(std::string_view name) const;

    char m_steps[kSteps][kLength]{};
    size_t m_stepCount = 0;
    uint32_t m_fingerprint = 0;
    Counter m_counters[kNames]{};
};
