#pragma once

#include "level/elements/ChargerControl.h"

class ItemMagicBox;

// Magic boxes strike cells that the level's priorities choose.
class MagicBoxControl : public ChargerControl {
public:
    explicit MagicBoxControl(MatchDataPool* pool);

    void strikeMatch(ItemMagicBox* box);

private:
    void fire(ItemCharger* item) override;
};
