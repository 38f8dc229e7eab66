#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include <hb.h>

#include "engine/font.h"

namespace engine {

// Turns a text into glyphs in a row, and the row into lines. All measures are in font sizes.
class TextLines {
public:
    struct Glyph {
        FontFile* file = nullptr; // null: no font has it; a gap stays
        uint32_t index = 0;
        uint32_t sign = 0; // the character it stands for, the first one if several
        size_t at = 0;     // where that begins in the text
        float x = 0, rise = 0;
        float from = 0, advance = 0; // its share of the row
        bool joined = false;         // belongs to the one before: no line ends between them
        bool startsWord = false;     // of Thai, which is written without blanks
    };
    struct Line {
        size_t first = 0, end = 0; // of the glyphs
        float start = 0, width = 0;
    };

    TextLines();
    ~TextLines();
    TextLines(const TextLines&) = delete;

    void shape(std::string_view text, const std::vector<std::shared_ptr<FontFile>>& files);
    void breakAt(float limit); // 0: only at line feeds
    // The text in parts between which a line may end. The blanks behind a word are a part of their own, a
    // line feed belongs to the part before it.
    std::vector<std::string_view> words(std::string_view text);

    const std::vector<Glyph>& glyphs() const { return m_glyphs; }
    const std::vector<Line>& lines() const { return m_lines; }
    float width() const; // of the longest line

private:
    void shapeRun(FontFile* file, size_t first, size_t end);
    void markThaiWords();
    void endLine(size_t first, size_t end, bool wrapped);

    std::vector<uint32_t> m_signs;
    std::vector<size_t> m_places; // of the signs in the text
    std::vector<Glyph> m_glyphs;
    std::vector<Line> m_lines;
    hb_buffer_t* m_buffer;
    float m_end = 0;
};

} // namespace engine
