#pragma once

#include <string>
#include <string_view>

namespace engine {

// UTF-8 to UTF-16 and back, for neighbours that count in 16-bit units. Broken pieces become U+FFFD.
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);

} // namespace engine
