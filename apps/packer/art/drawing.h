#pragma once

#include "script.h"

namespace art {

constexpr double kPixelsPerUnit = 0.75;

struct Colour {
    double r = 0, g = 0, b = 0, a = 1;

    Colour light(double share) const;
    Colour dark(double share) const; // richer, not greyer
    Colour faint(double share) const { return {r, g, b, a * share}; }
};

// One layer of a recipe with every name looked up and every number worked out.
struct Layer {
    std::string brush; // empty for a group of layers
    Words words;       // texts, emoji and the outlines of shapes
    std::vector<Colour> colours;
    std::map<std::string, std::vector<double>> numbers;
    std::map<std::string, Colour> inks; // options that take a colour
    std::vector<Layer> layers;          // of a group, from the bottom

    bool has(const std::string& option) const { return numbers.contains(option); }
    // The last of an option's numbers also stands for those after it.
    double number(const std::string& option, double otherwise, size_t index = 0) const;
};

// All that decides a picture's pixels.
struct Drawing {
    double width = 0, height = 0; // units
    Layer layer;
    bool trimmed = false; // the frames of a run lose their empty margins

    int pixelWidth() const;
    int pixelHeight() const;
    std::string key() const; // the same for drawings that look the same
};

// The names that recipes may use. It turns the words of a recipe into a drawing.
struct Vocabulary {
    struct Recipe {
        Words parameters; // NAME or NAME=DEFAULT
        Words layers;
    };

    std::map<std::string, std::string> colours, shapes;
    std::map<std::string, Recipe> recipes;
    std::map<std::string, Line> pictures; // NAME SIZE RECIPE

    // `size` is "116" or "484x180"; `time` runs from 0 to 1 through a run of frames.
    Drawing drawing(const std::string& size, const Words& recipe, double time = 0) const;
    Colour colour(const std::string& word) const;
};

} // namespace art
