// Shapes and words that look like candy.

#include <algorithm>
#include <cmath>
#include <functional>

#include "brushes.h"

namespace art {

namespace {

// Makes a flat figure look round: its blurred silhouette is taken for a hill, lit from the upper left.
void glaze(const Pixels& pixels, double depth) {
    if (pixels.count() == 0) return;
    const size_t width = size_t(pixels.width);
    const int radius = std::max(1, int(std::lround(depth)));
    std::vector<float> hill = pixels.channel(3);
    blur(hill, pixels.width, pixels.height, radius);
    // Leaves out the first and last rows, so that the neighbours above and below exist.
    for (size_t i = width; i + width < hill.size(); ++i) {
        uint8_t* const p = pixels[i];
        if (!p[3]) continue;
        const float steep = 3.6f * float(radius), alpha = p[3];
        // The slope of the hill as the sideways part of its normal. A wider blur makes a gentler
        // hill, which the factor with the radius makes up for.
        float x = (hill[i - 1] - hill[i + 1]) * steep, y = (hill[i - width] - hill[i + width]) * steep;
        const float z = 1 / std::sqrt(x * x + y * y + 1);
        x *= z;
        y *= z;
        // Zero where the hill is flat (x = y = 0, z = 1), so the middle of a figure keeps its
        // colour. Slopes to the upper left get more, the others less.
        const float lit = -0.25f * x - 0.55f * y + 0.8f * z - 0.8f;
        const float spot = std::clamp((-0.33f * x - 0.50f * y + 0.80f * z - 0.955f) * 32, 0.0f, 0.9f);
        const float bounce = std::pow(std::max(0.0f, 0.25f * x + 0.75f * y + 0.6f * z), 22.0f) * 0.3f;
        for (int k = 0; k < 3; ++k) {
            // Cairo stores colours multiplied by their alpha; this is undone here and done again
            // at the end.
            float v = float(p[k]) / alpha;
            // Light moves the colour towards white, shade deepens it: with lit = -0.5 a value of
            // 0.5 becomes 0.5^1.45 * 0.87, about 0.32.
            v = lit > 0 ? v + (1 - v) * lit * 1.3f : std::pow(v, 1 - 0.9f * lit) * (1 + 0.26f * lit);
            p[k] = uint8_t((v + (1 - v) * std::min(1.0f, spot + bounce)) * alpha);
        }
    }
}

// All in units.
struct Sweet {
    double fat;   // by how much the outline swells, which rounds its corners
    double rim;   // the dark line around it
    double depth; // how far in the rounding reaches
    // Called anew for the shadow, the rim and the body, so it has to lay the same path each time.
    std::function<void()> trace;
};

void addStripes(const Canvas& canvas, double degrees) {
    // Paints only where the group already has the body, so the stripes can't spill over its
    // outline. The operator and the rotation last until the group is popped.
    cairo_set_operator(canvas.c, CAIRO_OPERATOR_ATOP);
    cairo_rotate(canvas.c, degrees * kPi / 180);
    for (int i = -2; i <= 2; ++i)
        cairo_rectangle(canvas.c, -canvas.w, (i * 0.23 - 0.05) * canvas.h, 2 * canvas.w, 0.1 * canvas.h);
    canvas.ink(kWhite);
    cairo_fill(canvas.c);
}

// Shadow, dark rim and glazed body.
void drawSweet(const Canvas& canvas, const Layer& layer, const Sweet& sweet) {
    cairo_t* const c = canvas.c;
    const Colour colour = layer.colours.back();
    const auto fill = [&](double fat) {
        sweet.trace();
        canvas.fillFat(fat);
        cairo_new_path(c);
    };
    // The clip limits the size of the groups below, and so the pixels that glaze() goes through.
    // The margin leaves room for rim, shadow and swelling.
    const double margin = canvas.side() * 0.3 + 3 * sweet.depth;
    cairo_rectangle(c, -canvas.w / 2 - margin, -canvas.h / 2 - margin, canvas.w + 2 * margin,
                    canvas.h + 2 * margin);
    cairo_clip(c);

    // Drawn opaque in a group and then faded as a whole, so that overlapping strokes don't darken
    // the shadow. Popping the group also undoes the shift.
    cairo_push_group(c);
    cairo_translate(c, 0, 1.3 * sweet.rim);
    canvas.ink({kShadow.r, kShadow.g, kShadow.b});
    fill(sweet.fat + 2 * sweet.rim);
    cairo_pop_group_to_source(c);
    cairo_paint_with_alpha(c, kShadow.a);

    canvas.ink(colour.dark(0.72));
    fill(sweet.fat + 2 * sweet.rim);

    // The body gets a group of its own because glaze() takes its shape from the alpha, which must
    // not include the rim or shadow.
    cairo_push_group(c);
    const Colours shaded{colour.light(0.22), colour, colour.dark(0.1)};
    canvas.gradient(0, -canvas.h / 2, 0, canvas.h / 2, layer.colours.size() > 1 ? layer.colours : shaded);
    fill(sweet.fat);
    if (layer.has("stripes")) addStripes(canvas, layer.number("stripes", 0));
    glaze(Pixels(cairo_get_group_target(c)), sweet.depth * canvas.pixelsPerUnit());
    cairo_pop_group_to_source(c);
    cairo_paint(c);
}

} // namespace

void drawGem(const Canvas& canvas, const Layer& layer) {
    const double side = canvas.side();
    drawSweet(canvas, layer,
              {side * layer.number("fat", 0.12), side * 0.026, side * layer.number("depth", 0.1),
               [&] { canvas.trace(layer.words[0]); }});
}

// As high as its box allows, and smaller where it would be too wide.
void drawText(const Canvas& canvas, const Layer& layer) {
    constexpr double kMeasured = 200;
    const char* const text = layer.words[0].c_str();
    cairo_text_extents_t extents;
    canvas.useDisplayFont();
    cairo_set_font_size(canvas.c, kMeasured);
    cairo_text_extents(canvas.c, text, &extents);
    // Width and middle for a font size of 1. In a box of 200 by 100, a text that measures 600 has
    // a width of 3, so the size is the smaller of 85 and 200 / 3.2 = 62.5.
    const double wide = extents.width / kMeasured, middle = extents.x_bearing / kMeasured + wide / 2;
    const double size = std::min(0.85 * canvas.h, canvas.w / (wide + 0.2));
    cairo_set_font_size(canvas.c, size);
    const auto trace = [&] {
        cairo_move_to(canvas.c, -middle * size, size * 0.3);
        cairo_text_path(canvas.c, text);
    };
    // Without a depth the text is a sweet with the default rounding; a depth of 0 asks for flat
    // letters.
    if (layer.number("depth", 1) > 0)
        return drawSweet(canvas, layer, {0, size * 0.065, size * layer.number("depth", 0.03), trace});
    trace();
    canvas.gradient(0, -size / 2, 0, size / 2, layer.colours);
    cairo_fill(canvas.c);
}

} // namespace art
