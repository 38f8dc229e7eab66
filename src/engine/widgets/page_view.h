#pragma once

#include "engine/widgets/scroll_view.h"

namespace engine {

// Pages side by side, or one above the other, each as large as the view. A swipe turns to the next one.
class PageView : public ScrollView {
public:
    bool init() override { return init(Size{}); }
    bool init(Size page, Direction direction = Direction::Horizontal);

    void setMargin(float between);
    void setTurnTime(float seconds) { m_turnTime = seconds; }

    void addPage(Node* page);
    void removeAllPages();
    int pageCount() const { return static_cast<int>(m_pages.size()); }
    int currentPage() const { return m_current; }
    void jumpToPage(int page);
    void turnToPage(int page); // ScrollEvent::Arrived tells of its end; no such page: nothing happens

    void setContentSize(Size page) override;

protected:
    void letGo(Vec2 speed) override;

private:
    bool sideways() const { return direction() == Direction::Horizontal; }
    float step() const; // from one page to the next
    Vec2 offsetOf(int page) const;
    void arrange();

    std::vector<Ptr<Node>> m_pages;
    float m_margin = 0, m_turnTime = 0.5f;
    int m_current = 0;
};

} // namespace engine
