#pragma once

#include "level/BaseControl.h"

class ItemMagicBox;

// Magic boxes: after enough hits one strikes cells that the level's priorities choose, then recharges.
class MagicBoxControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void strikeMatch(ItemMagicBox* box);
};
