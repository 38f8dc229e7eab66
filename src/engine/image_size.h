#pragma once

#include <optional>
#include <string_view>

namespace engine {

struct PixelSize {
    int width, height;
};

// What a picture's file says of itself, without decoding it. Nothing for one that Image::read would refuse at
// sight.
std::optional<PixelSize> measureImage(std::string_view name);

} // namespace engine
