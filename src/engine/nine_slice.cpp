/*
 * Draws a picture at a chosen size with its corners kept in shape, by cutting it into up to nine
 * quads. For each axis split() finds the cutting lines in the picture and in the node, and draw()
 * pairs the parts with their places. Without slicing, one quad is stretched over the whole size.
 */
#include <algorithm>
#include <array>

#include "engine/sprite.h"

namespace engine {

namespace {

// Where the three parts of one side begin and end: in the picture, and in the node.
struct Lines {
    std::array<float, 4> from, to;
};

// The caps keep their width; when they don't fit they shrink in proportion and leave no middle.
Lines split(float picture, float keptFrom, float keptTo, float middleFrom, float middleTo, float wanted) {
    // This clamp must come first: its result is the lower bound of the next one, and std::clamp
    // needs its bounds in order.
    middleFrom = std::clamp(middleFrom, keptFrom, keptTo);
    middleTo = std::clamp(middleTo, middleFrom, keptTo);
    const float caps = middleFrom + (picture - middleTo);
    const float shrink = caps > wanted ? wanted / caps : 1;
    // With a fully kept picture of 30 and its middle from 10 to 20, a wanted 100 gives 0, 10, 90,
    // 100. A wanted 10 halves the caps and gives 0, 5, 5, 10.
    return {{keptFrom, middleFrom, middleTo, keptTo},
            {keptFrom * shrink, middleFrom * shrink, wanted - (picture - middleTo) * shrink,
             wanted - (picture - keptTo) * shrink}};
}

} // namespace

bool NineSlice::init(SpriteFrame* frame, const Rect& middle) {
    m_middle = middle;
    return Sprite::init(frame);
}

bool NineSlice::init(Texture2D* texture, const Rect& middle) {
    m_middle = middle;
    return Sprite::init(texture);
}

void NineSlice::setFrame(SpriteFrame* frame) {
    const Size size = contentSize();
    const bool keep = m_sized;
    // Size and flag are read before this call and put back after it, so a chosen size outlives the
    // change.
    Sprite::setFrame(frame);
    if (keep) Sprite::setContentSize(size);
    m_sized = keep;
}

void NineSlice::setContentSize(Size size) {
    m_sized = true;
    Sprite::setContentSize({std::max(size.width, 0.0f), std::max(size.height, 0.0f)});
}

void NineSlice::draw(Renderer& renderer, const Affine& world) {
    if (!frame()) return;
    const Size picture = frame()->size(), wanted = contentSize();
    const Rect kept = keptBox();
    if (!m_slicing) {
        const Affine stretch{wanted.width / picture.width, 0, 0, wanted.height / picture.height, 0, 0};
        Quad whole = piece(stretch.apply(kept), {0, 0, 1, 1});
        return drawQuads(renderer, &whole, 1, wanted, world);
    }
    Rect middle = m_middle;
    if (middle.size == Size{})
        middle = {picture.width / 3, picture.height / 3, picture.width / 3, picture.height / 3};

    const Lines x =
        split(picture.width, kept.minX(), kept.maxX(), middle.minX(), middle.maxX(), wanted.width);
    // The middle is measured from the top, the node from below: in a height of 30, a middle from 5
    // to 15 becomes 15 to 25.
    const Lines y = split(picture.height, kept.minY(), kept.maxY(), picture.height - middle.maxY(),
                          picture.height - middle.minY(), wanted.height);
    std::array<Quad, 9> quads;
    size_t count = 0;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Rect place{x.to[column], y.to[row], x.to[column + 1] - x.to[column],
                             y.to[row + 1] - y.to[row]};
            // Shrunk caps leave an empty middle, and a middle that reaches the edge leaves an
            // empty cap.
            if (place.size.width <= 0 || place.size.height <= 0) continue;
            // In fractions of the kept box, not of the whole picture.
            const Rect part{(x.from[column] - kept.minX()) / kept.size.width,
                            (y.from[row] - kept.minY()) / kept.size.height,
                            (x.from[column + 1] - x.from[column]) / kept.size.width,
                            (y.from[row + 1] - y.from[row]) / kept.size.height};
            quads[count++] = piece(place, part);
        }
    drawQuads(renderer, quads.data(), count, wanted, world);
}

} // namespace engine
