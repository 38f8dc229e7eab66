#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Between numbers and their texts, the same in every language of the phone.
std::optional<int64_t> wholeNumber(std::string_view text); // the whole text must be one, sign allowed
std::optional<double> anyNumber(std::string_view text);
std::string numberText(double value); // the shortest text that reads back as the same number

// How many bytes of a UTF-8 text fit into `most` without cutting a character.
size_t wholeCharacters(std::string_view text, size_t most);

} // namespace engine
