// Draws glyphs once and keeps them on pages.

#include <GLES2/gl2.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <map>
#include <unordered_map>

#include "engine/counters.h"
#include "engine/font.h"
#include "engine/font_file.h"
#include "engine/texture.h"

#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {

namespace {

constexpr int kSide = 1024;          // of a page, pixels
constexpr size_t kMostPages = 8;     // then they start anew
constexpr int kMargin = 1;           // so that neighbours don't shine in
constexpr int kRim = 1;              // of a strip, pixels
constexpr float kThinOutline = 2.5f; // pixels, at most

// The coverage of one glyph.
struct Mask {
    int left = 0, top = 0, width = 0, height = 0; // top: above the base line
    Bytes alpha;
};

// White everywhere; only the alpha is drawn. Glyphs fill it in rows, and only the rows in use take memory
// and time: a page is begun in the middle of a frame.
class Page : public Texture2D {
public:
    bool init() {
        setPixelSize(kSide, kSide);
        m_pixels.reserve(kSide * kRowBytes);
        return true;
    }

    bool place(const Mask& mask, int& x, int& y) {
        const int width = mask.width + kMargin, height = mask.height + kMargin;
        if (m_x + width > kSide) {
            m_x = 0;
            m_y += m_rowHeight;
            m_rowHeight = 0;
        }
        if (m_y + height > kSide) return false;
        x = m_x;
        y = m_y;
        m_x += width;
        m_rowHeight = std::max(m_rowHeight, height);
        m_pixels.resize((m_y + m_rowHeight) * kRowBytes);
        for (int row = 0; row < mask.height; ++row)
            for (int column = 0; column < mask.width; ++column) {
                uint8_t* pixel = &m_pixels[(size_t(y + row) * kSide + x + column) * 2];
                pixel[0] = pixel[1] = mask.alpha[size_t(row) * mask.width + column];
            }
        m_dirtyFrom = std::min(m_dirtyFrom, y);
        m_dirtyTo = std::max(m_dirtyTo, y + height);
        return true;
    }

protected:
    void upload() override {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_LUMINANCE_ALPHA, kSide, kSide, 0, GL_LUMINANCE_ALPHA,
                     GL_UNSIGNED_BYTE, nullptr);
        m_dirtyFrom = 0;
        m_dirtyTo = static_cast<int>(m_pixels.size() / kRowBytes);
        refresh();
    }
    void refresh() override {
        if (m_dirtyFrom >= m_dirtyTo) return;
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_dirtyFrom, kSide, m_dirtyTo - m_dirtyFrom, GL_LUMINANCE_ALPHA,
                        GL_UNSIGNED_BYTE, &m_pixels[m_dirtyFrom * kRowBytes]);
        m_dirtyFrom = kSide;
        m_dirtyTo = 0;
    }

private:
    static constexpr size_t kRowBytes = kSide * 2;

    Bytes m_pixels;
    int m_x = 0, m_y = 0, m_rowHeight = 0;
    int m_dirtyFrom = kSide, m_dirtyTo = 0;
};

struct Key {
    FontFile* file;
    uint32_t index;
    int size, outline, blur; // in 1/64 pixels
    auto operator<=>(const Key&) const = default;
};

// A glyph in an upright strip of a line: pixels from the strip's left edge and from its base line.
struct Share {
    Key key;
    int x, y;
    auto operator<=>(const Share&) const = default;
};
using Strip = std::pair<int, std::vector<Share>>; // its width, and all that reaches into it

struct KeyHash {
    size_t operator()(const Key& key) const {
        size_t hash = std::hash<FontFile*>{}(key.file);
        for (const size_t part : {size_t(key.index), size_t(key.size), size_t(key.outline), size_t(key.blur)})
            hash = hash * 1000003 ^ part;
        return hash;
    }
};

struct Shelf {
    std::vector<Ptr<Page>> pages;
    std::unordered_map<Key, GlyphPicture, KeyHash> glyphs;
    std::unordered_map<Key, Mask, KeyHash> masks; // of glyphs in strips, and of those that cast a shadow
    std::map<Strip, GlyphPicture> strips;
    uint32_t edition = 1;
};

Shelf& shelf() {
    static Shelf theShelf;
    return theShelf;
}

int steps(float pixels) {
    return static_cast<int>(std::lround(pixels * 64));
}

// Round corners take eight times as long as all the rest of a glyph, and a thin outline doesn't show them.
void widen(FT_Glyph& glyph, int outline) {
    if (outline <= steps(kThinOutline) && glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
        FT_Outline* shape = &reinterpret_cast<FT_OutlineGlyph>(glyph)->outline;
        FT_Outline_Embolden(shape, 2 * outline); // up and to the right
        FT_Outline_Translate(shape, -outline, -outline);
        return;
    }
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(fontLibrary(), &stroker);
    FT_Stroker_Set(stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

Mask render(const Key& key) {
    Mask mask;
    FT_Face face = key.file->face();
    if (FT_Set_Char_Size(face, 0, std::max(key.size, 64), 72, 72) ||
        FT_Load_Glyph(face, key.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        return mask;
    if (key.file->thin()) FT_Outline_Embolden(&face->glyph->outline, key.size / 24);

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return mask;
    if (key.outline > 0) widen(glyph, key.outline);
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        mask = {drawn->left, drawn->top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), {}};
        for (int row = 0; row < mask.height; ++row)
            mask.alpha.insert(mask.alpha.end(), bitmap.buffer + row * bitmap.pitch,
                              bitmap.buffer + row * bitmap.pitch + mask.width);
    }
    FT_Done_Glyph(glyph);
    return mask;
}

// Each value becomes the mean of those within `radius`, along rows or columns.
void smear(Bytes& alpha, int lines, int length, int lineStep, int step, int radius) {
    const float share = 1 / float(2 * radius + 1);
    std::vector<int> sums(size_t(length) + 1);
    for (int line = 0; line < lines; ++line) {
        uint8_t* first = alpha.data() + size_t(line) * lineStep;
        for (int i = 0; i < length; ++i)
            sums[i + 1] = sums[i] + first[size_t(i) * step];
        for (int i = 0; i < length; ++i) {
            const int from = std::max(i - radius, 0), to = std::min(i + radius + 1, length);
            first[size_t(i) * step] = static_cast<uint8_t>(float(sums[to] - sums[from]) * share + 0.5f);
        }
    }
}

Mask blurred(const Mask& sharp, int radius) {
    const int edge = 2 * radius;
    Mask soft{sharp.left - edge, sharp.top + edge, sharp.width + 2 * edge, sharp.height + 2 * edge, {}};
    soft.alpha.resize(size_t(soft.width) * soft.height);
    for (int row = 0; row < sharp.height; ++row)
        std::copy_n(sharp.alpha.begin() + size_t(row) * sharp.width, sharp.width,
                    soft.alpha.begin() + size_t(row + edge) * soft.width + edge);
    for (int pass = 0; pass < 2; ++pass) { // two make it round
        smear(soft.alpha, soft.height, soft.width, soft.width, 1, radius);
        smear(soft.alpha, soft.width, soft.height, 1, soft.width, radius);
    }
    return soft;
}

Color4B laidOver(Color4B colour, int alpha, Color4B below) {
    const int rest = below.a * (255 - alpha) / 255, sum = alpha + rest;
    const auto mix = [&](int a, int b) { return static_cast<uint8_t>((a * alpha + b * rest) / sum); };
    return {mix(colour.r, below.r), mix(colour.g, below.g), mix(colour.b, below.b),
            static_cast<uint8_t>(sum)};
}

// The old pages stay until the frame ends, as labels may have been drawn from them.
void startAnew(Shelf& all) {
    for (const auto& page : all.pages) {
        page->retain();
        releaseAtFrameEnd(page.get());
    }
    all.pages.clear();
    all.glyphs.clear();
    all.masks.clear();
    all.strips.clear();
    ++all.edition;
}

// `rim`: columns at both sides that are stored but not shown.
GlyphPicture shelve(Shelf& all, const Mask& mask, int rim) {
    if (mask.width == 0 || mask.width >= kSide || mask.height >= kSide) return {};
    int x = 0, y = 0;
    if (all.pages.empty() || !all.pages.back()->place(mask, x, y)) {
        if (all.pages.size() == kMostPages) startAnew(all);
        all.pages.push_back(make<Page>());
        all.pages.back()->place(mask, x, y);
    }
    const auto fraction = [](int pixels) { return static_cast<float>(pixels) / kSide; };
    const int width = mask.width - 2 * rim;
    return {all.pages.back().get(),
            {float(mask.left + rim), float(mask.top - mask.height), float(width), float(mask.height)},
            {fraction(x + rim), fraction(y), fraction(width), fraction(mask.height)}};
}

const Mask& maskOf(const Key& key) {
    const auto [known, isNew] = shelf().masks.try_emplace(key);
    if (isNew) {
        ++counters.newGlyphs;
        known->second = render(key);
    }
    return known->second;
}

// A shadow is blurred from the mask of what casts it, and that is asked for next: it is drawn once for both.
Mask takeMask(const Key& key) {
    Key sharpKey = key;
    sharpKey.blur = 0;
    const Mask& sharp = maskOf(sharpKey);
    if (key.blur == 0) return std::move(shelf().masks.extract(key).mapped());
    return sharp.width > 0 ? blurred(sharp, std::max(key.blur / 128, 1)) : Mask{};
}

// Each pixel is as covered as by the glyph that covers it most. The rim keeps the seams from showing when
// the picture is stretched.
Mask united(const Strip& strip) {
    const auto& [width, shares] = strip;
    int top = INT_MIN, bottom = INT_MAX;
    for (const Share& share : shares) {
        const Mask& mask = maskOf(share.key);
        top = std::max(top, share.y + mask.top);
        bottom = std::min(bottom, share.y + mask.top - mask.height);
    }
    Mask all{-kRim, top, width + 2 * kRim, top - bottom, {}};
    all.alpha.resize(size_t(all.width) * all.height);
    for (const Share& share : shares) {
        const Mask& mask = maskOf(share.key);
        const int right = share.x + mask.left + kRim, down = top - share.y - mask.top;
        for (int row = 0; row < mask.height; ++row)
            for (int column = std::max(0, -right); column < std::min(mask.width, all.width - right);
                 ++column) {
                uint8_t& pixel = all.alpha[size_t(row + down) * all.width + column + right];
                pixel = std::max(pixel, mask.alpha[size_t(row) * mask.width + column]);
            }
    }
    return all;
}

GlyphPicture pictureOf(const Strip& strip) {
    Shelf& all = shelf();
    if (const auto known = all.strips.find(strip); known != all.strips.end()) return known->second;
    const GlyphPicture picture = shelve(all, united(strip), kRim);
    return all.strips[strip] = picture;
}

} // namespace

uint32_t Glyphs::edition() {
    return shelf().edition;
}

void Glyphs::paint(Image& image, Vec2 base, Color4B colour, FontFile* file, uint32_t index,
                   const GlyphLook& look) {
    const Mask mask = render({file, index, steps(look.pixelSize), steps(look.outline), 0});
    const int left = static_cast<int>(std::lround(base.x)) + mask.left;
    const int top = static_cast<int>(std::lround(base.y)) - mask.top;
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            const int over = mask.alpha[size_t(y) * mask.width + x] * colour.a / 255;
            if (over > 0)
                image.fill(left + x, top + y, 1, 1, laidOver(colour, over, image.pixel(left + x, top + y)));
        }
}

const GlyphPicture& Glyphs::get(FontFile* file, uint32_t index, const GlyphLook& look) {
    Shelf& all = shelf();
    const Key key{file, index, steps(look.pixelSize), steps(look.outline), steps(look.blur)};
    if (const auto known = all.glyphs.find(key); known != all.glyphs.end()) return known->second;

    const GlyphPicture picture = shelve(all, takeMask(key), 0);
    return all.glyphs[key] = picture;
}

// The line is cut through the middle of each glyph. So a strip mostly holds the halves of two, and comes
// again wherever that pair does.
std::vector<GlyphPicture> Glyphs::joined(std::span<const PlacedGlyph> line, const GlyphLook& look) {
    struct Inked {
        Share share;
        int from, to;
    };
    std::vector<Inked> inked;
    std::vector<int> cuts;
    for (const PlacedGlyph& glyph : line) {
        const Key key{glyph.file, glyph.index, steps(look.pixelSize), steps(look.outline), 0};
        const Mask& mask = maskOf(key);
        if (mask.width == 0) continue;
        const auto x = static_cast<int>(glyph.place.x), y = static_cast<int>(glyph.place.y);
        inked.push_back({{key, x, y}, x + mask.left, x + mask.left + mask.width});
        cuts.push_back(x + mask.left + mask.width / 2);
    }
    if (inked.empty()) return {};
    cuts.push_back(std::ranges::min(inked, {}, &Inked::from).from);
    cuts.push_back(std::ranges::max(inked, {}, &Inked::to).to);
    std::ranges::sort(cuts);

    std::vector<GlyphPicture> pictures;
    const int base = inked.front().share.y;
    for (size_t i = 1; i < cuts.size(); ++i) {
        const int left = cuts[i - 1], right = cuts[i];
        Strip strip{right - left, {}};
        for (const auto& [share, from, to] : inked)
            if (from < right + kRim && to > left - kRim)
                strip.second.push_back({share.key, share.x - left, share.y - base});
        if (left == right || strip.second.empty()) continue;
        pictures.push_back(pictureOf(strip));
        pictures.back().place.origin += Vec2{float(left), float(base)};
    }
    return pictures;
}

} // namespace engine
