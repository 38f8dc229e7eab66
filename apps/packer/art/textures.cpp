// From drawings to picture files, sheets and atlases.

#include <webp/encode.h>

#include <algorithm>
#include <climits>
#include <cstring>
#include <span>

#include "canvas.h"
#include "formats.h"
#include "studio.h"

namespace art {

namespace {

// Both limits include the rim, so a picture itself can be at most 2046 pixels wide.
constexpr int kWidest = 2048, kHighest = 4096; // pixels
constexpr int kRim = 1;                        // of a frame's own edge pixels, or tiles would show seams

// A rectangle in whole pixels counted from the top left; x + w and y + h lie just past its last
// column and row.
struct Area {
    int x = 0, y = 0, w = 0, h = 0;
};

// Where a picture lies in a texture, and what part of it that is.
struct Place {
    // x and y are the corner of the kept part itself, with the rim outside of it, so both are at
    // least 1 once stack() has run.
    int page = 0, x = 0, y = 0;
    Area kept;
};

// The surface is spoilt: files hold straight colours.
std::string toWebp(const Surface& surface, bool lossy) {
    const Pixels pixels(surface.get());
    for (size_t i = 0; i < pixels.count(); ++i) {
        uint8_t* const p = pixels[i];
        // Cairo stores colours multiplied by their alpha, so they are divided by it here, rounded
        // to the nearest: 64 at alpha 128 becomes (64 * 255 + 64) / 128 = 128. Alpha 0 would
        // divide by zero and 255 changes nothing, so both are passed over. The minimum keeps a
        // colour greater than its alpha from wrapping round in the byte.
        for (int k = 0; k < 3 && p[3] > 0 && p[3] < 255; ++k)
            p[k] = uint8_t(std::min(255, (p[k] * 255 + p[3] / 2) / p[3]));
    }
    WebPConfig config;
    WebPPicture picture;
    if (!WebPConfigInit(&config) || !WebPPictureInit(&picture)) throw Error("the WebP library doesn't fit");
    config.lossless = !lossy;
    config.quality = lossy ? 92 : 0; // without loss it is the effort
    config.method = lossy ? 0 : 2;   // such a sheet takes longer to write, but is smaller and read sooner
    std::string bytes;
    picture.use_argb = 1;
    // The encoder reads the surface's own memory, so the surface must live until WebPEncode
    // returns. WebPPictureFree releases what the library allocated and leaves these pixels alone.
    picture.argb = reinterpret_cast<uint32_t*>(pixels[0]);
    picture.width = picture.argb_stride = pixels.width;
    picture.height = pixels.height;
    picture.custom_ptr = &bytes;
    // The library may hand over the file in several pieces, so each is appended; answering 0 would
    // stop the encoding.
    picture.writer = [](const uint8_t* data, size_t size, const WebPPicture* from) {
        static_cast<std::string*>(from->custom_ptr)->append(reinterpret_cast<const char*>(data), size);
        return 1;
    };
    const bool encoded = WebPEncode(&config, &picture);
    // This stands before the check so that the picture is released after a failure too.
    WebPPictureFree(&picture);
    if (!encoded) throw Error("the picture cannot be encoded");
    return bytes;
}

// Big and opaque. Stored with a little loss, such a picture is a tenth of the size.
bool isBackground(const Pixels& pixels) {
    constexpr size_t kFewestPixels = 256 * 256;
    for (size_t i = 0; i < pixels.count(); ++i)
        if (pixels[i][3] < 255) return false;
    // 512 by 128 just reaches the limit with 65536 pixels; 255 by 257 misses it by one.
    return pixels.count() >= kFewestPixels;
}

// The cache holds raw pixels, still multiplied by alpha. Hit or miss, they are copied into a new
// surface, so the caller owns the result and may change it without touching the cache.
Surface painted(const Picture& picture, Cache& cache) {
    const Drawing& drawing = picture.drawing;
    const std::string bytes = cache.get("pixels " + drawing.key(), [&] {
        const Surface surface = at(picture.place, [&] { return paint(drawing); });
        const Pixels pixels(surface.get());
        return std::string(reinterpret_cast<const char*>(pixels[0]), 4 * pixels.count());
    });
    Surface surface = makeSurface(drawing.pixelWidth(), drawing.pixelHeight());
    const Pixels pixels(surface.get());
    bytes.copy(reinterpret_cast<char*>(pixels[0]), 4 * pixels.count());
    return surface;
}

// All that can be seen, with a clear pixel around it.
Area visiblePart(const Surface& surface) {
    const Pixels pixels(surface.get());
    int left = pixels.width, top = pixels.height, right = 0, bottom = 0;
    for (size_t i = 0; i < pixels.count(); ++i) {
        if (!pixels[i][3]) continue;
        const int x = int(i) % pixels.width, y = int(i) / pixels.width;
        // The right and bottom bounds are exclusive, hence + 2 against - 1: one visible pixel at x
        // = 5 of 10 gives left 4 and right 7, three columns. At x = 0 there is no column to the
        // left, so left stays 0 and two columns remain.
        left = std::min(left, std::max(x - 1, 0));
        top = std::min(top, std::max(y - 1, 0));
        right = std::max(right, std::min(x + 2, pixels.width));
        bottom = std::max(bottom, std::min(y + 2, pixels.height));
    }
    // A picture with nothing to see still keeps one pixel, so that its area is never empty.
    return right > 0 ? Area{left, top, right - left, bottom - top} : Area{0, 0, 1, 1};
}

// Drops the pictures, the highest first, each onto the lowest place of a page of that width. Answers the
// pixels of all pages.
int64_t stack(std::vector<Place>& places, int width) {
    // Pointers are sorted rather than the places, because the caller matches the results to its
    // pictures by position.
    std::vector<Place*> order;
    for (Place& place : places)
        order.push_back(&place);
    // Pictures of the same height keep their given order, so the same input is laid out the same
    // way each time.
    std::ranges::stable_sort(order, std::greater{}, [](const Place* place) { return place->kept.h; });

    std::vector<int> heights(width); // up to which each column is taken
    int page = 0, right = 0;
    int64_t pixels = 0;
    for (Place* place : order) {
        const int w = place->kept.w + 2 * kRim, h = place->kept.h + 2 * kRim;
        int x = 0, y = INT_MAX;
        // No place may be wider than the page with its rim, or this loop finds no position;
        // arrange() and packTightly() see to that.
        for (int left = 0; left + w <= width; ++left) {
            // Where the column to the left is just as high, starting there is no worse, so only
            // the steps of the skyline are tried. Of equally low places the leftmost wins.
            if (left > 0 && heights[left] == heights[left - 1]) continue;
            const int floor = std::ranges::max(std::span(heights).subspan(left, w));
            if (floor < y) std::tie(x, y) = std::pair(left, floor);
        }
        // A full page is counted at its greatest height and is not returned to, even if a later,
        // smaller picture would fit there.
        if (y + h > kHighest) {
            pixels += int64_t(width) * kHighest;
            std::ranges::fill(heights, 0);
            x = y = right = 0;
            ++page;
        }
        // What lies beneath the picture counts as taken, gaps included. On a page 32 wide, a kept
        // part of 10 by 20 takes columns 0 to 11 up to 22; one of 10 by 10 then finds height 0 at
        // column 12 and gets x = 13, y = 1.
        std::fill_n(heights.begin() + x, w, y + h);
        right = std::max(right, x + w);
        *place = {page, x + kRim, y + kRim, place->kept};
    }
    // The last page counts only as far as it is filled: 24 * 22 = 528 pixels in the example above.
    return pixels + int64_t(right) * std::ranges::max(heights);
}

// A clear pixel costs as much to decode and to keep as any other, so several widths are tried.
std::vector<Place> packTightly(std::vector<Place> places) {
    constexpr int kStep = 32;
    int narrowest = kStep;
    for (const Place& place : places)
        narrowest = std::max(narrowest, place.kept.w + 2 * kRim);
    std::vector<Place> best = places;
    // The widest page comes first, and its result stands if no other is better, even when it needs
    // several pages.
    int64_t fewest = stack(best, kWidest);
    // With a widest kept part of 500 pixels the limit is 502, and 512 is the last width tried.
    for (int width = kWidest - kStep; width >= narrowest; width -= kStep) {
        const int64_t pixels = stack(places, width);
        // Any page number but 0 means that the pictures spilled over, so a narrower width is taken
        // only if one page holds them all. On a tie the wider page stays.
        if (pixels >= fewest || std::ranges::any_of(places, &Place::page)) continue;
        fewest = pixels;
        best = places;
    }
    return best;
}

// Lays the different drawings of a texture on pages, and paints these.
class Pages {
public:
    Pages(const Texture& texture, Cache& cache)
        : m_cache(cache) {
        // Pictures with equal drawings share one entry, and so one place. The map points into the
        // texture, which must outlive this object, as must the cache.
        for (const auto* pictures : {&texture.frames, &texture.regions})
            for (const Picture& picture : *pictures)
                m_pictures.emplace(picture.drawing.key(), &picture);
        // The map is sorted, so the joined key does not depend on the order in which the texture
        // names its pictures.
        for (const auto& [key, picture] : m_pictures)
            m_key += key;

        // The places are stored as raw bytes in the order of m_pictures, so they are read rightly
        // only by code with the same layout of Place.
        const std::string bytes = cache.get("places " + m_key, [this] {
            const std::vector<Place> places = arrange();
            return std::string(reinterpret_cast<const char*>(places.data()), places.size() * sizeof(Place));
        });
        for (const auto& [key, picture] : m_pictures) {
            // This must be computed before m_places[key] adds the entry, or each picture would
            // read the place of the next one.
            const size_t offset = m_places.size() * sizeof(Place);
            bytes.copy(reinterpret_cast<char*>(&m_places[key]), sizeof(Place), offset);
            m_count = std::max(m_count, m_places[key].page + 1);
        }
    }

    int count() const { return m_count; }
    const Place& placeOf(const Picture& picture) const { return m_places.at(picture.drawing.key()); }

    // The size that a page needs, with the last rim. place.x already counts the left one: 13 + 10
    // + 1 = 24.
    Area extent(int page) const {
        Area all;
        for (const auto& [key, place] : m_places) {
            if (place.page != page) continue;
            all.w = std::max(all.w, place.x + place.kept.w + kRim);
            all.h = std::max(all.h, place.y + place.kept.h + kRim);
        }
        return all;
    }

    std::string file(int page) const {
        // On a hit nothing is painted or encoded. The key needs the page number because all pages
        // share m_key.
        return m_cache.get("page " + std::to_string(page) + m_key,
                           [&] { return toWebp(compose(page), false); });
    }

private:
    std::vector<Place> arrange() const {
        std::vector<Place> places;
        for (const auto& [key, picture] : m_pictures) {
            const Area whole{0, 0, picture->drawing.pixelWidth(), picture->drawing.pixelHeight()};
            // The whole width is tested, before any trimming, which can only make it smaller; so
            // stack() has room for each picture.
            if (whole.w + 2 * kRim > kWidest) throw Error(picture->place + ": too wide for a sheet");
            places.push_back(
                {0, 0, 0, picture->drawing.trimmed ? visiblePart(painted(*picture, m_cache)) : whole});
        }
        return packTightly(places);
    }

    Surface compose(int page) const {
        const Area all = extent(page);
        Surface surface = makeSurface(all.w, all.h);
        const Context c = makeContext(surface);
        for (const auto& [key, place] : m_places) {
            if (place.page != page) continue;
            const Surface picture = painted(*m_pictures.at(key), m_cache);
            // The picture is shifted so that its pixel kept.x lands on place.x: with kept.x = 4
            // and place.x = 13 its origin lies at 9.
            cairo_set_source_surface(c.get(), picture.get(), place.x - place.kept.x, place.y - place.kept.y);
            // The rectangle is a rim wider than the kept part on each side. Beyond the picture's
            // border this repeats its edge pixels; otherwise the rim would stay clear there.
            cairo_pattern_set_extend(cairo_get_source(c.get()), CAIRO_EXTEND_PAD);
            cairo_rectangle(c.get(), place.x - kRim, place.y - kRim, place.kept.w + 2 * kRim,
                            place.kept.h + 2 * kRim);
            cairo_fill(c.get());
        }
        return surface;
    }

    Cache& m_cache;
    std::map<std::string, const Picture*> m_pictures; // by their drawings' keys
    std::map<std::string, Place> m_places;
    std::string m_key;
    int m_count = 0;
};

std::string pair(double x, double y) {
    return toText(x) + "," + toText(y);
}

// The offset leads from the centre of the whole picture to that of the kept part, with y upwards.
// Of 100 by 80 pixels, a part of 40 by 30 at (10, 5) gives 10 + (40 - 100) / 2 = -20 and (80 - 30)
// / 2 - 5 = 20. An untrimmed picture gives 0,0.
std::string frameEntry(const Picture& frame, const Place& place) {
    const int width = frame.drawing.pixelWidth(), height = frame.drawing.pixelHeight();
    const Area& kept = place.kept;
    const auto entry = [](const std::string& key, const std::string& value) {
        return "<key>" + key + "</key><string>{" + value + "}</string>";
    };
    return "<key>" + frame.name + "</key><dict>" +
           entry("frame", "{" + pair(place.x, place.y) + "},{" + pair(kept.w, kept.h) + "}") +
           entry("offset", pair(kept.x + (kept.w - width) / 2.0, (height - kept.h) / 2.0 - kept.y)) +
           entry("sourceSize", pair(width, height)) + "</dict>\n";
}

// Here the offset is counted from the bottom left corner instead: the same part gives 10 and 80 -
// 5 - 30 = 45.
std::string regionEntry(const Picture& region, const Place& place) {
    const int width = region.drawing.pixelWidth(), height = region.drawing.pixelHeight();
    const Area& kept = place.kept;
    return region.name + "\n  xy: " + pair(place.x, place.y) + "\n  size: " + pair(kept.w, kept.h) +
           "\n  orig: " + pair(width, height) + "\n  offset: " + pair(kept.x, height - kept.y - kept.h) +
           "\n";
}

} // namespace

Files makeSingle(const Picture& picture, Cache& cache) {
    const auto make = [&] {
        const Surface surface = paint(picture.drawing);
        // The opacity is judged before toWebp() spoils the surface.
        return toWebp(surface, isBackground(Pixels(surface.get())));
    };
    const std::string bytes =
        cache.get("single " + picture.drawing.key(), [&] { return at(picture.place, make); });
    Files files{{picture.name.substr(0, picture.name.rfind('.')) + ".webp", bytes}};
    // Patterns are also read without the sprite factory, which changes the ending.
    if (picture.name.find("singlepot/") != std::string::npos) files[picture.name] = bytes;
    return files;
}

Files makeTexture(const std::string& name, const Texture& texture, Cache& cache) {
    const Pages pages(texture, cache);
    if (pages.count() > 1 && !texture.group)
        throw Error(texture.place + ": " + name + " doesn't fit one texture of " + pair(kWidest, kHighest) +
                    " pixels");
    Files files;
    for (int page = 0; page < pages.count(); ++page) {
        // Later pages put their number in place of the name's last character: "sheet0" is followed
        // by "sheet1".
        const std::string stem = page == 0 ? name : name.substr(0, name.size() - 1) + std::to_string(page);
        std::string frames, regions;
        for (const Picture& frame : texture.frames)
            if (const Place& place = pages.placeOf(frame); place.page == page)
                frames += frameEntry(frame, place);
        for (const Picture& region : texture.regions)
            if (const Place& place = pages.placeOf(region); place.page == page)
                regions += regionEntry(region, place);

        // The folder depends on the frames of the whole texture, not of this page, so its pages
        // lie together.
        files[(texture.frames.empty() ? "autospine/" : "autores/") + stem + ".webp"] = pages.file(page);
        if (!frames.empty())
            files["autores/" + stem + ".plist"] =
                propertyList("<key>frames</key><dict>\n" + frames + "</dict>");
        if (regions.empty()) continue;
        const Area all = pages.extent(page);
        // Each page has a property list of its own, but all pages add their regions to one atlas,
        // named after the first.
        files["autospine/" + name + ".atlas"] +=
            "\n" + stem + ".webp\nsize: " + pair(all.w, all.h) + "\n" + regions;
    }
    return files;
}

} // namespace art
