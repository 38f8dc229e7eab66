#include "base/geom.h"

#include <algorithm>
#include <cmath>

namespace engine {

float Vec2::length() const {
    return std::hypot(x, y);
}

Vec2 Vec2::rotated(Vec2 centre, float radians) const {
    const float sine = std::sin(radians), cosine = std::cos(radians);
    const Vec2 arm = *this - centre;
    return centre + Vec2{arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine};
}

bool Rect::contains(Vec2 point) const {
    return point.x >= minX() && point.x <= maxX() && point.y >= minY() && point.y <= maxY();
}

bool Rect::intersects(const Rect& other) const {
    return minX() <= other.maxX() && other.minX() <= maxX() && minY() <= other.maxY() &&
           other.minY() <= maxY();
}

Rect Rect::united(const Rect& other) const {
    const float left = std::min(minX(), other.minX()), bottom = std::min(minY(), other.minY());
    return {left, bottom, std::max(maxX(), other.maxX()) - left, std::max(maxY(), other.maxY()) - bottom};
}

Rect Affine::apply(const Rect& rect) const {
    const Vec2 corners[] = {apply(rect.origin), apply({rect.maxX(), rect.minY()}),
                            apply({rect.minX(), rect.maxY()}), apply({rect.maxX(), rect.maxY()})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

Affine Affine::operator*(const Affine& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
}

Affine Affine::inverse() const {
    constexpr float kFarAway = 1e9f;
    const double area = static_cast<double>(a) * d - static_cast<double>(b) * c;
    if (std::abs(area) < 1e-12) return {0, 0, 0, 0, kFarAway, kFarAway};
    const double f = 1 / area;
    const auto part = [f](double value) { return static_cast<float>(value * f); };
    return {part(d),
            part(-b),
            part(-c),
            part(a),
            part(static_cast<double>(c) * ty - static_cast<double>(d) * tx),
            part(static_cast<double>(b) * tx - static_cast<double>(a) * ty)};
}

} // namespace engine
