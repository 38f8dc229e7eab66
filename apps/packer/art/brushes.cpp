// The table of brushes, and those that make boxes and lights.

#include "brushes.h"

#include <cmath>

namespace art {

namespace {

// Downwards, or from left to right with across=1.
void inkGradient(const Canvas& canvas, const Layer& layer) {
    const double x = layer.has("across") ? canvas.w / 2 : 0, y = layer.has("across") ? 0 : canvas.h / 2;
    canvas.gradient(-x, -y, x, y, layer.colours);
}

// Works on the path that the caller has just made, and uses it up.
void fillOrStroke(const Canvas& canvas, const Layer& layer) {
    inkGradient(canvas, layer);
    if (!layer.has("line")) return cairo_fill(canvas.c);
    const double dash = layer.number("dash", 0);
    // One length serves for dashes and gaps alike. A length of 0 must not get here, because cairo
    // treats a pattern of nothing but zeros as an error.
    if (dash > 0) cairo_set_dash(canvas.c, &dash, 1, 0);
    cairo_set_line_width(canvas.c, layer.number("line", 0));
    cairo_stroke(canvas.c);
}

void drawFigure(const Canvas& canvas, const Layer& layer) {
    canvas.trace(layer.words[0]);
    fillOrStroke(canvas, layer);
}

void drawFlat(const Canvas& canvas, const Layer& layer) {
    // A stroke lies half on each side of its path, so the path moves in by half the line: at a
    // width of 100 and line=10 it runs at 45 from the middle, and the stroke ends at 50. The
    // radius shrinks by as much, which keeps the outer corner as round as asked.
    const double in = layer.number("line", 0) / 2, x = canvas.w / 2 - in, y = canvas.h / 2 - in;
    canvas.rounded(-x, -y, x, y, layer.number("round", 0) - in);
    fillOrStroke(canvas, layer);
}

void drawEmoji(const Canvas& canvas, const Layer& layer) {
    canvas.emoji(layer.words[0], 0, 0, canvas.side());
}

void drawButton(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0];
    // All measures hang on u, a hundredth of the side but at most 2.2: a side of 100 gives 1, one
    // of 400 still 2.2, so that big buttons don't get clumsy rims. The slabs then go from the back
    // to the front, each covering part of the one before.
    const double u = std::min(canvas.side(), 220.0) / 100, r = layer.number("round", 46 * u);
    canvas.slab(u, 8 * u, 0, r, {kShadow});
    canvas.slab(u, 0, 5 * u, r, {k.dark(0.6), k.dark(0.75)});
    canvas.slab(3.5 * u, 2.5 * u, 7.5 * u, r, {k, k.dark(0.42)});
    canvas.slab(3.5 * u, 2.5 * u, 16 * u, r, {k.light(0.3), k, k.dark(0.12)});
    // The gloss stays on the face, also where that is a circle.
    canvas.rounded(6 * u - canvas.w / 2, 5 * u - canvas.h / 2, canvas.w / 2 - 6 * u, canvas.h / 2, r - 6 * u);
    // Clipping uses up the path, so the gloss starts with an empty one. The clip itself outlasts
    // this function.
    cairo_clip(canvas.c);
    canvas.slab(13 * u, 7 * u, canvas.h - 42 * u, r, {kWhite.faint(0.62), kWhite.faint(0.06)});
}

void drawPanel(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0], in = layer.colours[1];
    // The edge is the frame's whole width, as the inside starts at 10 * u. With a side of 200 and
    // no options it is 20, which makes u 2 and the radius 60.
    const double u = layer.number("edge", std::min(30.0, canvas.side() / 10)) / 10;
    const double r = layer.number("round", 30 * u);
    canvas.slab(0, 6 * u, 0, r, {kShadow});
    canvas.slab(0, 0, 3 * u, r, {k.dark(0.55), k.dark(0.7)});
    canvas.slab(1.4 * u, 1.4 * u, 4.4 * u, r, {k.light(0.6), k.dark(0.35)});
    canvas.slab(2.2 * u, 3.4 * u, 7.5 * u, r, {k.light(0.15), k});
    canvas.slab(10 * u, 10 * u, 15 * u, r, {k.dark(0.45), k.dark(0.3)});
    canvas.slab(11.2 * u, 11.2 * u, 16.2 * u, r, {in.dark(0.12), in.dark(0.1)});
    // Much white would turn a dark inside grey, and its pale texts faint.
    const double lightness = (in.r + in.g + in.b) / 3;
    // By the square of the lightness a white inside gets 0.55 of light, but one of 0.2 only 0.022.
    canvas.slab(11.2 * u, 14.5 * u, 16.2 * u, r, {in.light(0.55 * lightness * lightness), in});
}

void drawCard(const Canvas& canvas, const Layer& layer) {
    // The rim may be left out, and is then a darker shade of the card's own colour.
    const Colour k = layer.colours[0], rim = layer.colours.size() > 1 ? layer.colours[1] : k.dark(0.35);
    const double r = layer.number("round", 32), edge = layer.number("edge", 4);
    canvas.slab(0, 6, 0, r, {kShadow.faint(0.6)});
    canvas.slab(0, 0, 5, r, {rim});
    canvas.slab(edge, edge, 5 + edge, r, {k.light(0.7), k.dark(0.15)});
    canvas.slab(edge, edge + 4, 11 + edge, r, {k.light(0.25), k});
}

void drawWell(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0];
    const double r = layer.number("round", 36);
    // The light lower edge fades with the well: at an alpha of 0.5 it gets 0.35 instead of 0.7.
    canvas.slab(0, 3, 0, r, {kWhite.faint(0), kWhite.faint(0.7 * k.a)});
    canvas.slab(0, 0, 3, r, {k.dark(0.25), k.dark(0.12)});
    canvas.slab(2, 7, 5, r, {k, k.light(0.08)});
}

void drawRibbon(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0];
    // Fills the same outline twice, first dark and fatter, so that what the second fill leaves
    // uncovered stays as a contour. The path outlives both fills and has to be cleared, or the
    // next part would be drawn together with this one.
    const auto part = [&canvas](const char* outline, Colour top, Colour bottom) {
        canvas.trace(outline);
        canvas.ink(bottom.dark(0.6));
        canvas.fillFat(canvas.h * 0.09);
        canvas.gradient(0, -canvas.h / 2, 0, canvas.h / 3, {top, bottom});
        canvas.fillFat(canvas.h * 0.04);
        cairo_new_path(canvas.c);
    };
    // The tails come first, because the band has to cover their inner ends: they begin at 30 and
    // the band reaches 37.
    part("M-48,-8 L-30,-20,-30,32,-48,44,-44,16 Z M48,-8 L44,16,48,44,30,32,30,-20 Z", k, k.dark(0.4));
    part("M-37,-30 C-15,-48,15,-48,37,-30 L37,30 C15,12,-15,12,-37,30 Z", k.light(0.35), k.dark(0.12));
}

void drawStripes(const Canvas& canvas, const Layer& layer) {
    const int count = int(layer.number("count", 8));
    const double wide = canvas.w / count, lean = canvas.h * std::tan(layer.number("lean", 0) * kPi / 180);
    // Leaning stripes need neighbours from beyond both sides to fill the corners. At 200 by 100
    // with count=8 and lean=30, a stripe and its gap take 25 and the lean shifts by 57.7, so three
    // more are drawn on each side.
    const int beyond = int(std::abs(lean) / wide) + 1;
    cairo_rectangle(canvas.c, -canvas.w / 2, -canvas.h / 2, canvas.w, canvas.h);
    cairo_clip(canvas.c);
    for (int i = -beyond; i < count + beyond; ++i) {
        // A stripe takes the middle half of its share: of 25 it covers 6.25 to 18.75, which leaves
        // equal gaps at both edges.
        cairo_move_to(canvas.c, (i + 0.25) * wide - canvas.w / 2, canvas.h / 2);
        cairo_rel_line_to(canvas.c, lean, -canvas.h);
        cairo_rel_line_to(canvas.c, wide / 2, 0);
        cairo_rel_line_to(canvas.c, -lean, canvas.h);
    }
    canvas.ink(layer.colours[0]);
    cairo_fill(canvas.c);
}

void drawGlow(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0];
    // The last colour is wholly transparent, so that no rim shows where the circle ends. The
    // radius of 1 counts on the units that radial() sets up, here as in the ring and the rays.
    canvas.radial({k.light(0.8), k.light(0.3).faint(0.85), k.faint(0.35), k.faint(0)});
    cairo_arc(canvas.c, 0, 0, 1, 0, 2 * kPi);
    cairo_fill(canvas.c);
}

void drawRing(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0], none = k.faint(0);
    // The repeated transparent stops keep the middle empty, and the last one lets the ring fade
    // out before the circle ends.
    canvas.radial({none, none, none, none, k.faint(0.15), k.faint(0.5), k.light(0.7), none});
    cairo_arc(canvas.c, 0, 0, 1, 0, 2 * kPi);
    cairo_fill(canvas.c);
}

void drawRays(const Canvas& canvas, const Layer& layer) {
    const Colour k = layer.colours[0];
    const int count = int(layer.number("count", 14));
    canvas.radial({k, k.faint(0.7), k.faint(0)});
    for (int i = 0; i < count; ++i) {
        cairo_move_to(canvas.c, 0, 0);
        // Each ray fills the first half of its share of the circle, so rays and gaps are equally
        // wide. The move to the middle starts a new wedge; without it the arcs would be joined to
        // each other.
        cairo_arc(canvas.c, 0, 0, 1, 2 * kPi * i / count, 2 * kPi * (i + 0.5) / count);
    }
    cairo_fill(canvas.c);
}

// The first slice has its middle at the top; the colours take turns, clockwise.
void drawPie(const Canvas& canvas, const Layer& layer) {
    const int count = int(layer.number("count", double(layer.colours.size())));
    cairo_scale(canvas.c, canvas.w / 2, canvas.h / 2);
    // Angles grow clockwise from the right, so a quarter turn back leads to the top and half a
    // slice more centres the first one there: with 8 slices it spans -112.5 to -67.5 degrees.
    cairo_rotate(canvas.c, -kPi / 2 - kPi / count);
    for (int i = 0; i < count; ++i) {
        cairo_move_to(canvas.c, 0, 0);
        cairo_arc(canvas.c, 0, 0, 1, 2 * kPi * i / count, 2 * kPi * (i + 1) / count);
        // If count isn't a multiple of the colours, the last slice may match the first: of 7
        // slices in 3 colours, numbers 0 and 6 are alike and lie side by side.
        canvas.ink(layer.colours[size_t(i) % layer.colours.size()]);
        cairo_fill(canvas.c);
    }
}

// Small shapes around the middle: scattered, or with even=1 on one circle.
void drawBurst(const Canvas& canvas, const Layer& layer) {
    const int count = int(layer.number("count", 10));
    const bool even = layer.has("even");
    for (int i = 0; i < count; ++i) {
        // The 40 and 80 added further down give a bit's angle and lightness other arguments than
        // its size, so that the three don't vary together.
        const double side = canvas.side() * layer.number("bit", 0.2) * (even ? 1 : 0.5 + 0.5 * scatter(i));
        if (side < 0.5) continue;
        const double angle = 2 * kPi * (i + (even ? 0 : 0.5 * scatter(i + 40))) / count;
        // Scattered bits alternate between two distances, 0.26 and 0.41 of the canvas, so that
        // they don't form a plain circle.
        const double far = even ? 0.41 : 0.26 + 0.15 * (i % 2);
        cairo_save(canvas.c);
        // Sine for x and minus cosine for y put angle 0 at the top and go on clockwise: four even
        // bits lie at top, right, bottom and left.
        cairo_translate(canvas.c, std::sin(angle) * far * canvas.w, -std::cos(angle) * far * canvas.h);
        // A canvas of the bit's own size on the same context, so that the outline is scaled to the
        // bit and not to the whole picture.
        Canvas{canvas.c, side, side}.trace(layer.words[0]);
        canvas.ink(layer.colours[size_t(i) % layer.colours.size()].light(even ? 0 : 0.5 * scatter(i + 80)));
        cairo_fill(canvas.c);
        cairo_restore(canvas.c);
    }
}

// The board where up to four cells meet. The mask's bits: upper left, upper right, lower left, lower right.
void drawCorner(const Canvas& canvas, const Layer& layer) {
    const int mask = int(toNumber(layer.words[0]));
    const Colour ground = layer.colours[0], rim = layer.colours[1];
    // The widest pass comes first and each narrower one covers its inside, which leaves a dark
    // line of 4 and a rim of 12 around the ground.
    for (const auto& [grow, colour] : {std::pair{22.0, rim.dark(0.5)}, {18, rim}, {6, ground}}) {
        for (int bit = 0; bit < 4; ++bit) {
            // The cells meet in the middle of the canvas, and each is as large as the canvas, so
            // only its corner shows. Mask 9, which is 1 + 8, sets the upper left and the lower
            // right cell.
            const double x = bit % 2 ? 0 : -canvas.w, y = bit / 2 ? 0 : -canvas.h;
            if (mask >> bit & 1)
                canvas.rounded(x - grow, y - grow, x + canvas.w + grow, y + canvas.h + grow, grow);
        }
        canvas.ink(colour);
        // One fill for all cells of a pass joins neighbours into one area. Filled cell by cell
        // through all three passes, each would paint its rim over the ground of the one before.
        cairo_fill(canvas.c);
    }
}

} // namespace

// Returns null for an unknown name; other pointers stay valid, as the map is static and never
// changes. A row's first text lists the arguments, S for a shape, W for a word and C for a colour,
// with small letters for those that may be missing. The brushes count on it: drawPanel() reads a
// second colour because its row says CC. The third text names the options, and has to follow when
// a brush asks for a new one.
const Brush* findBrush(const std::string& name) {
    static const std::map<std::string, Brush> brushes = {
        {"none", {"", "", "", [](const Canvas&, const Layer&) {}}},
        {"gem", {"SCc", "SHAPE COLOUR...", "depth fat stripes", drawGem}},
        {"text", {"WCc", "\"WORDS\" COLOUR...", "depth stripes", drawText}},
        {"emoji", {"W", "EMOJI", "", drawEmoji}},
        {"figure", {"SCc", "SHAPE COLOUR...", "line dash across", drawFigure}},
        {"flat", {"Cc", "COLOUR...", "round line dash across", drawFlat}},
        {"button", {"C", "COLOUR", "round", drawButton}},
        {"panel", {"CC", "FRAME INSIDE", "round edge", drawPanel}},
        {"card", {"Cc", "COLOUR [RIM]", "round edge", drawCard}},
        {"well", {"C", "COLOUR", "round", drawWell}},
        {"ribbon", {"C", "COLOUR", "", drawRibbon}},
        {"stripes", {"C", "COLOUR", "count lean", drawStripes}},
        {"glow", {"C", "COLOUR", "", drawGlow}},
        {"ring", {"C", "COLOUR", "", drawRing}},
        {"rays", {"C", "COLOUR", "count", drawRays}},
        {"pie", {"Cc", "COLOUR...", "count", drawPie}},
        {"burst", {"SCc", "SHAPE COLOUR...", "count bit even", drawBurst}},
        {"corner", {"WCC", "MASK GROUND RIM", "", drawCorner}},
        {"scene", {"CCw", "SKY GROUND [EMOJI...]", "horizon rows count bit clouds seed", drawScene}},
        {"clouds", {"C", "COLOUR", "count seed", drawClouds}},
        {"hills", {"Cw", "GROUND [EMOJI...]", "rows count bit seed", drawHills}},
        {"strew", {"Ww", "EMOJI...", "count bit tilt seed", drawStrewn}},
    };
    const auto found = brushes.find(name);
    return found == brushes.end() ? nullptr : &found->second;
}

} // namespace art
