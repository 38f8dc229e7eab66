#pragma once

#include "level/elements/ChargerControl.h"

class ItemRocketShell;

// Rocket shells fly along their row or column.
class RocketShellControl : public ChargerControl {
public:
    explicit RocketShellControl(MatchDataPool* pool);

    void strikeLuanch(ItemRocketShell* shell);

private:
    void fire(ItemCharger* item) override;
};
