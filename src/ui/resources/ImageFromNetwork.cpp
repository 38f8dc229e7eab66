#include "ui/resources/ImageFromNetwork.h"

#include <algorithm>

#include "base/log.h"
#include "base/timers.h"
#include "core/Singleton.h"
#include "engine/image.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr float kFirstPause = 2, kLongestPause = 60;

Texture2D* textureFrom(const std::string& file) {
    const Ptr<Image> image = Image::decode(Bytes(file.begin(), file.end()));
    return image ? make<Texture2D>(image.get()) : nullptr;
}

void show(Texture2D* texture) {
    if (!texture || !Stage::scene()) return;
    auto* sprite = make<Sprite>(texture);
    sprite->setScale(2);
    sprite->setPosition(200, 200);
    Stage::scene()->add(sprite);
}

} // namespace

ImageFromNetwork* ImageFromNetwork::getInstance() {
    return Singleton<ImageFromNetwork>::getInstance();
}

void ImageFromNetwork::addRequest(const std::string& tag, const std::string& url) {
    Timers::stop(this, tag);
    m_images[tag] = {.url = url, .texture = {}};
    doHttpRequest(url, tag);
}

Texture2D* ImageFromNetwork::getFixedIdTexture(const std::string& tag) const {
    const auto found = m_images.find(tag);
    return found == m_images.end() ? nullptr : found->second.texture.get();
}

void ImageFromNetwork::doHttpRequest(const std::string& url, const std::string& tag) {
    HttpClient::send({.url = url, .headers = {}, .body = {}, .tag = tag},
                     [this](const HttpResponse& response) { onHttpRequestImageCompleted(response); });
}

void ImageFromNetwork::onHttpRequestImageCompleted(const HttpResponse& response) {
    const std::string& tag = response.request.tag;
    const auto found = m_images.find(tag);
    if (!response.ok) {
        logLine("error buffer: %s", response.error.c_str());
        if (found != m_images.end()) requestAgain(response.request, found->second);
        return;
    }
    logLine("tag of %s picture completed !!!", tag.c_str());
    if (found == m_images.end()) return;
    found->second.texture = textureFrom(response.body);
    show(found->second.texture.get());
}

void ImageFromNetwork::requestAgain(const HttpRequest& failed, NetworkImageInfo& image) {
    if (image.url != failed.url) return; // the tag shows another picture by now
    image.pause = std::clamp(2 * image.pause, kFirstPause, kLongestPause);
    Timers::once(this, failed.tag, image.pause, [this, url = failed.url, tag = failed.tag](float) {
        doHttpRequest(url, tag);
        logLine("tag of %s request again !!!", tag.c_str());
    });
}
