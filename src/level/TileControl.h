#pragma once

#include "level/BaseControl.h"

// The tiles' place in the control list. Tiles do nothing by themselves.
class TileControl : public BaseControl {
public:
    using BaseControl::BaseControl;
};
