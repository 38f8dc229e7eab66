#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include "base/bytes.h"

namespace engine {

// One font file: opened when its first letter is asked for, then kept.
class FontFile {
public:
    // `brush`: a font without a heavy cut is drawn with a round brush of that radius, in font sizes.
    FontFile(std::string path, float brush)
        : m_path(std::move(path))
        , m_brush(brush) {}
    ~FontFile();
    FontFile(const FontFile&) = delete;

    bool has(uint32_t sign); // false also when the file is missing or broken
    FT_Face face() const { return m_face; }
    hb_font_t* shaper() const { return m_shaper; }
    float unit() const { return 1.0f / static_cast<float>(m_face->units_per_EM); } // in font sizes
    float brush() const { return m_brush; }
    bool open();

private:
    std::string m_path;
    float m_brush;
    bool m_tried = false;
    Bytes m_bytes; // the libraries read from here as long as the font lives
    FT_Face m_face = nullptr;
    hb_font_t* m_shaper = nullptr;
};

FT_Library fontLibrary();

} // namespace engine
