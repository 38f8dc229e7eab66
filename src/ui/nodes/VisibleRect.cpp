#include "ui/nodes/VisibleRect.h"

#include <cstdlib>

#include "engine/screen.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

template <class Number, class Convert>
void splitNumbers(const std::string& text, std::vector<Number>& out, const std::string& delimiters,
                  Convert convert) {
    std::vector<std::string> pieces;
    VisibleRect::stringToStringVector(text, pieces, delimiters);
    out.clear();
    for (const std::string& piece : pieces)
        out.push_back(static_cast<Number>(convert(piece.c_str())));
}

} // namespace

Rect VisibleRect::getVisibleRect() {
    return Screen::visible();
}

Vec2 VisibleRect::point(float shareX, float shareY) {
    const Rect visible = Screen::visible();
    return visible.origin + Vec2{visible.size.width * shareX, visible.size.height * shareY};
}

ActionInterval* VisibleRect::createAnimate(std::string_view prefix, int from, int to, float delay) {
    const std::string stem(prefix.substr(0, prefix.find("%d.png")));
    const int step = from <= to ? 1 : -1;
    std::vector<Ptr<SpriteFrame>> frames;
    for (int i = from; i != to + step; i += step)
        frames.push_back(Frames::get(stem + std::to_string(i) + ".png"));
    return act::animate(make<FrameAnimation>(std::move(frames), delay == 0 ? 1.0f / 12 : delay));
}

void VisibleRect::stringToStringVector(const std::string& text, std::vector<std::string>& out,
                                       const std::string& delimiters) {
    out.clear();
    for (size_t start = text.find_first_not_of(delimiters); start != std::string::npos;) {
        const size_t end = text.find_first_of(delimiters, start);
        out.push_back(text.substr(start, end - start));
        start = text.find_first_not_of(delimiters, end);
    }
}

void VisibleRect::stringToIntVector(const std::string& text, std::vector<int>& out,
                                    const std::string& delimiters) {
    splitNumbers(text, out, delimiters, [](const char* piece) { return std::strtol(piece, nullptr, 10); });
}

void VisibleRect::stringToFloatVector(const std::string& text, std::vector<float>& out,
                                      const std::string& delimiters) {
    splitNumbers(text, out, delimiters, [](const char* piece) { return std::atof(piece); });
}
