#include "level/elements/ItemFenceControl.h"

void ItemFenceControl::update(float /*dt*/) {}

bool ItemFenceControl::handleComplete() {
    return true;
}

void ItemFenceControl::tryMatchItemFence(const MatchInfoDef& /*hit*/, int /*column*/, int /*row*/,
                                         const CoordinateInt& /*side*/) {}

void ItemFenceControl::tryMatchItemFence(const MatchInfoDef& /*hit*/, int /*column*/, int /*row*/,
                                         const std::vector<CoordinateInt>& /*sides*/) {}
