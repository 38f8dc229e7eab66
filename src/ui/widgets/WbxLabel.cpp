#include "ui/widgets/WbxLabel.h"

#include <algorithm>

#include "ui/Kit.h"

using namespace ui;

namespace {

constexpr int kCharacterZ = 9;
constexpr char kNoSymbol[] = "null";

std::string frameOf(const std::string& prefix, char character) {
    const std::string symbol = WbxLabel::getSymbolStr(character);
    return prefix + (symbol == kNoSymbol ? std::string(1, character) : symbol) + ".png";
}

Size digitSize(const std::string& prefix) {
    return engine::Frames::get(frameOf(prefix, '0'))->size();
}

} // namespace

WbxLabel* WbxLabel::create(std::string prefix, int fullSizeCount) {
    auto* label = make<WbxLabel>();
    return label->initWithString(std::move(prefix), fullSizeCount) ? label : nullptr;
}

bool WbxLabel::initWithString(std::string prefix, int fullSizeCount) {
    m_prefix = std::move(prefix);
    m_fullSizeCount = fullSizeCount;
    setPassColor(true);
    return true;
}

std::string WbxLabel::getSymbolStr(char character) {
    constexpr std::pair<char, const char*> kSymbols[] = {
        {'$', "dollar"}, {'%', "percent"}, {'+', "plus"}, {'-', "minus"}, {'.', "dot"},
        {'/', "slash"},  {':', "coma"},    {'<', "less"}, {'>', "more"},  {'x', "multiple"}};
    for (const auto& [symbol, name] : kSymbols)
        if (symbol == character) return name;
    return kNoSymbol;
}

void WbxLabel::setNumber(int number) {
    if (number >= 0) setString(std::to_string(number));
}

void WbxLabel::setString(const std::string& text) {
    removeChildren();
    if (text.starts_with('.') || text.ends_with('.')) return;
    const float scale = text.empty() ? 1 : std::min(1.0f, float(m_fullSizeCount) / text.size());
    float x = 0;
    for (const char character : text) {
        const auto sprite = Ui{this}.picture(frameOf(m_prefix, character));
        x += sprite.anchor(0, 0).at(x, 0).z(kCharacterZ).scale(scale)->box().size.width;
    }
    setContentSize({x, scale * digitSize(m_prefix).height});
}

WbxLabelPng* WbxLabelPng::labelWithPngName(std::string prefix, WbxlabelPng_type alignment) {
    auto* label = make<WbxLabelPng>();
    label->initWithString(std::move(prefix), alignment);
    return label;
}

bool WbxLabelPng::initWithString(std::string prefix, WbxlabelPng_type alignment) {
    m_prefix = std::move(prefix);
    m_alignment = alignment;
    setAnchor({0, 0});
    return true;
}

void WbxLabelPng::setNum(int number) {
    if (number < 0 || std::exchange(m_lastNumber, number) == number) return;
    removeChildren();
    const std::string digits = number == 0 ? "" : std::to_string(number);
    const Size each = digitSize(m_prefix);
    setContentSize({digits.size() * each.width, each.height});
    if (number == 0)
        Ui{this}.picture(frameOf(m_prefix, '0')); // centred on the origin, whatever the alignment
    if (m_alignment < WbxlabelPng_Left || m_alignment > WbxlabelPng_Right) return;

    float x = -(float(digits.size()) - 1) * each.width * int(m_alignment) / 2;
    for (const char digit : digits) {
        Ui{this}.picture(frameOf(m_prefix, digit)).anchor(0, 0).at(x, 0).z(kCharacterZ);
        x += each.width;
    }
}
