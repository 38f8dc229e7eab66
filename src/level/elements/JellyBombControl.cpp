#include "level/elements/JellyBombControl.h"

void JellyBombControl::update(float /*dt*/) {}

bool JellyBombControl::checkJellyBombTrigger() {
    return false;
}

void JellyBombControl::jellyBombBombOver(ItemJellyBomb* /*item*/) {}
