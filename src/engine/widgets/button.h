#pragma once

#include <functional>
#include <string_view>

#include "engine/input.h"
#include "engine/sprite.h"

namespace engine {

// A picture that can be pressed. Inside a scroll view it loses the touch when a drag starts. It takes one
// finger at a time and swallows further ones without a word.
class Button : public Node {
public:
    enum class Event { Began, Moved, Released, Cancelled }; // released inside; all other ends are cancelled
    using Handler = std::function<void(Button*, Event)>;

    struct Pictures {
        Ptr<SpriteFrame> normal, pressed, disabled; // without the last two the normal one stays
        static Pictures fromFrames(std::string_view normal, std::string_view pressed = {},
                                   std::string_view disabled = {});
        static Pictures fromFiles(std::string_view normal, std::string_view pressed = {},
                                  std::string_view disabled = {});
    };

    Button();
    bool init() override { return init(Pictures{}); }
    bool init(const Pictures& pictures);
    void setPictures(const Pictures& pictures); // the size stays
    void setMiddle(const Rect& middle);         // the part that stretches, see NineSlice
    void setContentSize(Size size) override;

    void setHandler(Handler handler) { m_handler = std::move(handler); }
    void setEnabled(bool on); // off: the disabled picture, and no events
    bool enabled() const { return m_enabled; }
    void setTouchEnabled(bool on); // off: no events
    bool touchEnabled() const { return m_touch->enabled; }
    void setSwallows(bool on) { m_touch->swallows = on; }
    bool pressed() const { return m_finger && m_inside; }

    void onExit() override;

protected:
    virtual void report(Event event);
    virtual void refreshLook();

private:
    bool began(Touch* touch, engine::Event* event);
    void moved(Touch* touch, engine::Event* event);
    void ended(Touch* touch, engine::Event* event, bool cancelled);
    bool hit(Touch* touch) const;

    Pictures m_pictures;
    NineSlice* m_picture = nullptr;
    TouchListener* m_touch = nullptr;
    Handler m_handler;
    Ptr<Touch> m_finger;
    bool m_inside = false, m_enabled = true;
};

} // namespace engine
