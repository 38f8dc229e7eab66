#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// What a zlib or gzip stream holds; nothing when it is neither, broken or cut short.
std::optional<std::string> inflated(std::string_view packed);

} // namespace engine
