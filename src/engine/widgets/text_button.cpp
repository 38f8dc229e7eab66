/*
 * Makes a button out of a label: the label gives the size, and each report of the button sets its
 * colour and may call the handler.
 */
#include "engine/widgets/text_button.h"

namespace engine {

bool TextButton::init(Label* text, std::function<void(TextButton*)> tapped) {
    if (!Button::init()) return false;
    m_tapped = std::move(tapped);
    m_label = text ? text : make<Label>();
    m_label->setAnchor({0.5f, 0.5f});
    m_label->setPositionInParent({0.5f, 0.5f});
    addPart(m_label);
    refreshSize();
    return true;
}

void TextButton::refreshSize() {
    const Size size = m_label->contentSize();
    // A label 100 wide at scale 0.5 makes a button 50 wide.
    setContentSize({size.width * m_label->scaleX(), size.height * m_label->scaleY()});
}

void TextButton::report(Event event) {
    m_label->setColor(pressed() ? kGrey : Color3B{});
    // A copy, since the handler may put another in its place.
    if (const auto tapped = m_tapped; tapped && event == Event::Released) tapped(this);
    Button::report(event);
}

} // namespace engine
