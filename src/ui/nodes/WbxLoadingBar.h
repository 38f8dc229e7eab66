#pragma once

#include <string_view>

#include "engine/sprite.h"

// A bar on a ground that shows the left part of its picture.
class WbxLoadingBar : public engine::Node {
public:
    // Either name may be empty.
    static WbxLoadingBar* create(std::string_view background, std::string_view bar, bool useSpriteFrames);

    void SetProcess(float share);

private:
    void InitWithParams(std::string_view background, std::string_view bar, bool useSpriteFrames);
    engine::Sprite* addPicture(std::string_view name, bool useSpriteFrames);

    engine::Sprite* m_bar = nullptr;
    engine::Ptr<engine::SpriteFrame> m_full;
};
