#include "level/elements/MagicBoxControl.h"

void MagicBoxControl::update(float /*dt*/) {}

bool MagicBoxControl::handleComplete() {
    return true;
}
