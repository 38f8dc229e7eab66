// Filling texts in, and cutting them.

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/clock.h"
#include "core/text/Text.h"
#include "engine/shortened.h"
#include "gamedata/Switches.h"
#include "ui/UiUtils.h"

namespace {

constexpr size_t kIdeographBytes = 3; // and more: signs that need no blank between them

// Where the character that begins at `at` ends.
size_t characterEnd(const std::string& text, size_t at) {
    // In UTF-8 each byte of a character after its first has the form 10xxxxxx.
    const auto continues = [&](size_t i) { return i < text.size() && (text[i] & 0xC0) == 0x80; };
    size_t end = at + 1;
    while ((text[at] & 0x80) && continues(end))
        ++end;
    return end;
}

// The first end of a character at or after `least` bytes, or the text's end: among three-byte
// characters, 4 gives 6.
size_t boundaryFrom(const std::string& text, size_t least) {
    size_t at = 0;
    while (at < least && at < text.size())
        at = characterEnd(text, at);
    return at;
}

// A word takes the blanks behind it along: "go  on" ends its first word at 4. Letters directly
// before an ideograph go with it. Blanks that end the text give npos.
size_t wordEnd(const std::string& text, size_t at) {
    while (at < text.size()) {
        const size_t end = characterEnd(text, at);
        if (end - at >= kIdeographBytes) return end;
        if (text[end] == ' ') return text.find_first_not_of(' ', end);
        at = end;
    }
    return at;
}

} // namespace

std::string ui::fillIn(std::string_view format, std::initializer_list<FormatValue> values) {
    std::string result;
    const FormatValue* value = values.begin();
    for (size_t at = 0; at < format.size(); ++at) {
        if (format[at] != '%') {
            result += format[at];
            continue;
        }
        if (at + 1 == format.size() || (format[at + 1] & 0x80)) continue; // leaves a wide character whole
        const char directive = format[++at];
        if ((directive != 'd' && directive != 's') || value == values.end()) continue;
        // A value of the wrong kind is used up without being shown, so the later ones keep their
        // places: "%d %s" with the texts "a" and "b" gives " b".
        if (value->directive == directive) result += value->text;
        ++value;
    }
    return result;
}

std::string UiUtils::replaceString(const std::string& source, const std::string& from,
                                   const std::string& to) {
    if (source.find(from) == std::string::npos) return source;
    std::vector<std::string> pieces;
    dk::split(source, pieces, from);
    std::string result;
    for (size_t i = 0; i < pieces.size(); ++i)
        result += (i > 0 ? to : "") + pieces[i];
    return result;
}

std::string UiUtils::strTransTime(const std::string& hours) {
    constexpr double kMostHours = 500'000; // what an int holds in seconds
    const double given = std::atof(hours.c_str());
    // 500,000 hours are 1.8 billion seconds, just within an int. More than that counts as 0, as
    // does a text that is no number.
    const int seconds = std::abs(given) < kMostHours ? static_cast<int>(given * 3600) : 0;
    // Minutes are rounded up, so "0.01", which is 36 seconds, shows as 1m and not as 0h.
    const int h = seconds / 3600, m = static_cast<int>(std::ceil(seconds % 3600 / 60.0));
    if (m == 0) return ui::filled("%dh", h);
    return h == 0 ? ui::filled("%dm", m) : ui::filled("%dh%dm", h, m);
}

std::string UiUtils::chineseStringSubstr(const std::string& text, size_t start, size_t end) {
    // Both limits count bytes and move up to the end of a character, so none is cut in two. An
    // empty range gives the whole text.
    const size_t from = boundaryFrom(text, start), to = boundaryFrom(text, end);
    return from < to ? text.substr(from, to - from) : text;
}

std::string UiUtils::clippingString(const std::string& text, size_t budget) {
    // The budget may be passed by the rest of one character, and the dots come on top. A budget of
    // 0 keeps everything.
    const std::string kept = chineseStringSubstr(text, 0, budget);
    return kept.size() < text.size() ? kept + "..." : kept;
}

std::string UiUtils::clippingOneWord(const std::string& text, int pos, int& next) {
    // A `pos` behind the end gives an empty word and -1. Passing `next` back in until it is -1
    // walks through the text.
    const size_t start = std::min(static_cast<size_t>(pos), text.size()), end = wordEnd(text, start);
    next = end < text.size() ? static_cast<int>(end) : -1;
    return text.substr(start, end - start);
}

std::string UiUtils::transPetName(const std::string& name) {
    const std::string shown = engine::legible(name);
    return shown.empty() ? ui::translated("popup_option_default") : shown;
}

void UiUtils::printNow(const std::string& tag) {
    if (!Switch_Game_Test) return;
    const int64_t now = engine::Clock::nowMs();
    // Seconds, then the rest in microseconds: 5250 ms prints as 5--250000.
    engine::logLine("===nowTime %s: %ld--%d", tag.c_str(), long(now / 1000), int(now % 1000 * 1000));
}
