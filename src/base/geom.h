#pragma once

#include <cstdint>

namespace engine {

// Points, sizes and rectangles in design units, from the lower left, y up.
struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    Vec2 operator/(float f) const { return {x / f, y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    bool operator==(const Vec2&) const = default;

    float length() const;
    float distance(Vec2 to) const { return (to - *this).length(); }
    // Turned about `centre` by `radians`, counter-clockwise.
    Vec2 rotated(Vec2 centre, float radians) const;
};

struct Size {
    float width = 0, height = 0;

    Size operator*(float f) const { return {width * f, height * f}; }
    bool operator==(const Size&) const = default;
};

struct Rect {
    Vec2 origin;
    Size size;

    Rect() = default;
    Rect(Vec2 corner, Size extent)
        : origin(corner)
        , size(extent) {}
    Rect(float x, float y, float width, float height)
        : origin{x, y}
        , size{width, height} {}

    float minX() const { return origin.x; }
    float minY() const { return origin.y; }
    float maxX() const { return origin.x + size.width; }
    float maxY() const { return origin.y + size.height; }
    float midX() const { return origin.x + size.width / 2; }
    float midY() const { return origin.y + size.height / 2; }
    bool contains(Vec2 point) const; // the edges count
    bool intersects(const Rect& other) const;
    Rect united(const Rect& other) const;
    bool operator==(const Rect&) const = default;
};

struct Color3B {
    uint8_t r = 255, g = 255, b = 255;
    bool operator==(const Color3B&) const = default;
};

struct Color4B {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    Color4B() = default;
    Color4B(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
        : r(red)
        , g(green)
        , b(blue)
        , a(alpha) {}
    Color4B(Color3B colour, uint8_t alpha = 255)
        : Color4B(colour.r, colour.g, colour.b, alpha) {}
    Color3B rgb() const { return {r, g, b}; }
    bool operator==(const Color4B&) const = default;
};

// How a picture is laid over what is there.
enum class Blend : uint8_t { Normal, Additive };

// x' = a x + c y + tx, y' = b x + d y + ty
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rect apply(const Rect& rect) const;          // the upright rectangle around the turned one
    Affine operator*(const Affine& inner) const; // first `inner`, then this one
    Affine inverse() const;                      // of a flat matrix: one that sends every point far away
    bool operator==(const Affine&) const = default;
};

} // namespace engine
