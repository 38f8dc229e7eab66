#pragma once

#include "ui/Kit.h"

// Small shows that more than one of the maps puts on.

// A box falls from above the screen into its middle and opens there, over a shade. Both are on stage already
// and go at the end.
struct GiftDrop {
    engine::Skeleton* box;
    Node* shade;
    float fallSeconds;
    const char *opening, *opened; // animations; the second may be ""
    float openSeconds;
    ui::Call then;
};
inline constexpr uint8_t kGiftShade = 150;
void dropGift(const GiftDrop& drop);

// The stars of a level light up one by one in place of `picture`, which shows them all and comes back at the
// end. Answers how long that takes, without the wait.
float playStarUp(Node* picture, int stars, float scale, float wait = 0);
