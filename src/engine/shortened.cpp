/*
 * Fits text to a room and to the fonts, measuring with the real shaping. shortened() shapes the
 * whole text, takes the starts of its letters as the places where it may be cut, and searches
 * among them for the longest cut that fits. legible() lays out sign by sign and keeps what leaves
 * ink.
 */
#include "engine/shortened.h"

#include <algorithm>
#include <utility>

#include "base/utf.h"
#include "engine/font.h"
#include "engine/font_file.h"
#include "engine/text_lines.h"

namespace engine {

namespace {

// Thai writes some vowels before their consonant, and joined emoji have a sign between them.
bool needsNext(uint32_t sign) {
    return (sign >= 0xe40 && sign <= 0xe44) || sign == 0x200d;
}

// Leaves out glyphs that belong to the one before: joined ones, those without advance, and those
// after a sign that needs its next.
std::vector<size_t> letterStarts(const std::vector<TextLines::Glyph>& glyphs) {
    std::vector<size_t> starts;
    for (size_t i = 0; i < glyphs.size(); ++i) {
        const bool clings = glyphs[i].joined || glyphs[i].advance == 0;
        if (!clings && (i == 0 || !needsNext(glyphs[i - 1].sign))) starts.push_back(glyphs[i].at);
    }
    return starts;
}

// Glyph 0 is the box that stands for what the font lacks.
bool leavesInk(const PlacedGlyph& glyph) {
    hb_glyph_extents_t ink;
    return glyph.index != 0 && hb_font_get_glyph_extents(glyph.file->shaper(), glyph.index, &ink) &&
           ink.width != 0;
}

} // namespace

std::string shortened(std::string_view text, float fontSize, float width, int lines) {
    TextLines row;
    // Refills row with each call. Lines are broken in units of the font size: width 300 at size 30
    // is 10.
    const auto fits = [&](std::string_view shown) {
        row.shape(shown, Font::get("")->files());
        row.breakAt(width / fontSize);
        return int(row.lines().size()) <= lines;
    };
    const auto cutAt = [&](size_t end) {
        const std::string_view kept = text.substr(0, end);
        // Blanks before the dots go: "Hello wor" cut at 6 gives "Hello...". If nothing but blanks
        // is left, the search finds nothing, the sum wraps to 0 and only "..." remains.
        return std::string(kept.substr(0, kept.find_last_not_of(" \n") + 1)) + "...";
    };
    if (fits(text)) return std::string(text);
    // Must come before the search, whose calls of fits() overwrite row.
    const std::vector<size_t> ends = letterStarts(row.glyphs());
    // A binary search, which counts on a longer cut not fitting where a shorter one fails. If not
    // even the first fits, "..." comes back, however narrow the room.
    const auto tooLong = std::ranges::partition_point(ends, [&](size_t end) { return fits(cutAt(end)); });
    return cutAt(tooLong == ends.begin() ? 0 : tooLong[-1]);
}

float widestWord(std::string_view text, const Font& font, float fontSize) {
    float widest = 0;
    for (const std::string_view word : TextLines().words(text))
        widest = std::max(widest, font.measure(word, fontSize).width);
    return widest;
}

std::string legible(std::string_view text) {
    std::string shown;
    TextLayout layout;
    bool gap = false;
    for (size_t at = 0, next = 0; at < text.size(); at = next) {
        readUtf8(text, next);
        const std::string_view sign = text.substr(at, next - at);
        Font::get("")->layOut(sign, 1, {}, layout);
        if (std::ranges::none_of(layout.glyphs, leavesInk)) {
            // The blank is only noted here and written before the next visible sign, so there is
            // none at the start or end. Spaces leave no ink either, so a run of them shrinks to
            // one.
            gap = !shown.empty();
            continue;
        }
        if (std::exchange(gap, false)) shown += ' ';
        shown += sign;
    }
    return shown;
}

} // namespace engine
