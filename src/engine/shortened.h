#pragma once

#include <string>
#include <string_view>

namespace engine {

class Font;

// As much of a text as fits into so many lines of this width, in the pack's bold sans; "..." stands for the
// rest. A letter stays whole, with all that is set on it.
std::string shortened(std::string_view text, float fontSize, float width, int lines = 1);

// The narrowest line that cuts no word.
float widestWord(std::string_view text, const Font& font, float fontSize);

// What the pack's fonts can draw of a text. A blank stands for what they can't, such as emoji.
std::string legible(std::string_view text);

} // namespace engine
