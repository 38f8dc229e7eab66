#pragma once

// For testers: a player who is behind gets all levels below this one won, with two stars each.
void skipToLevel(int level);
