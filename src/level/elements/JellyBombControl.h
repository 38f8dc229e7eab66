#pragma once

#include "level/BaseControl.h"

class ItemJellyBomb;

// Jelly bombs: 2 by 2 items that burst once their owning part is broken.
// No swap is granted while a burst runs.
class JellyBombControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;

    // Starts the burst of a ready item; true when one was started.
    bool checkJellyBombTrigger();
    // The match engine tells that the burst has ended.
    void jellyBombBombOver(ItemJellyBomb* item);
};
