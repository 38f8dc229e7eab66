#pragma once

#include <string>

#include "engine/image.h"
#include "engine/names.h"
#include "engine/sprite.h"

// A picture from the web, such as a player's head. A frame stands in until it has come; then it is kept in
// a folder for the rest of this run. Whatever it shows is scaled to the size that was asked for.
class SpriteEx : public engine::Sprite {
public:
    static SpriteEx* create() { return createWithUrl({}, {100, 100}, {}); }
    static SpriteEx* createWithUrl(const std::string& url, Size size, const std::string& defaultImage);
    bool init(const std::string& url, Size size, const std::string& defaultImage);

    // These two always download.
    void updateWithUrl(const std::string& url) { updateWithUrl(url, m_displaySize); }
    void updateWithUrl(const std::string& url, Size size);
    void updateWithDefaultImage(const std::string& name); // also in place of what is still on its way

    static std::string _genUrlKey(const std::string& url);

private:
    using Sprite::init;
    bool _createWithLocal(const std::string& url);
    static void _saveInLocal(const engine::Image& image, const std::string& url);
    void fill(Size size);

    Size m_displaySize;
    int m_framesChosen = 0;
};
