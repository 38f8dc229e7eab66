#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>
#include <numbers>

#include "drawing.h"

namespace art {

constexpr double kPi = std::numbers::pi;
constexpr Colour kWhite{1, 1, 1}, kShadow{0.13, 0.05, 0.25, 0.38};

using Surface = std::shared_ptr<cairo_surface_t>;
using Context = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;
using Colours = std::vector<Colour>;

Surface makeSurface(int width, int height);
Context makeContext(const Surface& surface);

// The bytes of a surface: blue, green, red and alpha, premultiplied. What is changed counts when it ends.
class Pixels {
public:
    explicit Pixels(cairo_surface_t* surface);
    ~Pixels() { cairo_surface_mark_dirty(m_surface); }
    Pixels(const Pixels&) = delete;

    size_t count() const { return size_t(width) * size_t(height); }
    uint8_t* operator[](size_t index) const { return m_bytes + 4 * index; }
    std::vector<float> channel(int which) const; // 0 to 1

    const int width, height;

private:
    cairo_surface_t* m_surface;
    uint8_t* m_bytes;
};

// Where a brush works: a box of w by h units around the origin, y pointing down.
struct Canvas {
    cairo_t* c;
    double w, h;

    double side() const { return std::min(w, h); }
    double pixelsPerUnit() const;

    void ink(Colour colour) const;
    void gradient(double fromX, double fromY, double toX, double toY, const Colours& stops) const;
    void radial(const Colours& stops) const; // scales the box to a circle of radius 1

    void rounded(double left, double top, double right, double bottom, double radius) const;
    // A rounded box, set in from the sides, the top and the bottom, shaded downwards.
    void slab(double in, double top, double bottom, double radius, const Colours& stops) const;
    // An outline of M, L, C, Z and O (a circle) in a box of 100 around the origin.
    void trace(const std::string& outline) const;
    void fillFat(double width) const; // fills and strokes, and keeps the path

    void emoji(const std::string& sign, double x, double y, double side) const;
    void useDisplayFont() const;
};

void blur(std::vector<float>& values, int width, int height, int radius);
double scatter(int n); // 0 to 1, the same on every machine

Surface paint(const Drawing& drawing);

} // namespace art
