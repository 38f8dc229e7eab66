#include "level/elements/MarshmallowControl.h"

void MarshmallowControl::decide() {}

bool MarshmallowControl::act() {
    return false;
}

void MarshmallowControl::release(BlockBase* /*block*/) {}
