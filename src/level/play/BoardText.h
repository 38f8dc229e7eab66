#pragma once

#include <string>

class MatchDataPool;

// The board as text, top row first. A cell shows its piece as a letter (colours R Y O B G P), the piece's
// effect (f fish, | - lines, o bomb, * colour, c chameleon, g gift) and the element id of its uppermost
// item; a hole is blank.
std::string boardText(const MatchDataPool& pool);

// One line: moves or seconds left, score, missions.
std::string progressText(const MatchDataPool& pool);
