#pragma once

#include <cstdint>
#include <string>

namespace rig {

// An answer in which some values have another type. The same seed picks the same ones.
std::string mistype(const std::string& body, uint32_t seed);

} // namespace rig
