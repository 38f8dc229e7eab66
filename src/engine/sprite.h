#pragma once

#include <string_view>
#include <vector>

#include "engine/action.h"
#include "engine/material.h"
#include "engine/node.h"
#include "engine/renderer.h"
#include "engine/texture.h"

namespace engine {

// A node with a picture. Without one it is an empty carrier of actions and children. A missing picture
// gives a stand-in; who must know asks Frames::find or Textures::find first.
class Sprite : public Node {
public:
    Sprite();
    bool init() override { return true; }
    bool init(SpriteFrame* frame);
    bool init(Texture2D* texture);
    static Sprite* fromFrame(std::string_view frameName);
    static Sprite* fromFile(std::string_view fileName);

    // A new picture changes the content size; place, scale, parent and actions stay.
    virtual void setFrame(SpriteFrame* frame);
    void setFrame(std::string_view frameName);
    void setTexture(Texture2D* texture);
    void setTexture(std::string_view fileName);
    SpriteFrame* frame() const { return m_frame.get(); } // null while empty
    Texture2D* texture() const { return m_frame ? m_frame->texture() : nullptr; }
    // The part of the texture that shows, in units from its upper left corner; may reach beyond it. As
    // with frames, the size is that of the upright picture, also where it lies turned.
    void setTextureRect(const Rect& rect);

    bool flippedX() const { return m_flipX; }
    bool flippedY() const { return m_flipY; }
    void setFlippedX(bool on) { m_flipX = on; }
    void setFlippedY(bool on) { m_flipY = on; }
    Blend blend() const { return m_blend; }
    void setBlend(Blend blend) { m_blend = blend; }
    void setMaterial(Material* material) { m_material = material; }
    Material* material() const { return m_material.get(); }

    void draw(Renderer& renderer, const Affine& world) override;

protected:
    // The part of the picture that was kept when its clear edges were cut off, in a picture of natural size.
    Rect keptBox() const;
    // A corner at a place, showing the kept part's point at `fraction` from its lower left.
    Vertex corner(Vec2 place, Vec2 fraction) const;
    Quad piece(const Rect& place, const Rect& fractions) const;
    // Flips them within `extent` and hands them over.
    void drawQuads(Renderer& renderer, Quad* quads, size_t count, Size extent, const Affine& world) const;

private:
    void drawTiles(Renderer& renderer, const Affine& world) const;

    Ptr<SpriteFrame> m_frame;
    Ptr<Material> m_material;
    Blend m_blend = Blend::Normal;
    bool m_flipX = false, m_flipY = false;
};

// A picture of any size whose border keeps its width: panels, buttons, bars.
class NineSlice : public Sprite {
public:
    bool init() override { return true; }
    bool init(SpriteFrame* frame) { return Sprite::init(frame); }
    // `middle`, in units from the picture's upper left corner, is the part that stretches.
    bool init(SpriteFrame* frame, const Rect& middle);
    bool init(Texture2D* texture, const Rect& middle);

    void setFrame(SpriteFrame* frame) override; // the size stays once it was set
    void setContentSize(Size size) override;
    void setMiddle(const Rect& middle) { m_middle = middle; }
    const Rect& middle() const { return m_middle; }
    void setSlicing(bool on) { m_slicing = on; } // off: the whole picture stretches

    void draw(Renderer& renderer, const Affine& world) override;

private:
    Rect m_middle; // empty: the middle third
    bool m_slicing = true, m_sized = false;
};

// Shows a share of a picture: a bar that grows, or a ring that closes clockwise from the top. Its
// children are not cut.
class ProgressSprite : public Sprite {
public:
    enum class Kind { Ring, Bar };

    bool init() override { return true; }
    bool init(Sprite* picture); // takes over its picture, colour and flips
    bool init(SpriteFrame* frame) { return Sprite::init(frame); }

    void setKind(Kind kind) { m_kind = kind; }
    void setPercent(float percent); // kept within 0 to 100
    float percent() const { return m_percent; }
    void setMidpoint(Vec2 fraction) { m_midpoint = fraction; } // where a bar starts, a ring's centre
    void setChangeRate(Vec2 rate) { m_changeRate = rate; }     // (1, 0): only the width changes
    void setReversed(bool on) { m_reversed = on; }             // a ring that closes the other way round

    void draw(Renderer& renderer, const Affine& world) override;

private:
    // A corner where the shown picture has this fraction, whatever is flipped.
    Vertex shownAt(Vec2 fraction) const;
    void drawBar(Renderer& renderer, const Affine& world) const;
    void drawRing(Renderer& renderer, const Affine& world) const;

    Kind m_kind = Kind::Ring;
    float m_percent = 0;
    Vec2 m_midpoint{0.5f, 0.5f}, m_changeRate{1, 1};
    bool m_reversed = false;
};

// A list of pictures to be shown one after the other; any number of sprites may play it.
class FrameAnimation : public Ref {
public:
    bool init(std::vector<Ptr<SpriteFrame>> frames, float secondsForEach);
    const std::vector<Ptr<SpriteFrame>>& frames() const { return m_frames; }
    float secondsForEach() const { return m_seconds; }

private:
    std::vector<Ptr<SpriteFrame>> m_frames;
    float m_seconds = 0;
};

namespace act {

ActionInterval* animate(FrameAnimation* animation); // ends on the last frame; reverse() plays backwards
ActionInterval* progressTo(float seconds, float percent);

} // namespace act

} // namespace engine
