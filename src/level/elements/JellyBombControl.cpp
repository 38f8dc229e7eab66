/*
 * Supplies the shared jelly templates with the bomb's burst, message and readiness test, which
 * asks the bomb item alone: its level must be below 1 and its recovery over.
 */
#include "level/elements/JellyBombControl.h"

#include "board/messages/BoardMessages.h"
#include "level/elements/JellyTrigger.h"

void JellyBombControl::update(float /*dt*/) {
    if (Cof_JellyBombTriggerImmediately) checkJellyBombTrigger();
}

bool JellyBombControl::checkJellyBombTrigger() {
    return triggerJellyItems<ItemJellyBomb, JellyBombBombMatchDelay, MsgJellyBombBombStart>(
        m_pool, EleJellyBomb, [](const ItemJellyBomb* bomb) {
            return bomb->getItemLevel() < 1 && bomb->isMatchRecoverStateNone();
        });
}

void JellyBombControl::jellyBombBombOver(ItemJellyBomb* item) {
    endJellyBurst(m_pool, item);
}
