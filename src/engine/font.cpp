#include "engine/font.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "base/files.h"
#include "base/missing.h"
#include "engine/font_file.h"
#include "engine/text_lines.h"

namespace engine {

namespace {

// What answers to the names of system fonts, and helps out where another font lacks a sign.
struct Bundled {
    const char* file;
    float brush;
};
constexpr Bundled kBundled[] = {
    {"sans.otf", 0},           // Latin, Japanese
    {"sans_greek.ttf", 0.02f}, // and Cyrillic
    {"sans_thai.ttf", 0.02f},
    {"sans_chinese.ttc", 0.018f}, // and Korean
};

// In font sizes. Texts were placed for Arial Bold: lines are as high as its own, and capitals stand in the
// same middle, whatever face answers to its name.
constexpr float kLineHeight = 1.15f, kAscent = 0.925f;

const std::vector<std::shared_ptr<FontFile>>& bundled() {
    static const auto all = [] {
        std::vector<std::shared_ptr<FontFile>> files;
        for (const Bundled& font : kBundled)
            files.push_back(std::make_shared<FontFile>(font.file, font.brush));
        return files;
    }();
    return all;
}

bool isFileName(std::string_view name) {
    std::string ending(name.substr(name.size() - std::min<size_t>(name.size(), 4)));
    std::ranges::transform(ending, ending.begin(), [](unsigned char c) { return std::tolower(c); });
    return ending == ".ttf" || ending == ".otf" || ending == ".ttc";
}

} // namespace

FT_Library fontLibrary() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

FontFile::~FontFile() {
    if (m_shaper) hb_font_destroy(m_shaper);
    if (m_face) FT_Done_Face(m_face);
}

bool FontFile::open() {
    if (m_tried) return m_face != nullptr;
    m_tried = true;
    m_bytes = Files::readBytes(m_path).value_or(Bytes());
    if (FT_New_Memory_Face(fontLibrary(), m_bytes.data(), static_cast<FT_Long>(m_bytes.size()), 0, &m_face) ||
        !FT_IS_SCALABLE(m_face)) {
        reportMissing("font", m_path);
        if (m_face) FT_Done_Face(m_face);
        m_face = nullptr;
        return false;
    }
    hb_blob_t* blob =
        hb_blob_create(reinterpret_cast<const char*>(m_bytes.data()), static_cast<unsigned>(m_bytes.size()),
                       HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    m_shaper = hb_font_create(face); // measures in the font's own units
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    return true;
}

bool FontFile::has(uint32_t sign) {
    return open() && FT_Get_Char_Index(m_face, sign) != 0;
}

Font* Font::get(std::string_view name) {
    static std::map<std::string, Ptr<Font>, std::less<>> fonts;
    const std::string key(isFileName(name) ? name : "");
    if (const auto known = fonts.find(key); known != fonts.end()) return known->second.get();

    auto font = Ptr<Font>::adopt(new Font);
    font->m_lineHeight = kLineHeight;
    font->m_ascent = kAscent;
    font->m_files = bundled();
    if (!key.empty()) {
        auto own = std::make_shared<FontFile>(key, 0.0f);
        if (own->open()) {
            font->m_lineHeight = static_cast<float>(own->face()->height) * own->unit();
            font->m_ascent = static_cast<float>(own->face()->ascender) * own->unit();
            font->m_files.insert(font->m_files.begin(), own);
            if (own->has(U'的')) font->m_files.push_back(own); // where Chinese signs are looked for first
        }
    }
    while (!font->m_files.empty() && !font->m_files.front()->open()) // it also draws what no font has
        font->m_files.erase(font->m_files.begin());
    return (fonts[key] = font).get();
}

void Font::openHelpers() {
    for (const auto& file : bundled())
        file->open();
}

void Font::layOut(std::string_view text, float fontSize, const TextBox& box, TextLayout& result) const {
    static TextLines lines; // keeps its memory for the next text
    lines.shape(text, m_files);
    float limit = box.size.width > 0 ? box.size.width : box.maxLineWidth;
    if (box.maxLineWidth > 0) limit = std::min(limit, box.maxLineWidth);
    lines.breakAt(limit / fontSize);

    const float natural = lineHeight(fontSize), height = box.lineHeight > 0 ? box.lineHeight : natural;
    const auto count = static_cast<float>(lines.lines().size());
    result.lines = static_cast<int>(lines.lines().size());
    result.size = {box.size.width > 0 ? box.size.width : lines.width() * fontSize,
                   box.size.height > 0 ? box.size.height : count * height};
    constexpr float kShare[] = {0, 0.5f, 1};
    const float alignX = kShare[static_cast<int>(box.horizontal)];
    float top = (result.size.height - count * height) * kShare[static_cast<int>(box.vertical)];

    result.glyphs.clear();
    for (const TextLines::Line& line : lines.lines()) {
        const float left = (result.size.width - line.width * fontSize) * alignX;
        const float base = top + (height - natural) / 2 + ascent(fontSize);
        for (size_t i = line.first; i < line.end; ++i) {
            const TextLines::Glyph& glyph = lines.glyphs()[i];
            if (!glyph.file) continue;
            const Vec2 place{left + (glyph.x - line.start) * fontSize, base - glyph.rise * fontSize};
            result.glyphs.push_back({glyph.file, glyph.index, place});
        }
        top += height;
    }
}

Size Font::measure(std::string_view text, float fontSize, const TextBox& box) const {
    TextLayout layout;
    layOut(text, fontSize, box, layout);
    return layout.size;
}

} // namespace engine
