#include "engine/shortened.h"

#include <algorithm>

#include "engine/font.h"
#include "engine/text_lines.h"

namespace engine {

namespace {

// Thai writes some vowels before their consonant, and joined emoji have a sign between them.
bool needsNext(uint32_t sign) {
    return (sign >= 0xe40 && sign <= 0xe44) || sign == 0x200d;
}

std::vector<size_t> letterStarts(const std::vector<TextLines::Glyph>& glyphs) {
    std::vector<size_t> starts;
    for (size_t i = 0; i < glyphs.size(); ++i) {
        const bool clings = glyphs[i].joined || glyphs[i].advance == 0;
        if (!clings && (i == 0 || !needsNext(glyphs[i - 1].sign))) starts.push_back(glyphs[i].at);
    }
    return starts;
}

} // namespace

std::string shortened(std::string_view text, float fontSize, float width, int lines) {
    TextLines row;
    const auto fits = [&](std::string_view shown) {
        row.shape(shown, Font::get("")->files());
        row.breakAt(width / fontSize);
        return int(row.lines().size()) <= lines;
    };
    const auto cutAt = [&](size_t end) {
        const std::string_view kept = text.substr(0, end);
        return std::string(kept.substr(0, kept.find_last_not_of(" \n") + 1)) + "...";
    };
    if (fits(text)) return std::string(text);
    const std::vector<size_t> ends = letterStarts(row.glyphs());
    const auto tooLong = std::ranges::partition_point(ends, [&](size_t end) { return fits(cutAt(end)); });
    return cutAt(tooLong == ends.begin() ? 0 : tooLong[-1]);
}

} // namespace engine
