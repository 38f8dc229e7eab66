/*
 * Converts numbers to text and back without regard to the phone's language, and finds where a
 * UTF-8 text may be cut. The readers return nothing unless the whole text is a number.
 */
#include "base/text_bytes.h"

#include <cerrno>
#include <charconv>
#include <clocale>
#include <cmath>
#include <cstdlib>

namespace engine {

std::optional<int64_t> wholeNumber(std::string_view text) {
    // from_chars knows no plus sign, so one is taken off, but not from "+-5", which would
    // otherwise pass as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

// The phone's standard library has no from_chars for fractions.
std::optional<double> anyNumber(std::string_view text) {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    // strtod would skip leading blanks and read hexadecimal numbers.
    if (text.empty() || text.find_first_of(" \t\n\v\f\rxX") != std::string_view::npos) return std::nullopt;
    const std::string digits(text);
    char* end = nullptr;
    errno = 0;
    const double value = strtod_l(digits.c_str(), &end, plain);
    // ERANGE also comes with tiny values that a double can still hold; these are kept.
    const bool outOfRange = errno == ERANGE && (value == 0 || std::isinf(value));
    if (outOfRange || end != digits.c_str() + digits.size()) return std::nullopt;
    return value;
}

std::string numberText(double value) {
    char text[40];
    // Whole numbers get plain digits, which wholeNumber can read, where to_chars might choose an
    // exponent. The range check comes first because the cast is undefined for huge values.
    const bool whole =
        value > -1e15 && value < 1e15 && value == static_cast<double>(static_cast<int64_t>(value));
    const auto [end, error] = whole ? std::to_chars(text, text + sizeof text, static_cast<int64_t>(value))
                                    : std::to_chars(text, text + sizeof text, value);
    return {text, end};
}

size_t wholeCharacters(std::string_view text, size_t most) {
    if (text.size() <= most) return text.size();
    // Bytes of the form 10xxxxxx continue a character. For "aé", three bytes, and most = 2, the
    // cut falls before such a byte and moves back to 1.
    while (most > 0 && (static_cast<uint8_t>(text[most]) & 0xC0) == 0x80)
        --most;
    return most;
}

} // namespace engine
