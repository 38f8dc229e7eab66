#include "ui/nodes/WbxLoadingBar.h"

#include <algorithm>

using namespace engine;

WbxLoadingBar* WbxLoadingBar::create(std::string_view background, std::string_view bar,
                                     bool useSpriteFrames) {
    auto* loadingBar = make<WbxLoadingBar>();
    loadingBar->InitWithParams(background, bar, useSpriteFrames);
    return loadingBar;
}

void WbxLoadingBar::InitWithParams(std::string_view background, std::string_view bar, bool useSpriteFrames) {
    if (!background.empty()) setContentSize(addPicture(background, useSpriteFrames)->contentSize());
    if (!bar.empty()) {
        m_bar = addPicture(bar, useSpriteFrames);
        m_full = m_bar->frame();
    }
    setAnchor({0.5f, 0.5f});
    SetProcess(1);
}

Sprite* WbxLoadingBar::addPicture(std::string_view name, bool useSpriteFrames) {
    Sprite* sprite = useSpriteFrames ? Sprite::fromFrame(name) : Sprite::fromFile(name);
    sprite->setAnchor({0, 0});
    add(sprite);
    return sprite;
}

void WbxLoadingBar::SetProcess(float share) {
    if (!m_bar) return;
    SpriteFrame::Area area{.rect = m_full->area().rect, .turned = m_full->area().turned};
    area.rect.size.width *= std::max(share, 0.0f);
    area.source = area.rect.size;
    m_bar->setFrame(make<SpriteFrame>(m_full->texture(), area));
}
