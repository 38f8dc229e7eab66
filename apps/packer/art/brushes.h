#pragma once

#include "canvas.h"

namespace art {

// A way to draw one layer into its box.
struct Brush {
    // A letter for each argument: C a colour, S a shape, W any word. A small one stands for any number.
    const char* arguments;
    const char* usage;
    const char* options; // its own, parted by blanks
    void (*draw)(const Canvas& canvas, const Layer& layer);
};

const Brush* findBrush(const std::string& name); // null when there is none

// What is round and sugared: sweets.cpp
void drawGem(const Canvas& canvas, const Layer& layer);
void drawText(const Canvas& canvas, const Layer& layer);

// Backgrounds: scenery.cpp
void drawScene(const Canvas& canvas, const Layer& layer);
void drawClouds(const Canvas& canvas, const Layer& layer);
void drawHills(const Canvas& canvas, const Layer& layer);
void drawStrewn(const Canvas& canvas, const Layer& layer);

} // namespace art
