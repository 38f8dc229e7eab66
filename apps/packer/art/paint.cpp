// Puts layers in their places, and applies what any layer may ask for: outline, blur, tint and the like.

#include <algorithm>
#include <cmath>

#include "brushes.h"

namespace art {

namespace {

// Declared early because drawContent() and drawLayer() call each other, once for each level of
// groups.
void drawLayer(const Canvas& parent, const Layer& layer);

// Expects the origin in the middle of the canvas and draws around it. It may leave the scale
// changed, which drawRepeated() undoes for each cell.
void drawContent(const Canvas& canvas, const Layer& layer) {
    if (!layer.brush.empty()) return findBrush(layer.brush)->draw(canvas, layer);
    Canvas inner = canvas;
    if (layer.has("own")) { // another picture keeps its proportions
        inner.w = layer.number("own", 1);
        inner.h = layer.number("own", 1, 1);
        // The smaller ratio makes it fit both ways: a picture of 200x100 in a square of 100 is
        // drawn at 0.5, so 100x50, in the middle.
        const double scale = std::min(canvas.w / inner.w, canvas.h / inner.h);
        cairo_scale(canvas.c, scale, scale);
    }
    for (const Layer& each : layer.layers)
        drawLayer(inner, each);
}

// Goes row by row and moves the origin to the middle of each cell. With repeat=3,2 on 300x200 the
// cells are 100x100, and number 4, in column 1 and row 1, lies at 0, 50. A single number counts
// for both, so repeat=3 gives nine cells.
void drawRepeated(const Canvas& canvas, const Layer& layer) {
    const int columns = std::max(int(layer.number("repeat", 1)), 1);
    const int rows = std::max(int(layer.number("repeat", 1, 1)), 1);
    const Canvas cell{canvas.c, canvas.w / columns, canvas.h / rows};
    for (int i = 0; i < columns * rows; ++i) {
        cairo_save(canvas.c);
        cairo_translate(canvas.c, (i % columns + 0.5) * cell.w - canvas.w / 2,
                        (i / columns + 0.5) * cell.h - canvas.h / 2);
        drawContent(cell, layer);
        // Cairo's save and restore leave the path alone, so what a brush left of it would
        // otherwise join the next cell's.
        cairo_new_path(canvas.c);
        cairo_restore(canvas.c);
    }
}

void soften(const Pixels& pixels, int radius) {
    for (int k = 0; k < 4 && pixels.count() > 0; ++k) {
        std::vector<float> values = pixels.channel(k);
        blur(values, pixels.width, pixels.height, radius);
        for (size_t i = 0; i < values.size(); ++i)
            pixels[i][k] = uint8_t(std::clamp(values[i], 0.0f, 1.0f) * 255 + 0.5f);
    }
}

void drain(const Pixels& pixels, double share) {
    for (size_t i = 0; i < pixels.count(); ++i) {
        uint8_t* const p = pixels[i];
        // The weights belong to blue, green and red, the order of the bytes in a little-endian
        // pixel. They add up to 1, so grey never exceeds the strongest part; alpha, p[3], stays as
        // it is. Bytes 200, 100, 50 give 96.
        const double grey = 0.11 * p[0] + 0.59 * p[1] + 0.3 * p[2];
        for (int k = 0; k < 3; ++k)
            p[k] = uint8_t(std::lerp(double(p[k]), grey, std::clamp(share, 0.0, 1.0)));
    }
}

// Like the margin of a sticker: the layer's own silhouette, moved all around under it.
void addOutline(const Canvas& canvas, Colour colour, double width) {
    constexpr int kDirections = 20;
    // Takes the group that drawLayer() pushed and opens a new one in its place, so that
    // drawLayer() still finds one to pop.
    cairo_pattern_t* const figure = cairo_pop_group(canvas.c);
    cairo_push_group(canvas.c);
    canvas.ink(colour);
    for (int i = 0; i < kDirections; ++i) {
        const double angle = 2 * kPi * i / kDirections;
        cairo_save(canvas.c);
        cairo_translate(canvas.c, width * std::cos(angle), width * std::sin(angle));
        cairo_mask(canvas.c, figure);
        cairo_restore(canvas.c);
    }
    // The figure goes on last and unmoved, covering the inner part of the silhouettes.
    cairo_set_source(canvas.c, figure);
    cairo_paint(canvas.c);
    // The popped pattern is owned here; the context holds its own reference for as long as it
    // needs one.
    cairo_pattern_destroy(figure);
}

// The order matters. The tint comes after the grey, which would drain it, and the outline after
// both, so that it keeps its own colour. The blur comes last and softens the outline too.
void applyEffects(const Canvas& canvas, const Layer& layer) {
    if (layer.has("grey")) drain(Pixels(cairo_get_group_target(canvas.c)), layer.number("grey", 1));
    if (layer.inks.contains("tint")) {
        // ATOP colours only where the layer already has pixels. The operator goes when the group
        // is popped, so it doesn't carry over into the outline.
        cairo_set_operator(canvas.c, CAIRO_OPERATOR_ATOP);
        canvas.ink(layer.inks.at("tint"));
        cairo_paint(canvas.c);
    }
    if (layer.inks.contains("outline"))
        addOutline(canvas, layer.inks.at("outline"), layer.number("thick", canvas.side() * 0.035));
    // The blur is given in units and the radius is half of it in pixels: blur=8 at 0.75 pixels a
    // unit makes 3. Below half a pixel nothing is done.
    const int radius = int(std::lround(layer.number("blur", 0) * canvas.pixelsPerUnit() / 2));
    if (radius > 0) soften(Pixels(cairo_get_group_target(canvas.c)), radius);
}

// When a layer has more than one of these, "inside" wins over "erase", and "erase" over "under".
cairo_operator_t operatorOf(const Layer& layer) {
    if (layer.has("inside")) return CAIRO_OPERATOR_ATOP;
    if (layer.has("erase")) return CAIRO_OPERATOR_DEST_OUT;
    return layer.has("under") ? CAIRO_OPERATOR_DEST_OVER : CAIRO_OPERATOR_OVER;
}

// A layer is drawn apart when something is done to it as a whole, or when its own layers cut each other.
bool drawnApart(const Layer& layer) {
    // Inner layers that cut need a group of their own, or an "erase" would also remove what lies
    // below the whole group.
    const auto cuts = [](const Layer& each) { return operatorOf(each) != CAIRO_OPERATOR_OVER; };
    return layer.number("fade", 1) < 1 || layer.has("blur") || layer.has("grey") || !layer.inks.empty() ||
           cuts(layer) || std::ranges::any_of(layer.layers, cuts);
}

void drawLayer(const Canvas& parent, const Layer& layer) {
    cairo_t* const c = parent.c;
    // A box replaces the parent's size, and "size" then multiplies whichever applies.
    const Canvas canvas{c, layer.number("box", parent.w, 2) * layer.number("size", 1),
                        layer.number("box", parent.h, 3) * layer.number("size", 1, 1)};
    const double fade = layer.number("fade", 1);
    if (canvas.side() < 0.5 || fade <= 0) return;

    cairo_save(c);
    // Without options both come to 0, the parent's middle. A box names its centre from the
    // parent's lower left corner, and "at" adds shares of the parent's size. In a parent of
    // 200x100, box=50,20,40 gives x = -50 and y = -30.
    const double x = layer.number("box", parent.w / 2) + parent.w * (layer.number("at", 0) - 0.5);
    const double y = layer.number("box", parent.h / 2, 1) + parent.h * (layer.number("at", 0, 1) - 0.5);
    // Recipes count upwards and Cairo downwards, hence the minus. What is drawn is flipped first,
    // then turned about its own middle and then moved, so a flip doesn't reverse the turn.
    cairo_translate(c, x, -y);
    cairo_rotate(c, layer.number("turn", 0) * kPi / 180);
    cairo_scale(c, layer.number("flip", 1), layer.number("flip", 1, 1));
    if (drawnApart(layer)) {
        // A brush may reach beyond its box, but the effects needn't visit all of a big picture.
        const double reach = std::max(canvas.w, canvas.h) + 2 * layer.number("blur", 0);
        cairo_rectangle(c, -reach, -reach, 2 * reach, 2 * reach);
        // This must come before the push, since Cairo makes a group only as big as the current
        // clip.
        cairo_clip(c);
        cairo_push_group(c);
        drawRepeated(canvas, layer);
        applyEffects(canvas, layer);
        cairo_pop_group_to_source(c);
        cairo_set_operator(c, operatorOf(layer));
        cairo_paint_with_alpha(c, std::min(fade, 1.0));
    } else {
        drawRepeated(canvas, layer);
    }
    cairo_restore(c);
}

} // namespace

Surface paint(const Drawing& drawing) {
    const int width = drawing.pixelWidth(), height = drawing.pixelHeight();
    Surface surface = makeSurface(width, height);
    const Context c = makeContext(surface);
    cairo_set_line_join(c.get(), CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(c.get(), CAIRO_LINE_CAP_ROUND);
    cairo_translate(c.get(), width / 2.0, height / 2.0);
    // Taken from the rounded pixels and not from kPixelsPerUnit, so the drawing fills the surface
    // exactly: 85 units become 64 pixels, at slightly more than 0.75 each.
    cairo_scale(c.get(), width / drawing.width, height / drawing.height);
    drawContent({c.get(), drawing.width, drawing.height}, drawing.layer);
    // A Cairo context keeps its first error and ignores later drawing, so one check at the end
    // covers all that was drawn on it.
    if (cairo_status(c.get())) throw Error(cairo_status_to_string(cairo_status(c.get())));
    return surface;
}

} // namespace art
