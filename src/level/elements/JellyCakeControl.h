#pragma once

#include "level/BaseControl.h"

class ItemJellyCake;

// Jelly cakes: 2 by 2 items that burst once all four parts are broken.
// No swap is granted while a burst runs.
class JellyCakeControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;

    // Starts the burst of a ready item; true when one was started.
    bool checkJellyCakeTrigger();
    // The match engine tells that the burst has ended.
    void jellyCakeBombOver(ItemJellyCake* item);
};
