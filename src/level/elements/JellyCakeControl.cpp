/*
 * Supplies the shared jelly templates with the cake's burst, message and readiness test, and polls
 * that test on update only where bursts need not wait.
 */
#include "level/elements/JellyCakeControl.h"

#include "board/messages/BoardMessages.h"
#include "level/elements/JellyTrigger.h"

void JellyCakeControl::update(float /*dt*/) {
    if (Cof_JellyBombTriggerImmediately) checkJellyCakeTrigger();
}

bool JellyCakeControl::checkJellyCakeTrigger() {
    return triggerJellyItems<ItemJellyCake, JellyCakeBombMatchDelay, MsgJellyCakeBombStart>(
        m_pool, EleJellyCake, [](const ItemJellyCake* cake) {
            // The cake's own level is tested apart from its linked parts: one linked part at level
            // 1, or still recovering, holds the burst back.
            return cake->getItemLevel() < 1 && std::ranges::all_of(
                                                   cake->getLinkedObject(),
                                                   [](const ItemMultiLink* part) {
                                                       return part->getItemLevel() < 1 &&
                                                              part->isMatchRecoverStateNone();
                                                   });
        });
}

void JellyCakeControl::jellyCakeBombOver(ItemJellyCake* item) {
    endJellyBurst(m_pool, item);
}
