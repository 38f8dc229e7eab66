#include "level/elements/PoppingSorbelControl.h"

void PoppingSorbelControl::update(float /*dt*/) {}

bool PoppingSorbelControl::handleComplete() {
    return true;
}
