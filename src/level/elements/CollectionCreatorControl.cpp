#include "level/elements/CollectionCreatorControl.h"

void CollectionCreatorControl::update(float /*dt*/) {}

bool CollectionCreatorControl::handleComplete() {
    return true;
}
