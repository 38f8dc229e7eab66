#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/geom.h"
#include "base/ref.h"

namespace engine {

class Texture2D;
class FontFile;
class Image;

enum class Align : uint8_t { Start, Centre, End }; // left or top, centre, right or bottom

// One letter or sign on its place: the start of its base line, from the upper left corner of the text.
struct PlacedGlyph {
    FontFile* file = nullptr;
    uint32_t index = 0;
    Vec2 place;
};

// How a text is broken and placed. 0 = no limit, or the font's own measure.
struct TextBox {
    Size size;
    float maxLineWidth = 0;
    float lineHeight = 0;
    Align horizontal = Align::Start, vertical = Align::Start;
    bool operator==(const TextBox&) const = default;
};

struct TextLayout {
    std::vector<PlacedGlyph> glyphs;
    Size size;
    int lines = 0;
};

// A font with those that help out where it lacks a sign: Chinese, Japanese, Thai, currencies. Measures
// grow in proportion to the size, whatever the glyphs are drawn with.
class Font : public Ref {
public:
    // By file name. System font names, an empty one and missing files all give the pack's bold sans.
    static Font* get(std::string_view name);
    // Reads the helpers now, and not in the frame that first needs one: they are megabytes.
    static void openHelpers();

    float lineHeight(float fontSize) const { return m_lineHeight * fontSize; }
    // From the top of a line to its base line.
    float ascent(float fontSize) const { return m_ascent * fontSize; }
    // Breaks at blanks, between Chinese and Japanese signs, between Thai words and at line feeds; a word too
    // long is cut. A broken character at the end is left out.
    void layOut(std::string_view text, float fontSize, const TextBox& box, TextLayout& result) const;
    Size measure(std::string_view text, float fontSize, const TextBox& box = {}) const;

    const std::vector<std::shared_ptr<FontFile>>& files() const { return m_files; }

private:
    std::vector<std::shared_ptr<FontFile>> m_files; // this one first, then the helpers
    float m_lineHeight = 0, m_ascent = 0;           // in font sizes
};

// How a glyph is drawn into the pages that all labels share.
struct GlyphLook {
    float pixelSize = 0; // of the font
    float outline = 0;   // pixels around it; 0 = the plain glyph
    float blur = 0;      // pixels
};

struct GlyphPicture {
    Texture2D* page = nullptr; // null for blanks
    Rect place;                // pixels, from the start of the base line, y up
    Rect area;                 // fractions of the page, from the top
};

// The pages with the drawn glyphs: white, with their coverage as alpha.
class Glyphs {
public:
    static const GlyphPicture& get(FontFile* file, uint32_t index, const GlyphLook& look);
    // The glyphs of a line as pictures that don't overlap, for colours through which one can see. Places are
    // whole pixels, y up; the pictures' places count from the same origin.
    static std::vector<GlyphPicture> joined(std::span<const PlacedGlyph> line, const GlyphLook& look);
    // Lays one over a picture, without the pages. `base`: pixels, from the upper left corner.
    static void paint(Image& image, Vec2 base, Color4B colour, FontFile* file, uint32_t index,
                      const GlyphLook& look);
    static uint32_t edition(); // changes when a page has left: all places are stale then
};

} // namespace engine
