#pragma once

#include <string>

class MatchDataPool;

// The board as text, top row first, with the numbers of its columns and rows. A cell shows its piece as a
// letter (colours R Y O B G P) with the mark of its special, then its uppermost item as two letters and its
// level. `colored` paints the pieces for a terminal.
std::string boardText(const MatchDataPool& pool, bool colored = false);

// What the marks and letters on this board mean, "" when there are none.
std::string legendText(const MatchDataPool& pool);

// One line: moves or seconds left, score, missions.
std::string progressText(const MatchDataPool& pool);
