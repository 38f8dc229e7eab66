#pragma once

// What the screens of cooking, chase and treasure have in common.

#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/popup/PopupLayerManager.h"

// By so much a full screen moves its upper parts down, out of the way of a notch.
inline float topOffset() {
    return 0.8f * UiUtils::getNotchTopWithFactor();
}

inline Vec2 placeOnScreen(const Node* node) {
    return node->parent()->toWorld(node->position());
}

inline void showHelp(const Node* screen, PopupLayerEnum help) {
    constexpr int kHelpZ = 1000;
    PopupLayerManager::getInstance()->show(help, screen->parent(), kHelpZ);
}

inline void previewGift(Vec2 place, float giftHeight, const std::string& award) {
    constexpr int kTouchSound = 1;
    PopupLayerAwardPreview::show({.position = place, .anchorSize{0, giftHeight}, .award = award});
    ui::playSound(kTouchSound);
}
