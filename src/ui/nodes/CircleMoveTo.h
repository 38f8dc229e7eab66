#pragma once

#include "engine/action.h"

// Carries a node along a circle, clockwise for a positive angle; the node turns with it and so keeps the
// same side to the centre.
class CircleMoveTo : public engine::ActionInterval {
public:
    static CircleMoveTo* create(float duration, engine::Vec2 centre, float angle); // degrees

    bool init(float duration, engine::Vec2 centre, float angle);
    void startWithTarget(engine::Node* target) override;
    void update(float t) override;

private:
    engine::Vec2 m_centre, m_startPosition;
    float m_startRotation = 0, m_angle = 0;
};
