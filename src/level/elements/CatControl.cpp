#include "level/elements/CatControl.h"

void CatControl::update(float /*dt*/) {}

bool CatControl::handleComplete() {
    return true;
}
