/*
 * Works out each frame's position and rotation from those at the start, so rounding errors do not
 * add up.
 */
#include "ui/nodes/CircleMoveTo.h"

#include "engine/node.h"

using namespace engine;

CircleMoveTo* CircleMoveTo::create(float duration, Vec2 centre, float angle) {
    return make<CircleMoveTo>(duration, centre, angle);
}

bool CircleMoveTo::init(float duration, Vec2 centre, float angle) {
    m_centre = centre;
    m_angle = angle;
    return initWithDuration(duration);
}

void CircleMoveTo::startWithTarget(Node* node) {
    ActionInterval::startWithTarget(node);
    m_startPosition = node->position();
    m_startRotation = node->rotation();
}

void CircleMoveTo::update(float t) {
    constexpr float kRadians = 0.017453292f;
    // The minus makes a positive angle run clockwise: 90 degrees at t = 0.5 gives -0.785 radians.
    target()->setPosition(m_startPosition.rotated(m_centre, -t * m_angle * kRadians));
    target()->setRotation(m_startRotation + m_angle * t);
}
