#include "level/elements/AfterMoveControl.h"

#include "board/model/Pieces.h"

void AfterMoveControl::happenConsumeStep() {
    if (++m_movesSinceRest >= 2) decide();
}

void AfterMoveControl::update(float dt) {
    m_hold.update(dt);
    m_settling.update(dt, [this](BlockBase* block) {
        block->decreaseBeMatchLock();
        release(block);
    });
    if (isDecided()) act();
}

bool AfterMoveControl::handleComplete() {
    return !isDecided() && m_hold.isIdle();
}

bool AfterMoveControl::afterHandleComplete() {
    if (m_movesSinceRest == 0) return false;
    decide();
    m_movesSinceRest = 0;
    return isDecided() && act();
}

void AfterMoveControl::holdUntilSettled(BlockBase* block, float seconds) {
    block->increaseBeMatchLock();
    m_hold.raiseTo(seconds);
    m_settling.add(block, seconds);
}
