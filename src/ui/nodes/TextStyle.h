#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/names.h"
#include "engine/font.h"
#include "ui/nodes/ScreenScale.h"

inline constexpr char Font_TTF_INSANIBU[] = "INSANIBU.TTF";
inline constexpr char Font_TTF_FZCY[] = "Font_FZCY.ttf";
inline constexpr char Font_SYS_ArialBoldMT[] = "Arial-BoldMT";
inline constexpr char Font_SYS_HelveticaBold[] = "Helvetica-Bold";

namespace ui {

using engine::Align;

// What a label says. A string given for it is a KEY of the language's texts; plain() is shown as it stands.
struct Text {
    Text() = default;
    Text(const char* key)
        : value(key) {}
    Text(std::string key)
        : value(std::move(key)) {}

    std::string value;
    bool isKey = true;
};

// How a label looks. Colours are 0xRRGGBBAA. Font and size are those for English; the language has its say.
//     constexpr TextStyle kDay{.size = 50, .color = 0xAA3100FF, .outline{0x561100FF, 5}, .shadow{0x814A35C0,
//     -5}};
struct TextStyle {
    struct Outline {
        uint32_t color;
        int width;
    };
    struct Shadow {
        uint32_t color;
        float y, x = 0;
        int blur = 1;
    };

    const char* font = Font_TTF_INSANIBU;
    int size = 40;
    uint32_t color = 0xFFFFFFFF;
    Outline outline{0, 0};
    Shadow shadow{0, 0, 0, 1};

    constexpr TextStyle in(const char* other) const { return {other, size, color, outline, shadow}; }
    constexpr TextStyle sized(int other) const { return {font, other, color, outline, shadow}; }
    constexpr TextStyle colored(uint32_t other) const { return {font, size, other, outline, shadow}; }
    constexpr TextStyle outlined(uint32_t by, int width) const {
        return {font, size, color, {by, width}, shadow};
    }
    constexpr TextStyle shadowed(uint32_t by, float y) const {
        return {font, size, color, outline, {by, y, 0, 1}};
    }
    // Outline and shadow in one colour.
    constexpr TextStyle edged(uint32_t by, int width, float y) const {
        return outlined(by, width).shadowed(by, y);
    }
};

inline constexpr TextStyle kTitle{
    .size = 85, .color = 0xFDF0E3FF, .outline{0x561100FF, 5}, .shadow{0x814A35C0, -1}};
inline constexpr TextStyle kButtonText{.size = 70, .color = 0xFFFCD5FF, .outline{0x00000097, 5}};
inline constexpr TextStyle kBody{.color = 0x922A08FF}; // on cream
inline constexpr TextStyle kTimeText = TextStyle{.size = 88, .color = 0xFEFABEFF}.edged(0x692B2BFF, 5, -5);

// The box of a text that wraps. A line is one and a half times `lineHeight` high, and never lower than its
// letters need; 0 leaves it to the font.
struct TextField {
    Size dimensions;
    int lineHeight = 0;
    Align hAlignment = Align::Centre, vAlignment = Align::Centre;
};

// A value for "%d" (a whole number) or "%s" (a text).
struct FormatValue {
    template <class T>
        requires std::is_integral_v<T> || std::is_enum_v<T>
    FormatValue(T number)
        : text(std::to_string(static_cast<long long>(number)))
        , directive('d') {}
    FormatValue(std::string_view given)
        : text(given) {}

    std::string text;
    char directive = 's';
};
std::string fillIn(std::string_view format, std::initializer_list<FormatValue> values);

// filled("star_%d.png", 2). Knows "%d" and "%s"; any other directive, and one without its value, vanishes.
template <class... Values>
std::string filled(std::string_view format, const Values&... values) {
    return fillIn(format, {FormatValue(values)...});
}

// A key, translated; with values, the translation is their format.
std::string translated(std::string_view key);
template <class First, class... Rest>
std::string translated(std::string_view key, const First& first, const Rest&... rest) {
    return filled(translated(key), first, rest...);
}

// plain(name), plain(12), plain("Lv.%d", level), plain(translated("days_left", days))
Text plain(std::string_view text);
Text plain(int number);
template <class First, class... Rest>
Text plain(std::string_view format, const First& first, const Rest&... rest) {
    return plain(filled(format, first, rest...));
}

} // namespace ui
