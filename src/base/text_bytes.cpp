#include "base/text_bytes.h"

#include <charconv>

namespace engine {

namespace {

template <class T>
std::optional<T> readWhole(std::string_view text) {
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

} // namespace

std::optional<int64_t> wholeNumber(std::string_view text) {
    return readWhole<int64_t>(text);
}

std::optional<double> anyNumber(std::string_view text) {
    return readWhole<double>(text);
}

std::string numberText(double value) {
    char text[40];
    const bool whole =
        value > -1e15 && value < 1e15 && value == static_cast<double>(static_cast<int64_t>(value));
    const auto [end, error] = whole ? std::to_chars(text, text + sizeof text, static_cast<int64_t>(value))
                                    : std::to_chars(text, text + sizeof text, value);
    return {text, end};
}

size_t wholeCharacters(std::string_view text, size_t most) {
    if (text.size() <= most) return text.size();
    while (most > 0 && (static_cast<uint8_t>(text[most]) & 0xC0) == 0x80)
        --most;
    return most;
}

} // namespace engine
