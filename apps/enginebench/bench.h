#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/testkit.h"

// What the engine promises to be fast at, measured on scenes of the game's own size. Each scene is a
// function that puts its lines into the report.
namespace bench {

// Memory that this program's code asked for, on the game thread.
struct Allocations {
    int64_t count = 0, bytes = 0;
};
Allocations allocated();

enum class Kind { Count, Time }; // counts hold in every build, times in the fast one

class Report {
public:
    explicit Report(bool times)
        : m_times(times) {}
    bool times() const { return m_times; } // false: nobody asks for them now
    // Seconds of work that the quickest of some runs takes; one run when nobody asks for times.
    double seconds(const std::function<void()>& run, int runs = 5) const;

    void scene(const char* name);
    void atMost(const char* what, double measured, double target, Kind kind = Kind::Count);
    void atLeast(const char* what, double measured, double target, Kind kind = Kind::Count);
    bool good() const { return m_good; }

private:
    void line(const char* what, double measured, const char* sign, double target, bool holds, Kind kind);

    bool m_times, m_good = true;
};

// A folder for made files, which is searched and is removed when the program ends.
const std::string& folder();

void still(Report& report, engine::TestKit& kit);
void mapChapter(Report& report, engine::TestKit& kit);
void board(Report& report, engine::TestKit& kit);
void levelStart(Report& report, engine::TestKit& kit);
void manyParticles(Report& report, engine::TestKit& kit);
void clockText(Report& report, engine::TestKit& kit);
void skeletons(Report& report, engine::TestKit& kit);
void actions(Report& report, engine::TestKit& kit);
void settings(Report& report, engine::TestKit& kit);
void level(Report& report, engine::TestKit& kit);

} // namespace bench
