#pragma once

#include "ui/popup/PopupLayerBase.h"

// A gift box drops and opens on the booster which this win has earned the player. When the player has
// looked at it, the win chain begins.
class UnlockPropGetAwardLayer : public PopupLayerBase {
public:
    static UnlockPropGetAwardLayer* create() { return engine::make<UnlockPropGetAwardLayer>(); }
    bool init() override;
    void handleBackPress() override {} // the only way on is through the award

private:
    void showAward();
    void goOn();
};
