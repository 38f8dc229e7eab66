#pragma once

#include <string>

#include "engine/layer.h"

// The toast: a few words that rise into the middle of the screen, stay a moment and go. It takes no touches.
class AutoRemoveTipsLayer : public engine::Layer {
public:
    // On the running scene, over everything. The text is shown as it stands.
    static AutoRemoveTipsLayer* show(const std::string& text, int fontSize = 45, float seconds = 1);
    bool init(const std::string& text, int fontSize, float seconds);

private:
    using Layer::init;
};
