#include "level/elements/JellyCakeControl.h"

void JellyCakeControl::update(float /*dt*/) {}

bool JellyCakeControl::checkJellyCakeTrigger() {
    return false;
}

void JellyCakeControl::jellyCakeBombOver(ItemJellyCake* /*item*/) {}
