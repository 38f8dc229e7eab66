// Draws glyphs once and keeps them on pages.

#include <GLES2/gl2.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstring>
#include <map>
#include <unordered_map>
#include <utility>

#include "engine/counters.h"
#include "engine/font.h"
#include "engine/font_file.h"
#include "engine/texture.h"

#include FT_GLYPH_H

namespace engine {

namespace {

constexpr int kSide = 1024;      // of a page, pixels
constexpr size_t kMostPages = 8; // then the oldest makes room
constexpr int kMargin = 1;       // so that neighbours don't shine in
constexpr int kRim = 1;          // of a strip, pixels
constexpr int kBlock = 16;       // values that are worked on together, which the compiler takes at once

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
        return true;
    }

    bool place(const Mask& mask, int& x, int& y) {
        const int width = mask.width + kMargin, height = mask.height + kMargin;
        if (m_rows.empty() || m_x + width > kSide) {
            const int top = m_rows.empty() ? 0 : m_rows.back().y + m_rows.back().height();
            if (top + height > kSide) return false;
            m_rows.push_back({top, {}});
            m_x = 0;
        }
        Row& row = m_rows.back();
        if (row.y + height > kSide) return false;
        x = std::exchange(m_x, m_x + width);
        y = row.y;
        row.alpha.resize(size_t(std::max(height, row.height())) * kSide);
        for (int line = 0; line < mask.height; ++line)
            std::copy_n(mask.alpha.begin() + size_t(line) * mask.width, mask.width,
                        row.alpha.begin() + size_t(line) * kSide + x);
        row.uploaded = false;
        return true;
    }

protected:
    void upload() override {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_LUMINANCE_ALPHA, kSide, kSide, 0, GL_LUMINANCE_ALPHA,
                     GL_UNSIGNED_BYTE, nullptr);
        for (Row& row : m_rows)
            row.uploaded = false;
        refresh();
    }
    void refresh() override {
        for (Row& row : m_rows) {
            if (std::exchange(row.uploaded, true)) continue;
            Bytes pixels(2 * row.alpha.size());
            for (size_t first = 0; first < row.alpha.size(); first += kBlock) {
                uint16_t pairs[kBlock];
                for (int i = 0; i < kBlock; ++i)
                    pairs[i] = static_cast<uint16_t>(row.alpha[first + i] * 0x101);
                std::memcpy(&pixels[2 * first], pairs, sizeof pairs);
            }
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, row.y, kSide, row.height(), GL_LUMINANCE_ALPHA,
                            GL_UNSIGNED_BYTE, pixels.data());
        }
    }

private:
    struct Row {
        int y = 0;
        Bytes alpha;
        bool uploaded = false;
        int height() const { return static_cast<int>(alpha.size() / kSide); }
    };
    std::vector<Row> m_rows;
    int m_x = 0; // the end of the last one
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

// Without brush, outline and blur.
Mask render(const Key& key) {
    Mask mask;
    FT_Face face = key.file->face();
    if (FT_Set_Char_Size(face, 0, std::max(key.size, 64), 72, 72) ||
        FT_Load_Glyph(face, key.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        return mask;
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return mask;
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

// Raises each value to that share of the other's.
void raise(uint8_t* values, const uint8_t* others, int share, int blocks) {
    for (; blocks > 0; --blocks, values += kBlock, others += kBlock) {
        uint8_t raised[kBlock];
        for (int i = 0; i < kBlock; ++i) {
            const auto other = static_cast<uint8_t>(static_cast<uint16_t>(others[i] * share) >> 8);
            raised[i] = values[i] > other ? values[i] : other;
        }
        std::memcpy(values, raised, kBlock);
    }
}

// As if a round brush went along all that is covered. A stroker of outlines takes ten times as long, and
// leaves holes in small letters.
Mask widened(const Mask& thin, float radius) {
    if (thin.width == 0) return {};
    const int edge = static_cast<int>(std::ceil(radius));
    Mask wide{thin.left - edge, thin.top + edge, thin.width + 2 * edge, thin.height + 2 * edge, {}};
    const int blocks = (wide.width + kBlock - 1) / kBlock;
    const size_t row = size_t(blocks) * kBlock + 2 * edge; // with room for shifts
    Bytes sharp(row * thin.height), all(row * wide.height);
    for (int y = 0; y < thin.height; ++y)
        std::copy_n(thin.alpha.begin() + size_t(y) * thin.width, thin.width,
                    sharp.begin() + y * row + 2 * edge);

    Bytes smeared = sharp; // by `reach` to both sides
    for (int reach = 0; reach <= edge; ++reach) {
        for (int up = -edge; up <= edge; ++up) {
            const float inBrush = radius + 1 - std::hypot(float(reach), float(up));
            const float nextInBrush = radius + 1 - std::hypot(float(reach + 1), float(up));
            if (inBrush <= 0 || nextInBrush >= 1) continue;
            const int share = static_cast<int>(std::min(inBrush, 1.0f) * 256);
            for (int y = 0; y < thin.height; ++y)
                raise(&all[(y + edge + up) * row + edge], &smeared[y * row + edge], share, blocks);
        }
        if (reach == edge) break;
        for (int y = 0; y < thin.height; ++y)
            for (const int aside : {-reach - 1, reach + 1})
                raise(&smeared[y * row + edge], &sharp[y * row + edge + aside], 256, blocks);
    }
    wide.alpha.reserve(size_t(wide.width) * wide.height);
    for (int y = 0; y < wide.height; ++y)
        wide.alpha.insert(wide.alpha.end(), all.begin() + y * row + edge,
                          all.begin() + y * row + edge + wide.width);
    return wide;
}

// Each value becomes the mean of itself and of `radius` others before and behind it, so many steps apart.
void smear(const uint8_t* sharp, uint8_t* smeared, size_t size, ptrdiff_t step, int radius) {
    const int count = 2 * radius + 1, share = (1 << 16) / count + 1;
    for (size_t done = 0; done < size; done += kBlock, sharp += kBlock, smeared += kBlock) {
        uint16_t sums[kBlock] = {};
        for (int i = -radius; i <= radius; ++i)
            for (int k = 0; k < kBlock; ++k)
                sums[k] += sharp[i * step + k];
        uint8_t means[kBlock];
        for (int k = 0; k < kBlock; ++k)
            means[k] = static_cast<uint8_t>((uint32_t(sums[k] + radius) * share) >> 16);
        std::memcpy(smeared, means, kBlock);
    }
}

// The edges are clear, so that it doesn't matter where one row ends and the next begins.
Mask blurred(const Mask& sharp, int radius) {
    const int edge = 2 * radius;
    Mask soft{sharp.left - edge, sharp.top + edge, sharp.width + 2 * edge, sharp.height + 2 * edge, {}};
    const size_t size = size_t(soft.width) * soft.height, reach = size_t(radius) * soft.width;
    Bytes alpha(size + 2 * reach + kBlock), next(alpha.size());
    for (int row = 0; row < sharp.height; ++row)
        std::copy_n(sharp.alpha.begin() + size_t(row) * sharp.width, sharp.width,
                    alpha.begin() + reach + size_t(row + edge) * soft.width + edge);
    for (int pass = 0; pass < 2; ++pass) // two make it round
        for (const int step : {1, soft.width}) {
            smear(&alpha[reach], &next[reach], size, step, radius);
            alpha.swap(next);
        }
    soft.alpha.assign(alpha.begin() + reach, alpha.begin() + reach + size);
    return soft;
}

Color4B laidOver(Color4B colour, int alpha, Color4B below) {
    const int rest = below.a * (255 - alpha) / 255, sum = alpha + rest;
    const auto mix = [&](int a, int b) { return static_cast<uint8_t>((a * alpha + b * rest) / sum); };
    return {mix(colour.r, below.r), mix(colour.g, below.g), mix(colour.b, below.b),
            static_cast<uint8_t>(sum)};
}

// Labels may have been drawn from the page, so it stays until the frame ends.
void dropOldestPage(Shelf& all) {
    Page* const oldest = all.pages.front().get();
    oldest->retain();
    releaseAtFrameEnd(oldest);
    all.pages.erase(all.pages.begin());
    const auto lies = [oldest](const auto& entry) { return entry.second.page == oldest; };
    std::erase_if(all.glyphs, lies);
    std::erase_if(all.strips, lies);
    all.masks.clear();
    ++all.edition;
}

// `rim`: columns at both sides that are stored but not shown.
GlyphPicture shelve(Shelf& all, const Mask& mask, int rim) {
    if (mask.width == 0 || mask.width >= kSide || mask.height >= kSide) return {};
    int x = 0, y = 0;
    if (all.pages.empty() || !all.pages.back()->place(mask, x, y)) {
        if (all.pages.size() == kMostPages) dropOldestPage(all);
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
    auto& masks = shelf().masks;
    if (const auto known = masks.find(key); known != masks.end()) return known->second;
    ++counters.newGlyphs;
    if (key.outline == 0) {
        const float brush = key.file->brush() * float(key.size) / 64;
        return masks[key] = brush > 0 ? widened(render(key), brush) : render(key);
    }
    Key thinKey = key;
    thinKey.outline = 0;
    return masks[key] = widened(maskOf(thinKey), float(key.outline) / 64);
}

// Shadows and outlines are made from the masks of what they lie under, and those are asked for next: each is
// made once for all.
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
    const Mask mask = takeMask({file, index, steps(look.pixelSize), steps(look.outline), 0});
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
