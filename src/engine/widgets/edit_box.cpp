#include "engine/widgets/edit_box.h"

#include <algorithm>

#include "engine/action.h"
#include "engine/layer.h"
#include "engine/shortened.h"

namespace engine {

namespace {

bool continuesCharacter(char byte) {
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

int characters(std::string_view utf8) {
    return static_cast<int>(
        std::count_if(utf8.begin(), utf8.end(), [](char c) { return !continuesCharacter(c); }));
}

void dropLast(std::string& utf8) {
    while (!utf8.empty() && continuesCharacter(utf8.back()))
        utf8.pop_back();
    if (!utf8.empty()) utf8.pop_back();
}

} // namespace

EditBox::~EditBox() {
    if (editing()) Input::setTypist(nullptr);
}

bool EditBox::init(Size size, const Pictures& ground) {
    constexpr float kFontSize = 40, kCursorWidth = 3;
    if (!Button::init(ground)) return false;
    setMiddle({});
    m_window = make<ClipRectangle>();
    addPart(m_window);
    for (Label** label : {&m_placeholder, &m_label}) {
        *label = make<Label>("", "", kFontSize);
        m_window->add(*label);
    }
    m_cursor = make<ColorLayer>(Color4B(255, 255, 255), Size{kCursorWidth, 0});
    m_cursor->setVisible(false);
    m_window->add(m_cursor);

    // A tap elsewhere, also on what covers this box, ends the editing and goes on to where it belongs.
    TouchListener* elsewhere = listenForTouches(this, false, [this](Touch* touch, engine::Event*) {
        if (editing() && !Rect({0, 0}, contentSize()).contains(toLocal(touch->point()))) closeKeyboard();
        return false;
    });
    elsewhere->priority = -1;
    elsewhere->inborn = true;
    setContentSize(size);
    return true;
}

void EditBox::report(Event event) {
    if (event == Event::Released) openKeyboard();
    Button::report(event);
}

void EditBox::setContentSize(Size size) {
    Button::setContentSize(size);
    if (!m_window) return;        // still being built
    constexpr float kMargin = 14; // the text keeps off the field's edge
    m_window->setPosition(kMargin, 0);
    m_window->setContentSize({size.width - 2 * kMargin, size.height});
    refresh();
}

void EditBox::setString(std::string_view text) {
    if (text == m_text) return;
    m_text = text;
    refresh();
}

void EditBox::setPlaceholder(std::string_view text) {
    m_placeholder->setString(text);
    refresh();
}

void EditBox::setFont(std::string_view font, float size) {
    m_label->setFont(font, size);
    refresh();
}

void EditBox::setPlaceholderFont(std::string_view font, float size) {
    m_placeholder->setFont(font, size);
    refresh();
}

void EditBox::setMode(Mode mode) {
    m_mode = mode;
    refresh();
}

// The end of the text stays in view while one types.
void EditBox::refresh() {
    const Size size = m_window->contentSize();
    const bool lines = m_mode == Mode::Lines;
    const std::string shown = m_mode == Mode::Name && !editing() ? legible(m_text) : m_text;
    m_label->setString(shown);
    m_placeholder->setVisible(shown.empty());
    for (Label* label : {m_placeholder, m_label}) {
        label->setBox({lines ? size.width : 0, 0});
        label->setAnchor({0, lines ? 1.0f : 0.5f});
        label->setPosition(0, lines ? size.height : size.height / 2);
    }
    const Size text = m_label->contentSize();
    if (editing() && !lines) m_label->setPosition(std::min(0.0f, size.width - text.width), size.height / 2);
    if (editing() && lines) m_label->setPosition(0, std::max(size.height, text.height));

    m_cursor->setVisible(editing() && !lines);
    m_cursor->setContentSize({m_cursor->contentSize().width, m_label->fontSize()});
    m_cursor->setPosition(std::min(text.width, size.width - m_cursor->contentSize().width),
                          (size.height - m_label->fontSize()) / 2);
}

void EditBox::openKeyboard() {
    if (editing() || !onStage()) return;
    const Ptr<EditBox> alive(this);
    if (auto* other = dynamic_cast<EditBox*>(Input::typist())) other->closeKeyboard();
    Input::setTypist(this);
    refresh();
    blink();
    if (m_delegate) m_delegate->editBoxEditingDidBegin(this);
}

void EditBox::blink() {
    constexpr float kBlink = 0.5f;
    m_cursor->stopAll();
    m_cursor->run(act::forever(
        act::sequence({act::fadeTo(0, 255), act::delay(kBlink), act::fadeTo(0, 0), act::delay(kBlink)})));
}

void EditBox::closeKeyboard() {
    if (!editing()) return;
    const Ptr<EditBox> alive(this);
    Input::setTypist(nullptr);
    refresh();
    if (m_delegate) m_delegate->editBoxEditingDidEnd(this);
    if (m_delegate) m_delegate->editBoxReturn(this);
}

void EditBox::onExit() {
    if (editing()) Input::setTypist(nullptr); // whoever listens is leaving too
    refresh();
    Button::onExit();
}

void EditBox::typed(std::string_view utf8) {
    const std::string before = m_text;
    for (const char byte : utf8) {
        const bool starts = !continuesCharacter(byte);
        if (starts && m_maxLength > 0 && characters(m_text) >= m_maxLength) break;
        if (byte == '\n' && m_mode != Mode::Lines) continue;
        m_text += byte;
    }
    if (m_text != before) changed();
}

void EditBox::erased() {
    if (m_text.empty()) return;
    dropLast(m_text);
    changed();
}

void EditBox::entered() {
    if (m_mode == Mode::Lines)
        typed("\n");
    else
        closeKeyboard();
}

void EditBox::changed() {
    const Ptr<EditBox> alive(this);
    refresh();
    if (m_delegate) m_delegate->editBoxTextChanged(this, m_text);
}

} // namespace engine
