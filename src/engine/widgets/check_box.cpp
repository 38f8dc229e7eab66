#include "engine/widgets/check_box.h"

namespace engine {

bool CheckBox::init(const Pictures& box, SpriteFrame* mark) {
    if (!Button::init(box)) return false;
    setMark(mark);
    return true;
}

void CheckBox::setMark(SpriteFrame* mark, SpriteFrame* disabledMark) {
    m_normalMark = mark;
    m_disabledMark = disabledMark ? disabledMark : mark;
    if (m_mark) removePart(m_mark);
    m_mark = make<Sprite>();
    m_mark->setPositionInParent({0.5f, 0.5f});
    m_mark->setVisible(m_checked);
    addPart(m_mark);
    refreshLook();
}

void CheckBox::refreshLook() {
    Button::refreshLook();
    if (m_mark) m_mark->setFrame(enabled() ? m_normalMark.get() : m_disabledMark.get());
}

void CheckBox::setChecked(bool on) {
    m_checked = on;
    if (m_mark) m_mark->setVisible(on);
}

void CheckBox::setChangeHandler(std::function<void(CheckBox*, bool)> handler) {
    m_changed = std::move(handler);
}

void CheckBox::report(Event event) {
    if (event == Event::Released) {
        setChecked(!m_checked);
        if (const auto changed = m_changed) changed(this, m_checked);
    }
    Button::report(event);
}

} // namespace engine
