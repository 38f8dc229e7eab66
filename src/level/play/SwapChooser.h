#pragma once

class MatchDataPool;
class MatchSwap;

// The possible swap that clears most of what the open missions want, or null when there is none. It only
// looks at the board: no draw is made and nothing is changed.
const MatchSwap* chooseSwap(const MatchDataPool& pool);
