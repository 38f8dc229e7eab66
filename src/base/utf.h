#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Reads the character at `at` and moves behind it; behind its first byte only when it is broken.
std::optional<char32_t> readUtf8(std::string_view text, size_t& at);

// UTF-8 to UTF-16 and back, for neighbours that count in 16-bit units. Broken pieces become U+FFFD.
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);

// Chinese and Japanese share thousands of signs, and write many of them differently. Fonts follow this.
inline bool writesJapanese = false;

} // namespace engine
