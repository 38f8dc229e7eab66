#pragma once

#include "ui/notices/SorryNotice.h"

// Tells the player that an offer has ended while its popup was open.
class PopupLayerActFinishTips : public SorryNotice {
public:
    bool init() override {
        makeSorry("PopupLayerActFinishTips", "moment_error_closed", 52);
        intoAnimate();
        return true;
    }
};
