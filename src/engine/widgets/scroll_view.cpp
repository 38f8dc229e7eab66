#include "engine/widgets/scroll_view.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kOutside = 0.5f; // share of a drag that counts beyond the limits
constexpr float kReturn = 0.25f; // seconds that the way back takes
constexpr float kSlowing = 3;    // a glide's speed falls by e to the power of this in a second
constexpr float kSlowingOutside = 20;
constexpr float kStill = 15;       // units a second
constexpr float kSeenToMove = 100; // the last bit of a glide is too slow to be noticed

float without(bool kept, float value) {
    return kept ? value : 0;
}

template <class Call>
void eachAround(Node* inside, Call call) {
    for (Ptr<Node> node(inside->parent()); node; node = node->parent())
        if (auto* view = dynamic_cast<ScrollView*>(node.get())) call(*view);
}

} // namespace

bool ScrollView::init(Size view, Direction direction) {
    m_direction = direction;
    m_touch = listenForTouches(this, true, [this](Touch* touch, Event* event) {
        if (!insideAllAround(this, touch) || !onTouchBegan(touch, event)) return false;
        tellBegan(this, touch, event);
        return true;
    });
    m_touch->inborn = true;
    m_touch->moved = [this](Touch* touch, Event* event) {
        if (drags(touch) || !tellMoved(this, touch, event)) onTouchMoved(touch, event);
    };
    m_touch->ended = [this](Touch* touch, Event* event) {
        tellEnded(this, touch, event, false);
        onTouchEnded(touch, event);
    };
    m_touch->cancelled = [this](Touch* touch, Event* event) {
        tellEnded(this, touch, event, true);
        onTouchCancelled(touch, event);
    };
    setContent(make<Node>());
    setContentSize(view);
    return true;
}

// A clean-up ended the last stay on stage; a list can be used again.
void ScrollView::onEnter() {
    everyFrame(true);
    ClipRectangle::onEnter();
}

// ---- content

void ScrollView::add(Node* child, int z, std::string_view name) {
    m_content->add(child, z, name);
}
void ScrollView::removeChildren(bool cleanup) {
    m_content->removeChildren(cleanup);
}
Node* ScrollView::child(std::string_view name) const {
    return m_content->child(name);
}
Node* ScrollView::childByTag(int tag) const {
    return m_content->childByTag(tag);
}
std::vector<Ptr<Node>> ScrollView::children() const {
    return m_content->children();
}

void ScrollView::setContent(Node* content) {
    if (!content || content == m_content) return;
    if (m_content) removePart(m_content);
    m_content = content;
    addPart(content);
    m_inner = contentSize();
    refreshLimits();
    jumpToPercent(0);
}

void ScrollView::setContentSize(Size view) {
    fit(view, m_inner);
}

void ScrollView::setInnerSize(Size content) {
    fit(contentSize(), content);
}

void ScrollView::refreshLimits() {
    fit(contentSize(), m_content->contentSize());
}

void ScrollView::fit(Size view, Size inner) {
    const float fromTop = offset().y - lowestOffset().y;
    ClipRectangle::setContentSize(view);
    m_inner = {std::max(inner.width, view.width), std::max(inner.height, view.height)};
    m_content->setContentSize(m_inner);
    place(inLimits({offset().x, lowestOffset().y + fromTop}));
}

Vec2 ScrollView::offset() const {
    return m_content->position();
}

Vec2 ScrollView::lowestOffset() const {
    const Size view = contentSize();
    return {view.width - m_inner.width, view.height - m_inner.height};
}

Vec2 ScrollView::inLimits(Vec2 offset) const {
    const Vec2 lowest = lowestOffset();
    return {std::clamp(offset.x, lowest.x, 0.0f), std::clamp(offset.y, lowest.y, 0.0f)};
}

void ScrollView::place(Vec2 offset) {
    m_content->setPosition(offset);
}

void ScrollView::setOffset(Vec2 offset) {
    if (!m_telling) stopScrolling();
    place(offset);
}

void ScrollView::moveTo(Vec2 offset) {
    if (offset == this->offset()) return;
    place(offset);
    tell(ScrollEvent::Moved);
}

void ScrollView::tell(ScrollEvent event) {
    if (m_telling) return;
    m_telling = true;
    if (event == ScrollEvent::Moved && m_delegate) m_delegate->scrollViewDidScroll(this);
    if (const auto listener = m_listener) listener(this, event);
    m_telling = false;
}

void ScrollView::setListener(std::function<void(ScrollView*, ScrollEvent)> listener) {
    m_listener = std::move(listener);
}

// ---- moved by code

Vec2 ScrollView::offsetAt(float percent) const {
    const Vec2 lowest = lowestOffset();
    const float share = std::clamp(percent, 0.0f, 100.0f) / 100;
    return {m_direction == Direction::Vertical ? offset().x : lowest.x * share,
            m_direction == Direction::Horizontal ? offset().y : lowest.y * (1 - share)};
}

void ScrollView::jumpToPercent(float percent) {
    if (allFits()) return;
    stopScrolling();
    place(offsetAt(percent));
}

void ScrollView::scrollToPercent(float percent, float seconds, bool slowingDown) {
    scrollTo(offsetAt(percent), seconds, slowingDown);
}

void ScrollView::scrollTo(Vec2 offset, float seconds, bool slowingDown) {
    if (allFits()) return;
    stopScrolling();
    m_from = this->offset();
    m_to = offset;
    m_seconds = std::max(seconds, 0.0001f);
    m_slowingDown = slowingDown;
}

void ScrollView::stopScrolling() {
    m_seconds = m_elapsed = 0;
    m_speed = {};
    m_returns = false;
}

// ---- moved by itself

void ScrollView::update(float dt) {
    // The button that told of this touch has left, and nobody told of its end.
    if (m_finger && m_finger->refCount() == 1) endDrag();
    if (m_dragging) {
        constexpr float kFresh = 0.6f; // weight of the latest frame
        if (dt > 0) m_speed = m_speed * (1 - kFresh) + m_dragged * (kFresh / dt);
        m_dragged = {};
    } else if (m_seconds > 0) {
        stepTimed(dt);
    } else if (m_returns) {
        glide(dt);
    }
}

void ScrollView::stepTimed(float dt) {
    m_elapsed += dt;
    const float passed = std::min(m_elapsed / m_seconds, 1.0f), left = 1 - passed;
    const float share = m_slowingDown ? 1 - left * left * left : passed;
    const bool arrived = m_seconds - m_elapsed < 0.0001f;
    if (arrived) m_seconds = m_elapsed = 0;
    moveTo(arrived ? m_to : m_from + (m_to - m_from) * share);
    if (arrived) tell(ScrollEvent::Arrived);
}

void ScrollView::glide(float dt) {
    const Vec2 before = offset(), inside = inLimits(before);
    const bool outside = before != inside;
    m_speed = m_speed * std::exp(-dt * (outside ? kSlowingOutside : kSlowing));
    if (m_speed.length() > kStill) {
        const Vec2 next = before + m_speed * dt;
        if (!m_bounces && next != before && inLimits(next) == before) return stopScrolling(); // at its end
        moveTo(m_bounces ? next : inLimits(next));
        return;
    }
    m_speed = {};
    m_returns = false;
    if (!outside) return;
    m_from = before;
    m_to = inside;
    m_seconds = kReturn;
    m_slowingDown = true;
}

// ---- moved by a finger

Vec2 ScrollView::allowed(Vec2 way) const {
    const Vec2 lowest = lowestOffset(); // 0 where everything fits
    return {without(m_direction != Direction::Vertical && lowest.x < 0, way.x),
            without(m_direction != Direction::Horizontal && lowest.y < 0, way.y)};
}

void ScrollView::setTouchEnabled(bool on) {
    m_touch->enabled = on;
    if (!on) endDrag();
}

bool ScrollView::holds(Touch* touch) const {
    return Rect({0, 0}, contentSize()).contains(toLocal(touch->point()));
}

bool ScrollView::onTouchBegan(Touch* touch, Event*) {
    if (!m_touch->enabled || !visibleInTree() || !holds(touch)) return false;
    if (m_finger) return true; // one finger is enough; the others reach nothing behind
    const Vec2 point = toLocal(touch->point());
    m_finger = touch;
    m_grab = point;
    m_dragging = false;
    m_dragged = {};
    stopScrolling();
    return true;
}

void ScrollView::onTouchMoved(Touch* touch, Event*) {
    if (m_finger != touch) return;
    const Vec2 point = toLocal(touch->point());
    Vec2 way = allowed(point - m_grab);
    if (!m_dragging) {
        const float length = way.length();
        if (length < kDragStart) return;
        m_dragging = true;
        way = way * (1 - kDragStart / length); // without a jump
    }
    m_grab = point;
    dragBy(way);
}

void ScrollView::dragBy(Vec2 way) {
    const Vec2 before = offset(), inside = inLimits(before);
    if (before.x != inside.x) way.x *= kOutside;
    if (before.y != inside.y) way.y *= kOutside;
    const Vec2 after = m_bounces ? before + way : inLimits(before + way);
    m_dragged += after - before;
    moveTo(after);
}

void ScrollView::onTouchEnded(Touch* touch, Event*) {
    if (m_finger == touch) endDrag();
}

void ScrollView::onTouchCancelled(Touch* touch, Event*) {
    if (m_finger == touch) endDrag();
}

void ScrollView::endDrag() {
    const bool dragged = std::exchange(m_dragging, false);
    m_finger = nullptr;
    if (dragged) letGo(m_speed);
}

void ScrollView::letGo(Vec2 speed) {
    m_speed = m_glides ? speed : Vec2{};
    m_returns = true;
}

// A touch on a view that moves is the view's alone: it only stops it.
bool ScrollView::insideAllAround(Node* node, Touch* touch) {
    bool inside = true;
    eachAround(node, [&](ScrollView& view) {
        const bool moves = view.m_dragging || view.m_seconds > 0 || view.m_speed.length() > kSeenToMove;
        inside = inside && !moves && view.holds(touch);
    });
    return inside;
}

void ScrollView::tellBegan(Node* inside, Touch* touch, Event* event) {
    eachAround(inside, [&](ScrollView& view) { view.onTouchBegan(touch, event); });
}

bool ScrollView::tellMoved(Node* inside, Touch* touch, Event* event) {
    Ptr<ScrollView> dragging; // held, as whoever listens may remove it
    const auto find = [&](ScrollView& view) {
        if (!dragging && view.drags(touch)) dragging = &view;
    };
    eachAround(inside, find);
    if (dragging) {
        dragging->onTouchMoved(touch, event);
        return true;
    }
    eachAround(inside, [&](ScrollView& view) {
        if (!dragging) view.onTouchMoved(touch, event);
        find(view);
    });
    return bool(dragging);
}

void ScrollView::tellEnded(Node* inside, Touch* touch, Event* event, bool cancelled) {
    eachAround(inside, [&](ScrollView& view) {
        if (cancelled)
            view.onTouchCancelled(touch, event);
        else
            view.onTouchEnded(touch, event);
    });
}

} // namespace engine
