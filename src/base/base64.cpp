/*
 * Turns bytes into Base64 text and back, three bytes to four characters, with a reverse table
 * built at compile time.
 */
#include "base/base64.h"

#include <array>
#include <string_view>

namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr std::array<signed char, 256> reversed() {
    std::array<signed char, 256> values{};
    // Marks characters outside the alphabet, "=" included, which is where decoding stops.
    values.fill(-1);
    for (size_t i = 0; i < kAlphabet.size(); ++i)
        values[static_cast<unsigned char>(kAlphabet[i])] = static_cast<signed char>(i);
    return values;
}
constexpr auto kValues = reversed();

} // namespace

std::string base64_encode(const unsigned char* data, unsigned int len) {
    std::string text;
    text.reserve((len + 2) / 3 * 4);
    for (size_t i = 0; i < len; i += 3) {
        const size_t left = len - i;
        // Missing bytes count as zero. "Ma" is 77 and 97, giving the six-bit values 19, 22 and 4,
        // so "TWE" and one "=".
        const unsigned group =
            data[i] << 16 | (left > 1 ? data[i + 1] << 8 : 0) | (left > 2 ? data[i + 2] : 0);
        text += kAlphabet[group >> 18];
        text += kAlphabet[group >> 12 & 63];
        text += left > 1 ? kAlphabet[group >> 6 & 63] : '=';
        text += left > 2 ? kAlphabet[group & 63] : '=';
    }
    return text;
}

std::string base64_decode(const std::string& text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    unsigned pending = 0;
    int bits = 0;
    for (const char character : text) {
        const int value = kValues[static_cast<unsigned char>(character)];
        if (value < 0) break;
        // High bits may run out of the unsigned value; at most the lowest 12 are still needed. For
        // "TWE" two bytes come out, and the 2 bits left over are dropped.
        pending = pending << 6 | value;
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        bytes += static_cast<char>(pending >> bits & 0xff);
    }
    return bytes;
}
