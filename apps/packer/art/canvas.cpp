/*
 * Wraps cairo for code that draws layers: it makes surfaces and contexts, sets colours and
 * gradients, builds paths, draws emoji, and works on plain numbers for blurring and scattering.
 * The path builders only add to the path held by the context, and a source stays set until the
 * next one, so a caller builds, colours and then fills. Fonts are opened on first use and kept for
 * the whole run. Bytes reached through Pixels are flushed before use and reported as changed when
 * the object ends.
 */
#include "canvas.h"

#include <cairo-ft.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <mutex>

namespace art {

namespace {

constexpr char kEmojiFont[] = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";
constexpr char kDisplayFont[] = "/usr/share/fonts/opentype/cherrybomb/CherryBomb-Regular.otf";
constexpr char kEmojiSelector[] = "\xEF\xB8\x8F";

// Each font has a library of its own, since different threads use them.
FT_Face openFont(const char* file) {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) || FT_New_Face(library, file, 0, &face))
        throw Error(std::string("the font ") + file + " is not installed");
    return face;
}

// Decodes one UTF-8 character. The leading one bits of the first byte give its length, which must
// be the length of the whole text, so joined emoji, plain letters and an empty sign are refused.
// F0 9F 8D AC has four such bits and four bytes, and yields 1F36C.
uint32_t codeOf(const std::string& sign) {
    const std::string bare = replaced(sign, kEmojiSelector, "");
    const int length = std::countl_one(uint8_t(bare[0]));
    if (length < 2 || size_t(length) != bare.size()) throw Error("\"" + sign + "\" is not one simple emoji");
    uint32_t code = uint8_t(bare[0]) & 0x7f >> length;
    for (const char next : bare.substr(1))
        code = code << 6 | (next & 63);
    return code;
}

// The face has a single glyph slot that each load overwrites, so the lock is held until the pixels
// have been copied out.
Surface emojiBitmap(const std::string& sign) {
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    static const FT_Face face = openFont(kEmojiFont);
    const uint32_t code = codeOf(sign);
    FT_Select_Size(face, 0);
    if (!FT_Get_Char_Index(face, code) || FT_Load_Char(face, code, FT_LOAD_COLOR))
        throw Error("the font has no emoji " + sign);
    const FT_Bitmap& from = face->glyph->bitmap;
    Surface bitmap = makeSurface(int(from.width), int(from.rows));
    // Copies all rows in one go, which relies on both bitmaps having equally long rows. The
    // temporary Pixels lives to the end of the statement and then marks the surface as changed.
    std::copy_n(from.buffer, from.pitch * from.rows, Pixels(bitmap.get())[0]);
    return bitmap;
}

// Spreads the stops evenly: three lie at 0, 0.5 and 1. The lower bound of 1 keeps a single stop
// from dividing by zero. Takes over the pattern: the context keeps its own reference, so the
// caller's is given up here.
void setSource(cairo_t* c, cairo_pattern_t* pattern, const Colours& stops) {
    const double step = 1.0 / double(std::max<size_t>(stops.size() - 1, 1));
    for (size_t i = 0; i < stops.size(); ++i)
        cairo_pattern_add_color_stop_rgba(pattern, double(i) * step, stops[i].r, stops[i].g, stops[i].b,
                                          stops[i].a);
    cairo_set_source(c, pattern);
    cairo_pattern_destroy(pattern);
}

void traceStep(cairo_t* c, const std::string& step) {
    if (step == "Z") return cairo_close_path(c);
    const std::vector<double> n = toNumbers(step.substr(1));
    if (step[0] == 'M' && n.size() == 2) {
        cairo_move_to(c, n[0], n[1]);
    } else if (step[0] == 'L' && n.size() % 2 == 0) {
        for (size_t i = 0; i < n.size(); i += 2)
            cairo_line_to(c, n[i], n[i + 1]);
    } else if (step[0] == 'C' && n.size() == 6) {
        cairo_curve_to(c, n[0], n[1], n[2], n[3], n[4], n[5]);
    } else if (step[0] == 'O' && n.size() == 3) {
        // Without a new sub-path cairo would draw a line from the current point to the start of
        // the circle.
        cairo_new_sub_path(c);
        cairo_arc(c, n[0], n[1], n[2], 0, 2 * kPi);
    } else {
        throw Error("\"" + step + "\" is no step of a shape");
    }
}

} // namespace

Surface makeSurface(int width, int height) {
    return {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy};
}

Context makeContext(const Surface& surface) {
    return {cairo_create(surface.get()), cairo_destroy};
}

Pixels::Pixels(cairo_surface_t* surface)
    : width(cairo_image_surface_get_width(surface))
    , height(cairo_image_surface_get_height(surface))
    , m_surface(surface)
    , m_bytes(cairo_image_surface_get_data(surface)) {
    // Cairo may still hold back drawing; it has to reach the bytes before they are read or
    // changed.
    cairo_surface_flush(surface);
}

std::vector<float> Pixels::channel(int which) const {
    std::vector<float> values(count());
    for (size_t i = 0; i < values.size(); ++i)
        values[i] = float((*this)[i][which]) / 255;
    return values;
}

// Measures how long one unit to the right becomes on the device. Taking the length of the vector
// keeps the answer right when the canvas is turned.
double Canvas::pixelsPerUnit() const {
    double x = 1, y = 0;
    cairo_user_to_device_distance(c, &x, &y);
    return std::hypot(x, y);
}

void Canvas::ink(Colour colour) const {
    cairo_set_source_rgba(c, colour.r, colour.g, colour.b, colour.a);
}

void Canvas::gradient(double fromX, double fromY, double toX, double toY, const Colours& stops) const {
    if (stops.size() == 1) return ink(stops[0]);
    setSource(c, cairo_pattern_create_linear(fromX, fromY, toX, toY), stops);
}

// The scale stays in force afterwards, so what is traced next is in halves of the box unless the
// caller saves and restores the context.
void Canvas::radial(const Colours& stops) const {
    cairo_scale(c, w / 2, h / 2);
    setSource(c, cairo_pattern_create_radial(0, 0, 0, 0, 0, 1), stops);
}

void Canvas::rounded(double left, double top, double right, double bottom, double radius) const {
    if (right <= left || bottom <= top) return;
    // The corners can't be larger than half the shorter side: a box of 40 by 20 with radius 15
    // gets 10.
    const double r = std::clamp(radius, 0.0, std::min(right - left, bottom - top) / 2);
    cairo_new_sub_path(c);
    cairo_arc(c, right - r, top + r, r, -kPi / 2, 0);
    cairo_arc(c, right - r, bottom - r, r, 0, kPi / 2);
    cairo_arc(c, left + r, bottom - r, r, kPi / 2, kPi);
    cairo_arc(c, left + r, top + r, r, kPi, 1.5 * kPi);
    cairo_close_path(c);
}

// The radius shrinks with the inset, so slabs laid inside each other keep parallel corners. With w
// 100, h 60, in 5, top 5 and bottom 10 it reaches from -45, -25 to 45, 20. A path begun before the
// call is filled along with it.
void Canvas::slab(double in, double top, double bottom, double radius, const Colours& stops) const {
    rounded(in - w / 2, top - h / 2, w / 2 - in, h / 2 - bottom, radius - in);
    gradient(0, top - h / 2, 0, h / 2 - bottom, stops);
    cairo_fill(c);
}

void Canvas::trace(const std::string& outline) const {
    cairo_save(c);
    cairo_scale(c, w / 100, h / 100);
    for (const std::string& step : split(outline, ' '))
        traceStep(c, step);
    // Restoring undoes the scale but keeps the path, so a later stroke has the same width in both
    // directions even if the box isn't square.
    cairo_restore(c);
}

// Half of the stroke lies outside the outline, so the shape grows by width / 2 on every side.
void Canvas::fillFat(double width) const {
    cairo_set_line_width(c, width);
    cairo_fill_preserve(c);
    cairo_stroke_preserve(c);
}

void Canvas::emoji(const std::string& sign, double x, double y, double side) const {
    constexpr double kSide = 132, kLeft = -68, kTop = -65, kDrop = 4; // pixels of the font
    const Surface bitmap = emojiBitmap(sign);
    cairo_save(c);
    cairo_translate(c, x, y);
    cairo_scale(c, side / kSide, side / kSide);
    // The mask takes only the alpha of the emoji, which gives a shadow in one colour. It has to be
    // painted before the emoji that covers it.
    ink(kShadow.faint(0.75));
    cairo_mask_surface(c, bitmap.get(), kLeft, kTop + kDrop);
    cairo_set_source_surface(c, bitmap.get(), kLeft, kTop);
    cairo_paint(c);
    cairo_restore(c);
}

void Canvas::useDisplayFont() const {
    static cairo_font_face_t* const font =
        cairo_ft_font_face_create_for_ft_face(openFont(kDisplayFont), FT_LOAD_NO_HINTING);
    cairo_set_font_face(c, font);
}

// Three passes of a box in each direction come close to a bell.
void blur(std::vector<float>& values, int width, int height, int radius) {
    std::vector<float> sums;
    for (int pass = 0; pass < 6; ++pass) {
        const bool down = pass % 2;
        const int lines = down ? width : height, length = down ? height : width;
        const int next = down ? 1 : width, step = down ? width : 1;
        sums.assign(size_t(length) + 1, 0);
        for (int line = 0; line < lines; ++line) {
            float* const row = &values[size_t(line * next)];
            // With running sums the mean of a window is one subtraction, whatever the radius. They
            // are complete before the row is overwritten.
            for (int i = 0; i < length; ++i)
                sums[i + 1] = sums[i] + row[i * step];
            for (int i = 0; i < length; ++i) {
                // At the edges the window is cut and divided by what is left of it, so borders
                // don't fade: with radius 1 the first value is the mean of two.
                const int from = std::max(i - radius, 0), to = std::min(i + radius + 1, length);
                row[i * step] = (sums[to] - sums[from]) / float(to - from);
            }
        }
    }
}

// Adding 1 keeps 0 from mixing to 0. Unsigned numbers wrap alike everywhere, and dividing 16 bits
// by 65536 keeps the result below 1.
double scatter(int n) {
    uint32_t mixed = uint32_t(n + 1) * 2654435761u;
    mixed = (mixed ^ mixed >> 15) * 2246822519u;
    return double((mixed ^ mixed >> 13) & 0xffff) / 65536;
}

} // namespace art
