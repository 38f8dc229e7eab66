#include "level/elements/AfterMoveControl.h"

#include "board/model/Pieces.h"

void AfterMoveControl::happenConsumeStep() {
    if (++m_consumeStepCount >= 2) decide();
}

void AfterMoveControl::update(float dt) {
    m_diffusionWaitTime.update(dt);
    m_growingItems.update(dt, [this](BlockBase* block) {
        block->decreaseBeMatchLock();
        release(block);
    });
    if (isDecided()) act();
}

bool AfterMoveControl::handleComplete() {
    return !isDecided() && m_diffusionWaitTime.isIdle();
}

bool AfterMoveControl::afterHandleComplete() {
    if (m_consumeStepCount == 0) return false;
    decide();
    m_consumeStepCount = 0;
    return isDecided() && act();
}

void AfterMoveControl::holdUntilSettled(BlockBase* block, float seconds) {
    block->increaseBeMatchLock();
    m_diffusionWaitTime.raiseTo(seconds);
    m_growingItems.add(block, seconds);
}
