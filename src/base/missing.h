#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Whoever asks for a resource in vain says so here and goes on with a stand-in: a "picture", "frame",
// "text", "layout" or the like. The log gets one line for each name. From any thread.
void reportMissing(std::string_view kind, std::string_view name);

// What was reported, as "kind name", sorted and each once. Tests of screens expect nothing here.
std::vector<std::string> missingResources();
void forgetMissing();

} // namespace engine
