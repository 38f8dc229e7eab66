#pragma once

#include "level/BaseControl.h"

#include <vector>

struct CoordinateInt;
struct MatchInfoDef;

// Fences on the sides of cells: effects that pass a side take a level off its fence, and a fence
// without levels runs its match and goes.
class ItemFenceControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    void tryMatchItemFence(const MatchInfoDef& hit, int column, int row, const CoordinateInt& side);
    void tryMatchItemFence(const MatchInfoDef& hit, int column, int row,
                           const std::vector<CoordinateInt>& sides);
};
