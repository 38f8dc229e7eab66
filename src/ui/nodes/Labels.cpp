// Labels in the current language.

#include <algorithm>
#include <cmath>

#include "base/missing.h"
#include "core/text/Text.h"
#include "engine/label.h"
#include "engine/widgets/button.h"
#include "gamedata/Switches.h"
#include "ui/UiUtils.h"
#include "ui/nodes/GameLabel.h"
#include "ui/nodes/Lettering.h"
#include "ui/nodes/WbxButton.h"

using engine::Label;
using ui::Text;
using ui::TextField;
using ui::TextStyle;

// languageScale() looks languages up with at(), which throws for one that has no entry, so a new
// language needs its line here.
const std::map<UiUtils::Language, float> UiUtils::fontScale = {
    {Language{}, 1}, {EN, 1},    {ZH_CN, 1}, {TW, 1},    {ES, 0.8f}, {FR, 0.8f},
    {PT, 0.8f},      {IT, 0.8f}, {DE, 0.8f}, {JP, 0.8f}, {TH, 1}};

namespace {

// Line heights and shadows are given for pictures of half a pixel to the unit.
constexpr double kToPictureScale = AUTORES_SCALE / 0.5;
constexpr float kWidestButtonTitle = 0.8f; // of its button
constexpr float kLowestLine = 1.1f;        // of the letters' size: the game's own are tall, and have edges

// The two languages whose signs the game's own fonts have.
bool hasOwnFonts() {
    return UiUtils::CurLanguage == UiUtils::EN || UiUtils::CurLanguage == UiUtils::ZH_CN;
}

// The comparison relies on the order of the enum: any language whose value lies from ES to DE gets
// capitals.
bool wantsCapitals(std::string_view font) {
    return font == Font_TTF_INSANIBU && UiUtils::CurLanguage >= UiUtils::ES &&
           UiUtils::CurLanguage <= UiUtils::DE;
}

} // namespace

// Also the letters of Western Europe, of two bytes each. Those with accents begin with one byte, and the
// second ones of small letter and capital lie as far apart as "a" and "A".
std::string ui::inCapitals(std::string_view text) {
    // "é" is C3 A9, and 0x20 less in the second byte gives C3 89, "É". The division sign lies in
    // the same range but is no letter: it would turn into a multiplication sign. The range ends
    // before "ÿ", whose capital lies elsewhere.
    constexpr uint8_t kLead = 0xC3, kFirstSmall = 0xA0, kLastSmall = 0xBE, kDivisionSign = 0xB7;
    std::string capitals = dk::String2Upper(std::string(text));
    // Each pair of neighbouring bytes is looked at. Every replacement is as long as what it
    // replaces, two bytes for two, so the size and the index stay right.
    for (size_t i = 1; i < capitals.size(); ++i) {
        const std::string_view letter(&capitals[i - 1], 2);
        const uint8_t lead = letter[0], byte = letter[1];
        if (letter == "ß")
            capitals.replace(i - 1, 2, "SS");
        else if (letter == "œ")
            capitals.replace(i - 1, 2, "Œ");
        else if (lead == kLead && byte >= kFirstSmall && byte <= kLastSmall && byte != kDivisionSign)
            capitals[i] = char(byte - ('a' - 'A'));
    }
    return capitals;
}

float ui::languageScale() {
    return UiUtils::fontScale.at(static_cast<UiUtils::Language>(UiUtils::CurLanguage));
}

// An empty name stays empty, which updateLabel takes as "keep the font". A font other than the
// game's two becomes Arial in every language. Under ZH_CN both of the game's fonts become
// Font_TTF_FZCY.
std::string_view ui::fontFor(std::string_view asked) {
    if (asked.empty()) return asked;
    if (!hasOwnFonts() || (asked != Font_TTF_INSANIBU && asked != Font_TTF_FZCY)) return Font_SYS_ArialBoldMT;
    return UiUtils::CurLanguage == UiUtils::ZH_CN ? Font_TTF_FZCY : asked;
}

// The font must be the one asked for, not what fontFor() made of it. In Spanish fontFor() turns
// Font_TTF_INSANIBU into Arial, and wantsCapitals() would no longer recognise it.
std::string ui::shownText(const Text& text, std::string_view font) {
    std::string shown = text.isKey ? ui::translated(text.value) : text.value;
    if (text.isKey && shown.empty() && Switch_Game_Test) shown = "empty str";
    // Texts hold a line break as a backslash and an "n". This has to come before the capitals,
    // since "\N" would not be found.
    shown = UiUtils::replaceString(shown, "\\n", "\n");
    return wantsCapitals(font) ? inCapitals(shown) : shown;
}

// A key that isn't in the table is reported and gives an empty text; an empty key gives the same
// without a report.
std::string ui::translated(std::string_view key) {
    const auto found = DataMultiLanguage.find(std::string(key));
    if (found != DataMultiLanguage.end()) return found->second.text;
    if (!key.empty()) engine::reportMissing("text", key);
    return {};
}

// Without the mark as a key, shownText() takes the value as it is and doesn't look it up.
Text ui::plain(std::string_view text) {
    Text result{std::string(text)};
    result.isKey = false;
    return result;
}

Text ui::plain(int number) {
    return plain(std::to_string(number));
}

// Red is in the highest byte and opacity in the lowest: 0xFF8000FF gives 255, 128, 0, 255.
Color4B UiUtils::int32ToColor4B(uint32_t rgba) {
    return {uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)};
}

Label* UiUtils::createLabel(const Text& text, const TextStyle& style) {
    auto* label = engine::make<GameLabel>();
    updateLabel(label, text, style);
    return label;
}

void UiUtils::updateLabel(Label* label, const Text& text, const TextStyle& style) {
    const std::string_view asked = style.font;
    // The scale depends on the font asked for, not on the one shown. In Spanish a size of 30
    // becomes 24 for Font_TTF_INSANIBU, though that is shown in Arial, but stays 30 where Arial
    // itself was asked for.
    const float size = style.size * (asked == Font_SYS_ArialBoldMT ? 1 : ui::languageScale());
    // A GameLabel gets the name as asked for, while another label gets the font already chosen for
    // the current language. For the latter an empty name changes the size only.
    if (auto* own = dynamic_cast<GameLabel*>(label))
        own->setLetters(asked, size, wantsCapitals(asked));
    else if (asked.empty())
        label->setFontSize(size);
    else
        label->setFont(ui::fontFor(asked), size);
    label->setString(ui::shownText(text, asked));
    label->setTextColor(int32ToColor4B(style.color));
    label->setOutline(int32ToColor4B(style.outline.color), style.outline.width);
    // Only the vertical offset is converted. With an AUTORES_SCALE of 0.5 the picture scale is 1,
    // and a y of 6 becomes 2.
    const Vec2 offset{style.shadow.x, static_cast<float>(style.shadow.y / kToPictureScale / 3)};
    label->setShadow(int32ToColor4B(style.shadow.color), offset, style.shadow.blur);
}

Label* UiUtils::createTextField(const Text& text, const TextStyle& style, const TextField& field) {
    auto* label = engine::make<GameLabel>();
    updateTextField(label, text, style, field);
    return label;
}

void UiUtils::updateTextField(Label* label, const Text& text, const TextStyle& style,
                              const TextField& field) {
    // The box comes first: a label without a text has nothing to lay out twice.
    const bool ownHeight = *style.font && hasOwnFonts();
    label->setAlign(field.hAlignment, field.vAlignment);
    const auto given = static_cast<float>(std::trunc(field.lineHeight * kToPictureScale));
    // A size of 40 gets lines of at least 44, whatever was given. The size needs no language scale
    // here, because it is 1 in both languages that get this far. Elsewhere 0 is passed on instead
    // of a height.
    const float lineHeight = ownHeight ? std::max(given, kLowestLine * style.size) : 0;
    if (auto* own = dynamic_cast<GameLabel*>(label)) {
        own->setField(field.dimensions, lineHeight);
    } else {
        label->setBox(field.dimensions);
        label->setLineHeight(lineHeight);
    }
    updateLabel(label, text, style);
}

// One picture serves all three states of the button.
engine::Button* UiUtils::createButton(const std::string& image, Vec2 titlePosition, const Text& text,
                                      const TextStyle& style) {
    auto* button = engine::make<engine::Button>(engine::Button::Pictures::fromFrames(image, image, image));
    addButtonTitle(button, titlePosition, text, style);
    return button;
}

WbxButton* UiUtils::createWbxButton(const std::string& image, Vec2 titlePosition, const Text& text,
                                    const TextStyle& style) {
    WbxButton* button = WbxButton::create(image);
    addButtonTitle(button, titlePosition, text, style);
    return button;
}

// The button needs its content size before this call, because the title is measured against it. On
// a button 200 wide a title may take 160, so one of 240 is scaled to two thirds. A narrower title
// keeps its scale.
Label* UiUtils::addButtonTitle(Node* button, Vec2 position, const Text& text, const TextStyle& style) {
    Label* title = createLabel(text, style);
    button->add(title, 0, ButtonTitle);
    title->setPosition(position);
    title->setAlign(ui::Align::Centre);
    const float widest = kWidestButtonTitle * button->contentSize().width, width = title->contentSize().width;
    if (width > widest) title->setScale(widest / width);
    return title;
}
