#pragma once

#include <string>

#include "engine/material.h"

namespace engine {

// A built shader program on the graphics card, for the renderer.
class Program {
public:
    static constexpr int kPlace = 0, kTexture = 1, kColour = 2; // of the attributes

    // 0 when it does not build, with one log line that names it.
    static uint32_t build(const std::string& name, const std::string& vertex, const std::string& fragment);
    // The program that a material names, built for the present context; 0 when there is none.
    static uint32_t of(const Material& material);
    static const char* normalVertex();
    static const char* normalFragment();
    static const char* maskFragment(); // leaves out what has too little alpha
};

} // namespace engine
