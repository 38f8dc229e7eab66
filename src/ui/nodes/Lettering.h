#pragma once

#include "ui/nodes/TextStyle.h"

// What the current language makes of a font and of a text, for those who build no label from them.
namespace ui {

std::string_view fontFor(std::string_view asked);
float languageScale(); // of the letters' size
std::string shownText(const Text& text, std::string_view askedFont);
std::string inCapitals(std::string_view text);

} // namespace ui
