#pragma once

#include "level/BaseControl.h"

class ItemRocketShell;

// Rocket shells: after enough hits one fires along its row or column, then recharges.
class RocketShellControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void strikeLuanch(ItemRocketShell* shell);
};
