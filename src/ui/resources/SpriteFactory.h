#pragma once

#include <string>
#include <string_view>

namespace engine {
class Sprite;
class SpriteFrame;
} // namespace engine

namespace Common {

// Makes sprites by name, be it that of a frame in a loaded sheet or of a picture with a file of its own.
// The latter are written "single/x.png" and found as "x.webp".
class SpriteFactory {
public:
    static SpriteFactory* GetInstance();
    SpriteFactory();

    static bool IsSingle(std::string_view name);
    static std::string GenResName(std::string_view name);

    // Null when there is no such picture.
    engine::Sprite* Create(std::string_view name, bool rename) const;
    engine::Sprite* CreateAuto(std::string_view name) const { return Create(name, IsSingle(name)); }

    // What CreateAuto would show, or the engine's stand-in.
    engine::SpriteFrame* GetFrame(std::string_view name) const;
};

} // namespace Common
