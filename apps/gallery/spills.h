#pragma once

#include <string>

// One line for each text on the screen that leaves the screen or its plate, or lies on another text.
// To be called when the picture has been taken: it changes the labels.
std::string findSpills(const std::string& screen);
