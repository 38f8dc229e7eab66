#include "Diary.h"

#include <cstdio>
#include <map>
#include <new>
#include <stdexcept>

#include <sys/mman.h>

Diary& Diary::create() {
    void* memory = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return *new (memory) Diary;
}

void Diary::step(std::string_view what) {
    char* line = m_steps[m_stepCount++ % kSteps];
    std::snprintf(line, kLength, "%8.1f s  %.*s", seconds, int(what.size()), what.data());
    for (const unsigned char sign : std::string_view(line))
        m_fingerprint = 31 * m_fingerprint + sign;
}

void Diary::printLastSteps() const {
    for (size_t step = m_stepCount > kSteps ? m_stepCount - kSteps : 0; step < m_stepCount; ++step)
        std::printf("%s\n", m_steps[step % kSteps]);
}

// The place that has this name, or the free one where it belongs.
size_t Diary::placeOf(std::string_view name) const {
    name = name.substr(0, kLength - 1);
    const size_t first = std::hash<std::string_view>{}(name);
    for (size_t tried = 0; tried < kNames; ++tried) {
        const size_t place = (first + tried) % kNames;
        if (m_counters[place].count == 0 || m_counters[place].name == name) return place;
    }
    throw std::length_error("The diary is full");
}

void Diary::count(std::string_view name) {
    Counter& counter = m_counters[placeOf(name)];
    name.copy(counter.name, kLength - 1);
    ++counter.count;
}

int Diary::countOf(std::string_view name) const {
    return m_counters[placeOf(name)].count;
}

void Diary::printCounts(std::string_view prefix) const {
    std::map<std::string, int> sorted;
    for (const Counter& counter : m_counters)
        if (std::string_view(counter.name).starts_with(prefix))
            sorted[counter.name + prefix.size()] = counter.count;
    std::printf("%.*s(%zu):", int(prefix.size()), prefix.data(), sorted.size());
    for (const auto& [name, count] : sorted)
        std::printf(" %s %d,", name.c_str(), count);
    std::printf("\n");
}
