#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "base/bytes.h"
#include "base/geom.h"
#include "base/ref.h"

namespace engine {

// A picture in memory: RGBA, 8 bits each, rows from the top. Reading tells png, jpg and webp by
// their content; anything else counts as missing, and so does one too large for a phone. Usable on any
// thread.
class Image : public Ref {
public:
    static Ptr<Image> create(int width, int height, Color4B colour = {0, 0, 0, 0});
    static Ptr<Image> read(std::string_view name); // null when missing or broken, without a log line
    static Ptr<Image> decode(const Bytes& file);

    int width() const { return m_width; }
    int height() const { return m_height; }
    const uint8_t* pixels() const { return m_pixels.data(); }
    uint8_t* pixels() { return m_pixels.data(); }
    size_t bytes() const { return m_pixels.size(); }

    Color4B pixel(int x, int fromTop) const; // clear outside the picture
    void fill(int x, int fromTop, int width, int height, Color4B colour);

    // Colours multiplied by their alpha, as the renderer wants them; a second call does nothing.
    void premultiply();

    bool savePng(std::string_view path) const;
    bool saveJpg(std::string_view path, int quality = 90) const; // without alpha

private:
    bool save(std::string_view path, int jpgQuality) const; // 0: png

    int m_width = 0, m_height = 0;
    bool m_premultiplied = false;
    std::span<uint8_t> m_pixels;
    std::shared_ptr<void> m_memory; // in which they lie: our own, or taken over from the decoder
};

} // namespace engine
