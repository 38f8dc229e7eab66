/*
 * Turns png, jpg and webp bytes into RGBA pictures in memory and writes such pictures back to
 * disk. Decoding and measuring share one path: the head is parsed by hand, checked against the
 * size limits, and only then does decoding let a library near the data. A picture sees its pixels
 * through a span, while a shared pointer keeps the memory behind it alive, be it a byte array or
 * the decoder's surface. Saving works on a copy with the alpha multiplication undone, and writes a
 * draft that is renamed at the end.
 */
#include "engine/image.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <mutex>

#include "base/files.h"
#include "base/log.h"
#include "engine/image_size.h"

namespace engine {

namespace {

using Loader = SDL_Surface* (*)(SDL_RWops*);

// The length is compared first, so that memcmp stays inside the file: a four-letter tag at 12
// needs at least 16 bytes.
bool startsWith(const Bytes& file, std::string_view text, size_t at = 0) {
    return file.size() >= at + text.size() && std::memcmp(file.data() + at, text.data(), text.size()) == 0;
}

// Bytes beyond the end of the file count as 0.
int64_t bigEndian(const Bytes& file, size_t at, size_t count) {
    int64_t number = 0;
    for (size_t i = at; i < at + count; ++i)
        number = number << 8 | (i < file.size() ? file[i] : 0);
    return number;
}

// Fetches byte by byte and shifts each to its place, so 34 12 gives 0x1234 and the zeros past the
// end come from bigEndian.
int64_t littleEndian(const Bytes& file, size_t at, size_t count) {
    int64_t number = 0;
    for (size_t i = 0; i < count; ++i)
        number |= bigEndian(file, at + i, 1) << 8 * i;
    return number;
}

// What a file says of itself before anything is decoded.
struct Head {
    // Null means the kind was not recognised or no size was found; callers test it before they use
    // the sides.
    Loader load = nullptr;
    int64_t width = 0, height = 0;
};

// The size stands in the first segment that starts a frame.
Head jpgHead(const Bytes& file) {
    // Starts behind the two opening bytes. The size reaches up to at + 8, so the bound keeps it
    // inside the file; a file cut off earlier gives no loader.
    for (size_t at = 2; at + 8 < file.size() && file[at] == 0xff;) {
        const uint8_t mark = file[at + 1];
        // c4, c8 and cc lie among the frame marks but start no frame, so their bytes must not be
        // taken for a size.
        if (mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc)
            return {IMG_LoadJPG_RW, bigEndian(file, at + 7, 2), bigEndian(file, at + 5, 2)};
        if (mark < 0xc0 || (mark >= 0xd0 && mark <= 0xda)) break; // none of these belongs before it
        // An ff after an ff is padding and moves on by one. Otherwise the length counts its own
        // two bytes but not the mark: 16 moves on by 18. Even a length of 0 advances, so the loop
        // ends.
        at += mark == 0xff ? 1 : 2 + static_cast<size_t>(bigEndian(file, at + 2, 2));
    }
    return {};
}

Head webpHead(const Bytes& file) {
    constexpr int64_t kSide = 0x3fff; // fourteen bits
    // The extended form stores each side less one in three bytes: 1f 03 00 is 799, a side of 800.
    if (startsWith(file, "VP8X", 12))
        return {IMG_LoadWEBP_RW, littleEndian(file, 24, 3) + 1, littleEndian(file, 27, 3) + 1};
    // Here the sides are stored as they are, and the two bits above the fourteen hold a scaling
    // hint that must be masked off.
    if (startsWith(file, "VP8 ", 12))
        return {IMG_LoadWEBP_RW, littleEndian(file, 26, 2) & kSide, littleEndian(file, 28, 2) & kSide};
    if (!startsWith(file, "VP8L", 12)) return {};
    // Both sides less one are packed into one number, width lowest: 802915 is 99 + (49 << 14), a
    // picture of 100 by 50.
    const int64_t both = littleEndian(file, 21, 4);
    return {IMG_LoadWEBP_RW, (both & kSide) + 1, (both >> 14 & kSide) + 1};
}

Head headOf(const Bytes& file) {
    if (startsWith(file, "\x89PNG") && startsWith(file, "IHDR", 12))
        return {IMG_LoadPNG_RW, bigEndian(file, 16, 4), bigEndian(file, 20, 4)};
    if (startsWith(file, "\xff\xd8\xff")) return jpgHead(file);
    if (startsWith(file, "RIFF") && startsWith(file, "WEBP", 8)) return webpHead(file);
    return {};
}

// A file of a few kilobytes can ask for gigabytes, and head pictures come from the network.
bool isTooLarge(const Head& head) {
    constexpr int64_t kLongestSide = 8192, kMostPixels = 4096 * 4096;
    // The sides are tested first, so the product is formed only from numbers up to 8192 and cannot
    // overflow. 8192 by 2048 just passes, 8192 by 2049 does not.
    return std::max(head.width, head.height) > kLongestSide || head.width * head.height > kMostPixels;
}

// The loaders start their libraries on first use, which two threads must not do at once.
void startLoaders() {
    static std::once_flag started;
    std::call_once(started, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); });
}

// Takes the surface over.
SDL_Surface* asRgba(SDL_Surface* read) {
    // Null passes straight through, so decode needs a single test for failed loading and failed
    // conversion.
    if (!read || read->format->format == SDL_PIXELFORMAT_RGBA32) return read;
    SDL_Surface* converted = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(read);
    return converted;
}

} // namespace

std::optional<PixelSize> measureImage(std::string_view name) {
    constexpr size_t kHead = 4096; // enough unless a camera's remarks stand before a JPG's size
    Head head = headOf(Files::readBytes(name, kHead).value_or(Bytes{}));
    // The second try reads the whole file, for a JPG whose frame starts beyond the first piece.
    if (!head.load) head = headOf(Files::readBytes(name).value_or(Bytes{}));
    if (!head.load || isTooLarge(head)) return std::nullopt;
    return PixelSize{static_cast<int>(head.width), static_cast<int>(head.height)};
}

Ptr<Image> Image::create(int width, int height, Color4B colour) {
    auto image = Ptr<Image>::adopt(new Image);
    // At least one pixel each way, so a picture from here is never empty, even for a size of 0.
    image->m_width = std::max(width, 1);
    image->m_height = std::max(height, 1);
    const auto memory = std::make_shared<Bytes>(size_t(image->m_width) * image->m_height * 4);
    // The span points into the array, which must therefore never be resized; m_memory keeps it
    // alive.
    image->m_pixels = *memory;
    image->m_memory = memory;
    if (colour != Color4B(0, 0, 0, 0)) image->fill(0, 0, image->m_width, image->m_height, colour);
    return image;
}

Ptr<Image> Image::read(std::string_view name) {
    const auto file = Files::readBytes(name);
    return file ? decode(*file) : nullptr;
}

Ptr<Image> Image::decode(const Bytes& file) {
    startLoaders();
    const Head head = headOf(file);
    if (!head.load || isTooLarge(head)) return nullptr;
    // The stream reads from the file's own bytes without a copy, so they must outlast the loading.
    // The loaders leave it open, hence the close below, also after a failure.
    SDL_RWops* stream = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    SDL_Surface* surface = asRgba(head.load(stream));
    SDL_RWclose(stream);
    if (!surface) return nullptr;

    // Copying a large sheet would take half as long as decoding it. Rows of four-byte pixels have no gaps.
    auto image = Ptr<Image>::adopt(new Image);
    image->m_width = surface->w;
    image->m_height = surface->h;
    image->m_pixels = {static_cast<uint8_t*>(surface->pixels), size_t(surface->w) * surface->h * 4};
    // The surface's own deleter goes along into the untyped pointer, so the pixels are freed with
    // the last owner.
    image->m_memory = std::shared_ptr<SDL_Surface>(surface, SDL_FreeSurface);
    return image;
}

Color4B Image::pixel(int x, int fromTop) const {
    if (x < 0 || fromTop < 0 || x >= m_width || fromTop >= m_height) return {0, 0, 0, 0};
    const uint8_t* p = m_pixels.data() + (size_t(fromTop) * m_width + x) * 4;
    return {p[0], p[1], p[2], p[3]};
}

void Image::fill(int x, int fromTop, int width, int height, Color4B colour) {
    // Clips to the picture: x = -5 and width = 20 on a picture 10 wide fill columns 0 to 9. What
    // lies wholly outside leaves nothing to do.
    const int left = std::max(x, 0), right = std::min(x + width, m_width);
    const int top = std::max(fromTop, 0), bottom = std::min(fromTop + height, m_height);
    if (left >= right || top >= bottom) return;
    const size_t row = size_t(m_width) * 4;
    uint8_t* const first = m_pixels.data() + top * row + size_t(left) * 4;
    uint8_t* const end = first + size_t(right - left) * 4;
    for (uint8_t* pixel = first; pixel < end; pixel += 4) {
        pixel[0] = colour.r;
        pixel[1] = colour.g;
        pixel[2] = colour.b;
        pixel[3] = colour.a;
    }
    // Only the top row is painted pixel by pixel; the others are copies of it. Old pixels are
    // replaced, not blended.
    for (int below = 1; below < bottom - top; ++below)
        std::copy(first, end, first + below * row);
}

void Image::premultiply() {
    if (m_premultiplied) return;
    m_premultiplied = true;
    for (uint8_t *pixel = pixels(), *const end = pixel + bytes(); pixel < end; pixel += 4) {
        // Clear pixels lose their colour and solid ones stay as they are. Between them 127 is
        // added for rounding: 200 at alpha 128 becomes 100.
        const unsigned alpha = pixel[3];
        if (alpha == 0)
            std::memset(pixel, 0, 4);
        else if (alpha < 255)
            for (int channel = 0; channel < 3; ++channel)
                pixel[channel] = static_cast<uint8_t>((pixel[channel] * alpha + 127) / 255);
    }
}

bool Image::save(std::string_view path, int jpgQuality) const {
    Bytes straight(m_pixels.begin(), m_pixels.end());
    // Divides the alpha out again, with small rounding losses: 100 at alpha 128 gives 199. Clear
    // pixels are left alone, which also avoids a division by 0.
    if (m_premultiplied)
        for (size_t i = 0; i < straight.size(); i += 4)
            for (size_t c = i; c < i + 3 && straight[i + 3] > 0; ++c)
                straight[c] = static_cast<uint8_t>(std::min(255, straight[c] * 255 / straight[i + 3]));

    // The surface borrows the bytes of the copy, which must live until it is freed.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(straight.data(), m_width, m_height, 32,
                                                              m_width * 4, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return false;
    startLoaders();
    // Writing to a draft leaves an existing picture at the target untouched until the new one is
    // complete.
    const std::string target(path), draft = target + ".tmp";
    const int failed = jpgQuality > 0 ? IMG_SaveJPG(surface, draft.c_str(), jpgQuality)
                                      : IMG_SavePNG(surface, draft.c_str());
    SDL_FreeSurface(surface);
    if (failed == 0 && Files::rename(draft, target)) return true;
    logLine("picture not saved: %s", target.c_str());
    return false;
}

bool Image::savePng(std::string_view path) const {
    return save(path, 0);
}

// The lower bound matters: a quality of 0 would make save write a png.
bool Image::saveJpg(std::string_view path, int quality) const {
    return save(path, std::clamp(quality, 1, 100));
}

} // namespace engine
