#include "level/elements/BlackSorbelControl.h"

void BlackSorbelControl::update(float /*dt*/) {}

bool BlackSorbelControl::handleComplete() {
    return true;
}

std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>> BlackSorbelControl::getTwinBlackSorbelList() {
    return {};
}
