// The cache of textures, and decoding them on another thread.

#include <condition_variable>
#include <cstdio>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

#include <SDL_thread.h>

#include "base/files.h"
#include "base/frame.h"
#include "base/missing.h"
#include "engine/image_size.h"
#include "engine/texture.h"

namespace engine {

namespace {

struct Cache {
    std::map<std::string, Ptr<Texture2D>, std::less<>> textures; // by full path
    std::map<std::string, std::vector<Textures::Done>, std::less<>> waiting;
    Ptr<Texture2D> standIn;
    float standInScale = 0;
};

Cache& cache() {
    static Cache theCache;
    return theCache;
}

// One path for all names of a file; a missing one stands for itself.
std::string pathOf(std::string_view name) {
    std::string path = Files::fullPath(name);
    return path.empty() ? std::string(name) : path;
}

Texture2D* cached(const std::string& path) {
    const auto found = cache().textures.find(path);
    return found == cache().textures.end() ? nullptr : found->second.get();
}

Texture2D* store(const std::string& path, Image* image) {
    Texture2D* texture = image ? make<Texture2D>(image, path) : nullptr;
    if (texture) cache().textures[path] = texture;
    return texture;
}

bool isAwaited(const std::string& path) {
    const auto asked = cache().waiting.find(path);
    if (asked != cache().waiting.end() && !asked->second.empty()) return true;
    cache().waiting.erase(path); // all have cancelled
    return false;
}

void answer(const std::string& path, Texture2D* texture) {
    const Ptr<Texture2D> alive(texture);
    if (!texture) reportMissing("picture", path);
    const auto asked = cache().waiting.extract(path);
    for (const Textures::Done& done : asked.mapped())
        done(texture);
}

Textures::Decoding g_decoding = Textures::Decoding::Usual;

// Has its size from the start, but reads its pixels only when it is first drawn.
class LateTexture : public Texture2D {
public:
    bool init(PixelSize size, std::string file) {
        Texture2D::init(Image::create(1, 1).get(), std::move(file));
        setPixelSize(size.width, size.height);
        return true;
    }

private:
    void refresh() override {
        if (!std::exchange(m_read, true)) upload();
    }

    bool m_read = false;
};

Texture2D* storeLate(const std::string& path) {
    const std::optional<PixelSize> size = measureImage(path);
    return size ? (cache().textures[path] = make<LateTexture>(*size, path)).get() : nullptr;
}

// Decodes one picture after the other. Its answers go to the game thread, in order.
class Decoder {
public:
    ~Decoder() {
        {
            const std::lock_guard lock(m_mutex);
            m_stopped = true;
        }
        m_wake.notify_one();
        if (m_thread.joinable()) m_thread.join();
    }

    void ask(std::string path) {
        const std::lock_guard lock(m_mutex);
        m_paths.push_back(std::move(path));
        if (!m_thread.joinable()) m_thread = std::thread([this] { work(); });
        m_wake.notify_one();
    }

private:
    void work() {
        std::unique_lock lock(m_mutex);
        while (true) {
            m_wake.wait(lock, [this] { return m_stopped || !m_paths.empty(); });
            if (m_stopped) break;
            const std::string path = std::move(m_paths.front());
            m_paths.pop_front();
            lock.unlock();
            Ptr<Image> image = Image::read(path);
            if (image) image->premultiply();
            post([path, image] { finish(path, image.get()); });
            lock.lock();
        }
        SDL_TLSCleanup(); // where the picture library keeps this thread's errors
    }

    static void finish(const std::string& path, Image* image) {
        if (isAwaited(path)) answer(path, cached(path) ? cached(path) : store(path, image));
    }

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<std::string> m_paths;
    std::thread m_thread;
    bool m_stopped = false;
};

} // namespace

Texture2D* Textures::find(std::string_view name) {
    const std::string path = pathOf(name);
    if (Texture2D* texture = cached(path)) return texture;
    return g_decoding == Decoding::WhenDrawn ? storeLate(path) : store(path, Image::read(path).get());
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
    static Decoder decoder;
    const std::string path = pathOf(name);
    const auto [asked, isNew] = cache().waiting.try_emplace(path);
    asked->second.push_back(std::move(done));
    if (!isNew) return;
    const bool simulated = g_decoding != Decoding::Usual;
    if (const Ptr<Texture2D> known = simulated ? find(name) : cached(path); known || simulated)
        post([path, known] {
            if (isAwaited(path)) answer(path, known.get());
        });
    else
        decoder.ask(path);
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
