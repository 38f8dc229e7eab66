#pragma once

#include <functional>

#include "engine/clip.h"
#include "engine/input.h"

namespace engine {

class ScrollView;

struct ScrollViewDelegate {
    virtual ~ScrollViewDelegate() = default;
    // After each move by finger, glide, bounce and timed scroll; not when code sets the place.
    virtual void scrollViewDidScroll(ScrollView* view) = 0;
};

enum class ScrollEvent {
    Moved = 9,   // as scrollViewDidScroll
    Arrived = 12 // a timed scroll has reached its end
};

// A window onto something larger. Children go into the content, whose place is its offset: (0, 0) shows
// the lower left corner, (0, view - content) the top. The content is never smaller than the view.
//
// A drag starts after 20 units, so that a shaky finger can still tap what is inside. Buttons in the
// content tell the view of their touches, and lose them when a drag starts.
class ScrollView : public ClipRectangle {
public:
    enum class Direction { Vertical = 1, Horizontal = 2, Both = 3 };
    static constexpr float kDragStart = 20;

    bool init() override { return init(Size{}); }
    bool init(Size view, Direction direction = Direction::Vertical);

    // The family is the content's.
    void add(Node* child, int z = 0, std::string_view name = {}) override;
    void removeChildren(bool cleanup = true) override;
    Node* child(std::string_view name) const override;
    Node* childByTag(int tag) const override;
    std::vector<Ptr<Node>> children() const override;

    Node* content() const { return m_content; }
    void setContent(Node* content); // the present children stay behind with the old one
    // A new size of view or content keeps the distance from the top, as far as the limits allow.
    void setContentSize(Size view) override;
    Size innerSize() const { return m_inner; }
    void setInnerSize(Size content);
    void refreshLimits(); // after the content was given another size directly

    Vec2 offset() const;
    // May lie outside the limits, and then stays until the next drag. From inside scrollViewDidScroll it
    // corrects the move, which goes on.
    void setOffset(Vec2 offset);
    Vec2 lowestOffset() const; // top and right end; the highest is (0, 0)

    // 0 is the top and the left, 100 the bottom and the right. Nothing happens where everything fits.
    void jumpToPercent(float percent);
    void scrollToPercent(float percent, float seconds, bool slowingDown = true);
    void scrollTo(Vec2 offset, float seconds, bool slowingDown = true);
    void stopScrolling();

    Direction direction() const { return m_direction; }
    void setDirection(Direction direction) { m_direction = direction; }
    void setBounce(bool on) { m_bounces = on; }
    void setGlide(bool on) { m_glides = on; }
    void setTouchEnabled(bool on);
    bool touchEnabled() const { return m_touch->enabled; }
    void setSwallows(bool on) { m_touch->swallows = on; }
    void setDelegate(ScrollViewDelegate* delegate) { m_delegate = delegate; }
    void setListener(std::function<void(ScrollView*, ScrollEvent)> listener);

    void onEnter() override;
    void update(float dt) override;
    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    bool dragging() const { return m_dragging; }

    // For what lies in a scroll view and takes touches itself, like a button: it takes only those inside
    // all views around it, while they rest, and tells them of its touches.
    static bool insideAllAround(Node* node, Touch* touch);
    static void tellBegan(Node* inside, Touch* touch, Event* event);
    static bool tellMoved(Node* inside, Touch* touch, Event* event); // true: dragged, the touch is lost
    static void tellEnded(Node* inside, Touch* touch, Event* event, bool cancelled);

protected:
    // A drag ended with this speed (units a second). The view glides on, and comes back inside its limits.
    virtual void letGo(Vec2 speed);

private:
    bool holds(Touch* touch) const;
    bool drags(Touch* touch) const { return m_dragging && m_finger == touch; }
    Vec2 inLimits(Vec2 offset) const;
    Vec2 allowed(Vec2 way) const; // without the directions in which it does not scroll
    bool allFits() const { return allowed({1, 1}) == Vec2{}; }
    Vec2 offsetAt(float percent) const;
    void place(Vec2 offset);
    void moveTo(Vec2 offset); // and tells of it
    void tell(ScrollEvent event);
    void fit(Size view, Size inner);
    void dragBy(Vec2 way);
    void endDrag();
    void glide(float dt);
    void stepTimed(float dt);

    Node* m_content = nullptr;
    TouchListener* m_touch = nullptr;
    ScrollViewDelegate* m_delegate = nullptr;
    std::function<void(ScrollView*, ScrollEvent)> m_listener;
    Direction m_direction = Direction::Vertical;
    Size m_inner;

    Ptr<Touch> m_finger; // null: nobody holds it
    Vec2 m_grab, m_dragged, m_speed;
    Vec2 m_from, m_to;
    float m_elapsed = 0, m_seconds = 0; // of a timed scroll
    bool m_dragging = false, m_bounces = true, m_glides = true, m_slowingDown = true;
    bool m_returns = false; // comes back by itself from outside the limits
    bool m_telling = false;
};

} // namespace engine
