#pragma once

#include "engine/layer.h"
#include "ui/nodes/LayerOrderCtrl.h"

namespace engine {
class Sprite;
}

// Dims the screen and shows a spinner while the game waits for somebody else. It takes every touch and
// key, also while it is invisible; whoever has put it up takes it down.
class UIWaitingLayer : public engine::Layer, public LayerOrderBase {
public:
    static UIWaitingLayer* create() { return engine::make<UIWaitingLayer>(); }

    bool init() override;
    void onEnter() override;
    void onExit() override;

protected:
    engine::Sprite* m_waitingSprite = nullptr;
};
