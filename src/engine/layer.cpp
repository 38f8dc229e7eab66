#include "engine/layer.h"

#include "engine/renderer.h"
#include "engine/screen.h"

namespace engine {

Layer::Layer() {
    placeByCorner();
    setContentSize(Screen::size());
}

bool ColorLayer::init(Color4B color) {
    setColor(color.rgb());
    setOpacity(color.a);
    return true;
}

bool ColorLayer::init(Color4B color, Size size) {
    setContentSize(size);
    return init(color);
}

void ColorLayer::draw(Renderer& renderer, const Affine& world) {
    const Color4B shown = shownColor();
    const Size size = contentSize();
    if (shown.a == 0 || size.width <= 0 || size.height <= 0) return;
    const Color4B colour = premultiplied(shown.rgb(), shown.a);
    const Quad quad{{{0, 0, 0, 0, colour},
                     {size.width, 0, 0, 0, colour},
                     {0, size.height, 0, 0, colour},
                     {size.width, size.height, 0, 0, colour}}};
    renderer.quads({}, &quad, 1, world);
}

} // namespace engine
