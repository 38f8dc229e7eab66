/*
 * Converts text between UTF-8 and UTF-16 one character at a time, by way of a 32-bit code point.
 * toUtf16 draws each one from readUtf8 and splits the large ones into surrogate pairs; toUtf8
 * joins pairs again and hands the result to appendUtf8. Nothing is kept between calls, and broken
 * input does not stop a conversion.
 */
#include "base/utf.h"

#include <cstdint>

namespace engine {

namespace {

constexpr char32_t kBroken = 0xfffd;

bool isSurrogate(char32_t c) {
    return c >= 0xd800 && c < 0xe000;
}

void appendUtf8(std::string& out, char32_t c) {
    if (c < 0x80) {
        out += static_cast<char>(c);
        return;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    static constexpr uint8_t lead[] = {0, 0xc0, 0xe0, 0xf0};
    // For U+20AC `more` is 2: the lead byte is 0xe0 | 2 = 0xe2, then the loop adds 0x82 and 0xac.
    out += static_cast<char>(lead[more] | c >> 6 * more);
    for (int i = more - 1; i >= 0; --i)
        out += static_cast<char>(0x80 | (c >> 6 * i & 0x3f));
}

} // namespace

// `at` must lie inside the text. It passes the following bytes only after the last check, so after
// a failure the next call tries the second byte as a start.
std::optional<char32_t> readUtf8(std::string_view text, size_t& at) {
    const auto first = static_cast<uint8_t>(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    if (first < 0xc2 || first > 0xf4 || at + more > text.size()) return std::nullopt;
    char32_t c = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        const auto byte = static_cast<uint8_t>(text[at + i]);
        if ((byte & 0xc0) != 0x80) return std::nullopt;
        c = c << 6 | (byte & 0x3f);
    }
    static constexpr char32_t lowest[] = {0, 0x80, 0x800, 0x10000};
    // Refuses spellings longer than needed: E0 80 80 gives 0, below the 0x800 where three bytes
    // begin.
    if (c < lowest[more] || c > 0x10ffff || isSurrogate(c)) return std::nullopt;
    at += more;
    return c;
}

std::u16string toUtf16(std::string_view text) {
    std::u16string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t c = readUtf8(text, at).value_or(kBroken);
        if (c < 0x10000) {
            out += static_cast<char16_t>(c);
        } else {
            // 0xd7c0 is 0xd800 less 0x10000 >> 10. U+1F600 becomes 0xd7c0 + 0x7d = 0xd83d and
            // 0xdc00 + 0x200 = 0xde00.
            out += static_cast<char16_t>(0xd7c0 + (c >> 10));
            out += static_cast<char16_t>(0xdc00 + (c & 0x3ff));
        }
    }
    return out;
}

std::string toUtf8(std::u16string_view text) {
    std::string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size(); ++at) {
        char32_t c = text[at];
        const bool pair = c >= 0xd800 && c < 0xdc00 && at + 1 < text.size() && text[at + 1] >= 0xdc00 &&
                          text[at + 1] < 0xe000;
        // Takes the second half along, so the loop doesn't meet it again. A half without its
        // partner stays a surrogate and is replaced below.
        if (pair) c = ((c - 0xd7c0) << 10) + (text[++at] - 0xdc00);
        appendUtf8(out, isSurrogate(c) ? kBroken : c);
    }
    return out;
}

} // namespace engine
