#pragma once

#include <cstdint>
#include <string>

#include "../bench/report.h"
#include "engine/testkit.h"

// What the engine promises to be fast at, measured on scenes of the game's own size. Each scene is a
// function that puts its lines into the report.
namespace bench {

// Memory that this program's code asked for, on the game thread.
struct Allocations {
    int64_t count = 0, bytes = 0;
};
Allocations allocated();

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
