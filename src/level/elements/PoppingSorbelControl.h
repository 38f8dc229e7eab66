#pragma once

#include "level/BaseControl.h"

class ItemPoppingSorbel;

// Popping items: counts the units that hits popped off, one at a time, and removes an empty item.
class PoppingSorbelControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void countUnit(ItemPoppingSorbel* item);
};
