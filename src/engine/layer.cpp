/*
 * Gives a layer the window's size and placing by corner, and draws a colour layer as one plain
 * rectangle over its content size.
 */
#include "engine/layer.h"

#include "engine/renderer.h"
#include "engine/screen.h"

namespace engine {

Layer::Layer() {
    placeByCorner();
    setContentSize(Screen::size());
}

bool ColorLayer::init(Color4B color) {
    // Alpha becomes the node's opacity, since setColor takes none.
    setColor(color.rgb());
    setOpacity(color.a);
    return true;
}

bool ColorLayer::init(Color4B color, Size size) {
    setContentSize(size);
    return init(color);
}

void ColorLayer::draw(Renderer& renderer, const Affine& world) {
    renderer.rectangle({{0, 0}, contentSize()}, shownColor(), world);
}

} // namespace engine
