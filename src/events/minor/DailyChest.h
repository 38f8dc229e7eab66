#pragma once

#include <string>

// Grants the chest of the daily challenge that stands behind `level`, once that level is won. Answers its
// award;
// "" when nothing was due, the server has named no award, or the save refused.
std::string claimDailyChest(int level);
