#pragma once

#include "level/elements/ChargerControl.h"

// Magic boxes strike cells that the level's priorities choose.
class MagicBoxControl : public ChargerControl {
public:
    explicit MagicBoxControl(MatchDataPool* pool);

private:
    void fire(ItemCharger* item) override;
};
