#include "engine/text_lines.h"

#include <algorithm>

#include <thai/thwbrk.h>

#include "base/files.h"
#include "base/missing.h"
#include "base/utf.h"
#include "engine/font_file.h"

namespace engine {

namespace {

constexpr uint32_t kLineFeed = '\n';

// Reads characters and leaves out broken ones, such as one cut in the middle at the end of a text.
void decode(std::string_view text, std::vector<uint32_t>& signs, std::vector<size_t>& places) {
    signs.clear();
    places.clear();
    for (size_t i = 0; i < text.size();) {
        const size_t start = i;
        const std::optional<char32_t> sign = readUtf8(text, i);
        if (!sign || *sign == '\r') continue;
        signs.push_back(*sign == '\t' ? ' ' : *sign);
        places.push_back(start);
    }
}

bool isBlank(uint32_t sign) {
    return sign == ' ' || sign == 0x3000;
}

// Marks and joiners that must stay in the font of what they are set on.
bool clings(uint32_t sign) {
    return (sign >= 0x300 && sign <= 0x36f) || (sign >= 0x200b && sign <= 0x200f) ||
           (sign >= 0xfe00 && sign <= 0xfe0f) || (sign >= 0x1f3fb && sign <= 0x1f3ff);
}

bool isEmoji(uint32_t sign) {
    return sign >= 0x1f000 && sign <= 0x1fbff;
}

// Chinese, Japanese and full-width signs: a line may end between any two of them.
bool isWide(uint32_t sign) {
    return (sign >= 0x2e80 && sign <= 0x9fff) || (sign >= 0xf900 && sign <= 0xfaff) ||
           (sign >= 0xff00 && sign <= 0xffef) || (sign >= 0x20000 && sign <= 0x3ffff);
}

bool isOneOf(std::u32string_view signs, uint32_t sign) {
    return signs.find(static_cast<char32_t>(sign)) != std::u32string_view::npos;
}

// These never begin a line: closing marks, small kana, what lengthens or repeats the sign before it.
bool closes(uint32_t sign) {
    return isOneOf(U"、。，．・：；！？）］｝」』】〉》〕〗〙”’»…‥—–―～〜·｡､｣･"
                   U"ーぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶゝゞヽヾ゛゜々〻ｰๆฯ"
                   U"%％‰℃)]},.:;!?\"'",
                   sign);
}

// Not even behind a blank, as French and Thai set them.
bool closesBehindBlanks(uint32_t sign) {
    return isOneOf(U"!?:;%»！？ๆฯ", sign);
}

// And these never end one.
bool opens(uint32_t sign) {
    return isOneOf(U"（［｛「『【〈《〔〖〘“‘«￥＄￡([{\"'", sign);
}

bool isThai(uint32_t sign) {
    return sign >= 0xe01 && sign <= 0xe5b;
}

// libthai reads its dictionary from a real file only, and the phone keeps the pack inside the app.
ThBrk* thaiWords() {
    static ThBrk* const words = [] {
        const std::string name = "thbrk.tri", copy = Files::writablePath() + name;
        const std::optional<Bytes> packed = Files::readBytes(name);
        if (!packed) reportMissing("dictionary", name);
        if (packed && Files::readBytes(copy) != packed) Files::write(copy, *packed);
        return th_brk_new(copy.c_str());
    }();
    return words;
}

// The first that has the sign. For Chinese ones the last: those before the Chinese font have Japanese signs.
FontFile* fileFor(uint32_t sign, const std::vector<std::shared_ptr<FontFile>>& files) {
    const bool backwards = isWide(sign) && !writesJapanese;
    for (size_t i = 0; i < files.size(); ++i)
        if (const auto& file = files[backwards ? files.size() - 1 - i : i]; file->has(sign))
            return file.get();
    return files.empty() || isEmoji(sign) ? nullptr : files.front().get(); // which draws a box
}

bool mayEndBetween(uint32_t before, const TextLines::Glyph& after) {
    if (after.joined || isBlank(after.sign) || clings(after.sign) || opens(before)) return false;
    if (isBlank(before)) return !closesBehindBlanks(after.sign);
    return (isWide(before) || isWide(after.sign) || after.startsWord) && !closes(after.sign);
}

} // namespace

TextLines::TextLines()
    : m_buffer(hb_buffer_create()) {}

TextLines::~TextLines() {
    hb_buffer_destroy(m_buffer);
}

void TextLines::shape(std::string_view text, const std::vector<std::shared_ptr<FontFile>>& files) {
    decode(text, m_signs, m_places);
    m_glyphs.clear();
    m_end = 0;
    size_t first = 0;
    FontFile* running = nullptr;
    for (size_t i = 0; i < m_signs.size(); ++i) {
        const uint32_t sign = m_signs[i];
        if (i > first && clings(sign)) continue;
        FontFile* const wanted = sign == kLineFeed ? nullptr : fileFor(sign, files);
        if (wanted != running || sign == kLineFeed) {
            shapeRun(running, first, i);
            first = i;
            running = wanted;
        }
    }
    shapeRun(running, first, m_signs.size());
}

void TextLines::shapeRun(FontFile* file, size_t first, size_t end) {
    constexpr float kGap = 0.5f; // for emoji that no font has, and for all signs when there is no font at all
    if (!file) {
        for (; first < end; ++first) {
            const float advance = m_signs[first] == kLineFeed || clings(m_signs[first]) ? 0 : kGap;
            m_glyphs.push_back({.sign = m_signs[first],
                                .at = m_places[first],
                                .x = m_end,
                                .from = m_end,
                                .advance = advance});
            m_end += advance;
        }
        return;
    }
    hb_buffer_clear_contents(m_buffer);
    hb_buffer_add_codepoints(m_buffer, m_signs.data(), static_cast<int>(m_signs.size()),
                             static_cast<unsigned>(first), static_cast<int>(end - first));
    hb_buffer_guess_segment_properties(m_buffer);
    hb_buffer_set_direction(m_buffer, HB_DIRECTION_LTR);
    hb_shape(file->shaper(), m_buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(m_buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(m_buffer, &count);
    const float unit = file->unit();
    for (unsigned i = 0; i < count; ++i) {
        const bool joined = i > 0 && infos[i].cluster == infos[i - 1].cluster;
        if (joined && infos[i].codepoint == 0) continue; // a mark that the font lacks
        const float advance = static_cast<float>(places[i].x_advance) * unit;
        m_glyphs.push_back({.file = file,
                            .index = infos[i].codepoint,
                            .sign = m_signs[infos[i].cluster],
                            .at = m_places[infos[i].cluster],
                            .x = m_end + static_cast<float>(places[i].x_offset) * unit,
                            .rise = static_cast<float>(places[i].y_offset) * unit,
                            .from = m_end,
                            .advance = advance,
                            .joined = joined});
        m_end += advance;
    }
}

void TextLines::markThaiWords() {
    if (std::ranges::none_of(m_signs, isThai) || !thaiWords()) return;
    const std::wstring text(m_signs.begin(), m_signs.end());
    std::vector<int> starts(text.size());
    starts.resize(th_brk_wc_find_breaks(thaiWords(), text.c_str(), starts.data(), starts.size()));
    for (const size_t start : starts) {
        if (start == 0 || start >= text.size() || !(isThai(m_signs[start]) || isThai(m_signs[start - 1])))
            continue;
        const auto glyph = std::ranges::find(m_glyphs, m_places[start], &Glyph::at);
        if (glyph != m_glyphs.end()) glyph->startsWord = true;
    }
}

std::vector<std::string_view> TextLines::words(std::string_view text) {
    shape(text, {});
    markThaiWords();
    std::vector<std::string_view> words;
    const auto add = [&](std::string_view word) {
        const size_t letters = word.find_last_not_of(' ') + 1;
        if (letters > 0) words.push_back(word.substr(0, letters));
        if (letters < word.size()) words.push_back(word.substr(letters));
    };
    size_t first = 0;
    for (size_t i = 1; i < m_glyphs.size(); ++i) {
        const Glyph &before = m_glyphs[i - 1], &glyph = m_glyphs[i];
        if (before.sign != kLineFeed && !mayEndBetween(before.sign, glyph)) continue;
        add(text.substr(first, glyph.at - first));
        first = glyph.at;
    }
    add(text.substr(first));
    return words;
}

void TextLines::breakAt(float limit) {
    constexpr float kRounding = 0.001f;
    if (limit > 0) markThaiWords();
    m_lines.clear();
    size_t first = 0, lastChance = 0;
    for (size_t i = 0; i < m_glyphs.size(); ++i) {
        const Glyph& glyph = m_glyphs[i];
        if (glyph.sign == kLineFeed) {
            endLine(first, i, false);
            first = lastChance = i + 1;
            continue;
        }
        if (i > first && mayEndBetween(m_glyphs[i - 1].sign, glyph)) lastChance = i;
        const bool full = limit > 0 && glyph.from + glyph.advance - m_glyphs[first].from > limit + kRounding;
        if (!full || i == first || isBlank(glyph.sign) || glyph.joined) continue;
        const size_t next = lastChance > first ? lastChance : i;
        endLine(first, next, true);
        first = lastChance = next;
        i = next; // the glyphs after the break are looked at again; the new line's first stays in any case
    }
    endLine(first, m_glyphs.size(), false);
}

// Blanks at which a line was broken take no part in it.
void TextLines::endLine(size_t first, size_t end, bool wrapped) {
    size_t last = end;
    while (wrapped && last > first && isBlank(m_glyphs[last - 1].sign))
        --last;
    const float start = first < m_glyphs.size() ? m_glyphs[first].from : m_end;
    const float stop = last > first ? m_glyphs[last - 1].from + m_glyphs[last - 1].advance : start;
    m_lines.push_back({first, last, start, stop - start});
}

float TextLines::width() const {
    float widest = 0;
    for (const Line& line : m_lines)
        widest = std::max(widest, line.width);
    return widest;
}

} // namespace engine
