#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/names.h"

// The part of the design that the player sees, for placing things; and two small helpers of screens.
class VisibleRect {
public:
    static Rect getVisibleRect();
    static Size getVisibleSize() { return getVisibleRect().size; }

    static Vec2 left() { return point(0, 0.5f); }
    static Vec2 right() { return point(1, 0.5f); }
    static Vec2 top() { return point(0.5f, 1); }
    static Vec2 bottom() { return point(0.5f, 0); }
    static Vec2 center() { return point(0.5f, 0.5f); }
    static Vec2 leftTop() { return point(0, 1); }
    static Vec2 rightTop() { return point(1, 1); }
    static Vec2 leftBottom() { return point(0, 0); }
    static Vec2 rightBottom() { return point(1, 0); }

    // Shows the frames "star_1.png"... once, counting up or down; the prefix is "star_" or "star_%d.png".
    // A delay of 0 stands for a twelfth of a second.
    static ActionInterval* createAnimate(std::string_view prefix, int from, int to, float delay);

    // Each character of `delimiters` separates; there are no empty pieces.
    static void stringToStringVector(const std::string& text, std::vector<std::string>& out,
                                     const std::string& delimiters);
    static void stringToIntVector(const std::string& text, std::vector<int>& out,
                                  const std::string& delimiters);
    static void stringToFloatVector(const std::string& text, std::vector<float>& out,
                                    const std::string& delimiters);

private:
    static Vec2 point(float shareX, float shareY);
};
