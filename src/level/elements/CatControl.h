#pragma once

#include "level/BaseControl.h"
#include "level/elements/TimedBlocks.h"

#include <vector>

class ItemCat;
class ItemCatNest;

// Cats scared out of their nest: each one reappears in a nest nearby, or is caught when none is left.
class CatControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void handleCatAppearComplete(float dt);
    void handleCatAppearAgain(float dt);
    void findNewNest(ItemCat* cat);
    void getEmptyCatNestRoundFixedCat(int column, int row, std::vector<ItemCatNest*>& nests);
    void appear(ItemCat* cat, ItemCatNest* nest);

    TimedBlocks m_appearingNests; // each holds one be-match lock until its time is up
};
