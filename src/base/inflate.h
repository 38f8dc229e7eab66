#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// What a zlib or gzip stream holds; nothing when it is neither, broken or cut short, or holds more than
// `most` bytes: a few kilobytes from outside can unpack to gigabytes.
std::optional<std::string> inflated(std::string_view packed, size_t most = 16 << 20);

} // namespace engine
