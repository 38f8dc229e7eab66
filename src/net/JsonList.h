#pragma once

#include <string>
#include <vector>

// Texts as one parameter of a request: ["a","b"].
std::string jsonList(const std::vector<std::string>& texts);
