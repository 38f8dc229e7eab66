/*
 * Turns a name into a sprite or a frame by looking among the loaded frames first and the pictures
 * next, except that single names go straight to the pictures.
 */
#include "ui/resources/SpriteFactory.h"

#include "base/files.h"
#include "core/Constants.h"
#include "core/Singleton.h"
#include "engine/sprite.h"

using namespace engine;

namespace Common {

SpriteFactory* SpriteFactory::GetInstance() {
    return Singleton<SpriteFactory>::getInstance();
}

SpriteFactory::SpriteFactory() {
    // GenResName() strips the folder, so finding the bare file name relies on this path.
    Files::addSearchPath("single");
}

bool SpriteFactory::IsSingle(std::string_view name) {
    return name.find("single/") != name.npos || name.find("singlepot/") != name.npos;
}

std::string SpriteFactory::GenResName(std::string_view name) {
    // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole name stays.
    name = name.substr(name.rfind('/') + 1);
    const size_t dot = name.rfind('.');
    return dot == name.npos ? std::string(name) : std::string(name.substr(0, dot + 1)) + AUTORES_FORMAT;
}

Sprite* SpriteFactory::Create(std::string_view name, bool rename) const {
    const bool single = IsSingle(name);
    if (SpriteFrame* frame = single ? nullptr : Frames::find(name)) return make<Sprite>(frame);
    // `rename` matters for single names only; with false, "single/x.png" is looked for as written.
    Texture2D* texture = Textures::find(single && rename ? GenResName(name) : std::string(name));
    return texture ? make<Sprite>(texture) : nullptr;
}

SpriteFrame* SpriteFactory::GetFrame(std::string_view name) const {
    if (IsSingle(name)) return make<SpriteFrame>(Textures::load(GenResName(name)));
    // A loaded frame wins over a file of the same name, as in Create().
    if (!Frames::find(name) && Files::exists(name)) return make<SpriteFrame>(Textures::load(name));
    return Frames::get(name);
}

} // namespace Common
