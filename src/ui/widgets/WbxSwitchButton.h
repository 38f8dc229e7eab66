#pragma once

#include "ui/Kit.h"

// A switch of two pictures. A touch that begins on it turns it over, wherever it ends.
class WbxSwitchButton : public Node {
public:
    using TouchEventType = WbxButton::TouchEventType;

    static WbxSwitchButton* create(ui::Name openFrame, ui::Name closeFrame) {
        return ui::make<WbxSwitchButton>(openFrame, closeFrame);
    }
    bool init(ui::Name openFrame, ui::Name closeFrame);

    void SetOpenButton(ui::Name frame) { setFace(m_open, frame); } // also the area that takes touches
    void SetCloseButton(ui::Name frame) { setFace(m_close, frame); }
    void ChangeState(bool on);
    bool isOn() const { return m_on; }

    void AddTouchEventListener(WbxButton::Callback callback) { m_callback = std::move(callback); }
    void SimulateTouchEvent(TouchEventType type); // only tells the listener

private:
    using Node::init;
    void setFace(ui::Ui<ui::Sprite>& face, ui::Name frame);

    ui::Ui<ui::Sprite> m_open, m_close;
    bool m_on = true;
    WbxButton::Callback m_callback;
};
