#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/names.h"

namespace engine {
class NineSlice;
}

// The button of every screen: it breathes while it waits, and shrinks, darkens and clicks under a finger.
// A title is a child like any other.
class WbxButton : public Node {
public:
    enum TouchEventType : int { BEGAN, MOVED, ENDED, CANCELED }; // ENDED is the click: released inside
    using Callback = std::function<void(Ref* sender, TouchEventType)>;

    // The names are those of frames, or of files. The pressed and hover pictures always lie on top.
    static WbxButton* create(std::string_view normal, std::string_view pressed = {},
                             std::string_view hover = {}, bool useSpriteFrames = true);
    bool init() override;

    void SetNormalButton(std::string_view name); // one more face, over the earlier ones; gives the size
    void SetPressedButton(std::string_view name) { m_pressed = addExtraFace(name, m_pressed); }
    void SetHoverButton(std::string_view name) { m_hover = addExtraFace(name, m_hover); }
    void changeNormalButtonFrame(std::string_view frameName); // the size stays
    void setCapInsets(Rect middle);
    void setContentSize(Size size) override;
    void setOpacity(uint8_t opacity) override; // of the faces alone

    void AddTouchEventListener(Callback callback) { m_callback = std::move(callback); } // replaces the last
    void onClick(std::function<void()> click); // the same, for ENDED alone
    void SimulateTouchEvent(TouchEventType type);
    // Off for buttons in lists: the list gets the touch too, and a button that it has moved gives no click.
    void setSwallowTouch(bool on) { m_touch->swallows = on; }

    void setTouchScaleEnable(bool on) { m_touchScales = on; } // off: neither shrinks nor darkens
    void setZoomScale(float factor) { m_zoom = factor; }
    float getZoomScale() const { return m_zoom; }
    void setTouchDownColor(Color3B color) { m_touchDownColor = color; }
    Color3B getTouchDownColor() const { return m_touchDownColor; }
    void setBounceEnable(bool on) { m_bounces = on; } // off while an action scales the button
    void restartBounceEnable();
    void setBounceFrequency(float radiansPerSecond) { m_frequency = radiansPerSecond; }
    void setBounceAmplitude(float amplitude) { m_amplitude = amplitude; }
    void appearDelayAnimate(float delay);

    // These three give the scale that the button rests at and is hit in; the node's others don't.
    using Node::setScale;
    void setScale(float scale) override;
    void setTBtnScaleX(float x);
    void setTBtnScaleY(float y);

    bool buttonContainTouchPoint(Vec2 world) const;         // about its position, whatever its anchor
    static std::string getButtonFullName(const Node* node); // "scene/shop/close"
    static std::string cutPostfix(const std::string& text); // from a picture's extension on

    void update(float dt) override;

    bool m_bEnable = true; // takes touches

protected:
    virtual void BeginEvent() { SimulateTouchEvent(BEGAN); }
    virtual void MoveEvent() { SimulateTouchEvent(MOVED); }
    virtual void ReleaseUpEvent();
    virtual void CancelUpEvent() { SimulateTouchEvent(CANCELED); }

private:
    static constexpr float kFirstAngle = 11;

    engine::NineSlice* addFace(std::string_view name);
    engine::NineSlice* addExtraFace(std::string_view name, engine::NineSlice* present);
    std::vector<engine::NineSlice*> faces() const;
    bool OnTouchBegan(Vec2 point);
    void OnTouchMove(Vec2 point);
    void OnTouchEnd(Vec2 point);
    void OnTouchCancel();
    void runTouchAnimate(bool release);
    Vec2 worldPosition() const { return parent() ? parent()->toWorld(position()) : position(); }

    Callback m_callback;
    engine::TouchListener* m_touch = nullptr;
    engine::NineSlice *m_normal = nullptr, *m_pressed = nullptr, *m_hover = nullptr;
    bool m_useSpriteFrames = true;

    Color3B m_touchDownColor = engine::kGrey;
    float m_zoom = 0.9f;
    bool m_touchScales = true, m_looksPressed = false, m_animating = false;
    Vec2 m_pressedAt; // the button's own place on the screen
    bool m_movedWhilePressed = false;

    bool m_bounces = true;
    float m_angle = kFirstAngle, m_frequency = 5.1f, m_amplitude = 0.01f;
    Vec2 m_baseScale{1, 1}, m_nominalScale{1, 1};
};
