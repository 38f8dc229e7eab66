#include "level/elements/ChocolateControl.h"

void ChocolateControl::decide() {}

bool ChocolateControl::isDecided() const {
    return m_needBlackDiffusion || m_needWhiteDiffusion;
}

bool ChocolateControl::act() {
    return false;
}

void ChocolateControl::release(BlockBase* /*block*/) {}
