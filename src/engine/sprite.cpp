/*
 * Turns the frame a sprite holds into textured quads, and runs two timed actions that change
 * sprites. Every way of giving a picture ends in setFrame, which keeps the frame and takes over
 * its size. On drawing, keptBox finds where the picture lies, piece and corner make quads of it,
 * and drawQuads mirrors them and passes them to the renderer. Repeating textures take the way
 * through drawTiles. The actions look up their sprite when they start, then set its frame or
 * percent from the share of time that has passed.
 */
#include "engine/sprite.h"

#include <algorithm>
#include <cmath>

namespace engine {

Sprite::Sprite() {
    setAnchor({0.5f, 0.5f});
}

bool Sprite::init(SpriteFrame* frame) {
    setFrame(frame);
    return true;
}

bool Sprite::init(Texture2D* texture) {
    setTexture(texture);
    return true;
}

Sprite* Sprite::fromFrame(std::string_view frameName) {
    return make<Sprite>(Frames::get(frameName));
}
Sprite* Sprite::fromFile(std::string_view fileName) {
    return make<Sprite>(Textures::load(fileName));
}

void Sprite::setFrame(SpriteFrame* frame) {
    m_frame = frame;
    // Without a frame the content size stays, so an emptied sprite keeps the size of its last
    // picture.
    if (frame) setContentSize(frame->size());
}

void Sprite::setFrame(std::string_view frameName) {
    setFrame(Frames::get(frameName));
}

void Sprite::setTexture(Texture2D* texture) {
    setFrame(texture ? make<SpriteFrame>(texture) : nullptr);
}
void Sprite::setTexture(std::string_view fileName) {
    setTexture(Textures::load(fileName));
}

void Sprite::setTextureRect(const Rect& rect) {
    if (!m_frame) return;
    const float scale = contentScale();
    // The rect comes in units and the area is kept in texels: at a content scale of 2, a rect of
    // 10 x 20 becomes 20 x 40. Since `source` equals the rect's size, keptBox finds no clear edges
    // around it.
    const SpriteFrame::Area area{.rect = {rect.origin * scale, rect.size * scale},
                                 .turned = m_frame->area().turned,
                                 .source = rect.size * scale};
    setFrame(make<SpriteFrame>(m_frame->texture(), area));
}

// Needs a frame. The kept part would lie centred in the source; `offset` says how far it is from
// there. With a source of 100 x 80, a kept part of 60 x 40, an offset of (5, 0) and a scale of 1,
// the box starts at (20 + 5, 20).
Rect Sprite::keptBox() const {
    const SpriteFrame::Area& area = m_frame->area();
    const float scale = 1 / contentScale();
    const Size source = area.source * scale, kept = area.rect.size * scale;
    const Vec2 corner{(source.width - kept.width) / 2, (source.height - kept.height) / 2};
    return {corner + area.offset * scale, kept};
}

// Fractions count from the lower left, texels from the upper left, so y is turned over. In an
// upright area of 40 x 20, fraction (0, 0) is texel (0, 20). If that area is turned, its size is
// still the upright one but it covers 20 x 40 texels, and (0, 0) is texel (0, 0) while (1, 0) is
// (0, 40).
Vertex Sprite::corner(Vec2 place, Vec2 fraction) const {
    const SpriteFrame::Area& area = m_frame->area();
    const auto width = static_cast<float>(texture()->pixelWidth());
    const auto height = static_cast<float>(texture()->pixelHeight());
    // Turned pictures lie on their right side: their lower edge is to the left.
    const Vec2 pixel =
        area.turned ? Vec2{fraction.y * area.rect.size.height, fraction.x * area.rect.size.width}
                    : Vec2{fraction.x * area.rect.size.width, (1 - fraction.y) * area.rect.size.height};
    const Color4B shown = shownColor();
    return {place.x, place.y, (area.rect.minX() + pixel.x) / width, (area.rect.minY() + pixel.y) / height,
            premultiplied(shown.rgb(), shown.a)};
}

// The corners go lower left, lower right, upper left, upper right; `place` and `fractions` must be
// walked in the same order.
Quad Sprite::piece(const Rect& place, const Rect& fractions) const {
    return {corner(place.origin, fractions.origin),
            corner({place.maxX(), place.minY()}, {fractions.maxX(), fractions.minY()}),
            corner({place.minX(), place.maxY()}, {fractions.minX(), fractions.maxY()}),
            corner({place.maxX(), place.maxY()}, {fractions.maxX(), fractions.maxY()})};
}

void Sprite::drawQuads(Renderer& renderer, Quad* quads, size_t count, Size extent,
                       const Affine& world) const {
    // Mirrors about the middle of `extent`, not of the quad, so a picture that sits off centre
    // changes sides: in a width of 100, a quad from 10 to 40 lands at 90 to 60. The caller's quads
    // are changed in place.
    for (size_t i = 0; i < count && (m_flipX || m_flipY); ++i)
        for (Vertex& vertex : quads[i]) {
            if (m_flipX) vertex.x = extent.width - vertex.x;
            if (m_flipY) vertex.y = extent.height - vertex.y;
        }
    renderer.quads({.texture = texture(), .blend = m_blend, .material = m_material.get()}, quads, count,
                   world);
}

void Sprite::draw(Renderer& renderer, const Affine& world) {
    if (!m_frame) return;
    if (texture()->repeats()) return drawTiles(renderer, world);
    Quad quad = piece(keptBox(), {0, 0, 1, 1});
    drawQuads(renderer, &quad, 1, m_frame->size(), world);
}

// Cards of the older kind repeat only textures whose sides are powers of two, so each tile is a quad.
void Sprite::drawTiles(Renderer& renderer, const Affine& world) const {
    const Rect& rect = m_frame->area().rect;
    const Size size = m_frame->size();
    const auto width = static_cast<float>(texture()->pixelWidth());
    const auto height = static_cast<float>(texture()->pixelHeight());
    // All sprites share this list, so two threads must not draw tiles at once.
    static std::vector<Quad> tiles; // keeps its memory for the next one
    tiles.clear();
    // Rounding down starts at the tile edge at or before the rect, also for negative places. With
    // a texture 64 wide and a rect from -10 to 100, the columns begin at -64, 0 and 64.
    for (float top = std::floor(rect.minY() / height) * height; top < rect.maxY(); top += height)
        for (float left = std::floor(rect.minX() / width) * width; left < rect.maxX(); left += width) {
            // The tile is cut to the rect and expressed as a share of it. In that example the
            // first column covers 0 to 10/110.
            const float x0 = (std::max(left, rect.minX()) - rect.minX()) / rect.size.width;
            const float x1 = (std::min(left + width, rect.maxX()) - rect.minX()) / rect.size.width;
            // Rows are counted downwards but fractions upwards, so the tile's lower edge gives the
            // smaller value.
            const float y0 = 1 - (std::min(top + height, rect.maxY()) - rect.minY()) / rect.size.height;
            const float y1 = 1 - (std::max(top, rect.minY()) - rect.minY()) / rect.size.height;
            const Rect part{x0, y0, x1 - x0, y1 - y0};
            Quad tile = piece({x0 * size.width, y0 * size.height, part.size.width * size.width,
                               part.size.height * size.height},
                              part);
            for (Vertex& vertex : tile) {
                // The rect may reach past the texture, so the coordinates are moved back by whole
                // tiles. In the first column above, u from -0.156 to 0 becomes 0.844 to 1.
                vertex.u -= left / width;
                vertex.v -= top / height;
            }
            tiles.push_back(tile);
        }
    drawQuads(renderer, tiles.data(), tiles.size(), size, world);
}

bool FrameAnimation::init(std::vector<Ptr<SpriteFrame>> frames, float secondsForEach) {
    // Players can then use each frame without a null check, and the nulls take up no time.
    std::erase(frames, nullptr);
    m_frames = std::move(frames);
    m_seconds = secondsForEach;
    return true;
}

namespace {

class Animate : public ActionInterval {
public:
    bool init(FrameAnimation* animation, bool backwards) {
        // With no frames, update would have no valid index to clamp to.
        if (!animation || animation->frames().empty()) return false;
        m_animation = animation;
        m_backwards = backwards;
        return initWithDuration(animation->secondsForEach() * static_cast<float>(animation->frames().size()));
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        // A target that is no sprite gives null; the action then runs its time without effect.
        m_sprite = dynamic_cast<Sprite*>(target);
    }
    void update(float t) override {
        if (!m_sprite) return;
        const auto& frames = m_animation->frames();
        const auto count = static_cast<int>(frames.size());
        // The small addition keeps a product that rounding left just under a whole number from
        // showing the frame before. With 4 frames, t = 0.5 gives step 2, and t = 1 gives 4, which
        // is clamped to 3, the last one.
        const int step = std::clamp(static_cast<int>(t * static_cast<float>(count) + 0.0001f), 0, count - 1);
        SpriteFrame* frame = frames[m_backwards ? count - 1 - step : step].get();
        // One frame usually stays for many updates, and setFrame would set the content size each
        // time.
        if (m_sprite->frame() != frame) m_sprite->setFrame(frame);
    }
    Action* clone() const override { return make<Animate>(m_animation.get(), m_backwards); }
    Action* reverse() const override { return make<Animate>(m_animation.get(), !m_backwards); }

private:
    Ptr<FrameAnimation> m_animation;
    Sprite* m_sprite = nullptr;
    bool m_backwards = false;
};

class ProgressTo : public ActionInterval {
public:
    bool init(float seconds, float from, float to, bool fromPresent) {
        m_from = from;
        m_to = to;
        m_fromPresent = fromPresent;
        return initWithDuration(seconds);
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        m_sprite = dynamic_cast<ProgressSprite*>(target);
        // Read at the start, not when the action is made, so an action that waited its turn goes
        // on from where the picture stands by then.
        if (m_fromPresent && m_sprite) m_from = m_sprite->percent();
    }
    void update(float t) override {
        // From 20 to 80, t = 0.25 gives 35. The end is set directly so that rounding can't miss
        // it.
        if (m_sprite) m_sprite->setPercent(t < 1 ? m_from + (m_to - m_from) * t : m_to);
    }
    Action* clone() const override {
        return make<ProgressTo>(static_cast<float>(m_duration), m_from, m_to, m_fromPresent);
    }
    Action* reverse() const override {
        // Begins at the old target, whatever the sprite shows. It goes back to the percent read at
        // the last start, or to the `from` given at init if there was none.
        return make<ProgressTo>(static_cast<float>(m_duration), m_to, m_from, false);
    }

private:
    ProgressSprite* m_sprite = nullptr;
    float m_from = 0, m_to = 0;
    bool m_fromPresent = false;
};

} // namespace

namespace act {

ActionInterval* animate(FrameAnimation* animation) {
    return make<Animate>(animation, false);
}

ActionInterval* progressTo(float seconds, float percent) {
    // The 0 only stands until the action starts on a ProgressSprite, whose own percent replaces
    // it.
    return make<ProgressTo>(seconds, 0.0f, percent, true);
}

} // namespace act

} // namespace engine
