/*
 * Keeps one dot per page, each carrying a mark that is shown or hidden. Dots are made when the
 * count grows and merely hidden when it shrinks. A change of images, count, direction or interval
 * ends in resetPos, which marks the first dot again, so the owner has to call selectedIndex
 * afterwards.
 */
#include "level/screens/end/LoopPageIndicator.h"

#include "engine/layer.h"
#include "ui/Kit.h"

using namespace ui;

void LoopPageIndicator::setFiles(std::string normal, std::string selected) {
    m_normalImage = std::move(normal);
    m_selectedImage = std::move(selected);
    // A dot's image is chosen when it is made, so new files mean throwing the old dots away; reset
    // then builds as many as the count asks for.
    removeChildren();
    m_dots.clear();
    m_marks.clear();
    reset();
}

void LoopPageIndicator::setPointCount(int count) {
    m_count = count;
    reset();
}

void LoopPageIndicator::setDirection(Direction direction) {
    m_direction = direction;
    resetPos();
}

void LoopPageIndicator::setInterval(float interval) {
    m_interval = interval;
    resetPos();
}

void LoopPageIndicator::selectedIndex(int index) {
    // An index outside the count leaves no dot marked.
    for (int i = 0; i < m_count; ++i)
        m_marks[i]->setVisible(i == index);
}

void LoopPageIndicator::reset() {
    while (std::ssize(m_dots) < m_count)
        addDot();
    for (int i = 0; i < std::ssize(m_dots); ++i)
        m_dots[i]->setVisible(m_count > 1 && i < m_count);
    resetPos();
}

void LoopPageIndicator::resetPos() {
    for (int i = 0; i < m_count; ++i) {
        const float along = rowX(i, m_count, m_interval, 0);
        m_dots[i]->setPosition(m_direction == Direction::Horizontal ? Vec2{along, 0} : Vec2{0, -along});
    }
    selectedIndex(0);
}

void LoopPageIndicator::addDot() {
    const auto addPoint = [this](Ui<Node> parent, Name image, Color4B colour) -> Ui<Node> {
        constexpr Size kSquare{40, 40};
        if (!m_normalImage.empty() && !m_selectedImage.empty()) return parent.picture(image);
        const auto square = parent.group(kSquare).anchor(0.5f, 0.5f);
        square.add(make<engine::ColorLayer>(colour, kSquare));
        return square;
    };
    m_dots.push_back(addPoint(this, m_normalImage, {166, 166, 166, 255}));
    m_marks.push_back(addPoint(m_dots.back(), m_selectedImage, {0, 0, 255, 255}).centred());
}
