#include "ui/nodes/GameLabel.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/clip.h"
#include "engine/shortened.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/UiUtils.h"
#include "ui/nodes/Lettering.h"
#include "ui/nodes/WbxButton.h"

using engine::Affine;

namespace {

constexpr float kLeastShare = 0.6f; // smaller letters are no longer read
constexpr float kStep = 0.05f;      // few sizes, since each has letters drawn of its own
constexpr float kPlateEdge = 0.03f; // of its width, on both sides
constexpr float kLineAir = 0.25f;   // of a line: above and below its letters

bool isPicture(const Node& node) {
    return dynamic_cast<const engine::Sprite*>(&node) || dynamic_cast<const WbxButton*>(&node) ||
           dynamic_cast<const engine::Button*>(&node);
}

// What hangs over the edge of a strip or a list is cut off there on purpose: it runs, or can be scrolled.
bool cutsOff(const Node& node) {
    return dynamic_cast<const engine::ClipNode*>(&node) || dynamic_cast<const engine::ClipRectangle*>(&node);
}

// Else it is something beside the text, or a spot of light behind it.
bool carries(const Rect& plate, const Rect& text, float line) {
    constexpr float kMostBeyond = 1 / kLeastShare, kLowest = 0.7f;
    return plate.contains({text.midX(), text.midY()}) && text.size.width < kMostBeyond * plate.size.width &&
           kLowest * line < plate.size.height;
}

// The last that was drawn before `below`, or else `above` itself, in whose space all places are.
std::optional<Rect> plateIn(const Node& above, const Node& below, const Rect& text, float line) {
    std::optional<Rect> found;
    if (const Rect whole{{}, above.contentSize()}; carries(whole, text, line)) found = whole;
    if (UiUtils::checkPieceStyle(&above) >= 0) return found; // its pictures are pieces of one
    for (const Ptr<Node>& child : above.children()) {
        if (child.get() == &below) break;
        if (child->visible() && isPicture(*child) && carries(child->box(), text, line)) found = child->box();
    }
    return found;
}

// Of the text's width about its anchor.
float shareWithin(float from, float to, float pin, const Rect& text) {
    float share = 1;
    if (text.minX() < from && from < pin) share = std::min(share, (pin - from) / (pin - text.minX()));
    if (text.maxX() > to && to > pin) share = std::min(share, (to - pin) / (text.maxX() - pin));
    return share;
}

// Numbers are as wide in every language.
bool hasLetters(const std::string& text) {
    return std::ranges::any_of(text, [](uint8_t byte) { return byte >= 0x80 || std::isalpha(byte); });
}

// A countdown must not change its size with every second.
bool differInDigitsOnly(std::string_view one, std::string_view other) {
    const auto isDigit = [](char byte) { return byte >= '0' && byte <= '9'; };
    return std::ranges::equal(one, other,
                              [&](char a, char b) { return a == b || (isDigit(a) && isDigit(b)); });
}

// What pops up starts at nearly nothing, what flies in far too large.
bool isForReading(float scale) {
    return std::abs(scale) > 0.1f && std::abs(scale) < 2;
}

} // namespace

void GameLabel::setLetters(std::string_view font, float size, bool capitals) {
    m_font = font;
    m_size = size;
    m_capitals = capitals;
    setShare(1);
    m_settled = false;
}

void GameLabel::setField(Size box, float lineHeight) {
    m_box = box;
    m_lineHeight = lineHeight;
    setBox(box);
    setLineHeight(lineHeight);
}

void GameLabel::setString(std::string_view text) {
    const std::string shown = m_capitals ? ui::inCapitals(text) : std::string(text);
    if (shown == string()) return;
    if (!differInDigitsOnly(shown, string())) {
        if (m_share < 1) setShare(1);
        m_settled = false;
    }
    Label::setString(shown);
}

void GameLabel::setScale(float scale) {
    if (isForReading(scale)) m_grown = {std::abs(scale), std::abs(scale)};
    Label::setScale(scale);
}

void GameLabel::setScale(float x, float y) {
    if (isForReading(x) && isForReading(y)) m_grown = {std::abs(x), std::abs(y)};
    Label::setScale(x, y);
}

// By now all is in its place.
void GameLabel::draw(engine::Renderer& renderer, const Affine& world) {
    if (m_settled) return Label::draw(renderer, world);
    settle();
    Label::draw(renderer, this->world());
}

void GameLabel::settle() {
    m_settled = true;
    if (Texts::CurLanguage == Texts::EN || rotation() != 0 || !hasLetters(string())) return;
    const float share = m_box.width > 0 ? shareInBox() : shareOnPlate();
    if (share < 1) setShare(std::max(std::floor(share / kStep) * kStep, kLeastShare));
}

void GameLabel::setShare(float share) {
    m_share = share;
    if (m_font.empty())
        setFontSize(share * m_size);
    else
        setFont(ui::fontFor(m_font), share * m_size);
    if (m_lineHeight > 0) setLineHeight(share * m_lineHeight);
}

float GameLabel::shareInBox() const {
    const engine::Font& font = *engine::Font::get(ui::fontFor(m_font));
    float share = std::min(1.0f, m_box.width / engine::widestWord(string(), font, m_size));
    if (m_box.height <= 0) return share;
    const auto fits = [&] {
        const engine::TextBox box{.size = {m_box.width, 0}, .lineHeight = share * m_lineHeight};
        const float line = m_lineHeight > 0 ? m_lineHeight : font.lineHeight(m_size);
        return font.measure(string(), share * m_size, box).height <= m_box.height + kLineAir * share * line;
    };
    while (share > kLeastShare && !fits())
        share -= kStep;
    return share;
}

float GameLabel::shareOnPlate() const {
    const float line = contentSize().height / static_cast<float>(std::max(lines(), 1));
    const Size size{m_grown.x * contentSize().width, m_grown.y * contentSize().height};
    const Rect grown({position().x - anchor().x * size.width, position().y - anchor().y * size.height}, size);
    Affine place;
    for (const Node *below = this, *above = parent(); above && !cutsOff(*above);
         below = above, above = above->parent()) {
        const Rect text = place.apply(grown);
        const float scale = text.size.height / std::max(contentSize().height, 1.0f);
        if (const auto plate = plateIn(*above, *below, text, scale * line)) {
            const float edge = kPlateEdge * plate->size.width;
            const float pin = text.minX() + anchor().x * text.size.width;
            return shareWithin(plate->minX() + edge, plate->maxX() - edge, pin, text);
        }
        place = above->toParent() * place;
    }
    return 1;
}
