#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>

#include "base/geom.h"
#include "base/ref.h"

namespace engine {

class Image;
class Material;
class Texture2D;

// A corner of a quad: place in the node's own space, place in the texture (0 to 1, from the top),
// colour multiplied by its alpha.
struct Vertex {
    float x = 0, y = 0, u = 0, v = 0;
    Color4B colour;
};

using Quad = std::array<Vertex, 4>; // lower left, lower right, upper left, upper right

Color4B premultiplied(Color3B colour, uint8_t alpha);

// What a group of quads has in common.
struct Paint {
    Texture2D* texture = nullptr; // null: plain colour
    Blend blend = Blend::Normal;
    Material* material = nullptr; // null: the normal look
    // Neighbours with the same number above 0 may be drawn in any order among each other.
    uint64_t group = 0;
};

// Takes the quads of a frame, puts those that can go together into batches, and draws them with
// OpenGL ES 2. Without a context it does the same up to the drawing, for tests and for counting.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;

    // To be called when a context has been made current, also for the first time after a lost one.
    bool startContext();
    void endContext();
    static int context(); // number of the present context; 0 = none

    // A frame: `view` in units is shown in `pixels` of the window (from its lower left corner).
    void begin(const Rect& view, const Rect& pixels, Color4B ground = {0, 0, 0});
    void end();

    // Draws in the order of the calls, as far as one can see it. What lies outside is left out.
    void quads(const Paint& paint, const Quad* quads, size_t count, const Affine& world);
    void rectangle(const Rect& local, Color4B colour, const Affine& world, Blend blend = Blend::Normal);
    bool sees(const Rect& worldBox) const; // inside the view and the upright clips

    // Everything until popClip() shows only inside the rectangle.
    void pushClip(const Rect& local, const Affine& world);
    // Everything until popClip() shows only where the mask is. beginMask(), the quads of the mask,
    // then endMask(). Below threshold 0 each quad counts whole; else pixels with more alpha than that.
    void beginMask(float threshold);
    void endMask(bool inverted);
    void popClip();
    bool drawsMask() const; // between beginMask() and endMask()

    Ptr<Image> readBack() const; // the frame just drawn, before the window shows it; null without context

    struct Counters {
        int drawCalls = 0, quads = 0; // of the last frame
    };
    Counters counters() const;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

} // namespace engine
