/*
 * Shows a picture by its URL. init takes it from the folder if its texture can be had there;
 * otherwise it sets the default frame and sends a request, whose reply is stored under the URL's
 * MD5 and put on the sprite. m_framesChosen ties these together: it grows with each default frame,
 * and a reply that set out under another number is not shown.
 */
#include "ui/widgets/SpriteEx.h"

#include <algorithm>
#include <cctype>

#include "base/files.h"
#include "base/http.h"
#include "base/log.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/codes/Md5.h"

using namespace engine;

namespace {

constexpr int kHttpOk = 200;

std::string cacheFolder() {
    return Files::writablePath() + HeadPictureFolder;
}

std::string cacheFile(const std::string& url) {
    return cacheFolder() + SpriteEx::_genUrlKey(url) + ".jpg";
}

} // namespace

SpriteEx* SpriteEx::createWithUrl(const std::string& url, Size size, const std::string& defaultImage) {
    return make<SpriteEx>(url, size, defaultImage);
}

bool SpriteEx::init(const std::string& url, Size size, const std::string& defaultImage) {
    m_displaySize = size;
    if (!url.empty() && _createWithLocal(url)) return true;
    // Before the request, which notes m_framesChosen: a frame chosen after it would make the reply
    // count as outdated.
    if (!defaultImage.empty()) updateWithDefaultImage(defaultImage);
    if (!url.empty()) logLine("TTTT updateWithUrl+%s", url.c_str());
    updateWithUrl(url, size);
    return true;
}

void SpriteEx::updateWithUrl(const std::string& url, Size size) {
    m_displaySize = size;
    if (url.empty()) return;
    // The captured Ptr keeps the sprite alive until the reply has come, even if it has left its
    // screen.
    const auto arrived = [self = Ptr(this), url, framesChosen = m_framesChosen](const HttpResponse& reply) {
        if (!reply.ok || reply.status != kHttpOk) return;
        const Ptr<Image> image = Image::decode(Bytes(reply.body.begin(), reply.body.end()));
        if (!image) return;
        // Stands before the check below, so a picture that comes too late to be shown is still
        // stored. The lambda holds the image until then.
        Timers::once(image.get(), "save", 0, [image, url](float) { _saveInLocal(*image, url); });
        if (self->m_framesChosen != framesChosen) return;
        self->setTexture(make<Texture2D>(image.get()));
        self->fill(self->m_displaySize);
    };
    HttpClient::send({.url = url, .headers = {"Content-Type: text/html; charset=utf-8"}}, arrived);
}

void SpriteEx::updateWithDefaultImage(const std::string& name) {
    ++m_framesChosen;
    // Measured before setFrame changes the content size: a frame of 200 at scale 0.5 shows 100, so
    // a new one of 50 gets scale 2.
    const Size shown =
        frame() ? Size{contentSize().width * scaleX(), contentSize().height * scaleY()} : m_displaySize;
    setFrame(name);
    fill(shown);
}

void SpriteEx::fill(Size size) {
    // Each axis has its own scale, so proportions may change: 50 by 200 in a size of 100 by 100
    // gets 2 and 0.5.
    setScale(size.width / contentSize().width, size.height / contentSize().height);
}

std::string SpriteEx::_genUrlKey(const std::string& url) {
    std::string key = Common::MD5::md5(url);
    std::ranges::transform(key, key.begin(), [](unsigned char digit) { return char(std::tolower(digit)); });
    return key;
}

bool SpriteEx::_createWithLocal(const std::string& url) {
    const std::string file = cacheFile(url);
    if (!Files::exists(file)) return logLine("TTTT No isFileExist+%s", file.c_str()), false;
    Texture2D* saved = Textures::find(file);
    if (!saved) return logLine("TTTT No texture+%s", file.c_str()), false;
    setTexture(saved);
    fill(m_displaySize);
    return true;
}

void SpriteEx::_saveInLocal(const Image& image, const std::string& url) {
    const std::string file = cacheFile(url);
    if (Files::makeFolders(cacheFolder()) && image.saveJpg(file)) Textures::remove(file); // an older picture
}
