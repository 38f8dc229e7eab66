#include "ui/widgets/WbxSwitchButton.h"

using namespace ui;

bool WbxSwitchButton::init(Name openFrame, Name closeFrame) {
    SetOpenButton(openFrame);
    SetCloseButton(closeFrame);
    ChangeState(true);
    setAnchor({0.5f, 0.5f});

    engine::TouchListener* listener = engine::listenForTouches(this, true, [this](Touch* touch, Event*) {
        if (!visibleInTree() || !Rect{{}, m_open->contentSize()}.contains(toLocal(touch->point())))
            return false;
        SimulateTouchEvent(WbxButton::BEGAN);
        return true;
    });
    listener->moved = [this](Touch*, Event*) { SimulateTouchEvent(WbxButton::MOVED); };
    listener->cancelled = [this](Touch*, Event*) { SimulateTouchEvent(WbxButton::CANCELED); };
    listener->ended = [this](Touch*, Event*) {
        ChangeState(!m_on);
        SimulateTouchEvent(WbxButton::ENDED);
    };
    return true;
}

void WbxSwitchButton::setFace(Ui<Sprite>& face, Name frame) {
    if (!face) face = Ui{this}.add(make<Sprite>()).centred();
    setPicture(face, frame);
    setContentSize(face->contentSize());
}

void WbxSwitchButton::ChangeState(bool on) {
    m_on = on;
    m_open.shown(on);
    m_close.shown(!on);
}

void WbxSwitchButton::SimulateTouchEvent(TouchEventType type) {
    if (const WbxButton::Callback callback = m_callback) callback(this, type);
}
