#pragma once

#include <functional>

#include "engine/input.h"
#include "engine/sprite.h"

namespace engine {

// A ball on a bar, drawn to a percentage.
class Slider : public Node {
public:
    Slider();
    bool init() override { return init(nullptr, nullptr); }
    bool init(SpriteFrame* bar, SpriteFrame* ball, SpriteFrame* pressedBall = nullptr);
    // The slider takes the bar's size.
    void setPictures(SpriteFrame* bar, SpriteFrame* ball, SpriteFrame* pressedBall,
                     SpriteFrame* disabledBall = nullptr);

    float percent() const { return m_percent; }
    void setPercent(float percent); // does not call the handler
    void setHandler(std::function<void(Slider*, float percent)> moved) { m_moved = std::move(moved); }
    void setEnabled(bool on);
    void setContentSize(Size size) override;

private:
    void pull(Touch* touch);
    void showBall(bool pressed);

    NineSlice* m_bar = nullptr;
    Sprite* m_ball = nullptr;
    Ptr<SpriteFrame> m_normal, m_pressed, m_disabled;
    TouchListener* m_touch = nullptr;
    std::function<void(Slider*, float)> m_moved;
    float m_percent = 0;
};

} // namespace engine
