#include "engine/widgets/page_view.h"

#include <algorithm>
#include <cmath>

namespace engine {

bool PageView::init(Size page, Direction direction) {
    return ScrollView::init(page, direction);
}

void PageView::setContentSize(Size page) {
    ScrollView::setContentSize(page);
    arrange();
}

void PageView::setMargin(float between) {
    m_margin = between;
    arrange();
}

void PageView::addPage(Node* page) {
    if (!page) return;
    m_pages.push_back(page);
    add(page);
    arrange();
}

void PageView::removeAllPages() {
    m_pages.clear();
    removeChildren();
    m_current = 0;
    arrange();
}

float PageView::step() const {
    return m_margin + (sideways() ? contentSize().width : contentSize().height);
}

// Pages run to the right, or downwards from the top.
void PageView::arrange() {
    const Size page = contentSize();
    const float further = step() * static_cast<float>(std::max(pageCount() - 1, 0));
    setInnerSize(sideways() ? Size{page.width + further, page.height}
                            : Size{page.width, page.height + further});
    for (int i = 0; i < pageCount(); ++i) {
        Node& node = *m_pages[static_cast<size_t>(i)];
        const Vec2 corner = -offsetOf(i), anchor = node.anchor();
        node.setPosition(corner +
                         Vec2{anchor.x * node.contentSize().width, anchor.y * node.contentSize().height});
    }
    setOffset(offsetOf(m_current));
}

Vec2 PageView::offsetOf(int page) const {
    const float way = step() * static_cast<float>(page);
    return sideways() ? Vec2{-way, 0} : Vec2{0, lowestOffset().y + way};
}

void PageView::jumpToPage(int page) {
    if (page < 0 || page >= pageCount()) return;
    stopScrolling();
    m_current = page;
    setOffset(offsetOf(page));
}

void PageView::turnToPage(int page) {
    if (page < 0 || page >= pageCount()) return;
    m_current = page;
    scrollTo(offsetOf(page), m_turnTime);
}

void PageView::letGo(Vec2 speed) {
    constexpr float kSwipe = 300;      // units a second that turn the page on their own
    constexpr float kFarEnough = 0.5f; // share of a page that does so without speed
    if (m_pages.empty() || step() <= 0) return;
    const Vec2 moved = offset() - offsetOf(m_current);
    const float way = sideways() ? -moved.x : moved.y, pace = sideways() ? -speed.x : speed.y;
    int page = m_current;
    if (std::abs(pace) > kSwipe)
        page += pace > 0 ? 1 : -1;
    else if (std::abs(way) > step() * kFarEnough)
        page += way > 0 ? 1 : -1;
    turnToPage(std::clamp(page, 0, pageCount() - 1));
}

} // namespace engine
