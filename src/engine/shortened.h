#pragma once

#include <string>
#include <string_view>

namespace engine {

// As much of a text as fits into so many lines of this width, in the pack's bold sans; "..." stands for the
// rest. A letter stays whole, with all that is set on it.
std::string shortened(std::string_view text, float fontSize, float width, int lines = 1);

} // namespace engine
