#pragma once

#include "engine/node.h"

namespace engine {

// A node that covers the window until it is given a size, and is placed by its lower left corner.
class Layer : public Node {
public:
    Layer();
};

// A layer in one plain colour.
class ColorLayer : public Layer {
public:
    bool init() override { return true; }
    bool init(Color4B color);
    bool init(Color4B color, Size size);
    void draw(Renderer& renderer, const Affine& world) override;
};

} // namespace engine
