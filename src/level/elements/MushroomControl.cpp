#include "level/elements/MushroomControl.h"

void MushroomControl::update(float /*dt*/) {}

bool MushroomControl::checkMushroomWholeMatch() {
    return false;
}
