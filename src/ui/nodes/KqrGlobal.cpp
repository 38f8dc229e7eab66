/*
 * Reads the visible area of the screen once, and works out when a moving point meets a moving
 * ellipse. The measures are filled in by init() on the first call of shared() and aren't read
 * again here. The hit test uses none of them: it depends on its arguments alone.
 */
#include "ui/nodes/KqrGlobal.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/screen.h"

using namespace engine;

KqrGlobal* KqrGlobal::shared() {
    static KqrGlobal* const instance = [] {
        auto* global = new KqrGlobal;
        global->init();
        return global;
    }();
    return instance;
}

bool KqrGlobal::init() {
    constexpr float kDrawnWidth = 1365;
    const Rect visible = Screen::visible();
    visibleSize = visible.size;
    visibleOrigin = visible.origin;
    visibleCenter = {visible.midX(), visible.midY()};
    // A visible width of 2730 gives 2.
    scaleFactor = visibleSize.width / kDrawnWidth;
    return true;
}

bool KqrGlobal::movingPointHitMovingEllipse(const Vec2& pointPosition, const Vec2& pointMotion,
                                            const Vec2& ellipseCentre, float semiAxisX, float semiAxisY,
                                            float angle, const Vec2& ellipseMotion, float& hitTime) {
    constexpr double kStill = 0.000001;
    hitTime = 0;
    // All of it as seen from the ellipse: centre in the origin, axes upright.
    const double radians = angle * std::numbers::pi / 180, c = std::cos(radians), s = std::sin(radians);
    // With the ellipse's motion taken off the point's, the ellipse stands still and only the point
    // moves.
    const Vec2 offset = pointPosition - ellipseCentre, motion = pointMotion - ellipseMotion;
    const double px = c * offset.x + s * offset.y, py = -s * offset.x + c * offset.y;
    const double vx = c * motion.x + s * motion.y, vy = -s * motion.x + c * motion.y;
    const double aa = double(semiAxisX) * semiAxisX, bb = double(semiAxisY) * semiAxisY;

    // The ellipse's equation times aa * bb, with the point at p + v * t, gives qa * t² + qb * t +
    // qc = 0.
    const double qa = bb * vx * vx + aa * vy * vy;
    // Hardly any relative motion would mean dividing by almost zero below, so only the place
    // decides, and hitTime stays 0.
    if (std::abs(qa) <= kStill) return px * px / aa + py * py / bb <= 1;
    const double qb = 2 * (bb * px * vx + aa * py * vy);
    const double qc = bb * px * px + aa * py * py - aa * bb;
    const double discriminant = qb * qb - 4 * qa * qc;
    if (discriminant < 0) return false;
    const double root = std::sqrt(discriminant);
    const double enters = (-qb - root) / (2 * qa), leaves = (-qb + root) / (2 * qa);
    if (enters <= 0 && leaves >= 0) return true;
    const auto inStep = [](double time) { return time >= 0 && time <= 1; };
    if (!inStep(enters) && !inStep(leaves)) return false;
    // For a circle of radius 1, a point at -3 moving by 4 enters at 0.5 and leaves at 1, so
    // hitTime is 0.5.
    hitTime = static_cast<float>(enters);
    return true;
}
