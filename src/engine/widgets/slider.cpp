/*
 * Turns touches on a bar into a percentage. A touch that begins on the bar or the ball, and each
 * move after it, goes through pull(), which stores the value with setPercent() and tells the
 * handler of a change. The ball's picture follows the touch and the enabled state.
 */
#include "engine/widgets/slider.h"

#include <algorithm>

namespace engine {

Slider::Slider() {
    setAnchor({0.5f, 0.5f});
}

bool Slider::init(SpriteFrame* bar, SpriteFrame* ball, SpriteFrame* pressedBall) {
    m_bar = make<NineSlice>();
    m_bar->setAnchor({0, 0});
    addPart(m_bar);
    m_ball = make<Sprite>();
    addPart(m_ball);

    m_touch = listenForTouches(this, true, [this](Touch* touch, Event*) {
        const Vec2 point = toLocal(touch->point());
        const Rect ground({0, 0}, contentSize());
        if (!visibleInTree() || !(ground.contains(point) || m_ball->box().contains(point))) return false;
        showBall(true);
        pull(touch);
        return true;
    });
    m_touch->inborn = true;
    m_touch->moved = [this](Touch* touch, Event*) { pull(touch); };
    m_touch->ended = m_touch->cancelled = [this](Touch*, Event*) { showBall(false); };
    // Comes last, since it uses the bar, the ball and, through showBall(), the listener.
    setPictures(bar, ball, pressedBall);
    return true;
}

void Slider::setPictures(SpriteFrame* bar, SpriteFrame* ball, SpriteFrame* pressedBall,
                         SpriteFrame* disabledBall) {
    if (bar) m_bar->setFrame(bar);
    m_normal = ball;
    m_pressed = pressedBall ? pressedBall : ball;
    m_disabled = disabledBall ? disabledBall : ball;
    setContentSize(bar ? bar->size() : Size{});
    showBall(false);
}

void Slider::setEnabled(bool on) {
    m_touch->enabled = on;
    showBall(false);
}

void Slider::setContentSize(Size size) {
    Node::setContentSize(size);
    m_bar->setContentSize(size);
    setPercent(m_percent);
}

void Slider::setPercent(float percent) {
    m_percent = std::clamp(percent, 0.0f, 100.0f);
    m_ball->setPositionInParent({m_percent / 100, 0.5f});
}

void Slider::pull(Touch* touch) {
    const float width = contentSize().width, before = m_percent;
    // At x = 50 on a bar 200 wide this gives 25; x = -10 gives -5, which becomes 0. A bar without
    // width keeps its percentage, as there is nothing to divide by.
    if (width > 0) setPercent(toLocal(touch->point()).x / width * 100);
    // Calls a copy, so that the handler may replace itself while it runs. Pulling on beyond an end
    // changes nothing and stays silent.
    if (const auto moved = m_moved; moved && m_percent != before) moved(this, m_percent);
}

void Slider::showBall(bool pressed) {
    const Ptr<SpriteFrame>& frame = !m_touch->enabled ? m_disabled : pressed ? m_pressed : m_normal;
    if (frame) m_ball->setFrame(frame.get());
}

} // namespace engine
