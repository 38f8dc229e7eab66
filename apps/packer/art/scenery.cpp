// Skies, hills and what lies about on them.

#include <cmath>

#include "brushes.h"

namespace art {

namespace {

int seedOf(const Layer& layer) {
    // Seeds lie a thousand apart, so the small offsets added for single clouds or emoji don't run
    // into those of the next seed.
    return 1000 * int(layer.number("seed", 0));
}

void clouds(const Canvas& canvas, Colour colour, int count, int seed) {
    for (int i = 0; i < count; ++i) {
        // Steps of 0.38 of the width, wrapped around, keep neighbours in height apart sideways:
        // from 0 they go to 0.38, 0.76 and 0.14. The heights are spaced evenly instead.
        const double x = (std::fmod(i * 0.38 + scatter(seed), 1) - 0.5) * canvas.w;
        const double y = ((i + 0.5) / count - 0.5) * canvas.h;
        const double r = canvas.w * (0.04 + 0.03 * scatter(seed + i + 1));
        canvas.rounded(x - 2.2 * r, y, x + 2.2 * r, y + 1.1 * r, r);
        canvas.rounded(x - 1.4 * r, y - 0.6 * r, x, y + 0.8 * r, r);
        canvas.rounded(x - 0.6 * r, y - r, x + 1.3 * r, y + 0.9 * r, r);
        // The three bodies are one path with one fill, so a translucent colour doesn't get denser
        // where they overlap.
        canvas.ink(colour);
        cairo_fill(canvas.c);
    }
}

// Rows of hills from `horizon` (0 is the bottom, 1 the top) down, paler with distance.
void hills(const Canvas& canvas, const Layer& layer, Colour ground, double horizon) {
    constexpr int kSteps = 120;
    const int rows = int(layer.number("rows", 5)), each = int(layer.number("count", 4)), seed = seedOf(layer);
    const double rowHeight = canvas.h * horizon / rows;
    for (int row = 0; row < rows; ++row) {
        // Rows run from the farthest to the nearest, and each covers the lower part of the one
        // before. On a height of 100 with the horizon at 0.46 and five rows, the levels start at
        // 4, just below the middle, and end at 40.8. `near` grows from 0.2 to 1.
        const double near = (row + 1.0) / rows, level = canvas.h * (0.5 - horizon) + row * rowHeight;
        const auto top = [&](double x) {
            // Nearer rows have longer waves, and row * 2.3 shifts them so that crests don't line
            // up.
            return level + 0.3 * rowHeight * std::sin(x / canvas.w * (7.6 - 3 * near) + row * 2.3 + seed);
        };
        cairo_move_to(canvas.c, -canvas.w / 2, canvas.h / 2);
        for (int step = 0; step <= kSteps; ++step) {
            const double x = canvas.w * (double(step) / kSteps - 0.5);
            cairo_line_to(canvas.c, x, top(x));
        }
        // Each row reaches down to the bottom of the canvas, so no gap can open between two waves;
        // the fill closes the path.
        cairo_line_to(canvas.c, canvas.w / 2, canvas.h / 2);
        const Colour colour = ground.light(0.6 * (1 - near));
        // Starts a little above the highest crest, which rises 0.3 of a row over its level.
        canvas.gradient(0, level - 0.35 * rowHeight, 0, level + 1.45 * rowHeight,
                        {colour.light(0.3), colour.dark(0.1)});
        cairo_fill(canvas.c);
        for (int i = 0; i < each && !layer.words.empty(); ++i) {
            const double x = ((i + 0.2 + 0.6 * scatter(seed + row * 9 + i)) / each - 0.5) * canvas.w;
            const double side = canvas.w * layer.number("bit", 0.1) * (0.5 + 0.5 * near);
            // Starting at `row` keeps the rows from all beginning with the same emoji.
            canvas.emoji(layer.words[size_t(row + i) % layer.words.size()], x, top(x) - side * 0.25, side);
        }
    }
}

} // namespace

void drawScene(const Canvas& canvas, const Layer& layer) {
    const Colour sky = layer.colours[0];
    const double horizon = layer.number("horizon", 0.46);
    cairo_rectangle(canvas.c, -canvas.w / 2, -canvas.h / 2, canvas.w, canvas.h);
    // Emoji and waves may reach past the edges, and this keeps the scene within its own box.
    cairo_clip(canvas.c);
    // The sky ends a tenth of the height below the horizon, so the troughs of the farthest hills
    // show no gap.
    canvas.gradient(0, -canvas.h / 2, 0, canvas.h * (0.6 - horizon),
                    {sky.dark(0.1), sky.light(0.4), sky.light(0.85)});
    cairo_paint(canvas.c);
    // Moves the origin to the middle of the sky, as clouds() spreads them about it. With a height
    // of 100 and the horizon at 0.46, the sky is 54 high and centred at -23, from -50 to 4. The
    // second translation takes this back for the hills.
    cairo_translate(canvas.c, 0, -canvas.h * horizon / 2);
    // Clouds have an option of their own here because "count" already sets the emoji on each row
    // of hills.
    clouds({canvas.c, canvas.w, canvas.h * (1 - horizon)}, kWhite.faint(0.7), int(layer.number("clouds", 7)),
           seedOf(layer));
    cairo_translate(canvas.c, 0, canvas.h * horizon / 2);
    hills(canvas, layer, layer.colours[1], horizon);
}

void drawClouds(const Canvas& canvas, const Layer& layer) {
    clouds(canvas, layer.colours[0], int(layer.number("count", 7)), seedOf(layer));
}

void drawHills(const Canvas& canvas, const Layer& layer) {
    hills(canvas, layer, layer.colours[0], 0.85);
}

// One emoji somewhere in each cell of a grid, so that they neither clump nor line up.
void drawStrewn(const Canvas& canvas, const Layer& layer) {
    const int count = int(layer.number("count", 12)), seed = seedOf(layer);
    // Chosen to make the cells about square: 12 on 400x300 gives 4 columns, and then 3 rows. The
    // rows are rounded up, so the last may be partly empty.
    const int columns = std::max(1, int(std::lround(std::sqrt(count * canvas.w / canvas.h))));
    const int rows = (count + columns - 1) / columns;
    const double side = canvas.side() * layer.number("bit", 0.15);
    for (int i = 0; i < count; ++i) {
        // Four chances for each emoji, for x, y, tilt and size, hence the step of 4 between their
        // seeds.
        const auto chance = [&](int which) { return scatter(seed + 4 * i + which); };
        cairo_save(canvas.c);
        // With chances between 0 and 1 the middle stays 0.15 of a cell away from the cell's edges.
        cairo_translate(canvas.c, ((i % columns + 0.15 + 0.7 * chance(0)) / columns - 0.5) * canvas.w,
                        ((i / columns + 0.15 + 0.7 * chance(1)) / rows - 0.5) * canvas.h);
        cairo_rotate(canvas.c, (2 * chance(2) - 1) * layer.number("tilt", 25) * kPi / 180);
        canvas.emoji(layer.words[size_t(i) % layer.words.size()], 0, 0, side * (0.75 + 0.25 * chance(3)));
        cairo_restore(canvas.c);
    }
}

} // namespace art
