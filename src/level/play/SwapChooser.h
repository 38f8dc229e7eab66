#pragma once

class MatchDataPool;
class MatchSwap;

// The possible swap that clears most of what the open missions want, or null when there is none. It only
// looks at the board: no draw is made and nothing is changed.
const MatchSwap* chooseSwap(const MatchDataPool& pool);

// What a player of middling skill swaps: the best of a few possible swaps, drawn from engine::Random.
const MatchSwap* noticeSwap(const MatchDataPool& pool);

// What somebody swaps who takes the first match that meets the eye, leaves specials alone and knows no
// missions: any possible swap of two plain pieces, drawn from engine::Random, or else the first of all.
const MatchSwap* seeSwap();
