#include "engine/widgets/button.h"

#include "engine/texture.h"
#include "engine/widgets/scroll_view.h"

namespace engine {

namespace {

SpriteFrame* frame(std::string_view name) {
    return name.empty() ? nullptr : Frames::get(name);
}

SpriteFrame* wholeFile(std::string_view name) {
    return name.empty() ? nullptr : make<SpriteFrame>(Textures::load(name));
}

} // namespace

Button::Pictures Button::Pictures::fromFrames(std::string_view normal, std::string_view pressed,
                                              std::string_view disabled) {
    return {frame(normal), frame(pressed), frame(disabled)};
}

Button::Pictures Button::Pictures::fromFiles(std::string_view normal, std::string_view pressed,
                                             std::string_view disabled) {
    return {wholeFile(normal), wholeFile(pressed), wholeFile(disabled)};
}

Button::Button() {
    setAnchor({0.5f, 0.5f});
}

bool Button::init(const Pictures& pictures) {
    m_picture = make<NineSlice>();
    m_picture->setSlicing(false);
    m_picture->setAnchor({0, 0});
    addPart(m_picture, -1); // below the title
    m_touch = listenForTouches(this, true,
                               [this](Touch* touch, engine::Event* event) { return began(touch, event); });
    m_touch->inborn = true;
    m_touch->moved = [this](Touch* touch, engine::Event* event) { moved(touch, event); };
    m_touch->ended = [this](Touch* touch, engine::Event* event) { ended(touch, event, false); };
    m_touch->cancelled = [this](Touch* touch, engine::Event* event) { ended(touch, event, true); };
    if (pictures.normal) setContentSize(pictures.normal->size());
    setPictures(pictures);
    return true;
}

void Button::setPictures(const Pictures& pictures) {
    m_pictures = pictures;
    refreshLook();
}

void Button::setMiddle(const Rect& middle) {
    m_picture->setSlicing(true);
    m_picture->setMiddle(middle);
}

void Button::setContentSize(Size size) {
    Node::setContentSize(size);
    m_picture->setContentSize(size);
}

void Button::setEnabled(bool on) {
    m_enabled = on;
    if (!on) m_finger = nullptr;
    refreshLook();
}

void Button::setTouchEnabled(bool on) {
    m_touch->enabled = on;
    if (!on) m_finger = nullptr;
    refreshLook();
}

void Button::refreshLook() {
    const Ptr<SpriteFrame>& wanted = !m_enabled  ? m_pictures.disabled
                                     : pressed() ? m_pictures.pressed
                                                 : m_pictures.normal;
    SpriteFrame* shown = wanted ? wanted.get() : m_pictures.normal.get();
    if (shown && shown != m_picture->frame()) m_picture->setFrame(shown);
}

void Button::onExit() {
    m_finger = nullptr;
    refreshLook();
    Node::onExit();
}

bool Button::hit(Touch* touch) const {
    return Rect({0, 0}, contentSize()).contains(toLocal(touch->point()));
}

bool Button::began(Touch* touch, engine::Event* event) {
    if (!m_enabled || !visibleInTree() || !hit(touch) || !ScrollView::insideAllAround(this, touch))
        return false;
    ScrollView::tellBegan(this, touch, event);
    if (m_finger) return true;
    m_finger = touch;
    m_inside = true;
    refreshLook();
    report(Event::Began);
    return true;
}

void Button::moved(Touch* touch, engine::Event* event) {
    const bool taken = ScrollView::tellMoved(this, touch, event);
    if (m_finger != touch) return;
    m_inside = !taken && hit(touch);
    if (taken) m_finger = nullptr;
    refreshLook();
    report(taken ? Event::Cancelled : Event::Moved);
}

void Button::ended(Touch* touch, engine::Event* event, bool cancelled) {
    ScrollView::tellEnded(this, touch, event, cancelled);
    if (m_finger != touch) return;
    m_finger = nullptr;
    refreshLook();
    report(!cancelled && hit(touch) ? Event::Released : Event::Cancelled);
}

void Button::report(Event event) {
    if (const Handler handler = m_handler) handler(this, event);
}

} // namespace engine
