#pragma once

#include "level/elements/ChargerControl.h"

// Rocket shells fly along their row or column.
class RocketShellControl : public ChargerControl {
public:
    explicit RocketShellControl(MatchDataPool* pool);

private:
    void fire(ItemCharger* item) override;
};
