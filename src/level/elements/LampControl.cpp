#include "level/elements/LampControl.h"

bool LampControl::act() {
    m_upgradeDue = false;
    return false;
}

void LampControl::release(BlockBase* /*block*/) {}
