#pragma once

#include <string>
#include <vector>

#include "board/model/BoardTypes.h"

// What the screens of a running level tell each other.

inline bool G_LoseWithGiveUp = false;  // the pause popup is open: who leaves now gives up
inline std::string UnlockPropGetAward; // the booster that the level just won has unlocked; "" without
inline int GameStart_AddStep = 0;      // moves that are being brought in at the first turn

// The cells that the tutorial points at. While there are any, only the first two can be swapped.
inline std::vector<CoordinateInt> NeophytyGuidePosList;
inline int Play_GuideType = -1; // the booster being demonstrated: 5 swap, 6 hammer, 7 shuffle, 8 cross
