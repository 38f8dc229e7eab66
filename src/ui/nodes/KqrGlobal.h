#pragma once

#include "engine/node.h"

// The measures of the screen as they were when the game started, and a hit test for things that move.
class KqrGlobal : public engine::Node {
public:
    static KqrGlobal* shared();

    bool init() override;

    // Whether a moving point meets a moving ellipse within one step, and at which share of it (0 when the
    // point is inside already). `angle` turns the ellipse, in degrees.
    static bool movingPointHitMovingEllipse(const engine::Vec2& pointPosition,
                                            const engine::Vec2& pointMotion,
                                            const engine::Vec2& ellipseCentre, float semiAxisX,
                                            float semiAxisY, float angle, const engine::Vec2& ellipseMotion,
                                            float& hitTime);

    engine::Size visibleSize;
    engine::Vec2 visibleOrigin, visibleCenter;
    float scaleFactor = 1; // to the width that the pictures were drawn for
};
