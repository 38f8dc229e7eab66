// The cache of textures, and those whose pixels are on their way.

#include <algorithm>
#include <cstdio>
#include <map>

#include <GLES2/gl2.h>

#include "base/files.h"
#include "base/frame.h"
#include "base/missing.h"
#include "engine/decoder.h"
#include "engine/image_size.h"
#include "engine/late_textures.h"
#include "engine/renderer.h"
#include "engine/texture.h"

namespace engine {

namespace {

class FileTexture;

struct Cache {
    std::map<std::string, Ptr<Texture2D>, std::less<>> textures; // by full path
    std::map<std::string, std::vector<Textures::Done>, std::less<>> waiting;
    std::vector<FileTexture*> late;
    Ptr<Texture2D> standIn;
    float standInScale = 0;
};

// Never destroyed: others may let go of their textures while the program ends.
Cache& cache() {
    static Cache& theCache = *new Cache;
    return theCache;
}

Decoder& decoder() {
    static Decoder theDecoder;
    return theDecoder;
}

Textures::Decoding g_decoding = Textures::Decoding::Usual;

bool whenDrawn() {
    return g_decoding == Textures::Decoding::WhenDrawn;
}

// Has its size from the start. Its pixels come later, and once more after a lost context.
class FileTexture final : public Texture2D {
public:
    bool init(PixelSize size, std::string file) {
        Texture2D::init(Image::create(1, 1).get(), std::move(file));
        setPixelSize(size.width, size.height);
        return true;
    }
    ~FileTexture() override { std::erase(cache().late, this); }

    bool isLate() const { return std::ranges::count(cache().late, this) > 0; }

    void ask() {
        if (isLate()) return;
        cache().late.push_back(this);
        decoder().ask(file());
    }
    void take(const Image* image) {
        m_arrived = image;
        if (image && Renderer::context()) handle();
        m_arrived = nullptr;
    }

private:
    void upload() override {
        if (m_arrived) return refresh();
        Texture2D::upload(); // clear
        if (!whenDrawn()) return ask();
        const Ptr<Image> image = Image::read(file());
        if (!image) return reportMissing("picture", file());
        image->premultiply();
        take(image.get());
    }
    void refresh() override {
        if (m_arrived)
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, m_arrived->width(), m_arrived->height(), 0, GL_RGBA,
                         GL_UNSIGNED_BYTE, m_arrived->pixels());
    }

    const Image* m_arrived = nullptr;
};

// One path for all names of a file; a missing one stands for itself.
std::string pathOf(std::string_view name) {
    std::string path = Files::fullPath(name);
    return path.empty() ? std::string(name) : path;
}

Texture2D* cached(const std::string& path) {
    const auto found = cache().textures.find(path);
    return found == cache().textures.end() ? nullptr : found->second.get();
}

FileTexture* store(const std::string& path, PixelSize size) {
    auto* texture = make<FileTexture>(size, path);
    cache().textures[path] = texture;
    return texture;
}

bool isAwaited(const std::string& path) {
    const auto asked = cache().waiting.find(path);
    if (asked != cache().waiting.end() && !asked->second.empty()) return true;
    cache().waiting.erase(path); // all have cancelled
    return false;
}

void answer(const std::string& path, Texture2D* texture) {
    const auto asked = cache().waiting.extract(path);
    for (const Textures::Done& done : asked.mapped())
        done(texture);
}

void answerInFrame(const std::string& path, Texture2D* texture) {
    post([path, held = Ptr(texture)] {
        if (isAwaited(path)) answer(path, held.get());
    });
}

void finish(const Decoder::Picture& picture) {
    const auto& [path, image] = picture;
    const bool awaited = isAwaited(path);
    if (awaited && image && !cached(path)) store(path, {image->width(), image->height()})->take(image.get());
    const auto taken = std::erase_if(cache().late, [&](FileTexture* texture) {
        if (texture->file() != path) return false;
        texture->take(image.get());
        return true;
    });
    if (!image) {
        cache().textures.erase(path);
        if (awaited || taken > 0) reportMissing("picture", path);
    }
    if (awaited) answerInFrame(path, cached(path));
}

} // namespace

Texture2D* Textures::find(std::string_view name) {
    const std::string path = pathOf(name);
    if (Texture2D* texture = cached(path)) return texture;
    const std::optional<PixelSize> size = measureImage(path);
    if (!size) return nullptr;
    FileTexture* texture = store(path, *size);
    if (!whenDrawn()) texture->ask();
    return texture;
}

Texture2D* Textures::load(std::string_view name) {
    if (Texture2D* texture = find(name)) return texture;
    reportMissing("picture", name);
    return standIn();
}

// 64 x 64 units, as sizes get divided by: seen by developers, clear for players.
Texture2D* Textures::standIn() {
    Cache& all = cache();
    if (all.standIn && all.standInScale == contentScale()) return all.standIn.get();
    const int side = static_cast<int>(64 * contentScale()), half = side / 2;
    Ptr<Image> image = Image::create(side, side);
#ifndef NDEBUG
    image->fill(0, 0, side, side, {255, 0, 255});
    image->fill(0, 0, half, half, {0, 0, 0});
    image->fill(half, half, half, half, {0, 0, 0});
#else
    (void)half;
#endif
    all.standIn = make<Texture2D>(image.get());
    all.standInScale = contentScale();
    return all.standIn.get();
}

void Textures::loadInBackground(std::string_view name, Done done) {
    const std::string path = pathOf(name);
    const auto [asked, isNew] = cache().waiting.try_emplace(path);
    asked->second.push_back(std::move(done));
    if (!isNew) return;
    const auto* known = static_cast<FileTexture*>(whenDrawn() ? find(name) : cached(path));
    if (whenDrawn() || (known && !known->isLate()))
        answerInFrame(path, cached(path));
    else
        decoder().ask(path);
}

bool LateTextures::none() {
    return decoder().idle();
}

void LateTextures::takeSome() {
    constexpr size_t kBytesAFrame = 8 << 20; // of a phone's bus, some two milliseconds
    for (size_t bytes = 0; bytes < kBytesAFrame;) {
        const auto picture = decoder().take();
        if (!picture) return;
        if (picture->image) bytes += picture->image->bytes();
        finish(*picture);
    }
}

bool LateTextures::takeAll() {
    bool any = false;
    while (const auto picture = decoder().await()) {
        finish(*picture);
        any = true;
    }
    return any;
}

void LateTextures::renew() {
    for (const auto& [path, texture] : cache().textures)
        texture->handle();
}

void Textures::setDecoding(Decoding decoding) {
    g_decoding = decoding;
}

void Textures::cancel(std::string_view name) {
    const auto asked = cache().waiting.find(pathOf(name));
    if (asked != cache().waiting.end()) asked->second.clear();
}

void Textures::remove(Texture2D* texture) {
    std::erase_if(cache().textures, [texture](const auto& entry) { return entry.second == texture; });
}

void Textures::remove(std::string_view name) {
    cache().textures.erase(pathOf(name));
}

void Textures::removeUnused() {
    std::erase_if(cache().textures, [](const auto& entry) { return entry.second->refCount() == 1; });
}

std::string Textures::report() {
    std::string text;
    size_t total = 0;
    char line[64];
    for (const auto& [path, texture] : cache().textures) {
        const size_t bytes = size_t(texture->pixelWidth()) * texture->pixelHeight() * 4;
        total += bytes;
        std::snprintf(line, sizeof line, "%5d x %-5d %7zu KB %3d users  ", texture->pixelWidth(),
                      texture->pixelHeight(), bytes / 1024, texture->refCount() - 1);
        text += line + path + '\n';
    }
    std::snprintf(line, sizeof line, "%zu textures, %zu KB", cache().textures.size(), total / 1024);
    return text + line;
}

} // namespace engine
