#include "level/elements/EggControl.h"

void EggControl::update(float /*dt*/) {}

bool EggControl::handleComplete() {
    return true;
}

bool EggControl::checkEggBrood() {
    return false;
}
