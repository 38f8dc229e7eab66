/*
 * Draws the part of a picture that a percentage asks for: nothing at 0, the plain sprite at 100,
 * and between them a bar or a slice of a ring. Both shapes are worked out in fractions of the
 * picture from 0 to 1, which shownAt() turns into corners.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/sprite.h"

namespace engine {

// Copies the look of the picture and does not keep it. Without one there is no frame, and draw()
// shows nothing.
bool ProgressSprite::init(Sprite* picture) {
    if (!picture) return true;
    setFlippedX(picture->flippedX());
    setFlippedY(picture->flippedY());
    setColor(picture->color());
    setOpacity(picture->opacity());
    setBlend(picture->blend());
    return Sprite::init(picture->frame());
}

void ProgressSprite::setPercent(float percent) {
    m_percent = std::clamp(percent, 0.0f, 100.0f);
}

void ProgressSprite::draw(Renderer& renderer, const Affine& world) {
    if (!frame() || m_percent <= 0) return;
    if (m_percent >= 100) return Sprite::draw(renderer, world);
    m_kind == Kind::Bar ? drawBar(renderer, world) : drawRing(renderer, world);
}

// drawQuads flips the places; here the cut stays where it is and only the picture flips.
Vertex ProgressSprite::shownAt(Vec2 fraction) const {
    if (flippedX()) fraction.x = 1 - fraction.x;
    if (flippedY()) fraction.y = 1 - fraction.y;
    const Rect kept = keptBox();
    return corner({kept.minX() + fraction.x * kept.size.width, kept.minY() + fraction.y * kept.size.height},
                  fraction);
}

void ProgressSprite::drawBar(Renderer& renderer, const Affine& world) const {
    const auto shown = [this](float midpoint, float rate, float& low, float& high) {
        // Rate 1 makes the length follow the percentage, rate 0 keeps it whole; the rate must not
        // be negative, or the clamp below gets crossed bounds. At 25 percent and rate 1, midpoint
        // 0 shows 0 to 0.25 and midpoint 0.5 shows 0.375 to 0.625.
        const float length = m_percent / 100 * rate + 1 - rate;
        low = std::clamp(midpoint - length / 2, 0.0f, 1 - length);
        high = low + length;
    };
    float left, right, bottom, top;
    shown(m_midpoint.x, m_changeRate.x, left, right);
    shown(m_midpoint.y, m_changeRate.y, bottom, top);
    Quad quad{shownAt({left, bottom}), shownAt({right, bottom}), shownAt({left, top}), shownAt({right, top})};
    drawQuads(renderer, &quad, 1, frame()->size(), world);
}

void ProgressSprite::drawRing(Renderer& renderer, const Affine& world) const {
    constexpr float kRound = 2 * std::numbers::pi_v<float>;
    // A reversed ring is computed clockwise in a mirrored picture, and shown() mirrors the points
    // back.
    const Vec2 centre{m_reversed ? 1 - m_midpoint.x : m_midpoint.x, m_midpoint.y};
    const auto angleOf = [&](Vec2 point) {
        // With x before y the angle starts at the top and grows clockwise.
        const float angle = std::atan2(point.x - centre.x, point.y - centre.y);
        return angle < 0 ? angle + kRound : angle;
    };
    // Where the hand of a clock at this angle meets the edge.
    const auto edge = [&](float angle) {
        const Vec2 way{std::sin(angle), std::cos(angle)};
        const float x = way.x > 0 ? 1 - centre.x : centre.x, y = way.y > 0 ? 1 - centre.y : centre.y;
        // Keeps a hand parallel to a side from dividing by zero; that side gets so far away that
        // the other one wins.
        constexpr float kNever = 1e-6f;
        const float far =
            std::min(x / std::max(std::abs(way.x), kNever), y / std::max(std::abs(way.y), kNever));
        return centre + way * far;
    };
    const auto shown = [&](Vec2 point) { return shownAt({m_reversed ? 1 - point.x : point.x, point.y}); };

    const float end = m_percent / 100 * kRound;
    // The corners in clockwise order, so the angles rise when the centre lies inside the picture.
    std::array<float, 6> stops{0, angleOf({1, 1}), angleOf({1, 0}), angleOf({0, 0}), angleOf({0, 1}), end};
    std::array<Quad, 5> fan;
    size_t count = 0;
    // One triangle from stop to stop, the last cut at end. With the centre in the middle, 25
    // percent ends at 90 degrees and takes two: 0 to 45 and 45 to 90.
    for (size_t i = 0; i + 1 < stops.size() && stops[i] < end; ++i) {
        const Vertex next = shown(edge(std::min(stops[i + 1], end)));
        // The doubled last corner makes the second triangle of the quad empty.
        fan[count++] = {shown(centre), shown(edge(stops[i])), next, next};
    }
    drawQuads(renderer, fan.data(), count, frame()->size(), world);
}

} // namespace engine
