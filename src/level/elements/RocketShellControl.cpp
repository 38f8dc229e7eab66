#include "level/elements/RocketShellControl.h"

void RocketShellControl::update(float /*dt*/) {}

bool RocketShellControl::handleComplete() {
    return true;
}
