/*
 * Neither helper touches its nodes, and addTouchSwallow returns null, so a caller gets no
 * listener.
 */
#include "gamedata/SorbelMatchCommon.h"

void SorbelMatchCommon::switchNodeParent(engine::Node*, engine::Node*) {}

engine::TouchListener* SorbelMatchCommon::addTouchSwallow(engine::Node*) {
    return nullptr;
}
