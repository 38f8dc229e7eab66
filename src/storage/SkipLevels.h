#pragma once

// For testers: a player who is behind gets all levels below this one won, with two stars each.
void skipToLevel(int level);

// For the debug panel: makes `target` the newest level. On the way up all below it get three stars, and no
// awards; on the way down the levels from it on are forgotten. False when that could not be stored.
bool moveProgressTo(int target, bool raising);
